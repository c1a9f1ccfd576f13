/*
 * Turns the present readings into the targets of the active project's system and keeps a history
 * of such snapshots in its record. Targets are set at once; the rated airflow, the recalculation
 * and the storing follow in a timeout, and the history entry in another one after that. Each step
 * builds on what the one before has left in the engine or the record.
 */
import { hasReading } from '../formulas/presence';
import { getTemperatureDifferentialTarget, USUAL_SPLIT } from '../formulas/target-tables';
import { firstNonZero, fromReadings, nonZero } from '../formulas/amounts';
import { isFixedDevice } from '../state/mode-and-device';
import type { EngineState } from '../state/engine-state';
import type { DataKey, Reading } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { recalculate } from '../pass/recalculate';
import { setEstimatedAirflow } from '../targets/airflow-targets';
import { jsonCopy } from '../../global-vars/copies';
import { setProjectFromActive } from './active-system';

/**
 * Gives a number, where toFixed would give text: 11.26 becomes 112.6, then 113, then 11.3.
 */
const toTenths = (value: number): number => Math.round(value * 10) / 10;

/** How far one temperature is above another, °F; nothing while one of them is missing. */
const difference = (above: Reading, below: Reading): string | undefined =>
  fromReadings([above, below], (high, low) => high - low)?.toFixed(1);

/** The readings of a system that runs well become its targets. */
function takeTargets(engine: EngineState): void {
  const { data, targets } = engine;
  const outdoor = data.temperature_outdoor_dry_bulb;
  const known = (key: DataKey) => knownReading(engine, key);
  const measured = {
    temperature_difference_condenser: difference(known('temperature_saturation_condenser'), outdoor),
    temperature_difference_evaporator: difference(
      data.temperature_entering_dry_bulb,
      known('temperature_saturation_evaporator'),
    ),
    approach: difference(known('temperature_liquid_line'), outdoor),
    pressure_static_total_external: nonZero(data.pressure_static_total_external)?.toFixed(3),
  };
  // A difference without both of its readings is undefined and leaves the earlier target as it
  // was.
  for (const [key, value] of Object.entries(measured))
    if (value !== undefined) Object.assign(targets, { [key]: value });
  if (nonZero(data.efficiency_seasonal) !== undefined)
    engine.efficiency_seasonal_benchmark = targets.efficiency_seasonal = data.efficiency_seasonal;

  const isFixed = isFixedDevice(engine.metering_device);
  const superheat = nonZero(known('superheat'));
  const subcooling = nonZero(known('subcooling'));
  // With a fixed metering device the superheat reading is passed over and the target stays;
  // subcooling is taken for either kind, under the key that belongs to the device.
  if (!isFixed && superheat !== undefined) targets.superheat_non_fixed = targets.superheat = toTenths(superheat);
  if (subcooling !== undefined)
    targets[isFixed ? 'subcooling_fixed' : 'subcooling_non_fixed'] = targets.subcooling = toTenths(subcooling);

  // Both fields take the condenser's temperature difference, such as '20.0', and not the seasonal
  // efficiency read above. Without new readings it is the earlier target.
  engine.efficiency_seasonal_ctoa = engine.efficiency_seasonal = targets.temperature_difference_condenser;
  // With this type, setProjectFromActive also keeps the evaporator's temperature difference in the
  // record.
  engine.seerType = 'Benchmark';
}

/** The measured airflow, or the one that the split suggests, becomes the rated one. */
function takeAirflow(engine: EngineState): void {
  const { data, targets } = engine;
  const { temperature_entering_dry_bulb: dryBulb, temperature_entering_wet_bulb: wetBulb } = data;
  const split =
    hasReading(dryBulb) && hasReading(wetBulb)
      ? getTemperatureDifferentialTarget(
          dryBulb,
          wetBulb,
          knownReading(engine, 'temperature_liquid_line'),
          data.temperature_outdoor_dry_bulb,
          targets.temperature_difference_condenser,
          targets.subcooling,
        )
      : USUAL_SPLIT;
  setEstimatedAirflow(engine, split);
  // A measured airflow goes before the estimated one, and 1199.6 is kept as the text '1200'. If
  // neither is there, the rated airflow stays.
  engine.airflow_rated = firstNonZero(data.airflow, data.airflow_estimated)?.toFixed(0) ?? engine.airflow_rated;
}

/** Makes the present readings the targets of the active project's system. */
export function benchmarkData(engine: EngineState): void {
  // Comes first, since takeAirflow reads the condenser and subcooling targets set here.
  takeTargets(engine);
  setTimeout(() => {
    takeAirflow(engine);
    recalculate(engine);
    setProjectFromActive(engine);
    // The history copies the record and not the engine, so it has to wait until
    // setProjectFromActive has written the new values.
    setTimeout(() => saveBenchmarkHistory(engine));
  });
}

export function saveBenchmarkHistory({ globalVars, collaborators, mode }: EngineState): void {
  const equipment = globalVars.equipmentOf();
  if (!equipment) return;
  // The list is left out of the copy; otherwise every entry would contain all the entries before
  // it.
  const { benchmarks = [], ...system } = equipment;
  // Puts a new list into a record that had none, so that the push below reaches the record.
  equipment.benchmarks = benchmarks;
  benchmarks.push({ timestamp: collaborators.clock.now(), mode, benchmark: jsonCopy(system) });
  void globalVars.storeProjectStructure();
}
