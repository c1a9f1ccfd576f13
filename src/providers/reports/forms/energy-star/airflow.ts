/*
 * Fills the lower part of the checklist's first sheet, from the verdict on the charge down to air
 * balancing. The table is built once, when the module loads; its predicates and answer functions
 * run later, when drawForm hands them the records. They keep no state, so one table serves one
 * test after another. The verdict comes from isCharged, which judges the same difference that
 * charge.ts prints.
 */
import { readingOrNaN } from '../../../engine/formulas/loose-numbers';
import { hasReading, isEntered, isSet, type Loose } from '../../../engine/formulas/presence';
import { fixedDecimals } from '../../../engine/units/number-text';
import type { TestKey, TestRecords } from '../../report-records';
import { isCharged } from './charge';
import {
  ABOVE,
  box,
  data,
  FULFILLED,
  hasSource,
  heading,
  line,
  MARGIN,
  MISSING,
  text,
  valueOf,
  withoutSign,
  type Asks,
  type Field,
} from './fields';

type Place = 'return' | 'supply';
/**
 * The place becomes part of the key, as in pressure_static_return_external_location, so the two
 * names of Place have to match the stored fields letter for letter.
 */
const locationOf = (records: TestRecords, place: Place): Loose =>
  data(records)[`pressure_static_${place}_external_location`];

/** Where the hole for a static pressure was drilled. */
function holeFields(
  place: Place,
  top: number,
  baseline: number,
  at: readonly [number, number, number, number],
): Field[] {
  // Compares exactly, so a location that is absent or 'no-hole' ticks none of the four boxes.
  const is =
    (location: string): Asks =>
    (records) =>
      locationOf(records, place) === location;
  // The boxes hang from top, while the free text stands on baseline. That text prints only while
  // 'other' is chosen, so words left from an earlier choice stay off the sheet.
  return [
    { label: `Test hole, ${place} side`, x: MARGIN, y: top + ABOVE },
    box('Plenum', at[0], top, is('plenum')),
    box('Cabinet', at[1], top, is('cabinet')),
    box('Transition', at[2], top, is('transition')),
    box('Other', at[3], top, is('other')),
    line('', 5.88, baseline, 1.3, (records) =>
      is('other')(records) ? text(data(records)[`pressure_static_${place}_external_location_other`]) : '',
    ),
  ];
}

/**
 * Without a reading the answer is empty and drawForm draws nothing, unlike oneDecimal, which
 * prints NO_VALUE. With three decimals 0.3 becomes 0.300.
 */
const givenValue = (records: TestRecords, key: TestKey, decimals: number): string =>
  hasReading(valueOf(records, key)) ? fixedDecimals(Number(valueOf(records, key)), decimals) : '';

/** A calculated pressure counts as measured only where it is the sum of two. */
const isMeasured =
  (key: TestKey): Asks =>
  (records) =>
    hasSource(records, key) && records.test.source?.[key] !== 'Calculated';

const TOTAL = 'pressure_static_total_external';

/**
 * Measured less target, so a pressure above the design is positive: 0.533 against 0.5 gives 0.033.
 * A reading of 0.4999 would round to -0.000, and withoutSign makes that 0.000.
 */
function staticDeviation({ test }: TestRecords): string {
  const [value, target] = [test.data?.[TOTAL], test.targets?.[TOTAL]];
  return hasReading(value) && isEntered(target) ? withoutSign(fixedDecimals(Number(value) - Number(target), 3)) : '';
}

/**
 * Both limits belong to the band. For a target of 800 it runs from 680 to 920: 920 passes, as
 * 92000 is not above 92000, while 672 and 928 fail.
 */
function hasDesignAirflow({ test }: TestRecords): boolean {
  // Where either number is lacking, NaN makes a comparison false and the box stays empty. The test
  // for more than 0 keeps an airflow of 0 from meeting a target of 0.
  const [airflow, target] = [readingOrNaN(test.data?.airflow), readingOrNaN(test.targets?.airflow)];
  // In whole numbers, so that both ends count.
  return airflow > 0 && airflow * 100 >= target * 85 && airflow * 100 <= target * 115;
}

