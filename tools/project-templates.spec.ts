/*
 * Has the script write its templates into a temporary folder and compares them with those under
 * src/assets, so that a difference in file names, content or order of keys fails the test.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';

/** As text, since the order of the parts counts: it is that of the photos. */
const templatesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.json'))
    .map((file) => `${file} ${JSON.stringify(JSON.parse(readFileSync(join(folder, file), 'utf8')), null, 1)}`)
    .sort();

it('the templates are what "node tools/project-templates.mjs" writes: whoever changes it must run it', () => {
  const written = mkdtempSync(join(tmpdir(), 'zelvora-templates-'));
  try {
    // The script takes its target folder as an argument; if it exits with an error this call
    // throws, and nothing is compared.
    execFileSync(process.execPath, [join(import.meta.dirname, 'project-templates.mjs'), written]);
    expect(templatesIn(join(import.meta.dirname, '../src/assets/project_templates'))).toEqual(templatesIn(written));
  } finally {
    rmSync(written, { recursive: true });
  }
});
