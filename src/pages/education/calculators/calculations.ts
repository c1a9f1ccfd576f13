/*
 * Maps each calculator's link to the entries it asks for and to a function that turns them into
 * labelled results. The calculator page draws its rows from the entries, collects the numbers
 * under their names, and passes them to results together with the atmosphere and the refrigerant.
 * The formulas themselves live in the engine; here their arguments are put in order and their
 * outcomes get a label and a kind for display. Nothing is stored between calls, so the same input
 * gives the same rows.
 */
import type { NumberKind } from '../../../components/entries/unit-text';
import { getAirsideConditions, getWetBulb } from '../../../providers/engine/formulas/air-state';
import { coilPerformance } from '../../../providers/engine/formulas/coil-performance';
import {
  BTUH_PER_WATT,
  calculationEERToSEER,
  calculationEfficiency,
} from '../../../providers/engine/formulas/efficiency';
import type { RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';
import { saturationForSHSC } from '../../../providers/engine/formulas/saturation';
import {
  getSuperheatTargetForFixedMeteringDevices,
  getTemperatureDifferentialTarget,
} from '../../../providers/engine/formulas/target-tables';
import type { DisplayKind } from '../../../providers/engine/units/prettify-data';
import { expectedSplit } from '../../../providers/engine/targets/airflow-targets';
import type { Calculator } from './calculators';

/**
 * One row to fill in. Its name is also the key under which results finds the number, so within one
 * calculator no two entries may share a name.
 */
interface Entry<Name extends string> {
  name: Name;
  label: string;
  kind: NumberKind;
  /** Where the kind has no unit of its own. */
  unit?: string;
  /** The most that a share can be. */
  whole?: number;
}

/**
 * One row of the outcome. The page tracks rows by label, so labels have to differ within a
 * calculator. An undefined value leaves the row in place without a figure.
 */
export interface Result {
  label: string;
  value: number | undefined;
  kind: DisplayKind;
}

/** What does not need to be typed. */
export interface Surroundings {
  /** psia */
  atmosphere: number;
  refrigerant: RefrigerantRecord;
}

/**
 * The page takes results off this object and calls it as a plain function, so an implementation
 * must not use `this`.
 */
export interface Calculation<Name extends string = string> {
  entries: readonly Entry<Name>[];
  /** Whether the refrigerant is chosen too. */
  ofRefrigerant?: true;
  /** From all the entries, in internal units. */
  results(values: Record<Name, number>, surroundings: Surroundings): Result[];
}

/**
 * Name is inferred from the entries, so the compiler rejects a results function that reads a value
 * no entry declares. The cast then drops the exact names, because tables with different names have
 * to fit in one record. From there on nothing checks the keys: the caller has to supply a number
 * for each entry.
 */
const calculation = <Name extends string>(table: Calculation<Name>): Calculation => table as unknown as Calculation;

/**
 * The shared entries are `as const` to keep their names as literal types. With a plain string as
 * name, the check in calculation would let any key through.
 */
const returnAir = { name: 'return', label: 'Return Air Temperature', kind: 'temperature1' } as const;
const returnHumidity = { name: 'humidity', label: 'Return Air Humidity', kind: '1', unit: '%', whole: 100 } as const;
const returnWetBulb = { name: 'wetBulb', label: 'Return Air Wet Bulb', kind: 'temperature1' } as const;
const outdoorAir = { name: 'outdoor', label: 'Outdoor Air Temperature', kind: 'temperature1' } as const;

export const CALCULATIONS: Readonly<Record<Calculator['link'], Calculation>> = {
  psy: calculation({
    entries: [
      returnAir,
      returnHumidity,
      { name: 'supply', label: 'Supply Air Temperature', kind: 'temperature1' },
      { name: 'supplyHumidity', label: 'Supply Air Humidity', kind: '1', unit: '%', whole: 100 },
      { name: 'airflow', label: 'Airflow', kind: 'airflow0' },
    ],
    // Both air states are worked out at the same atmospheric pressure, since the moisture that air
    // holds at a given temperature and relative humidity depends on it. The return air goes first
    // and the supply air second.
    results(values, { atmosphere }) {
      const coil = coilPerformance(
        getAirsideConditions(atmosphere, values.return, values.humidity),
        getAirsideConditions(atmosphere, values.supply, values.supplyHumidity),
        values.airflow,
        1,
      );
      return [
        { label: 'Total Capacity', value: coil.capacityTotal, kind: 'capacity' },
        { label: 'Sensible Capacity', value: coil.capacitySensible, kind: 'capacity' },
        { label: 'Latent Capacity', value: coil.capacityLatent, kind: 'capacity' },
        { label: 'Sensible Heat Ratio', value: coil.sensibleHeatRatio, kind: '2' },
        { label: 'Tons of Cooling', value: coil.tonnage, kind: 'tonnage' },
        { label: 'Dehumidification', value: coil.dehumidificationLbPH, kind: 'lbs_per_hour' },
      ];
    },
  }),
  pt: calculation({
    ofRefrigerant: true,
    entries: [{ name: 'pressure', label: 'Pressure', kind: 'pressurece1' }],
    // The number of rows depends on the refrigerant: one with a dew table gets a dew point and a
    // bubble point, another a single saturation temperature. R410A at 118 gives two rows, both
    // about 40 °F.
    results({ pressure }, { refrigerant, atmosphere }) {
      const at = (side?: 'evaporator' | 'condenser') => saturationForSHSC(refrigerant, pressure, side, atmosphere);
      // Without a dew table there are no two sides to tell apart, so the lookup is made with no
      // side at all.
      if (!refrigerant.p_to_t_dew) return [{ label: 'Saturation Temperature', value: at(), kind: 'temperature' }];
      return [
        { label: 'Dew Point (Superheat)', value: at('evaporator'), kind: 'temperature' },
        { label: 'Bubble Point (Subcooling)', value: at('condenser'), kind: 'temperature' },
      ];
    },
  }),
  eer: calculation({
    entries: [
      { name: 'capacity', label: 'Total Capacity', kind: 'capacity0' },
      { name: 'power', label: 'Total Power', kind: '0', unit: 'W' },
    ],
    // EER is Btu/h per watt: 36,000 / 3,000 = 12. The other two results derive from it. Dividing
    // by the Btu/h in one watt cancels the units and leaves the COP, here about 3.5.
    results({ capacity, power }) {
      const eer = calculationEfficiency(capacity, power);
      return [
        { label: 'EER', value: eer, kind: '1' },
        { label: 'SEER (Approx.)', value: calculationEERToSEER(eer), kind: '1' },
        { label: 'COP', value: eer / BTUH_PER_WATT, kind: '2' },
      ];
    },
  }),
  tts: calculation({
    entries: [returnAir, returnWetBulb],
    // The kind is a differential because a difference converts by scale alone: 18 °F of split are
    // 10 °C, whereas a temperature of 18 °F is about -8 °C. Return air of 75 with a wet bulb of 63
    // gives a split of about 19.
    results: (values) => [
      {
        label: 'Target Temperature Split',
        value: getTemperatureDifferentialTarget(values.return, values.wetBulb),
        kind: 'temperature_differential',
      },
    ],
  }),
  tth: calculation({
    entries: [returnAir, outdoorAir],
    // Passes the engine's rule for the expected split just the mode and the two typed
    // temperatures. The empty targets keep those of the running engine out of it. Return air of 70
    // with 47 outdoors gives about 27.
    results(values) {
      const data = { temperature_entering_dry_bulb: values.return, temperature_outdoor_dry_bulb: values.outdoor };
      const value = expectedSplit({ mode: 'Heat Pump', data, targets: {} });
      return [{ label: 'Target Temperature Split', value, kind: 'temperature_differential' }];
    },
  }),
  wbt: calculation({
    entries: [
      { ...returnAir, label: 'Dry Bulb' },
      { ...returnHumidity, label: 'Relative Humidity' },
    ],
    // Air of 80 °F at 50 % humidity has a wet bulb of about 67 °F. The atmosphere counts here too,
    // as evaporation depends on the air pressure.
    results: (values, { atmosphere }) => [
      { label: 'Wet Bulb', value: getWetBulb(atmosphere, values.return, values.humidity), kind: 'temperature' },
    ],
  }),
  tsh: calculation({
    entries: [outdoorAir, returnWetBulb],
    // The outdoor temperature goes first and the wet bulb second. Both are plain numbers, so the
    // compiler would not notice a swap. 95 outdoors with a wet bulb of 67 gives about 12.
    results: (values) => [
      {
        label: 'Target Superheat',
        value: getSuperheatTargetForFixedMeteringDevices(values.outdoor, values.wetBulb),
        kind: 'temperature_differential',
      },
    ],
  }),
};
