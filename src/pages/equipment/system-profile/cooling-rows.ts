/*
 * Builds the form rows for the cooling side of a system profile, as plain data with functions that
 * are given the records. Small rules about project type, mode and device are combined into the
 * `shown` conditions, and a few builders make rows of the same pattern. Entries land in the
 * equipment, its targets or the project; some changes then go on to rules that derive further
 * values from what was just stored. `coolingRows` joins the groups in their order on screen and
 * builds the fan rows anew at each call, because their unit depends on the records.
 */
import type { Deed, FormRow } from '../../../components/form/form';
import { unitLabel } from '../../../components/entries/unit-label';
import type { NumberKind } from '../../../components/entries/unit-text';
import { isSet } from '../../../providers/engine/formulas/presence';
import { followDesignAirflow } from '../../../providers/engine/system/design-airflow';
import { isFixedDevice } from '../../../providers/engine/state/mode-and-device';
import { rangeOrOwn } from '../../../providers/engine/units/energy-ratings';
import type { SystemTargets } from '../../../providers/global-vars/fields/system-profile';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { isPartnerType } from '../../../providers/global-vars/project-types';
import type { PageName } from '../../../providers/navigation/page-names';
import { TONNAGES } from '../../measure/system-info/options';
import { applicationIcon } from '../../pickers/airflow/applications';
import { takeScannedCode } from '../models-serials/scanned-plate';
import { changeSystemType, SYSTEM_TYPES } from './general-rows';
import {
  calcPressureDiff,
  calculationPressure,
  calculationSaturationTemperature,
  CondenserCurve,
  HEAD_PRESSURE_CONTROLS,
  setHPCDefaults,
} from '../../pickers/refrigerant/head-pressure';
import { changeHeatType, HEAT_TYPES } from './heating-rows';
import { onChangeTonnage } from './open-profile';

/**
 * A rule has the signature of a row's `shown`, so one can be put there directly or combined with
 * others first.
 */
type Is = (records: ProjectRecords) => boolean;
/**
 * Returns a new rule and decides nothing yet: the answer is worked out from the records at each
 * call, so rows can appear and vanish while the form is open.
 */
const not =
  (rule: Is): Is =>
  (records) =>
    !rule(records);
/**
 * Stops at the first rule that fails, so a later rule may rely on the earlier ones. Without rules
 * it is true.
 */
const all =
  (...rules: Is[]): Is =>
  (records) =>
    rules.every((rule) => rule(records));

export const isPartner: Is = ({ type }) => isPartnerType(type);
/**
 * The mode comes from the shared variables and not from the project's record, so a change of mode
 * alters the rows of whichever project the form shows.
 */
export const isRefrigeration: Is = ({ vars }) => vars.mode === 'Refrigeration';
const isBenchmarked: Is = ({ vars, key }) => vars.isBenchmarked(key);
const isFixed: Is = ({ equipment }) => isFixedDevice(equipment.metering_device);
/** The partner firm's short view, with which a profile opens. */
const isBasic: Is = (records) => isPartner(records) && records.project.sarnell?.system_profile_toggle === 'basic';
/**
 * Only the stored value 'basic' makes the view basic. Another value, or none at all, counts as
 * advanced for a partner's project.
 */
const isAdvanced = all(isPartner, not(isBasic));
const isCooling = not(isRefrigeration);
/**
 * While nothing is chosen the value is undefined, which differs from 'None': the rows for the
 * minimum temperature and pressure stay in view until 'None' is picked.
 */
const controlled: Is = ({ equipment }) => equipment.targets?.head_pressure_controls !== 'None';
/**
 * Unlike the rule above, this one needs the exact choice, so the fan rows are hidden as long as
 * nothing is chosen.
 */
const cyclesFans: Is = ({ equipment }) => equipment.targets?.head_pressure_controls === 'Fan Cycling';

const KW_PER_TON = 3.52;
const BTU_PER_TON = 12_000;
/**
 * The stored value is the tonnage in both lists and only the text differs, so a change of units
 * needs no conversion of the record. A value of '2.5' reads '8.8' in kilowatts and '2.5 (30,000
 * Btu/h)' in tons.
 */
const tonnages = (inKilowatts: boolean) =>
  TONNAGES.map((value) => {
    const tons = Number(value);
    // toFixed leaves trailing zeros, and going through Number drops them: 2.5 × 3.52 gives '8.80',
    // then '8.8'.
    const text = inKilowatts
      ? String(Number((tons * KW_PER_TON).toFixed(2)))
      : `${tons} (${(tons * BTU_PER_TON).toLocaleString('en-US')} Btu/h)`;
    return { value, text };
  });
