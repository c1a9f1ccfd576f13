import { getWetBulb, possibleHumidity } from '../../../providers/engine/formulas/air-state';
import { hasReading, isEntered } from '../../../providers/engine/formulas/presence';
import type { Data } from '../../../providers/engine/state/families';
import type { Reading } from '../../../providers/engine/state/keys';
import { fromReadings, nonZero } from '../../../providers/engine/formulas/amounts';

/** An air stream: °F and percent. Of humidity and wet bulb, one is measured and gives the other. */
export interface MoistAir {
  dryBulb: Reading;
  humidity: Reading;
  wetBulb: Reading;
  humidityDerived: boolean;
  wetBulbDerived: boolean;
}
export type AirQuantity = 'dryBulb' | 'humidity' | 'wetBulb';

/** Rounding must not turn saturated air into an impossible one. */
const ROUNDING = 0.01;

/** A value counts as derived only as long as the quantity is there from which it follows. */
function releaseDerived(air: MoistAir): MoistAir {
  return {
    ...air,
    wetBulbDerived: air.wetBulbDerived && isEntered(air.humidity) === hasReading(air.dryBulb),
    humidityDerived: air.humidityDerived && hasReading(air.wetBulb),
  };
}

function calculationWetBulb(typed: MoistAir, atmosphere: Reading): MoistAir {
  const air = { ...typed, humidityDerived: false };
  const { dryBulb, humidity } = air;
  if (!hasReading(dryBulb) || !isEntered(atmosphere) || !isEntered(humidity))
    return { ...air, wetBulb: null, wetBulbDerived: false };
  const wetBulb = fromReadings([atmosphere, dryBulb, humidity], (...amounts) => getWetBulb(...amounts) ?? NaN);
  const possible = wetBulb !== undefined && wetBulb <= Number(dryBulb) + ROUNDING;
  return { ...air, wetBulb: possible ? Math.min(wetBulb, Number(dryBulb)) : null, wetBulbDerived: true };
}

function calculationRelativeHumidity(air: MoistAir, atmosphere: Reading): MoistAir {
  const { dryBulb, wetBulb } = air;
  if (!hasReading(wetBulb)) return { ...air, humidity: null, humidityDerived: false };
  // A typed wet bulb stays and waits for the dry bulb, which is typed later or anew.
  if (!hasReading(dryBulb)) return { ...air, humidity: null, humidityDerived: true };
  const humidity = possibleHumidity(nonZero(atmosphere) ?? NaN, Number(dryBulb), Number(wetBulb));
  return { ...air, humidity: humidity ?? null, humidityDerived: true };
}

/** Whichever of the pair was measured gives the other. */
function calculationWetBulbOrDryBulb(air: MoistAir, atmosphere: Reading): MoistAir {
  if (isEntered(air.humidity) && !air.humidityDerived) return calculationWetBulb(air, atmosphere);
  if (hasReading(air.wetBulb) && !air.wetBulbDerived) return calculationRelativeHumidity(air, atmosphere);
  return air;
}

const DERIVATIONS = {
  dryBulb: calculationWetBulbOrDryBulb,
  humidity: calculationWetBulb,
  wetBulb: calculationRelativeHumidity,
};

/** The air after one of its quantities has been typed; the atmosphere in psia. */
export const deriveMoisture = (before: MoistAir, typed: AirQuantity, atmosphere: Reading): MoistAir =>
  DERIVATIONS[typed](releaseDerived(before), atmosphere);

/** The return air enters the indoor coil, the supply air leaves it. */
export type AirStream = 'entering' | 'leaving';

export const streamKeys = (stream: AirStream) =>
  ({
    dryBulb: `temperature_${stream}_dry_bulb`,
    humidity: `relative_humidity_${stream}`,
    wetBulb: `temperature_${stream}_wet_bulb`,
  }) as const;

/** Makes humidity and wet bulb of a stream agree again. */
export function updateMoisture(data: Data, stream: AirStream, typed: AirQuantity): void {
  const keys = streamKeys(stream);
  // A test may have been saved without marks.
  const derived = (data.calculated ??= {});
  const air = deriveMoisture(
    {
      dryBulb: data[keys.dryBulb],
      humidity: data[keys.humidity],
      wetBulb: data[keys.wetBulb],
      humidityDerived: Boolean(derived[keys.humidity]),
      wetBulbDerived: Boolean(derived[keys.wetBulb]),
    },
    typed,
    data.pressure_atmospheric,
  );
  data[keys.humidity] = air.humidity;
  data[keys.wetBulb] = air.wetBulb;
  derived[keys.humidity] = air.humidityDerived;
  derived[keys.wetBulb] = air.wetBulbDerived;
}
