// npm run sync: brings the built app into both native projects.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from './install.mjs';

if (!run('npx', ['-y', '-p', 'node@22', '-c', '"cap sync"'], { shell: true })) process.exit(1);
const notice = join(root, 'www/sample-settings.txt');
if (existsSync(notice)) console.warn(`\n${readFileSync(notice, 'utf8')}`);
