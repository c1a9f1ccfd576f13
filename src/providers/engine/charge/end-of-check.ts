// The check of the charge has ended, and the technician takes gauges and clamps off before the tap on "Finish". Then what
// was read at the end of the check counts, not the air around the probes.
import type { EndOfCheck } from '../../global-vars/fields/system-profile';
import { jsonCopy } from '../../global-vars/copies';
import { failureOf } from '../diagnostics/failed-system';
import { readingOrNaN } from '../formulas/loose-numbers';
import { hasReading, isEntered } from '../formulas/presence';
import { ofCircuit } from '../pass/circuit';
import { settle } from '../pass/run-calculations';
import type { RecordsState } from '../saved-tests/records-state';
import type { EngineState } from '../state/engine-state';
import type { Values } from '../state/held-readings';
import { captureMark, type DataKey, type Reading } from '../state/keys';
import { isOwnLabel } from '../state/live-readings';
import { CHART_READINGS, KEY_READINGS } from './charge-readings';

const COILS: readonly DataKey[] = ['temperature_saturation_evaporator', 'temperature_saturation_condenser'];
const COMPARED: readonly DataKey[] = ['superheat', 'temperature_split', 'temperature_outdoor_dry_bulb'];
/** °F by which these change at most while both coils stay as they were. */
const ALONE = 4;
/** °F. A system that runs cools its air by more. */
const HARDLY_COOLED = 3;

/** What instruments read now. What was typed stays on the gauges anyway, and the scale goes on weighing. */
export function readingsAtEnd({ canRunStability, data, source, stable }: EngineState): Omit<EndOfCheck, 'says'> {
  const readings: Values = data;
  const labels = Object.entries(source).filter(([key, label]) => label && !key.startsWith('weight_'));
  const keys = [...labels.map(([key]) => key), ...COILS, ...COMPARED];
  return jsonCopy({
    data: Object.fromEntries(keys.map((key) => [key, readings[key]])),
    source: Object.fromEntries(labels),
    stable: canRunStability ? stable : undefined,
  });
}

/**
 * Whether instruments have been taken off since the end of the check, or are being taken off. A running system shows a
 * difference between its pressures and between its air streams. And whatever changes its superheat or its split changes
 * the temperature of a coil, too: a reading that changes alone is that of a probe which lies somewhere.
 */
export function hasComeOff(engine: EngineState, { data: before, source }: EndOfCheck): boolean {
  // Nobody takes off what was typed.
  if (Object.values(source).every(isOwnLabel)) return false;
  const { canRunStability, data, stable } = engine;
  const changeOf = (key: DataKey): number => Math.abs(readingOrNaN(data[key]) - readingOrNaN(before[key] as Reading));
  // What was submitted may stand in for the instrument by now.
  const isHeld = (key: DataKey): boolean => !isEntered(data[key]) || (!!data[captureMark(key)] && changeOf(key) > 0);
  return (
    [...KEY_READINGS, ...CHART_READINGS].some(([key]) => source[key] && isHeld(key)) ||
    (canRunStability && !(stable.temperature_leaving_dry_bulb && stable.temperature_liquid_line)) ||
    failureOf(engine) !== undefined ||
    readingOrNaN(data.temperature_split) < HARDLY_COOLED ||
    COMPARED.some((key) => changeOf(key) >= ALONE && COILS.every((coil) => changeOf(coil) < changeOf(key) / 10))
  );
}

/**
 * A view of the engine with the readings from the end of the check, and all that follows from them. What has been typed
 * or captured since then counts as well.
 */
export function asCheckEnded(engine: RecordsState, end: EndOfCheck): RecordsState {
  const { data, diagnostics, source, status, targets } = engine;
  const copies = {
    data: { ...data, calculated: { ...data.calculated } },
    source: { ...source },
    status: { ...status },
  };
  const view = Object.assign(Object.create(engine) as RecordsState, copies, jsonCopy({ diagnostics, targets }), {
    canRunStability: !!end.stable,
    stable: { ...engine.stable, ...end.stable },
  });
  ofCircuit(view, () => {
    for (const key of Object.keys(end.source) as DataKey[]) {
      const isNewer = view.data[captureMark(key)] || (!view.source[key] && hasReading(view.data[key]));
      if (isNewer) continue;
      Object.assign(view.data, { [key]: end.data[key] });
      view.source[key] = end.source[key];
    }
    // The first pass still reads some results of the one before.
    for (let pass = 0; pass < 2; pass++) settle(view);
  });
  return view;
}
