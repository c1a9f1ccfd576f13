// How long a store of many records blocks the screen, and how long it takes to read them back, in a real browser.
// Usage: node tools/measure-store.mjs [projects]
import { createServer } from 'node:http';
import { openBrowser } from './browser.mjs';
import { bundle } from './bundled.mjs';

const count = Number(process.argv[2] ?? 1000);

/** Runs in the page. The records are of the size that one snapshot and a filled-in form leave behind. */
const page = await bundle(`
import { globalVarsForTests } from './src/providers/global-vars/for-tests';
import { createKeyValueStore } from './src/platform/storage';

const readings = (names, value) => Object.fromEntries(Array.from({ length: names }, (_, i) => ['temperature_reading_' + i, value(i)]));
const test = () => ({ testInfo: {
  data: readings(150, (i) => i * 1.37), targets: readings(150, (i) => i / 3),
  source: readings(40, () => 'Calculated'), diagnostics: readings(60, () => ({ type: 'ideal', target_ref: 0, score: 1 })),
} });

const openStore = () => createKeyValueStore({ onDevice: false, system: 'browser' });

window.measure = async (count) => {
  const { globals } = globalVarsForTests({ store: openStore() });
  globals.recordKeeper.release();
  for (let i = 0; i < count; i++) {
    const key = globals.newKey();
    globals.projects[key] = { name: 'Project ' + i, siteKey: key, equipmentKey: key, tests: [test()] };
    globals.sites[key] = { site_name: 'Site ' + i, customer: readings(10, () => 'Ann Example'), location: readings(10, () => '7 Mill Street') };
    globals.equipment[key] = { name: 'System ' + i, targets: readings(60, (i) => i), ...readings(60, () => 'typed text') };
  }
  await globals.storeProjectStructure();

  let longestGap = 0, last = performance.now(), running = true;
  const beat = new MessageChannel();
  beat.port1.onmessage = () => {
    longestGap = Math.max(longestGap, performance.now() - last);
    last = performance.now();
    if (running) beat.port2.postMessage(0);
  };
  const calls = [], gaps = [], wholes = [];
  for (let run = 0; run < 9; run++) {
    await new Promise((resolve) => setTimeout(resolve, 100));
    running = true; longestGap = 0; last = performance.now(); beat.port2.postMessage(0);
    const start = performance.now();
    const stored = globals.storeProjectStructure();
    calls.push(performance.now() - start);
    await stored;
    wholes.push(performance.now() - start);
    running = false; gaps.push(longestGap);
  }
  const megabytes = [globals.projects, globals.equipment, globals.sites].map((map) => JSON.stringify(map).length / 1e6);

  const store = openStore(), start = performance.now();
  await store.get('project_list'); await store.get('equipment_list');
  await globals.lookingglass(await store.get('site_list_secure'));
  const median = (list) => Math.round(list.sort((a, b) => a - b)[list.length >> 1]);
  return { megabytes, call: median(calls), gap: median(gaps), whole: median(wholes), read: Math.round(performance.now() - start) };
};
`);

const server = createServer((request, reply) => {
  const script = request.url === '/page.js';
  reply.setHeader('content-type', script ? 'text/javascript' : 'text/html');
  reply.end(script ? page : '<!doctype html><script type="module" src="page.js"></script>');
});
await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve));

const browser = await openBrowser();
try {
  const tab = await browser.newPage();
  await tab.goto(`http://localhost:${server.address().port}/`);
  await tab.waitForFunction('window.measure');
  const result = await tab.evaluate((projects) => window.measure(projects), count);
  console.log(
    `${count} projects, systems and sites: ${result.megabytes.map((size) => size.toFixed(1)).join(' + ')} MB`,
  );
  console.log(`a store call returns after ${result.call} ms`);
  console.log(
    `the screen is blocked for at most ${result.gap} ms at a time, until all is written after ${result.whole} ms`,
  );
  console.log(`reading everything back takes ${result.read} ms`);
} finally {
  await browser.close();
  server.close();
}
