import { isSet } from '../../../providers/engine/formulas/presence';
import type { FilterFields } from '../../../providers/global-vars/fields/equipment-forms';
import type { EquipmentRecord } from '../../../providers/global-vars/records';

/** Of returns in a system, and of further filters in a return. */
const MOST = 10;

const OLDER_FIELDS = [
  'filterType',
  'filterManufacturer',
  'filterSize1',
  'filterSize2',
  'filterSize3',
  'filterQuantity',
] as const;

const emptyFilter = (label: string): FilterFields => ({
  label,
  filterType: null,
  filterManufacturer: null,
  filterSize1: null,
  filterSize2: null,
  filterSize3: null,
  filterQuantity: 1,
});

/** False when the list is full. */
function add(list: FilterFields[]): boolean {
  if (list.length >= MOST) return false;
  list.push(emptyFilter(`Return ${list.length + 1}`));
  return true;
}

export const addFilter = (equipment: EquipmentRecord): boolean => add((equipment.filters ??= []));
export const addExtFilter = (equipment: EquipmentRecord, place: number): boolean =>
  add((equipment.filters![place].extendedFilters ??= []));

/** A system without a list gets its first return, with the one filter that the older layout keeps in the record itself. */
export function migrateFilters(equipment: EquipmentRecord): void {
  if (!equipment.filters) {
    const first = { ...emptyFilter('Return 1'), hasFilter: true };
    const older = equipment as FilterFields;
    for (const field of OLDER_FIELDS) if (isSet(older[field])) Object.assign(first, { [field]: older[field] });
    equipment.filters = [first];
  }
  for (const filter of equipment.filters.flatMap((one) => [...(one.extendedFilters ?? []), one]))
    if (!isSet(filter.filterQuantity)) filter.filterQuantity = 1;
}
