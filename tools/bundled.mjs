// Lets other scripts run the app's own code in Node; not run by itself.
import { join } from 'node:path';
import { build } from 'esbuild';

/** A script in TypeScript, whose imports start at the project's folder, as one module in JavaScript. */
export async function bundle(script) {
  const { outputFiles } = await build({
    stdin: { contents: script, resolveDir: join(import.meta.dirname, '..'), loader: 'ts' },
    bundle: true,
    format: 'esm',
    write: false,
    logLevel: 'error',
  });
  return outputFiles[0].text;
}

/** Runs such a script, and gives what it exports. */
export const bundled = async (script) =>
  import(`data:text/javascript;base64,${Buffer.from(await bundle(script)).toString('base64')}`);
