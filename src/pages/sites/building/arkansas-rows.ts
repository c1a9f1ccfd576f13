import type { FormRow } from '../../../components/form/form';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';

type Is = (records: ProjectRecords) => boolean;
const program =
  (name: string): Is =>
  ({ type }) =>
    type === `Vuvaziz Azuvozuv - ${name}`;
const isManufactured = program('Mfg');
const isLowIncome = program('Low Income');
const isOther: Is = (records) => !isManufactured(records);

const YES_NO = ['Yes', 'No'];
const VINTAGES = [
  { value: 'pre-1976', text: 'Pre-1976' },
  { value: '1977 to 1997', text: '1977-1997' },
  { value: '1998 to present', text: '1998-Present' },
];
const LOW_INCOME_RESIDENCES = [
  'Single Family',
  'Manufactured Home',
  'Multifamily Duplex',
  'Multifamily Triplex',
  'Multifamily Complex',
];
const RESIDENCES = ['Duplex', 'Triplex', 'Complex', 'Other'];
const COMMERCIAL_BUILDINGS = [
  ...['Assembly', 'College', 'Fast Food', 'Full Menu', 'Grocery', 'Health Clinic'],
  ...['Large Office', 'Lodging', 'Religious Worship', 'Retail', 'School', 'Small Office'],
];

const asked = (label: string, field: FormRow['field'], rest: Partial<FormRow> = { options: YES_NO }): FormRow => ({
  label,
  field,
  shown: isLowIncome,
  ...rest,
});
const number = { as: 'number' } as const;

/** What the utility's five programs ask about a dwelling. */
export const ARKANSAS_ROWS: FormRow[] = [
  {
    label: 'Vintage of Home From VIN or Name Plate',
    field: 'site.vintage',
    options: VINTAGES,
    shown: isManufactured,
  },
  { label: 'Do you own or rent?', field: 'site.own_or_rent', options: ['Own', 'Rent'] },
  {
    label: 'Received owner approval?',
    field: 'site.owner_approval',
    as: 'tick',
    shown: ({ site }) => site.own_or_rent === 'Rent',
  },
  {
    label: 'Residence Type',
    field: 'site.residence_type',
    options: (records) => (isLowIncome(records) ? LOW_INCOME_RESIDENCES : RESIDENCES),
    shown: isOther,
  },
  {
    label: 'Age of the property',
    field: 'site.age_of_property',
    options: ['9 years or less', '10 years or more'],
    shown: isOther,
  },
  { label: 'Approximate Sq. Footage', field: 'site.approx_sq_footage', as: 'number' },
  asked('Owner Name', 'site.owner_name', {}),
  asked('Owner Phone', 'site.owner_phone', { as: 'tel' }),
  asked('Owner Email', 'site.owner_email', { as: 'email' }),
  asked('Li-HEAP eligible?', 'site.liheap_eligible'),
  asked('Eligibility', 'site.eligibility', { options: ['Self Certify', 'Document', 'Referral'] }),
  asked('Tenant age over 65?', 'site.tenant_age_65'),
  asked('Qualify for Health and Safety?', 'project.qualify_health_safety'),
  asked('% Affordable Fair Market rent', 'site.perc_affordable_rent', number),
  asked('% HUD Public Housing', 'site.perc_public_housing', number),
  asked('% HUD Housing Choice Voucher (Section 8)', 'site.perc_housing_voucher', number),
  asked('% USDA Rural Housing', 'site.perc_rural_housing', number),
  asked('% Other', 'site.perc_other', number),
  asked('Number of units that qualify for health and safety?', 'site.health_qualified_units', number),
  {
    label: 'Highest utility bill exceeds 10 cents/SqFt?',
    field: 'project.highest_util',
    as: 'tick',
    shown: program('HES'),
  },
  {
    label: 'Building Type',
    field: 'site.commercial_building_type',
    options: COMMERCIAL_BUILDINGS,
    shown: program('Commercial'),
  },
];
