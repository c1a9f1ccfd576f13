/*
 * Tests the statistics of an evacuation, its export as a table and its printed report, all on
 * variations of one small recording. The report is not rendered: its tests look at the marks that
 * `pdfContents` returns, and find values by where they stand. Widths are measured with the
 * typeface of the test writer, which has to be loaded before the report tests run.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import type { Mark } from '../paper/drawing';
import type { Typeface } from '../paper/typeface';
import { textWidth } from '../paper/typeface';
import { writerForTests } from '../paper/writer.fixture';
import { ConvertToCSV } from './evacuation-csv';
import { pdfContents } from './evacuation-report';
import { average, decayRate, last, minimum, minimumIndex, msToHMS, type EvacuationTest } from './evacuation-test';

/**
 * Four samples a second apart, with the lowest reading, 300, at two of them, so that the first of
 * equal ones has to be chosen. The test ends a second after its last sample, which keeps the total
 * time apart from the last timestamp.
 */
const evacuation = (others: Partial<EvacuationTest> = {}): EvacuationTest => ({
  test_id: 'one',
  type: 'Evacuation',
  timestamp_created: 1_000_000,
  timestamp_end: 1_004_000,
  timestamps: [0, 1000, 2000, 3000],
  vacuum_readings: [500, 300, 300, 450],
  vacuum_rate_readings: [0, -200, 0, 150],
  temperature_saturation_readings: [40, 38, 38, 39],
  temperature_ambient_readings: [70.9, 71.9, 70, 72],
  vacuum_units: 'Microns',
  vacuum_rate_units: 'Microns/s',
  temperature_units: 'F',
  target_pull_down: 500,
  target_decay: 1000,
  notes: '',
  ...others,
});

it('reads the statistics off the series', () => {
  expect([0, 65_000, 3_723_000, 90_061_000].map(msToHMS)).toEqual(['0:00:00', '0:01:05', '1:02:03', '25:01:01']);
  // A lowest reading of 0 and a gap in the series both give strokes, even where other readings are
  // good.
  expect([[300, 250.44, 251], [0, 5], [300, null], []].map(minimum)).toEqual(['250.4', '--', '--', '--']);
  expect([minimumIndex([5, 3, 3]), minimumIndex([])]).toEqual([1, -1]);
  // Decimals are cut off before the mean is taken: (1 + 2) / 2 = 1.5, and (70 + 71 + 72) / 3 = 71.
  expect([average([1.9, 2.9]), average(['70.6', 71.4, 72.9])]).toEqual([1.5, 71]);
  expect([last([1, 2.25, 3]), last([])]).toEqual(['3.0', '--']);
  // From the sample before the lowest one on.
  expect(decayRate(evacuation({ vacuum_rate_readings: [9, null, 'none', 6] }))).toBe('7.5');
  // The lowest reading is the third, so the mean covers the second rate onwards: (30 + 6 + 9) / 3
  // = 15. The 99 before it stays out.
  const deep = evacuation({ vacuum_readings: [900, 700, 300, 450], vacuum_rate_readings: [99, 30, 6, 9] });
  expect(decayRate(deep)).toBe('15.0');
  expect(decayRate(evacuation({ vacuum_rate_readings: [] }))).toBe('--');
  // Two samples 21 minutes apart, with the rate that the gauge claims for both. At a claimed 0 the
  // rate comes from the readings: 260 microns in 1,260 s give 0.2, and 25 microns give 0.020, with
  // three decimals because one would show nothing.
  const leak = (to: number, rate: number) =>
    decayRate(
      evacuation({ timestamps: [0, 1_260_000], vacuum_readings: [480, to], vacuum_rate_readings: [rate, rate] }),
    );
  expect([leak(740, 0.206), leak(740, 0), leak(505, 0), leak(480, 0)]).toEqual(['0.2', '0.2', '0.020', '0.0']);
});

