/*
 * Builds the rows for what heats a system and for the maker's gas figures, and turns the test mode
 * when a heat pump is chosen. Rules read the heat type's text to decide which rows apply. Rated
 * input, efficiency and output all go through the one GasRating that is passed in: typing edits it
 * at each key and leaving the entry finishes it, while a choice does both at once. The mode
 * changes only for the active project, and only if neither its type nor its readings speak against
 * it.
 */
import type { FormRow } from '../../../components/form/form';
import type { NumberKind } from '../../../components/entries/unit-text';
import { hasReading } from '../../../providers/engine/formulas/presence';
import { heatContentOf } from '../../../providers/engine/formulas/gas-clock';
import { contentOf, testsOfUnit } from '../../../providers/engine/completion/required-readings';
import { isSplitOfHeating } from '../../../providers/engine/pass/air-side';
import { keepMode, noteMode } from '../../../providers/engine/pass/test-mode';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { Data } from '../../../providers/engine/state/families';
import { isHeatPumpHeating } from '../../../providers/engine/state/mode-and-device';
import { capacityUnit } from '../../../providers/engine/units/unit-scales';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { type GasFigure, type GasRating, USUAL_INPUTS } from '../../../providers/engine/formulas/gas-rating';
import { asks, projectKind } from '../../../providers/global-vars/project-types';

type Is = (records: ProjectRecords) => boolean;

/**
 * These texts are also what the rules below go by: they look for 'Strip', for '70+' at the start
 * and for whole names. Rewording an entry changes which rows are shown.
 */
export const HEAT_TYPES = [
  '90+ Furnace',
  '80+ Furnace',
  '70+ Furnace',
  '90+ Boiler',
  '80+ Boiler',
  '70+ Boiler',
  'Heat Pump',
  'Heat Pump w/ Electric Strip',
  'Electric Strip',
  'None',
];

/**
 * A missing type becomes an empty string, so the rules can use string methods on it; `burnsFuel`
 * leaves the empty one out by name.
 */
const heatType = ({ equipment }: ProjectRecords): string => equipment.heat_type ?? '';
const hasStrip: Is = (records) => heatType(records).includes('Strip');
const hasCells: Is = (records) => heatType(records).startsWith('70+');
/**
 * Electric strips pass as well, so the fuel row is shown for them. Their fuel, 'Electric', then
 * keeps them from the gas figures.
 */
const burnsFuel: Is = (records) => !['', 'Heat Pump', 'None'].includes(heatType(records));
const hasStages: Is = (records) => burnsFuel(records) && !hasCells(records);
const isTwoStage: Is = ({ equipment }) => !!equipment.multi_stage_heat_system;
/**
 * Whole names are compared, so boilers of the same efficiency do not count.
 */
const hasPressureSwitch: Is = (records) => ['90+ Furnace', '80+ Furnace'].includes(heatType(records));
/** One program does not ask for the maker's gas figures. */
const hasGasFigures: Is = (records) =>
  hasStages(records) &&
  ['Natural Gas', 'Propane'].includes(records.equipment.fuel_type ?? '') &&
  asks(records.vars.projectOf()?.specialProjectType, 'gas figures');

/** With a larger temperature split than this, °F, a system surely cools. */
const COOLING_SPLIT = 10;

/** Whether it is known already how the heat pump runs: by the mode, or by the air now or at the last test. */
function isModeKnown({ data, mode }: RAVAzedavo, project: ProjectRecord): boolean {
  // The mode of a furnace tells nothing about how a heat pump runs, so the readings are not even
  // looked at.
  if (mode === 'Gas Furnace') return false;
  const last: Data = contentOf(testsOfUnit(project).at(-1))?.data ?? {};
  // The present readings go first; the last test counts only while there is no temperature split
  // now. The air is taken from one of the two as a whole, never mixed.
  const air = hasReading(data.temperature_split) ? data : last;
  // A split of 18 that is not one of heating means cooling, and the mode is known; one of 8
  // settles nothing. Without a reading Number gives NaN, which is not greater than 10, so the
  // answer is no.
  return isHeatPumpHeating(mode) || (Number(air.temperature_split) > COOLING_SPLIT && !isSplitOfHeating(air));
}

