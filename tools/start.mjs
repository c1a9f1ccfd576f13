// npm start: the app in a browser, beside a local cloud.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { freePorts } from './free-port.mjs';
import { installPackages, root } from './install.mjs';

installPackages();
/**
 * A static import would load the server before installPackages has run, so it is imported here,
 * afterwards.
 */
const { startCloud } = await import('../local/cloud/server.mjs');

const USUAL_CLOUD = 4380;
const [port, cloudPort] = await freePorts(Number(process.env.PORT ?? 4300), USUAL_CLOUD);
const cloud = await startCloud({ port: cloudPort });
/**
 * Nothing is added while the cloud has port 4380; on another port, such as 4381, the app's address
 * carries the cloud's, encoded to fit in a query.
 */
const query = cloudPort === USUAL_CLOUD ? '' : `&cloud=${encodeURIComponent(cloud.address)}`;

const ng = join(root, 'node_modules', '@angular', 'cli', 'bin', 'ng.js');
const server = spawn(process.execPath, [ng, 'serve', '--configuration', 'development', '--port', String(port)], {
  cwd: root,
  stdio: ['ignore', 'pipe', 'inherit'],
});

let said = false;
server.stdout.on('data', (piece) => {
  process.stdout.write(piece);
  if (said || !String(piece).includes('Local:')) return;
  said = true;
  console.log(`
  Zelvora      http://localhost:${port}/?instruments${query}   (with simulated instruments beside it)
  Local cloud  ${cloud.address}
  Sign in as   technician@example.com  with the password  zelvora
`);
});

function stop() {
  server.kill();
  cloud.close();
}
// Handling SIGINT and SIGTERM turns off Node's own exit, so after stop this handler ends the
// process. A child ended by a signal has a null code, which becomes 0.
server.on('exit', (code) => {
  cloud.close();
  process.exit(code ?? 0);
});
process.on('SIGINT', stop);
process.on('SIGTERM', stop);
