// node tools/project-templates.mjs [FOLDER]: writes the templates of all kinds of projects, which say what each needs
// filled in, for the app or into another folder.
// A required field that its form does not show would keep a project from ever being complete.
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { format } from 'prettier';
import { bundled } from './bundled.mjs';

/**
 * The folder from the command line is taken from the working directory, the default one from the
 * place of this script.
 */
const target = process.argv[2] ?? join(import.meta.dirname, '../src/assets/project_templates');
/**
 * The kinds come from the app's own source, so a kind added there is asked for here at the next
 * run, and write stops if it has no template.
 */
const { PROJECT_KINDS } = await bundled(`export * from './src/providers/global-vars/project-types';`);

// Fields, sections, pages

const field = (type, global_mapping, more = {}) => ({ required: true, type, value: '', global_mapping, ...more });
/**
 * Passes required: false as the last part of field, where it overrides the true that field sets
 * first.
 */
const optional = (type, global_mapping) => field(type, global_mapping, { required: false });
/**
 * Makes the same field under several keys: fields('text', 'sites', 'a', 'b') gives a and b, both
 * required, both with the mapping "sites".
 */
const fields = (type, global_mapping, ...keys) =>
  Object.fromEntries(keys.map((key) => [key, field(type, global_mapping)]));
/**
 * Ties each field to the value of another one, as { duct_test: [true] }: the key is that other
 * field, the array the values that make these needed. It copies the fields, so a shared constant
 * such as CONDENSER stays without the dependency for the other templates.
 */
const needed = (part, dependency) =>
  Object.fromEntries(Object.entries(part).map(([key, value]) => [key, { ...value, dependency }]));

/**
 * Pages and sections differ only in object_type. Both begin as not complete, and these two entries
 * come before the parts, which matters where entries are counted by position.
 */
const page = (parts) => ({ complete: false, object_type: 'page', ...parts });
const section = (parts = {}) => ({ complete: false, object_type: 'section', ...parts });
/**
 * Sections without fields of their own, one for each name.
 */
const sections = (...names) => Object.fromEntries(names.map((name) => [name, section()]));
/** Set by the form's Submit. */
const marker = (name, global_mapping = 'projects') => ({
  [`${name}_submitted`]: { required: true, type: 'review', global_mapping },
});
/**
 * A section that opens with its marker, so form('project') without parts still holds
 * project_submitted and waits for the Submit. The third argument sets the mapping of the marker
 * only; the parts bring their own.
 */
const form = (name, parts = {}, global_mapping = 'projects') => ({
  [name]: section({ ...marker(name, global_mapping), ...parts }),
});

// Blocks

const ADDRESS = fields('text', 'sites.location', 'address', 'city', 'zip');
/**
 * Fields such as this are shared by many templates. They are only spread and written out, never
 * changed, so an edit here reaches every template that uses them.
 */
const CONTACT = fields('text', 'sites.customer', 'first_name', 'last_name', 'phone');

/**
 * The address is asked for even where customer is an empty object. Building and utility appear
 * only if they are given, but an empty object counts as given and yields a form with just its
 * marker.
 */
const jobSite = ({ customer = CONTACT, building, utility }) => ({
  job_site: page({
    // Its presence lets the site page offer the customer's form.
    site_name: optional('text', 'sites'),
    ...form('customer_information', { ...customer, ...ADDRESS }),
    ...(building && form('building_information', building)),
    ...(utility && form('utility_information', utility)),
  }),
});

const BUILDING = fields('select', 'sites', 'building_type');

const CONDENSER = fields('text', 'equipment', 'condenser_make', 'condenser_model', 'condenser_serial');
/**
 * Together with CONDENSER and OUTDOOR_POWER this is what equipment asks for by default, that is,
 * of a system that cools.
 */
const COOLING = {
  ...fields('select', 'equipment', 'tonnage_nominal'),
  ...fields('pass_fail', 'equipment', 'refrigerant'),
};
const OUTDOOR_POWER = fields('select', 'equipment', 'phase', 'voltage_nominal');

/**
 * The defaults stand in only for what is undefined. So machine: {}, as for a furnace, leaves
 * system_information with its marker alone, while leaving machine out asks for the condenser.
 */