/**
 * Choosing a heat pump for the system under test also turns to the mode "Heat Pump", unless the project's type or the
 * readings say how it runs: the same machine cools in summer.
 */
export const changeHeatType: FormRow['changed'] = (records, { engine, vars }) => {
  const type = heatType(records);
  // Stands before the returns because the fuel belongs in the record of any project, active or
  // not. A plain 'Electric Strip' goes no further than the next line.
  if (hasStrip(records)) records.equipment.fuel_type = 'Electric';
  if (!records.active || !type.startsWith('Heat Pump') || projectKind(records.project.specialProjectType)) return;
  if (isModeKnown(engine, records.project)) return;
  // The mode is held by both the engine and the shared variables, and both must agree. The two
  // calls after it receive only the engine, so the new mode has to be set first.
  engine.mode = vars.mode = 'Heat Pump';
  keepMode(engine);
  noteMode(engine);
};

const figure = (field: FormRow['field'], label: string, kind: NumberKind, also: Is = () => true): FormRow => ({
  label,
  field,
  kind,
  // The condition for gas figures holds for every row built here; `also` can only narrow it
  // further.
  shown: (records) => hasGasFigures(records) && also(records),
});

/** What heats, and the maker's figures of a furnace or boiler. */
export function heatingRows(rating: GasRating): FormRow[] {
  const finish = (): void => rating.finish();
  // To be spread into a row, with the name of the figure that is typed there. Saving at each key
  // puts the new figure into the equipment before the rating is told which one was edited.
  const rated = (edited: GasFigure): Partial<FormRow> => ({
    saveOn: 'key',
    changed: ({ equipment }) => rating.edit(equipment, edited),
    left: finish,
    // The calculator marks the figure that gas_calculated names, so it is plain which of them was
    // not typed. It moves as soon as another one is calculated.
    sign: ({ equipment }) => ({ icon: equipment.gas_calculated === edited ? 'calculator' : '' }),
  });
  /** A choice has no entry to be left: the other gas figures follow it at once. */
  const judge = ({ equipment }: ProjectRecords, edited: GasFigure): void => {
    // The first finish closes an edit that may still be open from another entry, before the choice
    // starts its own. The last one is needed because nothing will be left here that could close
    // it.
    rating.finish();
    rating.edit(equipment, edited);
    rating.finish();
  };

  return [
    { label: 'Heat Type', field: 'equipment.heat_type', options: HEAT_TYPES, changed: changeHeatType },
    {
      label: 'Rated Capacity',
      unit: 'kW',
      field: 'equipment.strip_capacity',
      as: 'number',
      mark: false,
      whileViewing: true,
      shown: hasStrip,
    },
    {
      label: '# of Cells',
      field: 'equipment.num_of_cells',
      options: ['1', '2', '3', '4', '5', '6'].map((value) => ({
        value,
        text: value === '1' ? '1 Cell' : `${value} Cells`,
      })),
      shown: hasCells,
    },
    {
      label: 'Fuel Type',
      field: 'equipment.fuel_type',
      options: ['Natural Gas', 'Propane', 'Oil', 'Electric'],
      shown: burnsFuel,
      // Another fuel has another heat content than the one that was filled in.
      changed: ({ equipment }) => {
        // Only a heat content that is already there is replaced; an empty one stays empty.
        if (equipment.gas_heat_content) equipment.gas_heat_content = heatContentOf(equipment.fuel_type);
      },
    },
    {
      label: 'Multi-Stage',
      field: 'equipment.multi_stage_heat_system',
      as: 'switch',
      shown: hasStages,
      // The stage under test is the engine's, so a change to another project's system must not
      // reset it.
      changed: ({ active }, { engine }) => active && engine.resetActiveStageOrCell(),
    },
    {
      label: 'Rated Input',
      unit: ({ vars }) => capacityUnit(vars.units),
      field: 'equipment.gas_input_rated_selection',
      missing: 'gas_input_rated',
      // 'Custom' is compared literally, both when the choice is stored and when the row for the
      // custom input decides whether to show.
      options: (_, { engine }) => [
        'Custom',
        ...USUAL_INPUTS.map((value) => ({ value, text: engine.prettifyData(value, 'capacity') })),
      ],
      shown: (records) => hasGasFigures(records) && !records.vars.lumetra,
      changed: (records) => {
        const { equipment } = records;
        const { gas_input_rated_selection: chosen } = equipment;
        // A chosen input is copied to the field that the rating works with. 'Custom' empties that
        // field, so the earlier choice does not pass for a typed figure. This has to happen before
        // `judge`, which is handed the same equipment.
        equipment.gas_input_rated = chosen === 'Custom' ? null : chosen;
        judge(records, 'input');
      },
    },
    {
      // While somebody else's measurements are watched, the figure itself is shown, chosen or typed.
      ...figure(
        'equipment.gas_input_rated',
        'Custom Rated Input',
        'capacity0',
        ({ equipment, vars }) => equipment.gas_input_rated_selection === 'Custom' || vars.lumetra,
      ),
      // Has to follow the spread, whose fixed label it replaces.
      label: ({ vars }) => (vars.lumetra ? 'Rated Input' : 'Custom Rated Input'),
      ...rated('input'),
    },
    {
      label: 'Rated Efficiency',
      unit: '%',
      field: 'equipment.gas_efficiency_rated',
      as: 'number',
      shown: hasGasFigures,
      ...rated('efficiency'),
    },
    { ...figure('equipment.gas_output_rated', 'Rated Output', 'capacity0'), ...rated('output') },
    {
      label: 'Use manufacturer rated output',
      field: 'equipment.gas_output_rated_custom',
      as: 'tick',
      mark: false,
      shown: hasGasFigures,
      // The tick is treated as an edit of the output, so the other figures are settled anew
      // whether it is set or removed.
      changed: (records) => judge(records, 'output'),
    },
    figure('equipment.gas_input_rated_low_fire', 'Rated Input 1st Stage', 'capacity0', isTwoStage),
    figure('equipment.gas_supply_pressure_min', 'Min Gas Supply Pressure', 'pressurestatic2'),
    figure('equipment.gas_supply_pressure_max', 'Max Gas Supply Pressure', 'pressurestatic2'),
    figure('equipment.gas_manifold_pressure', 'Rated Manifold Press.', 'pressurestatic2'),
    figure('equipment.gas_manifold_pressure_low_fire', 'Rated Man. Press. 1st Stage', 'pressurestatic2', isTwoStage),
    figure('equipment.gas_pressure_switch', 'Pressure Switch', 'pressurestatic2', hasPressureSwitch),
    figure(
      'equipment.gas_pressure_switch_low_fire',
      'Pres. Switch 1st Stage',
      'pressurestatic2',
      (records) => isTwoStage(records) && hasPressureSwitch(records),
    ),
    figure('equipment.gas_temperature_rise_rated_min', 'Min Temp Rise', 'temperature_differential1'),
    figure('equipment.gas_temperature_rise_rated_max', 'Max Temp Rise', 'temperature_differential1'),
    {
      ...figure('equipment.pressure_static_total_external_rated', 'Rated TESP', 'pressurestatic2'),
      changed: ({ equipment }) => {
        // Counterpart of the cooling row for total external static pressure: here the rated value
        // is the source and the target the copy. The targets are created if the equipment has none
        // yet.
        (equipment.targets ??= {}).pressure_static_total_external = equipment.pressure_static_total_external_rated;
      },
    },
  ];
}
