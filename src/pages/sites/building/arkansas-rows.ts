/*
 * Lists the building questions for certain utility programs as plain data, which the building form
 * takes in as one of its blocks. A row's `shown` decides whether it appears, and `options` what
 * can be picked; both may be functions of the project's records. Conditions built with `asked` tie
 * a row to a question of the project type, while the owner's approval depends on an earlier
 * answer. Rows without `shown` set no condition of their own and rely on that of their block.
 */
import type { FormRow } from '../../../components/form/form';
import { asked, asks } from '../../../providers/global-vars/project-types';

const YES_NO = ['Yes', 'No'];
const VINTAGES = [
  { value: 'pre-1976', text: 'Pre-1976' },
  { value: '1977 to 1997', text: '1977-1997' },
  { value: '1998 to present', text: '1998-Present' },
];
/**
 * Offered in place of RESIDENCES where the project type asks about the household. The two lists
 * share no entry, so an answer picked from one is not an option in the other.
 */
const LOW_INCOME_RESIDENCES = [
  'Single Family',
  'Manufactured Home',
  'Multifamily Duplex',
  'Multifamily Triplex',
  'Multifamily Complex',
];
const RESIDENCES = ['Duplex', 'Triplex', 'Complex', 'Other'];
const COMMERCIAL_BUILDINGS = [
  'Assembly',
  'College',
  'Fast Food',
  'Full Menu',
  'Grocery',
  'Health Clinic',
  'Large Office',
  'Lodging',
  'Religious Worship',
  'Retail',
  'School',
  'Small Office',
];

/**
 * `rest` replaces its default as a whole: a call with two arguments gets Yes and No, while `{}` or
 * `{ as: 'tel' }` leaves the row without options. Being spread last, it could also override
 * `shown`.
 */
const ofHousehold = (
  label: string,
  field: FormRow['field'],
  rest: Partial<FormRow> = { options: YES_NO },
): FormRow => ({
  label,
  field,
  shown: asked('household'),
  ...rest,
});
/**
 * `as const` keeps the literal type 'number', which a row's `as` needs; it would otherwise widen
 * to string.
 */
const number = { as: 'number' } as const;

/** What the utility's five programs ask about a dwelling. */
export const ARKANSAS_ROWS: FormRow[] = [
  {
    label: 'Vintage of Home From VIN or Name Plate',
    field: 'site.vintage',
    options: VINTAGES,
    shown: asked('vintage'),
  },
  { label: 'Do you own or rent?', field: 'site.own_or_rent', options: ['Own', 'Rent'] },
  {
    label: 'Received owner approval?',
    field: 'site.owner_approval',
    as: 'tick',
    // Compares with the option's text in the row above, so the two must change together.
    shown: ({ site }) => site.own_or_rent === 'Rent',
  },
  {
    label: 'Residence Type',
    field: 'site.residence_type',
    options: ({ type }) => (asks(type, 'household') ? LOW_INCOME_RESIDENCES : RESIDENCES),
    shown: asked('residence'),
  },
  {
    label: 'Age of the property',
    field: 'site.age_of_property',
    options: ['9 years or less', '10 years or more'],
    shown: asked('residence'),
  },
  { label: 'Approximate Sq. Footage', field: 'site.approx_sq_footage', as: 'number' },
  ofHousehold('Owner Name', 'site.owner_name', {}),
  ofHousehold('Owner Phone', 'site.owner_phone', { as: 'tel' }),
  ofHousehold('Owner Email', 'site.owner_email', { as: 'email' }),
  ofHousehold('Li-HEAP eligible?', 'site.liheap_eligible'),
  ofHousehold('Eligibility', 'site.eligibility', { options: ['Self Certify', 'Document', 'Referral'] }),
  ofHousehold('Tenant age over 65?', 'site.tenant_age_65'),
  ofHousehold('Qualify for Health and Safety?', 'project.qualify_health_safety'),
  ofHousehold('% Affordable Fair Market rent', 'site.perc_affordable_rent', number),
  ofHousehold('% HUD Public Housing', 'site.perc_public_housing', number),
  ofHousehold('% HUD Housing Choice Voucher (Section 8)', 'site.perc_housing_voucher', number),
  ofHousehold('% USDA Rural Housing', 'site.perc_rural_housing', number),
  ofHousehold('% Other', 'site.perc_other', number),
  ofHousehold('Number of units that qualify for health and safety?', 'site.health_qualified_units', number),
  {
    label: 'Highest utility bill exceeds 10 cents/SqFt?',
    field: 'project.highest_util',
    as: 'tick',
    shown: asked('highest bill'),
  },
  {
    label: 'Building Type',
    field: 'site.commercial_building_type',
    options: COMMERCIAL_BUILDINGS,
    shown: asked('line of business'),
  },
];
