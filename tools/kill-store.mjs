// node tools/kill-store.mjs [kills]: ends the app at random moments while it stores snapshots and edits, and while it takes
// over lists of the older layouts. Whatever was announced as saved must be there after each of them. The app must have
// been built: npm run build -- --configuration production,local
import { serveApp, signIn } from './open-app.mjs';

const kills = Number(process.argv[2] ?? 200);
const AT_ONCE = 4;
const app = await serveApp();
const lost = [];
let done = 0;

/** The older layouts, as a script in the page writes them into an empty installation. */
const LAYOUTS = ['lists', 'oldest'];

async function end(page) {
  const crashed = page.waitForEvent('crash');
  const devtools = await page.context().newCDPSession(page);
  const crash = () => void devtools.send('Page.crash').catch(() => undefined);
  crash();
  // While a page loads, the order to crash may get lost.
  const again = setInterval(crash, 1000);
  await crashed.finally(() => clearInterval(again));
  await page.close();
}

/** Every test and the name of the newest unit, once the app has read all. */
async function stored(page) {
  const started = () => window.zelvora?.vars.recordsReady && document.querySelector('#bottomGrid button');
  await page.waitForFunction(started).catch(async () => {
    const state = await page.evaluate(() => `${window.zelvora?.vars.recordsReady} ${document.body.innerText}`);
    throw new Error(`The app does not start: ${state}`);
  });
  return page.evaluate(async () => {
    const { vars } = window.zelvora;
    await vars.recordKeeper.records.complete;
    const tests = Object.values(vars.projects).flatMap(({ tests }) => (tests ?? []).map(({ test_id }) => test_id));
    const broken = Object.values(vars.projects).filter(
      (one) => !vars.sites[one.siteKey] || !vars.equipment[one.equipmentKey],
    );
    return { tests, unit: vars.equipment.unit?.name ?? 0, broken: broken.length };
  });
}

/** Runs in the page: puts lists of an older layout in the place of the present ones. */
async function becomeOlder({ layout, ids }) {
  const test = (test_id) => ({ test_id, testInfo: { notes: test_id.repeat(600) } });
  const projects = {};
  const sites = {};
  const equipment = {};
  const oldest = layout !== 'lists';
  ids.forEach((id, i) => {
    const key = `Project${String(i).padStart(7, '0')}`;
    projects[key] = { name: key, tests: [test(id)], ...(oldest ? {} : { siteKey: key, equipmentKey: key }) };
    sites[key] = { site_name: key, location: { address: `${i} Mill Street` } };
    equipment[key] = { name: key, ...(oldest ? { projectKey: key, siteKey: key } : {}) };
  });
  const values = { project_list: projects, site_list: sites, equipment_list: equipment, data_restructured: !oldest };
  const database = await new Promise((resolve) => {
    const request = indexedDB.open('zelvora');
    request.onsuccess = () => resolve(request.result);
  });
  const transaction = database.transaction('values', 'readwrite');
  const store = transaction.objectStore('values');
  store.delete(IDBKeyRange.bound('record', 'record\uffff'));
  for (const key of ['data_restructured', 'project_active', 'lists_taken_over']) store.delete(key);
  for (const [key, value] of Object.entries(values)) store.put(JSON.stringify(value), key);
  await new Promise((resolve) => (transaction.oncomplete = resolve));
  database.close();
}

/** Runs in the page: stores one thing after the other, and says what the app has announced. */
function work(unit) {
  const { vars, engine } = window.zelvora;
  vars.equipment.unit ??= {};
  const snapshot = async () => {
    const saved = new Promise((resolve) => engine.save.subscribe(resolve));
    engine.takeSnapshot('A/C System Snapshot', 'Open');
    const { test_id } = engine.savedTest;
    await saved;
    await window.announce({ test: test_id });
    void snapshot();
  };
  const edit = async (number) => {
    vars.equipment.unit.name = number;
    if (await vars.storeProjectStructure()) await window.announce({ unit: number });
    setTimeout(() => void edit(number + 1), Math.random() * 30);
  };
  void snapshot();
  void edit(unit + 1);
}

async function kill() {
  const context = await app.browser.newContext({ viewport: { width: 390, height: 844 } });
  const announced = { tests: new Set(), unit: 0 };
  await context.exposeFunction('announce', ({ test, unit }) => {
    if (test) announced.tests.add(test);
    if (unit) announced.unit = unit;
  });
  let page = await signIn(context, app.address);
  let what = 'saving';
  while (done < kills) {
    const number = ++done;
    if (number % 4 === 0) {
      // An installation that still has the older lists.
      what = LAYOUTS[(number / 4) % LAYOUTS.length];
      announced.tests = new Set(Array.from({ length: 300 }, (_, i) => `${what}-${number}-${i}`));
      announced.unit = 0;
      await page.goto(new URL('assets/json/refrigerants.json', app.address).href);
      await page.evaluate(becomeOlder, { layout: what, ids: [...announced.tests] });
      void page.goto(app.address).catch(() => undefined);
      await new Promise((resolve) => setTimeout(resolve, Math.random() * 4000));
    } else {
      what = what.replace(/^(after )?/, 'after ');
      await page.evaluate(work, announced.unit);
      await new Promise((resolve) => setTimeout(resolve, Math.random() * 1500));
    }
    await end(page);
    page = await context.newPage();
    await page.goto(app.address);
    const found = await stored(page);
    const tests = new Set(found.tests);
    const missing = [...announced.tests].filter((test) => !tests.has(test)).length;
    const double = found.tests.length - tests.size;
    if (missing || double || found.broken || found.unit < announced.unit) {
      lost.push(number);
      console.log(
        `kill ${number} (${what}): ${missing} tests lost, ${double} twice, ${found.broken} broken projects, unit ${found.unit} of ${announced.unit}`,
      );
    }
    announced.tests = tests;
    announced.unit = found.unit;
    if (number % 20 === 0) console.log(`${number} kills`);
  }
  await context.close();
}

try {
  await Promise.all(Array.from({ length: AT_ONCE }, kill));
  console.log(`${kills} kills, ${lost.length} of them lost something`);
} finally {
  await app.close();
}
process.exit(lost.length ? 1 : 0);
