import type { CalculationSide } from '../calculations/pass/calculation-side';
import { hasReading, isEntered } from '../calculations/presence';
import { condenserDifference } from '../display/energy-ratings';
import type { Equipment } from '../../global-vars/records';
import { entered, given, ofEntered } from '../targets/amounts';
import { activeEquipment, activeProject, isBenchmarked, isFixedDevice } from '../targets/system-under-test';
import type { EngineGlobals } from './collaborators';
import type { EngineState } from './engine-state';
import type { Data, Targets } from './families';
import type { DataKey, Reading } from './keys';
import { makeRefrigerantActive } from './refrigerant-choice';

/** How far the evaporator should be below the return air, °F, by the airflow per ton. */
const EVAPORATOR_DIFFERENCES = new Map<string, number>([
  ['350', 40],
  ['400', 35],
  ['450', 30],
]);
/** A large coil runs that much closer to the air, °F. */
const HIGH_EFFICIENCY_ALLOWANCE = 5;

/** How far the condenser should be above the outdoor air, °F, while a system's own difference is not known. */
const USUAL_CONDENSER_DIFFERENCE = 20;

/** Runs a pass and moves the gauges. */
export function recalculate(engine: CalculationSide): void {
  engine.runCalculations();
  engine.screen.updatePoints();
}

/** The record that pages last chose. It may not belong to the project under test. */
const chosenEquipment = ({ equipment, activeEquipment: key }: EngineGlobals): Equipment | undefined =>
  key ? equipment[key] : undefined;

/** The chosen record, unless it is another project's system. */
export function ownEquipment(globals: EngineGlobals): Equipment | undefined {
  const { activeEquipment: key, projects } = globals;
  if (activeProject(globals)?.equipmentKey === key) return chosenEquipment(globals);
  const othersSystem = Object.values(projects).some(({ equipmentKey }) => equipmentKey === key);
  return othersSystem ? undefined : chosenEquipment(globals);
}

/** Benchmarked and refrigeration systems have their coil differences from the record, not from a table. */
const takesRecordedTargets = ({ mode, globalVars }: EngineState): boolean =>
  mode === 'Refrigeration' || isBenchmarked(globalVars);

function copyRecordedTarget(
  { targets, globalVars }: EngineState,
  key: 'temperature_difference_evaporator' | 'temperature_difference_condenser',
): void {
  const recorded = activeEquipment(globalVars)?.targets?.[key];
  if (hasReading(recorded)) targets[key] = recorded;
}

/** Sets the evaporator's difference from the air, °F, less the allowance for a large coil. */
function setEvaporatorDifference(engine: EngineState, initial: number): void {
  engine.targets.temperature_difference_evaporator_initial = initial;
  allowForLargeCoil(engine);
}

function allowForLargeCoil({ targets, evaporator_high_efficiency }: EngineState): void {
  const initial = given(targets.temperature_difference_evaporator_initial);
  if (initial !== undefined)
    targets.temperature_difference_evaporator = initial - (evaporator_high_efficiency ? HIGH_EFFICIENCY_ALLOWANCE : 0);
}

export function makeAirflowActive(engine: CalculationSide, perTon: Reading, recalculates: boolean): void {
  const { globalVars } = engine;
  engine.airflow_nominal = perTon;
  const equipment = chosenEquipment(globalVars);
  if (equipment && globalVars.recordsReady) {
    equipment['active_airflow_nominal'] = perTon;
    void globalVars.storeProjectStructure();
  }
  const difference = EVAPORATOR_DIFFERENCES.get(String(perTon));
  if (takesRecordedTargets(engine)) copyRecordedTarget(engine, 'temperature_difference_evaporator');
  else if (difference !== undefined) setEvaporatorDifference(engine, difference);
  engine.sensible_heat_ratio = engine.calculationSensibleHeatRatioTarget();
  if (recalculates) recalculate(engine);
}

