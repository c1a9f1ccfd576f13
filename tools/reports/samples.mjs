/** Writes a report of each kind as a PDF, to look at: `node tools/reports/samples.mjs FOLDER [kind ..]`. */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { inPage } from './in-page.mjs';

const [folder, ...wanted] = process.argv.slice(2);
// Checked before the browser is opened, so that nothing is left running.
if (!folder) throw new Error('Where to? node tools/reports/samples.mjs FOLDER [kind ..]');

const { page, close } = await inPage(`export { KINDS, sample } from './tools/reports/samples';`);
mkdirSync(folder, { recursive: true });
for (const kind of await page.evaluate(() => globalThis.made.KINDS)) {
  if (wanted.length && !wanted.includes(kind)) continue;
  // The PDF leaves the page as Base64 text, since evaluate hands over serialised values.
  const base64 = await page.evaluate((name) => globalThis.made.sample(name), kind);
  writeFileSync(join(folder, `${kind}.pdf`), Buffer.from(base64, 'base64'));
  // Four characters of Base64 hold three bytes, so 400,000 characters are shown as 300 kB.
  console.log(`${kind}.pdf: ${(base64.length * 0.00075).toFixed(0)} kB`);
}
await close();
