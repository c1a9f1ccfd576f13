// node tools/measure-pages.mjs [slowdown]: script time from the tap that opens a page until it stands, ms, on a processor
// slowed down that many times. The app must have been built: ng build --configuration production,local
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { startCloud } from '../local/cloud/server.mjs';

const rate = Number(process.argv[2] ?? 6);
const ROUNDS = 5;
const PORT = 4399;

const cloud = await startCloud({ port: 0 });
const server = spawn(process.execPath, [join(import.meta.dirname, '../e2e/serve.mjs'), PORT]);
const browser = await chromium.launch({ executablePath: process.env.ZELVORA_BROWSER ?? '/usr/bin/chromium' });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
const button = (name) => page.getByRole('button', { name });

const address = `http://localhost:${PORT}/?ionic:animated=false&cloud=${encodeURIComponent(cloud.address)}`;
for (let tries = 0; !(await page.goto(address).catch(() => null)); tries++) {
  if (tries === 20) throw new Error('The app is not served.');
  await page.waitForTimeout(100);
}
await page.getByText('No Thanks, Just Start Using').click();
await page.getByPlaceholder('Email').fill('technician@example.com');
await page.getByPlaceholder('Password').fill('zelvora');
await button('Login').click();
await button('I Understand and Accept').click();
await button('Outdoor unit').click();

const devtools = await page.context().newCDPSession(page);
await devtools.send('Performance.enable');
await devtools.send('Emulation.setCPUThrottlingRate', { rate });

async function scriptTime() {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'ScriptDuration').value * 1000;
}

const times = new Map();
async function open(name, tap, selector) {
  const before = await scriptTime();
  await tap();
  await page.locator(selector).first().waitFor();
  await page.waitForTimeout(400);
  times.set(name, [...(times.get(name) ?? []), (await scriptTime()) - before]);
}

async function swipeUp() {
  const { x, y } = await page.locator('#checklistRecord').boundingBox();
  await page.mouse.move(x + 20, y + 20);
  await page.mouse.down();
  await page.mouse.move(x + 20, y - 120);
  await page.mouse.up();
}

async function leave() {
  await page
    .locator('ion-modal')
    .getByRole('button', { name: /^(Back|Close)$/ })
    .last()
    .click();
  await page.waitForTimeout(400);
}

const PAGES = [
  ['Model & Serial #s', 'page-model-and-serials'],
  ['System Information', 'page-system-information'],
  ['Performance Calculations', 'page-performance-calculations'],
  ['Weather Conditions', 'page-weather-conditions'],
  ['Diagnostics', 'page-diagnostics'],
];
for (let round = 0; round < ROUNDS; round++) {
  await open('Detail card', () => page.locator('#bottomGrid button').first().click(), 'page-voz-modal .card');
  await leave();
  await open('A/C System Data', swipeUp, 'page-voz-modal .zv-row');
  for (const [name, element] of PAGES) {
    await open(name, () => page.locator('page-voz-modal').getByRole('button', { name }).click(), `${element} .zv-form`);
    await leave();
  }
  await leave();
}
for (const [name, [first, ...later]] of times)
  console.log(`${name}: ${first.toFixed(0)} the first time, then at most ${Math.max(...later).toFixed(0)}`);

await browser.close();
server.kill();
await cloud.close();
