/*
 * Each exported list describes one sheet of a form: headings, labels, values and boxes with their
 * places, as plain data that draws nothing. A field that shows an answer carries two readers,
 * `saved` for stored records and `live` for the running engine, and the form picks one when it
 * builds its pages. The small builders above each list pair these readers, so that related fields
 * differ only in place, caption and the key or answer they look for. Stored records may lack whole
 * branches, which is why the saved readers use fallbacks or optional access where the live ones
 * often read directly.
 */
import { readingOrNaN } from '../../../engine/formulas/loose-numbers';
import { isEntered, type Loose } from '../../../engine/formulas/presence';
import { fixedDecimals } from '../../../engine/units/number-text';
import type { DataKey } from '../../../engine/state/keys';
import { isFixedDevice } from '../../../engine/state/mode-and-device';
import type { TargetKey } from '../../../engine/state/target-keys';
import { compareSizes } from '../../../engine/targets/compare-sizes';
import { comparisonOf } from '../../system-test/section';
import { isOn, reading, rounded, stored, type Live, type Saved, type Title24Field } from './answers';

const MARGIN = 0.25;
const title = (label: string, y = 0.9): Title24Field => ({ label, x: MARGIN, y, as: 'heading' });

type Choice = Extract<Title24Field, { live?: (engine: Live) => boolean }>;
const check = (
  caption: string,
  x: number,
  y: number,
  saved: (records: Saved) => boolean,
  live: (engine: Live) => boolean,
): Choice => ({ caption, x, y, saved, live });

// Duct leakage

const savedDucts = ({ project }: Saved) => project.title24_duct_test ?? {};
/**
 * Has no empty fallback, unlike `savedDucts`: the engine must hold a `duct_test` object before
 * these fields are read live.
 */
const liveDucts = ({ title24 }: Live) => title24.duct_test;

/**
 * The boxes made here compare one stored answer with different types, so at most one of them is
 * ticked, and none while the answer is missing.
 */
const sizedBy = (caption: string, y: number, type: string): Title24Field =>
  check(
    caption,
    1.75,
    y,
    (records) => savedDucts(records).duct_test_type === type,
    (engine) => liveDucts(engine).duct_test_type === type,
  );
/**
 * A box can stand for several results. "Pass by Smoke" is in the lists of two boxes below, so it
 * ticks both "Non-compliant" and "Passed by smoke test", while "Fail" ticks only the first of
 * these. A missing result becomes the text "undefined", which matches no box.
 */
const ductResult = (caption: string, x: number, y: number, ...results: string[]): Title24Field =>
  check(
    caption,
    x,
    y,
    (records) => results.includes(String(savedDucts(records).pass_non_compliant)),
    (engine) => results.includes(String(liveDucts(engine).pass_non_compliant)),
  );

export const DUCTS: Title24Field[] = [
  title('Duct leakage test'),
  sizedBy('Cooling tonnage', 1.15, 'cooling'),
  sizedBy('Heating output', 1.48, 'heating'),
  sizedBy('Measured airflow', 1.81, 'airflow'),
  {
    caption: 'CFM',
    x: 1,
    y: 2.28,
    length: 1.1,
    // The airflow comes from the test's readings, not from the duct answers, and is printed only
    // if the leakage was sized by it. With "cooling" or "heating" the field stays empty even
    // though the test has an airflow.
    saved: (records) => (savedDucts(records).duct_test_type === 'airflow' ? rounded(records.test.data?.airflow) : ''),
    live: (engine) => (liveDucts(engine).duct_test_type === 'airflow' ? engine.data.airflow : ''),
  },
  { label: 'Highest leakage (CFM)', x: 3.5, y: 1.5 },
  {
    x: 3.5,
    y: 2.1,
    size: 40,
    length: 1.75,
    saved: (records) => rounded(savedDucts(records).target_airflow),
    live: (engine) => liveDucts(engine).target_airflow,
    liveAt: { size: 40 },
  },
  {
    caption: 'Leakage (%)',
    x: 1.44,
    y: 2.98,
    length: 0.8,
    saved: (records) => rounded(savedDucts(records).leakage_rate),
    live: (engine) => liveDucts(engine).leakage_rate,
  },
  { label: 'set by hand', x: 0.43, y: 3.23 },
  {
    x: 0.1228,
    y: 3.04,
    saved: (records) => isOn(savedDucts(records).manual_override),
    live: (engine) => isOn(liveDucts(engine).manual_override),
  },
  {
    caption: 'Measured leakage (CFM)',
    x: 2.4,
    y: 3.95,
    size: 40,
    length: 2.85,
    saved: (records) => rounded(savedDucts(records).tested_cfm, 1),
    live: (engine) => liveDucts(engine).tested_cfm,
    liveAt: { size: 40 },
  },
  ductResult('Pass', 1.75, 4.6, 'Pass'),
  ductResult('Non-compliant', 3.62, 4.6, 'Fail', 'Pass by Smoke'),
  ductResult('Passed by smoke test', 2.72, 5.62, 'Pass by Smoke'),
];

