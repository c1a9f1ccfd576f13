// node tools/measure-pages.mjs [rounds]: what the app takes of a phone's processor, beside an empty app of the same
// frameworks that is measured in the same run. Only the ratios can be compared between machines and days. Build first:
// ng build --configuration production,local && ng build --configuration production,empty
import { openPair, median } from './measure-pair.mjs';

const ROUNDS = Number(process.argv[2] ?? 5);
const [PHONE, SLOW_PHONE] = [4, 6];
const READINGS = 8;

const { app, empty, close } = await openPair();
const rows = [];
const add = (what, ours, theirs) =>
  rows.push({ '': what, ms: Math.round(ours), 'empty, ms': Math.round(theirs), times: (ours / theirs).toFixed(1) });

// Start, from the address to the first page's content.
const starts = { app: [], empty: [] };
for (let round = 0; round < ROUNDS + 1; round++) {
  starts.app.push(await app.start('#bottomGrid button'));
  starts.empty.push(await empty.start('#reading'));
}
add('start to the dials', median(starts.app.slice(1)), median(starts.empty.slice(1)));

// Readings: a number that changes every second, and the whole measuring screen.
await empty.slowDown(SLOW_PHONE);
await app.slowDown(SLOW_PHONE);
const number = (await empty.busy(() => empty.page.waitForTimeout(READINGS * 1000))) / READINGS;
const reading = async (what, begin, end) => {
  await app.page.evaluate(begin);
  await app.page.waitForTimeout(2000);
  add(what, (await app.busy(() => app.page.waitForTimeout(READINGS * 1000))) / READINGS, number);
  await app.page.evaluate(end);
};
const demo = (set) => `zelvora.vars.toolboxData = '${set}'; zelvora.engine.functionForDidEnter()`;
await app.page.evaluate(`zelvora.engine.changeGaugeView('outdoor')`);
await reading('a reading of the playback, on the dials', demo('playback'), demo('reset'));
await reading(
  'a second with Fieldpiece probes, on the dials',
  `instruments.power('Fieldpiece probes', true)`,
  `instruments.power('Fieldpiece probes', false)`,
);
await app.page.evaluate(demo('default'));

// Pages, each opened several times; the first time counts by itself.
await empty.slowDown(PHONE);
await app.slowDown(PHONE);
const openings = [];
for (let round = 0; round < ROUNDS; round++) openings.push(await empty.open('#open', '#close'));
const emptyPage = median(openings.slice(1));

const byName = (name, params) => ({ name, params });
const PAGES = [
  ['detail card', '#bottomGrid button'],
  ['refrigerants', byName('VozModalSubpageRefrigerantsPage')],
  ['list of measurements', byName('VOZModal', { position: 'list' })],
  ...[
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
  ].map((name) => [name, byName(name)]),
];
const slow = [];
for (const [what, target] of PAGES) {
  const times = [];
  for (let round = 0; round < ROUNDS; round++)
    times.push(await app.open(target, 'page-not-built-yet, .ion-page ion-content'));
  add(`${what}, the first time`, times[0], openings[0]);
  add(what, median(times.slice(1)), emptyPage);
  if (median(times.slice(1)) > 100) slow.push(what);
}
console.table(rows);
console.log(
  `${slow.length} of ${PAGES.length} pages take over 100 ms to open; an empty one takes ${emptyPage.toFixed(0)}.`,
);
await close();
