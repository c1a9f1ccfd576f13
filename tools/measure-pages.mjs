// node tools/measure-pages.mjs [rounds]: how long the app keeps a phone's main thread busy, beside an empty app of the
// same frameworks that is measured in the same run. Only the ratios can be compared between machines and days. Build
// first: npm run build -- --configuration production,local; then the same with production,empty
import { median, openPair } from './measure-pair.mjs';

const ROUNDS = Number(process.argv[2] ?? 5);
/** How many times slower than this machine. */
const [PHONE, SLOW_PHONE] = [4, 6];
const SECONDS = 20;
/** ms that a page may take at most. */
const LONGEST = 100;

const PAGES = [
  'VOZModal',
  'VozModalSubpageNominalAirflowPage',
  'VozModalSubpageMeteringDevicePage',
  'VozModalSubpageEfficiencyPage',
  'VozModalSubpageDiagnosticsPage',
  'VozModalSubpagePerformanceCalculationsPage',
  'VozModalSubpageWeatherConditionsPage',
  'VozModalSubpageIndoorMeasurementsPage',
  'VozModalSubpageOutdoorMeasurementsPage',
  'VozModalSubpageElectricalMeasurementsPage',
  'VozModalSubpageSystemInformationPage',
  'VozModalSubpageModelAndSerialsPage',
  'EquipmentSystemProfileModal',
  'SiteCustomerModal',
  'SiteBuildModal',
  'SiteUtilityModal',
  'VOZSettingsPage',
  'ActiveModePage',
  'AboutPage',
  'LumetraStreamPage',
  'DevicesPage',
  'ProbeManagerPage',
];

const { app, empty, close } = await openPair();
const { page } = app;
const button = (name, place = page) => place.getByRole('button', { name, exact: true });
const rows = [];
const add = (what, slower, ours, theirs) =>
  rows.push({
    what,
    ms: Math.round(ours * slower),
    'empty, ms': Math.round(theirs * slower),
    times: Number((ours / theirs).toFixed(2)),
  });

// The start, in turns.
const starts = [];
for (let round = 0; round <= ROUNDS; round++)
  starts.push([await app.start('#bottomGrid button'), await empty.start('#reading')]);
const [dials, reading] = [0, 1].map((side) => median(starts.slice(1).map((start) => start[side])));
add('start to the dials', 1, dials, reading);

// Readings, beside a single number that changes every second.
const perSecond = async (measured) =>
  (await measured.busy(() => measured.page.waitForTimeout(SECONDS * 1000))) / SECONDS;
const number = await perSecond(empty);
async function demo(name) {
  await button('Settings').click();
  await page.getByRole('button', { name }).first().click();
  await page.locator('ion-modal').waitFor({ state: 'detached' });
  await button('Outdoor unit').click();
  // Until the pages that are loaded ahead have come.
  await page.waitForTimeout(5000);
}
await demo('Demo playback');
add('a second of playback, on the dials', SLOW_PHONE, await perSecond(app), number);
await demo('A/C Normal Operation');

await page.getByRole('tab', { name: 'Toolbox' }).click();
await page.evaluate(() => window.instruments.power('Fieldpiece probes'));
await button('Add').click();
await button('Fieldpiece Products').click();
await page.locator('page-bt-scan').getByRole('button', { name: 'Save' }).click();
await page.locator('page-bt-scan').waitFor({ state: 'detached' });
await button('Back', page.locator('page-new-device')).click();
await page.locator('zv-tool-row').getByText('Activate', { exact: true }).click();
await page.getByRole('tab', { name: 'Home' }).click();
await page.waitForTimeout(2000);
add('a second with probes, on the dials', SLOW_PHONE, await perSecond(app), number);
await page.evaluate(() => window.instruments.power('Fieldpiece probes', false));
// The app says that the probes are lost.
await page.locator('ion-alert').getByRole('button').last().click();
await page.locator('ion-alert').waitFor({ state: 'detached' });

// Pages, beside an empty one.
const times = async (measured, target) => {
  const all = [];
  for (let round = 0; round <= ROUNDS; round++) all.push(await measured.open(target));
  return [all[0], median(all.slice(1))];
};
const [firstEmpty, emptyPage] = await times(empty, '#open');
let slow = 0;
async function addPage(what, target) {
  const [first, later] = await times(app, target);
  add(`${what}, first time`, PHONE, first, firstEmpty);
  add(what, PHONE, later, emptyPage);
  if (later * PHONE > LONGEST) slow++;
}
await addPage('detail card', '#bottomGrid button');
await addPage('refrigerants', '#refrigerant-header button');
for (const name of PAGES) await addPage(name, { name, params: { position: 'list' } });

console.table(rows);
console.log(`${slow} of ${PAGES.length + 2} pages take over ${LONGEST} ms to open`);
await close();