const IN_TONS = tonnages(false);
const IN_KILOWATTS = tonnages(true);

/**
 * The current value is read when the row is opened, not when it is built, so the page gets what
 * the record holds at that moment. The project's key goes along because the form may belong to
 * another project than the active one.
 */
const picker =
  (page: PageName, value: (records: ProjectRecords) => unknown): Deed =>
  (records, { navigation, engine }) =>
    navigation.push(page, {
      project: records.key,
      currentValue: value(records),
      incomingData: engine.refrigerants,
      isPushed: true,
    });

/**
 * The path is put together from a variable, hence the cast. What guards against a misspelt target
 * is the type of `name`, which must be a key of SystemTargets. The placeholder is passed bare:
 * '35' becomes 'i.e. 35'.
 */
const target = (
  name: keyof SystemTargets & string,
  label: string,
  kind: NumberKind,
  placeholder: string,
  shown: Is,
): FormRow => ({
  label,
  field: `equipment.targets.${name}` as FormRow['field'],
  kind,
  placeholder: `i.e. ${placeholder}`,
  icon: 'zv-target',
  shown,
});

/** Has the other values follow along the refrigerant's curve, after each key of a head pressure. */
const derive =
  (rule: (targets: SystemTargets, curve: CondenserCurve) => void): Deed =>
  ({ equipment }, { engine }) =>
    rule((equipment.targets ??= {}), CondenserCurve.of(engine, equipment));

/** The partner's template has the profile at a place of its own. */
const PARTNER_PROFILE = 'data.baseline.profile';

/**
 * One part name yields the field, the mark and the target of a scan, so the three cannot drift
 * apart. 'model' gives equipment.condenser_model and data.baseline.profile.condenser_model.
 */
const plate = (label: string, part: 'make' | 'model' | 'serial'): FormRow => ({
  label,
  field: `equipment.condenser_${part}`,
  mark: `${PARTNER_PROFILE}.condenser_${part}`,
  upperCase: true,
  scan: ({ equipment }, code) => takeScannedCode(equipment, `condenser_${part}`, code),
  shown: isPartner,
});

const IDENTITY: FormRow[] = [
  {
    label: '',
    field: 'project.sarnell.system_profile_toggle',
    as: 'segment',
    options: [
      { value: 'basic', text: 'Basic Info' },
      { value: 'advanced', text: 'Advanced' },
    ],
    shown: isPartner,
  },
  plate('Make', 'make'),
  plate('Model Number', 'model'),
  plate('Serial Number', 'serial'),
  {
    label: 'System Type',
    field: 'equipment.system_type',
    options: SYSTEM_TYPES,
    whileViewing: true,
    shown: isPartner,
    changed: changeSystemType,
  },
  {
    // Label, unit and options all test for 'kWh' and have to change together, or kilowatts would
    // be offered under the heading of tons.
    label: ({ vars }) => (vars.units.capacity_units === 'kWh' ? 'Nominal Capacity' : 'Nominal Tonnage'),
    unit: ({ vars }) => (vars.units.capacity_units === 'kWh' ? 'kW' : 'Tons'),
    field: 'equipment.tonnage_nominal',
    options: ({ vars }) => (vars.units.capacity_units === 'kWh' ? IN_KILOWATTS : IN_TONS),
    changed: (records, { engine }) => {
      engine.setMeteringDeviceType(engine.refrigerant.name, records.equipment.tonnage_nominal);
      onChangeTonnage(records);
    },
  },
];

