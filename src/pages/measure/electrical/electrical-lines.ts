import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { DataKey } from '../../../providers/engine/state/keys';
import { templatePaths } from '../shared/reading-row';

/** The components whose power is measured. */
export type Machine = 'ahu' | 'condenser' | 'strip';
export type Quantity = 'voltage' | 'amperage';
export type Line = 1 | 2 | 3;

/** How the engine's keys of a side end: those of the readings against ground, and all others. */
const ENDS = {
  ahu: { plain: '_ahu', ground: '_ahu_ph_to_gnd' },
  condenser: { plain: '', ground: '_ph_to_gnd' },
  strip: { plain: '_strip', ground: '_ph_to_gnd_strip' },
} as const;

/** One voltage or current of one line, measured between the lines or against ground. */
export interface ElectricalLine {
  side: Machine;
  quantity: Quantity;
  line: Line;
  toLine: DataKey;
  toGround: DataKey;
  /** Where a project's template says that the reading is required, and that it is missing. */
  required: readonly string[];
  missing: readonly string[];
  /** Its step in the guided capture. The strip has none of its own: its rows lead to the condensing unit's. */
  step: number;
}

const SIDES = ['ahu', 'condenser', 'strip'] as const;
const QUANTITIES = ['voltage', 'amperage'] as const;
const LINES = [1, 2, 3] as const;

const stepOf = (side: Machine, quantity: Quantity, line: Line): number =>
  line + (quantity === 'amperage' ? 3 : 0) + (side === 'ahu' ? 6 : 0);

export const ELECTRICAL_LINES: readonly ElectricalLine[] = SIDES.flatMap((side) =>
  QUANTITIES.flatMap((quantity) =>
    LINES.map((line) => {
      const toLine = `${quantity}_l${line}${ENDS[side].plain}` as const;
      const toGround = `${quantity}_l${line}${ENDS[side].ground}` as const;
      const marks = { required: templatePaths(toLine), missing: templatePaths(toGround) };
      return { side, quantity, line, toLine, toGround, ...marks, step: stepOf(side, quantity, line) };
    }),
  ),
);

const section = <S extends Machine>(
  side: S,
  title: string,
  power: 'power_ahu' | 'power_condenser' | 'power_strip',
) => ({
  side,
  title,
  power,
  powerFactor: `power_factor${ENDS[side].plain}` as const,
  voltage: `voltage_l1${ENDS[side].plain}` as const,
  amperage: `amperage_l1${ENDS[side].plain}` as const,
  lines: ELECTRICAL_LINES.filter((line) => line.side === side),
});

/** The components as the page shows them, with the keys of what belongs to a whole component. */
export const SECTIONS = [
  section('ahu', 'Evaporator Fan', 'power_ahu'),
  section('condenser', 'Condensing Unit', 'power_condenser'),
  section('strip', 'Electric Strip', 'power_strip'),
] as const;
export type Section = (typeof SECTIONS)[number];

/** The line that a step of the guided capture measures; none once it is done. */
export const lineOfStep = (step: number): ElectricalLine | undefined =>
  ELECTRICAL_LINES.find((line) => line.side !== 'strip' && line.step === step);

/** How a side is wired, and how it is measured. */
export interface Wiring {
  phase: string | null | undefined;
  /** 0 while no nominal voltage has been chosen. */
  volts: number;
  captureType: string | null | undefined;
}

type WiringFields = `${'phase' | 'voltage_nominal' | 'electrical_capture_type'}${'' | '_ahu' | '_strip'}`;

export function wiringOf(engine: Pick<RAVAzedavo, WiringFields>, side: Machine): Wiring {
  const end = ENDS[side].plain;
  return {
    phase: engine[`phase${end}`],
    volts: Number(engine[`voltage_nominal${end}`]) || 0,
    captureType: engine[`electrical_capture_type${end}`],
  };
}

/** What a row calls its reading. */
export function lineLabel({ quantity, line }: ElectricalLine, { phase, volts, captureType }: Wiring): string {
  const isSingle = phase === 'Single';
  const toGround = isSingle && captureType === 'Phase to Ground';
  if (quantity === 'amperage') return line === 1 && isSingle && !toGround ? 'Amperage L1 or L2' : `Amperage L${line}`;
  if (line === 1) return toGround ? (volts < 200 ? 'Voltage L1-N' : 'Voltage L1-GND') : 'Voltage L1-L2';
  if (line === 2) return isSingle ? 'Voltage L2-GND' : 'Voltage L2-L3';
  return 'Voltage L3-L1';
}