// Refrigerant charge

const isTxv = (device: Loose): boolean => device === 'TXV';
/** The answers "yes" and "no" to a question about the metering device. Nobody is asked whether it is a TMAH. */
const deviceBoxes = (x: number, asks: (device: Loose) => boolean, isAsked = true): Title24Field[] => [
  check(
    'Yes',
    x,
    2.125,
    ({ test }) => asks(test.metering_device),
    ({ metering_device }) => asks(metering_device),
  ),
  check(
    'No',
    x,
    2.44,
    ({ test }) => isAsked && !asks(test.metering_device),
    ({ metering_device }) => !asks(metering_device),
  ),
];

/**
 * Describes one row of the charge sheet; caption and height vary, while `measured` fixes the left
 * edge and the length for the whole column.
 */
interface Measured {
  caption: string;
  y: number;
  /**
   * A key names a reading in the test's `data`. A function is for values kept elsewhere, such as
   * targets.
   */
  saved: DataKey | ((records: Saved) => Loose);
  /**
   * Needed whenever `saved` is a function: there is then no key to look up in the engine, and the
   * row would stay empty live.
   */
  live?: (engine: Live) => Loose;
  /**
   * Applies to the saved value only; the live one is passed on as it is. Temperatures use the
   * default of 1, airflows pass 0.
   */
  decimals?: number;
}

/** A reading of the test; unless it says otherwise, the engine's has the same name. */
function measured({ caption, y, saved, live, decimals = 1 }: Measured): Title24Field {
  return {
    caption,
    x: 2.3,
    y,
    length: 2.9,
    // A test without `data` gives undefined here instead of throwing, and `reading` turns whatever
    // was found into the printed text.
    saved: (records) => reading(typeof saved === 'string' ? records.test.data?.[saved] : saved(records), decimals),
    live: live ?? ((engine) => (typeof saved === 'string' ? (engine.data[saved] as Loose) : '')),
  };
}

export const CHARGE: Title24Field[] = [
  title('Refrigerant charge'),
  {
    caption: 'Condenser serial',
    x: 1.55,
    y: 1.5,
    length: 3.7,
    saved: ({ equipment }) => stored(equipment?.condenser_serial),
    live: (engine) => engine.condenser_serial,
  },
  {
    caption: 'Refrigerant',
    x: 2.85,
    y: 1.9,
    length: 2.4,
    saved: ({ test }) => stored(test.refrigerant?.name),
    live: (engine) => engine.refrigerant.name,
  },
  { label: 'TMAH', x: MARGIN, y: 2.46 },
  ...deviceBoxes(1.68, (device) => device === 'TMAH', false),
  { label: 'TXV', x: 2.6, y: 2.46 },
  ...deviceBoxes(3.72, isTxv),
  { label: 'Temperatures (°F)', x: MARGIN, y: 3.02, as: 'heading' },
  measured({
    caption: 'Outdoor air',
    y: 3.32,
    saved: 'temperature_outdoor_dry_bulb',
    // Replaces the lookup by the same name: live, this value is a property of the engine itself
    // and not an entry of `engine.data`. The two return temperatures below do the same.
    live: (engine) => engine.outdoor_dry_bulb_rated,
  }),
  measured({
    caption: 'Return, dry bulb',
    y: 3.69,
    saved: 'temperature_entering_dry_bulb',
    live: (engine) => engine.temperature_entering_dry_bulb_rated,
  }),
  measured({
    caption: 'Return, wet bulb',
    y: 4.05,
    saved: 'temperature_entering_wet_bulb',
    live: (engine) => engine.temperature_entering_wet_bulb_rated,
  }),
  measured({ caption: 'Evaporator saturation', y: 4.4, saved: 'temperature_saturation_evaporator' }),
  measured({ caption: 'Condenser saturation', y: 4.76, saved: 'temperature_saturation_condenser' }),
  measured({ caption: 'Suction line', y: 5.11, saved: 'temperature_suction_line_condenser' }),
  measured({ caption: 'Liquid line', y: 5.47, saved: 'temperature_liquid_line' }),
  measured({ caption: 'Supply, dry bulb', y: 5.84, saved: 'temperature_leaving_dry_bulb' }),
  { label: 'Temperature split (°F)', x: MARGIN, y: 6.25, as: 'heading' },
  measured({
    caption: 'Target',
    y: 6.55,
    // Targets are stored apart from the readings, and `temperature_split` is also the key of the
    // measured value further down. A plain key here would print the measured split as its own
    // target.
    saved: ({ test }) => test.targets?.temperature_split,
    live: ({ targets }) => targets.temperature_split,
  }),
  measured({ caption: 'Measured', y: 6.92, saved: 'temperature_split' }),
  { label: 'Airflow (CFM)', x: MARGIN, y: 7.65, as: 'heading' },
  measured({
    caption: 'Target',
    y: 7.99,
    // The target airflow is not read from a field but asked of a size comparison, for the saved
    // test here and for the engine in the next reader.
    saved: ({ test }) => comparisonOf(test).targetOf('airflow'),
    live: (engine) => compareSizes(engine, false).targetOf('airflow'),
    decimals: 0,
  }),
  measured({ caption: 'Measured', y: 8.35, saved: 'airflow', decimals: 0 }),
];

