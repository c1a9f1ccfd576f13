import type { EngineState } from '../state/engine-state';
import type { DiagnosticEntry } from '../state/families';
import { readBand, type TargetBand } from '../targets/band';

/** A text that is no number still is a value, though one without a verdict. */
export const isMissing = (value: unknown): boolean =>
  value === undefined || value === null || value === '' || value === false || Number.isNaN(value);

/** Where a value lies against its band, both ends of the ideal zone included. */
function judge(value: unknown, band: () => TargetBand | undefined): DiagnosticEntry['target_ref'] {
  if (isMissing(value)) return -10;
  const zone = band();
  if (!zone) return undefined;
  const amount = Number(value);
  if (amount < zone.idealFrom) return -1;
  if (amount > zone.idealTo) return 1;
  return Number.isNaN(amount) ? undefined : 0;
}

/** A suction line this warm, °F, no longer cools the compressor. */
export const HOT_SUCTION_LINE = 65;

/** Judges a cooling, heat pump or refrigeration value against its band. */
export function compareTargets(engine: EngineState, value: unknown, quantity: string): DiagnosticEntry {
  const { data, targets, globalVars } = engine;
  const verdict = judge(value, () => readBand(targets, quantity, globalVars.units.airflow_units));
  const critical =
    quantity === 'temperature_discharge_line' ||
    (quantity === 'temperature_suction_line_condenser' &&
      Number(data.temperature_suction_line_condenser) >= HOT_SUCTION_LINE);
  return {
    type: quantity,
    // More capacity than expected is no fault.
    target_ref: quantity === 'capacity_total' && verdict === 1 ? 0 : verdict,
    score: verdict === 1 && critical ? 1 : 0,
  };
}

/** Judges a gas furnace value against its band. */
export function compareTargetsHeating(engine: EngineState, value: unknown, quantity: string): DiagnosticEntry {
  const { targets_heating, globalVars } = engine;
  const verdict = judge(value, () => readBand(targets_heating, quantity, globalVars.units.airflow_units));
  return { type: quantity, target_ref: verdict, score: 0 };
}