const equipment = ({
  machine = CONDENSER,
  profile = COOLING,
  power = OUTDOOR_POWER,
  condition,
  title24,
  installation,
} = {}) => ({
  equipment_information: page({
    ...form('system_information', machine),
    ...form('system_profile', profile),
    ...(condition && form('current_condition')),
    ...form('electrical_information', power),
    // Its form sets no mark.
    ...(title24 && sections('title_24_information')),
    // Line set, belts, returns and filters: offered, never waited for.
    ...(installation && { installation_information: section({ zoned_sytem: optional('toggle', 'equipment') }) }),
  }),
});

/** Systems whose installation and filters the technician writes down. */
const DUCTED = { installation: true };

/** A system that only heats has none of the fields of the cooling side: they are asked for only where it is tested. */
const coolingIf = (key, values) => {
  // Puts the deciding field in front of the parts that depend on it. With
  // 'cooling_measurements_completed' and [true], condenser_make gets the dependency {
  // cooling_measurements_completed: [true] }. The deciding field itself is optional, so leaving it
  // unanswered doesn't count as something missing.
  const asked = (part) => ({ [key]: optional('select', 'projects'), ...needed(part, { [key]: values }) });
  // Each of the three forms gets its own copy of the deciding field. The keys are the parameters
  // of equipment, so the result can be passed or spread there as it is.
  return { machine: asked(CONDENSER), profile: asked(COOLING), power: asked(OUTDOOR_POWER) };
};

const READINGS = fields(
  'number',
  'active',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_outdoor_dry_bulb',
  'temperature_entering_dry_bulb',
  'relative_humidity_entering',
  'temperature_leaving_dry_bulb',
  'relative_humidity_leaving',
  'power_condenser',
  'power_ahu',
);
/**
 * Joined with READINGS for each test that a program has: these 2 and those 9 make 11 readings,
 * beside the marker of the test.
 */
const GAUGES = fields('number', 'active', 'pressure_evaporator', 'pressure_condenser');
/** Marks the readings that a program's test needs; nothing waits for them. */
const readings = (...tests) => ({
  tests: page(Object.assign({}, ...tests.map((test) => form(test, { ...GAUGES, ...READINGS })))),
});

/** Where a project has no questions of its own, its notes are still a tap away. */
const NOTES = { project_notes: section({ notes: optional('text', 'projects') }) };

// Utility programs

const review = (parts = {}) => ({
  review: page({
    ...marker('review'),
    ...fields('text', 'equipment', 'photo_invoice'),
    ...parts,
    ...fields('text', 'projects', 'signature'),
  }),
});
/**
 * Optional, so a project can be complete without it. utility adds it to the review unless a
 * program sets proof to false.
 */
const PROOF_OF_INCOME = { photo_proof_low_income: optional('text', 'equipment') };

/**
 * Builds the template of a utility program from what sets it apart. Anything left out falls back
 * to the usual: no precheck, a test before and one after the work, and a photo for the proof of
 * income. Without project, the project form holds only its marker.
 */
function utility({
  project,
  site = {},
  account,
  meter,
  system,
  precheck,
  tasks = [],
  afterwards = true,
  proof = true,
}) {
  // Used only with precheck, where the first test moves from the tasks to a page of its own. RAZ
  // thus has ac_system_test_in under precheck_tasks, and its tasks are system_profile,
  // corrective_actions and ac_system_test_out.
  const before = ['system_profile', 'duct_test_return_leakage', 'ac_system_test_in'];
  // Without afterwards the second test is missing from the readings and from the tasks alike; both
  // places must agree.
  const tests = afterwards ? ['ac_system_test_in', 'ac_system_test_out'] : ['ac_system_test_in'];
  // The spread of site comes after the default building, so a program can replace it or the
  // customer's fields. The utility form comes after that spread and always follows from account
  // and meter; with neither, it holds its marker alone.
  return page({
    ...(precheck && { precheck_tasks: page(sections(...before)) }),
    ...form('project', project),
    ...jobSite({
      building: BUILDING,
      ...site,
      utility: {
        ...(account && fields('text', 'sites.customer', 'account_number')),
        ...(meter && fields('text', 'sites.zuz', 'customer_meter_id')),
      },
    }),
    ...equipment(system),
    ...readings(...tests),
    tasks: page({
      ...sections('system_profile', ...(precheck ? [] : ['ac_system_test_in'])),
      ...form('corrective_actions'),
      ...sections(...(afterwards ? ['ac_system_test_out'] : []), ...tasks),
    }),
    ...review(proof ? PROOF_OF_INCOME : {}),
  });
}

