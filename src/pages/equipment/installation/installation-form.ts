/*
 * Describes the form on how a system was built in. Line set, ducts and belts are fixed blocks,
 * while the blocks of the returns are made from the record each time, because their number and
 * their filters change. The fields of a return are addressed by its place in the list, so the
 * blocks must be built anew after something is added or removed. Adding goes through functions
 * that refuse beyond a limit, and the refusal is then told in a dialog. Older records are migrated
 * when the form begins.
 */
import { fillIn } from '../../../components/form/fill-in';
import type { Deed, Form, FormBlock, FormRow, FormServices } from '../../../components/form/form';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { isVendorType } from '../../../providers/global-vars/project-types';
import { LIQUID_LINES, SUCTION_LINES } from '../../measure/system-info/options';
import { addExtFilter, addFilter, migrateFilters } from './returns';

type Is = (records: ProjectRecords) => boolean;
const isSplit: Is = ({ equipment }) => equipment.system_type === 'Split';
const isVendor: Is = ({ type }) => isVendorType(type);

const LOCATIONS = ['Attic', { value: 'Basement', text: 'Basement / Crawl Space' }, 'Underground'];

const TYPES = [
  { value: 'fiberglass', text: 'Fiberglass' },
  { value: 'pleated', text: 'Pleated' },
  { value: 'pleated40', text: 'Pleated 40' },
  { value: 'electronic', text: 'Electronic' },
  { value: 'hog-hair', text: 'Hog Hair' },
  { value: 'metal', text: 'Metal' },
  { value: 'electrostatic', text: 'Electrostatic' },
  { value: 'media', text: 'Media' },
  { value: 'hepa', text: 'HEPA' },
];
/** Length, width and thickness, inches. */
const SIZES = [
  '6 8 10 12 12.125 12.5 13 14 15 16 16.25 16.375 16.5 17 17.5 18 19.875 20 21 21.25 21.5 22 23.5 24 25 30',
  '8 10 12 14 15 16 18 20 21 21.25 21.5 21.625 22 22.25 23 23.25 23.3125 23.375 23.5 24 24.5 25 25.25 26 27 28 30 32 34 35 36',
  '1 2 3 3.75 4 4.25 5 6',
].map((sizes) => sizes.split(' '));

const ABOUT_TYPES = [
  'Fiberglass: catches lint and coarse dust, and hardly slows the air.',
  'Pleated: catches fine dust. Pleated 40 does so with more surface.',
  'Electronic, electrostatic: charge the dust, which then clings.',
  'Hog hair, metal: coarse, can be washed.',
  'Media: several inches thick, for a cabinet of its own.',
  'HEPA: catches nearly all, and needs a fan that is made for it.',
].join('<br><br>');

const filterInfo: Deed = (_, { dialogs }) => dialogs.tell('Filter Types', ABOUT_TYPES, 'OK', { in: 'message' });

/**
 * Runs when addFilter or addExtFilter returns something falsy, so it answers a refused return as
 * well as a refused filter.
 */
const full = ({ dialogs }: FormServices): Promise<void> =>
  dialogs.tell('Filter Limit Reached', 'Currently only 10 returns can be added to a system.', 'Dismiss');

/**
 * Sets the defaults for the general rows, among them that they show for split systems only. The
 * rest is spread last and so can replace them: the install dates show by vendor instead, whatever
 * the system's type.
 */
const line = (field: FormRow['field'], label: string, rest: Partial<FormRow>): FormRow => ({
  label,
  field,
  mark: false,
  shown: isSplit,
  ...rest,
});

const GENERAL: FormRow[] = [
  line('equipment.outdoor_equipment_install_date', 'Outdoor Equip. Install Date', { as: 'date', shown: isVendor }),
  line('equipment.indoor_equipment_install_date', 'Indoor Equip. Install Date', { as: 'date', shown: isVendor }),
  line('equipment.line_set_length', 'Line Set Equiv Length', { kind: 'length1', placeholder: 'i.e. 25' }),
  line('equipment.line_set_location', 'Line Set Location', { options: LOCATIONS }),
  line('equipment.line_set_lift', 'Line Set Lift', { kind: 'length1', placeholder: 'i.e. 30' }),
  line('equipment.equipment_location', 'Location', {
    options: ['Roof', 'Ground'],
    // Shown for package units, where the line set rows are hidden. A system of yet another type
    // gets neither.
    shown: ({ equipment }) => equipment.system_type === 'Package',
  }),
  line('equipment.line_set_liquid_line_diameter', 'Liquid Line Diameter', { unit: 'in', options: LIQUID_LINES }),
  line('equipment.line_set_suction_line_diameter', 'Suction Line Diameter', { unit: 'in', options: SUCTION_LINES }),
];

