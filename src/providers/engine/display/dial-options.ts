/*
 * Builds the plain options from which the two large top dials and the small bottom ones are drawn.
 * Scales run over a fixed number of ticks, whatever the refrigerant; only the label functions turn
 * ticks into psig or °F. Those functions and the value labels keep the engine itself and read its
 * bounds, active factors and data when called, so the options need no rebuilding when these
 * change. The refrigerant's colour, in contrast, is fixed when a top dial is built.
 */
import type { Side } from '../formulas/refrigerant-table';
import type { EngineState } from '../state/engine-state';
import type { BottomCell, CellFactor, TopDial } from '../state/display-factors';
import { displaySettings } from './display-settings';
import { NEEDLE_COLOR } from './gauge-marks';
import { isDisplayKind, NO_VALUE, prettifyData } from '../units/prettify-data';

/** A coloured part of a dial's rim; thickness in px, radius in % of the dial's. */
interface DialBand {
  id?: string;
  from: number;
  to: number;
  color: string;
  thickness: number;
  outerRadius?: number;
  /** Width of the white border, px. */
  border: number;
}

interface DialScale {
  /**
   * Scales start at 0 even where the values do not; a lower temperature bound such as -40 is added
   * in the label text.
   */
  min: 0;
  /**
   * In ticks, not in psig or °F.
   */
  max: number;
  bands: DialBand[];
  /** Labels stand at both ends only, so many px outside the rim or, negative, inside. */
  labels?: { every: number; distance: number; fontSize: number; text: (tick: number) => string };
}

interface DialNeedle {
  /**
   * In ticks of the scale that `scale` points to.
   */
  value: number;
  /** Index of the scale on which it moves. */
  scale: number;
  visible: boolean;
  color: string;
}

/** What a dial needs that a charting component draws. Texts are made when the dial is drawn. */
export interface DialOptions {
  type: 'gauge';
  /** Degrees from 12 o'clock. */
  startAngle: number;
  endAngle: number;
  background: { color: 'transparent'; outerRadius: number };
  reflow: false;
  tooltip: false;
  needle: {
    border: number;
    baseWidth: number;
    topWidth: number;
    baseLength: number;
    rearLength: number;
    radius: number;
    pivotRadius: number;
    wrap: false;
    overshoot: number;
  };
  scales: DialScale[];
  needles: DialNeedle[];
  /** Markup. */
  valueLabel: () => string;
}

/**
 * The arc reaches equally far to both sides of 12 o'clock: 140 gives a top dial of 280 degrees, 95
 * a bottom one of 190.
 */
const dial = (
  reach: number,
  [radius, pivotRadius]: [number, number],
  rest: Pick<DialOptions, 'scales' | 'needles' | 'valueLabel'>,
): DialOptions => ({
  type: 'gauge',
  startAngle: -reach,
  endAngle: reach,
  background: { color: 'transparent', outerRadius: 105 },
  reflow: false,
  tooltip: false,
  needle: {
    border: 2,
    baseWidth: 3,
    topWidth: 1,
    baseLength: 20,
    rearLength: 0,
    radius,
    pivotRadius,
    wrap: false,
    overshoot: 5,
  },
  ...rest,
});

const COLD = ['#0080ff', '#0073e5', '#0066cc', '#0059b2', '#004c99', '#00407f', '#003366'];
const HOT = ['#ff3232', '#e52d2d', '#cc2828', '#b22323', '#991e1e', '#7f1919', '#661414'];
/**
 * Equals the 7 shades of 10 ticks each in the lists above; adding a shade means changing this too.
 */
const LENGTH = 70;

/**
 * The index sets the place: the first colour covers 0 to 10, the seventh 60 to 70.
 */
const shades = (colors: string[]): DialBand[] =>
  colors.map((color, index) => ({ from: index * 10, to: index * 10 + 10, color, thickness: 22, border: 2 }));

/**
 * Covers the whole scale in one colour, so it marks the refrigerant and no range of values.
 */
const refrigerantBand = (id: string, color: string): DialBand => ({
  id,
  from: 0,
  to: LENGTH,
  color,
  thickness: 6,
  outerRadius: 85,
  border: 0,
});

const scale = (max: number, bands: DialBand[] = [], labels?: DialScale['labels']): DialScale => ({
  min: 0,
  max,
  bands,
  labels,
});

/** How many psig a tick of a pressure scale of that length is. */
export const pressurePerTick = (engine: EngineState, length: number, side: Side): number =>
  engine.getRefrigerantPressureUpperBounds(side) / length;

/** The saturation temperatures at the ends of a side's scale, °F. */
export const temperatureEnds = ({ refrigerant }: EngineState, side: Side): { lower: number; upper: number } => ({
  lower: refrigerant[`${side}_saturation_lower_bounds`] ?? 0,
  upper: refrigerant[`${side}_saturation_upper_bounds`] ?? (side === 'evaporator' ? 80 : 140),
});