const PROGRAM_TYPE = fields('select', 'projects', 'program_type');
/**
 * The answer is stored as test_type, the same key on which the cooling fields of VUZO IEMF depend.
 */
const SYSTEM_TESTED = fields('select', 'projects', 'test_type');

/**
 * Its building replaces the default one, so these programs ask for ownership and floor area
 * instead of building_type.
 */
const arkansas = () =>
  utility({
    project: PROGRAM_TYPE,
    site: {
      building: { ...fields('select', 'sites', 'own_or_rent'), ...fields('number', 'sites', 'approx_sq_footage') },
    },
    account: true,
    meter: true,
  });

/**
 * The values of test_type under which the fields of the cooling side are needed. They are compared
 * as text, so they have to be spelled like the options of that field.
 */
const COOLING_SYSTEMS = [
  'AC w/ Propane',
  'AC w/ Natural Gas',
  'AC w/ Electric Resistance Heating',
  'Dual-Fuel HP',
  'All-Electric HP',
  'Geothermal HP',
];

// The app's own tests, and compliance

const ownTest = (system, measurements = section()) =>
  page({ ...NOTES, ...jobSite({ building: BUILDING }), ...equipment(system), measurements });

/** Of a furnace, with or without an air conditioner beside it. */
const FURNACE = {
  ...DUCTED,
  machine: {},
  profile: fields('select', 'equipment', 'heat_type'),
  power: fields('select', 'equipment', 'phase_ahu', 'voltage_nominal_ahu'),
};
/**
 * The name of the section and the flag in its field can differ: 'electrical_measurements' with
 * 'electrical_gas' gives a section that waits for test_in_electrical_gas_measurements_completed.
 */
const furnaceGroup = (name, flag) => ({
  [name]: section(fields('pass_fail', 'projects', `test_in_${flag}_measurements_completed`)),
});
/**
 * Takes the place of the empty section that ownTest uses by default, so a furnace has a page with
 * four groups, each waiting for one flag.
 */
const FURNACE_MEASUREMENTS = page({
  ...furnaceGroup('ambient_co', 'ambient'),
  ...furnaceGroup('temperature_measurements', 'temperature'),
  ...furnaceGroup('pressure_measurements', 'pressure'),
  ...furnaceGroup('electrical_measurements', 'electrical_gas'),
});

/**
 * Asks for the client's name in place of the usual contact; jobSite adds the address to it all the
 * same. Both kinds of Title 24 projects use this without a difference.
 */
const title24 = () =>
  page({
    ...form('project'),
    ...jobSite({ customer: fields('text', 'sites.title24.project_information', 'client_name'), building: BUILDING }),
    ...equipment({ ...DUCTED, title24: true }),
    ...readings('ac_system_test_in'),
    tasks: page({
      ...sections('system_profile'),
      // Needed only where the project asks for it.
      duct_test: section({
        duct_test: optional('toggle', 'projects.title24.project_information'),
        ...needed(fields('number', 'projects.title24_duct_test', 'tested_cfm', 'target_airflow'), {
          duct_test: [true],
        }),
      }),
      ...sections('ac_system_test_in'),
    }),
  });

// The contractor's units

const PHOTOS = {
  photo_bulbs: 'Return & Supply Air',
  photo_static_pressure: 'Static Pressure',
  photo_temperature_split: 'Temperature Split',
  photo_subcool_superheat: 'Subcooling & Superheat',
  photo_amp_draws: 'Amp Draws',
  photo_outdoor_unit: 'Outdoor Unit',
  photo_thermostat: 'Thermostat',
};
/**
 * Added to PHOTOS for units in two parts, PACKAGE_PHOTOS for those in one. A unit gets one of the
 * two sets, never both.
 */
