/*
 * Puts a simulated air conditioner through scripted visits and checks which five readings remain
 * once the probes are off, out of reach or on a changed system. atAirConditioner sets up project,
 * instruments and clock and returns helpers that share one engine and one simulation; `does` runs
 * named steps in order, and `save` or `shown` reads the result. The fake clock stands still
 * between passes, so a change to the simulation needs a `pass` before readings can follow it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../local/instruments/bench';
import { MemoryStore } from '../../platform/storage/memory-store';
import { submitCooling } from '../engine/state/taken-off';
import type { ProjectRecord } from '../global-vars/records';

beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2027, 6, 5) }));
afterEach(() => void vi.useRealTimers());

const KITS = ['Fieldpiece probes', 'Fieldpiece manifold', 'iDVM550 clamp meter'];
const PLACES = ['Gauges', 'Pipe clamps', 'Air probes', 'Outdoor probe', 'Clamp meter'] as const;

const METERED = { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' };

/** A phone at an air conditioner whose fan power has been captured. The app keeps what was typed each second. */
async function atAirConditioner(type: string, store = new MemoryStore(), records?: ProjectRecord, seconds = 30) {
  const bench = createBench({ store });
  const { bluetooth, engine, globals, simulation, stream } = bench;
  await bluetooth.loaded;
  const job = records ?? { siteKey: 'house', equipmentKey: 'unit', specialProjectType: type };
  Object.assign(globals.projects, { job });
  Object.assign(globals.sites, { house: {} });
  Object.assign(globals.equipment, { unit: { ...METERED, tonnage_nominal: 3 } });
  globals.activeProject = 'job';
  globals.mode = engine.mode = 'efficiency';
  engine.setActiveDisplay();
  await engine.typedReadings.restoreAtStart();
  // `keep` runs after each advance, so a larger pace means fewer rounds: 1800 seconds at a pace of
  // 5 take 360.
  const pass = async (seconds: number, pace = 1) => {
    for (let i = 0; i < seconds; i += pace) {
      await vi.advanceTimersByTimeAsync(pace * 1000);
      engine.typedReadings.keep();
    }
  };
  const power = (isOn: boolean) => KITS.forEach((kit) => simulation.power(kit, isOn));
  simulation.system.places.pace = 10;
  const put = (where: 'taken off' | 'in place') => PLACES.forEach((one) => simulation.put(one, where));
  // A restarted phone finds the probes already off the unit and gets no fan power entered, so good
  // readings have to come from what was kept.
  if (records) put('taken off');
  else Object.assign(engine.data, { power_ahu: 430, power_ahu_captured: 1 });
  simulation.world.play('IDVM550', [['2400 W 240.0 V 10.50 A', 0]]);
  power(true);
  stream('fp');
  void bluetooth.connect({ id: 'IDVM550', type: 'Dezorad iDVM550' });
  await pass(records ? 30 : seconds);
  // The order is that of SOUND and OVERCHARGED. A missing or null reading becomes NaN, which
  // toEqual matches with NaN, so it can't pass for a measured 0.
  const rounded = (data: object) =>
    ['pressure_condenser', 'superheat', 'temperature_entering_dry_bulb', 'temperature_split', 'power_condenser'].map(
      (key) => Math.round(Number((data as Record<string, unknown>)[key] ?? NaN)),
    );
  const steps = {
    'submits all': () => GROUPS.forEach((group) => submitCooling(engine, group)),
    'takes all off': () => (put('taken off'), pass(20)),
    'puts all on again': () => (put('in place'), pass(20)),
    'goes out of their reach': () => (power(false), pass(90)),
    'adds refrigerant': () => ((simulation.system.fault = 'Too much refrigerant'), pass(30)),
    'switches the system off': () => {
      Object.assign(simulation.system.fixed, { highPressure: 180, lowPressure: 178, liquidLine: 100, suctionLine: 80 });
      return pass(90);
    },
    'clears the pressures': () => engine.clearCapturedMeasurements('pressures-temperatures'),
    'works for half an hour': () => pass(1800, 5),
  };
  return {
    ...bench,
    pass,
    does: async (text: string) => {
      // Steps run one after another. The cast hides a misspelt name from the compiler; it fails
      // here, as a call of undefined.
      for (const step of text.split(', ')) await steps[step as keyof typeof steps]();
    },
    restart: () => atAirConditioner(type, store, structuredClone(globals.projects['job'])),
    shown: () => rounded(engine.data),
    save: () => {
      engine.startSnapshot('test in');
      return rounded(globals.projectOf()!.tests!.at(-1)!.testInfo!['data'] as object);
    },
  };
}
const GROUPS = ['outdoor', 'indoor', 'electrical'] as const;

const SOUND = [392, 10, 75, 20, 2400];
/**
 * Against SOUND, the condenser pressure rises from 392 to 447, while superheat falls from 10 to 6
 * and the split from 20 to 18.
 */
const OVERCHARGED = [447, 6, 75, 18, 2400];

// Readings that follow the submission still count while the probes sit on a running system: added
// refrigerant turns 392 into 447. Those of a stopped system, or of probes taken off, don't. For
// VUZO IEMF the submitted values stand even against added refrigerant.
it.each([
  ['A/C System Test', 'submits all, takes all off', SOUND],
  ['VUZO IEMF', 'submits all, takes all off', SOUND],
  ['A/C System Test', 'submits all, goes out of their reach', SOUND],
  ['A/C System Test', 'submits all, takes all off, goes out of their reach', SOUND],
  ['A/C System Test', 'submits all, adds refrigerant', OVERCHARGED],
  ['A/C System Test', 'submits all, adds refrigerant, takes all off', OVERCHARGED],
  ['A/C System Test', 'submits all, adds refrigerant, switches the system off, takes all off', OVERCHARGED],
  ['A/C System Test', 'submits all, switches the system off, takes all off', SOUND],
  ['VUZO IEMF', 'submits all, adds refrigerant, takes all off', SOUND],
  ['A/C System Test', 'submits all, takes all off, adds refrigerant, puts all on again', OVERCHARGED],
  ['A/C System Test', 'submits all, takes all off, clears the pressures', [NaN, NaN, 75, 20, 2400]],
])('%s: the test of who %s says %j', async (type, text, saved) => {
  const phone = await atAirConditioner(type);
  await phone.does(text);
  expect(phone.save()).toEqual(saved);
});

it('what was submitted outlasts a restart and is saved twice, but is gone half an hour later', async () => {
  const before = await atAirConditioner('A/C System Test');
  await before.does('submits all, takes all off');
  const phone = await before.restart();
  for (let time = 0; time < 2; time++) {
    expect(phone.save()).toEqual(SOUND);
    await phone.does('takes all off');
  }
  await phone.does('works for half an hour');
  // Read from the engine without saving: after 1800 seconds off the unit, the submitted values
  // have given way to live ones.
  expect(phone.shown()).toEqual([0, 155, 110, 0, 0]);
});

it.each([240, 20])('a system is as steady as it was when it was submitted after %d seconds', async (seconds) => {
  const phone = await atAirConditioner('A/C System Test', undefined, undefined, seconds);
  const { system_wide } = phone.engine.diagnostics;
  const steadiness = system_wide.stability;
  // Stability is falsy after 240 seconds and truthy after 20, so the comparison below covers both
  // states.
  expect(!steadiness).toBe(seconds > 60);
  await phone.does('submits all, takes all off');
  expect(phone.engine.diagnostics.system_wide.stability).toBe(steadiness);
});
