// One version for the app and both stores: package.json holds it, and each build brings it into the native projects.
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './install.mjs';

const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));

/** Stores want a higher number for each upload: 1.2.3 is 10203. */
const buildNumber = (of) => of.split('.').reduce((number, part) => number * 100 + Number(part), 0);

/** As the About page and each submission name the build: "1.2.3 (12/24/2026 @ 2:00PM EST)". */
export function versionText(now = new Date()) {
  const time = now.toLocaleTimeString('en-US', { hour: 'numeric', minute: '2-digit', timeZoneName: 'short' });
  return `${version} (${now.toLocaleDateString('en-US')} @ ${time.replace(/\s(?=[AP]M)/, '')})`;
}

const PLACES = [
  ['android/app/build.gradle', [/(versionCode )\d+/g, buildNumber(version)], [/(versionName ")[^"]*/g, version]],
  [
    'ios/App/App.xcodeproj/project.pbxproj',
    [/(CURRENT_PROJECT_VERSION = )\d+/g, buildNumber(version)],
    [/(MARKETING_VERSION = )[\d.]+/g, version],
  ],
];

/** Writes it into the native projects, where it differs. */
export function stampVersion() {
  for (const [path, ...entries] of PLACES) {
    const file = join(root, path);
    const text = readFileSync(file, 'utf8');
    const stamped = entries.reduce((written, [place, value]) => written.replace(place, `$1${value}`), text);
    if (stamped !== text) writeFileSync(file, stamped);
  }
}
