// Runs a piece of code in a page, for `samples.mjs`; not run by itself.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { build } from 'esbuild';
import { openBrowser } from '../browser.mjs';

const root = join(import.meta.dirname, '../..');
const FONTS = 'assets/fonts/';

const shippedFile = (path) =>
  readFileSync(
    path.startsWith(FONTS)
      ? join(root, 'node_modules/@expo-google-fonts/barlow', path.slice(FONTS.length))
      : join(root, 'src', path),
  );

/** Runs a script in TypeScript in a web page that has the app's files, and gives the page, where it stands as `made`. */
export async function inPage(script) {
  const { outputFiles } = await build({
    stdin: { contents: script, resolveDir: root, loader: 'ts' },
    bundle: true,
    format: 'iife',
    globalName: 'made',
    external: ['canvg', 'html2canvas', 'dompurify'],
    write: false,
    logLevel: 'error',
  });
  const browser = await openBrowser();
  const page = await browser.newPage();
  await page.route('http://localhost/**', (route) => {
    const path = new URL(route.request().url()).pathname.slice(1);
    if (!path) return route.fulfill({ contentType: 'text/html', body: '<!doctype html><title>Reports</title>' });
    return route.fulfill({ body: shippedFile(path) });
  });
  page.on('pageerror', (error) => console.error(error));
  page.on('console', (message) => console.log(message.text()));
  await page.goto('http://localhost/');
  await page.addScriptTag({ content: outputFiles[0].text });
  return { page, close: () => browser.close() };
}
