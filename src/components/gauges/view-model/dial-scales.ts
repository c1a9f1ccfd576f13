import type { RefrigerantRecord, Side } from '../../../providers/engine/formulas/refrigerant-table';
import { saturationPressure } from '../../../providers/engine/formulas/saturation';

/** The scale of a top dial runs over 280°, from lower left to lower right. */
const START = -230;
const SWEEP = 280;

export interface Ticks {
  long: number[];
  short: number[];
}

const onScale = (share: number): number => START + SWEEP * share;

/** Ticks at every `step` up to `top`, with four short ones between two long ones, and one where the scale ends. */
export function ticksUpTo(top: number, step: number): Ticks {
  const ticks: Ticks = { long: [], short: [] };
  const small = step / 5;
  for (let at = 0; at * small < top - small / 2; at++)
    ticks[at % 5 ? 'short' : 'long'].push(onScale((at * small) / top));
  ticks.long.push(START + SWEEP);
  return ticks;
}

/** Where the refrigerant boils at 20 °F, 40 °F and so on, as angles on the pressure scale of a side. */
function saturationNotches(refrigerant: RefrigerantRecord, side: Side, top: number): number[] {
  const notches: number[] = [];
  for (let temperature = -60; temperature <= 140; temperature += 20) {
    const share = saturationPressure(refrigerant, temperature, side) / top;
    if (share > 0.01 && share < 0.99) notches.push(onScale(share));
  }
  return notches;
}

export interface PressureScale {
  top: number;
  ticks: Ticks;
  notches: number[];
}
const scales = new WeakMap<RefrigerantRecord, Partial<Record<Side, PressureScale>>>();

/** The scale of a refrigerant up to a pressure. It is the same object at each reading, so that it isn't drawn anew. */
export function pressureScale(refrigerant: RefrigerantRecord, side: Side, top: number): PressureScale {
  const known = scales.get(refrigerant) ?? {};
  scales.set(refrigerant, known);
  const scale = known[side];
  if (scale?.top === top) return scale;
  const ticks = ticksUpTo(top, side === 'evaporator' ? 25 : 50);
  return (known[side] = { top, ticks, notches: saturationNotches(refrigerant, side, top) });
}
