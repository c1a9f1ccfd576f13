/*
 * Lays out an evacuation test as pages of placed marks, with chart, results and times above a
 * panel of customer, equipment and statistics, and the notes below. `pdfContents` puts it together
 * from helpers that return marks instead of drawing them. The helpers for the panel also return
 * the height at which they end, since wrapped texts make the columns grow. Heights count downwards
 * from the top of a page 8.5 wide, and the typeface is passed along because centring, right
 * alignment and shrinking all need measured widths.
 */
import { NO_VALUE } from '../../engine/units/prettify-data';
import { letter, lineHeight, lines, picture, text, type Mark, type Page, type TextType } from '../paper/drawing';
import { cutNotes, notesPages } from '../paper/notes';
import { fitLines, fitText, fitType, rightAligned, textWidth, type Typeface } from '../paper/typeface';
import {
  average,
  decayRate,
  last,
  minimum,
  msToHMS,
  numberOf,
  oneDecimal,
  timeOfMinimum,
  type EvacuationInfo,
  type EvacuationTest,
} from './evacuation-test';
import { cityLine } from '../system-test/blocks';

const LABEL: TextType = { size: 13, style: 'bold' };
const VALUE: TextType = { size: 25 };
const UNIT: TextType = { size: 18 };
const HEADING: TextType = { size: 12, style: 'bold', colour: '#ffffff' };
const HEAD: TextType = { size: 10, style: 'bold', colour: '#ffffff' };
const ROW: TextType = { size: 10, colour: '#ffffff' };

/**
 * The centre lies midway between the edges: (0.5 + 8) / 2 = 4.25.
 */
const LEFT = 0.5;
const CENTRE = 4.25;
const RIGHT = 8;
/**
 * Baseline of the panel's headings; the panel's picture begins a little higher, at 7.75.
 */
const PANEL_TOP = 8.15;
const STEP = 0.2;
/** Widest text of one of three columns. */
const COLUMN = 2.4;
/**
 * Kept between a number and its unit, and between a label and its value.
 */
const GAP = 0.1;
/** The baseline of the results. */
const VALUES = 5.8;

/**
 * Any other verdict finds no entry here and is printed without a colour of its own.
 */
const VERDICTS: Record<string, string> = { PASS: '#008800', FAIL: '#ff0000' };

/** Three texts across the page: at the left edge, in the middle, and at the right edge. */
function across(face: Typeface, y: number, words: readonly string[], type: TextType): Mark[] {
  // One place per word, by position, so there can be at most three words. A word 1 wide begins at
  // 0.5, 3.75 or 7.
  const places = [() => LEFT, (width: number) => CENTRE - width / 2, (width: number) => RIGHT - width];
  return words.map((word, at) => text(places[at](textWidth(face, word, type)), y, word, type));
}

/** A number with its smaller unit; `place` gives its left end from its width. */
function measured(face: Typeface, value: string, unit = '', place: (width: number) => number): Mark[] {
  if (value === NO_VALUE) return [text(place(textWidth(face, value, VALUE)), VALUES, value, VALUE)];
  const wide = textWidth(face, value, VALUE) + GAP;
  // Only the unit shrinks, into what the number leaves of the column: beside a number 1.2 wide it
  // gets 2.4 - 1.2 - 0.1 = 1.1.
  const unitType = fitType(face, unit, UNIT, COLUMN - wide);
  // Number, gap and unit are placed as one, so that the pair is centred or right-aligned as a
  // whole.
  const x = place(wide + textWidth(face, unit, unitType));
  return [text(x, VALUES, value, VALUE), text(x + wide, VALUES, unit, unitType)];
}

function results(face: Typeface, test: EvacuationTest): Mark[] {
  // A verdict takes the left place from the deepest vacuum, which `otherStats` then lists instead.
  const { decay_test_result: verdict, vacuum_readings: readings, vacuum_units: units } = test;
  const labels = [verdict ? 'Decay Test Result' : 'Ultimate Pull Down', 'Final Vacuum', 'Avg. Decay Rate'];
  return [
    ...across(face, 6.15, labels, LABEL),
    ...(verdict
      ? [fitText(face, LEFT, VALUES, verdict, { ...VALUE, colour: VERDICTS[verdict] }, COLUMN)]
      : measured(face, minimum(readings), units, () => LEFT)),
    ...measured(face, last(readings), units, (width) => CENTRE - width / 2),
    ...measured(face, decayRate(test), test.vacuum_rate_units, (width) => RIGHT - width),
  ];
}

