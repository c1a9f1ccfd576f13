// node tools/measure-long-run.mjs [hours]: whether memory grows while probes report once a second for that long, with
// the trend on the screen. Simulated instruments, drivers and engine run on simulated time.
import { mock } from 'node:test';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { bundled } from './bundled.mjs';

const hours = Number(process.argv[2] ?? 12);
setFlagsFromString('--expose-gc');
const collectGarbage = runInNewContext('gc');

const { createBench, Chart } = await bundled(`
export { createBench } from './local/instruments/bench';
export { Chart } from './src/providers/engine/display/chart';
`);

mock.timers.enable({ apis: ['setTimeout', 'setInterval', 'Date'], now: Date.now() });
const HALF_SECOND = 500;
const turn = () => new Promise(setImmediate);
async function run(seconds) {
  for (let time = 0; time < seconds * 1000; time += HALF_SECOND) {
    mock.timers.tick(HALF_SECOND);
    await turn();
  }
}

const { engine, simulation, bluetooth, stream } = createBench();
await bluetooth.loaded;
engine.trendChart.load(new Chart(engine.trendChart.options));
simulation.power('Fieldpiece probes');
// The scan is renewed now and then, between two readings.
await run(0.5);
stream('fp');

let passes = 0;
const runCalculations = engine.runCalculations.bind(engine);
engine.runCalculations = (tag) => (passes++, runCalculations(tag));

function megabytes() {
  collectGarbage();
  return process.memoryUsage().heapUsed / 1e6;
}

const VIEWS = ['info', 'outdoor', 'indoor', 'performance'];
let before;
for (let hour = 1; hour <= hours; hour++) {
  engine.changeGaugeView(VIEWS[hour % VIEWS.length]);
  await run(3600);
  const now = megabytes();
  const growth = before === undefined ? '' : `, ${((now - before) * 1000).toFixed(0)} kB more`;
  before = now;
  const points = `${engine.datalog.time_elapsed.length} points in the log, ${engine.trendChart.series.data.length} on the chart`;
  console.log(`${hour} h: ${now.toFixed(2)} MB${growth}; ${passes} readings, ${points}`);
}
process.exit();
