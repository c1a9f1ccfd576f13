/*
 * Prints the readings of the refrigerant circuit and judges the charge by subcooling or superheat.
 * The fields of both checks are made when the module loads, before a device is known, so each
 * field asks checkFor at drawing time whether its check applies. One block is then filled in and
 * the other ticked as not needed. The printed difference and the verdict of isCharged both come
 * from deviation.
 */
import { readingOrNaN } from '../../../engine/formulas/loose-numbers';
import { hasReading, type Loose } from '../../../engine/formulas/presence';
import { fixedDecimals } from '../../../engine/units/number-text';
import type { TestKey, TestRecords } from '../../report-records';
import {
  box,
  FULFILLED,
  hasSource,
  heading,
  line,
  MARGIN,
  MISSING,
  oneDecimal,
  reading,
  valueOf,
  withoutSign,
  type Asks,
  type Field,
} from './fields';

/**
 * The numbers are the baseline, the top of the first box and the top of the second. The outdoor
 * temperature has no third number, so no box reports it as missing.
 */
const READINGS: Field[] = [
  heading('2  Refrigerant charge', 4.25),
  { label: 'Yes', x: 7.36, y: 4.22, as: 'small' },
  { label: 'No', x: 7.87, y: 4.22, as: 'small' },
  ...reading('Outdoor air, dry bulb', 'temperature_outdoor_dry_bulb', 4.568, 4.42),
  ...reading('Return air, wet bulb', 'temperature_entering_wet_bulb', 4.758, 4.61, 4.6),
  ...reading('Liquid pressure', 'pressure_condenser', 4.947, 4.8, 4.79),
  ...reading('Liquid line temperature', 'temperature_liquid_line', 5.147, 4.99, 4.98),
  ...reading('Suction pressure', 'pressure_evaporator', 5.337, 5.18, 5.17),
  ...reading('Suction line temperature', 'temperature_suction_line_condenser', 5.527, 5.37, 5.36),
];

/** The charge of a system is checked by one difference; which one depends on its metering device. */
interface Check {
  /**
   * Matched exactly against the test's metering device. A name belongs in one check only, since
   * the first match wins.
   */
  devices: readonly string[];
  /**
   * Also the key of the measured value in data and of its target in targets.
   */
  name: 'subcooling' | 'superheat';
  saturation: TestKey;
  /** What the difference is measured with. */
  sources: readonly [TestKey, TestKey];
  /** How far it may be from its target, °F. */
  tolerance: number;
  x: number;
  /** The baselines of its four lines and the tops of their boxes. */
  y: readonly [number, number, number, number];
  /**
   * The first box is for the source of the saturation temperature, the second for both sources
   * together. Target and difference have none.
   */
  fulfilled: readonly [number, number];
  missing: readonly [number, number, number, number];
  /** The boxes that say that the check is not needed. */
  notNeeded: readonly [number, number, number, number];
}

const CHECKS: readonly Check[] = [
  {
    devices: ['TXV'],
    name: 'subcooling',
    saturation: 'temperature_saturation_condenser',
    sources: ['pressure_condenser', 'temperature_liquid_line'],
    tolerance: 3,
    x: 2.92,
    y: [5.9, 6.1, 6.29, 6.48],
    fulfilled: [5.75, 5.94],
    missing: [5.74, 5.93, 6.12, 6.31],
    notNeeded: [5.74, 5.93, 6.12, 6.31],
  },
  {
    devices: ['Cap. Tube', 'Piston', 'Fixed Orifice'],
    name: 'superheat',
    saturation: 'temperature_saturation_evaporator',
    sources: ['pressure_evaporator', 'temperature_suction_line_condenser'],
    tolerance: 5,
    x: 2.931,
    y: [6.855, 7.045, 7.235, 7.425],
    fulfilled: [6.7, 6.9],
    missing: [6.71, 6.9, 7.09, 7.26],
    notNeeded: [6.7, 6.89, 7.08, 7.25],
  },
];

/**
 * Undefined for a device that is absent or in no list, such as 'EXV'; such a system is not judged.
 */
const checkFor = ({ test }: TestRecords): Check | undefined =>
  CHECKS.find(({ devices }) => devices.includes(test.metering_device ?? ''));

/** How far the difference is from its target; not a number without both. */
const deviation = ({ test }: TestRecords, { name }: Check): number =>
  readingOrNaN(test.data?.[name]) - readingOrNaN(test.targets?.[name]);

function checkFields(check: Check): Field[] {
  const { name, saturation, sources, x, y, fulfilled, missing, notNeeded } = check;
  // Compares the objects themselves, which works because checkFields receives the very entries of
  // CHECKS that checkFor returns. With a copy of an entry the block would stay blank.
  const applies: Asks = (records) => checkFor(records) === check;
  // An unknown device ticks neither block as not needed, because no check was chosen in its place.
  const isOther: Asks = (records) => !applies(records) && checkFor(records) !== undefined;
  const target = ({ test }: TestRecords): Loose => test.targets?.[name];
  // The order of these lines is shared with y, missing and isMissing, which are read by the same
  // index. Move or add one in all four.
  const lines = [
    {
      label: 'Saturation temperature',
      value: (records: TestRecords) => oneDecimal(valueOf(records, saturation)),
    },
    {
      label: `Measured ${name}`,
      value: (records: TestRecords) => oneDecimal(valueOf(records, name)),
    },
    {
      label: `Target ${name}`,
      value: (records: TestRecords) => oneDecimal(target(records)),
    },
    {
      label: 'Difference',
      value: (records: TestRecords) => {
        const difference = deviation(records, check);
        // Rounded for print alone; the verdict uses the unrounded number. A superheat of 15.05
        // against 10 prints 5.1 and is judged as 5.05.
        return Number.isNaN(difference) ? '' : withoutSign(fixedDecimals(difference, 1));
      },
    },
  ];
  // The difference is missing as soon as the value or its target is, so a lone target ticks the
  // second and the fourth of these boxes. The saturation temperature has no part in it.
  const isMissing: Asks[] = [
    (records) => !hasReading(valueOf(records, saturation)),
    (records) => !hasReading(valueOf(records, name)),
    (records) => !hasReading(target(records)),
    (records) => Number.isNaN(deviation(records, check)),
  ];
  return [
    ...lines.flatMap(({ label, value }, at): Field[] => [
      { label, x: MARGIN, y: y[at] },
      line('', x, y[at], 1, (records) => (applies(records) ? value(records) : '')),
      box('', MISSING, missing[at], (records) => applies(records) && isMissing[at](records)),
    ]),
    ...notNeeded.map((top) => ({ ...box('', MISSING, top, isOther) })),
    box('', FULFILLED, fulfilled[0], (records) => applies(records) && hasSource(records, saturation)),
    box('', FULFILLED, fulfilled[1], (records) => applies(records) && sources.every((key) => hasSource(records, key))),
  ];
}

/** Null where it was not computed. */
export const isCharged = (records: TestRecords): boolean | null => {
  const check = checkFor(records);
  // NaN also stands for having no check, so both cases end in null. A superheat of 5 against 10
  // gives -5, whose size is within the tolerance of 5, so it passes.
  const difference = check ? deviation(records, check) : NaN;
  // 10.3 less 7.3 is a little more than 3 to a computer.
  return check && !Number.isNaN(difference) ? Math.abs(difference) <= check.tolerance + 1e-9 : null;
};

export const CHARGE: Field[] = [...READINGS, ...CHECKS.flatMap(checkFields)];
