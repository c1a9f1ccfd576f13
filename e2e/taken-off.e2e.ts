/*
 * Runs two complete system tests in the browser, an air conditioner and a gas furnace, and takes
 * each instrument away once its readings are submitted. Both follow one path: switch on simulated
 * instruments, activate or connect them in the toolbox, start a project, submit one group of
 * readings after another, then save. The stored data and the text of the PDF that come back must
 * still hold the values from the time of submission. Waiting is done by running a fake clock
 * forward, which has to be installed before the app starts.
 */
import type { Locator, Page } from '@playwright/test';
import type { Attached, Place } from '../local/instruments/places';
import { expect, test, type App } from './app';
import type { Phone } from './phone';
import type {} from '../src/main.local';

/** The page on top of the chosen tab. */
const top = (page: Page): Locator =>
  page.locator('[data-chosen-tab] > ion-nav > .ion-page:not(.ion-page-hidden)').last();

/** The simulation goes by the page's clock, too. */
const pass = (page: Page, seconds: number) => page.clock.runFor(seconds * 1000);
/** After this, an instrument shows nothing any more of where it was before. */
const SETTLED = 100;

/**
 * The instruments move one after the other, and the clock runs once at the end, for 100 simulated
 * seconds. Without that wait the next group could still take in a value from the former place.
 */
async function put(page: Page, place: Place, ...instruments: Attached[]): Promise<void> {
  for (const what of instruments)
    await page.evaluate(([what, place]) => window.instruments!.put(what, place), [what, place] as const);
  await pass(page, SETTLED);
}

/** Saves the probes that are on in the toolbox, and has them read. */
async function activateProbes(app: App): Promise<void> {
  // The probes must be powered before this, or there is nothing to save.
  const { page } = app;
  await app.saveFieldpiece();
  const tool = page.locator('zv-tool-row').filter({ hasText: 'Fieldpiece' });
  await tool.getByText('Activate', { exact: true }).click();
  // Holds the caller back until the row reports the activation, so that no project starts earlier.
  await expect(tool).toContainText('Activated');
}

/**
 * Goes on from the toolbox. Adding and connecting are separate steps: the scan only makes a row
 * for the analyzer, and the Disconnect button on that row shows that the link is up.
 */
async function connectAnalyzer(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await page.locator('page-new-device').getByRole('button', { name: 'Caldrix Combustion Analyzer' }).click();
  await page.locator('page-bt-scan').getByRole('button', { name: 'Caldrix' }).click();
  // The scan page goes away by itself after the choice. Back is pressed on the page below it, so
  // it has to be gone first.
  await expect(page.locator('page-bt-scan')).toHaveCount(0);
  await page.locator('page-new-device').getByRole('button', { name: 'Back' }).click();
  const tool = page.locator('zv-tool-row').filter({ hasText: 'Caldrix' });
  // Without exact, the text would match as a part of a word and in either case, and so would also
  // find "Disconnect".
  await tool.getByText('Connect', { exact: true }).click();
  await expect(tool.getByRole('button', { name: 'Disconnect' })).toBeVisible();
}

/**
 * A plain string matches anywhere in the button's name, while a pattern can be tied to its
 * beginning, as the air conditioner test does. It ends on the page with Save Data, which is where
 * submit and save begin.
 */
async function startProject(page: Page, name: string | RegExp): Promise<void> {
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await top(page).getByRole('button', { name: 'Measurements' }).click();
  await expect(top(page).getByRole('button', { name: 'Save Data' })).toBeVisible();
}

