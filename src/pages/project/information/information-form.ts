/*
 * Describes as data the form that asks about a job: blocks of rows, each row tied to a field path
 * in the project's records. Most blocks carry a condition on the project's type, so one definition
 * serves many programs. When the form opens, beginJob fills in dates and defaults and may hand
 * back a function that takes them out again. Submitting names its steps in order: flag, copy the
 * energy code's answers to the engine, validate, store. Ticking the airflow test also reaches the
 * engine at once, through updateAirflowTargets.
 */
import { today } from '../../../components/entries/date-text';
import type { Deed, Form, FormBlock, FormRow } from '../../../components/form/form';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { asked, asks, isEnergyStarType, isTitle24Type } from '../../../providers/global-vars/project-types';
import { airflowTargets } from '../../../providers/engine/targets/code-airflow';

const YES_NO = ['Yes', 'No'];
/**
 * The value goes into the project's program_type and the text is what the user reads, so a text
 * can be reworded freely while a changed value would no longer match projects already stored.
 */
const PROGRAM_TYPES = [
  { value: 'AC', text: 'A/C Tune-up' },
  { value: 'HP', text: 'HP Tune-up' },
];
/**
 * Spreads the ordinary types in at the end, so a type added to PROGRAM_TYPES turns up in both
 * lists.
 */
const INCOME_QUALIFIED_TYPES = [
  { value: 'ACIQ', text: 'A/C Tune-up Income Qualified' },
  { value: 'HPIQ', text: 'HP Tune-up Income Qualified' },
  ...PROGRAM_TYPES,
];
/**
 * Shared by the types with and without a furnace test. The System Type row adds 'Gas Furnace' to a
 * copy where it applies, so this list must not be changed in place.
 */
const SYSTEMS = [
  'AC w/ Propane',
  'AC w/ Natural Gas',
  'AC w/ Electric Resistance Heating',
  'Dual-Fuel HP',
  'All-Electric HP',
  'Geothermal HP',
];
const VISITS = [
  'Installation Successful',
  'No Entry - Dogs',
  'No Entry - Indisposed',
  // The word that the program's office knows.
  { value: 'Reschenduled', text: 'Rescheduled' },
];

/**
 * Runs when the Airflow row changes and reads the tick from the project, so the new value has to
 * be written there before this is called.
 */
const updateAirflowTargets: Deed = ({ project }, { engine }) => {
  // Comparing with true makes a missing title24, a missing project_information and an unticked box
  // count alike as not tested. Ticking gives a target of 350 CFM per ton, unticking 300.
  // Object.assign changes the targets in place and leaves the user's other targets as they are.
  Object.assign(engine.user_supplied_targets, airflowTargets(project.title24?.project_information?.airflow === true));
  // Has to follow the assignment, or the results would still be judged by the previous targets.
  recalculate(engine);
};

/**
 * One row used by two blocks, the one with the program type and the one with the service type.
 * Both write project.install_date, the field that beginJob fills with today's date when it is
 * empty.
 */
const INSTALL_DATE: FormRow = { label: 'Service/Install Date', field: 'project.install_date', as: 'date' };

const TITLE24: FormRow[] = [
  { label: 'Job #', field: 'project.title24.project_information.job_number', capitals: 'off' },
  { label: 'Date', field: 'project.title24.project_information.job_date', as: 'date' },
  { label: 'Rater', field: 'project.title24.project_information.rater' },
  { label: 'Permit #', field: 'project.title24.project_information.permit_number', capitals: 'off' },
  { label: 'Permit Date', field: 'project.title24.project_information.permit_date', as: 'date' },
  { label: 'Incentive Program', field: 'project.title24.project_information.incentive_program' },
  { label: 'Tests to Complete', as: 'heading' },
  { label: 'Refrigerant Charge', field: 'project.title24.project_information.refrigerant_charge', as: 'tick' },
  {
    label: 'Airflow',
    field: 'project.title24.project_information.airflow',
    as: 'tick',
    changed: updateAirflowTargets,
  },
  { label: 'Fan Efficacy', field: 'project.title24.project_information.fan_watt', as: 'tick' },
  { label: 'Duct Test', field: 'project.title24.project_information.duct_test', as: 'tick' },
];

/**
 * Read from the settings at each call, so the label and the options of the efficiency row name the
 * unit that is set at that moment.
 */
const unit = ({ vars }: ProjectRecords): string => vars.units.energy_ratings_units;
/** Stored in SEER, whatever unit is shown. */
const EFFICIENCY: FormBlock = {
  rows: [
    {
      // A function rather than a text, because the unit is known only once there are records to
      // read it from.
      label: (records) => `Installation ${unit(records)}`,
      field: 'project.installationSeer',
      as: 'segment',
      // The values stay '15' and '16' whatever the unit; just the text goes through prettifyData,
      // which is given a number and so needs the conversion from the string. A change of unit
      // therefore leaves a stored choice selected.
      options: (records, { engine }) =>
        ['15', '16'].map((value) => ({
          value,
          text: `${engine.prettifyData(Number(value), 'energy_ratings1')} ${unit(records)}`,
        })),
    },
  ],
  shown: asked('installation'),
};

