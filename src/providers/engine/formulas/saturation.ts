import { evaluate, pieceAt } from './polynomial';
import type { RefrigerantRecord, Side } from './refrigerant-table';

/** Pressure of the standard atmosphere, psia. */
export const STANDARD_ATMOSPHERE = 14.696;

/** Dew and bubble temperature, °F, at an absolute pressure, psia; the bubble curve's range picks the piece for both. */
function glideAt(refrigerant: RefrigerantRecord, pressure: number): { bubble: number; dew: number } | undefined {
  const { p_to_t_bubble: bubble, p_to_t_dew: dew } = refrigerant;
  const piece = bubble ? pieceAt(bubble, pressure) : -1;
  if (!bubble || !dew || piece < 0) return undefined;
  return { bubble: evaluate(bubble, pressure, piece), dew: evaluate(dew, pressure, piece) };
}

/** Temperature, °F, of a refrigerant without glide at an absolute pressure, psia. */
function boilingPointAt({ p_to_t: curve }: RefrigerantRecord, pressure: number): number | undefined {
  const piece = curve ? pieceAt(curve, pressure) : -1;
  return curve && piece >= 0 ? evaluate(curve, pressure, piece) : undefined;
}

/**
 * The saturation temperature shown, °F, at a gauge pressure, psig. Of a blend it is the weighted centre of the glide
 * in the evaporator and the midpoint in the condenser; without a side a blend has none.
 */
export function saturationTemperature(
  refrigerant: RefrigerantRecord,
  pressure: number,
  side?: Side,
  atmosphere = STANDARD_ATMOSPHERE,
): number | undefined {
  if (!side || !refrigerant.p_to_t_dew) return boilingPointAt(refrigerant, pressure + atmosphere);
  const glide = glideAt(refrigerant, pressure + atmosphere);
  if (!glide) return undefined;
  return side === 'evaporator' ? 0.4 * glide.bubble + 0.6 * glide.dew : (glide.bubble + glide.dew) / 2;
}

/**
 * The saturation temperature, °F, at a gauge pressure, psig, from which superheat (evaporator: dew point) and
 * subcooling (condenser: bubble point) are measured.
 */
export function saturationForSHSC(
  refrigerant: RefrigerantRecord,
  pressure: number,
  side?: Side,
  atmosphere = STANDARD_ATMOSPHERE,
): number | undefined {
  if (!side || !refrigerant.p_to_t_dew) return boilingPointAt(refrigerant, pressure + atmosphere);
  return glideAt(refrigerant, pressure + atmosphere)?.[side === 'evaporator' ? 'dew' : 'bubble'];
}

/** The gauge pressure, psig, at a saturation temperature, °F; 0 when the refrigerant has no curve for the request. */
export function saturationPressure(
  refrigerant: RefrigerantRecord,
  temperature: number,
  side?: Side,
  atmosphere = STANDARD_ATMOSPHERE,
): number {
  const { t_to_p: plain, t_to_p_dew: dew, t_to_p_bubble: bubble } = refrigerant;
  if (!side || !dew) return plain ? evaluate(plain, temperature) - atmosphere : 0;
  if (!bubble) return 0;
  const [atBubble, atDew] = [evaluate(bubble, temperature) - atmosphere, evaluate(dew, temperature) - atmosphere];
  return side === 'evaporator' ? 0.4 * atBubble + 0.6 * atDew : (atBubble + atDew) / 2;
}

const hasCurves = ({ t_to_p, t_to_p_dew }: RefrigerantRecord): boolean => Boolean(t_to_p ?? t_to_p_dew);

/** The top of a pressure gauge, psig: the pressure at the end of its saturation scale, rounded up to 10. */
const gaugeTop = (refrigerant: RefrigerantRecord, side: Side, temperature: number): number =>
  Math.max(10, Math.ceil(saturationPressure(refrigerant, temperature, side) / 10) * 10);

/** The start of a saturation scale, °F: what belongs to 0 psig, or the refrigerant's coldest where nothing does. */
const scaleStart = (refrigerant: RefrigerantRecord, side: Side): number =>
  saturationTemperature(refrigerant, 0, side) ?? Number((refrigerant.t_to_p ?? refrigerant.t_to_p_dew)?.lower_bounds);

/**
 * The ends of the two gauges for a refrigerant: pressures in psig, saturation temperatures in °F. A record without
 * curves, as the engine holds one before the table arrives, has only the fixed ones.
 */
export const gaugeBounds = (refrigerant: RefrigerantRecord) => ({
  ...(hasCurves(refrigerant) && {
    evaporator_upper_bounds: gaugeTop(refrigerant, 'evaporator', 80),
    condenser_upper_bounds: gaugeTop(refrigerant, 'condenser', 140),
    evaporator_saturation_lower_bounds: scaleStart(refrigerant, 'evaporator'),
    condenser_saturation_lower_bounds: scaleStart(refrigerant, 'condenser'),
  }),
  evaporator_saturation_upper_bounds: 80,
  condenser_saturation_upper_bounds: 140,
});
