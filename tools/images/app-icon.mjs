/** Draws the icon and the first screen of both phone apps anew, from `src/assets/img/icon.svg`: `node tools/images/app-icon.mjs`. */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { openBrowser } from '../browser.mjs';

const root = join(import.meta.dirname, '../..');
const drawing = readFileSync(join(root, 'src/assets/img/icon.svg'), 'utf8');
const [, ground] = /<rect [^>]*fill="(#\w+)"/.exec(drawing);
const [, left, top] = /translate\((\d+) (\d+)\)/.exec(drawing).map(Number);
const SIDE = 128;

/** Android cuts its own shape out of the middle two thirds, for the icon and for the first screen alike. */
function androidMark() {
  const margin = SIDE / 4;
  const paths = [
    ...drawing.matchAll(/<path d="([^"]+)" stroke="(#\w+)"(?: stroke-opacity="([\d.]+)")? stroke-width="([\d.]+)"/g),
  ];
  const lines = paths.map(
    ([, data, colour, alpha, width]) => `        <path
            android:pathData="${data}"
            android:strokeColor="${colour}"${alpha ? `\n            android:strokeAlpha="${alpha}"` : ''}
            android:strokeLineCap="round"
            android:strokeLineJoin="round"
            android:strokeWidth="${width}" />`,
  );
  return `<?xml version="1.0" encoding="utf-8"?>
<vector xmlns:android="http://schemas.android.com/apk/res/android"
    android:width="108dp"
    android:height="108dp"
    android:viewportHeight="${SIDE + 2 * margin}"
    android:viewportWidth="${SIDE + 2 * margin}">
    <group
        android:translateX="${margin + left}"
        android:translateY="${margin + top}">
${lines.join('\n')}
    </group>
</vector>
`;
}
writeFileSync(join(root, 'android/app/src/main/res/drawable/mark.xml'), androidMark());

const browser = await openBrowser();
/** `share`: of the picture's width that the drawing takes. The ground reaches the edges; a store takes no transparent icon. */
async function draw(name, size, share) {
  const page = await browser.newPage({ viewport: { width: size, height: size } });
  await page.setContent(`<style>
    body { margin: 0; height: 100vh; display: grid; place-items: center; background: ${ground} }
    svg { width: ${share * 100}% }
  </style>${drawing}`);
  await page.screenshot({ path: join(root, 'ios/App/App/Assets.xcassets', name) });
  await page.close();
}
await draw('AppIcon.appiconset/AppIcon-512@2x.png', 1024, 1);
await draw('Splash.imageset/splash.png', 2732, 0.45);
await browser.close();
