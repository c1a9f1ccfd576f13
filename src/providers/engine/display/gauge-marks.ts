/** The needles of the two top dials (low and high side), their target marks, and the needles of the bottom cells. */
export const NEEDLES = ['gauge1', 'gauge2', 'gauge3', 'gauge4', 'gauge5', 'gauge6', 'gauge7', 'gauge8'] as const;
export type NeedleId = (typeof NEEDLES)[number];

/** The pivot circles of the top needles, which take their colour. */
export type PivotId = 'gauge1-circle' | 'gauge2-circle';

export type DialSide = 'left' | 'right';
/** The band of good pressures at the rim of a top dial, with a tick at each end. */
export type TargetPathId = `${DialSide}-gauge-target-${'arc' | 'start-tick' | 'end-tick'}`;

/** The bands in the colour of the refrigerant's bottle. */
export type RefrigerantBandId = 'refColorLeft' | 'refColorRight';

export type GaugeId = NeedleId | PivotId | TargetPathId | RefrigerantBandId;

/** How one element of the dials looks. The element with that id draws it and knows nothing else. */
export interface GaugeMark {
  visible: boolean;
  /** Degrees, clockwise from 3 o'clock; the drawing turns it about the pivot of its dial. */
  angle: number;
  fill: string;
  stroke: string;
  /** In units of the dial's drawing. */
  strokeWidth: number;
  /** Path data of a target arc or tick; empty draws nothing. */
  path: string;
}
export type GaugeMarks = Record<GaugeId, GaugeMark>;

/** Where the scales of the top dials and of the bottom cells begin, and where their needles rest. */
export const TOP_REST = -230;
export const BOTTOM_REST = -190;

export const NEEDLE_COLOR = '#888';
const TARGET_COLOR = '#89c92e';

const mark = (changes: Partial<GaugeMark>): GaugeMark => ({
  visible: true,
  angle: 0,
  fill: NEEDLE_COLOR,
  stroke: NEEDLE_COLOR,
  strokeWidth: 1,
  path: '',
  ...changes,
});
const target = (): GaugeMark =>
  mark({ angle: -90, visible: false, fill: TARGET_COLOR, stroke: TARGET_COLOR, strokeWidth: 2 });
const targetPath = (): GaugeMark => mark({ fill: 'none', stroke: TARGET_COLOR, strokeWidth: 3 });
const refrigerantBand = (): GaugeMark => mark({ fill: '#d68ca1', stroke: '#d68ca1' });

/** Needles at rest, no targets. The marks are changed in place: a component may keep the one that it draws. */
export const initialGaugeMarks = (): GaugeMarks => ({
  gauge1: mark({ angle: TOP_REST }),
  gauge2: mark({ angle: TOP_REST }),
  'gauge1-circle': mark({}),
  'gauge2-circle': mark({}),
  gauge3: target(),
  gauge4: target(),
  gauge5: mark({ angle: BOTTOM_REST }),
  gauge6: mark({ angle: BOTTOM_REST }),
  gauge7: mark({ angle: BOTTOM_REST }),
  gauge8: mark({ angle: BOTTOM_REST }),
  'left-gauge-target-arc': targetPath(),
  'left-gauge-target-start-tick': targetPath(),
  'left-gauge-target-end-tick': targetPath(),
  'right-gauge-target-arc': targetPath(),
  'right-gauge-target-start-tick': targetPath(),
  'right-gauge-target-end-tick': targetPath(),
  refColorLeft: refrigerantBand(),
  refColorRight: refrigerantBand(),
});
