import { hasReading, isEntered, isSet, type Loose } from '../../../engine/formulas/presence';
import { fixedDecimals } from '../../../engine/units/number-text';
import type { RAVAzedavo } from '../../../engine/ravazedavo';
import type { TestRecords } from '../../report-records';
import type { FormField, Label } from '../form';

/** A saved test with its records. */
export type Saved = TestRecords;
/** The engine as it measures. */
export type Live = Pick<
  RAVAzedavo,
  | 'title24'
  | 'system_type'
  | 'ah_make'
  | 'ah_model'
  | 'condenser_make'
  | 'condenser_model'
  | 'condenser_serial'
  | 'evaporator_model'
  | 'efficiency_seasonal'
  | 'tonnage_nominal'
  | 'metering_device'
  | 'refrigerant'
  | 'outdoor_dry_bulb_rated'
  | 'temperature_entering_dry_bulb_rated'
  | 'temperature_entering_wet_bulb_rated'
  | 'data'
  | 'targets'
>;

interface Place {
  x: number;
  y: number;
  /** Points; 18 unless given. */
  size?: number;
}

/** A text that a saved test and the engine answer in their own ways, and sometimes in places of their own. */
interface Line extends Place {
  caption?: string;
  length: number;
  height?: number;
  bold?: boolean;
  saved?: (records: Saved) => string;
  live?: (engine: Live) => Loose;
  liveAt?: Partial<Place>;
}

interface Box {
  caption?: string;
  x: number;
  y: number;
  saved?: (records: Saved) => boolean;
  live?: (engine: Live) => boolean;
}

/** One table for the blank form and for both ways of filling it in. */
export type Title24Field = Label | Line | Box;

const SIZE = 18;
const RIGHT = 5.3;

const typeOf = (size = SIZE, bold = false) => ({ size, style: bold ? 'bold' : 'normal' }) as const;

export function savedField(field: Title24Field): FormField<Saved> {
  if ('label' in field) return field;
  const { caption, x, y } = field;
  if (!('length' in field)) return { caption, x, y, isChecked: field.saved ?? (() => false) };
  const { length, height, size, bold, saved = () => '' } = field;
  return { caption, x, y, length, height, type: typeOf(size, bold), answer: saved };
}

export function liveField(field: Title24Field): FormField<Live> {
  if ('label' in field) return field;
  if (!('length' in field)) return { x: field.x, y: field.y, isChecked: field.live ?? (() => false) };
  const { live, bold, height } = field;
  const { x, y, size } = { x: field.x, y: field.y, size: SIZE, ...field.liveAt };
  return {
    x,
    y,
    height,
    length: Math.min(field.length, RIGHT - x),
    type: typeOf(size, bold),
    answer: (engine) => {
      const value = live?.(engine);
      return hasReading(value) || typeof value === 'string' ? short(value) : '';
    },
  };
}

// The form of a saved test leaves out missing values, zeros and false.
export const stored = (value: Loose): string => (isSet(value) ? String(value) : '');
export const rounded = (value: Loose, decimals = 0): string =>
  isEntered(value) ? fixedDecimals(Number(value), decimals) : '';
/** A reading, of which 0 is one. */
export const reading = (value: Loose, decimals: number): string =>
  hasReading(value) ? fixedDecimals(Number(value), decimals) : '';
/** As it is kept, but for the digits that calculating leaves behind. */
export const short = (value: Loose): string =>
  String(typeof value === 'number' ? Number(fixedDecimals(value, 2)) : value);
/** The day of a stored moment. */
export const day = (value: Loose): string => stored(value).slice(0, 10);
/** Flags are stored in two ways. */
export const isOn = (flag: Loose): boolean => flag === true || flag === 1;
