/*
 * Describes the system information form: its blocks, which rows appear for the current system, and
 * what happens after each change. Rows write into the engine through their field paths, and then a
 * deed brings dependent values into line, copies the engine into the project and stores the
 * project structure. Pickers and the submit step only copy into the project. Blocks whose rows
 * depend on the engine build them by a function; the others are fixed lists.
 */
import type { Deed, Form, FormBlock, FormRow } from '../../../components/form/form';
import { unitLabel } from '../../../components/entries/unit-label';
import { hasReading } from '../../../providers/engine/formulas/presence';
import { storeElectricalSettings } from '../../../providers/engine/equipment/electrical-settings';
import type { EngineAnswers, EnginePath } from '../../../providers/engine/engine-answers';
import { saveTitle24 } from '../../../providers/engine/saved-tests/title24-load-save';
import { makeMiniSplit } from '../../../providers/engine/system/mini-split';
import { followDesignAirflow } from '../../../providers/engine/system/design-airflow';
import { isFixedDevice } from '../../../providers/engine/state/mode-and-device';
import { benchmarkedRating } from '../../../providers/engine/units/energy-ratings';
import type { PageParams } from '../../../providers/navigation/navigation';
import type { PageName } from '../../../providers/navigation/page-names';
import { systemTypes } from './system-types';
import * as options from './options';
import { title24Blocks } from './title24-blocks';

type Row = FormRow<EngineAnswers, EnginePath>;
type Block = FormBlock<EngineAnswers, EnginePath>;

/**
 * The order matters: the design airflow is followed up first, so that the copy in the project
 * already contains its effects, and the storage comes last. Nothing waits for the storage to
 * finish.
 */
const store: Deed<EngineAnswers> = ({ engine }, { vars }) => {
  followDesignAirflow(engine);
  engine.setProjectFromActive();
  void vars.storeProjectStructure();
};
/**
 * Copies only if there is an active project, and leaves the storing to others.
 */
const copyToProject: Deed<EngineAnswers> = ({ engine }, { vars }) => {
  if (vars.projectOf()) engine.setProjectFromActive();
};

/** Makes phase, voltage and motor agree, from which follows how the side is measured. */
const storeWiring =
  (field: ReturnType<typeof options.electricalChoices>[number]['field']): Deed<EngineAnswers> =>
  (answers, services) => {
    const { engine } = answers;
    // The motor is noted before the selections are updated, because that update can replace it and
    // the choice is put back afterwards.
    const { blower_motor_type: motor } = engine;
    // A new motor changes neither phase nor voltage, so the selections are updated only for the
    // other four fields. The suffix tells the side: voltage_nominal_ahu belongs to the evaporator,
    // voltage_nominal to the condenser.
    if (field !== 'blower_motor_type')
      engine.updateElectricalSelections(field.endsWith('_ahu') ? 'evaporator' : 'condenser');
    // A new voltage must not change the motor that was chosen.
    if (field === 'voltage_nominal_ahu') engine.blower_motor_type = motor;
    else if (field === 'phase_ahu' || field === 'blower_motor_type') engine.updatePowerFactorAHU(engine.phase_ahu);
    // The settings are stored after the motor has been restored or the power factor updated, so
    // that they hold the final combination.
    storeElectricalSettings(engine);
    store(answers, services);
  };

/** Also kept as the furnace's rated pressure: the same fan blows through both. */
const storeStaticPressure: Deed<EngineAnswers> = (answers, services) => {
  // Without an equipment record only the furnace's copy is skipped; the target itself is still
  // stored.
  const record = services.vars.equipmentOf();
  if (record) record.pressure_static_total_external_rated = answers.engine.targets.pressure_static_total_external;
  store(answers, services);
};

/** Pickers apply the choice to the engine themselves. */
const picker =
  (page: PageName, params: (answers: EngineAnswers) => PageParams): Deed<EngineAnswers> =>
  (answers, services) => {
    // The flag comes after the spread, so a picker's own parameters cannot override it. The result
    // of the push is returned to the caller.
    const pushed = services.navigation.push(page, { ...params(answers), isPushed: true });
    copyToProject(answers, services);
    return pushed;
  };

