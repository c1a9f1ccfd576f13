/*
 * Builds the receipt's section on the system and the weather. systemInfoLines starts with the
 * lines of a furnace or of a cooling system, adds the weather for both, and ends with the
 * stability verdict for the cooling side alone. The builders return formatted values, while units
 * in the labels are filled in at the end.
 */
import { readingOrNaN } from '../../engine/formulas/loose-numbers';
import { hasReading, isEntered, isSet } from '../../engine/formulas/presence';
import { NO_VALUE, prettifyData } from '../../engine/units/prettify-data';
import type { DisplaySettings } from '../../engine/units/unit-scales';
import type { Targets } from '../../engine/state/families';
import { knownTonnage } from '../../global-vars/record-defaults';
import type { TestRecords } from '../report-records';
import { GAS_FURNACE_TEST } from '../report-template';
import { RECEIPT_LISTS, stabilityVerdict } from '../stability-verdict';
import { isRefrigeration } from '../system-test/section';
import { condenserDifferenceText, ratedEfficiency } from '../system-test/system-info';
import { onScreen, storedText, valueText, withUnits } from '../values';
import { header, NEW_LINE, type ReceiptLine } from './receipt-line';

type Line = readonly [label: string, value: string];

/**
 * These values come from the equipment record rather than from the test, and the default lets a
 * test without such a record still print its labels.
 */
function furnaceLines({ equipment = {} }: TestRecords, settings: DisplaySettings): Line[] {
  const pressure = (inH2O: typeof equipment.gas_manifold_pressure): string =>
    valueText(inH2O, 'pressurestatic2', settings);
  return [
    ['Heating Type:', storedText(equipment.heat_type)],
    ['Fuel Type:', storedText(equipment.fuel_type)],
    ['Min Gas Supply Pres. ({SP}):', pressure(equipment.gas_supply_pressure_min)],
    ['Max Gas Supply Pres. ({SP}):', pressure(equipment.gas_supply_pressure_max)],
    ['Rated Manifold Pres. ({SP}):', pressure(equipment.gas_manifold_pressure)],
    ['Rated Efficiency (AFUE):', storedText(equipment.gas_efficiency_rated)],
  ];
}

function coolingLines({ test, equipment }: TestRecords, settings: DisplaySettings): Line[] {
  const ofSystem = equipment?.targets ?? {};
  const rating = ratedEfficiency({ test, equipment });
  const { airflow_rated: rated, tonnage_nominal: tonnage } = test;
  // The airflow is put into the user's unit before the division, so the quotient fits the {AF} in
  // its label: 1200 over 3 tons gives 400 per ton. Without a tonnage this is NaN, but the line
  // that shows it is then not chosen.
  const perTon = Number(prettifyData(rated, 'airflow1', settings, true)) / readingOrNaN(tonnage);
  // A refrigerated case shows its temperatures where other systems show airflow and rating.
  // Airflow per ton needs both a rated airflow and a known tonnage; otherwise the nominal airflow
  // takes its place. The rating has a line only if it is set.
  const special: Line[] = isRefrigeration(test)
    ? [
        ['Case ({T}) / DTD ({TD}):', caseTemperatures(ofSystem, settings)],
        ['CTOA ({TD}):', condenserDifferenceText(test, settings)],
      ]
    : [
        isEntered(rated) && isEntered(knownTonnage(tonnage))
          ? ['Rated Airflow ({AF}/Ton):', valueText(perTon, 0, settings)]
          : ['Nominal Airflow ({AF}):', valueText(test.airflow_nominal, 'airflow0', settings)],
        ...(isSet(rating) ? [['{ER}:', onScreen(rating, 'energy_ratings1', settings)] as const] : []),
      ];
  return [
    isRefrigeration(test)
      ? ['Ref. Application:', storedText(ofSystem.application)]
      : ['System Type:', storedText(test.system_type)],
    ['Nominal Tonnage (Tons):', valueText(tonnage, 1, settings)],
    ['Refrigerant:', storedText(test.refrigerant?.name)],
    ...special,
    ['Metering Device:', storedText(test.metering_device)],
  ];
}

/** 0 °F is a freezer's temperature. */
function caseTemperatures(targets: Targets, settings: DisplaySettings): string {
  // Both values must be there, or a single mark for no value replaces the pair; 33 and 9 print
  // "33.0/9.0". The second has a format for differences, because a difference converts without the
  // 32-degree offset: 9 °F are 5 K.
  const { box_temperature: box, temperature_difference_evaporator: difference } = targets;
  return hasReading(box) && hasReading(difference)
    ? `${onScreen(box, 'temperature1', settings)}/${onScreen(difference, 'temperature_differential1', settings)}`
    : NO_VALUE;
}

function weatherLines({ test }: TestRecords, settings: DisplaySettings): Line[] {
  const { data = {}, weather } = test;
  const { temperature, humidity, dewPoint } = weather?.currently ?? {};
  // Humidity arrives as a fraction, so 0.45 becomes 45. If it is missing, NaN stays NaN through
  // the multiplication and is left to valueText.
  return [
    ['ATM ({ATM}):', valueText(data.pressure_atmospheric, 'pressure_atmospheric3', settings)],
    ['Elevation ({ELEV}):', valueText(data.elevation, 'elevation', settings)],
    ['Temperature ({T}):', valueText(temperature, 'temperature1', settings)],
    ['Humidity (%):', valueText(readingOrNaN(humidity) * 100, 1, settings)],
    ['Dew Point ({T}):', valueText(dewPoint, 'temperature1', settings)],
  ];
}

export function systemInfoLines(records: TestRecords, settings: DisplaySettings): ReceiptLine[] {
  const heats = records.test.specialTestType === GAS_FURNACE_TEST;
  const lines: Line[] = [
    ...(heats ? furnaceLines : coolingLines)(records, settings),
    ...weatherLines(records, settings),
    ...(heats ? [] : [['System Stability:', stabilityVerdict(records.test, RECEIPT_LISTS)] as const]),
  ];
  // NEW_LINE is one object shared by the sections, so a caller must not change it in place.
  return [
    header('System Info & Weather Data'),
    ...lines.map(([label, value]) => ({ label: withUnits(label, settings.units), value })),
    NEW_LINE,
  ];
}
