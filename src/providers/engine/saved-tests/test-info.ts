import { isEnergyStarType } from '../../global-vars/project-types';
import { STAGING, type EquipmentRecord } from '../../global-vars/records';
import { superheatCheck } from '../formulas/title24-superheat';
import type { EngineState } from '../state/engine-state';
import type { Data } from '../state/families';
import type { CircuitNumber } from '../state/keys';
import { ofCircuit } from '../pass/circuit';
import { knownData, knownReading } from '../state/known-reading';
import { nonZero, readingOf } from '../formulas/amounts';
import { hasReading } from '../formulas/presence';
import { isHeatPumpHeating } from '../state/mode-and-device';
import { compareSizes } from '../targets/compare-sizes';
import { targetsToSave } from '../targets/judged';
import { jsonCopy } from '../../global-vars/copies';
import { copyTitle24 } from './program-copies';
import { loadTitle24 } from './title24-load-save';
import { airflowResult, ductTestResult, fanWattResult, splitResult, subcoolResult } from './title24-checks';

/** Measured capacity as a part of the one that the system should have. */
export function normalizedEfficiency({
  data = {},
  targets = {},
}: Partial<Pick<EngineState, 'data' | 'targets'>>): number | undefined {
  const target = nonZero(targets.capacity_total);
  return target === undefined ? undefined : (readingOf(data.capacity_total) ?? 0) / target;
}

/** Null where nothing can be compared until somebody chooses the system's size. */
function comparedEfficiency(engine: EngineState): number | null | undefined {
  const efficiency = normalizedEfficiency(engine);
  const { shareOf } = compareSizes(engine, isHeatPumpHeating(engine.mode));
  return efficiency && shareOf('capacity_total') === undefined ? null : efficiency;
}

/** Judges the test by the energy code, and keeps the verdicts in the engine. */
function judgeByTitle24(engine: EngineState): void {
  engine.title24.test_results = {
    duct_test_pass_non_compliant: ductTestResult(engine),
    airflow_pass_non_compliant: airflowResult(engine),
    temp_split_pass_non_compliant: splitResult(engine),
    subcool_pass_non_compliant: subcoolResult(engine),
    superheat_pass_non_compliant: superheatCheck(
      engine.metering_device,
      knownReading(engine, 'superheat'),
      engine.targets,
    ),
    fan_watt_pass_non_compliant: fanWattResult(engine),
  };
}

/** The project's answers may have changed since the engine learnt them, or be unknown to it after a restart. */
function title24Info(engine: EngineState): EngineState['title24'] {
  copyTitle24(engine, engine.globalVars.activeProject ?? '');
  loadTitle24(engine);
  judgeByTitle24(engine);
  return engine.title24;
}

/** A program's test may go on another day, from the airflow of each grill. */
const severalGrills = ({ globalVars, grills }: EngineState): Record<string, unknown> =>
  globalVars.projectIsZUZ() && grills.length > 1 && grills.some(({ airflow }) => hasReading(airflow)) ? { grills } : {};

/** What a program wants to find in its tests. */
function programInfo(engine: EngineState, projectType: string | undefined): Record<string, unknown> {
  if (engine.globalVars.projectIsT24()) return { title24: title24Info(engine) };
  if (isEnergyStarType(projectType)) return { energystar: engine.energystar };
  return { title24: false, energystar: false };
}

/** What a refrigeration system's record alone holds, among its targets. */
const OF_COLD_BOX = /^(application|box_temperature|head_pressure_controls)/;

/** What a system's record says of it, for a test that outlasts the record. */
export function factsOf({ targets = {}, ...record }: EquipmentRecord = {}): Record<string, unknown> {
  const facts = Object.entries(record).filter(([, value]) => typeof value !== 'object');
  const settings = Object.entries(targets).filter(([key]) => OF_COLD_BOX.test(key));
  return { ...Object.fromEntries(facts), ...(settings.length && { targets: Object.fromEntries(settings) }) };
}

/** The quick tests' record serves one system after the other, also in one house, so their tests keep what it said. */
const recordsOfQuickTest = ({ globalVars }: EngineState): Record<string, unknown> =>
  globalVars.activeProject === STAGING ? { equipment: factsOf(globalVars.equipmentOf()) } : {};

