/*
 * Builds the list of forms offered for a system, in the order in which they are to stand. It gets
 * the project's type and a function that tells whether a section exists, so it needs neither the
 * records nor the template itself. The caller adds the marks of progress.
 */
import { asks } from '../../../providers/global-vars/project-types';
import type { PageName } from '../../../providers/navigation/page-names';

export interface EquipmentForm {
  /** Its place in the project's template, under "equipment_information". */
  section: string;
  title: string;
  line: string;
  page: PageName;
}

/** What some programs want to know of the system as it was found. */
const CONDITION = [
  ['condition', { title: 'Current Condition', line: 'Evaluate the current condition of the system' }],
  ['photos', { title: 'Photo Documentation', line: 'Take photos of equipment' }],
  ['thermostat photos', { title: 'Zevar Predict ID', line: 'Photo Documentation' }],
] as const;

/** The forms of a system. Two of them stand there only where the template has their section. */
export function equipmentForms(
  projectType: string | undefined,
  hasSection: (name: string) => boolean,
): EquipmentForm[] {
  // The first match wins, so the order of CONDITION is a ranking: a type that asks for both grades
  // and photos gets 'Current Condition'. Whatever the match, the page is the same; only the title
  // and line differ.
  const condition = CONDITION.find(([question]) => asks(projectType, question))?.[1];
  // Forms that don't apply stand here as false or undefined, which keeps the order readable in one
  // place.
  const forms: (EquipmentForm | false | undefined)[] = [
    {
      section: 'system_information',
      title: 'System Information',
      line: 'Setup, Models and Serial Numbers',
      page: 'EquipmentModelsSerialsPage',
    },
    hasSection('title_24_information') && {
      section: 'title_24_information',
      title: 'Title 24 Information',
      line: 'Equipment information required for Title 24 program',
      page: 'EquipmentTitle24Modal',
    },
    condition && { section: 'current_condition', ...condition, page: 'EquipmentCurrentModal' },
    {
      section: 'system_profile',
      title: 'System Profile',
      line: 'Information about how the system should run',
      page: 'EquipmentSystemProfileModal',
    },
    hasSection('installation_information') && {
      section: 'installation_information',
      title: 'Installation Information',
      line: 'Specifics on how the system is installed',
      page: 'EquipmentInstallModal',
    },
    {
      section: 'electrical_information',
      title: 'Electrical Information',
      line: 'System electricity requirements',
      page: 'EquipmentElectricModal',
    },
  ];
  // Drops the gaps without changing the order; TypeScript infers from the test that only forms
  // remain.
  return forms.filter((form) => !!form);
}
