/*
 * Describes a form as data, with three blocks that each depend on one question put to the
 * project's type: grades with photos, a thermostat with photos, or an ID with photos. The title
 * asks the same questions as the blocks, so both have to change together when a question is added.
 * A type that asks for none of them gets an empty title.
 */
import type { Form, FormRow } from '../../../components/form/form';
import { asked, asks } from '../../../providers/global-vars/project-types';

const CONDITIONS = ['Brand New', 'OK', 'Needs Cleaning', 'Needs Replacing'];

/**
 * Makes two rows for a part, a choice and a photo, with names built from the part: 'filter' gives
 * the field equipment.filter_current_condition and the photo pre_filter. A new part therefore
 * needs a field and a photo that follow this pattern.
 */
const graded = (part: 'condenser' | 'evaporator' | 'filter' | 'blower', label: string): FormRow[] => [
  { label, field: `equipment.${part}_current_condition`, options: CONDITIONS },
  { label, photo: `pre_${part}` },
];
/**
 * Takes a plain photo tag or the object that sent makes, so the second and the third block share
 * it.
 */
const pictured = (label: string, photo: FormRow['photo']): FormRow[] => [
  { label, as: 'heading' },
  { label, photo },
];
/** These photos go to the vendor's cloud. */
const sent = (tag: string) => ({ tag, listed: true, ask: true });

/** In which state the system was found, and the photos that a program asks for. */
export const CONDITION_FORM: Form = {
  // The grades come first: a type that asks for both grades and photos is titled 'Current
  // Condition', although the blocks decide one by one whether they show.
  title: ({ type }) => {
    if (asks(type, 'condition')) return 'Current Condition';
    return asks(type, 'photos') || asks(type, 'thermostat photos') ? 'Photo Documentation' : '';
  },
  section: 'equipment_information.current_condition',
  blocks: [
    {
      rows: [
        ...graded('condenser', 'Condenser'),
        ...graded('evaporator', 'Evaporator'),
        ...graded('filter', 'Filter'),
        ...graded('blower', 'Blower'),
      ],
      shown: asked('condition'),
    },
    {
      rows: [
        {
          label: 'Thermostat',
          field: 'equipment.thermostat_type',
          options: ['Analog', 'Digital', { value: 'Programmable', text: 'Programmable Digital' }, 'Smart'],
          mark: false,
        },
        { label: 'Thermostat', photo: 'thermostat' },
        ...pictured('Condenser', 'condenser'),
        ...pictured('Air Handler / Furnace', 'air_handler'),
        ...pictured('Invoice', 'invoice'),
      ],
      shown: asked('photos'),
    },
    {
      rows: [
        {
          label: 'DozidadUzede ID',
          field: 'equipment.dozidaduzede_id',
          upperCase: true,
          scan: true,
          mark: false,
        },
        { label: 'DozidadUzede ID', photo: sent('dozidaduzede_id') },
        ...pictured('Condenser', sent('condenser')),
        ...pictured('Air Handler / Furnace', sent('air_handler')),
        ...pictured('Evaporator', sent('evaporator')),
      ],
      shown: asked('thermostat photos'),
    },
  ],
};
