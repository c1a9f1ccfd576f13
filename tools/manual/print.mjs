/** Prints the documents that ship with the app, or those that are named: `node tools/manual/print.mjs [user-manual.pdf ..]`. */
import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { openBrowser } from '../browser.mjs';
import { MAKERS_DOCUMENTS } from './makers-documents.mjs';

const root = join(import.meta.dirname, '../..');
const folder = join(root, 'src/assets/pdf');
/**
 * Takes a path from the root and gives a data URL. A page filled by setContent has no address of
 * its own from which relative paths could be found.
 */
const inline = (file, type) => `data:${type};base64,${readFileSync(join(root, file)).toString('base64')}`;

const fonts = [500, 700].map((weight) => {
  const file = `node_modules/@fontsource/barlow/files/barlow-latin-${weight}-normal.woff2`;
  return `@font-face { font-family: Barlow; font-weight: ${weight}; src: url(${inline(file, 'font/woff2')}) }`;
});
/**
 * The logo is replaced once, the pictures wherever they occur. They must have been taken before: a
 * missing one throws here, even if only another document is wanted.
 */
const manual = readFileSync(join(import.meta.dirname, 'manual.html'), 'utf8')
  .replace('../../src/assets/img/zelvora.png', inline('src/assets/img/zelvora.png', 'image/png'))
  .replace(/pictures\/\w+\.jpg/g, (picture) => inline(`tools/manual/${picture}`, 'image/jpeg'));
const wanted = process.argv.slice(2);

mkdirSync(folder, { recursive: true });
const browser = await openBrowser();
for (const [name, html] of Object.entries({ 'user-manual.pdf': manual, ...MAKERS_DOCUMENTS })) {
  if (wanted.length && !wanted.includes(name)) continue;
  const page = await browser.newPage();
  // The fonts go into the first style element; a document without a plain <style> tag is printed
  // without them.
  await page.setContent(html.replace('<style>', `<style>${fonts.join('')}`));
  // Without this wait the text could be printed in a substitute font.
  await page.evaluate(() => document.fonts.ready);
  const pdf = await page.pdf({ path: join(folder, name), preferCSSPageSize: true });
  await page.close();
  console.log(`${name}: ${(pdf.length / 1000).toFixed(1)} kB`);
}
await browser.close();
