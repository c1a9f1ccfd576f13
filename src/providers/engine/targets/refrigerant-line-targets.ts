import { getSuperheatTargetForFixedMeteringDevices } from '../formulas/target-tables';
import type { EngineState } from '../state/engine-state';
import { knownPressure } from '../state/known-reading';
import { HOT_DISCHARGE_LINE } from '../state/target-defaults';
import { fromReadings, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { downToZero, setGauge, setIdeal } from './band';
import { glideOffset, lineSaturation } from './saturation-targets';
import { followsChart, isFixedDevice, isHeatPumpHeating, isWithoutChart } from '../state/mode-and-device';

/** What an expansion valve may hold at most, °F, and so may a cold box. */
const MOST_SUPERHEAT = 24;
/** The same where a capillary tube lies against the suction line and warms it, as it does in cold boxes. */
const MOST_BESIDE_TUBE = 72;

const isWarmedByTube = ({ mode, metering_device }: EngineState): boolean =>
  mode === 'Refrigeration' && metering_device === 'Cap. Tube';

/**
 * The targets of fixed and adjustable devices stand side by side, so that the active one follows a change of the
 * device. A benchmark writes its own values there, and those stay.
 */
export function setSuperheatTarget(engine: EngineState): void {
  const { data, metering_device, targets, globalVars } = engine;
  const fixed = followsChart(engine);
  targets.superheat_fixed = fixed
    ? getSuperheatTargetForFixedMeteringDevices(data.temperature_outdoor_dry_bulb, data.temperature_entering_wet_bulb)
    : undefined;
  // What was typed for a valve says nothing about the next device.
  if (!globalVars.isBenchmarked())
    targets.superheat_non_fixed = isFixedDevice(metering_device) ? 12 : readingOf(targets.superheat_non_fixed);

  const target = readingOf(fixed ? targets.superheat_fixed : targets.superheat_non_fixed);
  if (isWithoutChart(engine)) {
    setIdeal(targets, 'superheat', undefined, undefined, undefined);
    setGauge(targets, 'superheat', 0, 45);
  } else if (fixed) {
    setIdeal(targets, 'superheat', target, downToZero(target, 5), 5);
    setGauge(targets, 'superheat', 0, 45);
  } else {
    // Whatever the target, everything from 6 °F on is right.
    const most = isWarmedByTube(engine) ? MOST_BESIDE_TUBE : MOST_SUPERHEAT;
    setIdeal(targets, 'superheat', target, target ? target - 6 : 5, target ? most - target : 5);
    setGauge(targets, 'superheat', 0, 1.25 * most);
  }
}

/** Above this suction line temperature, °F, a compressor is no longer cooled well. */
const WARMEST_SUCTION_LINE = 64;

export function setSuctionLineTarget(engine: EngineState): void {
  if (isWithoutChart(engine)) {
    setIdeal(engine.targets, 'temperature_suction_line_condenser', undefined, undefined, undefined);
    return;
  }
  const fixed = followsChart(engine);
  const pressure = readingOf(knownPressure(engine, 'evaporator'));
  const evaporating = fixed ? undefined : lineSaturation(engine, pressure, 'evaporator');
  if (evaporating === undefined) {
    const expected = fixed ? suctionLineOfFixedDevice(engine) : undefined;
    // Indoors the evaporator is never far from this; outdoors and in cold boxes the pressure alone can tell.
    const usual = isHeatPumpHeating(engine.mode) || engine.mode === 'Refrigeration' ? undefined : 55;
    setIdeal(engine.targets, 'temperature_suction_line_condenser', expected ?? usual, 5, 10);
    return;
  }
  const target = evaporating + 12;
  const low = evaporating + 6 <= WARMEST_SUCTION_LINE ? 6 : 5;
  // The warm evaporator of a hot house cannot have a cooler suction line.
  const high = isWarmedByTube(engine)
    ? MOST_BESIDE_TUBE - 12
    : Math.min(12, Math.max(WARMEST_SUCTION_LINE - target, 3));
  setIdeal(engine.targets, 'temperature_suction_line_condenser', target, low, high);
}

/** The temperature that the coil should have, plus the superheat that the conditions ask for, °F. */
function suctionLineOfFixedDevice(engine: EngineState): Amount {
  const { data, targets, mode } = engine;
  const coil = isHeatPumpHeating(mode)
    ? targets.temperature_saturation_evaporator
    : fromReadings(
        [data.temperature_entering_dry_bulb, nonZero(targets.temperature_difference_evaporator)],
        (air, difference) => air - difference,
      );
  const glide = glideOffset(engine, readingOf(targets.pressure_evaporator), 'evaporator');
  return fromReadings([coil, nonZero(targets.superheat)], (evaporator, superheat) => evaporator + superheat + glide);
}

/** The reach above the target stays as it is: none. */
export function setDischargeLineTarget({ targets }: EngineState): void {
  targets.temperature_discharge_line = HOT_DISCHARGE_LINE;
  targets.temperature_discharge_line_ideal_low = 125;
  setGauge(targets, 'temperature_discharge_line', 35, 300);
}
