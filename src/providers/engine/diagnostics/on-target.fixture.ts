import { createEngine } from '../create-engine';
import { getAirsideConditions } from '../calculations/air-state';
import { conversionDegFToDegC, conversionPsiToPa } from '../calculations/conversions';
import { calculationSaturationPressure } from '../calculations/psychrometrics';
import type { RAVAzedavo } from '../ravazedavo';
import type { TestMode } from '../../global-vars/records';
import { isHeatPump, isNonInvasive } from '../targets/system-under-test';

export interface System {
  mode: TestMode;
  refrigerant: string;
  metering_device: string;
  /** °F */
  outdoor: number;
  efficiency_seasonal?: string;
}

/** A cooler for drinks. °F */
const COLD_BOX = {
  application: 'Beverage Cooler',
  box_temperature: 37,
  temperature_difference_evaporator: 10,
  temperature_difference_condenser: 20,
};

const TONS = 3;
/** °F, where the app has no target. */
const USUAL_SUPERHEAT = 8;

const { engine, globals } = createEngine();

function setUp({ mode, refrigerant, metering_device, efficiency_seasonal = '13-16' }: System): void {
  globals.setDefaultProject();
  engine.initializeValues();
  engine.mode = globals.mode = mode;
  const unit = globals.equipmentOf()!;
  if (mode === 'Refrigeration') unit.targets = { ...unit.targets, ...COLD_BOX };
  Object.assign(engine, { tonnage_nominal: TONS, metering_device });
  engine.electrical_capture_type = engine.electrical_capture_type_ahu = 'Power';
  engine.makeRefrigerantActive(refrigerant);
  engine.makeAirflowActive('400');
  engine.makeSEERActive(efficiency_seasonal);
}

/** The humidity, %, of the supply air when the coil has taken the heat from it that it should. */
function supplyHumidity({ data, targets }: RAVAzedavo, dryBulb: number): number {
  const pressure = Number(data.pressure_atmospheric);
  const { enthalpy, density } = getAirsideConditions(
    pressure,
    Number(data.temperature_entering_dry_bulb),
    Number(data.relative_humidity_entering),
  );
  const left = enthalpy - Number(targets.capacity_total) / (60 * density * Number(targets.airflow));
  const humidityRatio = (left - 0.24 * dryBulb) / (1061 + 0.444 * dryBulb);
  const vapor = (humidityRatio * conversionPsiToPa(pressure)) / (0.62198 + humidityRatio);
  return (100 * vapor) / calculationSaturationPressure(conversionDegFToDegC(dryBulb));
}

/** Writes the engine's own targets into it as readings. */
function readTargets(engine: RAVAzedavo, { mode, outdoor }: System, byCharge: boolean): void {
  const { data, targets } = engine;
  const heats = isHeatPump(mode);
  const returnAir = Number(targets.temperature_entering_dry_bulb);
  data.temperature_outdoor_dry_bulb = outdoor;
  data.temperature_entering_dry_bulb = returnAir;
  data.relative_humidity_entering = heats ? 40 : targets.relative_humidity_entering;
  const supplyAir = Number(targets.temperature_leaving_dry_bulb ?? returnAir - 10);
  data.temperature_leaving_dry_bulb = supplyAir;
  data.relative_humidity_leaving = heats ? 15 : mode === 'Refrigeration' ? 85 : supplyHumidity(engine, supplyAir);
  data.airflow = targets.airflow;
  data.power_ahu = 0.5 * Number(targets.airflow);
  data.power_condenser = Number(targets.power_total) - data.power_ahu;
  data.pressure_static_total_external = targets.pressure_static_total_external;
  data.temperature_vapor_line = targets.temperature_vapor_line;

  if (!isNonInvasive(mode)) {
    data.pressure_evaporator = targets.pressure_evaporator;
    data.pressure_condenser = targets.pressure_condenser;
  }
  if (!byCharge) {
    data.temperature_suction_line_condenser =
      targets.temperature_suction_line_condenser ?? Number(targets.temperature_saturation_evaporator) + USUAL_SUPERHEAT;
    data.temperature_liquid_line = targets.temperature_liquid_line;
    return;
  }
  const dewPoint = engine.calculationSaturationForSHSC(targets.pressure_evaporator, 'evaporator') ?? NaN;
  const bubblePoint = engine.calculationSaturationForSHSC(targets.pressure_condenser, 'condenser') ?? NaN;
  data.temperature_suction_line_condenser = dewPoint + Number(targets.superheat ?? USUAL_SUPERHEAT);
  // No condenser makes the liquid colder than its air.
  data.temperature_liquid_line = Math.max(bubblePoint - Number(targets.subcooling), heats ? returnAir : outdoor);
}

/**
 * A system that does exactly what the app asks of it: the lines have the temperatures that they should have, or with
 * `byCharge` those of the right superheat and subcooling. Undefined when the refrigerant can't work in such a system.
 */
export function systemOnTarget(system: System, byCharge = false): RAVAzedavo | undefined {
  setUp(system);
  // Readings and targets depend on each other.
  for (let pass = 0; pass < 4; pass++) {
    engine.runCalculations();
    readTargets(engine, system, byCharge);
  }
  engine.runCalculations();
  const { superheat, subcooling } = engine.data;
  return superheat === undefined || subcooling === undefined ? undefined : engine;
}

/** What the app finds. A fixed device's lowest target is no fault of the system. */
export const findingsOf = ({ diagnostics }: RAVAzedavo): string[] =>
  [...(diagnostics.multi_point_analysis ?? []), ...(diagnostics.single_point_analysis ?? [])]
    .filter(({ type }) => type !== 'superheat_target_fixed_md')
    .map(({ title }) => title);