/** `custom` is a condenser difference of the user's own, °F; it counts where no project is active. */
export function makeSEERActive(engine: CalculationSide, band: Reading, recalculates: boolean, custom: Reading): void {
  const { globalVars, targets } = engine;
  engine.efficiency_seasonal = band;
  const equipment = ownEquipment(globalVars);
  if (equipment) {
    equipment.efficiency_seasonal = band as Equipment['efficiency_seasonal'];
    void globalVars.storeProjectStructure();
  }

  if (isBenchmarked(globalVars)) copyRecordedTarget(engine, 'temperature_difference_condenser');
  else
    targets.temperature_difference_condenser =
      differenceOf(globalVars, band, custom) ?? targets.temperature_difference_condenser;
  if (recalculates) recalculate(engine);
}

function differenceOf(globals: EngineGlobals, band: Reading, custom: Reading): number | undefined {
  if (band !== 'Custom' && band !== 'Benchmark') return condenserDifference(String(band));
  if (activeProject(globals))
    return entered(activeEquipment(globals)?.['efficiency_seasonal_custom'] as Reading) ?? USUAL_CONDENSER_DIFFERENCE;
  const own = given(custom);
  return own !== undefined && own >= 0 ? own : USUAL_CONDENSER_DIFFERENCE;
}

export function makeMeteringDeviceActive(engine: CalculationSide, device: string, recalculates: boolean): void {
  engine.metering_device = device;
  const equipment = activeEquipment(engine.globalVars);
  if (equipment) {
    equipment.metering_device = device;
    void engine.globalVars.storeProjectStructure();
  }
  if (recalculates) recalculate(engine);
}

/** What the system information page hands over. */
export type SystemInfo = Pick<
  EngineState,
  | 'airflow_nominal'
  | 'efficiency_seasonal'
  | 'metering_device'
  | 'tonnage_nominal'
  | 'line_set_length'
  | 'sensible_heat_ratio_rated'
  | 'voltage_nominal'
  | 'phase'
  | 'voltage_nominal_ahu'
  | 'phase_ahu'
> & { refrigerant: { name: string } };

export function makeSystemInfoActive(engine: CalculationSide, info: SystemInfo): void {
  makeRefrigerantActive(engine, info.refrigerant.name);
  engine.airflow_nominal = info.airflow_nominal;
  engine.efficiency_seasonal = info.efficiency_seasonal;
  engine.metering_device = info.metering_device;
  engine.tonnage_nominal = info.tonnage_nominal;
  engine.line_set_length = info.line_set_length;
  engine.sensible_heat_ratio_rated = info.sensible_heat_ratio_rated;
  engine.voltage_nominal = info.voltage_nominal;
  engine.phase = info.phase;
  engine.voltage_nominal_ahu = info.voltage_nominal_ahu;
  engine.phase_ahu = info.phase_ahu;
  engine.sensible_heat_ratio = engine.calculationSensibleHeatRatioTarget();
  recalculate(engine);
}

const ENTERED_READINGS = [
  'pressure_evaporator',
  'pressure_condenser',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_discharge_line',
  'temperature_vapor_line',
  'temperature_entering_dry_bulb',
  'temperature_leaving_dry_bulb',
  'pressure_static_total_external',
  'temperature_outdoor_dry_bulb',
  'airflow',
  'voltage_l1',
  'voltage_l2',
  'voltage_l3',
  'amperage_l1',
  'amperage_l2',
  'amperage_l3',
  'voltage_l1_ph_to_gnd',
  'voltage_l2_ph_to_gnd',
  'voltage_l3_ph_to_gnd',
  'amperage_l1_ph_to_gnd',
  'amperage_l2_ph_to_gnd',
  'amperage_l3_ph_to_gnd',
  'power_factor',
  'power_condenser',
  'voltage_l1_ahu',
  'voltage_l2_ahu',
  'voltage_l3_ahu',
  'amperage_l1_ahu',
  'amperage_l2_ahu',
  'amperage_l3_ahu',
  'voltage_l1_ahu_ph_to_gnd',
  'voltage_l2_ahu_ph_to_gnd',
  'voltage_l3_ahu_ph_to_gnd',
  'amperage_l1_ahu_ph_to_gnd',
  'amperage_l2_ahu_ph_to_gnd',
  'amperage_l3_ahu_ph_to_gnd',
  'power_factor_ahu',
  'power_ahu',
] as const satisfies readonly DataKey[];
/** Dry air has a humidity of 0. */
const HUMIDITIES = ['relative_humidity_entering', 'relative_humidity_leaving'] as const;

