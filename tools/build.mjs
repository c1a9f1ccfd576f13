// npm run build [-- --configuration NAME]: writes the app to www/, as a few large scripts in place of hundreds.
import { run } from './install.mjs';

// Angular takes this from the environment only.
process.env.NG_BUILD_OPTIMIZE_CHUNKS ??= 'true';
if (!run('npx', ['ng', 'build', '--progress=false', ...process.argv.slice(2)])) process.exit(1);