/** What the leakage of its return duct costs a system belongs to each later test, whatever was cleared since. */
function returnDuct({ globalVars }: EngineState): Data {
  const { capacity_loss, airflow_loss, leakage_at_25_pa } = globalVars.projectOf() ?? {};
  if (!hasReading(capacity_loss) && !hasReading(airflow_loss)) return {};
  return {
    duct_test_capacity_loss: capacity_loss,
    duct_test_duct_leakage: airflow_loss,
    duct_test_duct_leakage_at_25_pa: leakage_at_25_pa === true,
  };
}

/** The cooling side as it is now. */
export const coolingInfo = (
  engine: EngineState,
  type: string,
  created: number,
  projectType: string | undefined,
): Record<string, unknown> => {
  const tested = engine.circuit_number || undefined;
  return ofCircuit(engine, () => coolingState(engine, type, created, projectType, tested));
};

const coolingState = (
  engine: EngineState,
  type: string,
  created: number,
  projectType: string | undefined,
  tested_circuit: CircuitNumber | undefined,
): Record<string, unknown> =>
  jsonCopy({
    timestamp_created: created,
    refrigerant: engine.refrigerant,
    system_type: engine.system_type,
    efficiency_seasonal: engine.efficiency_seasonal,
    efficiency_seasonal_benchmark: engine.efficiency_seasonal_benchmark,
    efficiency_seasonal_ctoa: engine.efficiency_seasonal_ctoa,
    efficiency: engine.data.efficiency,
    system_efficiency_normalized: comparedEfficiency(engine),
    tonnage_nominal: engine.tonnage_nominal,
    capacity_nominal: engine.capacity_nominal,
    metering_device: engine.metering_device,
    airflow_nominal: engine.airflow_nominal,
    airflow_rated: engine.airflow_rated,
    capacity_rated: engine.capacity_rated,
    voltage_nominal: engine.voltage_nominal,
    phase: engine.phase,
    electrical_capture_type: engine.electrical_capture_type,
    electrical_capture_type_ahu: engine.electrical_capture_type_ahu,
    voltage_nominal_ahu: engine.voltage_nominal_ahu,
    phase_ahu: engine.phase_ahu,
    line_set_length: engine.line_set_length,
    sensible_heat_ratio: engine.sensible_heat_ratio,
    blower_motor_type: engine.blower_motor_type,
    weather: engine.weather,
    status: engine.status,
    units: engine.units,
    data: { ...knownData(engine), ...returnDuct(engine), tested_circuit },
    source: engine.source,
    targets: targetsToSave(engine),
    specialTestType: type,
    ah_make: engine.ah_make,
    ah_model: engine.ah_model,
    ah_serial: engine.ah_serial,
    condenser_make: engine.condenser_make,
    condenser_model: engine.condenser_model,
    condenser_serial: engine.condenser_serial,
    evaporator_make: engine.evaporator_make,
    evaporator_model: engine.evaporator_model,
    evaporator_serial: engine.evaporator_serial,
    diagnostics: engine.diagnostics,
    notes: '',
    ...recordsOfQuickTest(engine),
    ...programInfo(engine, projectType),
    ...severalGrills(engine),
  });

/** The furnace or boiler as it is now, and the air around it, which the cooling side knows. */
export const heatingInfo = (engine: EngineState, created: number): Record<string, unknown> =>
  jsonCopy({
    weather: engine.weather,
    data: {
      ...engine.data_heating,
      elevation: engine.data.elevation,
      pressure_atmospheric: engine.data.pressure_atmospheric,
    },
    source: engine.source_heating,
    targets: engine.targets_heating,
    specialTestType: 'Gas Furnace Test',
    timestamp_created: created,
    ...recordsOfQuickTest(engine),
  });

export function ductInfo(engine: EngineState): Record<string, unknown> {
  const { diagnostics, data, globalVars } = engine;
  if (!globalVars.projectIsT24()) return jsonCopy({ diagnostics, data });
  return jsonCopy({ diagnostics, data, title24: title24Info(engine) });
}