const AIR: FormRow[] = [
  {
    label: 'Refrigerant',
    mark: 'refrigerant',
    // Without a refrigerant the tank is white and the text below is empty, but the row is still
    // there to choose one.
    sign: ({ equipment }) => ({ icon: 'zv-refrigerant-tank', colour: equipment.refrigerant?.hex ?? '#ffffff' }),
    text: ({ equipment }) => equipment.refrigerant?.name ?? '',
    open: picker('EquipmentRefrigerantsPage', ({ equipment }) => equipment.refrigerant?.name),
  },
  {
    label: 'Nominal Airflow',
    icon: 'zv-fan',
    formatted: true,
    // A benchmarked project shows the word in place of the figure. Otherwise the figure is
    // formatted twice, and the order matters: the result of 'airflow0' is what 'airflow_per_ton'
    // works on.
    text: (records, { engine }) =>
      isBenchmarked(records)
        ? 'Benchmarked'
        : engine.prettifyData(
            engine.prettifyData(records.equipment.airflow_nominal, 'airflow0', true),
            'airflow_per_ton',
          ),
    // A design airflow in the record makes this row give way, as the total then stands in for the
    // figure per ton.
    shown: (records) => isCooling(records) && !isSet(records.equipment.airflow_rated) && !isBasic(records),
    open: picker('EquipmentNominalAirflowPage', ({ equipment }) => equipment.airflow_nominal),
  },
  {
    label: 'Refrigeration Application',
    // This row shows the application but opens the same page as Nominal Airflow, with the airflow
    // as current value. The mode keeps the two rows from showing together.
    text: ({ equipment }) => equipment.targets?.application ?? '',
    sign: ({ equipment }) => ({ icon: applicationIcon(equipment.targets?.application) }),
    shown: isRefrigeration,
    open: picker('EquipmentNominalAirflowPage', ({ equipment }) => equipment.airflow_nominal),
  },
  {
    label: 'Design Airflow',
    field: 'equipment.airflow_rated',
    kind: 'airflow0',
    // The nominal airflow is per ton.
    unit: ({ vars }) => `Total ${unitLabel('airflow0', vars.units)}`,
    icon: 'zv-fan',
    placeholder: 'i.e. 800',
    shown: all(isCooling, not(isPartner)),
    readOnly: isBenchmarked,
    // Runs when the entry is left and not at each key, so nothing follows the 8 of a half-typed
    // 800.
    left: ({ equipment }) => followDesignAirflow(equipment),
  },
];

/**
 * Minimum condensing temperature and pressure depend on each other: each has its own rule that
 * runs after a change. They save at each key, so that the rule finds the latest figure in the
 * targets.
 */
const REFRIGERATION: FormRow[] = [
  { label: 'EPR', field: 'equipment.epr', as: 'number', shown: isRefrigeration },
  target('box_temperature', 'Target Case Temp', 'temperature1', '35', isRefrigeration),
  target('temperature_difference_evaporator', 'DTD', 'temperature_differential1', '15', isRefrigeration),
  {
    label: 'Head Pressure Controls Type',
    field: 'equipment.targets.head_pressure_controls',
    options: HEAD_PRESSURE_CONTROLS,
    placeholder: 'Make Selection',
    shown: isRefrigeration,
    changed: derive(setHPCDefaults),
  },
  {
    ...target(
      'head_pressure_controls_min_temp',
      'Min. Condensing Temperature',
      'temperature1',
      '90',
      all(isRefrigeration, controlled),
    ),
    saveOn: 'key',
    changed: derive(calculationPressure),
  },
  {
    ...target(
      'head_pressure_controls_min_pressure',
      'Min. Condensing Pressure',
      'pressurece0',
      '275',
      all(isRefrigeration, controlled),
    ),
    saveOn: 'key',
    changed: derive(calculationSaturationTemperature),
  },
];

/** The control of the condenser's fans. In PSIA the difference is a plain number, or the atmosphere would be added. */
const fanRows = ({ vars }: ProjectRecords): FormRow[] => {
  // Read once per call: after a change of the pressure unit the rows have to be built again. The
  // texts and `shown` look at the records they are given each time.
  const unit = vars.units.pressurece_units;
  const shown = all(isRefrigeration, cyclesFans);
  // These pressures are only displayed. The text takes whatever stands in the targets when it is
  // asked for, so it follows the entry of the differential.
  const result = (name: keyof SystemTargets & string, label: string): FormRow => ({
    label,
    unit,
    as: 'shown',
    text: ({ equipment }, { engine }) => engine.prettifyData(equipment.targets?.[name], 'pressurece0'),
    shown,
  });
  // The unit is set after the spread and so is shown even where the kind is the plain '0'. A
  // differential of 50 stays 50 in PSIA, where an absolute pressure would gain about 14.7.
  return [
    {
      ...target(
        'head_pressure_controls_pressure_differential',
        'Pressure Differential',
        unit === 'PSIA' ? '0' : 'pressurece0',
        '50',
        shown,
      ),
      unit,
      saveOn: 'key',
      changed: derive(calcPressureDiff),
    },
    result('head_pressure_controls_pressure_cutoff', 'Condensor Fan Cut-Out Pressure'),
    result('head_pressure_controls_pressure_cutin', 'Condensor Fan Cut-In Pressure'),
  ];
};

const unlessBasic = not(isBasic);
/**
 * For differences between temperatures, not for temperatures: one of 10 °C is written as 10 K.
 * Every setting other than 'C' gives °F.
 */
const degrees = ({ vars }: ProjectRecords): string => (vars.units.temperature === 'C' ? 'K' : '°F');
const difference = 'temperature_differential1';

