import { allFields, STAGING, type EquipmentRecord } from '../../global-vars/records';
import { systemOf } from './active-system';
import { keepCharge } from '../state/charge-progress';
import type { EngineState } from '../state/engine-state';
import type { Data, HeatingData } from '../state/families';
import { makeRefrigerantActive } from '../system/refrigerant-choice';
import { HUMIDITIES, TICKED, TYPED } from '../system/system-inputs';

/** Ends a playback, which would write over whatever comes next. */
export function stopDemo(engine: EngineState): void {
  clearInterval(engine.interval);
  engine.interval = undefined;
  engine.demoRunning = engine.recording = false;
}

/** Begins a demo in place of the readings, or of the demo before it. */
export function beginDemo(engine: EngineState): void {
  const { demo, globalVars } = engine;
  const held = engine.heldReadings();
  keepCharge(engine);
  forgetDemo(engine);
  // A furnace's demo leaves the readings of a cooling one where they are.
  const { project = globalVars.activeProject, mode = globalVars.mode, data = {}, data_heating = {} } = demo ?? {};
  engine.demo = { project, mode, held, data, data_heating, system: {}, undo: [] };
}

/** Notes that the engine's system is now the demo's, and which readings are. */
export function markDemo(engine: EngineState, readings: { data?: Data; data_heating?: HeatingData }): void {
  if (engine.demo) Object.assign(engine.demo, { system: systemOf(engine) }, readings);
}

/** What has been read or typed since a demo was loaded, and what supplied it. */
export function readSince({ demo, data, source, data_heating, source_heating }: EngineState) {
  const own = <F extends object>(family: F, shown: object): [string, unknown][] =>
    Object.entries(family).filter(([key, value]) => value !== allFields(shown)[key]);
  const entered: readonly string[] = [...TYPED, ...HUMIDITIES, ...TICKED];
  const cooling = own(data, demo?.data ?? {}).filter(([key]) => entered.includes(key.replace(/_captured$/, '')));
  const heating = own(data_heating, demo?.data_heating ?? {});
  const suppliers = (sources: object, readings: [string, unknown][]) =>
    Object.fromEntries(readings.map(([key]) => [key, allFields(sources)[key]]));
  return {
    data: Object.fromEntries(cooling),
    source: suppliers(source, cooling),
    data_heating: Object.fromEntries(heating),
    source_heating: suppliers(source_heating, heating),
  };
}

/** In a customer's project a demo shows its refrigerant until something is read: that goes by the system's own. */
export function returnRefrigerant(engine: EngineState): void {
  const { demo, globalVars, refrigerant } = engine;
  const own = globalVars.activeProject === STAGING ? undefined : globalVars.equipmentOf()?.refrigerant;
  if (!demo || !own || own.name === refrigerant.name) return;
  // Powers are no sign of it: each pass works them out.
  if (Object.keys(readSince(engine).data).some((key) => !key.startsWith('power_')))
    makeRefrigerantActive(engine, own.name);
}

/** Writes into the system's record what a demo needs there, for as long as it lasts. */
export function lendToRecord(engine: EngineState, system: object, targets: object = {}): void {
  const equipment = engine.globalVars.equipmentOf();
  if (!equipment) return;
  const lend = (fieldsOf: (record: EquipmentRecord) => Record<string, unknown>, values: object) => {
    for (const [field, value] of Object.entries(values)) {
      const before = fieldsOf(equipment)[field];
      fieldsOf(equipment)[field] = value;
      // What the user has changed meanwhile stays.
      engine.demo?.undo.push((record = equipment) => {
        if (fieldsOf(record)[field] === value) fieldsOf(record)[field] = before;
      });
    }
  };
  lend(allFields, system);
  lend((record) => allFields((record.targets ??= {})), targets);
}

/** The quick tests' system without what a demo has lent it. */
export function ownSystem(
  { demo, globalVars }: EngineState,
  system = globalVars.equipment[STAGING] ?? {},
): EquipmentRecord {
  const own = { ...system, targets: { ...system.targets } };
  demo?.undo.forEach((undo) => undo(own));
  return own;
}

/** Takes out of the system's record what a demo has lent it. The demo may go on. */
export const returnLent = ({ demo }: Pick<EngineState, 'demo'>): void => demo?.undo.splice(0).forEach((undo) => undo());

/** Ends a demo, and takes back what it has lent. */
export function forgetDemo(engine: EngineState): void {
  stopDemo(engine);
  const { demo } = engine;
  engine.demo = undefined;
  returnLent({ demo });
}
