// node tools/measure-projects.mjs [slowdown]: how long the pages of projects take to open, ms of script time on a processor
// slowed down that many times, and how long a utility project takes to be validated.
// The app must have been built: npm run build -- --configuration production,local
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { startCloud } from '../local/cloud/server.mjs';
import { openBrowser } from './browser.mjs';
import { bundled } from './bundled.mjs';

const rate = Number(process.argv[2] ?? 6);
const ROUNDS = 5;
const PORT = 4398;
const root = join(import.meta.dirname, '..');

const { validateProject } = await bundled(`export * from './src/providers/project-template/validate-project';`);
const file = join(root, 'src/assets/project_templates/zuz/VUZOIncomeEligibleProjectTemplate.json');
const tree = JSON.parse(readFileSync(file, 'utf8'));
/**
 * Just enough records for the validation: a project with two empty tests, and no sites or
 * equipment.
 */
const records = { projects: { specialProjectType: 'VUZO IEMF', tests: [{}, {}] }, sites: {}, equipment: {} };
const start = performance.now();
for (let i = 0; i < 1000; i++) validateProject(tree, records);
// A thousand runs took that many ms, so a thousandth of it is the ms of one: 250 ms in all print
// as 0.250.
console.log(`Validation: ${((performance.now() - start) / 1000).toFixed(3)}`);

/**
 * Port 0 lets the system choose a free one, which the app learns from the cloud parameter of its
 * address.
 */
const cloud = await startCloud({ port: 0 });
const server = spawn(process.execPath, [join(root, 'e2e/serve.mjs'), PORT]);
const browser = await openBrowser();
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
const address = `http://localhost:${PORT}/?ionic:animated=false&cloud=${encodeURIComponent(cloud.address)}`;
// The server has only just been spawned. Until it listens, goto rejects, which counts as null
// here, and is tried again after 100 ms.
while (!(await page.goto(address).catch(() => null))) await page.waitForTimeout(100);
await page.getByText('No Thanks, Just Start Using').click();
await page.getByPlaceholder('Email').fill('everything@example.com');
await page.getByPlaceholder('Password').fill('zelvora');
await page.getByRole('button', { name: 'Login' }).click();
await page.getByRole('button', { name: 'I Understand and Accept' }).click();
await page.getByRole('tab', { name: 'Project' }).click();
await page.getByRole('button', { name: 'Dozevuz Arezozizave' }).click();
await page.getByRole('button', { name: 'Start Blank' }).click();
const hub = page.locator('page-special-tests .zv-form');
await hub.waitFor();

const devtools = await page.context().newCDPSession(page);
await devtools.send('Performance.enable');
// Slowed down only now, so that signing in and making the project run at full speed.
await devtools.send('Emulation.setCPUThrottlingRate', { rate });
/**
 * A running total in seconds, made ms. Only the difference of two calls says something, and time
 * spent waiting adds nothing to it.
 */
const scriptTime = async () => {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'ScriptDuration').value * 1000;
};

const times = [];
for (let round = 0; round < ROUNDS; round++) {
  // Kept while the hub is closed, and set again before it is reopened, so that each round opens
  // the same project.
  const key = await page.evaluate(() => window.zelvora.vars.activeProject);
  await page.evaluate(() => window.zelvora.vars.popSpecialTestsFunction(true));
  // The old hub must be gone, or the wait after reopening would find it and end at once.
  await hub.waitFor({ state: 'detached' });
  // Lets the work of closing end before the first reading, so that it isn't counted as opening.
  await page.waitForTimeout(500);
  const before = await scriptTime();
  await page.evaluate((project) => {
    window.zelvora.vars.activeProject = project;
    window.zelvora.vars.returnToTestListFunction();
  }, key);
  await hub.waitFor();
  // Script that runs shortly after the form appears belongs to the opening too.
  await page.waitForTimeout(300);
  times.push((await scriptTime()) - before);
}
console.log(`Project hub: ${times.map((time) => time.toFixed(0)).join(', ')}`);

await browser.close();
server.kill();
await cloud.close();