const CHARGE_TARGETS: FormRow[] = [
  {
    label: ({ vars }) => (vars.mode === 'Refrigeration' ? 'CTOA' : vars.units.energy_ratings_units),
    // In cooling the label is itself the name of the rating's unit, so no second one is shown
    // beside the figure.
    unit: (records) => (isRefrigeration(records) ? degrees(records) : undefined),
    icon: 'flash',
    text: (records, { engine }) => {
      const { efficiency_seasonal: chosen, efficiency_seasonal_custom: own } = records.equipment;
      if (isBenchmarked(records)) return 'Benchmarked';
      // An own figure counts in refrigeration only, where rangeOrOwn is given both. In cooling the
      // chosen one is formatted by itself.
      return isRefrigeration(records)
        ? engine.prettifyData(rangeOrOwn<unknown>(chosen, own), 'energy_ratings_ctoa2')
        : engine.prettifyData(chosen, 'energy_ratings1');
    },
    open: picker('EquipmentEfficiencyPage', ({ equipment }) => equipment.efficiency_seasonal),
  },
  {
    label: 'Metering Device',
    icon: 'zv-metering-device',
    text: ({ equipment }) => equipment.metering_device ?? '',
    open: picker('EquipmentMeteringDevicePage', ({ equipment }) => equipment.metering_device),
  },
  {
    label: 'Heat Type',
    field: 'equipment.heat_type',
    options: HEAT_TYPES,
    mark: `${PARTNER_PROFILE}.heating_type`,
    shown: isPartner,
    changed: changeHeatType,
  },
  {
    label: 'High Eff./Oversized Evap',
    field: 'equipment.evaporator_high_efficiency',
    as: 'switch',
    icon: 'zv-delta',
    shown: all(isCooling, unlessBasic),
    explain: (_, { dialogs }) =>
      dialogs.tell(
        'High Eff./Oversized Evap',
        'A large indoor coil runs closer to the air: its target lies 5 °F lower.',
        'OK',
      ),
  },
  {
    label: 'Superheat',
    unit: degrees,
    as: 'shown',
    icon: 'zv-target',
    sign: () => ({ icon: 'calculator' }),
    // A fixed device gets this text and any other the entry below, so one Superheat row shows at
    // most. The Subcooling rows divide in the same way but have a field each, so that changing the
    // device does not overwrite the other figure.
    text: () => '(calculated)',
    shown: all(isFixed, unlessBasic),
  },
  {
    ...target('superheat_non_fixed', 'Superheat', difference, '10', all(not(isFixed), unlessBasic)),
    readOnly: isBenchmarked,
  },
  {
    ...target('subcooling_non_fixed', 'Subcooling', difference, '10', all(not(isFixed), unlessBasic)),
    readOnly: isBenchmarked,
  },
  { ...target('subcooling_fixed', 'Subcooling', difference, '15', all(isFixed, unlessBasic)), readOnly: isBenchmarked },
  {
    ...target(
      'pressure_static_total_external',
      'Total Ext. Static Pres.',
      'pressurestatic2',
      '0.5',
      all(isCooling, unlessBasic),
    ),
    // The same pressure is kept in two places. This copies the target to the rated value, and the
    // row 'Rated TESP' among the heating rows copies it back the other way; a new writer of either
    // has to do the same.
    changed: ({ equipment }) => {
      equipment.pressure_static_total_external_rated = equipment.targets?.pressure_static_total_external;
    },
  },
  {
    label: 'Bldg. Leak Rate',
    field: 'project.sarnell.bldg_leak_rate',
    as: 'number',
    mark: false,
    whileViewing: true,
    shown: isAdvanced,
  },
];

/** What the cooling side is, and what it should do. */
export const coolingRows = (records: ProjectRecords): FormRow[] => [
  ...IDENTITY,
  ...AIR,
  ...REFRIGERATION,
  ...fanRows(records),
  ...CHARGE_TARGETS,
];

/**
 * Not part of `coolingRows`. The factory charge belongs to the equipment, which several projects
 * may share, while what was added or removed is kept with the single project. Pounds and ounces
 * are separate fields and are not carried over into each other here.
 */
export const CHARGE_ROWS: FormRow[] = [
  { label: 'Factory Charge', as: 'heading' },
  { label: 'Lbs', field: 'equipment.lbsFactoryCharge', as: 'number', mark: false },
  { label: 'Oz', field: 'equipment.ouncesFactoryCharge', as: 'number', mark: false },
  { label: 'Charge Added or Removed', as: 'heading' },
  { label: 'Lbs', field: 'project.lbsAdjustment', as: 'number', mark: false },
  { label: 'Oz', field: 'project.ozAdjustment', as: 'number', mark: false },
  { label: 'Retrofit refrigerant used', field: 'equipment.retrofitRefrigerant', as: 'tick', mark: false },
];