describe('as a table', () => {
  // Every row ends in a line break, so splitting leaves an empty string at the end, which the
  // expectations include.
  const rows = (test: EvacuationTest): string[] => ConvertToCSV(test).split('\n');

  it('has a row per sample, and all else in the first one', () => {
    const [header, first, ...others] = rows(
      evacuation({ record_name: 'Roof', target_decay: 0, temperature_units: 'F' }),
    );
    // Five series, eleven single values and ten fields of customer and equipment.
    expect(header.split(',')).toHaveLength(26);
    // The written end time is replaced by a word so that the comparison does not hang on it. A
    // target of 0 leaves its cell empty, as a missing one does.
    expect(first.replace(/"[^"]*(AM|PM)"/, 'date')).toBe(
      '0:00:00,500,0,40,70.9,"Roof",,,,date,Microns,Microns/s,F,500,,',
    );
    expect(others).toEqual(['0:00:01,300,-200,38,71.9', '0:00:02,300,0,38,70', '0:00:03,450,150,39,72', '']);
  });

  it('keeps each text in its cell, and what is known of the customer below its name', () => {
    // The fields are given out of order to show that they are sorted into their columns. The phone
    // number has no column of its own and follows behind the last one, the serial number.
    const info = { equipment_serial: '77', customer_phone: '555', customer_name: 'Ann "Annie" Lee' };
    const [, first] = rows(evacuation({ device_name: 'Gauge, new', notes: 'dry, "tight"', info, timestamp_end: 0 }));
    expect(first).toContain(',,,"Gauge, new",,,Microns');
    expect(first).toContain(',"dry, ""tight""","Ann ""Annie"" Lee",,,,,,,,,"77","555"');
  });

  it('holds no formulas', () => {
    const notes = '=HYPERLINK("http://x")';
    const info = { customer_name: '@SUM(1)', customer_phone: '+1 555', equipment_serial: '-12.5' };
    // Texts that begin like a formula get an apostrophe, while "-12.5" and the reading -5 are
    // plain numbers and stay as they are.
    const [, first] = rows(evacuation({ notes, info, device_name: '-1+1', vacuum_readings: [-5] }));
    expect(first).toContain(`"'=HYPERLINK(""http://x"")","'@SUM(1)"`);
    expect(first).toContain(`"-12.5","'+1 555"`);
    expect(first).toContain(",'-1+1,");
    expect(first.startsWith('0:00:00,-5,0')).toBe(true);
  });

  it('can lack a series, or all', () => {
    expect(rows(evacuation({ vacuum_rate_readings: undefined }))[2]).toBe('0:00:01,300,,38,71.9');
    // Even without samples there is one row for the single values: 5 + 11 empty cells, hence 15
    // commas.
    expect(rows({ test_id: 'none', type: 'Evacuation' }).slice(1)).toEqual([','.repeat(15), '']);
  });
});