/**
 * Each key saves the number into the engine, while the project and the storage follow when the
 * entry is left. Callers can replace that last step by spreading the row and giving another one.
 */
const amount = (field: EnginePath, label: string, kind: Row['kind'], example: number | string): Row => ({
  label,
  field,
  kind,
  as: 'amount',
  saveOn: 'key',
  placeholder: `i.e. ${example}`,
  left: store,
  keeps: true,
});
const choice = (field: EnginePath, label: string, options: Row['options'], unit?: string): Row => ({
  label,
  field,
  unit,
  options,
  changed: store,
});
/**
 * Serves both the calculated superheat row and the choice of target entries, so the two cannot
 * disagree about the device.
 */
const hasFixedDevice = ({ engine }: EngineAnswers): boolean => isFixedDevice(engine.metering_device);

const VITAL: Block = {
  title: 'Vital Information',
  fold: 'vital_information',
  // The rows are built from the answers because the target entries at the end depend on the
  // metering device.
  rows: (answers) => [
    {
      label: 'System Type',
      field: 'system_type',
      options: ({ engine: { globalVars } }) =>
        systemTypes(globalVars.projectOf()?.specialProjectType, options.SYSTEM_TYPES),
      // The mini-split's airflow is set before storing, so that the project receives it together
      // with the new type.
      changed: (answers, services) => {
        if (answers.engine.system_type === 'Mini-split') makeMiniSplit(answers.engine);
        store(answers, services);
      },
    },
    choice('tonnage_nominal', 'Nominal Tonnage', options.TONNAGES),
    {
      label: 'Refrigerant',
      sign: ({ engine }) => ({ icon: 'zv-refrigerant-tank', colour: engine.refrigerant.hex }),
      text: ({ engine }) => engine.refrigerant.name,
      // This opens its page directly and not through the picker helper, since it passes the list
      // of refrigerants and makes no copy to the project at this point.
      open: ({ engine }, { navigation }) =>
        navigation.push('VozModalSubpageRefrigerantsPage', {
          incomingData: engine.refrigerants,
          currentValue: engine.refrigerant.name,
          isPushed: true,
        }),
    },
    {
      label: 'Nominal Airflow',
      icon: 'zv-fan',
      // It counts only while no airflow has been designed for the whole system.
      shown: ({ engine }) => !hasReading(engine.airflow_rated),
      formatted: true,
      text: ({ engine }) =>
        engine.prettifyData(engine.prettifyData(engine.airflow_nominal, 'airflow0', true), 'airflow_per_ton'),
      open: picker('VozModalSubpageNominalAirflowPage', ({ engine }) => ({
        incomingData: { airflow_rated: engine.airflow_rated, tonnage_nominal: engine.tonnage_nominal },
        currentValue: engine.airflow_nominal,
      })),
    },
    { ...amount('airflow_rated', 'Design Airflow', 'airflow0', 800), icon: 'zv-fan' },
    {
      // The label is a function because the name of the rating comes from the unit settings.
      label: ({ engine }) => engine.globalVars.units.energy_ratings_units,
      icon: 'flash',
      // In a benchmarked state the measured and the chosen efficiency together give the rating;
      // otherwise the chosen one is shown as it is.
      text: ({ engine }) => {
        const { efficiency_seasonal: chosen, efficiency_seasonal_benchmark: measured, globalVars } = engine;
        const rating = globalVars.isBenchmarked() ? benchmarkedRating(measured, chosen) : chosen;
        return engine.prettifyData(rating, 'energy_ratings1');
      },
      open: picker('VozModalSubpageEfficiencyPage', ({ engine }) => ({ currentValue: engine.efficiency_seasonal })),
    },
    {
      label: 'Metering Device',
      icon: 'zv-metering-device',
      text: ({ engine }) => engine.metering_device ?? '',
      open: picker('VozModalSubpageMeteringDevicePage', ({ engine }) => ({ currentValue: engine.metering_device })),
    },
    { label: 'High-Efficiency Evaporator', field: 'evaporator_high_efficiency', as: 'switch', changed: store },
    {
      label: 'Superheat Target',
      icon: 'zv-target',
      as: 'shown',
      sign: () => ({ icon: 'calculator' }),
      // Takes the place of the superheat entry, which the target list leaves out for a fixed
      // device.
      text: () => 'Auto-calculated',
      shown: hasFixedDevice,
    },
    ...options.targetEntries(hasFixedDevice(answers)).map(({ key, label, kind, example }) => ({
      ...amount(`targets.${key}`, label, kind, example),
      icon: 'zv-target',
      ...(key === 'pressure_static_total_external' && { left: storeStaticPressure }),
    })),
  ],
};

