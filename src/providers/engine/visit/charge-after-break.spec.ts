/*
 * Plays short scripts of a technician's day against an engine and checks whether a guided charge
 * that was left goes on, begins anew or is asked about, and whose records hold the weighed pounds.
 * A script such as "at 38 | measure | charge 12" runs its deeds one after another, on a clock, a
 * place and a dialog that the script controls. After a deed other than a move or a sleep, three
 * seconds pass, so that a search for the place or a question can finish. The outcome is read as
 * one line of text, from the engine or from the stored records.
 */
import { expect, it, vi } from 'vitest';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { renewSystem } from '../../global-vars/quick-tests/renewed-system';
import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { createEngine } from '../create-engine';
import { loadDemoSet } from '../demo/demo-sets';
import { SilentDialogs } from '../stand-ins';
import { STEP } from '../state/charge-procedure';
import { keepCharge } from '../state/charge-progress';
import { noteSender, stopSending } from '../state/live-readings';

const MINUTE = 60_000;
/** °F and psig of a system that cools well with a valve. */
const SOUND = {
  pressure_evaporator: 130,
  pressure_condenser: 340,
  temperature_suction_line_condenser: 56,
  temperature_liquid_line: 96,
  temperature_entering_dry_bulb: 75,
  temperature_leaving_dry_bulb: 55,
} as const;
type Measured = keyof typeof SOUND;

