/*
 * Feeds made-up flue gas straight into `HeatingReadings`, with no link or simulated analyzer, to
 * check which gas is saved when the probe leaves the flue. `atFurnace` sets up an engine with a
 * two-stage furnace, and `play` runs a text in which "6.8/200" is a set of readings and a word is
 * an action. Tests are then saved at different moments, in different kinds of project, and after a
 * restart on the same store.
 */
import { expect, it } from 'vitest';
import { MemoryStore } from '../../../../platform/storage/memory-store';
import { createEngine } from '../../../engine/create-engine';
import { keepResults } from '../../../engine/state/live-readings';
import { STAGING, type ProjectRecord } from '../../../global-vars/records';
import { CALDRIX_SOURCE, HeatingReadings } from './heating-readings';

/**
 * Positions in the measure list of `HeatingReadings`, counted from zero, and its length. They must
 * change along with that list.
 */
const [OXYGEN, MONOXIDE, ALL] = [3, 11, 20];
/**
 * Without a type, `STAGING` is the active project; the others use the project "job".
 */
const PLACES = { 'quick tests': undefined, 'ordinary project': 'Gas Furnace Test', program: 'VUZO IEMF' };
type Place = keyof typeof PLACES;

/** A furnace with two stages, and an analyzer whose flue gas a test can choose. */
async function atFurnace(place: Place, store = new MemoryStore(), project?: ProjectRecord) {
  const { engine, globals } = createEngine({ store });
  const type = PLACES[place];
  globals.activeProject = type ? 'job' : STAGING;
  globals.projects['job'] = { siteKey: 'house', equipmentKey: 'unit', specialProjectType: type };
  // After a restart the project with its earlier tests replaces the empty one, before anything is
  // restored.
  if (project) globals.projects[globals.activeProject] = project;
  globals.sites['house'] = {};
  globals.equipment['unit'] = {};
  globals.equipmentOf()!.multi_stage_heat_system = true;
  globals.mode = engine.mode = 'Gas Furnace';
  engine.setActiveDisplay();
  await engine.typedReadings.restoreAtStart();
  const readings = new HeatingReadings({ engine, globalVars: globals });
  // Set by hand, as no analyzer starts the test here. Without it, `take` would not treat the
  // values as flue gas.
  engine.active_heating_mode = 'combustion';
  const save = () => {
    engine.takeSnapshotHeating('Gas Furnace Data', 'Gas Furnace Test');
    const { co, co_low_fire, o2 } = globals.projectOf()!.tests!.at(-1)!.testInfo!['data'] as Record<string, unknown>;
    // A measured zero must stay distinct from no reading, so only the latter becomes "--".
    return { co: co ?? '--', co_low_fire: co_low_fire ?? '--', o2: o2 ?? '--' };
  };
  const take = (valueAt: (position: number) => number | null) =>
    readings.take(
      Array.from({ length: ALL }, (_, at) => ({ measurement_id: 0, unit_id: 0, decimals: 1, value: valueAt(at) })),
    );
  const steps = {
    submit: () => {
      keepResults(engine, CALDRIX_SOURCE);
      engine.keepFurnaceReadings(undefined, 'combustion_measurements');
    },
    turn: () => engine.changeActiveStageOrCell(),
    clear: () => engine.clearAllCombustion(),
    save: () => void save(),
    disconnect: () => readings.leave(),
    /** Stops the analyzer, and starts it once more. */
    anew: () => {
      // The empty readings must come between the two changes of mode: `take` compares the mode
      // with the one it saw last, and would otherwise not notice that the test had ended.
      engine.active_heating_mode = undefined;
      take(() => null);
      engine.active_heating_mode = 'combustion';
    },
  };
  /** Each pair is one set of readings: the oxygen, %, and the carbon monoxide, ppm. */
  const play = (text: string): void => {
    for (const step of text.split(' ')) {
      const [oxygen, monoxide] = step.split('/').map(Number);
      // The other positions get a constant 5, so that only oxygen and carbon monoxide tell the
      // sets apart.
      if (step in steps) steps[step as keyof typeof steps]();
      else take((at) => (at === OXYGEN ? oxygen : at === MONOXIDE ? monoxide : 5));
      engine.typedReadings.keep();
    }
  };
  // The store is shared, as the phone keeps it, but the project is copied, so that the new engine
  // cannot see later changes to the old one's objects.
  const restart = () => atFurnace(place, store, structuredClone(globals.projectOf()));
  return { engine, play, restart, save };
}

/**
 * Oxygen climbs to that of the air while carbon monoxide fades. From 18.2 to 18.3 it rises by less
 * than the noise, but still counts as rising, being compared with 17.1 before. At 19.4 the probe
 * is out.
 */
const OUT = '9.1/170 12.4/120 15.2/80 17.1/55 18.2/40 18.3/39 18.7/30 19.4/20 20.3/8 20.9/0 20.9/0';

