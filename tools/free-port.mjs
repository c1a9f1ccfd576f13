// Ports for servers on this machine; not run by itself.
import { createServer } from 'node:net';

const isFree = (port) =>
  new Promise((resolve) => {
    const probe = createServer()
      .once('error', () => resolve(false))
      .listen(port, () => probe.close(() => resolve(true)));
  });

/** These ports, or the next ones that are all free: each moves by the same number. */
export async function freePorts(...wanted) {
  for (let step = 0; ; step++) {
    const ports = wanted.map((port) => port + step);
    const free = await Promise.all(ports.map(isFree));
    if (free.every(Boolean)) return ports;
    const taken = ports.filter((_, i) => !free[i]).join(' and ');
    console.log(`Port ${taken} is taken, perhaps by another npm start. Trying the next one.`);
  }
}
