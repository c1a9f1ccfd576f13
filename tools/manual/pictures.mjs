// node tools/manual/pictures.mjs: takes the manual's pictures from the built app, with simulated instruments.
// First: node tools/build.mjs --configuration production,local
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { serveApp, signIn } from '../open-app.mjs';

const folder = join(import.meta.dirname, 'pictures');
// An existing folder is no error, and pictures of the same name are written over.
mkdirSync(folder, { recursive: true });

const { browser, address, close } = await serveApp();
// Also when a tap finds nothing, so that no server is left behind.
process.on('uncaughtExceptionMonitor', () => void close());
const context = await browser.newContext({ viewport: { width: 390, height: 760 }, deviceScaleFactor: 1.25 });
// Installed before signIn gives the page, so that the app runs on the fake clock from its start
// and runFor can move its timers and dates on.
await context.clock.install();
const page = await signIn(context, address);
page.setDefaultTimeout(10_000);

const screen = page.locator('page-measuring');
const tab = (name) => page.getByRole('tab', { name }).click();
/**
 * A name given as a string matches any button whose name contains it, in any case. Where that
 * would find too many, the calls below pass an anchored pattern such as /^Add$/.
 */
const tap = (name, where = page) => where.getByRole('button', { name }).click();
/**
 * Sends the event by which Cordova reports the back button of a phone.
 */
const back = () => page.evaluate(() => document.dispatchEvent(new Event('backbutton')));

/**
 * Runs a second of the page's time first, so that timers and transitions started by the last tap
 * are through before the picture is taken.
 */
async function take(name) {
  await page.clock.runFor(1000);
  await page.screenshot({ path: join(folder, `${name}.jpg`), type: 'jpeg', quality: 60 });
}

// Instruments

await page.evaluate(() => {
  window.instruments.system.fault = 'Too little refrigerant';
  window.instruments.power('Fieldpiece probes');
  window.instruments.power('Fieldpiece scale');
});
await tab('Toolbox');
await tap(/^Add$/);
await tap('Fieldpiece Products');
await tap('Save', page.locator('page-bt-scan'));
await tap('Back', page.locator('page-new-device'));
// Exact, since a row that says "Activated" would match "Activate" as well.
await page.locator('zv-tool-row').getByText('Activate', { exact: true }).click();
await page.locator('zv-tool-row').getByText('Activated').waitFor();
await take('toolbox');

// A project

await tab('Project');
await page.locator('page-test-modes').getByRole('button', { name: 'A/C System Test' }).click();
await tap('Start Blank');
await page.getByLabel('Project Name').fill('12 Elm Street');
// Takes the focus away, so that the field reports its change and no caret is in the picture.
await page.getByLabel('Project Name').blur();
await take('project');

// Measuring

await tab('Home');
await tap('Outdoor unit', screen);
// Ten seconds of the page's time, for readings to come in before the dials are pictured.
await page.clock.runFor(10_000);
await take('home');
await tap('Outdoor Measurements', screen);
await take('readings');
await back();

// The charge

await tap('Show the trend', screen);
await tap('Show the guided charge', screen);
const centre = screen.locator('zv-message-centre');
/**
 * Waiting for the question keeps the script in step with the app: a tap on Confirm too early could
 * answer the question before. One that doesn't come ends the run after the ten seconds set above.
 */
async function answer(question, button = 'Confirm') {
  await centre.getByText(question).waitFor();
  await tap(button, centre);
}
/**
 * Looks in the whole page, not in the message centre as answer does.
 */
async function enter(field, value) {
  await page.getByPlaceholder(field).fill(value);
  await tap('Submit');
}
// The order is that in which the app asks. An answer given here can decide which question follows,
// so a changed answer may need other lines after it.
await answer('Start Quick Charge');
await answer('Confirm selected refrigerant');
await answer('Choose charge method');
await tap('Subcooling (TXV)');
await answer('Metering device adjustable?', 'No');
await answer('Confirm subcooling target');
await enter('Target Subcooling', '10');
await answer('Confirm nominal airflow');
await answer('Refrigerant already in system?', 'Yes');
await answer('Enter nameplate charge', 'Enter');
await enter('Pounds', '6');
for (const part of ['filters are', 'blower is', 'condenser is']) await answer(`Verify ${part} clean`);
await answer('Blower motor type', 'PSC');
await tap(/^High$/);
await answer('Start the system');
// Moves the page's time on in steps of five seconds until the guide asks for refrigerant, however
// many steps that takes.
while (!(await centre.innerText()).includes('Slowly add')) await page.clock.runFor(5000);
await take('charge');

// Faults, and what is saved

await tap('Show the dials', screen);
// What these probes don't measure.
await page.evaluate(() => {
  const power = { voltage_l1: 230, amperage_l1: 9, voltage_l1_ahu: 230, amperage_l1_ahu: 2 };
  // Merged into the engine's data, so that the values measured by the probes stay beside these.
  Object.assign(window.zelvora.engine.data, { temperature_outdoor_dry_bulb: 95, ...power });
});
// Gives the engine time to calculate with the added values before the flag is tapped.
await page.clock.runFor(5000);
await screen.locator('#diagnostics-flag').click();
await take('faults');
await back();
await tab('Project');
await page.locator('page-special-tests').getByRole('button', { name: 'Measurements' }).click();
await take('measurements');

await close();
