/*
 * Describes the building form as data: blocks of rows, each block with a condition on the project
 * type, and the steps that run when the form begins and is submitted. Rows may narrow their
 * block's condition further, by type or by an earlier answer. GENERAL and UTILITY both write
 * `site.building_type`, but offer different choices for it. The year a house was built is also
 * turned into an age, which is kept beside it on the site record.
 */
import type { Deed, Form, FormRow } from '../../../components/form/form';
import type { FieldPath, ProjectRecords } from '../../../providers/global-vars/project-records';
import { asked, asks, isEnergyStarType, isTitle24Type } from '../../../providers/global-vars/project-types';
import { addProgramRecord } from '../program-record';
import { ARKANSAS_ROWS } from './arkansas-rows';
import { systemOverview } from './system-overview';

const YES_NO = ['Yes', 'No'];
const HOUSES = ['Single Family', 'Townhouse', 'Master Meter', 'Mobile Home'];
const BUILDINGS = ['Single Family', 'Apartment', 'Small Business', 'Industrial'];
const DWELLINGS = ['Condo', 'Townhouse', 'Mobile Home', 'Multifamily'];
const SYSTEMS = [
  'AC w/ Propane',
  'AC w/ Natural Gas',
  'AC w/ Electric Resistance Heating',
  'Dual-Fuel Heat Pump',
  'All-Electric Heat Pump',
  'Geothermal Heat Pump',
];

/** The submission sends the age; it follows the year when one of the two entries is left. */
const getAgeOfHouse = ({ site }: ProjectRecords): void => {
  // A house of 1990 is 35 years old in 2025. Without the check, an empty text would count as year
  // 0 and give an age of some two thousand years.
  if (site.house_year_built) site.house_age = new Date().getFullYear() - Number(site.house_year_built);
};

/**
 * Only the length is tested, and only for project types that ask for the exact year: '85' brings
 * up the message and returns false, '1985' passes. An empty year passes too, so this step doesn't
 * make the entry mandatory.
 */
const checkYear: Deed = async ({ type, site: { house_year_built: year } }, { dialogs }) => {
  if (!asks(type, 'exact year') || !year || String(year).length === 4) return true;
  await dialogs.tell('Invalid Year', 'Please enter a valid year.', 'Ok');
  return false;
};

const GENERAL: FormRow[] = [
  {
    label: 'Building Type',
    field: 'site.building_type',
    // The choices depend on the project type, so they are worked out from the records instead of
    // being a fixed list.
    options: ({ type }) => (asks(type, 'business') ? BUILDINGS : HOUSES),
    shown: asked('building type'),
  },
  { label: 'Square Footage', field: 'site.house_square_feet', as: 'number', shown: asked('size and age') },
  {
    label: 'Year House Built',
    field: 'site.house_year_built',
    as: 'digits',
    shown: asked('size and age'),
    left: getAgeOfHouse,
  },
];

const UTILITY: FormRow[] = [
  {
    label: 'Building Type',
    field: 'site.building_type',
    // Single Family comes first where the type allows it; for other types the empty array adds
    // nothing, and the list starts with Condo.
    options: ({ type }) => [...(asks(type, 'single family') ? ['Single Family'] : []), ...DWELLINGS],
    shown: asked('dwelling'),
  },
  {
    label: 'New Construction',
    field: 'site.new_construction',
    options: YES_NO,
    shown: asked('dwelling'),
  },
  { label: 'Has a Basement', field: 'site.basement', options: YES_NO },
  {
    label: 'Basement Square Footage',
    field: 'site.basement_sqft',
    as: 'number',
    // Hidden for 'No' and also while the question above has no answer.
    shown: ({ site }) => site.basement === 'Yes',
    left: getAgeOfHouse,
  },
  { label: 'System Type', field: 'site.system_type', options: SYSTEMS, shown: asked('kind of system') },
];

const TITLE24: FormRow[] = [
  {
    label: 'Ft² served by system',
    field: 'site.title24.project_information.feet_served_by_system',
    as: 'number',
  },
  { label: 'Jurisdiction', field: 'site.title24.project_information.jurisdiction' },
];

/**
 * The base path is given twice, as a type and as a value, because TypeScript can't infer some type
 * arguments once others are written out. FieldPath makes the rows fit this form's own.
 */
const ENERGY_STAR = systemOverview<ProjectRecords, 'site.energystar.project_information', FieldPath>(
  'site.energystar.project_information',
);

/** What kind of building the system serves. */
export const BUILDING_FORM: Form = {
  title: 'Building Information',
  section: 'job_site.building_information',
  primary: true,
  submitIn: 'footer',
  begin: addProgramRecord,
  submit: [checkYear, 'flag', 'validate', 'store'],
  blocks: [
    { rows: GENERAL, shown: asked('building type', 'size and age') },
    { rows: UTILITY, shown: asked('basement') },
    { rows: ARKANSAS_ROWS, shown: asked('tenancy') },
    { rows: TITLE24, shown: ({ type }) => isTitle24Type(type) },
    { rows: ENERGY_STAR, shown: ({ type }) => isEnergyStarType(type) },
  ],
};
