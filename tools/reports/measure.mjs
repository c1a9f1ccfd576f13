/**
 * What a report with 20 photos costs: `node tools/reports/measure.mjs [photos]`. The time that the page's own thread works
 * is counted, which other work on the machine doesn't lengthen, and four times that for a phone.
 */
import { inPage } from './in-page.mjs';

const photos = Number(process.argv[2] ?? 20);
const ROUNDS = 3;
const SLOWER = 4;

const { page, close } = await inPage(`export { prepare, report } from './tools/reports/measured-report';`);
await page.evaluate((count) => globalThis.made.prepare(count), photos);
const devtools = await page.context().newCDPSession(page);
await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
async function worked() {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'TaskDuration').value * 1000;
}

const phone = (ms) => `${ms.toFixed(0)} ms, ${(ms * SLOWER).toFixed(0)} on a phone`;
for (let round = 1; round <= ROUNDS; round++) {
  console.log(`report ${round} with ${photos} photos`);
  let whole = 0;
  for (const step of ['photos', 'fonts', 'pages', 'file']) {
    const before = await worked();
    const result = await page.evaluate((name) => globalThis.made.report(name), step);
    const time = (await worked()) - before;
    whole += time;
    console.log(`  ${step}: ${phone(time)}; longest pause of the screen ${result.longest.toFixed(0)} ms`);
    if (result.size) console.log(`  ${(result.size / 1e6).toFixed(1)} MB`);
  }
  console.log(`  in all: ${phone(whole)}`);
}
await close();