const SPLIT_PHOTOS = {
  photo_indoor_unit: 'Indoor Unit',
  photo_line_set: 'Line Set',
  photo_condensate_drain: 'Condensate Drain',
};
const PACKAGE_PHOTOS = { photo_curb: 'Curb or Pad', photo_duct_connections: 'Duct Connections' };
/**
 * Added on top of either set where the unit heats with gas.
 */
const GAS_PHOTOS = { photo_gas_line: 'Gas Line & Shut-Off', photo_flue: 'Flue', photo_gas_pressure: 'Gas Pressure' };

/**
 * Takes the unit that PROJECT_KINDS describes. A gas unit asks for its condenser, cooling profile
 * and power only where cooling is tested; any other unit has the defaults of equipment, where they
 * are required.
 */
function contractorUnit({ heats, isPackage }) {
  // The order here is the order in the template. A split gas unit has 7 + 3 + 3 = 13 photos, a
  // package unit without gas 7 + 2 = 9.
  const photos = {
    ...PHOTOS,
    ...(isPackage ? PACKAGE_PHOTOS : SPLIT_PHOTOS),
    ...(heats === 'gas' && GAS_PHOTOS),
  };
  // In photo_documentation, complete, object_type and the marker are the three entries before the
  // first photo. An entry added in front of the photos, or one taken away, would shift the count.
  // The photos are optional, so none of them is required by its field.
  return page({
    ...NOTES,
    ...jobSite({ building: BUILDING }),
    ...equipment({ ...DUCTED, ...(heats === 'gas' && coolingIf('cooling_measurements_completed', [true])) }),
    ...sections('cooling_measurements', 'heating_measurements'),
    // The photos are counted from the fourth entry on.
    photo_documentation: page({
      ...marker('photo_documentation'),
      ...Object.fromEntries(
        Object.entries(photos).map(([tag, name]) => [tag, { name, ...optional('text', 'equipment') }]),
      ),
    }),
  });
}

// The partner firm's workflow

const OWN = 'projects.sarnell';
/**
 * Like form, but with the marker among the workflow's own data. Fields from elsewhere, such as
 * CONDENSER in the profile, keep their mapping to the equipment.
 */
const step = (name, parts) => form(name, parts, OWN);
const own = (type, ...keys) => fields(type, OWN, ...keys);
const ownOptional = (type, ...keys) => Object.fromEntries(keys.map((key) => [key, optional(type, OWN)]));

/**
 * The steps stand in the order of the work, from the baseline to the label. The charge has no
 * fields here, only its marker. The key check_seals_gaskets occurs twice with the same mapping,
 * under driers_seals and under label, so renaming it means changing both.
 */
const retrofit = () =>
  page({
    name: field('text', 'projects'),
    baseline: page({
      ...step('profile', {
        ...CONDENSER,
        ...own('select', 'system_type', 'nominal_tonnage', 'metering_device', 'seer', 'heating_type', 'refrigerant'),
        ...ownOptional('select', 'nominal_airflow'),
        ...ownOptional('toggle', 'high_eff_evap'),
        ...ownOptional('number', 'target_superheat', 'target_subcool', 'target_tesp', 'bldg_leak_rate'),
      }),
      ...step(
        'baseline_charge',
        own(
          'number',
          'baseline_low_pressure',
          'baseline_high_pressure',
          'baseline_suction_line_temperature',
          'baseline_liquid_line_temperature',
          'baseline_return_temperature',
          'baseline_supply_temperature',
          'baseline_temperature_split',
        ),
      ),
      ...step(
        'baseline_airflow',
        own(
          'toggle',
          'replace_air_filters',
          'clean_coils_blowers',
          'check_belts_pulleys',
          'confirm_vfd_settings',
          'verify_damper_operation',
        ),
      ),
    }),
    ...step('recover', own('number', 'nameplate_charge', 'recovered_charge', 'starting_charge')),
    retrofit: page({
      ...step(
        'controls',
        own(
          'toggle',
          'low_pressure_control',
          'high_pressure_control',
          'low_ambient_control',
          'hot_gas_bypass',
          'crankcase_heater',
          'electronic_expansion_valve',
          'pump_down',
          'fractionation_concern',
        ),
      ),
      ...step('driers_seals', {
        ...own('toggle', 'replace_filter_drier', 'check_seals_gaskets'),
        ...own('text', 'dryer_photo'),
      }),
    }),
    tests: page({
      ...step('leak_check', own('number', 'pressure_start', 'temperature_start', 'pressure_end', 'temperature_end')),
      ...step('evacuate', {
        ...own('number', 'evacuation_time', 'decay_time', 'ultimate_vacuum', 'final_decay_vacuum'),
        ...own('text', 'evacuation_photo'),
      }),
    }),
    ...step('charge'),
    ...step('label', { ...own('toggle', 'check_seals_gaskets'), ...own('text', 'label_photo') }),
  });