/**
 * The only two readings that the sheet takes from `data`; its other values are targets.
 */
type Difference = 'subcooling' | 'superheat';
/** A line that belongs to one kind of metering device. A saved test has the subcooling wherever that is judged. */
const difference = (
  caption: string,
  y: number,
  withTxv: boolean,
  key: (DataKey & Difference) | TargetKey,
  from: 'data' | 'targets',
  x = 2.9,
): Title24Field => ({
  caption,
  x,
  y,
  length: x > 3 ? 0.8 : 1.1,
  // The device is checked when the field is read, so both halves of the sheet can list the
  // measured superheat: `withTxv` is true for one and false for the other, and exactly one of them
  // is filled.
  saved({ test }) {
    const { metering_device: device } = test;
    // Subcooling follows `isFixedDevice` and not the half of the sheet it stands in. A device that
    // is neither "TXV" nor fixed therefore still gets its subcooling printed, although `isTxv` is
    // false for it. Superheat and its bounds go strictly by TXV or not.
    const isPrinted = key === 'subcooling' ? !isFixedDevice(device) : isTxv(device) === withTxv;
    // The cast lets one line read from either object, but the compiler no longer checks that `key`
    // belongs to `from`. A wrong pair gives undefined, not an error.
    return isPrinted ? reading((test[from] as Partial<Record<string, Loose>>)?.[key], 1) : '';
  },
  // The live rule has no exception for subcooling: with any device but "TXV" these fields are
  // empty. A device not yet chosen counts as not being a TXV.
  live: (engine) =>
    isTxv(engine.metering_device) === withTxv ? (engine[from] as Partial<Record<string, Loose>>)[key] : '',
});

/**
 * The two superheat bounds share the row at 3.9. The second starts at 4.45, and because that is
 * more than 3 it gets the length 0.8 and ends at 5.25; with 1.1 it would reach 5.55 on a sheet 5.5
 * wide.
 */
export const DIFFERENCES: Title24Field[] = [
  title('With a TXV: subcooling (°F)', 1.75),
  difference('Target', 2.15, true, 'subcooling', 'targets'),
  difference('Measured', 2.85, true, 'subcooling', 'data'),
  title('With a TXV: superheat (°F)', 3.5),
  difference('From', 3.9, true, 'superheat_lower_bounds', 'targets'),
  difference('to', 3.9, true, 'superheat_upper_bounds', 'targets', 4.45),
  difference('Measured', 4.6, true, 'superheat', 'data'),
  title('With any other device: superheat (°F)', 5.95),
  difference('Target', 6.35, false, 'superheat', 'targets'),
  difference('Measured', 7.05, false, 'superheat', 'data'),
];

// Airflow and fan watts

const systemOfTest = ({ test, project }: Saved): { pspp_hspp?: Loose; airflow_type?: Loose } => ({
  ...project.title24_system_information,
  ...(test.title24 || {}).system_information,
});
/**
 * `systemOfTest` spreads the test's answers over the project's, so an answer stored with the test
 * wins and the project's fills in where the test has no such key.
 */
