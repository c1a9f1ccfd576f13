/*
 * Builds the design report rows for any form, given the path of the record that holds the answers.
 * The type parameters let each form use its own kind of answers and field paths. Two rows appear
 * only after a certain choice in the row before them.
 */
import type { Answers, FormRow } from '../../../components/form/form';

/** What the design report of a new home says about the system; `record` is where the answers are kept. */
export function systemOverview<A extends Answers<Path>, Base extends string, Path extends string>(
  record: Base,
): FormRow<A, Path>[] {
  // The cast is needed because the compiler can't tell that the joined text is a valid Path; a
  // misspelt field name therefore goes unnoticed here.
  const path = (field: string): Path => `${record}.${field}` as Path;
  return [
    {
      label:
        'Contractor Verified HVAC Design Report corresponding to this system has been collected from designer or builder.',
      field: path('hvac_design_report_verified'),
      as: 'tick',
    },
    {
      label: 'Area that system serves, per Item 1.4 of HVAC Design Report:',
      field: path('area_served'),
      options: [
        { value: 'whole-house', text: 'Whole-house' },
        { value: 'upper-level', text: 'Upper-level' },
        { value: 'lower-level', text: 'Lower-level' },
        { value: 'other', text: 'Other' },
      ],
    },
    {
      label: 'Area Served (Other)',
      field: path('area_served_other'),
      // Reads through the same built path as the row above, so it works under whatever `record`
      // was passed.
      shown: (answers) => answers.read(path('area_served')) === 'other',
    },
    { label: 'House Plan, per Item 1.6 of HVAC Design Report', field: path('house_plan') },
    {
      label: 'House Plan Design Type',
      field: path('house_plan_design_type'),
      options: [
        { value: 'site-specific', text: 'Site-specific design' },
        { value: 'group-design', text: 'Group design #' },
      ],
    },
    {
      label: 'Group design #',
      field: path('house_plan_group_design_number'),
      // Must match the option's value, 'group-design', and not its text.
      shown: (answers) => answers.read(path('house_plan_design_type')) === 'group-design',
    },
  ];
}