/** Measures a group of readings, and submits it once it shows this one. */
async function submit(page: Page, group: string, shown: string, begin?: (form: Locator) => Promise<unknown>) {
  await top(page).getByRole('button', { name: group }).click();
  // A locator is looked up anew at each use, so this means whatever page is on top at that moment.
  // The check for a Submit button below makes sure that the group's page has come up.
  const form = top(page);
  await expect(form.getByRole('button', { name: 'Submit' }).last()).toBeVisible();
  // For groups that need a button pressed or more time before they show a reading. It runs once
  // the form is open and before the 30 seconds, so a group begun with 120 seconds gets 150 in all.
  await begin?.(form);
  await pass(page, 30);
  // Nothing is submitted before the expected reading stands in the form; a wrong or late reading
  // fails here and not in the report.
  await expect(form).toContainText(shown);
  await form.getByRole('button', { name: 'Submit' }).last().click();
  await expect(top(page).getByRole('button', { name: 'Save Data' })).toBeVisible();
}

/** The texts of a PDF, one after the other. It names the letter of each glyph. */
function textOf(pdf: Buffer): string {
  // Latin-1 turns each byte into one character, so the binary parts do no harm. The patterns below
  // find text only where the PDF's streams are not compressed.
  const source = pdf.toString('latin1');
  // A line such as <0024><0041> says that glyph 0024 is the letter with code 0041, an "A".
  const letters = new Map([...source.matchAll(/^<(\w{4})><(\w{4})>$/gm)].map(([, glyph, code]) => [glyph, code]));
  // Four hex digits make one glyph. One without an entry parses to NaN and becomes the character
  // of code 0, so it spoils a comparison but throws nothing.
  const read = (glyphs: string) =>
    glyphs.replace(/.{4}/g, (glyph) => String.fromCharCode(parseInt(letters.get(glyph) ?? '', 16)));
  // Pieces are joined by a blank in the order they are drawn, so an expected line may run over
  // several of them.
  return [...source.matchAll(/<(\w+)> Tj/g)].map(([, glyphs]) => read(glyphs)).join(' ');
}

/** Saves the test, and gives what it holds and what its report says. */
async function save(page: Page, phone: Phone) {
  await top(page).getByRole('button', { name: 'Save Data' }).click();
  const saved = page.getByRole('alertdialog');
  await expect(saved).toContainText('Measurements Saved');
  await saved.getByRole('button', { name: 'View' }).click();
  // The test just saved is the last one of the project.
  const data = await page.evaluate(() => window.zelvora!.vars.projectOf()!.tests!.at(-1)!.testInfo!['data']);
  await top(page).getByRole('button', { name: 'Share' }).click();
  // Listening begins before the PDF is asked for, so that the call to open it can't be missed. The
  // file is read before goOn lets that call proceed.
  const opened = phone.asked('FileOpener.open');
  await page.getByRole('button', { name: 'Export as PDF' }).click();
  await page.getByRole('button', { name: 'Generate PDF' }).click();
  const { options, goOn } = await opened;
  const report = textOf(phone.files.get(options['filePath'])!);
  goOn();
  return { data, report };
}

test.beforeEach(async ({ app, page }) => {
  // Timers that the app sets before the clock is installed would not follow it.
  await page.clock.install();
  await app.start();
});

