import type { StoredTest } from '../../global-vars/records';
import { validateTuneUpData } from '../completion/completion-marks';
import { setEfficiency } from '../pass/efficiency';
import { followsFromLegs, setPower } from '../pass/power';
import type { Values } from '../state/held-readings';
import { captureMark, ELECTRICAL_READINGS, legs, type DataKey } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { WIRING } from '../system/system-inputs';
import type { RecordsState } from './records-state';
import { savedReadings } from './test-half';

const ELECTRICAL = [
  ...ELECTRICAL_READINGS,
  ...legs('_strip'),
  ...legs('_ph_to_gnd_strip'),
  'power_factor_strip',
  'power_strip',
] as const satisfies readonly DataKey[];

/** The results that depend on the system's power. */
const OF_POWER = ['power_total', 'power_fan_draw_ahu', 'efficiency', 'efficiency_seasonal', 'cop', 'hspf'] as const;

/** Saved with the wiring, but no entry: an iDVM550 chooses them by itself as soon as it is heard. */
const CAPTURE_TYPES = ['electrical_capture_type', 'electrical_capture_type_ahu'] as const;

const differ = (one: unknown, other: unknown): boolean => String(one ?? '') !== String(other ?? '');
const fieldsOf = (from: object, fields: readonly string[]): Values =>
  Object.fromEntries(fields.map((field) => [field, (from as Values)[field]]));

/** What the electrical page shows: its readings, and how the system is wired. */
export const shownElectrical = (engine: RecordsState): Values => ({
  ...fieldsOf(engine.data, ELECTRICAL),
  ...fieldsOf(engine, WIRING),
});

/**
 * What has been entered on the electrical page since it showed `before` belongs to the unfinished saved test, with what
 * follows from it. All its other readings stay as they were saved, whatever the probes send meanwhile. Returns the
 * `before` for the next call.
 */
export function saveElectricalReadings(engine: RecordsState, before: Values): Values {
  const { data, enteredHalf, senders } = engine;
  const saved = savedReadings(enteredHalf?.test as StoredTest | undefined);
  if (!saved || enteredHalf?.data !== data) return before;
  const shown = shownElectrical(engine);
  const isEntered = (key: string): boolean => !senders.cooling.has(key as DataKey) && !followsFromLegs(engine, key);
  if (!Object.keys(shown).some((key) => isEntered(key) && differ(shown[key], before[key]))) return before;

  const source = (saved.source ??= {});
  for (const key of ELECTRICAL.filter((one) => differ(data[one], saved.data[one]))) {
    saved.data[key] = data[key];
    saved.data[captureMark(key)] = data[captureMark(key)];
    source[key] = engine.source[key];
  }
  Object.assign(saved, fieldsOf(engine, [...WIRING, ...CAPTURE_TYPES]));
  const ofTest = { data: saved.data, targets: saved.targets ?? {}, source };
  const test = Object.assign(Object.create(engine) as RecordsState, ofTest);
  setPower(test);
  setEfficiency(test);
  for (const key of OF_POWER) saved.data[key] = knownReading(test, key);
  if ('efficiency' in saved) saved.efficiency = saved.data.efficiency;
  validateTuneUpData(engine);
  return shown;
}
