import { join } from 'node:path';
import { build } from 'esbuild';

/** Runs a script in TypeScript, whose imports start at the project's folder, and gives what it exports. */
export async function bundled(script) {
  const { outputFiles } = await build({
    stdin: { contents: script, resolveDir: join(import.meta.dirname, '..'), loader: 'ts' },
    bundle: true,
    format: 'esm',
    write: false,
    logLevel: 'error',
  });
  return import(`data:text/javascript;base64,${Buffer.from(outputFiles[0].contents).toString('base64')}`);
}
