import type { ListedChoice } from '../../../components/rows/choice-list';
import type { RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';

/** The partner firm's refrigerant, which bears its brand here. */
export const PARTNERS = 'R458A';

/** What one utility's programs allow. */
const PROGRAM_NAMES = ['R22', 'R407A', 'R410A'];

const row = ({ name, hex }: RefrigerantRecord): ListedChoice => ({
  value: name,
  text: name === PARTNERS ? `Sarnell Kelmo-20 (${name})` : name,
  icon: 'zv-refrigerant-tank',
  colour: hex,
});

export const refrigerantRow = (record: RefrigerantRecord, favourites: readonly string[]): ListedChoice => ({
  ...row(record),
  explained: record.high_glide === true,
  favourite: favourites.includes(record.name),
});

export const getRefrigerant = (table: readonly RefrigerantRecord[], name: string): RefrigerantRecord | undefined =>
  table.find((record) => record.name === name);

/** Records of these names in their order; a name without a record has none. */
export const recordsOf = (table: readonly RefrigerantRecord[], names: readonly string[]): RefrigerantRecord[] =>
  names.flatMap((name) => getRefrigerant(table, name) ?? []);

export const programRows = (table: readonly RefrigerantRecord[]): ListedChoice[] =>
  recordsOf(table, PROGRAM_NAMES).map(row);

/**
 * Finds refrigerants by what their row shows, or by any field of the record, such as the colour of the tank. Matching
 * rows come first: digits of a name also occur in the curves of other refrigerants.
 */
export function searchRefrigerants(table: readonly RefrigerantRecord[], text: string): readonly RefrigerantRecord[] {
  if (!text.trim()) return table;
  const has = (where: string): boolean => where.toLowerCase().includes(text.toLowerCase());
  const named = table.filter((record) => has(row(record).text));
  return [...named, ...table.filter((record) => !named.includes(record) && has(JSON.stringify(record)))];
}
