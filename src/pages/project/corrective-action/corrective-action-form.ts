/*
 * Describes the form for the work done between the two tests of a system, as data that the shared
 * form page shows and submits. The project type decides which rows are offered, and some rows also
 * wait for an answer given in the form or for the engine's motor type. When the form is opened for
 * a partner's task, that task supplies a title and the flag that submitting sets on the project.
 */
import type { Form, FormRow } from '../../../components/form/form';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { asked, asks, isPartnerType } from '../../../providers/global-vars/project-types';

/** The partner firm's steps that the task list opens here. */
export type PartnerTask = 'leak-test' | 'evacuation';

/**
 * Each flag is a field of the project record; correctiveActionForm() looks up the entry by task
 * and writes true to that field.
 */
const PARTNER_TASKS = {
  'leak-test': { title: 'Pressure Leak Test', flag: 'sarnell_leak_test_completed' },
  evacuation: { title: 'Evacuation', flag: 'sarnell_evacuation_completed' },
} as const;

/**
 * The amount rows appear only after the tick is set: an unanswered field is not true, so it hides
 * them as false does.
 */
const chargeChanged = ({ project }: ProjectRecords): boolean => project.adjustedCharge === true;
const fanChanged = ({ project }: ProjectRecords): boolean => project.adjustedFanSpeed === true;

const FAN_SPEEDS = [
  { value: 'low', text: 'Low' },
  { value: 'medium', text: 'Medium' },
  { value: 'high', text: 'High' },
];

/** What was installed. A project that was asked about ducts and tune-up shows these rows, whatever the answers were. */
const INSTALLATION: FormRow[] = [
  {
    label: 'Duct Sealed',
    field: 'project.ductSealed',
    as: 'tick',
    // Either reason is enough: a duct test that was asked for, or a project type with this
    // question.
    shown: (records) => !!records.project.performDuctTest || asks(records.type, 'duct sealing'),
  },
  {
    label: 'New Installation & Commissioning Completed',
    field: 'project.installationCompleted',
    as: 'tick',
    // Here both must hold, so a tune-up alone does not bring the row up.
    shown: ({ project, type }) => !!project.performTuneUp && asks(type, 'installation completed'),
  },
];

/**
 * A row without a condition, such as 'Adjusted Charge', is always shown where this list is used.
 */
const WORK: FormRow[] = [
  { label: 'Replaced Filter', field: 'project.replacedFilter', as: 'tick', shown: asked('filter and fins') },
  { label: 'Refrigerant Line Repaired', field: 'project.repairedLine', as: 'tick', shown: asked('line repair') },
  { label: 'Adjusted Charge', field: 'project.adjustedCharge', as: 'tick' },
  {
    label: 'Add/Remove',
    field: 'project.addRemoveCharge',
    options: [
      { value: 'add', text: 'Add' },
      { value: 'remove', text: 'Remove' },
    ],
    shown: chargeChanged,
  },
  { label: 'Lbs', field: 'project.lbsAdjusted', as: 'number', shown: chargeChanged },
  { label: 'Oz', field: 'project.ouncesAdjusted', as: 'number', shown: chargeChanged },
  { label: 'Cleaned Evaporator Coils', field: 'project.cleanedEvapCoils', as: 'tick' },
  { label: 'Cleaned Condenser Coils', field: 'project.cleanedCondCoils', as: 'tick' },
  { label: 'Combed Condenser Coils', field: 'project.combedCondCoils', as: 'tick', shown: asked('filter and fins') },
  { label: 'Cleaned Blower Compartment', field: 'project.cleanedBlower', as: 'tick', shown: asked('blower') },
  {
    label: 'Adjusted Fan Speed',
    field: 'project.adjustedFanSpeed',
    as: 'tick',
    // Other motors keep their airflow by themselves.
    shown: ({ type }, { engine }) =>
      asks(type, 'fan speed of any motor') || (engine.blower_motor_type === 'PSC' && asks(type, 'fan speed')),
  },
  { label: 'Starting fan speed setting', field: 'project.startFanSpeed', options: FAN_SPEEDS, shown: fanChanged },
  { label: 'Ending fan speed setting', field: 'project.endFanSpeed', options: FAN_SPEEDS, shown: fanChanged },
];

/**
 * Partner projects get the two installation rows at most. The others get the work rows as well,
 * and with them some rows that need no condition, so their block is never hidden.
 */
const rows = ({ type }: ProjectRecords): FormRow[] => (isPartnerType(type) ? INSTALLATION : [...INSTALLATION, ...WORK]);

/** What was done to the system between its two tests. */
export function correctiveActionForm(task?: PartnerTask): Form {
  // Stays undefined when no task is given; the title then falls back to the general one, and
  // submitting sets no task flag.
  const step = task && PARTNER_TASKS[task];
  return {
    // The project type comes before the task: where the type asks about a completed installation,
    // the title is 'Work Done' even for a leak test.
    title: ({ type }) => (asks(type, 'installation completed') ? 'Work Done' : (step?.title ?? 'Corrective Action')),
    section: 'tests.corrective_actions',
    submitIn: 'footer',
    submit: [
      'flag',
      ({ project }) => {
        // Runs ahead of 'store', so the flag is already on the project when that step begins. For
        // 'evacuation' it sets sarnell_evacuation_completed and leaves the leak test's flag as it
        // was.
        if (step) project[step.flag] = true;
      },
      'validate',
      'store',
    ],
    blocks: [
      {
        rows,
        // The partner's steps have no questions of their own.
        shown: (records, services) => rows(records).some(({ shown }) => shown?.(records, services) ?? true),
      },
    ],
  };
}
