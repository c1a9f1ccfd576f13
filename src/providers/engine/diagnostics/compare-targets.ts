import { designAirflow } from '../formulas/estimated-airflow';
import type { EngineState } from '../state/engine-state';
import type { DiagnosticEntry } from '../state/families';
import type { DataKey } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { readBand, type TargetBand } from '../targets/band';
import { bandOf, isJudged, isOnlyDesigned } from '../targets/judged';
import { betterSide, furthestRight } from '../targets/wider-bands';
import { hotSuctionLine } from './limits';

/** A text that is no number still is a value, though one without a verdict. */
export const isMissing = (value: unknown): boolean =>
  value === undefined || value === null || value === '' || value === false || Number.isNaN(value);

/**
 * How near to an end of its zone a value still counts as inside, as a share of the value: the ends are sums with
 * rounding errors.
 */
const HAIR = 1e-9;

/** Whether a value lies below a zone, inside of it with both of its ends, or above. */
export function sideOf(value: number, from: number, to: number): -1 | 0 | 1 {
  const hair = HAIR * Math.max(1, Math.abs(value));
  if (value < from - hair) return -1;
  return value > to + hair ? 1 : 0;
}

/** Where a value lies against its band. */
function judge(value: unknown, band: () => TargetBand | undefined): DiagnosticEntry['target_ref'] {
  if (isMissing(value)) return -10;
  const zone = band();
  if (!zone) return undefined;
  const amount = Number(value);
  return Number.isNaN(amount) ? undefined : sideOf(amount, zone.idealFrom, zone.idealTo);
}

/** Judges a cooling, heat pump or refrigeration value against its band. */
export function compareTargets(engine: EngineState, value: unknown, quantity: string): DiagnosticEntry {
  const { data } = engine;
  const isNoReading = isOnlyDesigned(quantity, data) && value === designAirflow(engine);
  const verdict = judge(isNoReading ? undefined : value, () => bandOf(engine, quantity));
  const critical =
    quantity === 'temperature_discharge_line' ||
    (quantity === 'temperature_suction_line_condenser' &&
      Number(data.temperature_suction_line_condenser) >= hotSuctionLine(engine));
  const isEnough = verdict === 1 && quantity.startsWith('capacity') && betterSide(engine, quantity) === 1;
  return {
    type: quantity,
    // More capacity than expected is no fault.
    target_ref: isEnough ? 0 : verdict,
    score: verdict === 1 && critical ? 1 : 0,
  };
}

/** The verdict that is shown. The one of the latest pass votes for faults, and that goes by a narrower band. */
export function shownVerdict(engine: EngineState, quantity: DataKey): DiagnosticEntry['target_ref'] {
  const verdict = engine.diagnostics[quantity]?.target_ref;
  if (!isJudged(engine, quantity)) return undefined;
  const reading = Number(knownReading(engine, quantity));
  const isRight =
    (verdict === -1 && reading >= Number(furthestRight(engine, quantity, '_ideal_low'))) ||
    (verdict === 1 && reading <= Number(furthestRight(engine, quantity, '_ideal_high')));
  return isRight ? 0 : verdict;
}

/** Judges a gas furnace value against its band. */
export function compareTargetsHeating(engine: EngineState, value: unknown, quantity: string): DiagnosticEntry {
  const { targets_heating } = engine;
  const verdict = judge(value, () => readBand(targets_heating, quantity));
  return { type: quantity, target_ref: verdict, score: 0 };
}