/** The fields of a filter, kept at a place in the record. */
function filterRows(
  place: `equipment.filters.${number}` | `equipment.filters.${number}.extendedFilters.${number}`,
  number?: number,
): FormRow[] {
  // The return's own filter has no number and reads 'Filter Type'; further ones are told apart as
  // in 'Filter 2 Type'.
  const name = number ? `Filter ${number} ` : 'Filter ';
  // The record counts the dimensions from one, the list of sizes from zero: dimension 2 writes
  // filterSize2 and offers SIZES[1], the widths.
  const size = (dimension: 1 | 2 | 3, label: string): FormRow => ({
    label: `${name}${label}`,
    unit: 'in',
    field: `${place}.filterSize${dimension}` as FormRow['field'],
    options: SIZES[dimension - 1],
    mark: false,
  });
  // The path is put together from text and cast, so the compiler doesn't check the field's name. A
  // misspelt one would compile and point to a field that nothing else reads.
  const row = (field: string, label: string, rest: Partial<FormRow>): FormRow => ({
    label: `${name}${label}`,
    field: `${place}.${field}` as FormRow['field'],
    mark: false,
    ...rest,
  });
  return [
    row('filterChangeDate', 'Change Date', { as: 'date' }),
    row('filterType', 'Type', { options: TYPES }),
    row('filterManufacturer', 'Manufacturer', { placeholder: 'Manufacturer' }),
    row('filterQuantity', 'Quantity', { as: 'digits', placeholder: '1' }),
    size(1, 'Length'),
    size(2, 'Width'),
    size(3, 'Thickness'),
  ];
}

/** One return of the system, with its own filter and further ones. */
function returnBlock({ equipment }: ProjectRecords, place: number): FormBlock {
  // This is the entry in the record itself and not a copy, so folding the block is kept in the
  // record along with the return. The place must exist; the caller gets it by mapping over the
  // list.
  const opening = equipment.filters![place];
  // Without further filters this is a new empty list that isn't part of the record. Nothing is
  // written to it, since the rows that remove a filter exist only for entries of a real list.
  const further = opening.extendedFilters ?? [];
  return {
    title: opening.label || `Return ${place + 1}`,
    pale: true,
    fold: { open: () => !opening.collapsed, toggle: () => void (opening.collapsed = !opening.collapsed) },
    rows: [
      { label: 'Return', field: `equipment.filters.${place}.label`, mark: false },
      { label: 'Filters in Return', field: `equipment.filters.${place}.hasFilter`, as: 'switch', mark: false },
      ...(opening.hasFilter
        ? [
            ...filterRows(`equipment.filters.${place}`),
            ...further.flatMap((_, i): FormRow[] => [
              { label: `Filter ${i + 2}`, as: 'heading' },
              ...filterRows(`equipment.filters.${place}.extendedFilters.${i}`, i + 2),
              {
                label: `Remove Filter ${i + 2}`,
                // Takes the filter out of the record's own list. Those behind it move up, and as
                // their numbers come from the place, Filter 3 reads Filter 2 at the next build.
                act: () => void further.splice(i, 1),
                destructive: true,
              },
            ]),
            {
              label: 'Add Filter',
              // The message appears only if no filter could be added; a truthy result ends the
              // expression before it.
              act: ({ equipment }: ProjectRecords, services: FormServices) =>
                addExtFilter(equipment, place) || full(services),
            },
            { label: 'About Filter Types', act: filterInfo },
          ]
        : []),
      {
        label: 'Remove Return',
        // The returns behind it move up one place, so their field paths change at the next build.
        // Their labels are stored and stay: after Return 2 is removed, the next one is still
        // called Return 3.
        act: ({ equipment }) => void equipment.filters?.splice(place, 1),
        destructive: true,
      },
    ],
  };
}

/**
 * These blocks don't depend on the records, so they exist once and are shared by the forms that
 * installationForm makes. State that belongs to one form must not be put here.
 */
const BLOCKS: FormBlock[] = [
  { title: 'General', rows: GENERAL },
  { title: 'Ducts', rows: [{ label: 'Zoned System', field: 'equipment.zoned_sytem', as: 'switch' }] },
  {
    title: 'Belts',
    rows: [
      {
        label: 'Number of Belts',
        field: 'equipment.belt_count',
        options: ['1', '2', '3', '4', '5', '6', '7', '8', '9', '10'],
        mark: false,
      },
      { label: 'Belt Size', field: 'equipment.belt_size', placeholder: 'Belt Size', mark: false },
      {
        label: 'Calculate Belt Size',
        // Passes the project's key on, because the calculator writes its result straight into
        // equipment.belt_size, the field of the row before this one.
        act: ({ key }, { navigation }) => navigation.push('BeltSizeCalculatorModal', { project: key }),
      },
    ],
  },
];

/** How a system was built in: its line set, its ducts, its belts and its returns. */
export function installationForm(): Form {
  // Lives as long as the form and starts unfolded with each new one. It differs from the fold of a
  // single return, which is kept in the record.
  let showReturns = true;
  return {
    title: 'Installation Information',
    section: 'equipment_information.installation_information',
    // The migration runs inside fillIn, so a first return that it adds is taken back if nothing is
    // entered before the form is left.
    begin: ({ equipment }) => fillIn(equipment, () => migrateFilters(equipment)),
    submit: ['flag', 'validate', (_, { engine }) => engine.setActiveDisplay(), 'store'],
    // A function, so that the list follows the record: two returns give the three fixed blocks,
    // the heading, two return blocks and the one with 'Add Return', seven in all. When folded,
    // only the first four remain; the heading has to stay, as it carries the fold.
    blocks: (records) => [
      ...BLOCKS,
      {
        title: 'Returns & Filters',
        fold: { open: () => showReturns, toggle: () => void (showReturns = !showReturns) },
        rows: [],
      },
      ...(showReturns
        ? [
            ...(records.equipment.filters ?? []).map((_, place) => returnBlock(records, place)),
            {
              rows: [
                {
                  label: 'Add Return',
                  act: ({ equipment }: ProjectRecords, services: FormServices) =>
                    addFilter(equipment) || full(services),
                },
              ],
            },
          ]
        : []),
    ],
  };
}
