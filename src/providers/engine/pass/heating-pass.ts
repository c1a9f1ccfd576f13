import { compareTargetsHeating } from '../diagnostics/compare-targets';
import type { EngineState, LogTag } from '../state/engine-state';
import {
  COMBUSTION_QUANTITIES,
  FIRING_STAGES,
  FURNACE_QUANTITIES,
  HEATING_DIAGNOSTIC_KEYS,
  judgedKey,
  LOW_FIRE_AIR,
  MONOXIDE,
  stageKey,
  type CombustionQuantity,
  type FiringStage,
  type HeatingKey,
} from '../state/heating-keys';
import { captureMark } from '../state/keys';
import { fromNonZero, fromReadings } from '../formulas/amounts';
import { hasReading } from '../formulas/presence';
import { applianceOf } from '../targets/furnace-zones';
import { setHeatingTargets } from '../targets/heating-targets';
import { SENSIBLE_HEAT_FACTOR } from '../formulas/airflow';
import { logDataHeating } from './log-point';
import { followStaticPressures } from './static-pressures';

/** While a probe supplies one of the temperatures the rise follows them, °F. */
function setTemperatureRise(engine: EngineState, stage: FiringStage): void {
  const { data_heating: data, source_heating: source, senders } = engine;
  const [supplyKey, returnKey] = [stageKey('temperature_supply', stage), stageKey('temperature_return', stage)];
  const riseKey = stageKey('temperature_rise', stage);
  if (data[captureMark(riseKey)]) return;
  const rise = fromReadings([data[supplyKey], data[returnKey]], (supplyAir, returnAir) => supplyAir - returnAir);
  if (source[supplyKey] || source[returnKey]) {
    senders.heating.set(riseKey, { label: 'Calculated', slot: null });
    data[riseKey] = rise;
    return;
  }
  // Without the probes the rise goes, too, unless both temperatures were submitted, and stay.
  if (senders.heating.delete(riseKey)) {
    data[riseKey] = rise ?? null;
    source[riseKey] = null;
  } else if (rise !== undefined && !hasReading(data[riseKey])) data[riseKey] = rise;
}

/**
 * What the furnace makes of its gas, Btu/h, and the airflow that carries it at the temperature rise, CFM. The input
 * counts the gross heat of the gas, and so does the efficiency. A boiler heats water, and has no airflow. Until the
 * supply air is warm, none is known.
 */
function setHeatOutput({ data_heating: data, globalVars }: EngineState, stage: FiringStage): void {
  const output = fromNonZero(
    [data[stageKey('gas_input', stage)], data[stageKey('efficiency_gcv', stage)]],
    (input, efficiency) => Math.round((input * efficiency) / 100),
  );
  data[stageKey('gas_output', stage)] = output;
  const { isBoiler } = applianceOf(globalVars.equipmentOf() ?? {});
  const rise = Number(data[stageKey('temperature_rise', stage)]);
  data[stageKey('airflow', stage)] =
    !isBoiler && rise > 0 ? fromNonZero([output], (heat) => heat / (SENSIBLE_HEAT_FACTOR * rise)) : undefined;
}

const isCombustion = (key: HeatingKey): key is CombustionQuantity =>
  (COMBUSTION_QUANTITIES as readonly HeatingKey[]).includes(key);

const JUDGED = new Set<HeatingKey>([
  ...HEATING_DIAGNOSTIC_KEYS,
  'pressure_fuel',
  'co_ambient',
  ...FURNACE_QUANTITIES.map((quantity) => stageKey(quantity, '_low_fire')),
  ...LOW_FIRE_AIR,
  ...MONOXIDE,
]);

/** Of the combustion, the stage or cell on the screen is judged. */
function judgeHeating(engine: EngineState): void {
  const { data_heating: data, diagnostics_heating: diagnostics, active_heating_stage_or_cell: stage } = engine;
  for (const key of JUDGED) {
    const shown = isCombustion(key) ? stageKey(key, stage) : key;
    diagnostics[key] = compareTargetsHeating(engine, data[shown], judgedKey(shown, engine.targets_heating));
  }
}

/** The pass of a furnace or boiler. */
export function checkHeatingTargets(engine: EngineState, tag?: LogTag): void {
  for (const stage of FIRING_STAGES) {
    followStaticPressures(engine.data_heating, engine.source_heating, stage);
    setTemperatureRise(engine, stage);
    setHeatOutput(engine, stage);
  }
  setHeatingTargets(engine);
  judgeHeating(engine);
  if (tag) logDataHeating(engine);
}
