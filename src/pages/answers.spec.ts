/*
 * Checks that the forms ask what the tables in the fixture say, and keep each answer in the place
 * given there. Table lines are filtered by project group, form rows are written out in the same
 * notation, and the two lists are compared in order. Since some rows show only after another
 * answer, a project form is read under several sets of answers and the readings are merged by
 * position. The live forms are read once, from an engine prepared beforehand. The last test writes
 * single answers, runs the hooks of their rows and checks which other records follow.
 */
import { expect, it } from 'vitest';
import { toChoice } from '../components/entries/choices';
import { ask, type Answers, type Form, type FormBlock, type FormRow, type FormServices } from '../components/form/form';
import { openProject } from '../components/form/shown-rows.fixture';
import { GasRating } from '../providers/engine/formulas/gas-rating';
import { EngineAnswers } from '../providers/engine/engine-answers';
import type { FieldPath } from '../providers/global-vars/project-records';
import { PROJECT_TYPES, type ProjectType } from '../providers/global-vars/project-types';
import type { EquipmentRecord, ProjectRecord, SiteRecord } from '../providers/global-vars/records';
import { FORMS, LIVE_FORMS } from './answers.fixture';
import { CONDITION_FORM } from './equipment/condition/condition-form';
import { ELECTRICAL_FORM } from './equipment/electrical/electrical-form';
import { installationForm } from './equipment/installation/installation-form';
import { MODELS_SERIALS_FORM } from './equipment/models-serials/models-serials-form';
import { systemProfileForm } from './equipment/system-profile/system-profile-form';
import { TITLE24_FORM } from './equipment/title24/title24-form';
import { InfoAnswers, infoBlocks } from './home/modes/info-forms';
import { WorkingCustomer } from './home/modes/working-customer';
import { LiveNameplates } from './measure/system-info/model-and-serials/live-nameplates';
import { MODEL_AND_SERIALS_FORM } from './measure/system-info/model-and-serials/model-and-serials-form';
import { SYSTEM_INFORMATION_FORM } from './measure/system-info/system-information-form';
import { correctiveActionForm } from './project/corrective-action/corrective-action-form';
import { INFORMATION_FORM } from './project/information/information-form';
import { BUILDING_FORM } from './sites/building/building-form';
import { CUSTOMER_FORM } from './sites/customer/customer-form';
import { UTILITY_FORM } from './sites/utility/utility-form';

/**
 * Keyed by the table titles, so a table added to FORMS does not type-check until its form is named
 * here. The forms are built once and shared by all tests below.
 */
const OF_PROJECTS: Record<keyof typeof FORMS, Form> = {
  'Project Info': INFORMATION_FORM,
  'Customer Information': CUSTOMER_FORM,
  'Building Information': BUILDING_FORM,
  'Utility Information': UTILITY_FORM,
  'Current Condition': CONDITION_FORM,
  'Corrective Action': correctiveActionForm(),
  'Model & Serial #s': MODELS_SERIALS_FORM,
  'System Profile': systemProfileForm(new GasRating()),
  'Electrical Information': ELECTRICAL_FORM,
  'Installation Information': installationForm(),
  'Title 24 Information': TITLE24_FORM,
};

/** Projects of one group are asked the same; the tables name the groups. */
const GROUPS: Record<ProjectType, string> = {
  efficiency: 'cooling',
  'nist-efficiency': 'cooling',
  'nist-efficiency-hp': 'cooling',
  'Gas Furnace Test': 'furnace',
  Refrigeration: 'refrigeration',
  'Title 24 - AOR': 'title24',
  'Title 24 - RNC': 'title24',
  'Energy Star': 'energystar',
  DozidadUzede: 'vendor',
  'REDozezu - Midstream': 'midstream',
  'REDozezu - Low Income': 'redozezu-low-income',
  RAZ: 'raz',
  'Vuvaziz Azuvozuv - Mfg': 'mfg',
  'Vuvaziz Azuvozuv - Multi': 'multi',
  'Vuvaziz Azuvozuv - Low Income': 'low-income',
  'Vuvaziz Azuvozuv - HES': 'hes',
  'Vuvaziz Azuvozuv - Commercial': 'commercial',
  'Dozevuz Arezozizave': 'dozevuz',
  'VUZO Whole House': 'whole-house',
  'VUZO IEMF': 'iemf',
  Sarnell: 'partner',
  'Brandvik - Gas Package Unit': 'unit',
  'Brandvik - Horizontal Split Gas': 'unit',
  'Brandvik - Upflow Gas Split': 'unit',
  'Brandvik - Package Heat Pump': 'unit',
  'Brandvik - Heat Pump Horizontal': 'unit',
  'Brandvik - Upflow Split': 'unit',
};
/**
 * Table names that stand for several groups, in "for" and "not" rules alike: "not title24,
 * arkansas" also leaves out a project of group mfg.
 */
