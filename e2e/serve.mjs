// Serves the built app to the end-to-end tests: node e2e/serve.mjs PORT [FOLDER]
import { createReadStream, existsSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import { extname, join, normalize } from 'node:path';

/**
 * The folder is found from this script's own place, so the server can be started from any
 * directory.
 */
const folder = join(import.meta.dirname, '..', process.argv[3] ?? 'www-local');
const types = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.pdf': 'application/pdf',
};

createServer((request, response) => {
  // The base only completes the bare path of a request: `/a%20b.js?v=1` becomes `/a b.js`, without
  // its query.
  const path = normalize(decodeURIComponent(new URL(request.url, 'http://app').pathname));
  let file = join(folder, path);
  if (!file.startsWith(folder) || !existsSync(file)) {
    response.writeHead(404).end();
    return;
  }
  // A folder is answered with its start page, so `/` gives `www-local/index.html` by default.
  if (statSync(file).isDirectory()) file = join(file, 'index.html');
  response.writeHead(200, { 'Content-Type': types[extname(file)] ?? 'application/octet-stream' });
  createReadStream(file).pipe(response);
}).listen(Number(process.argv[2]));
