import type { Form, FormRow } from '../../../components/form/form';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';

/** The partner firm's steps that the task list opens here. */
export type PartnerTask = 'leak-test' | 'evacuation';

const PARTNER_TASKS = {
  'leak-test': { title: 'Pressure Leak Test', flag: 'sarnell_leak_test_completed' },
  evacuation: { title: 'Evacuation', flag: 'sarnell_evacuation_completed' },
} as const;

const FAMILY = 'VUZO IEMF';
const HOUSE = 'VUZO Whole House';
const MIDSTREAM = 'REDozezu - Midstream';

const besides =
  (...types: string[]) =>
  ({ type }: ProjectRecords) =>
    !types.includes(type);
const ofFamily = ({ type }: ProjectRecords): boolean => type === FAMILY;
const chargeChanged = ({ project }: ProjectRecords): boolean => project.adjustedCharge === true;
const fanChanged = ({ project }: ProjectRecords): boolean => project.adjustedFanSpeed === true;

const FAN_SPEEDS = [
  { value: 'low', text: 'Low' },
  { value: 'medium', text: 'Medium' },
  { value: 'high', text: 'High' },
];

/** A project that was asked about the ducts and the tune-up shows these, whatever was answered. */
const INSTALLATION: FormRow[] = [
  {
    label: 'Duct Sealed',
    field: 'project.ductSealed',
    as: 'tick',
    shown: (records) => !!records.project.performDuctTest || ofFamily(records),
  },
  {
    label: 'New Installation & Commissioning Completed',
    field: 'project.installationCompleted',
    as: 'tick',
    shown: ({ project, type }) => !!project.performTuneUp && type === MIDSTREAM,
  },
];

const WORK: FormRow[] = [
  { label: 'Replaced Filter', field: 'project.replacedFilter', as: 'tick', shown: besides(HOUSE) },
  { label: 'Refrigerant Line Repaired', field: 'project.repairedLine', as: 'tick', shown: ofFamily },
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
  { label: 'Combed Condenser Coils', field: 'project.combedCondCoils', as: 'tick', shown: besides(HOUSE) },
  { label: 'Cleaned Blower Compartment', field: 'project.cleanedBlower', as: 'tick', shown: besides(FAMILY, HOUSE) },
  {
    label: 'Adjusted Fan Speed',
    field: 'project.adjustedFanSpeed',
    as: 'tick',
    // Other motors keep their airflow by themselves.
    shown: (records, { engine }) =>
      ofFamily(records) || (engine.blower_motor_type === 'PSC' && besides(HOUSE)(records)),
  },
  { label: 'Starting fan speed setting', field: 'project.startFanSpeed', options: FAN_SPEEDS, shown: fanChanged },
  { label: 'Ending fan speed setting', field: 'project.endFanSpeed', options: FAN_SPEEDS, shown: fanChanged },
];

const rows = ({ type }: ProjectRecords): FormRow[] => (type === 'Sarnell' ? INSTALLATION : [...INSTALLATION, ...WORK]);

/** What was done to the system between its two tests. */
export function correctiveActionForm(task?: PartnerTask): Form {
  const step = task && PARTNER_TASKS[task];
  return {
    title: ({ type }) => (type === MIDSTREAM ? 'Work Done' : (step?.title ?? 'Corrective Action')),
    section: 'tests.corrective_actions',
    submitIn: 'footer',
    submit: [
      'flag',
      ({ project }) => {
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