const SEVERAL: Record<string, string[]> = {
  arkansas: ['mfg', 'multi', 'low-income', 'hes', 'commercial'],
  vuzo: ['whole-house', 'iemf'],
};

/** The rows of a table that a group's projects ask. */
const rowsFor = (table: string, group: string): string[] =>
  table.split('\n').flatMap((line) => {
    // The first part is lazy, so that a closing rule is split off instead of staying in the row.
    // "EPR | equipment.epr (number) | for refrigeration" gives the row up to "(number)", the rule
    // "for" and the names "refrigeration". Without a rule, the last two are undefined.
    const [, row, rule, names] = /^(.*?)(?: \| (for|not) ([a-z0-9, -]+))?$/.exec(line)!;
    const isNamed = names?.split(', ').some((name) => name === group || SEVERAL[name]?.includes(group)) ?? false;
    // One comparison covers three cases: "for" keeps the groups it names, "not" keeps those it
    // doesn't name, and a line without a rule is kept because both sides are false. Blank lines at
    // the ends of a table drop out here.
    return row && isNamed === (rule === 'for') ? [row] : [];
  });

/**
 * A single return with a filter: the entry that places such as equipment.filters.0.filterType
 * point into.
 */
const FILTERS = [{ label: 'Return 1', hasFilter: true }];
/** Answers that other questions follow from. */
const STATES: { project?: ProjectRecord; site?: SiteRecord; equipment?: EquipmentRecord }[] = [
  {},
  {
    project: {
      adjustedCharge: true,
      adjustedFanSpeed: true,
      performDuctTest: 'No',
      performTuneUp: 'No',
      sarnell: { system_profile_toggle: 'advanced' },
    },
    site: {
      basement: 'Yes',
      own_or_rent: 'Rent',
      energystar: { project_information: { area_served: 'other', house_plan_design_type: 'group-design' } },
    },
    equipment: {
      heat_type: '90+ Furnace',
      fuel_type: 'Natural Gas',
      gas_input_rated_selection: 'Custom',
      multi_stage_heat_system: true,
      multi_circuit: true,
      capacitor_start: true,
      capacitor_start_assist: true,
      house_heating_fuel_type: 'Gas',
      metering_device: 'TXV',
      targets: { head_pressure_controls: 'Fan Cycling' },
      title24: { system_information: { furnace_or_heat_pump: 'furnace' } },
    },
  },
  { equipment: { heat_type: 'Heat Pump w/ Electric Strip', metering_device: 'Piston', system_type: 'Package' } },
  { equipment: { heat_type: '70+ Furnace' } },
];