/** A technician's guided charges in the quick tests, on a phone that sleeps whenever nothing is done. */
async function phoneInTheQuickTests() {
  let now = 0;
  let latitude: number | undefined;
  // Null is what the dialog gives until a script sets an answer. The charge code compares the
  // answer with 'Another System', so null counts as the same system: the row that ends with
  // "question closes | measure" sets no answer, and its 12 lb go on after one question.
  let answer: string | null = null;
  let asked = 0;
  let isAsking = false;
  const dialogs = new SilentDialogs();
  dialogs.isAsking = () => isAsking;
  // Counts the question about the system and no other. Any other dialog gets null and leaves
  // `asked` as it is, so the count in the results can be exact.
  dialogs.ask = async (title) => {
    if (title !== 'Another System?') return null;
    asked++;
    return answer as never;
  };
  const position = async () =>
    latitude === undefined ? Promise.reject(new Error('No position')) : { latitude, longitude: -121, accuracy: 5 };
  const store = new MemoryStore();
  // Starts the app, or starts it anew over the same store. With `before`, the records are handed
  // on by reference, while the engine is a new one. They must be in place before `renewSystem`,
  // which works on these globals and whose result `restoreAtStart` needs.
  const start = async (before?: ReturnType<typeof createEngine>['globals']) => {
    const phone = createEngine({ store, dialogs, position, clock: { now: () => now } });
    const { engine, globals } = phone;
    if (before) {
      const { projects, sites, equipment } = before;
      Object.assign(globals, { projects, sites, equipment });
    }
    const renewed = before && renewSystem(globals);
    globals.setDefaultProject();
    engine.mode = globals.mode = 'efficiency';
    engine.setActiveDisplay();
    await engine.typedReadings.restoreAtStart(renewed);
    return phone;
  };
  let phone = await start();
  // A timer fires after the promises that are ready have run. So the search for the place and the
  // answer to the question, which the charge code awaits, get through before the next second
  // begins.
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  const live = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      now += 1000;
      phone.engine.typedReadings.keep();
      await settle();
    }
  };

  const deeds: Record<string, (what: string) => unknown> = {
    at: (place) => void (latitude = place === 'nowhere' ? undefined : Number(place)),
    /** The probes are switched on, and stay on. */
    measure() {
      for (const key of Object.keys(SOUND) as Measured[]) {
        noteSender(phone.engine, 'cooling', key, { label: 'Testo', slot: null });
        Object.assign(phone.engine.data, { [key]: SOUND[key] });
        Object.assign(phone.engine.source, { [key]: 'Testo' });
      }
      phone.engine.runCalculations('Testo');
    },
    pack() {
      for (const key of Object.keys(SOUND) as Measured[]) stopSending(phone.engine, 'cooling', key, 'Testo');
    },
    /** A piston's charge, with so many pounds weighed until now. */
    charge(pounds) {
      // Takes the charge through the engine's own steps by confirming before and after the jump to
      // `startSystem`. `beforeCharging` comes ahead of the log, because the visit must first
      // settle whose charge it is. Pounds are logged as negative values, "charge 12" as -12, and
      // the log is replaced here, whereas `weigh` adds to it.
      const { engine } = phone;
      engine.metering_device = 'Piston';
      engine.showChargeAirflow = true;
      engine.calculateChargeAirflowStep('confirm');
      engine.charge_airflow_current_step = STEP.startSystem;
      engine.calculateChargeAirflowStep('confirm');
      engine.visit.beforeCharging();
      engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -Number(pounds), tank: null }];
      keepCharge(engine);
    },
    // After a break at another house, `beforeCharging` merely starts the search for the place, so
    // 3 lb first land behind the 12 lb in one log. Once the house is known to be another one,
    // `leave` cuts off as many entries as the kept charge has, here one, and the new charge begins
    // with the 3 lb.
    weigh(pounds) {
      phone.engine.visit.beforeCharging();
      phone.engine.data.refrigerant_charge_log?.push({ type: 'charge_adjustment', value: -Number(pounds), tank: null });
      keepCharge(phone.engine);
    },
    /** Another question is opened, or closed. */
    question: (what) => void (isAsking = what === 'opens'),
    tap: () => phone.engine.calculateChargeAirflowStep('confirm'),
    answer: (text) => void (answer = text),
    type: (airflow) => {
      phone.engine.data.airflow = Number(airflow);
      phone.engine.visit.noteTyped('data', 'airflow');
    },
    /** Types the present customer's name. */
    name(name) {
      phone.engine.visit.noteCustomer();
      Object.assign((phone.globals.siteOf(STAGING)!.customer ??= {}), { name });
      phone.engine.visit.settleCustomer();
    },
    serial: (condenser_serial) => Object.assign(phone.globals.equipmentOf()!, { condenser_serial }),
    demo: () => loadDemoSet(phone.engine, 'refrigeration'),
    back: () => phone.engine.typedReadings.returnFromDemo(),
    factory: (lbsFactoryCharge) => Object.assign(phone.globals.equipmentOf()!, { lbsFactoryCharge }),
    restart: async () => (phone = await start(phone.globals)),
    /** So many minutes pass while the phone is locked. */
    sleep: (minutes) => void (phone.engine.unlocked = now += Number(minutes) * MINUTE),
    test: () => phone.engine.startSnapshot(),
  };
  return {
    async play(day: string) {
      for (const deed of day.split(' | ')) {
        const [name, what] = deed.split(/ (.*)/);
        await deeds[name](what);
        // A move or a sleep is not followed by a second of the app, so the next deed is the first
        // thing it sees at the new place or after waking.
        if (!['at', 'sleep'].includes(name)) await live(3);
      }
    },
    get engine() {
      return phone.engine;
    },
    get globals() {
      return phone.globals;
    },
    /** Whose records hold which weighed pounds: "Ann 12". */
    get weighed() {
      // The present charge comes from the staging project, earlier ones from the `quick_tests` of
      // the systems; both may hold more under `work_on_systems`. Each log entry counts by itself,
      // so a charge that went on from 12 with 3 more reads "Ann 12, Ann 3". Sorting makes the
      // order of the records irrelevant.
      const { equipment, projects, sites } = phone.globals;
      const nameAt = (siteKey = STAGING) => sites[siteKey]?.customer?.name || 'nobody';
      const poundsIn = ({ guided_charge, work_on_systems }: ProjectRecord): number[] =>
        [guided_charge, ...Object.values(work_on_systems ?? {}).map((work) => work?.guided_charge)].flatMap((charge) =>
          charge ? charge.log.map((value) => -value) : [],
        );
      const present = poundsIn(projects[STAGING]).map((pounds) => `${nameAt(projects[STAGING].siteKey)} ${pounds}`);
      const earlier = Object.values(equipment).flatMap(({ quick_tests = {}, siteKey }) =>
        poundsIn(quick_tests).map((pounds) => `${nameAt(siteKey)} ${pounds}`),
      );
      return [...earlier, ...present].sort().join(', ');
    },
    /** Where the charge on the screen stands, the pounds that count for it, and how often it was asked about. */
    get charge() {
      // "goes on" hides the step number, since the charge then follows the readings; "step 0" is a
      // charge that has been reset. Subtracting the logged -12 from 0 gives 12 lb.
      const { charge_airflow_current_step: step, charge_airflow_precheck: isLive, data } = phone.engine;
      const pounds = (data.refrigerant_charge_log ?? []).reduce((sum, { value }) => sum - Number(value), 0);
      return `${isLive ? 'goes on' : `step ${step}`}, ${pounds} lb, asked ${asked}`;
    },
  };
}