const ELECTRICAL: Block = {
  title: 'Electrical',
  fold: 'electrical',
  // Built anew from the engine, because the voltages and blowers on offer depend on both phases.
  // The wiring deed replaces the plain store that each choice starts with.
  rows: ({ engine }) =>
    options
      .electricalChoices(engine)
      .map(({ field, label, options }) => ({ ...choice(field, label, options), changed: storeWiring(field) })),
};

/**
 * Each rating yields two rows under the same label, a fixed figure and an entry, and their
 * conditions are opposites, so one of them shows at a time.
 */
const RATINGS: Block = {
  title: 'Extended Performance Ratings',
  fold: 'extended_performance_ratings',
  rows: [
    { ...choice('extended_performance_conditions', '', options.RATING_CONDITIONS), as: 'segment' },
    ...options.RATINGS.flatMap(({ field, label, kind, example, ahri }): Row[] => {
      // True only for a rating with a standard figure while AHRI is chosen. Outdoor then shows 95
      // °F in the user's unit; Rated Airflow has no such figure and can be entered under either
      // condition.
      const fixed = ({ engine }: EngineAnswers) => !!ahri && engine.extended_performance_conditions === 'AHRI';
      return [
        {
          label,
          unit: ({ engine }) => unitLabel(kind, engine.globalVars.units),
          as: 'shown',
          // The conversion to a number and back drops trailing zeros, so "95.0" would read "95".
          text: ({ engine }) => (kind && ahri ? String(Number(engine.prettifyData(ahri, kind, true))) : ''),
          shown: fixed,
        },
        { ...amount(field, label, kind, example), shown: (answers) => !fixed(answers) },
      ];
    }),
  ],
};

const INSTALLATION: Block = {
  title: 'Installation Information',
  fold: 'installation_information',
  // Line sets are asked for only with the type 'Split'; package units and mini-splits don't get
  // this block.
  shown: ({ engine }) => engine.system_type === 'Split',
  rows: [
    amount('line_set_length', 'Line Set Equiv Length', 'length1', 25),
    choice('line_set_location', 'Line Set Location', options.LINE_SET_LOCATIONS),
    amount('line_set_lift', 'Line Set Lift', 'length1', 30),
    choice('line_set_liquid_line_diameter', 'Liquid Line Diameter', options.LIQUID_LINES, 'in'),
    choice('line_set_suction_line_diameter', 'Suction Line Diameter', options.SUCTION_LINES, 'in'),
  ],
};

const TITLE24: Block[] = title24Blocks<EngineAnswers, 'title24.system_information', EnginePath>(
  'title24.system_information',
  (fact) =>
    ({ engine }) =>
      saveTitle24(engine, fact),
).map((block) => ({
  ...block,
  // The condition is added to each block after it is built: the app's mode or the project itself
  // can call for Title 24.
  shown: ({ engine: { globalVars } }) => globalVars.mode === 'title24' || globalVars.projectIsT24(),
}));

/**
 * The submit step copies the engine into the project once more, which also catches choices made on
 * pages that this form opened.
 */
export const SYSTEM_INFORMATION_FORM: Form<EngineAnswers, EnginePath> = {
  title: 'System Information',
  blocks: [VITAL, ...TITLE24, ELECTRICAL, RATINGS, INSTALLATION],
  submit: [copyToProject],
  about: `<p><b>System Information</b> lets the app work out the system airflow, a capacity that is corrected for supply
    voltage, design airflow and line set length, and wider diagnostics. The more of it you enter, the closer the targets
    come to this system.</p>`,
};
