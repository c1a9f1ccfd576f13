// Opens the built app beside a local cloud, for scripts that measure it; not run by itself.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { startCloud } from '../local/cloud/server.mjs';
import { openBrowser } from './browser.mjs';

/** The built app, served beside a local cloud: npm run build -- --configuration production,local */
export async function serveApp() {
  const port = 20_000 + (process.pid % 10_000);
  const cloud = await startCloud({ port: 0 });
  const server = spawn(process.execPath, [join(import.meta.dirname, '../e2e/serve.mjs'), port]);
  const address = `http://localhost:${port}/?ionic:animated=false&cloud=${encodeURIComponent(cloud.address)}`;
  while (!(await fetch(address).catch(() => null))) await new Promise((resolve) => setTimeout(resolve, 50));
  const browser = await openBrowser();
  return {
    browser,
    address,
    async close() {
      // The server first, since a script that fails doesn't wait for what follows.
      server.kill();
      await browser.close();
      await cloud.close();
    },
  };
}

/** A new installation with a user who has signed in. */
export async function signIn(context, address) {
  const page = await context.newPage();
  await page.goto(address);
  await page.getByText('No Thanks, Just Start Using').click();
  await page.getByPlaceholder('Email').fill('technician@example.com');
  await page.getByPlaceholder('Password').fill('zelvora');
  await page.getByRole('button', { name: 'Login' }).click();
  await page.getByRole('button', { name: 'I Understand and Accept' }).click();
  await page.locator('#bottomGrid button').first().waitFor();
  return page;
}

/** Makes that many projects, each with a site, a system and tests of the size of a real one, and stores them. */
export const addProjects = (page, count, tests = 3) =>
  page.evaluate(
    async ({ count, tests }) => {
      const { vars, engine } = window.zelvora;
      for (const name of Object.keys(engine.data)) if (name !== 'calculated') engine.data[name] ??= Math.random() * 100;
      const saved = new Promise((resolve) => engine.save.subscribe(resolve));
      engine.takeSnapshot('A/C System Snapshot', 'Open');
      await saved;
      const model = JSON.stringify(engine.savedTest);
      const test = () => JSON.parse(model.replace(/\d+\.\d{3,}/g, (number) => String(number * (0.5 + Math.random()))));
      const typed = (fields) =>
        Object.fromEntries(Array.from({ length: fields }, (_, i) => [`entry_${i}`, `typed ${i}`]));
      for (let i = 0; i < count; i++) {
        const [project, site, system] = [vars.newKey(), vars.newKey(), vars.newKey()];
        const name = `Project ${Object.keys(vars.projects).length}`;
        vars.projects[project] = {
          name,
          siteKey: site,
          equipmentKey: system,
          notes: '',
          tests: Array.from({ length: tests }, test),
        };
        vars.sites[site] = {
          site_name: `Site of ${name}`,
          customer: typed(8),
          location: typed(8),
          latitude: 42,
          longitude: -71,
        };
        vars.equipment[system] = { name: `System of ${name}`, targets: typed(40), ...typed(60) };
        vars.activeProject = project;
      }
      if (!(await vars.storeProjectStructure())) throw new Error('The projects were not stored.');
    },
    { count, tests },
  );

/** Starts the app anew, and gives the ms until its dials show. */
export async function restart(page, address) {
  // Browsers slow down what nobody sees.
  await page.bringToFront();
  await page.goto('about:blank');
  await page.goto(address);
  return page.evaluate(
    () =>
      new Promise((resolve) => {
        const look = () =>
          document.querySelector('#bottomGrid button') ? resolve(performance.now()) : requestAnimationFrame(look);
        look();
      }),
  );
}