function times(face: Typeface, test: EvacuationTest): Mark[] {
  const deepest = numberOf(timeOfMinimum(test));
  // Counted from the creation of the test to its end, while `deepest` is already relative to the
  // start. Created at 1,000,000 and ended at 1,004,000 with the lowest reading at 1,000 gives 4 s
  // in all and 3 s of decay.
  const whole = numberOf(test.timestamp_end) - numberOf(test.timestamp_created);
  const decay = whole - deepest;
  // A negative decay is printed as no value, a negative total as 0. A missing time is NaN, which
  // passes both the comparison and `Math.max`, and `msToHMS` turns it into no value.
  const values = [msToHMS(deepest), decay < 0 ? NO_VALUE : msToHMS(decay), msToHMS(Math.max(0, whole))];
  const labels = ['Time to Ultimate P/D', 'Time in Decay', 'Total Elapsed Time'];
  return [...across(face, 7.35, labels, LABEL), ...across(face, 7, values, VALUE)];
}

const moment = (ms: number | string | undefined, write: (date: Date) => string): string => {
  // A missing time becomes NaN and is caught here, before a date made of it could print "Invalid
  // Date".
  const time = numberOf(ms);
  return Number.isFinite(time) ? write(new Date(time)) : NO_VALUE;
};
/**
 * Day and hour follow the locale and time zone of the device that makes the report.
 */
const dayOf = (date: Date): string => date.toLocaleDateString();
const hourOf = (date: Date): string => date.toLocaleTimeString();

/** Gives where the next line would stand, too. */
function otherStats(face: Typeface, test: EvacuationTest, left: number, right: number): { marks: Mark[]; end: number } {
  const rows: [label: string, value: string][] = [];
  if (test.decay_test_result)
    rows.push(['Ultimate Pull Down:', `${minimum(test.vacuum_readings)} ${test.vacuum_units ?? ''}`]);
  const ambient = oneDecimal(average(test.temperature_ambient_readings));
  rows.push(['Avg. Ambient Temp:', ambient === NO_VALUE ? ambient : `${ambient}°${test.temperature_units ?? ''}`]);
  if (test.device_name) rows.push(['Device Name:', test.device_name]);
  rows.push(
    ['Date:', moment(test.timestamp_created, dayOf)],
    ['Start Time:', moment(test.timestamp_created, hourOf)],
    ['End Time:', moment(test.timestamp_end, hourOf)],
  );
  const first = PANEL_TOP + 0.25;
  const marks: Mark[] = [
    text(left, PANEL_TOP, 'Other Stats', HEADING),
    rightAligned(face, right, PANEL_TOP, 'Values', HEAD),
  ];
  rows.forEach(([label, value], at) => {
    const y = first + at * STEP;
    // The label keeps its size and the value shrinks to the room left beside it.
    const type = fitType(face, value, ROW, right - left - textWidth(face, label, ROW) - GAP);
    marks.push(text(left, y, label, ROW), rightAligned(face, right, y, value, type));
  });
  // Four rows end at 8.4 + 3 × 0.2 + 0.35 = 9.35.
  return { marks, end: first + (rows.length - 1) * STEP + 0.35 };
}

