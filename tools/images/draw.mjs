/**
 * Draws the app's pictures anew, or those that are named: `node tools/images/draw.mjs [ui-ac.png ..]`. The partner
 * firm's name for the bar of its projects comes from `partner-header.mjs`.
 */
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { openBrowser } from '../browser.mjs';
import { INSTRUMENTS } from './instruments.mjs';
import { FIGURES, STAGES, UNITS } from './article-pictures.mjs';
import { CLUSTERS, OWN_PLACE, PINS } from './map-pictures.mjs';
import { PRODUCTS, SIGNS } from './page-pictures.mjs';
import { PICTURES } from './pictures.mjs';

const root = join(import.meta.dirname, '../..');
const target = join(root, 'src/assets/img');
/**
 * In bytes, for each file.
 */
const LARGEST = 60_000;

/**
 * The font is written into the page itself, so that drawing needs no font installed on the
 * machine. The pictures use the three weights that `style` asks for.
 */
const font = (weight) => {
  const file = join(
    root,
    `node_modules/@fontsource/barlow-semi-condensed/files/barlow-semi-condensed-latin-${weight}-normal.woff2`,
  );
  const data = readFileSync(file).toString('base64');
  return `@font-face { font-family: Dial; font-weight: ${weight}; src: url(data:font/woff2;base64,${data}); }`;
};
const style = `<style>${[500, 600, 700].map(font).join('')} body { margin: 0 } svg { display: block; font-family: Dial }</style>`;

const browser = await openBrowser();
const wanted = process.argv.slice(2);
let tooLarge = false;

async function draw(name, svg, width, height) {
  // Without names on the command line everything is drawn. A name must match the whole key, with
  // its ending and any folders.
  if (wanted.length && !wanted.includes(name)) return;
  // Two pixels for each unit: a picture of 340 by 212 becomes a file of 680 by 424.
  const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: 2 });
  // JPEG has no transparency, so these pictures get a ground; PNG keeps what isn't drawn
  // transparent.
  const ground = name.endsWith('.jpg') ? '<style>body { background: #eef2f6 }</style>' : '';
  await page.setContent(style + ground + svg);
  // A screenshot taken before the fonts are ready could show the words in another font.
  await page.evaluate(() => document.fonts.ready);
  const path = join(target, name);
  const options = name.endsWith('.jpg') ? { type: 'jpeg', quality: 88 } : { type: 'png', omitBackground: true };
  await page.screenshot({ path, ...options });
  await page.close();
  const { size } = statSync(path);
  // Once set it stays set, and the other pictures are still drawn.
  tooLarge ||= size > LARGEST;
  console.log(`${name}: ${(size / 1000).toFixed(1)} kB${size > LARGEST ? ', too large' : ''}`);
}

async function drawAll(pictures, width, height) {
  // The view box equals the size, so the numbers in the drawings are CSS pixels.
  const frame = `width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"`;
  for (const [name, content] of Object.entries(pictures))
    await draw(name, `<svg xmlns="http://www.w3.org/2000/svg" ${frame}>${content}</svg>`, width, height);
}

await drawAll(PICTURES, 340, 240);
await drawAll(PRODUCTS, 340, 240);
await drawAll(SIGNS, 96, 96);
await drawAll(PINS, 34, 44);
await drawAll(OWN_PLACE, 26, 26);
// Each disc has its own size, from 44 for one digit to 76 for five.
for (const { name, content, size } of CLUSTERS) await drawAll({ [name]: content }, size, size);
await drawAll(INSTRUMENTS, 96, 96);
await drawAll(FIGURES, 340, 212);
await drawAll(STAGES, 60, 60);
// Their names climb out of the target folder, so they land in `src/images`.
await drawAll(UNITS, 340, 212);
// The icon has a file of its own; only its first `<svg` tag is given a size here.
await draw(
  'zelvora.png',
  readFileSync(join(target, 'icon.svg'), 'utf8').replace('<svg', '<svg width="128" height="128"'),
  128,
  128,
);

await browser.close();
process.exitCode = tooLarge ? 1 : 0;
