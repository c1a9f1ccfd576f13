// node tools/benchmark.mjs: how long the calculations take on this machine.
import psychrolib from 'psychrolib';
import { bundled } from './bundled.mjs';

/** Median time of one call, µs, each call with the next of the inputs. */
function median(run, inputs, calls = 20_000) {
  const times = [];
  // The first 2000 calls, numbered below zero, run untimed so that the JavaScript engine has
  // compiled the hot code before times count. Adding 2000 keeps the index into the inputs from
  // going negative.
  for (let call = -2000; call < calls; call++) {
    const input = inputs[(call + 2000) % inputs.length];
    const start = process.hrtime.bigint();
    run(input);
    // The clock counts whole nanoseconds as a BigInt, so the difference is taken first and then
    // made a Number: 2500n becomes 2.5 µs.
    if (call >= 0) times.push(Number(process.hrtime.bigint() - start) / 1000);
  }
  // The number of calls must be even: 20,000 gives index 10,000, while an odd one gives a
  // fractional index and so undefined.
  return times.sort((a, b) => a - b)[calls / 2];
}

const { Calculations, createEngine } = await bundled(`
export { Calculations } from './src/providers/engine/formulas/calculations';
export { createEngine } from './src/providers/engine/create-engine';
`);
const formulas = new Calculations({ units: { airflow_units: 'SCFM' } });
// psychrolib throws unless its units are set before the first calculation; IP means °F and psi.
psychrolib.SetUnitSystem(psychrolib.IP);

const { engine } = createEngine();
engine.tonnage_nominal = 2;
for (const key of ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb', 'temperature_liquid_line'])
  engine.source[key] = 'Testo';

/** What an R410A system reads while it runs steadily. */
const readings = [0, 0.1, 0.2, 0.3, 0.4, 0.5, 0.6].map((drift) => ({
  temperature_entering_dry_bulb: 75 - drift,
  relative_humidity_entering: 50 + drift,
  temperature_leaving_dry_bulb: 55 - drift,
  relative_humidity_leaving: 81 + drift,
  temperature_outdoor_dry_bulb: 85,
  temperature_suction_line_condenser: 50 + drift,
  temperature_liquid_line: 95 - drift,
  pressure_evaporator: 118 + drift,
  pressure_condenser: 350 - drift,
  voltage_l1: 220,
  amperage_l1: 7,
  voltage_l1_ahu: 110,
  amperage_l1_ahu: 3,
}));

/**
 * 13 temperatures by 18 humidities make 234 inputs.
 */
const air = [];
for (let dryBulb = 50; dryBulb <= 110; dryBulb += 5)
  for (let humidity = 10; humidity <= 95; humidity += 5) air.push({ dryBulb, humidity });

/** What is measured: a line of the output each. */
const BENCHMARKS = [
  {
    name: 'air state from dry bulb and humidity',
    run: ({ dryBulb, humidity }) => formulas.getAirsideConditions(14.696, dryBulb, humidity),
    inputs: air,
  },
  {
    name: 'the same with psychrolib',
    run: ({ dryBulb, humidity }) => psychrolib.CalcPsychrometricsFromRelHum(dryBulb, humidity / 100, 14.696),
    inputs: air,
  },
  {
    name: 'a cooling pass with targets, stability, diagnostics and trend (limit: 200)',
    // All passes share one engine, so what it keeps from earlier readings carries over. Copying
    // the reading in is timed too.
    run: (reading) => {
      Object.assign(engine.data, reading);
      engine.runCalculations('logit');
    },
    inputs: readings,
    calls: 10_000,
  },
];

// Where an entry has no calls, undefined lets the default of 20,000 apply.
for (const { name, run, inputs, calls } of BENCHMARKS)
  console.log(`${median(run, inputs, calls).toFixed(1).padStart(8)} µs  ${name}`);
