// node tools/measure-probes.mjs [probes] [packets a second]: how much of one core the packets of that many probes take,
// with the calculation passes that they start.
import { bundled } from './bundled.mjs';

const probes = Number(process.argv[2] ?? 20);
/**
 * Packets a second of each probe, not of all: 20 probes at 10 make 200 packets a second.
 */
const rate = Number(process.argv[3] ?? 10);

/**
 * The source is bundled as a module of its own, so that it can import the app's TypeScript. Its
 * start makes one packet for each probe, and the kind follows from n % 6: of 20 probes, numbers 5,
 * 11 and 17 are connected and the other 17 advertise. Replacing startScan before universalScan
 * runs catches the scan's callback. The returned hear passes advertisements to that callback, and
 * the parts of a connected probe to the listener it left in notify. Both pass methods are wrapped,
 * so passes counts the two together.
 */
const { start } = await bundled(`
import { fieldpieceProbe } from './local/instruments/fieldpiece';
import { sporlanProPacket } from './local/instruments/sporlan-pro';
import { ueiPacket } from './local/instruments/uei';
import { testoFrame } from './local/instruments/testo';
import { createBench } from './local/instruments/bench';

export async function start(probes) {
  const { engine, bluetooth, simulation, fp, uei, sporlan_pro, testo } = createBench({ system: 'ios' });
  await bluetooth.loaded;
  let passes = 0;
  for (const pass of ['runCalculations', 'checkHeatingTargets']) {
    const run = engine[pass].bind(engine);
    engine[pass] = (tag) => (passes++, run(tag));
  }
  for (const family of [fp, uei, sporlan_pro]) family.status = 'streaming';
  // Every sixth probe is connected, and notifies.
  const { ble } = simulation.world;
  const listeners = new Map();
  ble.notify = (id, _service, _characteristic, onValue) => void listeners.set(id, onValue);
  const connect = async (serial) => {
    const probe = { id: 'testo-' + serial, serial, type: 'Pressure', activity: 3 };
    testo.probes_active[serial] = probe;
    simulation.world.add({ id: probe.id, uuids: ['fff0'] });
    simulation.world.power(probe.id, true);
    await testo.connect(probe);
  };
  const packets = Array.from({ length: probes }, (_, n) => {
    const serial = String(10000000 + n);
    const value = 60 + n;
    const data = [
      () => fieldpieceProbe('clamp', serial, value),
      () => fieldpieceProbe('pressure', serial, 100 + value),
      () => fieldpieceProbe('hygrometer', serial, value, 50),
      () => ueiPacket({ number: n, pressure: value, line: value }),
      () => sporlanProPacket('TF', value),
    ][n % 6]?.();
    if (!data) return { id: 'testo-' + serial, parts: testoFrame('pressure', 800000 + n) };
    return { id: serial, name: 'Probe_' + serial, rssi: -60, manufacturerData: data, serviceUuids: ['EFBA0003-0000'] };
  });
  for (const { id, parts } of packets) if (parts) await connect(id.slice(6));
  let hear;
  const startScan = ble.startScan;
  ble.startScan = (options, onResult, onError) => {
    hear = onResult;
    return startScan(options, onResult, onError);
  };
  bluetooth.universalScan();
  return { packets, hear: (packet) => {
    if (packet.parts) packet.parts.forEach((part) => listeners.get(packet.id)(part));
    else hear(packet);
  }, passes: () => passes };
}
`);
const { packets, hear, passes } = await start(probes);

const SECONDS = 10;
let heard = 0;
/**
 * One packet from each probe. A connected probe's packet counts once, however many parts it has.
 */
const round = () => packets.forEach((packet) => (hear(packet), heard++));
// Fifty rounds let the engine's code be compiled before the clock starts; with 20 probes that is
// 1000 packets, which the next line takes out of the count.
for (let warm = 0; warm < 50; warm++) round();
heard = 0;
/**
 * The count inside the bundle can't be reset from here, so the passes of the warm-up are
 * subtracted at the end.
 */
const passesBefore = passes();
const before = process.cpuUsage();
const began = performance.now();
await new Promise((resolve) => {
  const timer = setInterval(() => {
    // Rounds are late when one takes longer than the interval, so the time decides when to stop,
    // and the rate printed below is the one reached, not the one asked for.
    if (performance.now() - began > SECONDS * 1000) resolve(clearInterval(timer));
    else round();
  }, 1000 / rate);
});
const { user, system } = process.cpuUsage(before);
const seconds = (performance.now() - began) / 1000;
// cpuUsage gives microseconds: 500,000 of them in 10 s are 50,000 a second, and divided by 1e4
// that is 5 %. It covers all threads of the process, so it can exceed 100.
console.log(
  `${probes} probes, ${(heard / seconds).toFixed(0)} packets a second, ${passes() - passesBefore} passes in ` +
    `${seconds.toFixed(1)} s: ${((user + system) / seconds / 1e4).toFixed(2)} % of one core`,
);
// Ends the process even if the scan, which is not stopped, still holds timers.
process.exit();
