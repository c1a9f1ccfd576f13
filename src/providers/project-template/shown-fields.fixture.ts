/*
 * Describes, for each kind of project, which answers its forms offer and which marks a finished
 * project carries. shownFields groups the answers by the record path that holds them, and
 * finishedWork gives the marks to be set beside those answers. COOLING_FIELDS names the equipment
 * answers to take away again for a system that only heats.
 */
import { isArkansasType, isTitle24Type, isZuzType, projectKind, type ProjectType } from '../global-vars/project-types';

/** What a technician can fill in: the answers that the forms of a kind of project show, by the record that keeps them. */
type Shown = Record<string, readonly string[]>;

/**
 * Gives an empty list when the condition fails, so spreading it adds nothing and a record path can
 * stay in the result without fields.
 */
const only = (shown: boolean, ...fields: string[]): readonly string[] => (shown ? fields : []);

/**
 * The keys have the form of a template field's global_mapping, such as "sites.customer". A path is
 * present for every type, even when its list is empty: outside Title 24,
 * "projects.title24_duct_test" holds [].
 */
export function shownFields(type: ProjectType): Shown {
  const among = (...types: ProjectType[]): boolean => types.includes(type);
  // For an Arkansas type, program_type and account_number are added, and the sites list has
  // own_or_rent and approx_sq_footage in place of building_type.
  const arkansas = isArkansasType(type);
  const title24 = isTitle24Type(type);
  const vuzo = among('VUZO IEMF', 'VUZO Whole House');
  const dozevuz = among('Dozevuz Arezozizave');
  const lowIncome = among('REDozezu - Low Income');
  const midstream = among('REDozezu - Midstream');

  return {
    projects: [
      ...only(lowIncome, 'performTuneUp', 'service_type', 'install_date'),
      ...only(midstream, 'installationType', 'installationSeer', 'zuz_distributor'),
      ...only(arkansas || dozevuz, 'program_type', 'install_date'),
      ...only(vuzo, 'test_type', 'install_date'),
      ...only(isZuzType(type), 'signature'),
      'notes',
    ],
    'projects.title24.project_information': only(title24, 'job_number', 'job_date', 'duct_test'),
    'projects.title24_duct_test': only(title24, 'tested_cfm', 'target_airflow'),
    'projects.energystar.project_information': only(
      among('Energy Star'),
      'contractor_name',
      'contractor_company',
      'job_date',
    ),
    'sites.location': ['address', 'city', 'zip', ...only(!title24, 'address2', 'state')],
    'sites.customer': [
      'email',
      ...only(!title24 && !among('VUZO IEMF'), 'first_name', 'last_name', 'phone'),
      ...only(arkansas || dozevuz || vuzo, 'account_number'),
    ],
    'sites.title24.project_information': only(title24, 'client_name', 'client_phone', 'owner'),
    'sites.zuz': only(!dozevuz, 'customer_meter_id'),
    sites: arkansas ? ['own_or_rent', 'approx_sq_footage'] : only(!among('DozidadUzede'), 'building_type'),
    equipment: [
      'condenser_make',
      'condenser_model',
      'condenser_serial',
      'ah_make',
      'ah_model',
      'ah_serial',
      'tonnage_nominal',
      'refrigerant',
      'heat_type',
      'phase',
      'voltage_nominal',
      'phase_ahu',
      'voltage_nominal_ahu',
      ...only(isZuzType(type), 'photo_invoice'),
    ],
  };
}

/** The forms of a system that only heats leave these out. */
export const COOLING_FIELDS: readonly string[] = [
  'condenser_make',
  'condenser_model',
  'condenser_serial',
  'tonnage_nominal',
  'refrigerant',
  'phase',
  'voltage_nominal',
];

/** What the pages set beside the answers, once everything has been submitted and measured. */
export function finishedWork(type: ProjectType): Record<string, unknown> {
  // Both systems are marked for both tests, whichever one the project has, which makes four marks.
  const tests = ['test_in', 'test_out'];
  const forms = [
    'project',
    'customer_information',
    'building_information',
    'utility_information',
    'system_information',
    'system_profile',
    'electrical_information',
    'current_condition',
    'corrective_actions',
    'review',
  ];
  // Ten forms, four system tests and two general marks make 16; a project of the "brandvik" group
  // has three more, so 19.
  const done = [
    ...forms.map((form) => `${form}_submitted`),
    ...tests.flatMap((test) => [`ac_system_${test}_completed`, `gas_furnace_system_${test}_completed`]),
    'measurements_completed',
    'duct_test_return_leakage_completed',
    ...only(
      projectKind(type)?.group === 'brandvik',
      'cooling_measurements_completed',
      'heating_measurements_completed',
      'photo_documentation_submitted',
    ),
  ];
  // Turns the names into a flat object of true values that can be merged into a project's record.
  return Object.fromEntries(done.map((mark) => [mark, true]));
}