const pressureLabels = (engine: EngineState, side: Side): DialScale['labels'] => ({
  every: 7,
  distance: 15,
  fontSize: 14,
  // With an upper bound of 240 psig, tick 35 reads 35 * 240 / 70 = 120.
  text: (tick) => (tick * pressurePerTick(engine, LENGTH, side)).toFixed(0),
});

const temperatureLabels = (engine: EngineState, side: Side, length: number): DialScale['labels'] => ({
  every: length / 10,
  distance: -40,
  fontSize: 12,
  // Linear between the two ends: from -40 to 140 °F over 100 ticks, tick 50 reads 50 * 180 / 100 -
  // 40 = 50.
  text: (tick) => {
    const { lower, upper } = temperatureEnds(engine, side);
    return ((tick * (upper - lower)) / length + lower).toFixed(0);
  },
});

/** The live needle, and the one that shows a pressure which nobody has measured. */
const liveAndGhost = (ghostScale: number): DialNeedle[] => [
  { value: 0, scale: 0, visible: true, color: NEEDLE_COLOR },
  { value: 0, scale: ghostScale, visible: false, color: '#31c3ff' },
];

/**
 * The texts go in as markup without escaping, which units and labels with tags rely on; text from
 * stored settings must be escaped before it gets here.
 */
const lines = (...texts: string[]): string =>
  `<div class="dial-value">${texts.map((text) => `<div>${text}</div>`).join('')}</div>`;

/**
 * A cell without a key, or with the marker 'icon', has no reading to look up. A format that is no
 * display kind is dropped rather than passed on.
 */
function shown(engine: EngineState, { value, format }: CellFactor): string {
  if (!value || value === 'icon') return NO_VALUE;
  // Widened because a factor may name a key that the data lack; the lookup then gives undefined.
  const readings: Partial<Record<string, unknown>> = engine.data;
  return prettifyData(readings[value], format && isDisplayKind(format) ? format : undefined, displaySettings(engine));
}

/**
 * Puts the second value, a temperature, above the first, a pressure; both formats are set here and
 * not taken from the factor.
 */
const topLabel = (engine: EngineState, position: TopDial) => (): string => {
  const { value, unit, value2, unit2 } = engine.activeDisplayFactors[position];
  return lines(
    `${shown(engine, { value: value2, format: 'temperature1' })} ${unit2}`,
    `${shown(engine, { value, format: 'pressure' })} ${unit}`,
  );
};

/**
 * The factor is fetched inside the returned function, so a dial built for one view also labels the
 * next one.
 */
const cellLabel = (engine: EngineState, position: BottomCell) => (): string => {
  const factor = engine.activeDisplayFactors[position];
  return lines(factor.unit ?? '', shown(engine, factor), `<span class="capitals">${factor.type ?? ''}</span>`);
};

/**
 * The ghost needle moves on the last scale, index 2, which has neither bands nor labels. A scale
 * inserted before it would shift that index.
 */
export const lowSideDial = (engine: EngineState, refrigerantColor: string): DialOptions =>
  dial(140, [102, 7], {
    scales: [
      scale(LENGTH, shades(COLD), pressureLabels(engine, 'evaporator')),
      scale(
        LENGTH,
        [refrigerantBand('refColorLeft', refrigerantColor)],
        temperatureLabels(engine, 'evaporator', LENGTH),
      ),
      scale(LENGTH),
    ],
    needles: liveAndGhost(2),
    valueLabel: topLabel(engine, 'topLeft'),
  });

/**
 * Unlike the low side, shades and refrigerant band lie on separate scales and the temperatures
 * have one of 100 ticks, so the ghost's scale has index 3.
 */
export const highSideDial = (engine: EngineState, refrigerantColor: string): DialOptions =>
  dial(140, [102, 7], {
    scales: [
      scale(LENGTH, [refrigerantBand('refColorRight', refrigerantColor)], pressureLabels(engine, 'condenser')),
      scale(LENGTH, shades(HOT)),
      scale(100, [], temperatureLabels(engine, 'condenser', 100)),
      scale(LENGTH),
    ],
    needles: liveAndGhost(3),
    valueLabel: topLabel(engine, 'topRight'),
  });

/** Below, within and above the band of good values. */
const ZONES: DialBand[] = [
  { from: 0, to: 33.3, color: '#0080ff', thickness: 10, border: 3 },
  { from: 33.3, to: 66.6, color: '#89c92e', thickness: 10, border: 3 },
  { from: 66.6, to: 100, color: '#ff3232', thickness: 10, border: 3 },
];

/**
 * All bottom dials share the one array of zones, so a band must not be changed in place for a
 * single cell.
 */
export const cellDial = (engine: EngineState, position: BottomCell): DialOptions =>
  dial(95, [100, 5], {
    scales: [scale(100, ZONES)],
    needles: [{ value: 0, scale: 0, visible: true, color: NEEDLE_COLOR }],
    valueLabel: cellLabel(engine, position),
  });