test('the report of an air conditioner says what was submitted, though all instruments are off when it is saved', async ({
  app,
  page,
  phone,
}) => {
  await page.evaluate(() => {
    const { world } = window.instruments!;
    for (const id of ['FP-MANIFOLD', 'FP-AIR-RETURN', 'FP-AIR-SUPPLY']) world.power(id, true);
  });
  await activateProbes(app);
  await startProject(page, /^A\/C System Test/);

  // The app calls no system stable sooner.
  const stabilise = () => pass(page, 120);
  await submit(page, 'Outdoor Measurements', '391.7', stabilise);
  // The air probes stay on, as the indoor group still needs them.
  await put(page, 'taken off', 'Gauges', 'Pipe clamps', 'Outdoor probe');
  await submit(page, 'Indoor Measurements', '88.0', stabilise);
  await put(page, 'taken off', 'Air probes');
  for (const group of ['Outdoor Measurements', 'Indoor Measurements'])
    await expect(top(page).getByRole('button', { name: `Complete ${group}` })).toBeVisible();

  const { data, report } = await save(page, phone);
  expect(data).toMatchObject({
    pressure_evaporator: 118.5,
    pressure_condenser: 391.7,
    temperature_suction_line_condenser: 50.1,
    temperature_liquid_line: 104.9,
    temperature_outdoor_dry_bulb: 95,
    temperature_entering_dry_bulb: 75,
    temperature_leaving_dry_bulb: 55,
    relative_humidity_leaving: 88,
  });
  // Derived values are checked, too. Superheat is the suction line less the boiling point, 50.1 -
  // 39.9 = 10.2 by the printed figures; rounding explains the 10.1. 10,329 Btu/h divided by 12,000
  // is 0.86, printed as 0.9 tons.
  for (const line of [
    'Low Pressure (PSIG/°F): 118.5 / 39.9',
    'High Pressure (PSIG/°F): 391.7 / 115.0',
    'Outdoor Air Temp (°F): 95.0',
    'Superheat (°F): 10.1',
    'Subcooling (°F): 10.0',
    'Return Temp (°F): 75.0',
    'Supply Temp (°F): 55.0',
    'Actual: 0.9 Tons / 10,329 Btu/h',
    'System Stability: Stable',
  ])
    expect(report).toContain(line);
});

test('the report of a furnace says what was submitted, though the analyzer and the probes have come off since', async ({
  app,
  page,
  phone,
}) => {
  await page.evaluate(() => {
    const { power, system, world } = window.instruments!;
    system.vanAir = 41;
    // These two temperatures come back at the end as return and supply air.
    Object.assign(system.fixed, { returnAir: 66, supplyAir: 118 });
    for (const id of ['FP-AIR-RETURN', 'FP-AIR-SUPPLY']) world.power(id, true);
    power('Caldrix analyzer');
  });
  await activateProbes(app);
  await connectAnalyzer(page);
  await startProject(page, 'Gas Furnace Test');
  // Gives a begin step for submit. The row counts from 0 among the buttons of that name on the
  // form.
  const press = (name: string, row: number) => (form: Locator) => form.getByRole('button', { name }).nth(row).click();

  await submit(page, 'Ambient CO Test & Inspection', '9', press('Activate', 0));
  // The ambient CO of 9 ppm is submitted before the probe goes into the flue, where it reads 24.
  await put(page, 'in the flue', 'Analyzer probe');
  await submit(page, 'Pressure Measurements', '3.50', press('Activate', 1));
  await put(page, 'taken off', 'Analyzer hose');
  await submit(page, 'Combustion Measurements', '347.4', press('Start Analyzer', 0));
  await put(page, 'taken off', 'Analyzer probe');
  await submit(page, 'Temperature Measurements', '118.0');
  await put(page, 'taken off', 'Air probes');

  const { data, report } = await save(page, phone);
  // A precision of 0 allows a difference below 0.5, and one of -1 a difference below 5, so a stack
  // temperature from about 342.4 to 352.4 passes.
  expect(data).toMatchObject({
    co_ambient: 9,
    pressure_manifold: 3.5,
    co: 24,
    // The last reading may have been taken while the probe began to move.
    o2: expect.closeTo(6.8, 0),
    temperature_stack: expect.closeTo(347.4, -1),
    efficiency_ncv: 92.4,
    temperature_supply: 118,
    temperature_return: 66,
  });
  // The lines for O2 and stack temperature are cut short because these two may vary a little: "6."
  // also takes 6.7, and "34" also takes 346.9.
  for (const line of [
    'Ambient CO (ppm): 9',
    'CO (ppm): 24 O2 (%): 6.',
    'Stack Temperature (°F): 34',
    'Efficiency, Net (%): 92.4',
    'Manifold Press.: 3.50',
    'Return Air (°F): 66.0',
    'Supply Air (°F): 118.0',
  ])
    expect(report).toContain(line);
});