/** What the measurement modal closes with; the engine itself has this form too. */
export type InputData = Pick<
  EngineState,
  | 'system_type'
  | 'airflow_nominal'
  | 'airflow_rated'
  | 'capacity_rated'
  | 'efficiency_seasonal'
  | 'metering_device'
  | 'tonnage_nominal'
  | 'evaporator_high_efficiency'
  | 'line_set_location'
  | 'line_set_length'
  | 'line_set_lift'
  | 'line_set_liquid_line_diameter'
  | 'line_set_suction_line_diameter'
  | 'sensible_heat_ratio_rated'
  | 'phase'
  | 'voltage_nominal'
  | 'phase_ahu'
  | 'voltage_nominal_ahu'
  | 'blower_motor_type'
> & { data: Data; targets: Targets };

function takeSystem(engine: CalculationSide, input: InputData): void {
  engine.system_type = input.system_type || undefined;
  engine.airflow_nominal = input.airflow_nominal;
  engine.capacity_rated = input.capacity_rated;
  engine.airflow_rated = input.airflow_rated;
  engine.sensible_heat_ratio = engine.calculationSensibleHeatRatioTarget();
  engine.efficiency_seasonal = input.efficiency_seasonal;
  engine.metering_device = input.metering_device;
  engine.tonnage_nominal = input.tonnage_nominal;
  engine.evaporator_high_efficiency = input.evaporator_high_efficiency;
  engine.line_set_location = input.line_set_location;
  engine.line_set_length = input.line_set_length;
  engine.line_set_lift = input.line_set_lift;
  engine.line_set_liquid_line_diameter = input.line_set_liquid_line_diameter;
  engine.line_set_suction_line_diameter = input.line_set_suction_line_diameter;
  engine.sensible_heat_ratio_rated = input.sensible_heat_ratio_rated;
  engine.phase = input.phase || undefined;
  engine.voltage_nominal = input.voltage_nominal || undefined;
  engine.phase_ahu = input.phase_ahu || undefined;
  engine.voltage_nominal_ahu = input.voltage_nominal_ahu || undefined;
  engine.blower_motor_type = input.blower_motor_type || undefined;
}

export function makeInputDataActive(engine: CalculationSide, input: InputData): void {
  takeSystem(engine, input);
  if (!takesRecordedTargets(engine)) allowForLargeCoil(engine);

  for (const key of ENTERED_READINGS) engine.data[key] = entered(input.data[key]);
  for (const key of HUMIDITIES) engine.data[key] = given(input.data[key]);

  const { superheat_fixed, superheat_non_fixed, subcooling } = input.targets;
  engine.targets.superheat = isFixedDevice(input.metering_device) ? superheat_fixed || superheat_non_fixed : undefined;
  engine.targets.subcooling = subcooling;

  const { airflow_rated, tonnage_nominal } = engine;
  if (!isEntered(airflow_rated) || !isEntered(tonnage_nominal)) {
    makeAirflowActive(engine, engine.airflow_nominal, false);
  } else if (!takesRecordedTargets(engine)) {
    const initial = ofEntered([airflow_rated, tonnage_nominal], (cfm, tons) => 35 + (400 - cfm / tons) / 10);
    if (initial !== undefined) setEvaporatorDifference(engine, initial);
  }
  recalculate(engine);
}
