/** Prints the user manual that ships with the app: `node tools/manual/print.mjs`. */
import { mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { openBrowser } from '../browser.mjs';

const root = join(import.meta.dirname, '../..');
const inline = (file, type) => `data:${type};base64,${readFileSync(join(root, file)).toString('base64')}`;

const fonts = [500, 700].map((weight) => {
  const file = `node_modules/@fontsource/barlow/files/barlow-latin-${weight}-normal.woff2`;
  return `@font-face { font-family: Barlow; font-weight: ${weight}; src: url(${inline(file, 'font/woff2')}) }`;
});
const manual = readFileSync(join(import.meta.dirname, 'manual.html'), 'utf8')
  .replace('../../src/assets/img/zelvora.png', inline('src/assets/img/zelvora.png', 'image/png'))
  .replace('<style>', `<style>${fonts.join('')}`);

const browser = await openBrowser();
const page = await browser.newPage();
await page.setContent(manual);
await page.evaluate(() => document.fonts.ready);
const folder = join(root, 'src/assets/pdf');
mkdirSync(folder, { recursive: true });
const pdf = await page.pdf({ path: join(folder, 'user-manual.pdf'), preferCSSPageSize: true });
await browser.close();
console.log(`user-manual.pdf: ${(pdf.length / 1000).toFixed(1)} kB`);