const probeAt = (caption: string, x: number, place: string): Title24Field =>
  check(
    caption,
    x,
    1.15,
    (records) => systemOfTest(records).pspp_hspp === place,
    ({ title24 }) => title24.system_information.pspp_hspp === place,
  );
/**
 * The method must equal the stored word exactly, such as "plen press" for the box captioned
 * "Plenum pressure". It is looked up like the probe, test before project.
 */
const measuredWith = (caption: string, y: number, method: string): Title24Field =>
  check(
    caption,
    1.75,
    y,
    (records) => systemOfTest(records).airflow_type === method,
    ({ title24 }) => title24.system_information.airflow_type === method,
  );

/**
 * Names the entry of `test_results` to read, so that the airflow and the fan sheet can share one
 * pair of boxes at the same places.
 */
type Verdict = 'airflow_pass_non_compliant' | 'fan_watt_pass_non_compliant';
/** A test that nobody has made has neither verdict. */
const verdicts = (test: Verdict): Title24Field[] =>
  (
    [
      ['Pass', 1.75, 'Pass'],
      ['Non-compliant', 3.6, 'Fail'],
    ] as const
  ).map(([caption, x, result]) =>
    check(
      caption,
      x,
      5.25,
      (records) => (records.test.title24 || {}).test_results?.[test] === result,
      ({ title24 }) => title24.test_results[test] === result,
    ),
  );

/**
 * The size goes into both `size` and `liveAt`, so a change has to be made in both.
 */
const large = (
  caption: string,
  x: number,
  y: number,
  length: number,
  saved: (records: Saved) => string,
  live: (engine: Live) => Loose,
): Title24Field => ({ caption, x, y, length, size: 30, saved, live, liveAt: { size: 30 } });

export const AIRFLOW: Title24Field[] = [
  title('Airflow'),
  probeAt('HSPP', 1.75, 'hspp'),
  probeAt('PSPP', 4.25, 'pspp'),
  measuredWith('Flow grid', 1.8, 'flow grid'),
  measuredWith('Flow hood', 2.1, 'flow hood'),
  measuredWith('Plenum pressure', 2.4, 'plen press'),
  { label: 'Target (CFM)', x: 3.6, y: 2.1 },
  large(
    '',
    3.6,
    2.6,
    1.65,
    ({ test }) => rounded(comparisonOf(test).targetOf('airflow')),
    (engine) => liveDucts(engine).target_airflow,
  ),
  large(
    'Measured (CFM)',
    2.4,
    4.5,
    2.85,
    ({ test }) => rounded(test.data?.airflow),
    (engine) => liveDucts(engine).tested_cfm,
  ),
  ...verdicts('airflow_pass_non_compliant'),
];

/** Watts that a fan may draw for each CFM. */
const WATTS_PER_CFM = 0.58;
/**
 * Without an entered airflow the result is empty text, so a missing reading is never multiplied.
 * With 350 CFM it is 350 × 0.58 = 203.
 */
const allowedWatts = (airflow: Loose): string =>
  isEntered(airflow) ? fixedDecimals(readingOrNaN(airflow) * WATTS_PER_CFM, 0) : '';
/**
 * The saved reader has to return finished text, whereas the live one may return a raw value.
 */
const line = (
  caption: string,
  y: number,
  saved: (records: Saved) => string,
  live: (engine: Live) => Loose,
): Title24Field => ({
  caption,
  x: 2.75,
  y,
  length: 2.5,
  saved,
  live,
});

/**
 * The airflow and the allowed watts read the same entry, so they change together. The row between
 * them prints 0.58 even for a test without readings.
 */
export const FAN: Title24Field[] = [
  title('Fan watt draw'),
  line(
    'Airflow (CFM)',
    1.35,
    ({ test }) => rounded(test.data?.airflow),
    ({ data }) => rounded(data.airflow),
  ),
  line(
    'Allowed (W per CFM)',
    1.95,
    () => WATTS_PER_CFM.toFixed(2),
    () => WATTS_PER_CFM.toFixed(2),
  ),
  line(
    'Allowed (W)',
    2.6,
    ({ test }) => allowedWatts(test.data?.airflow),
    ({ data }) => allowedWatts(data.airflow),
  ),
  large(
    'Measured (W)',
    2.4,
    4.5,
    2.85,
    ({ test }) => rounded(test.data?.power_ahu),
    ({ data }) => rounded(data.power_ahu),
  ),
  ...verdicts('fan_watt_pass_non_compliant'),
];
