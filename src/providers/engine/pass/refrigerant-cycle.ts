import type { Side } from '../formulas/refrigerant-table';
import { saturationForSHSC } from '../formulas/saturation';
import { approach, subcooling, superheat } from '../formulas/superheat';
import type { EngineState } from '../state/engine-state';
import type { Reading } from '../state/keys';
import { fromReadings, readingOf, type Amount } from '../formulas/amounts';
import { isHeatPumpHeating, workingPressure } from '../state/mode-and-device';

/** Superheat and subcooling are never negative, and 0 counts as missing. */
const atLeastZero = (raw: Amount): Amount => (raw === undefined || raw === 0 ? undefined : Math.max(raw, 0));

/** How far the refrigerant lines are from boiling and condensing, °F. A missing gauge counts as 0 psig. */
export function setRefrigerantDifferences(engine: EngineState): void {
  const { mode, data, refrigerant } = engine;
  const saturationAt = (side: Side) =>
    saturationForSHSC(
      refrigerant,
      readingOf(workingPressure(engine, side)) ?? 0,
      side,
      readingOf(data.pressure_atmospheric),
    );
  // A heat pump that heats condenses indoors.
  const condenserAir = isHeatPumpHeating(mode) ? data.temperature_entering_dry_bulb : data.temperature_outdoor_dry_bulb;

  const { temperature_suction_line_condenser: suctionLine, temperature_liquid_line: liquidLine } = data;
  data.superheat = atLeastZero(fromReadings([suctionLine, saturationAt('evaporator')], superheat));
  data.subcooling = atLeastZero(fromReadings([liquidLine, saturationAt('condenser')], subcooling));
  // Never negative either. The liquid is often as cold as the air, to the degree: that is a result.
  data.approach = fromReadings([liquidLine, condenserAir], (line, air) => Math.max(approach(line, air), 0));
}

/** In refrigeration, how far the coils are from the air around them, °F. */
export function setCoilDifferences({ mode, data }: EngineState): void {
  if (mode !== 'Refrigeration') return;
  const between = (warm: Reading, cold: Reading): Amount => {
    const [from, to] = [readingOf(warm), readingOf(cold)];
    return from === undefined || to === undefined ? undefined : from - to;
  };
  data.temperature_difference_evaporator = between(
    data.temperature_entering_dry_bulb,
    data.temperature_saturation_evaporator,
  );
  data.temperature_difference_condenser = between(
    data.temperature_saturation_condenser,
    data.temperature_outdoor_dry_bulb,
  );
}
