import { isRecord } from '../../global-vars/records';

/** The sides of the system: low (evaporator) and high (condenser). */
export type Side = 'evaporator' | 'condenser';

/**
 * A curve of the 8th degree as the refrigerant table keeps it: every number is a text ("3.87231896798E+001"),
 * or a list of texts when the curve consists of pieces. `a` belongs to the power 0, `i` to the power 8.
 */
export type Polynomial = Record<
  'a' | 'b' | 'c' | 'd' | 'e' | 'f' | 'g' | 'h' | 'i' | 'lower_bounds' | 'upper_bounds',
  string | string[]
>;

/**
 * A refrigerant. Temperatures in °F, pressures in psia. Blends have the dew and bubble curves, the others the plain
 * ones.
 */
export interface RefrigerantRecord {
  name: string;
  /** "#" and 3 or 6 hexadecimal digits. */
  hex: string;
  color?: string | null;
  class?: string | null;
  high_glide?: boolean;
  t_to_p?: Polynomial;
  p_to_t?: Polynomial;
  t_to_p_dew?: Polynomial;
  t_to_p_bubble?: Polynomial;
  p_to_t_dew?: Polynomial;
  p_to_t_bubble?: Polynomial;
  /** The gauges of the active refrigerant: tops in psig, saturation scales in °F. */
  evaporator_upper_bounds?: number;
  condenser_upper_bounds?: number;
  evaporator_saturation_lower_bounds?: number;
  condenser_saturation_lower_bounds?: number;
  evaporator_saturation_upper_bounds?: number;
  condenser_saturation_upper_bounds?: number;
}

const isRefrigerant = (value: unknown): value is RefrigerantRecord =>
  isRecord(value) && typeof value['name'] === 'string' && typeof value['hex'] === 'string';

/** The records of a parsed refrigerants.json in their order, or undefined when it is not such a table. */
export function readRefrigerantTable(json: unknown): RefrigerantRecord[] | undefined {
  const objects = isRecord(json) ? json['objects'] : undefined;
  return Array.isArray(objects) && objects.length > 0 && objects.every(isRefrigerant) ? objects : undefined;
}

/** What refrigerants are called beside their numbers. There is an R410B, too, but "410" always means R410A. */
const COMMON_NAMES: Partial<Record<string, string>> = {
  '410': '410A',
  PROPANE: '290',
  ISOBUTANE: '600A',
  AMMONIA: '717',
  CO2: '744',
};

/** The number with its letters: "410A" of "R-410a", "HFC 410A" and "410A (blend)". */
function designation(name: string): string {
  const [, number = '', letters = '', letter = ''] =
    /(\d{2,4})(?:([A-Z]{1,2})|[ -]([A-Z]))?(?![A-Z0-9])/.exec(name.toUpperCase()) ?? [];
  const read = number + letters + letter || name.trim().toUpperCase();
  return COMMON_NAMES[read] ?? read;
}

/**
 * The refrigerant that a name from another app or record means; undefined when it means none of the table, or several.
 */
export function readRefrigerant(table: readonly RefrigerantRecord[], name: string): RefrigerantRecord | undefined {
  const wanted = designation(name);
  const exact = table.find((record) => record.name === name || designation(record.name) === wanted);
  if (exact || !/^\d+$/.test(wanted)) return exact;
  // "R404" and "R134": there is only one of them.
  const kin = table.filter((record) => designation(record.name).replace(/\D+$/, '') === wanted);
  return kin.length === 1 ? kin[0] : undefined;
}

/** The record of that name, however it is written; the table's first when it means none. */
export const findRefrigerant = (table: readonly RefrigerantRecord[], name: string): RefrigerantRecord | undefined =>
  readRefrigerant(table, name) ?? table[0];
