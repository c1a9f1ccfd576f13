/*
 * Checks that a value typed into a page reaches the printed report and the receipt, or is absent
 * for a stated reason. For each typing page, print runs once untouched as a baseline; tryEntry
 * then repeats it per entry with 43 and, where that shows up, with 0. The findings become names
 * that are matched against NEVER. A missing value without a reason fails the test, and so does a
 * printed 43 that has one.
 */
import { expect, it } from 'vitest';
import layout from '../../assets/pdf_templates/main.json' with { type: 'json' };
import { defaultEquipment } from '../../providers/global-vars/record-defaults';
import type { Typeface } from '../../providers/reports/paper/typeface';
import { receiptReport } from '../../providers/reports/receipt/receipt-report';
import type { SavedTest, TestRecords } from '../../providers/reports/report-records';
import { defaultTemplate } from '../../providers/reports/report-template';
import { usersUnits } from '../../providers/reports/saved-tests.fixture';
import { systemReport } from '../../providers/reports/system-test/system-report';
import { openPage, standInForBrowser } from './open-page.fixture';
import { TYPING_PAGES, type TypingPage } from './typing-pages.fixture';

// Registers hooks, so it has to run at the top level, before the tests start and page classes are
// constructed.
standInForBrowser();

/** What is never printed, by page, entry, value and place; and why. */
const NEVER: readonly (readonly [which: RegExp, why: string])[] = [
  [/: (Low|High) Pressure 0/, 'gauges that nobody has connected read 0'],
  [/: (O2|Excess Air) 0/, 'an analyzer without flue gas sends 0'],
  [/: Airflow 0/, 'so does a grill whose entry was emptied'],
  [/(%RH|Power Factor|PF|Efficiency ...) 0/, 'a system can have none of 0'],
  [/^System Information: .* 0/, 'nor a size or a rating'],
  [/^(Indoor|Case) .*: (Return|Supply) Static Pressure|: [RS]ESP/, 'their total is printed'],
  [/^Case Measurements: (Total Static Pressure|Airflow)/, 'a cold box has no ducts'],
  [/^Electric Strip/, 'reports tell of the two machines'],
  [/: CO2/, 'O2 says the same'],
  [
    /^Combustion Testing of (a furnace at low fire|the third cell).*: (?!Outdoor Air|CO |COaf ).* receipt/,
    'it has one column, for the first stage',
  ],
  [/^Return Duct Leakage: (?!Return Dry Bulb).* receipt/, 'receipts tell of the machines'],
  [/^Return Duct Leakage: .* 0/, 'the test takes a hot attic and a duct'],
  [/: Outside Duct (Height|Width)/, 'only both give a size'],
  [
    /^System Information: (TESP|Outdoor|Return|Rated (?!Airflow|Capacity)|Line Set)/,
    'the verdicts that follow are printed',
  ],
  [/^System Information: (Superheat|Subcooling) Target .* receipt/, 'receipts have measured values'],
];

/**
 * Half a unit per character gives the layout repeatable widths without loading a font.
 */
const FACE = { widthOf: (text: string) => text.length / 2 } as Typeface;
type Line = readonly [label: string, value: string];

/** Types one value, or none, saves a test and prints it. */
async function print(typing: TypingPage, entry?: string, value = 0) {
  const opened = await openPage(typing.page, typing.params ?? {});
  const { engine, page, project, vars } = opened;
  // Opening the page has already run ngOnInit on an empty unit. The system, mode and stage are set
  // only now, so ngOnInit runs a second time below to start from them.
  Object.assign(vars.equipment['unit'], defaultEquipment(), typing.system);
  vars.mode = engine.mode = typing.mode;
  engine.circuit_number = typing.circuit ?? '';
  engine.active_heating_stage_or_cell = typing.stage ?? '';
  page.ngOnInit?.();
  const entries = typing.entries(opened);
  if (entry) entries[entry]!(value);
  engine.runCalculations();
  // The typed value has to go through the calculations before the test is saved. A `save` that
  // returns nothing lets the snapshot start as well.
  await (typing.save?.(opened) ?? engine.startSnapshot());

  // The time of a test may have any number in it.
  const test = { ...(project.tests!.at(-1)!.testInfo as SavedTest), timestamp_created: undefined };
  const records: TestRecords = { test, project, site: vars.siteOf('job'), equipment: vars.equipmentOf('job') };
  const template = { ...defaultTemplate(test.specialTestType), json: layout };
  const { marks } = systemReport({ ...records, template, settings: usersUnits(), face: FACE }).page;
  const texts = marks.filter((mark) => mark.what === 'text');
  // Two neighbouring texts at the same height count as label and value. Three in a row, a, b and
  // c, give the pairs a-b and b-c.
  const report = texts.flatMap(({ text, y }, at): Line[] => {
    const next = texts[at + 1];
    return next?.y === y ? [[text, next.text]] : [];
  });
  const receipt = receiptReport(records, usersUnits()).map(({ label = '', value = '' }): Line => [label, value]);
  return { entries: Object.keys(entries), report, receipt };
}

/**
 * Compares whole numbers, not digits: "43.0" says 43, but "1,430" is read as 1430 and doesn't.
 */
const says = (value: number, [, text]: Line): boolean =>
  (text.replaceAll(',', '').match(/-?\d+(\.\d+)?/g) ?? []).map(Number).includes(value);

/** Whether a value of an entry stands on paper, such as "Low Pressure 43: receipt". A 0 has to stand where 43 stood. */
async function tryEntry(typing: TypingPage, entry: string, untouched: Awaited<ReturnType<typeof print>>) {
  const typed = await print(typing, entry, 43);
  // Lines that say 43 without any typing prove nothing and are dropped. They are compared as
  // strings, since a Set would tell equal arrays apart.
  const found = (['report', 'receipt'] as const).map((place) => {
    const before = new Set(untouched[place].map(String));
    return { place, lines: typed[place].filter((line) => says(43, line) && !before.has(String(line))) };
  });
  // The second print is needed only if 43 was found somewhere; a place that lacks 43 gets no
  // finding for 0.
  const zero = found.some(({ lines }) => lines.length) && (await print(typing, entry, 0));
  return found.flatMap(({ place, lines }) => {
    const labels = lines.map(([label]) => label);
    const isZeroPrinted = zero && zero[place].some((line) => labels.includes(line[0]) && says(0, line));
    return [
      { name: `${entry} 43: ${place}`, isPrinted: lines.length > 0 },
      ...(lines.length ? [{ name: `${entry} 0: ${place}`, isPrinted: isZeroPrinted }] : []),
    ];
  });
}

it.each(Object.keys(TYPING_PAGES))('each value that is typed alone is printed: %s', async (title) => {
  const typing = TYPING_PAGES[title]!;
  const untouched = await print(typing);
  const found = [];
  for (const entry of untouched.entries) found.push(...(await tryEntry(typing, entry, untouched)));
  const wrong = found.flatMap(({ name, isPrinted }) => {
    // Patterns in NEVER are matched against this whole name, such as "Return Duct Leakage: Low
    // Pressure 43: receipt", so renaming a page's title or an entry can detach its reason.
    const whole = `${title}: ${name}`;
    const reason = NEVER.find(([which]) => which.test(whole))?.[1];
    // A reason is held against a printed 43 but not against a printed 0, as another line under the
    // same label may say 0 anyway.
    if (isPrinted) return reason && !name.includes(' 0:') ? `${name} has it, though "${reason}"` : [];
    return reason ? [] : `${name} lacks it`;
  });
  // Comparing the whole list makes one failure name every wrong entry of the page.
  expect(wrong).toEqual([]);
});
