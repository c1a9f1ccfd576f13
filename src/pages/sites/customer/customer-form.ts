/*
 * Describes the customer form as data. A row names its label, the path of its field in the
 * project's records and, where needed, a condition that is asked with those records. The
 * conditions build on what the project's type asks for and on the two "same as" ticks, so a tick
 * on the form changes which rows are shown. `CUSTOMER_FORM` puts the rows into blocks, of which
 * the general one and the Title 24 one exclude each other.
 */
import type { Form, FormRow } from '../../../components/form/form';
import { STATES } from '../../../components/form/states';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { asked, asks, isTitle24Type } from '../../../providers/global-vars/project-types';
import { addProgramRecord } from '../program-record';
import { COUNTIES } from './counties';

type Is = (records: ProjectRecords) => boolean;

const isTitle24: Is = ({ type }) => isTitle24Type(type);
/**
 * `asked` returns a condition to be put to the records later, whereas `asks` answers at once for a
 * given type.
 */
const asksForBilling = asked('billing address');
const hasContact = asked('primary contact');

/**
 * Compared with true, so that a tick never touched counts as "not the same": the billing rows show
 * until the user ticks it. The contact below follows the same rule.
 */
const billsElsewhere: Is = (records) => asksForBilling(records) && records.site.customer?.billing_address_same !== true;
const hasOtherContact: Is = (records) => hasContact(records) && records.site.customer?.primary_contact_same !== true;

/**
 * A label that depends on the project's type, and so is a function of the records instead of a
 * text.
 */
const secondLine = ({ type }: ProjectRecords): string => (asks(type, 'property') ? 'Unit Number' : 'Address Line 2');

/**
 * The placeholder repeats the label unless another is given: `row('City', 'site.location.city')`
 * has "City" for both. What else a row needs is spread around the call.
 */
const row = (label: string, field: FormRow['field'], shown?: Is, placeholder = label): FormRow => ({
  label,
  field,
  placeholder,
  shown,
});
const email = { as: 'email' } as const;
const phone = { as: 'tel' } as const;
const digits = { as: 'digits' } as const;
/**
 * Spread after `row`, so its placeholder wins: "Billing State" stays the label, while the empty
 * field shows "State".
 */
const state = { options: STATES, placeholder: 'State' };

const named = asked('person');

/**
 * Company and person are separate questions, so a type that asks for both gets both sets of rows.
 * The tick comes last because it governs the billing rows that follow in the same block.
 */
const CUSTOMER: FormRow[] = [
  row('Company Name', 'site.customer.name', asked('company')),
  row('First Name', 'site.customer.first_name', named, 'Contact First Name'),
  row('Last Name', 'site.customer.last_name', named, 'Contact Last Name'),
  { ...row('Email Address', 'site.customer.email', named, 'Contact Email Address'), ...email },
  { ...row('Phone Number', 'site.customer.phone', named, 'Contact Phone Number'), ...phone },
  row('Property Name', 'site.location.property_name', asked('property')),
  {
    label: 'Billing Address Same as Service Address',
    field: 'site.customer.billing_address_same',
    as: 'tick',
    shown: asksForBilling,
  },
];

/**
 * Needs both: a type that asks for the owner, and a billing address that differs. Ticking "same"
 * therefore hides the owner's rows along with the address.
 */
const ownerIsAsked: Is = (records) => billsElsewhere(records) && asks(records.type, 'owner');

