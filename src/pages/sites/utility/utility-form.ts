/*
 * Describes the form for the utility account and the meter as data. Which rows appear depends on
 * what the project's type asks. Leaving the account number brings it to its full length, and
 * submitting ends with a copy for active projects of a Title 24 type, listed after the storing
 * step.
 */
import type { Form } from '../../../components/form/form';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { asked, asks, isTitle24Type } from '../../../providers/global-vars/project-types';
import { addProgramRecord } from '../program-record';

const NUMBER_LENGTH = 12;

/** Two utilities know their accounts by 12 characters. */
function addLeadingZeroes({ type, site: { customer } }: ProjectRecords): void {
  if (!customer?.account_number || !asks(type, 'account of 12 characters')) return;
  // Bills print the number in groups: without the blanks, its first digits would be cut off.
  const typed = customer.account_number.replaceAll(/\s/g, '');
  // '1234 5678' becomes '000012345678', and of 14 characters the last 12 stay. If only blanks were
  // typed, the number becomes empty rather than twelve zeroes.
  customer.account_number = typed && typed.padStart(NUMBER_LENGTH, '0').slice(-NUMBER_LENGTH);
}

/** The customer's account at the utility, and the meter. */
export const UTILITY_FORM: Form = {
  title: 'Utility Information',
  section: 'job_site.utility_information',
  primary: true,
  submitIn: 'footer',
  begin: addProgramRecord,
  submit: [
    'flag',
    'validate',
    'store',
    ({ active, type, key }, { engine }) => void (active && isTitle24Type(type) && engine.copyTitle24(key)),
  ],
  blocks: [
    {
      rows: [
        {
          label: 'Account Number',
          field: 'site.customer.account_number',
          placeholder: 'Account Number',
          capitals: 'off',
          shown: asked('account'),
          left: addLeadingZeroes,
        },
        {
          label: 'Meter ID',
          field: 'site.zuz.customer_meter_id',
          placeholder: 'Meter ID',
          // The text is kept twice. The row's field is bound to the first alone, so a later
          // correction by hand leaves the scanned text as it was. The spread keeps the other
          // answers in `zuz`.
          scan: ({ site }, { text }) =>
            void (site.zuz = { ...site.zuz, customer_meter_id: text, customer_meter_id_scanned: text }),
          shown: asked('meter'),
        },
        {
          label: 'Meter',
          photo: 'meter',
          shown: asked('photo of the meter'),
        },
      ],
    },
  ],
};