// All of them

const TEMPLATES = {
  efficiency: ownTest(DUCTED),
  'nist-efficiency': ownTest(DUCTED),
  'nist-efficiency-hp': ownTest(DUCTED),
  Refrigeration: ownTest(),
  'Gas Furnace Test': ownTest(FURNACE, FURNACE_MEASUREMENTS),
  'Title 24 - AOR': title24(),
  'Title 24 - RNC': title24(),
  'Energy Star': page({
    ...form('project', {
      ...fields('text', 'projects.energystar.project_information', 'contractor_name', 'contractor_company', 'job_date'),
    }),
    ...jobSite({ building: BUILDING }),
    ...equipment(DUCTED),
    measurements: section(),
  }),
  DozidadUzede: page({
    ...form('project'),
    ...jobSite({}),
    ...equipment({ ...DUCTED, condition: true }),
    measurements: section(),
  }),
  'REDozezu - Midstream': utility({
    project: { ...fields('select', 'projects', 'installationType'), ...fields('text', 'projects', 'zuz_distributor') },
    meter: true,
    // Commissions new systems.
    system: { ...DUCTED, condition: true },
    afterwards: false,
  }),
  'REDozezu - Low Income': utility({
    project: fields('select', 'projects', 'performTuneUp'),
    meter: true,
    system: { condition: true },
    precheck: true,
  }),
  RAZ: utility({ meter: true, system: { condition: true }, precheck: true }),
  'Vuvaziz Azuvozuv - Mfg': arkansas(),
  'Vuvaziz Azuvozuv - Multi': arkansas(),
  'Vuvaziz Azuvozuv - Low Income': arkansas(),
  'Vuvaziz Azuvozuv - HES': arkansas(),
  'Vuvaziz Azuvozuv - Commercial': arkansas(),
  'Dozevuz Arezozizave': utility({ project: PROGRAM_TYPE, account: true }),
  'VUZO Whole House': utility({ project: SYSTEM_TESTED, account: true, meter: true, proof: false }),
  'VUZO IEMF': utility({
    project: SYSTEM_TESTED,
    site: { customer: {} },
    account: true,
    meter: true,
    system: coolingIf('test_type', COOLING_SYSTEMS),
    tasks: ['gas_furnace_system_test_in', 'gas_furnace_system_test_out'],
  }),
  Sarnell: retrofit(),
};

/**
 * Makes the folders on the way, since a file name may hold one, as zv/HeatingTestTemplate.json
 * does. An existing file is overwritten.
 */
async function write(file, template) {
  // Reached when PROJECT_KINDS has a type that is no key of TEMPLATES. The message names the file,
  // which an error from the formatter would not.
  if (!template) throw new Error(`TEMPLATES lacks what ${file} is made of.`);
  const path = join(target, file);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, await format(JSON.stringify(template), { parser: 'json', printWidth: 120 }));
}

// Units of the contractor are built from their description, all others are looked up by type, so
// the keys of TEMPLATES must match those of PROJECT_KINDS exactly. The files are written one after
// the other; an error ends the run and leaves the earlier ones in place.
for (const [type, kind] of Object.entries(PROJECT_KINDS))
  await write(kind.template, kind.group === 'brandvik' ? contractorUnit(kind.unit) : TEMPLATES[type]);
// Heat pumps are tested and stored like air conditioners.
await write('zv/HeatingTestTemplate.json', TEMPLATES.efficiency);
