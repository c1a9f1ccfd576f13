import { copyOfSystem, jsonCopy } from '../../global-vars/copies';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { allFields, STAGING, type EquipmentRecord } from '../../global-vars/records';
import { systemOf } from '../equipment/active-system';
import { ownSystem } from '../equipment/running-demo';
import type { EngineState } from '../state/engine-state';
import { stageOf } from '../state/heating-keys';
import type { Values } from '../state/held-readings';
import { captureMark, CIRCUIT_QUANTITIES, circuitKey } from '../state/keys';
import { textOf, type Ages } from './ages';

/* Which settings of the previous customer's system the quick tests keep when the next customer begins. */

const OTHER_CIRCUITS = CIRCUIT_QUANTITIES.flatMap((quantity) =>
  ([2, 3, 4] as const).map((circuit) => circuitKey(quantity, circuit)),
);

/**
 * A system's stages and circuits. Those of the previous customer are kept only if the next one was measured with them,
 * or if they were chosen after the previous customer's last test.
 */
const FURNACE = ['heat_type', 'fuel_type', 'multi_stage_heat_system', 'num_of_cells'] as const;
const CIRCUITS = ['multi_circuit', 'num_of_circuits'] as const;
/** How volts, amperes and watts are typed. This stays, or the power typed for the next customer would be lost. */
const ELECTRICAL = ['electrical_capture_type', 'electrical_capture_type_ahu', 'electrical_capture_type_strip'];
const PARTS = [...FURNACE, ...CIRCUITS] as const;
type Part = (typeof PARTS)[number];

/**
 * The stages and circuits that were chosen since the last test before `since`. If one field of a group was chosen, the
 * whole group stays: a furnace's stages are of no use without its type, which may have been right already.
 */
function partsSince({ globalVars }: EngineState, system: EquipmentRecord, since: number): Part[] {
  const { tests = [] } = globalVars.projects[STAGING];
  const last = tests.findLast(
    ({ testInfo, timestamp_created: time }) => Number(time) < since && testInfo?.['equipment'],
  );
  const tested = last?.testInfo?.['equipment'] as EquipmentRecord | undefined;
  if (!tested) return [];
  const isChosen = (field: Part): boolean => textOf(system[field] || '') !== textOf(tested[field] || '');
  return [FURNACE, CIRCUITS].flatMap((parts: readonly Part[]) => (parts.some(isChosen) ? parts : []));
}

/** Drops readings of stages and circuits that the screen no longer shows: the next customer's test would save them. */
export function dropParts({ data, data_heating, senders, source, source_heating }: EngineState): void {
  const sides: [Values, Values, ReadonlyMap<string, unknown>, string[]][] = [
    [data, source, senders.cooling, OTHER_CIRCUITS],
    [data_heating, source_heating, senders.heating, Object.keys(data_heating).filter((key) => stageOf(key) !== '')],
  ];
  for (const [readings, labels, sent, keys] of sides)
    for (const key of keys.filter((one) => !sent.has(one)))
      readings[key] = readings[captureMark(key)] = labels[key] = undefined;
}

/**
 * The next customer's system: what was entered since he began, and how the gauges are set up. All else is about the
 * previous customer's system.
 */
export function systemOfNext(engine: EngineState, ages: Ages, since: number, keepsParts: boolean): EquipmentRecord {
  const { globalVars } = engine;
  const system = globalVars.equipmentOf(STAGING);
  if (system && ages.isSince(since, 'nameplate')) {
    const entered = globalVars.activeProject === STAGING ? ownSystem(engine, system) : system;
    // His answers to the energy code come from the project.
    const { cloud_id: _id, record_key: _key, siteKey: _site, title24: _answers, ...own } = copyOfSystem(entered);
    // The place is the previous customer's.
    delete own.latitude;
    delete own.longitude;
    const last = ages.systemBefore(since) ?? {};
    const chosen = partsSince(engine, own, since);
    const isOfPrevious = (field: Part): boolean =>
      !chosen.includes(field) && textOf(own[field]) === textOf(last[field]);
    if (!keepsParts) for (const field of PARTS.filter(isOfPrevious)) delete own[field];
    return own;
  }
  if (globalVars.activeProject !== STAGING || !system) return defaultEquipment();
  const own = ownSystem(engine, system);
  const parts = keepsParts ? PARTS : partsSince(engine, own, since);
  const shown = [...Object.keys(systemOf(engine)), ...ELECTRICAL, ...parts, 'targets'].filter((field) => field in own);
  return {
    ...defaultEquipment(),
    ...jsonCopy(Object.fromEntries(shown.map((field) => [field, allFields(own)[field]]))),
  };
}
