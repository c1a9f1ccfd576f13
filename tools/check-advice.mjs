// node tools/check-advice.mjs [word...]: simulated air conditioners with a fault, and a technician who does exactly what
// the guided charge tells him. Prints how each run ends, and what the app did wrong. Words choose runs: "Piston filter".
import { mock } from 'node:test';
import { AirConditioner, FAULTS } from './advice/air-conditioner.mjs';
import { bundled } from './bundled.mjs';

const { createEngine, saturationPressure } = await bundled(`
export { createEngine } from './src/providers/engine/create-engine';
export { saturationPressure } from './src/providers/engine/calculations/saturation';
`);

const DEVICES = ['TXV', 'Piston', 'Cap. Tube'];
const WEATHERS = {
  summer: { outdoor: 90, indoor: 76, humidity: 52 },
  'dry heat': { outdoor: 108, indoor: 77, humidity: 30 },
  mild: { outdoor: 78, indoor: 74, humidity: 55 },
};
const PLACES = { 'sea level': 14.696, '5,000 ft': 12.23 };

/** The words by which a technician learns of a fault. A wrong charge has none: he is led to the right one. */
const NAMES = {
  'clogged metering device': /restriction/i,
  'dirty condenser': /condenser/i,
  'clogged filter': /low airflow|increase airflow|airflow restriction/i,
  'too much air': /high airflow|decrease .*(airflow|blower)|too much air/i,
  'air in the refrigerant': /non-condensable/i,
  'dead outdoor fan': /condenser.*fan|fan.*condenser/i,
};
/** Where a piston can't be charged by its superheat, saying that is an end as well. */
const OUT_OF_SEASON = /by superheat/i;

const TONS = 3;
const POUNDS = 3 * TONS;
/** The charts leave 5 °F of superheat to either side, which is a tenth of the charge. */
const CLOSE = 0.1;
const MINUTE = 60;

/** The pounds that an instruction names. */
const pounds = (text) => Number(/([\d.]+) ?lb/.exec(text)?.[1] ?? 0) + Number(/([\d.]+) ?oz/.exec(text)?.[1] ?? 0) / 16;

function start(device, atmosphere) {
  const { engine, globals } = createEngine();
  const unit = globals.equipmentOf();
  unit.tonnage_nominal = engine.tonnage_nominal = TONS;
  engine.metering_device = unit.metering_device = device;
  engine.makeRefrigerantActive('R410A');
  engine.makeAirflowActive('400');
  engine.makeSEERActive('13-16');
  engine.data.pressure_atmospheric = atmosphere;
  engine.charge_airflow_procedure[5].result = 'yes';
  engine.charge_airflow_procedure[9].speed = 'medium';
  engine.charge_airflow_current_step = 11;
  return engine;
}

/** Follows the guide until it has nothing more to say, and gives its last word and what it did wrong. */
function run(device, weather, atmosphere, fault) {
  mock.timers.reset();
  mock.timers.enable({ apis: ['setTimeout', 'setInterval', 'Date'] });
  const system = new AirConditioner(device, weather, fault);
  const engine = start(device, atmosphere);
  const saturation = (temperature, side) => saturationPressure(engine.refrigerant, temperature, side, atmosphere);
  const wrong = new Set();
  const said = [];
  let readings = system.readings(saturation, atmosphere);
  let named;
  let text = '';
  let since = 0;
  let busyUntil = 0;

  const measure = () => {
    const settled = system.readings(saturation, atmosphere);
    for (const key in settled) readings[key] += (settled[key] - readings[key]) / MINUTE;
    for (const key in settled) engine.source[key] = 'Fieldpiece';
    Object.assign(engine.data, readings);
  };
  const charge = (change) => {
    const before = Math.abs(system.charge - 1);
    system.charge += change;
    const now = Math.abs(system.charge - 1);
    if (now > before && now > CLOSE) wrong.add(change > 0 ? 'adds to enough' : 'removes what is needed');
  };
  const repair = () => Object.assign(system, { airflow: 1, restriction: 0, fouling: 0, foreignGas: 0 });
  const end = (how) => ({ how, wrong: [...wrong], said, charge: system.charge });

  measure();
  engine.calculateChargeAirflowStep('confirm');
  for (let second = 0; second < 150 * MINUTE; second++) {
    measure();
    engine.runCalculations('Probe');
    mock.timers.tick(1000);
    const step = engine.charge_airflow_procedure[engine.charge_airflow_current_step];
    const now = step.description.replace(/\d+:\d\d/, '');
    if (now !== text) [text, since] = [now, second];
    if (said.at(-1) !== text) said.push(text);
    // He reads, does what it says, and gives the system time to answer.
    if (second < busyUntil || second - since < 5) continue;
    const isNamed = !named && Boolean(NAMES[fault]?.test(text));
    if (step.button_type === 'green flag' && !isNamed) {
      if (Math.abs(system.charge - 1) > CLOSE) wrong.add('complete with a wrong charge');
      if (!named && NAMES[fault]) wrong.add('complete with the fault');
      else if (text !== 'Charge & Airflow Complete') wrong.add('finds fault with a sound system: ' + text);
      return end(named ? 'named, then right' : 'right charge');
    }
    if (step.button_type === 'restart_timer' && !isNamed) engine.calculateChargeAirflowStep('confirm');
    else if (/^(slowly )?add /i.test(text)) charge(pounds(text) / POUNDS);
    else if (/^remove /i.test(text)) charge(-pounds(text) / POUNDS);
    else if (/adjust txv/i.test(text)) wrong.add('turns a sound valve');
    else if (second - since < 12 * MINUTE) {
      if (second - since < 2 * MINUTE || !isNamed) continue;
      named = text;
      repair();
    } else if (OUT_OF_SEASON.test(text)) return end(named ? 'named, then out of season' : 'out of season');
    else {
      wrong.add('stands still: ' + text);
      return end('no end');
    }
    busyUntil = second + 5 * MINUTE;
  }
  wrong.add('goes on and on: ' + text);
  return end('no end');
}

const words = process.argv.slice(2);
const failures = [];
let runs = 0;
for (const device of DEVICES)
  for (const fault of Object.keys(FAULTS)) {
    const outcomes = new Map();
    for (const [season, weather] of Object.entries(WEATHERS))
      for (const [place, atmosphere] of Object.entries(PLACES)) {
        const name = [device, fault, season, place].join(', ');
        if (!words.every((word) => name.includes(word))) continue;
        const { how, wrong, said, charge } = run(device, weather, atmosphere, fault);
        runs++;
        outcomes.set(how, (outcomes.get(how) ?? 0) + 1);
        if (wrong.length) failures.push(`${name}: ${wrong.join('; ')}`);
        if (words.length) console.log(`${name}: ${how}, charge ${(100 * charge).toFixed(0)} %\n  ${said.join('\n  ')}`);
      }
    if (outcomes.size)
      console.log(
        `${device.padEnd(9)} ${fault.padEnd(24)} ${[...outcomes].map(([how, n]) => `${n} × ${how}`).join(', ')}`,
      );
  }
console.log(`\n${runs} runs, ${failures.length} in which the guide was wrong`);
for (const failure of failures) console.log(failure);
process.exit(failures.length ? 1 : 0);