/**
 * Fifty minutes are a break, so without a known place the technician is asked. The fifteen minutes
 * of another row are not, and the charge goes on unasked.
 */
const LEFT = 'measure | charge 12 | pack | sleep 50';

// In the row with the fetched part, the charge is left at 38.4, but the kept one survives, as
// nothing is weighed there. Back at 38 after 30 more minutes, the unlocked phone is found at the
// old house and the 12 lb return. The two latitudes are about 44 km apart.
it.each<[string, charge: string]>([
  // At another house it begins anew, at the same one it goes on.
  [`at 38 | ${LEFT} | at 38.4 | measure`, 'step 0, 0 lb, asked 0'],
  [`at 38 | ${LEFT} | measure`, 'goes on, 12 lb, asked 0'],
  [`at 38 | ${LEFT} | at 38.4 | restart | measure`, 'step 0, 0 lb, asked 0'],
  [`at 38 | ${LEFT} | restart | measure`, 'goes on, 12 lb, asked 0'],
  // The probes are on all the time, or the drive is short.
  ['at 38 | measure | charge 12 | sleep 50 | at 38.4 | measure', 'step 0, 0 lb, asked 0'],
  ['at 38 | measure | charge 12 | pack | sleep 10 | at 38.4 | measure', 'step 0, 0 lb, asked 0'],
  // The technician has fetched a part, with the probes on in the truck.
  [`at 38 | ${LEFT} | at 38.4 | measure | sleep 30 | at 38 | measure`, 'goes on, 12 lb, asked 0'],
  // The phone knows its place never, or not always.
  [`answer Another System | ${LEFT} | measure`, 'step 0, 0 lb, asked 1'],
  [`answer Same System | ${LEFT} | measure | sleep 5 | measure | type 1200`, 'goes on, 12 lb, asked 1'],
  [`answer Same System | ${LEFT} | at 38 | measure`, 'goes on, 12 lb, asked 1'],
  [`at 38 | answer Another System | ${LEFT} | at nowhere | restart | measure`, 'step 0, 0 lb, asked 1'],
  ['measure | charge 12 | sleep 15 | measure', 'goes on, 12 lb, asked 0'],
  // Two systems in one house, whose place the phone finds out later.
  [`answer Another System | ${LEFT} | measure | at 38 | sleep 30 | measure`, 'step 0, 0 lb, asked 1'],
  [
    `at 38 | answer Another System | ${LEFT} | at nowhere | measure | at 38 | sleep 30 | measure`,
    'step 0, 0 lb, asked 1',
  ],
  // A tap waits until it is known whose the charge is.
  [`at 38 | ${LEFT} | at 38.4 | tap`, 'step 0, 0 lb, asked 0'],
  [`answer Another System | ${LEFT} | tap`, 'step 0, 0 lb, asked 1'],
  [`at 38 | ${LEFT} | tap | measure`, 'goes on, 12 lb, asked 0'],
  // Nobody is asked twice, before he works again, or while he answers another question.
  [`answer Another System | ${LEFT} | measure | restart | measure`, 'step 0, 0 lb, asked 1'],
  [`answer Same System | ${LEFT} | measure | restart | measure`, 'goes on, 12 lb, asked 1'],
  [`${LEFT} | question opens | measure`, 'goes on, 12 lb, asked 0'],
  [`${LEFT} | question opens | measure | question closes | measure`, 'goes on, 12 lb, asked 1'],
  [LEFT, 'goes on, 12 lb, asked 0'],
  [`answer Another System | ${LEFT} | type 1200`, 'step 0, 0 lb, asked 1'],
])('a guided charge goes on only at its own system: %s', async (day, charge) => {
  const phone = await phoneInTheQuickTests();
  await phone.play(day);
  expect(phone.charge).toBe(charge);
});