const BILLING: FormRow[] = [
  row('Property Owner First Name', 'site.customer.property_owner_first_name', ownerIsAsked, 'First Name'),
  row('Property Owner Last Name', 'site.customer.property_owner_last_name', ownerIsAsked, 'Last Name'),
  {
    ...row('Property Owner Email Address', 'site.customer.property_owner_email', ownerIsAsked, 'Email Address'),
    ...email,
  },
  {
    ...row('Property Owner Phone Number', 'site.customer.property_owner_phone', ownerIsAsked, 'Phone Number'),
    ...phone,
  },
  row('Billing Address', 'site.customer.billing_address', billsElsewhere, 'Address'),
  row('Billing Address Line 2', 'site.customer.billing_address2', billsElsewhere, 'Address Line 2'),
  row('Billing City', 'site.customer.billing_city', billsElsewhere, 'City'),
  { ...row('Billing State', 'site.customer.billing_state', billsElsewhere), ...state },
  // Not only digits: other countries have letters, too.
  { ...row('Billing Zip Code', 'site.customer.billing_zip', billsElsewhere, 'Zip Code'), capitals: 'off' },
  row('Billing Country', 'site.customer.billing_country', billsElsewhere, 'Country'),
];

/**
 * Unlike the billing address, this one is shown whatever the ticks say, and its zip code takes
 * digits only.
 */
const SERVICE_ADDRESS: FormRow[] = [
  row('Address', 'site.location.address'),
  { label: secondLine, field: 'site.location.address2', placeholder: 'Address Line 2' },
  row('City', 'site.location.city'),
  { ...row('State', 'site.location.state'), ...state },
  { ...row('Zip Code', 'site.location.zip'), ...digits },
  { ...row('County', 'site.location.county', asked('property'), 'Select County'), options: COUNTIES },
  row('Country', 'site.location.country', asked('country')),
];

/**
 * The tick has no condition of its own, as the whole block depends on `hasContact`. The other rows
 * write to fields apart from the customer's own, and ticking only hides them: nothing here copies
 * or clears a value.
 */
const PRIMARY_CONTACT: FormRow[] = [
  { label: 'Primary Contact Same as Customer', field: 'site.customer.primary_contact_same', as: 'tick' },
  row('First Name', 'site.customer.first_name_primary', hasOtherContact),
  row('Last Name', 'site.customer.last_name_primary', hasOtherContact),
  { ...row('Email Address', 'site.customer.email_primary', hasOtherContact), ...email },
  { ...row('Phone Number', 'site.customer.phone_primary', hasOtherContact), ...phone },
  row('Address', 'site.customer.address_primary', hasOtherContact),
  { ...row('Address Line 2', 'site.customer.address2_primary', hasOtherContact), label: secondLine },
  row('City', 'site.customer.city_primary', hasOtherContact),
  { ...row('State', 'site.customer.state_primary', hasOtherContact), ...state },
  { ...row('Zip Code', 'site.customer.zip_primary', hasOtherContact), ...digits },
];

/**
 * Needs no conditions, since the block is shown for Title 24 alone. Email, address, city and zip
 * go to the same fields as in the general form, but the client's name and phone are kept with the
 * Title 24 data.
 */
const TITLE24_CLIENT: FormRow[] = [
  { label: 'Client Name', field: 'site.title24.project_information.client_name' },
  { label: 'Client Phone', field: 'site.title24.project_information.client_phone', ...phone },
  { label: 'Client Email', field: 'site.customer.email', placeholder: 'Email Address', ...email },
  { label: 'Address', field: 'site.location.address' },
  { label: 'City', field: 'site.location.city' },
  { label: 'Zip', field: 'site.location.zip' },
  { label: 'Owner', field: 'site.title24.project_information.owner' },
  { label: 'Owner Phone', field: 'site.title24.project_information.owner_phone', ...phone },
];

/** Who the customer is, and where the job site lies. */
export const CUSTOMER_FORM: Form = {
  title: 'Customer Information',
  section: 'job_site.customer_information',
  primary: true,
  submitIn: 'footer',
  begin: addProgramRecord,
  blocks: [
    { rows: [...CUSTOMER, ...BILLING, ...SERVICE_ADDRESS], shown: (records) => !isTitle24(records) },
    { title: 'Primary Contact', rows: PRIMARY_CONTACT, shown: hasContact },
    { rows: TITLE24_CLIENT, shown: isTitle24 },
  ],
};
