// node tools/images/partner-header.mjs: draws the partner firm's name for the bar of its projects, 90 by 25.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { openBrowser } from '../browser.mjs';

const root = join(import.meta.dirname, '../..');
/**
 * Goes into the page as a data URL, since a page set from a string has no folder to load the file
 * from.
 */
const font = readFileSync(join(root, 'node_modules/@fontsource/barlow/files/barlow-latin-700-normal.woff2'));

const browser = await openBrowser();
/**
 * At a factor of 3 the picture has 270 by 75 pixels.
 */
const page = await browser.newPage({ viewport: { width: 90, height: 25 }, deviceScaleFactor: 3 });
// textLength makes the name end at 19 + 69 = 88, inside the 90.
await page.setContent(`<style>
  @font-face { font-family: Name; src: url(data:font/woff2;base64,${font.toString('base64')}); }
  body { margin: 0 } svg { display: block; font: 700 20px Name }
</style>
<svg width="90" height="25" fill="#fff">
  <path d="M2.5 12.5C2.5 6 8 3 15 3c0 8-2.500 14-8 14-1.600 0-2.800-.5-3.600-1.400" />
  <path d="M3 21c1.500-5 4-8.500 8-11.500" fill="none" stroke="#3b7410" stroke-width="1.600" stroke-linecap="round" />
  <text x="19" y="19.500" textLength="69">Sarnell</text>
</svg>`);
// A picture taken earlier could show a fallback font.
await page.evaluate(() => document.fonts.ready);
// Keeps the ground transparent behind the white shapes.
await page.screenshot({ path: join(root, 'src/assets/img/sarnell-header.png'), omitBackground: true });
await browser.close();
