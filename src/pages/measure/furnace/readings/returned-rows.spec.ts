/*
 * Checks that no reading is locked for good when a furnace's project is opened again. Each
 * combination of source label and capture mark at both fires is written into a fresh engine, put
 * away by submitting or saving, wiped and brought back. With no analyzer connected, every row must
 * then show its value and be either open for typing or offer "Clear".
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import { FIRING_STAGES, stageKey, type HeatingKey } from '../../../../providers/engine/state/heating-keys';
import { captureMark } from '../../../../providers/engine/state/keys';
import { AnalyzerTests } from './analyzer-tests';
import { FurnaceReading, heatingFamily } from './furnace-reading';
import { AMBIENT_ROWS, PRESSURE_ROWS, TEMPERATURE_ROWS } from './furnace-rows';

/**
 * Derived rows are left out: they are never typed, so being read-only is their normal state.
 */
const ROWS = [...AMBIENT_ROWS, ...TEMPERATURE_ROWS, ...PRESSURE_ROWS].filter((row) => !row.derived);

/** A furnace's project is left, and comes back once its readings have been submitted or saved. */
function project() {
  const { engine, globals } = createEngine();
  globals.projects['job'] = { siteKey: 'house', equipmentKey: 'unit', specialProjectType: 'Gas Furnace Test' };
  Object.assign(globals.sites, { house: {} });
  Object.assign(globals.equipment, { unit: { heat_type: '90+ Furnace' } });
  globals.activeProject = 'job';
  globals.mode = engine.mode = 'Gas Furnace';
  // Storing and fetching go in pairs: what was submitted is taken back as furnace readings, what
  // was saved is opened as a test. The reset between them must leave no label behind, or the check
  // would see the old state instead of the returned one.
  const leave = (how: 'submitted' | 'saved') => {
    if (how === 'submitted') engine.keepFurnaceReadings('test_in');
    else engine.takeSnapshotHeating('Gas Furnace Data', 'Gas Furnace Test');
    engine.resetDataHeating();
    expect(Object.values(engine.source_heating)).toEqual([]);
    if (how === 'submitted') engine.takeFurnaceReadings();
    else engine.openFurnaceTest('test_in');
  };
  return { engine, globals, leave };
}

/**
 * Five labels, each with and without a capture, make ten states; crossed for the two fires, that
 * is 100 projects for each way of leaving.
 */
const LABELS = [undefined, 'Caldrix', 'Testo', 'Fieldpiece', 'DozidadUzede'].flatMap((label) =>
  [false, true].map((isCaptured) => ({ label, isCaptured })),
);

it.each(['submitted', 'saved'] as const)(
  'what was %s comes back so that it can be typed anew or cleared, without an analyzer',
  (how) => {
    // Gathers every failure, so one run names all rows and label pairs concerned.
    const stuck: string[] = [];
    for (const first of LABELS)
      for (const low of LABELS) {
        const { engine, globals, leave } = project();
        for (const row of ROWS)
          for (const [stage, { label, isCaptured }] of [
            ['', first],
            ['_low_fire', row.hasLowFire ? low : first],
          ] as const) {
            // A row without a low fire gets the same key and the same state in both rounds. A mark
            // is set only together with a label.
            const key = stageKey(row.key, row.hasLowFire ? stage : '') as HeatingKey;
            Object.assign(engine.data_heating, { [key]: 3.5, ...(isCaptured && label && { [captureMark(key)]: 1 }) });
            // The analyzer measures no single duct.
            if (label !== 'Caldrix' || row.known.includes(label))
              Object.assign(engine.source_heating, { [key]: label });
          }
        leave(how);
        const page = { engine, vars: globals, entries: {}, family: heatingFamily };
        const analyzer = { connected: false } as ConstructorParameters<typeof AnalyzerTests>[0];
        const needs = { engine, tests: new AnalyzerTests(analyzer, engine), toMainScreen: () => undefined };
        for (const row of ROWS)
          for (const stage of FIRING_STAGES) {
            // The supply pressure is the same in every stage, and cleared at high fire.
            if (stage && !row.hasLowFire) continue;
            // Set before the reading and its buttons are asked for, as both go by the active
            // stage.
            engine.active_heating_stage_or_cell = stage;
            const { shown } = new FurnaceReading(page, row);
            const isCleared = row.buttons?.(needs).some(({ text }) => text === 'Clear');
            // Read-only is fine as long as "Clear" is there to release it.
            if (shown.readOnly && !isCleared) stuck.push(`${row.key}${stage}: ${JSON.stringify([first, low])}`);
            if (!shown.value) stuck.push(`${row.key}${stage} is empty`);
          }
      }
    expect(stuck).toEqual([]);
  },
);
