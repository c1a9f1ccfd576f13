import type { Side } from '../formulas/refrigerant-table';
import type { Loose } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import type { DataKey, Reading } from '../state/keys';
import type { HeatingKey } from '../state/heating-keys';
import type { DiagnosticEntry } from '../state/families';
import { readingOf, type Amount } from '../formulas/amounts';
import { readBand, type TargetBand } from '../targets/band';
import { shownBand } from '../targets/wider-bands';
import { BOTTOM_REST, TOP_REST } from './gauge-marks';

/** Where the scales of the top dials and the play of the bottom needles end. */
const TOP_END = 50;
const BOTTOM_END = 10;

/** NaN stays NaN: such a needle has no place. */
const within = (angle: number, start: number, end: number): number => Math.min(Math.max(angle, start), end);

/** The angle on a top dial whose scale runs evenly between two values; none for a missing value. */
export function evenAngle(reading: Loose, from: number, to: number): Amount {
  const value = readingOf(reading);
  if (value === undefined) return undefined;
  return within(TOP_REST + ((TOP_END - TOP_REST) * (value - from)) / (to - from), TOP_REST, TOP_END);
}

/** The efficiency of a furnace, %, on the right dial, whose scale begins below that of any furnace. */
export const efficiencyAngle = (efficiency: Loose): Amount => evenAngle(efficiency, 50, 100);

export const pressureAngle = (engine: EngineState, pressure: Loose, side: Side): Amount =>
  evenAngle(pressure, 0, engine.getRefrigerantPressureUpperBounds(side));

/** A value beside its band, with the verdict of the latest pass. */
interface Placed extends TargetBand {
  value: number;
  zone: DiagnosticEntry['target_ref'];
}

/** None unless the value, all of its band and a verdict are there. */
function place(
  reading: Reading,
  band: TargetBand | undefined,
  verdict: DiagnosticEntry | undefined,
): Placed | undefined {
  const value = readingOf(reading);
  return value === undefined || !band || !verdict ? undefined : { value, ...band, zone: verdict.target_ref };
}

/** How far a value has come from one edge of its zone to the other. */
const share = (value: number, from: number, to: number): number => (value - from) / (to - from);

/** By the band that is shown: what lies outside the narrower one of the diagnosis may lie in it. */
function placeCooling(engine: EngineState, reading: Reading, key: DataKey): Placed | undefined {
  const at = place(reading, shownBand(engine, key), engine.diagnostics[key]);
  const isRight = (at?.zone === -1 && at.value >= at.idealFrom) || (at?.zone === 1 && at.value <= at.idealTo);
  return at && isRight ? { ...at, zone: 0 } : at;
}

/** The angle on a top dial that shows a quantity against its band, as the guided charge does. */
export function topGaugeAngle(engine: EngineState, reading: Reading, key: DataKey): number {
  const at = placeCooling(engine, reading, key);
  let angle = TOP_REST;
  if (at?.zone === 0) angle = -150 + 120 * share(at.value, at.idealFrom, at.idealTo);
  else if (at?.zone === -1) angle = TOP_REST + 80 * share(at.value, at.bottom, at.idealFrom);
  else if (at?.zone === 1) angle = -30 + 80 * share(at.value, at.idealTo, at.top);
  return within(angle, TOP_REST, TOP_END);
}

/** The three zones of a bottom cell are equally wide. */
const ZONE = 63.3;
const belowBand = (at: Placed): number => -185 + ZONE * share(at.value, at.bottom, at.idealFrom);
const aboveBand = (at: Placed): number => -58.4 + ZONE * share(at.value, at.idealTo, at.top);

/** More capacity is never too much: its good zone reaches to the end of the scale. */
function capacityAngle(at: Placed): number {
  // The scale may begin within the band.
  if (at.zone === -1)
    return at.value < at.bottom ? BOTTOM_REST : -185 + 2 * ZONE * share(at.value, at.bottom, at.idealFrom);
  return at.zone === 0 ? -50 + 40.1 * share(at.value, at.idealFrom, at.top) : BOTTOM_REST;
}

export function cellAngle(engine: EngineState, reading: Reading, key: DataKey): number {
  const at = placeCooling(engine, reading, key);
  let angle = BOTTOM_REST;
  if (at && key === 'capacity_total') angle = capacityAngle(at);
  // What is better than its band stays at the edge.
  else if (at?.zone === 0) angle = -121.7 + ZONE * Math.min(share(at.value, at.idealFrom, at.idealTo), 1);
  else if (at?.zone === -1) angle = at.value < at.bottom ? BOTTOM_REST : belowBand(at);
  else if (at?.zone === 1) angle = at.value > at.top ? BOTTOM_END : aboveBand(at);
  return within(angle, BOTTOM_REST, BOTTOM_END);
}

/** The target of a furnace stands in the middle of the good zone, wherever it lies between the zone's edges. */
function heatingBandAngle(at: Placed, key: HeatingKey): number {
  const narrow = key === 'temperature_air' || key === 'temperature_stack';
  const half = narrow ? 10.55 : 31.65;
  if (at.value === at.target) return -90;
  if (at.value > at.target) return -90.05 + half * share(at.value, at.target, at.idealTo);
  return -185 + (narrow ? 84.4 : ZONE) + half * share(at.value, at.idealFrom, at.target);
}

export function heatingCellAngle(engine: EngineState, reading: Reading, key: HeatingKey): number {
  const at = place(reading, readBand(engine.targets_heating, key), engine.diagnostics_heating[key]);
  let angle = BOTTOM_REST;
  if (at?.zone === 0) angle = heatingBandAngle(at, key);
  else if (at?.zone === -1) angle = belowBand(at);
  else if (at?.zone === 1) angle = aboveBand(at);
  return within(angle, BOTTOM_REST, BOTTOM_END);
}

/** Path data of an arc about a point; degrees clockwise from 12 o'clock. Without a radius it draws nothing. */
export function describeArc(x: number, y: number, radius: number, startAngle: number, endAngle: number): string {
  if (!radius) return '';
  const point = (angle: number): string => {
    const radians = ((angle - 90) * Math.PI) / 180;
    return `${(x + radius * Math.cos(radians)).toFixed(2)} ${(y + radius * Math.sin(radians)).toFixed(2)}`;
  };
  const large = Math.abs(endAngle - startAngle) > 180 ? 1 : 0;
  const clockwise = endAngle >= startAngle ? 1 : 0;
  return `M ${point(startAngle)} A ${radius} ${radius} 0 ${large} ${clockwise} ${point(endAngle)}`;
}
