// node tools/measure-report.mjs [photos]: how much memory a report with that many photos takes at its highest, and how long
// it is in the making. The app must have been built: npm run build -- --configuration production,local
import { readFileSync } from 'node:fs';
import { serveApp, signIn } from './open-app.mjs';

const photos = Number(process.argv[2] ?? 500);
const app = await serveApp();

/** MB of all processes of the browser, whichever of them holds a photo. */
function memory(processes) {
  return processes.reduce((sum, { id }) => {
    try {
      return sum + Number(/^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${id}/smaps_rollup`, 'utf8'))[1]) / 1000;
    } catch {
      return sum;
    }
  }, 0);
}

/** Runs in the page: a project of one test, whose system has that many photos of a camera's size. */
async function addPhotos(count) {
  const { vars, engine, navigation } = window.zelvora;
  const canvas = Object.assign(document.createElement('canvas'), { width: 1600, height: 1200 });
  const context = canvas.getContext('2d');
  for (let i = 0; i < 6000; i++) {
    context.fillStyle = `hsl(${(i * 47) % 360} 60% ${20 + ((i * 31) % 60)}%)`;
    context.fillRect((i * 613) % 1600, (i * 389) % 1200, 20 + (i % 60), 10 + (i % 35));
  }
  const picture = await new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.9));
  const files = await new Promise((resolve, reject) => {
    const opening = indexedDB.open('zelvora-files');
    opening.onupgradeneeded = () => opening.result.createObjectStore('files');
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = reject;
  });
  const writing = files.transaction('files', 'readwrite');
  for (let i = 0; i < count; i++) writing.objectStore('files').put(picture, `data/photo${i}.jpg`);
  await new Promise((resolve) => (writing.oncomplete = resolve));
  files.close();
  const saved = new Promise((resolve) => engine.save.subscribe(resolve));
  const key = vars.newKey();
  const photo = (_, i) => ({ tag: 'roof', section: 'roof', aspect_ratio: 4 / 3, file_name: `photo${i}.jpg` });
  vars.projects[key] = { name: 'Roof', siteKey: key, equipmentKey: key, tests: [], show_photo_documentation: true };
  vars.projects[key].photo_documentation_submitted = true;
  vars.sites[key] = { site_name: 'Mill' };
  vars.equipment[key] = {
    name: 'Unit',
    photos: { roof: { name: 'Roof', hasNotes: false, notes: null, photos: Array.from({ length: count }, photo) } },
  };
  vars.activeProject = key;
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  await saved;
  await navigation.push('ProjectPage', { project: key });
  return picture.size;
}

try {
  const context = await app.browser.newContext({ viewport: { width: 390, height: 844 }, acceptDownloads: true });
  const page = await signIn(context, app.address);
  const size = await page.evaluate(addPhotos, photos);
  console.log(`${photos} photos of ${(size / 1000).toFixed(0)} kB`);
  const devtools = await app.browser.newBrowserCDPSession();
  /** MB above what the app takes at rest, of the page and of the whole browser, and s. */
  async function cost(name, work) {
    await page.waitForTimeout(3000);
    const { processInfo } = await devtools.send('SystemInfo.getProcessInfo');
    const pages = processInfo.filter(({ type }) => type === 'renderer');
    const now = () => [memory(pages), memory(processInfo)];
    const still = now();
    const highest = [...still];
    const watch = setInterval(() => now().forEach((mb, at) => (highest[at] = Math.max(highest[at], mb))), 50);
    const start = performance.now();
    await work();
    const time = (performance.now() - start) / 1000;
    clearInterval(watch);
    const [ofPage, all] = highest.map((mb, at) => (mb - still[at]).toFixed(0));
    console.log(`${name}: the page takes up to ${ofPage} MB more, the browser ${all} MB; ${time.toFixed(1)} s`);
  }
  const shown = page.locator('page-project').last();
  await cost('photo report', async () => {
    const report = context.waitForEvent('page', { timeout: 600_000 });
    await shown.getByRole('button', { name: 'Photo Documentation' }).first().click();
    await (await report).close();
  });
  await shown.getByText('A/C System Snapshot').first().click();
  const result = page.locator('page-voztest');
  await cost('system report', async () => {
    await result.getByRole('button', { name: 'Share' }).click();
    const report = page.waitForEvent('download', { timeout: 600_000 });
    await page.getByRole('button', { name: 'Export as PDF' }).click();
    const file = await (await report).path();
    console.log(`  ${(readFileSync(file).length / 1e6).toFixed(0)} MB of PDF`);
  });
} finally {
  await app.close();
}