// Each row has the steps before, the readings on the way out, and the carbon monoxide expected. In
// the row that settles, the second 8.4 is no longer above 8.3 plus 0.15, so the 50 counts as a
// steady flame.
it.each([
  ['which was submitted', '6.8/200 6.9/200 submit', OUT, 200],
  ['which nobody has submitted', '6.8/200 6.9/200', OUT, 200],
  ['at once', '6.8/200 submit', '20.9/0', 200],
  ['once the burner got more air, and has settled', '6.8/200 submit 7.6/120 8.3/60 8.4/50 8.4/50 8.3/50', OUT, 50],
  ['once the burner got less air', '8.4/50 submit 7.1/150 6.8/200', OUT, 200],
  ['which was measured twice', `6.8/200 submit ${OUT} 17.3/10 9.2/40 8.1/50 8.1/50`, OUT, 50],
  ['which was cleared on the way out', '6.8/200 9.1/170 12.4/120 clear', '15.2/80 17.1/55 18.7/30 20.9/0', '--'],
  ['which was cleared since', `6.8/200 ${OUT} clear`, '20.9/0', '--'],
  ['in which it never was', '20.9/0', '20.9/0', 0],
  ['before the analyzer is purged', `6.8/200 submit ${OUT} anew`, '20.9/0 20.9/0', 200],
  ['which was cleared before the analyzer is purged', `6.8/200 submit ${OUT} clear anew`, '20.9/0 20.9/0', 0],
])('a probe that is pulled out of a flue, %s, leaves its gas', async (_, before, out, left) => {
  for (const place of Object.keys(PLACES) as Place[]) {
    const cycles = out.split(' ');
    // Saved at any time until the probe is clean, and at the end.
    for (let saved = 1; saved <= cycles.length; saved++) {
      // A new furnace for each moment of saving, so that no earlier save affects the result.
      const { play, save } = await atFurnace(place);
      play([before, ...cycles.slice(0, saved)].join(' '));
      // Place and moment stand on both sides only to name the failing case.
      expect({ place, saved, ...save() }).toMatchObject({ place, saved, co: left });
      if (left === 0 || left === '--') continue;
      // The probe goes on to clean air after the save, and a second test must still find the same
      // gas.
      play([...cycles.slice(saved), '20.9/0'].join(' '));
      expect({ place, saved, ...save() }).toMatchObject({ place, saved, co: left });
    }
  }
});

// The last columns are the usual fire and low fire. In the fourth row 9.2 is sent three times: the
// first two still count as rising, against 6.8 and 8.1, and only the third is steady.
it.each([
  ['the screen is turned while the probe is in the air', `6.8/200 submit ${OUT} turn 20.9/0`, 200, '--'],
  ['the screen is turned while the probe is on its way out', '6.8/200 submit 9.1/170 turn 15.2/80 19.4/9', 200, '--'],
  ['it is in the flue again at low fire', `6.8/200 submit ${OUT} turn 20.9/0 9.5/90 8.9/90 ${OUT}`, 200, 90],
  ['the furnace is turned down before the screen', '6.8/200 submit 8.1/120 turn 9.2/90 9.2/90 9.2/90', 200, 90],
  ['the analyzer is off before its probe is clean', '6.8/200 submit 9.1/170 12.4/120 disconnect', 200, '--'],
])('each fire keeps its flue gas when %s', async (_, text, co, co_low_fire) => {
  for (const place of Object.keys(PLACES) as Place[]) {
    const { play, save } = await atFurnace(place);
    play(text);
    expect({ place, ...save() }).toMatchObject({ place, co, co_low_fire });
  }
});

it.each([
  ['6.8/200 submit 9.1/170 12.4/120'],
  [`6.8/200 submit ${OUT}`],
  [`6.8/200 submit save ${OUT}`],
  ['6.8/200 submit save disconnect'],
  ['6.8/200 submit save 9.1/170 12.4/120'],
  ['6.8/200 submit turn save disconnect'],
])('when the phone ends the app after %s, the next tests still have the flue gas', async (text) => {
  for (const place of ['quick tests', 'ordinary project'] as const) {
    const first = await atFurnace(place);
    first.play(text);
    const { save } = await first.restart();
    // Saved twice, since the first save after the restart must not use up the gas.
    expect([place, save().co, save().co]).toEqual([place, 200, 200]);
  }
});

it('when the phone ends the app, and finds the analyzer still running in the air, the flue gas counts', async () => {
  for (const place of Object.keys(PLACES) as Place[]) {
    const first = await atFurnace(place);
    first.play(`6.8/200 submit ${OUT}`);
    const { engine, play, save } = await first.restart();
    play('20.9/0 20.9/0');
    // The live value is the air's zero, while both saved tests below hold the 200 of the flue.
    expect([place, engine.data_heating.co]).toEqual([place, 0]);
    expect([place, save().co, save().co]).toEqual([place, 200, 200]);
  }
});
