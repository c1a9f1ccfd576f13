// A technician who does exactly what the guided charge tells him, and knows nothing else.
import { forgetTimers, pass } from './clock.mjs';
import { start, TONS } from './test-engine.mjs';

/** What the technician repairs when the guide tells him to, and how the system is then. */
const REPAIRS = [
  [
    /increase airflow|airflow restriction|check the airflow/i,
    ({ airflow }) => ({ airflow: airflow < 0.97 ? 1 : airflow * 1.1 }),
  ],
  [
    /(decrease|lower) .*(airflow|blower)|high airflow/i,
    ({ airflow }) => ({ airflow: airflow > 1.03 ? 1 : airflow * 0.9 }),
  ],
  [/dirty condenser/i, () => ({ fouling: 0 })],
  [/restriction|gets too little|metering device|valve/i, () => ({ restriction: 0, wrongPiston: 0 })],
  [/bulb|valve|metering device|superheat has fallen/i, () => ({ looseBulb: 0 })],
  [/compressor(?! off)/i, () => ({ wear: 0 })],
  [/non-condensable/i, ({ foreignGas, charge }) => ({ foreignGas: 0, charge: foreignGas ? 1 : charge })],
];
/** Where a system can't be charged today, saying so is an end as well. */
const ANOTHER_DAY = /wait for \d/i;

const POUNDS = 3 * TONS;
const SECOND = 1000;
const MINUTE = 60;

/** The pounds that an instruction names. */
const pounds = (text) => Number(/([\d.]+) ?lb/.exec(text)?.[1] ?? 0) + Number(/([\d.]+) ?oz/.exec(text)?.[1] ?? 0) / 16;

const stepOf = ({ charge_airflow_procedure: steps, charge_airflow_current_step: step }) => steps[step];

/** How far the charge and the air are from right. */
const isOff = ({ charge, airflow }) => Math.abs(charge - 1) + Math.abs(airflow - 1);

/** Follows the guide until it has nothing more to say. */
export function followGuide(house) {
  forgetTimers();
  const { engine, system } = start(house);
  const before = isOff(system);
  const said = [];
  let settled = system.readings;
  const readings = { ...settled };
  let text = '';
  let since = 0;
  let busyUntil = 0;

  const change = (changes, until) => {
    Object.assign(system, changes);
    settled = system.readings;
    busyUntil = until;
  };
  const end = (how) => {
    const sound = Object.keys(house.change).every(
      (part) => part === 'charge' || system[part] === (part === 'airflow' ? 1 : 0),
    );
    return { how, said, charge: system.charge, airflow: system.airflow, sound, isWorse: isOff(system) > before + 0.06 };
  };

  engine.charge_airflow_procedure[5].result = 'yes';
  engine.charge_airflow_procedure[9].speed = 'medium';
  for (const key in readings) engine.source[key] = 'Fieldpiece';
  Object.assign(engine.data, readings);
  engine.charge_airflow_current_step = 11;
  engine.calculateChargeAirflowStep('confirm');
  for (let second = 0; second < 180 * MINUTE; second++) {
    for (const key in settled) readings[key] += (settled[key] - readings[key]) / MINUTE;
    Object.assign(engine.data, readings);
    engine.runCalculations();
    pass(SECOND);
    const { description, button_type } = stepOf(engine);
    const now = description.replace(/\d+:\d\d/, '');
    if (now !== text) [text, since] = [now, second];
    if (said.at(-1) !== text) said.push(text);
    // The technician reads, does what the guide says, and gives the system time to answer.
    if (second < busyUntil || second - since < 5) continue;
    const later = second + 5 * MINUTE;
    const repairs = REPAIRS.filter(([told]) => told.test(text)).map(([, repair]) => repair(system));
    if (button_type === 'green flag') {
      change(Object.assign({}, ...repairs));
      return end('complete');
    }
    if (/^(slowly )?add /i.test(text)) change({ charge: system.charge + pounds(text) / POUNDS }, later);
    else if (/^remove /i.test(text)) change({ charge: system.charge - pounds(text) / POUNDS }, later);
    else if (button_type === 'restart_timer') {
      change(Object.assign({}, ...repairs), later);
      engine.calculateChargeAirflowStep('confirm');
    } else if (ANOTHER_DAY.test(text)) return end('another day');
    else if (second - since > 12 * MINUTE) {
      // What stands at the end without a button is the guide's last word.
      change(Object.assign({}, ...repairs), later);
      return end(/^charge (set|complete)/i.test(text) ? 'complete' : 'no end');
    }
  }
  return end('no end');
}
