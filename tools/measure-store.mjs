// node tools/measure-store.mjs [projects] [slowdown]: what years of records cost at the start and at each save, beside a
// new installation with ten. Both are measured in turn, so that the ratios hold on a busy machine too. The app must have
// been built: npm run build -- --configuration production,local
import { existsSync, readFileSync } from 'node:fs';
import { addProjects, restart, serveApp, signIn } from './open-app.mjs';

const many = Number(process.argv[2] ?? 2000);
const slowdown = Number(process.argv[3] ?? 1);
const ROUNDS = 9;
/** Added between two starts: more would not fit into a page's memory. */
const AT_ONCE = 250;

/** The least of several times: other work on the machine only makes them longer. */
const quickest = (values) => Math.min(...values);
const median = (values) => [...values].sort((a, b) => a - b)[values.length >> 1];
const app = await serveApp();

async function installation(count) {
  const context = await app.browser.newContext({ viewport: { width: 390, height: 844 } });
  // Counts what reaches the database.
  await context.addInitScript(() => {
    window.written = 0;
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (text, key) {
      window.written += String(text).length;
      return put.call(this, text, key);
    };
  });
  const page = await signIn(context, app.address);
  for (let made = 0; made < count; made += AT_ONCE) {
    await addProjects(page, Math.min(AT_ONCE, count - made));
    await restart(page, app.address);
  }
  const devtools = await context.newCDPSession(page);
  await devtools.send('Performance.enable');
  if (slowdown > 1) await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  return { count, page, devtools, starts: [], snapshots: [], edits: [] };
}

async function taskTime({ devtools }) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'TaskDuration').value * 1000;
}

/** ms of the main thread and kB written until the work is stored, beside the same time without it. */
async function cost(one, work) {
  const { page } = one;
  const idle = async () => {
    const before = await taskTime(one);
    await page.waitForTimeout(500);
    return (await taskTime(one)) - before;
  };
  const still = await idle();
  const [before, written] = [await taskTime(one), await page.evaluate(() => window.written)];
  const { call, whole } = await page.evaluate(work);
  await page.waitForTimeout(Math.max(0, 500 - whole));
  const thread = (await taskTime(one)) - before - still;
  return { thread, call, whole, kB: ((await page.evaluate(() => window.written)) - written) / 1000 };
}

/** Runs in the page. */
async function snapshot() {
  const { engine } = window.zelvora;
  const saved = new Promise((resolve) => engine.save.subscribe(resolve));
  const start = performance.now();
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  const call = performance.now() - start;
  await saved;
  return { call, whole: performance.now() - start };
}

/** Runs in the page. */
async function changedUnit() {
  const { vars } = window.zelvora;
  vars.equipmentOf().name = `Unit ${Math.random()}`;
  const start = performance.now();
  const stored = vars.storeProjectStructure();
  const call = performance.now() - start;
  await stored;
  return { call, whole: performance.now() - start };
}

async function memory({ devtools, page }) {
  await page.waitForTimeout(1000);
  await devtools.send('HeapProfiler.collectGarbage');
  const { metrics } = await devtools.send('Performance.getMetrics');
  const heap = metrics.find(({ name }) => name === 'JSHeapUsedSize').value / 1e6;
  const browser = await app.browser.newBrowserCDPSession();
  const { processInfo } = await browser.send('SystemInfo.getProcessInfo');
  const resident = processInfo
    .filter(({ type, id }) => type === 'renderer' && existsSync(`/proc/${id}/status`))
    .map(({ id }) => Number(/VmRSS:\s+(\d+)/.exec(readFileSync(`/proc/${id}/status`, 'utf8'))[1]) / 1000);
  return { heap, resident: Math.max(0, ...resident) };
}

try {
  const [few, years] = [await installation(10), await installation(many)];
  // The browser keeps compiled scripts after some starts.
  for (let round = 0; round < 4; round++) for (const one of [few, years]) await restart(one.page, app.address);
  for (let round = 0; round < ROUNDS; round++)
    for (const one of round % 2 ? [few, years] : [years, few]) one.starts.push(await restart(one.page, app.address));
  for (let round = 0; round < ROUNDS; round++)
    for (const one of [few, years]) {
      one.snapshots.push(await cost(one, snapshot));
      one.edits.push(await cost(one, changedUnit));
    }
  for (const { count, starts } of [few, years])
    console.log(`${count} projects: ${quickest(starts).toFixed(0)} ms from the start to the dials`);
  console.log(`  ratio ${(quickest(years.starts) / quickest(few.starts)).toFixed(2)}`);
  for (const one of [few, years])
    for (const [name, runs] of [
      ['a snapshot', one.snapshots],
      ['a changed unit', one.edits],
    ]) {
      const [thread, call, whole, kB] = ['thread', 'call', 'whole', 'kB'].map((key) =>
        median(runs.map((run) => run[key])),
      );
      console.log(
        `${one.count} projects, ${name}: ${thread.toFixed(0)} ms of the main thread, ${call.toFixed(0)} of them at once; ` +
          `stored after ${whole.toFixed(0)} ms; ${kB.toFixed(0)} kB written`,
      );
    }
  await years.page.evaluate(() => {
    const { projects, sites, equipment } = window.zelvora.vars;
    return [projects, sites, equipment].map((map) => Object.values(map).filter(({ name }) => name).length);
  });
  const afterwards = [];
  for (let round = 0; round < ROUNDS; round++) afterwards.push(await cost(years, changedUnit));
  const [thread, whole] = ['thread', 'whole'].map((key) => median(afterwards.map((run) => run[key])));
  console.log(
    `once every list has been looked at, a changed unit costs ${thread.toFixed(0)} ms, and is stored after ${whole.toFixed(0)} ms`,
  );
  const { heap, resident } = await memory(years);
  console.log(`${many} projects: ${heap.toFixed(0)} MB of script memory, ${resident.toFixed(0)} MB of the whole page`);
} finally {
  await app.close();
}
