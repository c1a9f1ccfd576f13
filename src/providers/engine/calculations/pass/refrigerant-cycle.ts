import { saturationForSHSC } from '../saturation';
import type { EngineState } from '../../state/engine-state';
import type { Reading } from '../../state/keys';
import { given, ofEntered, type Amount } from '../../targets/amounts';
import { isHeatPump, isNonInvasive } from '../../targets/system-under-test';

const difference = (from: Reading, to: Reading): Amount => ofEntered([from, to], (a, b) => a - b);

/** Superheat, subcooling and approach are never negative; without any difference there is none to speak of. */
const atLeastZero = (raw: Amount): Amount => (raw === undefined || raw === 0 ? undefined : Math.max(raw, 0));

/** How far the refrigerant lines are from boiling and condensing, °F. A missing gauge counts as 0 psig. */
export function setRefrigerantDifferences({ mode, data, refrigerant }: EngineState): void {
  const [low, high] = isNonInvasive(mode)
    ? [data.pressure_evaporator_ghost, data.pressure_condenser_ghost]
    : [data.pressure_evaporator, data.pressure_condenser];
  const atmosphere = given(data.pressure_atmospheric);
  const dewPoint = saturationForSHSC(refrigerant, given(low) ?? 0, 'evaporator', atmosphere);
  const bubblePoint = saturationForSHSC(refrigerant, given(high) ?? 0, 'condenser', atmosphere);
  // A heat pump that heats condenses indoors.
  const condenserAir = isHeatPump(mode) ? data.temperature_entering_dry_bulb : data.temperature_outdoor_dry_bulb;

  data.superheat = atLeastZero(difference(data.temperature_suction_line_condenser, dewPoint));
  data.subcooling = atLeastZero(difference(bubblePoint, data.temperature_liquid_line));
  data.approach = atLeastZero(difference(data.temperature_liquid_line, condenserAir));
}

/** In refrigeration, how far the coils are from the air around them, °F. */
export function setCoilDifferences({ mode, data }: EngineState): void {
  if (mode !== 'Refrigeration') return;
  const between = (warm: Reading, cold: Reading): Amount => {
    const [from, to] = [given(warm), given(cold)];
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