/** A question that is answered with one of the two boxes. */
const question = (label: string, fulfilled: number, missing: number, isFulfilled: Asks): Field[] => [
  { label, x: MARGIN, y: fulfilled + ABOVE },
  box('', FULFILLED, fulfilled, isFulfilled),
  box('', MISSING, missing, (records) => !isFulfilled(records)),
];

/**
 * The verdict on the charge has three states, so its boxes compare with true and false, and null
 * ticks neither. The helper question would tick the second box for null too. The total pressure
 * needs just a source, even 'Calculated', since it is a sum by nature; the two sides go through
 * isMeasured.
 */
export const AIRFLOW: Field[] = [
  { label: 'Difference within ±3 °F of the subcooling, ±5 °F of the superheat target', x: MARGIN, y: 7.6 },
  box('', FULFILLED, 7.45, (records) => isCharged(records) === true),
  box('', MISSING, 7.46, (records) => isCharged(records) === false),
  ...question("Manufacturer's test procedure used instead", 7.705, 7.71, (records) =>
    isSet(data(records).oem_test_procedure_used),
  ),
  heading('3  Indoor airflow', 8.08),
  { label: 'Mode with the higher design airflow', x: MARGIN, y: 8.278 },
  box('Heating', 5.352, 8.13, (records) => data(records).higher_design_airflow_mode === 'heating'),
  box('Cooling', 6.44, 8.13, (records) => data(records).higher_design_airflow_mode === 'cooling'),
  box('', FULFILLED, 8.13, (records) => isSet(data(records).higher_design_airflow_mode)),
  { label: 'Static pressure test holes in place', x: MARGIN, y: 8.468 },
  box('', FULFILLED, 8.32, (records) =>
    (['return', 'supply'] as const).every((place) => {
      const location = locationOf(records, place);
      // Both tests are needed: an absent location also differs from 'no-hole' and would otherwise
      // count as a hole.
      return isSet(location) && location !== 'no-hole';
    }),
  ),
  ...holeFields('return', 8.49, 8.658, [3.51, 4.09, 4.67, 5.352]),
  ...holeFields('supply', 8.67, 8.838, [3.512, 4.087, 4.662, 5.352]),
  { label: 'Static pressure, return side', x: MARGIN, y: 9.023 },
  line('', 5.1, 9.023, 1, (records) => givenValue(records, 'pressure_static_return_external', 3)),
  box('', FULFILLED, 8.871, isMeasured('pressure_static_return_external')),
  { label: 'Static pressure, supply side', x: MARGIN, y: 9.214 },
  line('', 5.1, 9.214, 1, (records) => givenValue(records, 'pressure_static_supply_external', 3)),
  box('', FULFILLED, 9.052, isMeasured('pressure_static_supply_external')),
  { label: 'Total external static pressure', x: MARGIN, y: 9.394 },
  line('', 6.005, 9.394, 0.9, (records) => givenValue(records, TOTAL, 3)),
  box('', FULFILLED, 9.223, (records) => hasSource(records, TOTAL)),
  { label: 'Difference from the design static pressure', x: MARGIN, y: 9.568 },
  line('', 5.9, 9.568, 1, staticDeviation),
  { label: 'Measured airflow (CFM)', x: MARGIN, y: 9.753 },
  line('', 4.552, 9.753, 1, (records) => (isEntered(data(records).airflow) ? givenValue(records, 'airflow', 0) : '')),
  { label: 'Airflow within 15 % of the design airflow', x: MARGIN, y: 9.92 },
  box('', FULFILLED, 9.76, hasDesignAirflow),
  heading('4  Air balancing', 10.13),
  ...question('Balancing report attached', 10.18, 10.175, (records) => isSet(data(records).balancing_report_attached)),
  ...question('Room-by-room airflows verified', 10.42, 10.415, (records) =>
    isSet(data(records).room_by_room_airflows_verified),
  ),
];