it.each<[string, weighed: string]>([
  [`at 38 | name Ann | ${LEFT} | at 38.4 | measure | charge 3 | name Bob`, 'Ann 12, Bob 3'],
  [`at 38 | name Ann | ${LEFT} | at 38.4 | measure | test | name Bob`, 'Ann 12'],
  // The phone still looks for its place.
  [`at 38 | name Ann | ${LEFT} | at 38.4 | weigh 3`, 'Ann 12, nobody 3'],
  [`at 38 | name Ann | ${LEFT} | weigh 3`, 'Ann 12, Ann 3'],
  // Nothing is charged in a demo.
  [`at 38 | name Ann | ${LEFT} | at 38.4 | measure | demo | back | charge 3 | name Bob`, 'Ann 12, Bob 3'],
  [
    `at 38 | name Ann | ${LEFT} | at 38.4 | measure | charge 3 | sleep 40 | at 38.8 | measure | charge 5 | name Eve`,
    'Ann 12, Eve 5, nobody 3',
  ],
  [`name Ann | ${LEFT} | answer Another System | measure | charge 3 | name Bob`, 'Ann 12, Bob 3'],
  // Ann has two systems.
  [`name Ann | serial A-1 | ${LEFT} | answer Another System | measure | charge 3`, 'Ann 12, Ann 3'],
])('refrigerant stays with the customer for whom it was weighed: %s', async (day, weighed) => {
  const phone = await phoneInTheQuickTests();
  await phone.play(day);
  expect(phone.weighed).toBe(weighed);
});

it('another system of the same customer is charged by its own nameplate', async () => {
  const phone = await phoneInTheQuickTests();
  await phone.play(`name Ann | serial A-1 | factory 12 | ${LEFT} | answer Another System | measure | charge 3`);
  const { condenser_serial, lbsFactoryCharge } = phone.globals.equipmentOf()!;
  expect([condenser_serial, lbsFactoryCharge]).toEqual([undefined, undefined]);
  // The first system must still exist with its own nameplate after the second one has begun. The
  // factory charge is the text '12', because the script passes its words on unconverted.
  const systems = Object.values(phone.globals.equipment);
  expect(systems).toContainEqual(expect.objectContaining({ condenser_serial: 'A-1', lbsFactoryCharge: '12' }));
});

it('is asked about as soon as nothing is typed, though its check had ended and the next system needs something else', async () => {
  const phone = await phoneInTheQuickTests();
  // While another dialog is open, the charge code gets undefined for its question and sets its
  // times back, so it tries again a second later.
  await phone.play(`${LEFT} | question opens | measure`);
  const { engine } = phone;
  // Fakes `setTimeout` alone, so that the timer of the hold can be fired without waiting. The real
  // one must be back before the next `play`, whose seconds each wait for a timer and would
  // otherwise never end.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  engine.charge_airflow_current_step = STEP.done;
  engine.charge_airflow_end = { says: 'Charge & Airflow Complete' } as never;
  engine.chargeAirflowHold(STEP.addSome);
  vi.runOnlyPendingTimers();
  vi.useRealTimers();
  await phone.play('answer Another System | question closes | measure');
  expect(phone.charge).toBe('step 0, 0 lb, asked 1');
});