function customer(face: Typeface, info: EvacuationInfo): { marks: Mark[]; end: number } {
  const { customer_city: city, customer_state: state, customer_zip: zip } = info;
  const shown = [
    info.customer_name,
    info.customer_address_line_1,
    info.customer_address_line_2,
    cityLine({ city, state, zip }),
    info.customer_email,
    info.customer_phone,
  ].filter((line): line is string => !!line);
  const marks: Mark[] = [text(LEFT, PANEL_TOP, 'Customer', HEADING)];
  let end = PANEL_TOP;
  for (const words of shown) {
    const [rows, type] = fitLines(face, words, ROW, COLUMN);
    // The first entry keeps more distance from the heading than the others from each other. `end`
    // still equals `PANEL_TOP` only until an entry has been placed.
    const y = end + (end === PANEL_TOP ? 0.25 : STEP);
    marks.push(...lines(LEFT, y, rows, type));
    // The last baseline of a wrapped entry, so that the next one starts below all its rows.
    end = y + (rows.length - 1) * lineHeight(type.size);
  }
  return { marks, end };
}

function equipment(face: Typeface, info: EvacuationInfo): { marks: Mark[]; end: number } {
  const left = 3;
  let y = PANEL_TOP + 0.25;
  const marks: Mark[] = [text(left, PANEL_TOP, 'Equipment', HEADING), text(left, y, 'Make:', HEAD)];
  // The make stands beside its label, so it gets the column less the label's share: 2.4 - 0.45 =
  // 1.95.
  if (info.equipment_make) marks.push(fitText(face, left + 0.45, y, info.equipment_make, ROW, 1.95));
  for (const [label, value] of [
    ['Model:', info.equipment_model],
    ['Serial:', info.equipment_serial],
  ]) {
    // `y` moves on before the label is placed. The label is printed even without a value, and only
    // a value takes up a further row.
    marks.push(text(left, (y += 0.25), label ?? '', HEAD));
    if (!value) continue;
    const [rows, type] = fitLines(face, value, ROW, COLUMN);
    marks.push(...lines(left, (y += STEP), rows, type));
    y += (rows.length - 1) * lineHeight(type.size);
  }
  return { marks, end: y };
}

/**
 * Ends at 0.5 + 4.75 = 5.25, short of the statistics at 5.5. Notes can therefore run beside them,
 * and their height need not count when there are customer columns.
 */
const NOTES_WIDTH = 4.75;
/** The last baseline of the page. */
const BOTTOM = 10.7;

/** The report of an evacuation, with its chart as a JPEG data URL. Long notes go on on further pages. */
export function pdfContents(face: Typeface, test: EvacuationTest, chart?: string): Page[] {
  const { info, notes, record_name: name } = test;
  const marks: Mark[] = [
    picture('evacuation-banner.jpg', 0, 0, 8.5, 1),
    picture('evacuation-panel.jpg', 0, 7.75, 8.5, 4.5),
  ];
  // Put ahead of the banner in the list, which it overlaps slightly: the chart begins at 0.99 and
  // the banner ends at 1.
  if (chart) marks.unshift(picture(chart, 0, 0.99, 8.5, 4.25));
  if (name) marks.push(fitText(face, LEFT, 0.75, name, { size: 13, colour: '#ffffff' }, 4.5));
  marks.push(...results(face, test), ...times(face, test));

  // Without customer and equipment the statistics move into the empty left column, and the notes
  // then start below them.
  const stats = info ? otherStats(face, test, 5.5, RIGHT) : otherStats(face, test, LEFT, 3);
  marks.push(...stats.marks);
  let y = stats.end;
  if (info) {
    const columns = [customer(face, info), equipment(face, info)];
    marks.push(...columns.flatMap((column) => column.marks));
    y = Math.max(...columns.map(({ end }) => end)) + 0.3;
  }
  if (!notes?.trim()) return [letter(marks)];

  const first = y + 0.25;
  // `room` counts baselines, with one added for the line that stands on `first` itself: a distance
  // of three line heights has room for four lines. What does not fit comes back as `rest`, which
  // is null when nothing is left.
  const { shown, rest } = cutNotes(face, notes, {
    type: ROW,
    width: NOTES_WIDTH,
    room: Math.floor((BOTTOM - first) / lineHeight(ROW.size)) + 1,
    hint: 'Continued on the next page.',
  });
  marks.push(text(LEFT, y, 'Notes', HEADING), ...lines(LEFT, first, shown, ROW));
  return [letter(marks), ...notesPages(face, rest === null ? [] : [{ heading: 'Notes (continued)', text: rest }])];
}