const ENERGY_STAR: FormRow[] = [
  { label: 'Contractor Name', field: 'project.energystar.project_information.contractor_name' },
  { label: 'Contractor Company', field: 'project.energystar.project_information.contractor_company' },
  { label: 'Date', field: 'project.energystar.project_information.job_date', as: 'date' },
  { label: 'Organization(s) Credentialed With:', as: 'heading' },
  { label: 'ACCA', field: 'project.energystar.project_information.credentialed_acca', as: 'tick', mark: false },
  {
    label: 'Advanced Energy',
    field: 'project.energystar.project_information.credentialed_advanced_energy',
    as: 'tick',
    mark: false,
  },
  { label: 'NYSERDA', field: 'project.energystar.project_information.credentialed_nyserda', as: 'tick', mark: false },
];

/**
 * The top-level fields that beginJob may touch. A field that it comes to fill in must be added
 * here too, or leaving the form unchanged would not undo it.
 */
const BEGUN = ['install_date', 'performTuneUp', 'energystar'] as const;
/**
 * Picks those fields out by reference. A field that the project lacks still gets a key, with the
 * value undefined, which lets Object.assign overwrite a filled-in value on the way back.
 */
const begunIn = (project: ProjectRecord) => Object.fromEntries(BEGUN.map((field) => [field, project[field]]));

/**
 * Fills in what a job begins with. If the project is in sync with the cloud and the form is left unchanged, that is
 * undone: looking at it changes nothing.
 */
const beginJob: Form['begin'] = ({ project, vars, key, type }) => {
  // A completed project is left exactly as it is: no dates are filled in and there is nothing to
  // undo.
  if (project.completed) return undefined;
  // A deep copy, taken before the first change. The steps below write inside project.energystar,
  // and a shallow copy would share that object and change along with it.
  const before = structuredClone(begunIn(project));
  // Fills an empty text as well as a missing date, and keeps a date that is already there.
  project.install_date ||= today();
  if (asks(type, 'installation')) project.performTuneUp = 'Yes';
  // Creates the two nested objects where they are missing and keeps existing ones. This happens
  // for other types than Energy Star as well, which is why energystar is among the fields to
  // restore.
  const job = ((project.energystar ??= {}).project_information ??= {});
  job.credentialed ??= {};
  job.job_date ||= today();
  // Without an undo, what was filled in stays in the project. That is the case for a project with
  // changes that the cloud does not have yet.
  if (!vars.isSynced(key)) return undefined;
  // Taken after the filling in, as the state that an untouched form still has when it is left.
  const begun = JSON.stringify(begunIn(project));
  return () => {
    // Compares just the three begun fields. If the user changed the install date, for example, the
    // texts differ and the defaults stay along with that change; an edit to the notes alone does
    // not keep them.
    if (JSON.stringify(begunIn(project)) === begun) Object.assign(project, before);
  };
};

/** What a program asks about the job itself. */
export const INFORMATION_FORM: Form = {
  title: 'Project Info',
  section: 'project',
  begin: beginJob,
  primary: true,
  submitIn: 'footer',
  // The engine judges the tests that the job asks for.
  submit: [
    'flag',
    ({ active, type, key }, { engine }) => void (active && isTitle24Type(type) && engine.copyTitle24(key)),
    'validate',
    'store',
  ],
  blocks: [
    { rows: TITLE24, shown: ({ type }) => isTitle24Type(type) },
    {
      rows: [{ label: 'Perform Tune-Up', field: 'project.performTuneUp', options: YES_NO }],
      shown: asked('whether to tune up'),
    },
    {
      rows: [
        {
          label: 'Installation Type',
          field: 'project.installationType',
          as: 'segment',
          options: ['New Construction', 'Existing Building'],
        },
      ],
      shown: asked('installation'),
    },
    EFFICIENCY,
    { rows: ENERGY_STAR, shown: ({ type }) => isEnergyStarType(type) },
    { rows: [{ label: 'Distributor', field: 'project.zuz_distributor' }], shown: asked('installation') },
    {
      rows: [
        {
          label: 'Program Type',
          field: 'project.program_type',
          // Worked out from the project's type, so a program that asks about income offers four
          // choices and another offers two.
          options: ({ type }) => (asks(type, 'income') ? INCOME_QUALIFIED_TYPES : PROGRAM_TYPES),
          shown: asked('program type'),
          // Undefined means that there is nothing to report, while false is an answer and is
          // logged like true.
          changed: (_, { rules }) => {
            const needed = rules.checkIncomeQualified();
            if (needed !== undefined) console.log(`PROOF OF LOW INCOME REQUIRED = ${needed}`);
          },
        },
        INSTALL_DATE,
      ],
      shown: asked('install date'),
    },
    {
      rows: [
        { label: 'Service Type', field: 'project.service_type', options: ['Electric', 'Gas', 'Combo'] },
        INSTALL_DATE,
      ],
      shown: asked('service type'),
    },
    {
      rows: [
        {
          label: 'System Type',
          field: 'project.test_type',
          // The spread builds a new array for each call, with 'Gas Furnace' last, and leaves
          // SYSTEMS untouched for the other types.
          options: ({ type }) => (asks(type, 'furnace') ? [...SYSTEMS, 'Gas Furnace'] : SYSTEMS),
        },
      ],
      shown: asked('kind of system'),
    },
    {
      rows: [{ label: 'System maintained annually?', field: 'project.description_of_use', options: YES_NO }],
      shown: asked('maintenance'),
    },
    {
      rows: [{ label: 'Installation Detail', field: 'project.installation_detail', options: VISITS }],
      shown: asked('visit'),
    },
    { rows: [{ label: 'Project Notes', field: 'project.notes', as: 'lines', placeholder: 'Type here' }] },
  ],
};
