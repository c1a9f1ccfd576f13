/*
 * Describes the form for a system's wiring and capacitors as data. Small predicates on the records
 * decide which rows show, and small builders make the rows that recur for several parts. Opening
 * the form fills in presets through fillIn, which can take them back if nothing was entered. The
 * choices for voltage and blower motor depend on the phase in the record, and the two ways of
 * starting a compressor switch each other off.
 */
import { fillIn } from '../../../components/form/fill-in';
import type { Form, FormRow } from '../../../components/form/form';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { utilityProgram } from '../../../providers/global-vars/project-types';
import { blowersFor, PHASES, voltagesFor } from '../../measure/shared/phase-choices';

type Is = (records: ProjectRecords) => boolean;

/**
 * A record without a system type counts as cooling too, so its condensing unit is asked for until
 * 'Heat Only' is chosen.
 */
const cools: Is = ({ equipment }) => equipment.system_type !== 'Heat Only';
/**
 * Looks for the word within the heat type, so combined types that contain it count as well;
 * without a heat type the answer is false.
 */
const hasStrip: Is = ({ equipment }) => !!equipment.heat_type?.includes('Strip');
const starts: Is = ({ equipment }) => !!equipment.capacitor_start;
const isAssisted: Is = ({ equipment }) => !!equipment.capacitor_start_assist;

/**
 * The end is appended to the field names: '_ahu' leads to phase_ahu and voltage_nominal_ahu, the
 * empty one to phase and voltage_nominal. Both rows share one condition, so a phase isn't asked
 * for without its voltage.
 */
const side = (end: '' | '_ahu' | '_strip', name: string, shown?: Is): FormRow[] => [
  { label: `${name} Phase`, field: `equipment.phase${end}`, options: PHASES, shown },
  {
    label: `${name} Nom. Voltage`,
    field: `equipment.voltage_nominal${end}`,
    // A function and not a fixed list, since the voltages on offer depend on the phase that the
    // row before it holds.
    options: ({ equipment }) => voltagesFor(equipment[`phase${end}`]),
    shown,
  },
];

const capacitance = (field: FormRow['field'], label: string, shown?: Is): FormRow => ({
  label,
  field,
  unit: 'µF',
  as: 'number',
  placeholder: 'i.e. 80',
  mark: false,
  shown,
});
const rating = (field: FormRow['field'], label: string, shown?: Is): FormRow => ({
  label,
  field,
  unit: 'V',
  options: ['370', '440', { value: '', text: 'Unknown' }],
  mark: false,
  shown,
});

/** The phases and voltages of a system, its blower's motor and its capacitors. */
export const ELECTRICAL_FORM: Form = {
  title: 'Electrical Information',
  section: 'equipment_information.electrical_information',
  // What fillIn returns undoes the presets, so that merely looking at the form doesn't leave
  // values behind in the record.
  begin: ({ type, equipment }) =>
    fillIn(equipment, () => {
      // Fills in only a missing value. With ||= a stored false would turn into true again each
      // time the form is opened.
      equipment.capacitor_run_dual ??= true;
      // One program's units run on nothing else.
      equipment.voltage_nominal = utilityProgram(type)?.systems.voltage ?? equipment.voltage_nominal;
    }),
  submit: ['flag', 'validate', (_, { engine }) => engine.setActiveDisplay(), 'store'],
  blocks: [
    {
      title: 'Phase & Voltage',
      rows: [
        ...side('', 'Condensing Unit', cools),
        ...side('_ahu', 'Air Handler'),
        {
          label: 'Blower Motor Type',
          field: 'equipment.blower_motor_type',
          // Goes by the air handler's phase, not by that of the condensing unit, which is why the
          // row follows the air handler's.
          options: ({ equipment }) => blowersFor(equipment.phase_ahu),
        },
        ...side('_strip', 'Electric Strip', hasStrip),
      ],
    },
    {
      title: 'Capacitors',
      fold: 'capacitors',
      rows: [
        { label: 'Outdoor Run Capacitor', as: 'heading' },
        { label: 'Dual Capacitor', field: 'equipment.capacitor_run_dual', as: 'switch', mark: false },
        capacitance('equipment.capacitor_run_odf_capacitance', 'Outdoor Fan'),
        capacitance('equipment.capacitor_run_herm_capacitance', 'Compressor'),
        rating('equipment.capacitor_run_voltage_outdoor', 'Rated Voltage'),
        { label: 'Indoor Fan Run Capacitor', as: 'heading' },
        capacitance('equipment.capacitor_run_idf_capacitance', 'Indoor Fan'),
        rating('equipment.capacitor_run_voltage_indoor', 'Rated Voltage'),
        { label: 'Starting', as: 'heading' },
        {
          label: 'Start Capacitor',
          field: 'equipment.capacitor_start',
          as: 'switch',
          mark: false,
          // Switching this on switches the start assist off. Switching it off leaves the assist
          // alone, so both may be off, but turning on one ends the other.
          changed: ({ equipment }) => void (equipment.capacitor_start && (equipment.capacitor_start_assist = false)),
        },
        capacitance('equipment.capacitor_start_capacitance', 'Start Capacitance', starts),
        rating('equipment.capacitor_start_voltage', 'Rated Voltage', starts),
        {
          label: 'Start Assist',
          field: 'equipment.capacitor_start_assist',
          as: 'switch',
          mark: false,
          // The counterpart of the handler at the start capacitor: if both are true when this one
          // changes, the assist stays and the capacitor goes. The two have to be kept in step.
          changed: ({ equipment }) => void (equipment.capacitor_start_assist && (equipment.capacitor_start = false)),
        },
        {
          label: 'Start Assist Make and Model',
          field: 'equipment.capacitor_start_assist_description',
          placeholder: 'i.e. Make/Model',
          mark: false,
          shown: isAssisted,
        },
      ],
    },
  ],
};
