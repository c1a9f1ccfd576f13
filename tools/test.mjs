// npm test: every check of the project, on a machine that has nothing but Node.
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { installBrowser, installPackages, run } from './install.mjs';

installPackages();
const browser = installBrowser();
const reports = mkdtempSync(join(tmpdir(), 'zelvora-test-'));
const count = { passed: 0, failed: 0 };

/** A step that succeeds or fails as a whole. */
function check(title, command, args) {
  console.log(`\n— ${title}`);
  const ok = run(command, args);
  count[ok ? 'passed' : 'failed'] += 1;
  return ok;
}

/** A test runner that reports how many tests passed and failed. */
function tests(title, command, args, env, read) {
  console.log(`\n— ${title}`);
  const ok = run(command, args, { env: { ...process.env, ...env } });
  const file = join(reports, 'report.json');
  // A runner that ended before writing its report counts as 0 and 0 here; its failed exit then
  // makes that one failure below.
  const result = existsSync(file) ? read(JSON.parse(readFileSync(file, 'utf8'))) : { passed: 0, failed: 0 };
  // Both runners write to this same path, so a leftover report would be counted again if the next
  // one wrote none.
  rmSync(file, { force: true });
  count.passed += result.passed;
  // A failed exit counts at least once: with 0 failures reported it adds 1, with 3 it adds 3.
  count.failed += ok ? result.failed : Math.max(1, result.failed);
  // A successful exit with nothing passed, as when every test was skipped, still counts as a
  // failure.
  if (ok && result.passed === 0) {
    console.error(`${title}: no test ran.`);
    count.failed += 1;
  }
}

check('Format', 'npm', ['run', '--silent', 'formatted']);
check('Types', 'npm', ['run', '--silent', 'typecheck']);
check('Lint', 'npm', ['run', '--silent', 'lint']);
tests(
  'Unit tests',
  'npx',
  ['vitest', 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${join(reports, 'report.json')}`],
  {},
  (report) => ({ passed: report.numPassedTests, failed: report.numFailedTests }),
);
check('Production build', 'node', ['tools/build.mjs']);
// If this build fails, the end-to-end tests are left out and add nothing to the count; the build
// itself has already added one failure.
if (check('Build beside the local cloud', 'node', ['tools/build.mjs', '--configuration', 'production,local'])) {
  // A flaky test failed first and passed on a retry, so it counts as passed.
  tests(
    'End-to-end tests',
    'npx',
    ['playwright', 'test', '--config', 'e2e/playwright.config.ts'],
    { ZELVORA_BROWSER: browser, PLAYWRIGHT_JSON_OUTPUT_NAME: join(reports, 'report.json') },
    ({ stats }) => ({ passed: stats.expected + stats.flaky, failed: stats.unexpected }),
  );
}

rmSync(reports, { recursive: true, force: true });
console.log(`\n${count.passed} passed, ${count.failed} failed`);
process.exit(count.failed ? 1 : 0);
