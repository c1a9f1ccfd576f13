import { sensibleHeatRatioTarget } from '../formulas/estimated-airflow';
import { hasReading } from '../formulas/presence';
import { condenserDifference } from '../units/energy-ratings';
import { givenTonnage } from '../../global-vars/record-defaults';
import type { EquipmentRecord } from '../../global-vars/records';
import { fromNonZero, nonZero, readingOf } from '../formulas/amounts';
import { chosenTonnage } from '../state/assumed-tonnage';
import type { EngineGlobals } from '../state/collaborators';
import type { EngineState } from '../state/engine-state';
import type { Reading } from '../state/keys';
import { recalculate } from '../pass/recalculate';
import { copyToChosen, ownEquipment } from './chosen-record';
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

/** Benchmarked and refrigeration systems have their coil differences from the record, not from a table. */
export const takesRecordedTargets = ({ mode, globalVars }: EngineState): boolean =>
  mode === 'Refrigeration' || globalVars.isBenchmarked();

/** A cold box without an application has no target of its own, and none of an air conditioner's. */
function copyRecordedTarget(
  { targets, globalVars, mode }: EngineState,
  key: 'temperature_difference_evaporator' | 'temperature_difference_condenser',
): void {
  const equipment = globalVars.equipmentOf();
  const recorded = equipment?.targets?.[key];
  if (hasReading(recorded)) targets[key] = recorded;
  else if (equipment && mode === 'Refrigeration') targets[key] = undefined;
}

/** Sets the evaporator's difference from the air, °F, less the allowance for a large coil. */
function setEvaporatorDifference(engine: EngineState, initial: number): void {
  engine.targets.temperature_difference_evaporator_initial = initial;
  allowForLargeCoil(engine);
}

export function allowForLargeCoil({ targets, evaporator_high_efficiency }: EngineState): void {
  const initial = readingOf(targets.temperature_difference_evaporator_initial);
  if (initial !== undefined)
    targets.temperature_difference_evaporator = initial - (evaporator_high_efficiency ? HIGH_EFFICIENCY_ALLOWANCE : 0);
}

/** The airflow of the whole system, where one has been designed, goes before the usual one per ton. */
const evaporatorDifference = (engine: EngineState): number | undefined =>
  fromNonZero([engine.airflow_rated, chosenTonnage(engine)], (airflow, tons) => 35 + (400 - airflow / tons) / 10) ??
  EVAPORATOR_DIFFERENCES.get(String(engine.airflow_nominal));

function setEvaporatorTarget(engine: EngineState): void {
  const difference = evaporatorDifference(engine);
  if (takesRecordedTargets(engine)) copyRecordedTarget(engine, 'temperature_difference_evaporator');
  else if (difference !== undefined) setEvaporatorDifference(engine, difference);
}

function setCondenserTarget(engine: EngineState, custom?: Reading): void {
  const { globalVars, targets, efficiency_seasonal } = engine;
  if (globalVars.isBenchmarked()) copyRecordedTarget(engine, 'temperature_difference_condenser');
  else
    targets.temperature_difference_condenser =
      differenceOf(globalVars, efficiency_seasonal, custom) ?? targets.temperature_difference_condenser;
}

/** How far the coils should be from the air, by the system that the engine holds. */
export function setCoilTargets(engine: EngineState): void {
  setEvaporatorTarget(engine);
  setCondenserTarget(engine);
}

export function makeAirflowActive(engine: EngineState, perTon: Reading, recalculates: boolean): void {
  engine.airflow_nominal = perTon;
  copyToChosen(engine.globalVars, 'active_airflow_nominal', perTon);
  setEvaporatorTarget(engine);
  engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
  if (recalculates) recalculate(engine);
}

/** `custom` is a condenser difference of the user's own, °F; it counts where no project is active. */
export function makeSEERActive(engine: EngineState, band: Reading, recalculates: boolean, custom?: Reading): void {
  const { globalVars } = engine;
  engine.efficiency_seasonal = band;
  const equipment = ownEquipment(globalVars);
  if (equipment) {
    equipment.efficiency_seasonal = band as EquipmentRecord['efficiency_seasonal'];
    void globalVars.storeProjectStructure();
  }

  setCondenserTarget(engine, custom);
  if (recalculates) recalculate(engine);
}

function differenceOf(globals: EngineGlobals, band: Reading, custom: Reading): number | undefined {
  if (band !== 'Custom' && band !== 'Benchmark') return condenserDifference(String(band));
  if (globals.projectOf())
    return nonZero(globals.equipmentOf()?.efficiency_seasonal_custom as Reading) ?? USUAL_CONDENSER_DIFFERENCE;
  const own = readingOf(custom);
  return own !== undefined && own >= 0 ? own : USUAL_CONDENSER_DIFFERENCE;
}

/** Applies the engine's system anew, so that the targets follow it; the pass comes once the caller is done. */
export function reapplySystem(engine: EngineState): void {
  makeRefrigerantActive(engine, engine.refrigerant.name);
  makeAirflowActive(engine, engine.airflow_nominal, false);
  // `makeSEERActive` would write an efficiency into the record, which nobody has chosen.
  setCondenserTarget(engine, engine.targets.temperature_difference_condenser);
  setTimeout(() => recalculate(engine));
}

/** `recalculates`: a test may be saved next, and typed readings bring no further pass. */
export function makeTonnageActive(engine: EngineState, tons: Reading, recalculates: boolean): void {
  engine.tonnage_nominal = givenTonnage(tons);
  const equipment = engine.globalVars.equipmentOf();
  if (equipment) {
    equipment.tonnage_nominal = engine.tonnage_nominal;
    void engine.globalVars.storeProjectStructure();
  }
  // Beside a design airflow or a rated capacity, these follow from the tonnage, too.
  setEvaporatorTarget(engine);
  engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
  if (recalculates) recalculate(engine);
}

export function makeMeteringDeviceActive(engine: EngineState, device: string, recalculates: boolean): void {
  engine.metering_device = device;
  const equipment = engine.globalVars.equipmentOf();
  if (equipment) {
    equipment.metering_device = device;
    void engine.globalVars.storeProjectStructure();
  }
  if (recalculates) recalculate(engine);
}
