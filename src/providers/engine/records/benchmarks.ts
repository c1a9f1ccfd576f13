/*
 * Turns the present readings of a system into its targets, its rated airflow and an entry in its
 * history of benchmarks. The targets are set at once; airflow, recalculation and saving follow in
 * a later task, and the history entry in one after that, because it copies the record that the
 * saving has just written. Readings that are missing leave the earlier targets in place.
 */
import { isEntered } from '../calculations/presence';
import { getTemperatureDifferentialTarget, USUAL_SPLIT } from '../calculations/target-tables';
import { entered, firstEntered, ofEntered } from '../targets/amounts';
import { activeEquipment, isFixedDevice } from '../targets/system-under-test';
import type { Reading } from '../state/keys';
import { recalculate } from '../state/recalculate';
import { jsonCopy } from './copies';
import type { RecordsSide } from './records-side';

/**
 * For example, 11.64 becomes 11.6.
 */
const toTenths = (value: number): number => Math.round(value * 10) / 10;

/** How far one temperature is above another, °F; nothing while one of them is missing. */
const difference = (above: Reading, below: Reading): string | undefined =>
  ofEntered([above, below], (high, low) => high - low)?.toFixed(1);

/** The readings of a system that runs well become its targets. */
function takeTargets(engine: RecordsSide): void {
  const { data, targets } = engine;
  const outdoor = data.temperature_outdoor_dry_bulb;
  const measured = {
    temperature_difference_condenser: difference(data.temperature_saturation_condenser, outdoor),
    temperature_difference_evaporator: difference(
      data.temperature_entering_dry_bulb,
      data.temperature_saturation_evaporator,
    ),
    approach: difference(data.temperature_liquid_line, outdoor),
    pressure_static_total_external: entered(data.pressure_static_total_external)?.toFixed(3),
  };
  // A missing reading is skipped, since assigning undefined would erase a target that is still
  // valid.
  for (const [key, value] of Object.entries(measured))
    if (value !== undefined) Object.assign(targets, { [key]: value });
  if (entered(data.efficiency_seasonal) !== undefined)
    engine.efficiency_seasonal_benchmark = targets.efficiency_seasonal = data.efficiency_seasonal;

  const isFixed = isFixedDevice(engine.metering_device);
  const superheat = entered(data.superheat);
  const subcooling = entered(data.subcooling);
  // A fixed device gets no superheat target from its reading, while subcooling is taken for both
  // kinds and stored under the key of its kind as well.
  if (!isFixed && superheat !== undefined) targets.superheat_non_fixed = targets.superheat = toTenths(superheat);
  if (subcooling !== undefined)
    targets[isFixed ? 'subcooling_fixed' : 'subcooling_non_fixed'] = targets.subcooling = toTenths(subcooling);

  // Has to come after the loop above, which may just have renewed this target; otherwise the
  // earlier one is used. With 106.6 and 85 °F it is the text '21.6'.
  engine.efficiency_seasonal_ctoa = engine.efficiency_seasonal = targets.temperature_difference_condenser;
  engine.seerType = 'Benchmark';
}

/** The measured airflow, or the one that the split suggests, becomes the rated one. */
function takeAirflow(engine: RecordsSide): void {
  const { data, targets } = engine;
  const { temperature_entering_dry_bulb: dryBulb, temperature_entering_wet_bulb: wetBulb } = data;
  // The table needs both temperatures of the entering air; without either, the usual split stands
  // in.
  const split =
    isEntered(dryBulb) && isEntered(wetBulb)
      ? getTemperatureDifferentialTarget(
          dryBulb,
          wetBulb,
          data.temperature_liquid_line,
          data.temperature_outdoor_dry_bulb,
          targets.temperature_difference_condenser,
          targets.subcooling,
        )
      : USUAL_SPLIT;
  engine.getEstimatedAirflow(split);
  // A measured airflow goes before the estimate, and with neither the rated one stays. The result
  // is text without decimals.
  engine.airflow_rated = firstEntered(data.airflow, data.airflow_estimated)?.toFixed(0) ?? engine.airflow_rated;
}

/** Makes the present readings the targets of the active project's system. */
export function benchmarkData(engine: RecordsSide): void {
  takeTargets(engine);
  // The order matters: the recalculation uses the new rated airflow, and the project's record is
  // written after it.
  setTimeout(() => {
    takeAirflow(engine);
    recalculate(engine);
    engine.setProjectFromActive();
    setTimeout(() => engine.saveBenchmarkHistory());
  });
}

export function saveBenchmarkHistory({ globalVars, collaborators, mode }: RecordsSide): void {
  const equipment = activeEquipment(globalVars);
  if (!equipment) return;
  // The history is left out of the copy, or each entry would contain all the earlier ones.
  const { benchmarks = [], ...system } = equipment;
  equipment.benchmarks = benchmarks;
  benchmarks.push({ timestamp: collaborators.clock.now(), mode, benchmark: jsonCopy(system) });
  void globalVars.storeProjectStructure();
}
