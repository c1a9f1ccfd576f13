/*
 * Plays whole measuring visits on a bench of simulated probes and checks which values end up in
 * the saved tests. `measuring` sets up a site and a unit, connects the probes, starts their
 * streams and hands back helpers. The tests then change the simulated readings, capture some of
 * them, save, and compare the saved data with what was captured or is live. All of it runs on a
 * fake clock, so nothing arrives, settles or expires until `wait` moves the time on.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Readings } from '../../../local/instruments/air-conditioner';
import { createBench } from '../../../local/instruments/bench';
import { hasUncaptured } from '../engine/state/capture';
import type { Data, HeatingData } from '../engine/state/families';
import type { HeatingKey } from '../engine/state/heating-keys';
import { STAGING, type TestMode } from '../global-vars/records';

// Months count from 0, so this is 1 June. The fake clock must be in place before the bench is
// created, or timers started there would run in real time.
beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2026, 5, 1) }));
afterEach(() => void vi.useRealTimers());

const MINUTE = 60_000;
const [RETURN, SUPPLY, TOTAL] = (['return', 'supply', 'total'] as const).map(
  (place) => `pressure_static_${place}_external` as const,
);

/** A technician whose probes measure a system, in the quick tests or in a project. */
async function measuring(place: 'quick tests' | 'project', mode: TestMode = 'efficiency') {
  const bench = createBench();
  const { bluetooth, engine, globals, simulation, stream, testo } = bench;
  await bluetooth.loaded;
  Object.assign(globals.sites, { house: {} });
  Object.assign(globals.equipment, { unit: {} });
  globals.projects['job'] = { siteKey: 'house', equipmentKey: 'unit' };
  globals.activeProject = place === 'project' ? 'job' : STAGING;
  if (place === 'quick tests') globals.setDefaultProject();
  engine.mode = globals.mode = mode;
  engine.setActiveDisplay();
  await engine.typedReadings.restoreAtStart();

  // Goes in steps of one second and calls `keep` after each: 3000 ms make three calls.
  const wait = async (ms: number) => {
    for (let passed = 0; passed < ms; passed += 1000) {
      await vi.advanceTimersByTimeAsync(1000);
      engine.typedReadings.keep();
    }
  };
  // Merges into the readings set before, so those not named stay as they were; an empty object
  // merely lets three seconds pass.
  const read = async (readings: Partial<Readings>) => {
    Object.assign(simulation.system.fixed, readings);
    await wait(3000);
  };
  // Gives the data of the newest test in the active project. If saving added none, an earlier test
  // would be returned, or the access would throw at the first one.
  const save = async () => {
    if (mode === 'Gas Furnace') engine.saveTemporaryTestHeating('Gas Furnace Data', 'Gas Furnace Test');
    else engine.startSnapshot();
    await wait(2000);
    return globals.projectOf()!.tests!.at(-1)!.testInfo!['data'] as Data & HeatingData;
  };
  // The name changes between the two calls, so that `settleCustomer` can compare it with what was
  // noted.
  const name = async (first_name: string) => {
    engine.visit.noteCustomer();
    Object.assign(globals.siteOf(STAGING)!, { customer: { first_name } });
    engine.visit.settleCustomer();
    await wait(1000);
  };

  simulation.power('Fieldpiece probes');
  simulation.power('Testo probes');
  bluetooth.onScanPage = true;
  // Not awaited here: the scan needs the fake clock to move, and waiting for it first would never
  // end.
  const finds = bluetooth.scanForTesto();
  await wait(8000);
  // Runs over a copy, so changes to the found list during saving cannot make the loop skip a
  // device.
  for (const device of (await finds).slice()) await bluetooth.saveDevice(device);
  const [manometer] = Object.values(testo.probes_active).filter(({ type }) => type === 'Manometer');
  const switchOff = async () => {
    // The status goes first, since a family that isn't streaming takes no packets and starts no
    // automatic connection.
    for (const family of ['fp', 'testo'] as const) bench[family].status = null;
    for (const type of ['Fieldpiece', 'Testo']) await bluetooth.disconnect({ type });
    await wait(30_000);
  };
  stream('fp');
  stream('testo');
  await wait(30_000);
  return { ...bench, manometer, name, read, save, switchOff, wait };
}

it.each(['quick tests', 'project'] as const)(
  'the test after a captured one has its own pressures: %s',
  async (place) => {
    const { engine, read, save } = await measuring(place);
    await read({ highPressure: 340 });
    engine.captureMeasurements('pressures-temperatures');
    await read({ highPressure: 350 });
    // Saved is the captured 340, not the live 350; with 0 digits the difference must stay below
    // 0.5.
    expect(Number((await save()).pressure_condenser)).toBeCloseTo(340, 0);
    // Refrigerant has been added, or the probes are at the next unit.
    await read({ highPressure: 380 });
    expect(Number(engine.data.pressure_condenser)).toBeCloseTo(380, 0);
    // Nothing was captured since the first save, so the live 380 counts again.
    expect(Number((await save()).pressure_condenser)).toBeCloseTo(380, 0);
  },
);

