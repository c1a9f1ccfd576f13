// npm run build [-- --configuration NAME]: writes the app to www/, as a few large scripts in place of hundreds.
// With --release it refuses to pack the settings of a developer's machine.
import { existsSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from './install.mjs';
import { stampVersion, versionText } from './version.mjs';

const options = process.argv.slice(2).filter((option) => option !== '--release');
const isRelease = options.length < process.argv.length - 2;
/** Beside the local cloud the sample is what is wanted. */
const isForPhones = options.length === 0;
const isSample = isForPhones && !existsSync(join(root, 'src/settings.json'));

const NOTICE = `src/settings.json is missing, so the app has the addresses of src/settings.sample.json.
They lead to the machine that it runs on: on a phone nobody can sign in.`;
if (isSample && isRelease) {
  console.error(`${NOTICE}\nNothing was built.`);
  process.exit(1);
}

// Angular takes this from the environment only.
process.env.NG_BUILD_OPTIMIZE_CHUNKS ??= 'true';
const built = `BUILT_VERSION='${versionText()}'`;
if (!run('npx', ['ng', 'build', '--progress=false', '--define', built, ...options])) process.exit(1);
if (isForPhones) stampVersion();
if (isSample) {
  // By this file the native projects know a build that may not be released.
  writeFileSync(join(root, 'www/sample-settings.txt'), NOTICE);
  console.warn(`\n${NOTICE}`);
}
