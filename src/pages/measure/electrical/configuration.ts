/*
 * Describes the system's configuration choices as data: a row names the engine field it sets,
 * where its options come from and what has to agree with it afterwards. Options are functions of
 * the engine, so the voltages offered follow the phase chosen in another row. The page draws the
 * rows in this order, writes the chosen value to the field and then calls `changed`. Apart from
 * the rows, phase and voltage decide which capture types a component offers.
 */
import type { Choice, ChoiceOption } from '../../../components/entries/choices';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { systemTypes } from '../system-info/system-types';
import { blowersFor, PHASES, voltagesFor } from '../shared/phase-choices';
import { templatePaths } from '../shared/reading-row';
import type { Machine, Wiring } from './electrical-lines';

const SYSTEM_TYPES = ['Split', 'Package'];
/**
 * Keeps just those names that are keys of the engine. The endings tell the components apart: none
 * for the condensing unit, `_ahu` for the fan, `_strip` for the strip.
 */
type Field = Extract<
  keyof RAVAzedavo,
  'system_type' | 'blower_motor_type' | `${'phase' | 'voltage_nominal'}${'' | '_ahu' | '_strip'}`
>;

export interface ConfigurationRow {
  label: string;
  field: Field;
  /** Only for a system with such a component. */
  side?: Machine;
  options(engine: RAVAzedavo): readonly ChoiceOption<string>[];
  /** Makes the other choices agree. */
  changed?(engine: RAVAzedavo): void;
  paths: readonly string[];
}

const row = (field: Field, label: string, others: Omit<ConfigurationRow, 'field' | 'label' | 'paths'>) => ({
  field,
  label,
  paths: templatePaths(field),
  ...others,
});

function rowsOfSide(side: Machine, name: string, end: '' | '_ahu' | '_strip'): ConfigurationRow[] {
  // The engine's method knows the fan as 'evaporator'; the other two sides go by the same name in
  // both places.
  const fit = (engine: RAVAzedavo): void => engine.updateElectricalSelections(side === 'ahu' ? 'evaporator' : side);
  return [
    row(`phase${end}`, `${name} Phase`, {
      side,
      options: () => PHASES,
      changed: (engine) => {
        fit(engine);
        // The fan's power factor follows from its motor.
        if (side !== 'ahu') engine.updatePowerFactor();
      },
    }),
    row(`voltage_nominal${end}`, `${name} Nom. Voltage`, {
      side,
      // Reads the phase of its own side at each call, so a new phase changes the list without any
      // further step.
      options: (engine) => voltagesFor(engine[`phase${end}`], side === 'ahu'),
      changed: fit,
    }),
  ];
}

/** How the system is wired. */
export const CONFIGURATION: readonly ConfigurationRow[] = [
  row('system_type', 'System Type', {
    options: ({ globalVars }) => systemTypes(globalVars.projectOf()?.specialProjectType, SYSTEM_TYPES),
  }),
  ...rowsOfSide('condenser', 'Condensing Unit', ''),
  ...rowsOfSide('ahu', 'Evaporator Fan', '_ahu'),
  row('blower_motor_type', 'Evaporator Fan Type', {
    options: ({ phase_ahu }) => blowersFor(phase_ahu),
    changed: (engine) => engine.updatePowerFactorAHU(engine.phase_ahu),
  }),
  ...rowsOfSide('strip', 'Electric Strip', '_strip'),
];

const TO_GROUND: Choice<string> = { value: 'Phase to Ground', text: 'Phase to Ground' };
/**
 * Has the same value as `TO_GROUND` and differs in its text alone, so code that compares the
 * capture type treats both alike.
 */
const TO_NEUTRAL: Choice<string> = { value: 'Phase to Ground', text: 'Phase to Neutral' };
const TO_PHASE: Choice<string> = { value: 'Phase to Phase', text: 'Phase to Phase' };
const POWER: Choice<string> = { value: 'Power', text: 'Power' };

/**
 * A single-phase component at 120 V gets `low`, to neutral or power; at 240 V it gets `high` with
 * three ways. Three-phase at 208 V gets phase to phase or power. A voltage that is not chosen yet
 * counts as 0 and so as low, and a phase other than 'Single', even an empty one, as `other`.
 */
const CAPTURE_TYPES = {
  single: { low: [TO_NEUTRAL, POWER], high: [TO_GROUND, TO_PHASE, POWER] },
  other: { low: [POWER], high: [TO_PHASE, POWER] },
};

/** The ways in which a component with this wiring can be measured. */
export const captureTypes = ({ phase, volts }: Wiring): readonly Choice<string>[] =>
  CAPTURE_TYPES[phase === 'Single' ? 'single' : 'other'][volts > 200 ? 'high' : 'low'];
