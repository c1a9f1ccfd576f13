/** Draws the pictures of the reports anew, or those that are named: `node tools/reports/draw.mjs [leaf.jpg ..]`. */
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { openBrowser } from '../browser.mjs';
import { FORM_PICTURES } from './form-pictures.mjs';
import { PAGE_PICTURES } from './page-pictures.mjs';

const root = join(import.meta.dirname, '../..');
const target = join(root, 'src/assets/img/reports');

/**
 * Puts the font file into the style as a data URL, since a page filled by setContent has no
 * address of its own from which node_modules could be read. 'Barlow Semi Condensed' at 600 is read
 * from barlow-semi-condensed-latin-600-normal.woff2.
 */
const font = (family, weight) => {
  const name = family.toLowerCase().replaceAll(' ', '-');
  const data = readFileSync(join(root, `node_modules/@fontsource/${name}/files/${name}-latin-${weight}-normal.woff2`));
  return `@font-face { font-family: '${family}'; font-weight: ${weight}; src: url(data:font/woff2;base64,${data.toString('base64')}) }`;
};
const fonts = ['Barlow', 'Barlow Semi Condensed'].flatMap((family) =>
  [500, 600, 700].map((weight) => font(family, weight)),
);
const style = `<style>${fonts.join('\n')} body { margin: 0 } svg { display: block }</style>`;

const browser = await openBrowser();
const wanted = process.argv.slice(2);

async function draw(name, shapes, [width, height], frame) {
  const page = await browser.newPage({ viewport: { width, height } });
  // Shapes are given in units of the frame: 8.5 by 1 on 2550 by 300 pixels makes 300 pixels a
  // unit. Stretching without keeping proportions fills the picture to its edges even where a
  // rounded frame differs slightly from the pixels.
  const size = `width="${width}" height="${height}" viewBox="0 0 ${frame.join(' ')}" preserveAspectRatio="none"`;
  await page.setContent(`${style}<svg xmlns="http://www.w3.org/2000/svg" ${size}>${shapes}</svg>`);
  // A picture taken before the fonts are ready could show the words in a fallback font.
  await page.evaluate(() => document.fonts.ready);
  const path = join(target, name);
  const kind = name.endsWith('.jpg') ? { type: 'jpeg', quality: 92 } : { type: 'png', omitBackground: true };
  await page.screenshot({ path, ...kind });
  await page.close();
  console.log(`${name}: ${(statSync(path).size / 1000).toFixed(1)} kB`);
}

for (const { pixels, frame, pictures } of [...PAGE_PICTURES, ...FORM_PICTURES])
  for (const [name, shapes] of Object.entries(pictures))
    if (!wanted.length || wanted.includes(name)) await draw(name, shapes, pixels, frame);
await browser.close();