it.each(['quick tests', 'project'] as const)("so has a furnace's: %s", async (place) => {
  const { engine, read, save, switchOff } = await measuring(place, 'Gas Furnace');
  const captured: HeatingKey[] = ['temperature_supply', 'temperature_return', 'temperature_rise'];
  // The rise follows from supply and return: 126 - 70 = 56, and later 136 - 70 = 66, as the return
  // air stays at 70.
  const air = ({ temperature_supply, temperature_rise }: HeatingData) =>
    [temperature_supply, temperature_rise].map((value) => Math.round(Number(value)));
  await read({ supplyAir: 126, returnAir: 70 });
  for (const key of captured) engine.captureMeasurement(key, true);
  await read({ supplyAir: 136 });
  expect(air(await save())).toEqual([126, 56]);
  await read({});
  for (const key of captured) engine.captureMeasurement(key, true);
  await switchOff();
  // Saved twice with the probes off: the first save must not use up the captured values.
  for (const _time of [1, 2]) expect(air(await save())).toEqual([136, 66]);
});

it('what probes had captured that are off by now can be saved once more, but not for the next customer', async () => {
  const { engine, name, save, switchOff, wait } = await measuring('quick tests');
  await name('Ann');
  engine.captureMeasurements('pressures-temperatures');
  await switchOff();
  const { pressure_condenser: captured } = await save();
  // Makes sure that a real pressure was saved; otherwise two missing values would pass as equal in
  // the next check.
  expect(captured).toBeGreaterThan(100);
  expect((await save()).pressure_condenser).toBe(captured);
  await wait(50 * MINUTE);
  await name('Eve');
  // A missing value may be undefined or null; both pass.
  expect((await save()).pressure_condenser ?? null).toBeNull();
});

it("a circuit's test leaves what was captured for another circuit", async () => {
  const { engine, save } = await measuring('project');
  const captured = ['pressure_condenser', 'pressure_condenser2'] as const;
  for (const key of captured) {
    // The value is put straight into the data, because only the captured marks matter here.
    Object.assign(engine.data, { [key]: 300 });
    engine.captureMeasurement(key);
  }
  await save();
  // The save clears the mark of the first circuit, while that of circuit 2 stays.
  expect(captured.map((key) => !!engine.data[`${key}_captured`])).toEqual([false, true]);
});

it('one manometer is captured at the return, and then at the supply', async () => {
  const { engine, manometer, read, save, switchOff, testo } = await measuring('project');
  // Moves the one manometer to a place, captures there, and tells whether anything was left to
  // capture before and after.
  const measure = async (place: string, pressure: number) => {
    testo.mapProbe(manometer.serial, place);
    await read({ returnStatic: pressure });
    const canCapture = hasUncaptured(engine, 'static-pressures');
    engine.captureMeasurements('static-pressures');
    return [canCapture, hasUncaptured(engine, 'static-pressures')];
  };
  expect(await measure(RETURN, -0.2)).toEqual([true, false]);
  expect(await measure(SUPPLY, 0.25)).toEqual([true, false]);
  await switchOff();
  // The total is supply minus return, 0.25 - (-0.2) = 0.45, though the two were never measured at
  // once and the probes are off.
  expect((await save())[TOTAL]).toBeCloseTo(0.45, 3);
});

it('the gas input is that of the submitted manifold pressure, though the hose is off', async () => {
  const { engine, manometer, read, save, testo } = await measuring('project', 'Gas Furnace');
  const gas = async () => {
    const { gas_input, pressure_manifold, pressure_manifold_after } = await save();
    return [gas_input, pressure_manifold, pressure_manifold_after].map((value) => Number(Number(value).toFixed(1)));
  };
  testo.mapProbe(manometer.serial, 'pressure_manifold');
  // Both static readings get the same value, so the manometer shows it whichever of them it reads.
  await read({ returnStatic: 3.2, supplyStatic: 3.2 });
  const clocked = { gas_input: 100_000, gas_input_before: 100_000, pressure_manifold_before_captured: true };
  Object.assign(engine.data_heating, { pressure_manifold_before: 3.2, ...clocked });
  await read({ returnStatic: 3.5, supplyStatic: 3.5 });
  engine.keepFurnaceReadings(undefined, 'pressure_measurements');
  // It is vented within a second.
  await read({ returnStatic: 0.6, supplyStatic: 0.6 });
  await read({ returnStatic: 0, supplyStatic: 0 });
  // The input grows with the square root of the pressure: 100,000 × √(3.5 / 3.2) = 104,582.5. The
  // second save must give the same, although the live pressure is 0.
  expect([await gas(), await gas()]).toEqual(Array(2).fill([104_582.5, 3.5, 3.5]));
  await read({ returnStatic: 3.2, supplyStatic: 3.2 });
  // A live pressure replaces the submitted one, and at 3.2, as before, the input is the clocked
  // 100,000 again.
  expect(await gas()).toEqual([100_000, 3.2, 3.2]);
});