/** A row as the tables write it: what it says, where its answer goes, in which unit, and what can be chosen. */
function written<A extends Answers<Path>, Path extends string>(
  { label, field, photo, kind, as, options }: FormRow<A, Path>,
  answers: A,
  services: FormServices,
): string {
  const elsewhere = photo ? `photo ${typeof photo === 'object' ? photo.tag : photo}` : 'shown';
  // Options may depend on the answers, so they are worked out for the state at hand. A choice
  // whose stored value equals its text is written once, as "Split"; otherwise both appear, as "208
  // = 200/208".
  const offered = (typeof options === 'function' ? options(answers, services) : (options ?? []))
    .map(toChoice)
    .map(({ value, text }) => (value === text ? text : `${value} = ${text}`));
  // Long lists are cut to their count and both ends, as in "50 from AL to WY". Exactly 14 choices,
  // as for the suction line diameter, are still written in full, so a change in the middle of a
  // longer list goes unnoticed unless the count changes.
  const choices = offered.length > 14 ? [`${offered.length} from ${offered[0]} to ${offered.at(-1)}`] : offered;
  const entry = [as, kind].filter(Boolean).join(' ');
  // A field wins over a photo, and the brackets appear only if there is a way of entry or a unit.
  // With both, the way of entry comes first: "airflow_rated (amount airflow0)".
  const place = field ? field + (entry && ` (${entry})`) : elsewhere;
  return [ask(label, answers), place, ...(choices.length ? [choices.join(', ')] : [])].join(' | ');
}

/** All rows of a form; undefined where one is not shown, or has no answer. */
function rowsOf<A extends Answers<Path>, Path extends string>(
  blocks: readonly FormBlock<A, Path>[],
  answers: A,
  services: FormServices,
): (string | undefined)[] {
  return blocks.flatMap((block) => {
    // Serves blocks and rows alike; without a condition of its own, either counts as shown.
    const shows = ({ shown }: Pick<FormBlock<A, Path>, 'shown'>) => shown?.(answers, services) ?? true;
    // A hidden row leaves undefined instead of vanishing, because questions() matches the rows of
    // different states by their position. A row must pass its block's condition as well as its
    // own.
    return ask(block.rows, answers).map((row) =>
      (row.field ?? row.photo ?? row.text) && shows(block) && shows(row) ? written(row, answers, services) : undefined,
    );
  });
}

/** What a form asks in a project of this type, from top to bottom; what only follows from another answer has a "+". */
function questions(form: Form, specialProjectType: ProjectType): string[] {
  const views = STATES.map(({ project, site, equipment }) => {
    // The project type comes last, so no state can replace it, while the equipment defaults come
    // first, so a state can: the third one turns Split into Package. The site is cloned because
    // STATES is reused for each form and project type.
    const open = openProject({
      project: { ...project, specialProjectType },
      site: structuredClone(site),
      equipment: { system_type: 'Split', filters: FILTERS, ...equipment },
    });
    // The mode and the two engine values below lie outside the three records that STATES fills, so
    // they are the same in every state. They must be set before the rows are read.
    open.globals.mode = specialProjectType === 'Refrigeration' ? 'Refrigeration' : 'efficiency';
    open.engine.collapsibles['cooling_profile'] = true;
    open.engine.blower_motor_type = 'PSC';
    const { records, services } = open;
    return rowsOf(ask(form.blocks, records), records, services);
  });
  // The first state, with nothing but the defaults, decides about the "+": a row hidden there but
  // shown in a later state follows from another answer. "Basement Square Footage" needs the second
  // state, where basement is "Yes". A row hidden in all states is left out.
  return views[0].flatMap((first, at) => {
    // Where states word a row differently, for instance with other choices, the longest text
    // stands for it; between equal lengths the earlier state wins.
    const [last] = views.flatMap((view) => view[at] ?? []).toSorted((a, b) => b.length - a.length);
    return last === undefined ? [] : (first === undefined ? '+ ' : '') + last;
  });
}

it.each(PROJECT_TYPES)('each answer of a project of type %s is kept in its place', (type) => {
  const found = Object.entries(OF_PROJECTS).map(([name, form]) => [name, questions(form, type)]);
  const wanted = Object.entries(FORMS).map(([name, table]) => [name, rowsFor(table, GROUPS[type])]);
  // Keyed by form, so a mismatch shows under its title. Within a form the order of the rows
  // counts, too.
  expect(Object.fromEntries(found)).toEqual(Object.fromEntries(wanted));
});

