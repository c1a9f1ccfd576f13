// node tools/measure-snapshot.mjs [tests]: how long a snapshot of a full state takes until it is stored, in a project
// that already holds that many tests.
import { bundled } from './bundled.mjs';

const held = Number(process.argv[2] ?? 0);

/**
 * The values are 50, 51.2345678 and so on, one for each name of the initial data except
 * calculated, which holds no single number. The 600 log passes fill the trend. The project
 * returned is the object in the engine's globals, so its tests can be counted below as snapshots
 * are added.
 */
const { fullEngine } = await bundled(`
import { MemoryStore } from './src/platform/storage/memory-store';
import { createEngine } from './src/providers/engine/create-engine';
import { initialData } from './src/providers/engine/state/cooling-defaults';

/** An engine whose every value is set, with ten minutes of trend. */
export function fullEngine() {
  const { engine, globals } = createEngine({ store: new MemoryStore() });
  const key = globals.newKey();
  globals.projects[key] = { name: 'Job', siteKey: key, equipmentKey: key, tests: [] };
  globals.sites[key] = { site_name: 'Site' };
  globals.equipment[key] = { name: 'System' };
  globals.activeProject = key;
  Object.keys(initialData()).forEach((name, i) => name === 'calculated' || (engine.data[name] = 50 + i * 1.2345678));
  for (const name of Object.keys(engine.data)) if (name !== 'calculated') engine.source[name] = 'Calculated';
  for (let point = 0; point < 600; point++) engine.runCalculations('log');
  return { engine, project: globals.projects[key] };
}
`);
const { engine, project } = fullEngine();

async function snapshot() {
  // Subscribed before the snapshot is taken, so that its save can't be missed.
  const saved = new Promise((resolve) => engine.save.subscribe(resolve));
  const start = performance.now();
  let longest = 0;
  let last = start;
  // Two ports send a message back and forth for as long as the snapshot lasts. Each gap between
  // two arrivals is time in which nothing else could run, and messages have no least delay as
  // timers do.
  const beat = new MessageChannel();
  beat.port1.onmessage = () => {
    longest = Math.max(longest, performance.now() - last);
    last = performance.now();
    beat.port2.postMessage(0);
  };
  // This first message can't arrive before takeSnapshot returns, so the first gap, counted from
  // the start, holds all its synchronous work.
  beat.port2.postMessage(0);
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  await saved;
  const end = performance.now();
  // Ends the exchange, which would otherwise go on for ever and disturb the next run.
  beat.port1.close();
  // The stretch since the last arrival is counted too, as the save may end before another message
  // gets through.
  return [Math.max(longest, end - last), end - start];
}

/**
 * Shown by itself, since it runs code that is not yet compiled. It also adds the first test, so
 * the loop below has nothing to do when 0 or 1 are asked for.
 */
const first = await snapshot();
while (project.tests.length < held) await snapshot();
const runs = [];
for (let run = 0; run < 15; run++) runs.push(await snapshot());
/**
 * The eighth of the 15 sorted values. Each column is sorted by itself, so the two medians shown
 * can come from different runs.
 */
const median = (column) => runs.map((run) => run[column]).sort((a, b) => a - b)[runs.length >> 1];
const show = ([longest, whole]) =>
  `the screen is blocked for at most ${longest.toFixed(1)} ms at a time, until it is stored after ${whole.toFixed(1)} ms`;
console.log(
  `${engine.datalog.time_elapsed.length} trend points, ${(JSON.stringify(engine.savedTest).length / 1000).toFixed(1)} kB a test`,
);
console.log(`first snapshot: ${show(first)}`);
// Counted after the 15 runs, whose tests are in the project as well, so the number is above the
// one asked for.
console.log(`with ${project.tests.length} tests in the project: ${show([median(0), median(1)])}`);
process.exit();