describe('as a report', () => {
  let face: Typeface;
  beforeAll(async () => void ({ face } = await writerForTests()));

  const texts = (marks: readonly Mark[]) => marks.filter((mark) => mark.what === 'text');
  // Looks at the first page alone, where results, times and statistics stand.
  const printed = (test: EvacuationTest) => texts(pdfContents(face, test)[0].marks);
  /** The words that stand above a label. */
  const above = (test: EvacuationTest, label: string): string[] => {
    const marks = printed(test);
    const end = ({ x, text, ...type }: (typeof marks)[number]) => x + textWidth(face, text, type);
    const found = marks.find(({ text }) => text === label)!;
    // Values stand 0.35 above their labels, 5.8 over 6.15 and 7 over 7.35, so this band holds just
    // that row. Sideways, a text counts if it comes within 0.4 of the label, since a value may be
    // wider or narrower than the words below it.
    const near = marks.filter(({ x, y }) => found.y - y > 0.3 && found.y - y < 0.4 && x < end(found) + 0.4);
    return near.filter((mark) => end(mark) > found.x - 0.4).map(({ text }) => text);
  };

  it('says how deep the vacuum went and whether it held', () => {
    expect(above(evacuation(), 'Ultimate Pull Down')).toEqual(['300.0', 'Microns']);
    const judged = evacuation({ decay_test_result: 'FAIL' });
    expect(above(judged, 'Decay Test Result')).toEqual(['FAIL']);
    expect(printed(judged)).toContainEqual(expect.objectContaining({ text: 'FAIL', colour: '#ff0000' }));
    // With a verdict in its place, the deepest vacuum has to turn up among the other statistics.
    expect(printed(judged).map(({ text }) => text)).toContain('300.0 Microns');
    expect(above(judged, 'Final Vacuum')).toEqual(['450.0', 'Microns']);
    expect(above(judged, 'Time to Ultimate P/D')).toEqual(['0:00:01']);
    expect(above(judged, 'Time in Decay')).toEqual(['0:00:03']);
    expect(above(judged, 'Total Elapsed Time')).toEqual(['0:00:04']);
    const words = printed(evacuation({ timestamp_end: 90_000_000 })).map(({ text }) => text);
    // A value is added right after its label, so it is the next word in the list.
    const hours = ['Start Time:', 'End Time:'].map((label) => words[words.indexOf(label) + 1]);
    expect(hours).toEqual([1_000_000, 90_000_000].map((ms) => new Date(ms).toLocaleTimeString()));
  });

  it('has strokes for what was not measured', () => {
    // Ends at the moment it was created: the total is 0, and the decay, 0 - 1,000, is negative and
    // gets strokes.
    const late = evacuation({ timestamp_end: 1_000_000 });
    expect([above(late, 'Time in Decay'), above(late, 'Total Elapsed Time')]).toEqual([['--'], ['0:00:00']]);
    const empty = { test_id: 'none', type: 'Evacuation' };
    for (const label of [
      'Ultimate Pull Down',
      'Final Vacuum',
      'Avg. Decay Rate',
      'Time in Decay',
      'Total Elapsed Time',
    ])
      expect(above(empty, label)).toEqual(['--']);
  });

  it('keeps the longest texts on its pages, and apart', () => {
    // Without a break inside the word and with four of them in a row, both wrapping and shrinking
    // are put to work.
    const long = 'Wolfeschlegelsteinhausenbergerdorff '.repeat(4);
    const fields = ['name', 'email', 'address_line_1', 'address_line_2', 'city', 'state', 'zip', 'phone'];
    const info = Object.fromEntries([
      ...fields.map((field) => [`customer_${field}`, long]),
      ...['make', 'model', 'serial'].map((field) => [`equipment_${field}`, long]),
    ]);
    // Sixty lines are more than the first page has room for, so the notes must go on on a second
    // one.
    const notes = 'The oil was changed twice.\n'.repeat(60);
    const pages = pdfContents(face, evacuation({ info, notes, record_name: long, device_name: long }));
    expect(pages).toHaveLength(2);
    const marks = pages.flatMap((page) => texts(page.marks).map((mark) => ({ ...mark, page })));
    for (const mark of marks) {
      const end = mark.x + textWidth(face, mark.text, mark);
      // Allows a little more than the right edge at 8 and, below, than the last baseline at 10.7.
      expect(end).toBeLessThanOrEqual(8.26);
      expect(mark.y).toBeLessThan(10.8);
      // Texts on the same baseline of the same page must not run into each other, whichever
      // columns they belong to.
      const next = marks.filter((other) => other.page === mark.page && other.y === mark.y && other.x > mark.x);
      for (const other of next) expect(end).toBeLessThan(other.x);
    }
    const lines = marks.filter(({ text }) => text === 'The oil was changed twice.');
    // No line of the notes may be lost or printed twice where the page breaks.
    expect(lines).toHaveLength(60);
  });
});