it('each answer about the system under test is kept in its place', () => {
  const { engine, globals, services } = openProject();
  // There is just one reading here and no "+" for rows that follow, so the engine has to be in the
  // wanted state before the forms are asked.
  Object.assign(engine, { system_type: 'Split', extended_performance_conditions: 'Custom' });
  globals.mode = 'efficiency';
  const live = new EngineAnswers(engine);
  const plates = new LiveNameplates(engine, globals);
  const customer = new InfoAnswers(globals, engine, new WorkingCustomer(globals));
  const modes = ['efficiency', 'title24', 'energystar'].map((mode) => [
    mode,
    rowsOf(infoBlocks(mode), customer, services),
  ]);
  const found = {
    'System Information': rowsOf(ask(SYSTEM_INFORMATION_FORM.blocks, live), live, services),
    'Model & Serial #s': rowsOf(ask(MODEL_AND_SERIALS_FORM.blocks, plates), plates, services),
    ...(Object.fromEntries(modes) as object),
  };
  // The keys of found must be titles in LIVE_FORMS. Those tables carry no group rules, so all
  // their rows are expected whatever the group.
  for (const [name, rows] of Object.entries(found))
    expect(rows.filter(Boolean), name).toEqual(rowsFor(LIVE_FORMS[name as keyof typeof LIVE_FORMS], ''));
});

/** What else an answer changes. */
it.each<[keyof typeof FORMS, FieldPath, unknown, Partial<Record<FieldPath, unknown>>]>([
  ['System Profile', 'equipment.system_type', 'Mini-split', { 'equipment.airflow_nominal': 350 }],
  ['Model & Serial #s', 'equipment.system_type', 'Mini-split', { 'equipment.airflow_nominal': 350 }],
  [
    'System Profile',
    'equipment.all_electric',
    'Y',
    {
      'equipment.primary_heating_fuel_type': 'Electric',
      'equipment.supplemental_heating': 'Electric',
      'equipment.dhw_fuel_type': 'Electric',
    },
  ],
  ['System Profile', 'equipment.all_electric', 'N', { 'equipment.dhw_fuel_type': undefined }],
  ['System Profile', 'equipment.zuz_heating_system', 'No Existing Equipment', { 'equipment.heat_type': 'None' }],
  ['System Profile', 'equipment.zuz_heating_system', 'Gas', { 'equipment.heat_type': undefined }],
  ['System Profile', 'equipment.heat_type', 'Electric Strip', { 'equipment.fuel_type': 'Electric' }],
  [
    'System Profile',
    'equipment.targets.pressure_static_total_external',
    0.6,
    { 'equipment.pressure_static_total_external_rated': 0.6 },
  ],
  [
    'System Profile',
    'equipment.pressure_static_total_external_rated',
    0.7,
    { 'equipment.targets.pressure_static_total_external': 0.7 },
  ],
  ['System Profile', 'equipment.gas_input_rated_selection', '75000', { 'equipment.gas_input_rated': '75000' }],
  ['System Profile', 'equipment.gas_input_rated_selection', 'Custom', { 'equipment.gas_input_rated': null }],
  ['Electrical Information', 'equipment.capacitor_start', true, { 'equipment.capacitor_start_assist': false }],
  ['Electrical Information', 'equipment.capacitor_start_assist', true, { 'equipment.capacitor_start': false }],
  ['Building Information', 'site.house_year_built', '1990', { 'site.house_age': new Date().getFullYear() - 1990 }],
])('%s: after %s is %j, this is kept, too: %j', (name, field, answer, also) => {
  const { records, services } = openProject();
  // Conditions are not looked at, so a row is found even if hidden. If several rows keep the same
  // field, the first one's hooks are run.
  const row = ask(OF_PROJECTS[name].blocks, records)
    .flatMap(({ rows }) => ask(rows, records))
    .find((one) => one.field === field)!;
  // The answer is stored first, so that the hooks find it in the records; the test then calls them
  // itself, for a change and for leaving the entry.
  records.write(field, answer);
  row.changed?.(records, services);
  row.left?.(records, services);
  // The comparison is strict: the rated input chosen as '75000' has to arrive as text, not as a
  // number, and null for "Custom" differs from undefined.
  for (const [place, kept] of Object.entries(also)) expect(records.read(place as FieldPath), place).toBe(kept);
});
