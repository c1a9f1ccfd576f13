/*
 * Plays out how a demo ends at a customer's, on a bench with simulated instruments. A test calls
 * visit for a project with readings of its own, opens a demo with choose, lets an instrument, an
 * import or a new unit interrupt it, and then checks that the demo is gone and what was there
 * before is back. The clock is faked, so deferred work happens only when a test advances it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import type { AnalyzerTest } from '../import/analyzer-code';
import { STAGING } from '../../global-vars/records';
import { STEP } from '../state/charge-procedure';
import { noteSender } from '../state/live-readings';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Differs from the demo sets on purpose, such as 144 against their 170 or 155 on the discharge
 * line, so that a leftover shows.
 */
const OWN = {
  elevation: 5280,
  pressure_atmospheric: 12.2,
  voltage_l1: 233,
  temperature_discharge_line: 144,
  temperature_discharge_line_captured: 1,
  refrigerant_charge_log_total: -1.5,
};

/** At a customer's with an R32 system, where something has been typed, captured and weighed. */
async function visit(project: string) {
  const bench = createBench();
  const { bluetooth, engine, globals, simulation, stream } = bench;
  await bluetooth.loaded;
  globals.projects['job'] = { equipmentKey: 'unit' };
  globals.equipment['unit'] = {};
  globals.activeProject = project;
  // Writes to the equipment of whichever project is active, so the project has to be set first.
  Object.assign(globals.equipmentOf()!, { refrigerant: { name: 'R32', hex: '#000' }, tonnage_nominal: '4' });
  engine.setActiveDisplay();
  await vi.advanceTimersByTimeAsync(100);
  // Entered only after the display's deferred work has run, so that the project's opening cannot
  // clear it.
  Object.assign(engine.data, OWN, { refrigerant_charge_log: [{ type: 'charge_adjustment', value: -1.5, tank: null }] });
  engine.source.temperature_discharge_line = 'Testo';
  engine.data_heating.draft = -0.03;
  const choose = async (demo: string) => {
    globals.toolboxData = demo;
    engine.functionForDidEnter();
    await vi.advanceTimersByTimeAsync(3000);
  };
  const switchOn = async (kit: string) => {
    simulation.power(kit);
    stream('fp');
    await vi.advanceTimersByTimeAsync(5000);
  };
  const expectOwnTest = () => {
    const { data, data_heating, source } = engine;
    expect(engine).toMatchObject({ mode: 'efficiency', refrigerant: { name: 'R32' }, tonnage_nominal: '4' });
    expect([engine.demo, globals.mode]).toEqual([undefined, 'efficiency']);
    expect(data).toMatchObject({ ...OWN, refrigerant_charge_log: [{ value: -1.5 }] });
    expect([data_heating.draft, source.temperature_discharge_line]).toEqual([-0.03, 'Testo']);
    // Nothing in visit supplies these, so a value found here can only have come from the demo.
    const { temperature_outdoor_dry_bulb, amperage_l1, pressure_static_total_external, efficiency } = data;
    const ofDemo = [temperature_outdoor_dry_bulb, amperage_l1, pressure_static_total_external, efficiency];
    expect([...ofDemo, data_heating.co].filter(Boolean)).toEqual([]);
  };
  return { ...bench, choose, switchOn, expectOwnTest };
}

const DEMOS = ['default-r22', 'default-nist', 'Heat Pump', 'Refrigeration', 'Gas Furnace', 'playback'];

// Two projects times six demos give twelve cases; the demo stands first in each pair to match the
// order in the title.
it.each([STAGING, 'job'].flatMap((project) => DEMOS.map((demo) => [demo, project] as const)))(
  'the demo "%s" ends in "%s" as soon as a probe sends, and the customer’s test goes on',
  async (demo, project) => {
    const { choose, engine, expectOwnTest, switchOn } = await visit(project);
    await choose(demo);
    // Without this check the test would also pass if the demo had never started.
    expect(engine.demo).toBeDefined();
    await switchOn('Fieldpiece probes');
    expectOwnTest();
    expect(engine.source.pressure_condenser).toBe('Fieldpiece');
  },
);

it('a scale alone ends a demo, too; probes that are not heard leave it', async () => {
  const { choose, engine, expectOwnTest, stream, switchOn } = await visit('job');
  // The stream is open but no instrument is powered, so a minute goes by and the demo's 350 stays.
  stream('fp');
  await choose('default');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(engine.data.pressure_condenser).toBe(350);
  await switchOn('Fieldpiece scale');
  expectOwnTest();
});

it('an analyzer that ends the demo of a furnace keeps the furnace mode', async () => {
  const { choose, engine, globals } = await visit(STAGING);
  await choose('Gas Furnace');
  // Does by hand what an analyzer's reading involves: the value, its source and its sender are all
  // in place before the check of the targets that ends the demo.
  engine.data_heating.co = 41;
  engine.source_heating.co = 'Caldrix';
  noteSender(engine, 'heating', 'co', { label: 'Caldrix', slot: null });
  engine.checkHeatingTargets('logit');
  await vi.advanceTimersByTimeAsync(100);
  expect([engine.demo, engine.mode, globals.mode, engine.activeBottomView]).toEqual([
    undefined,
    'Gas Furnace',
    'Gas Furnace',
    'info_heating',
  ]);
  // The measured 41 stays, the draft from before the demo returns, and the demo's oxygen of 7.3 is
  // gone.
  expect([engine.data_heating.co, engine.data_heating.draft, engine.data_heating.o2]).toEqual([41, -0.03, undefined]);
});

it('no demo starts while an instrument sends', async () => {
  const { choose, engine, globals, switchOn, told } = await visit('job');
  await switchOn('Fieldpiece probes');
  for (const demo of ['Heat Pump', 'playback']) await choose(demo);
  // Both attempts are refused, each with one message.
  expect([engine.demo, globals.mode, told]).toEqual([undefined, 'efficiency', Array(2).fill('Instruments Connected')]);
});

it('a guided charge that a demo leads through is not the customer’s', async () => {
  const { choose, engine, expectOwnTest, globals, switchOn } = await visit('job');
  // The customer's own place in the procedure; the steps taken below during the demo must not move
  // it or reach the project's log.
  engine.charge_airflow_current_step = STEP.nominalAirflow;
  await choose('default');
  engine.calculateChargeAirflowStep('yes');
  engine.initChargeAirflow();
  engine.calculateChargeAirflowStep('yes');
  engine.chargeAirflowHold(STEP.creepCheck);
  expect(globals.projects['job'].guided_charge).toMatchObject({ step: STEP.nominalAirflow, log: [-1.5] });
  await switchOn('Fieldpiece probes');
  expectOwnTest();
  // Gives a hold begun during the demo time to run out, which must not advance the customer's
  // step.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(engine.charge_airflow_current_step).toBe(STEP.nominalAirflow);
});

const channel = (name: string, unit: string, value: number) => ({
  type: { name },
  unit: { name: unit },
  values: [{ value }],
});

const GAS = { device: {}, properties: [], type: { name: 'Flue Gas' } };

it('what another app has measured, or a printed code, ends a demo, too', async () => {
  const { choose, engine, expectOwnTest, globals } = await visit('job');
  await choose('Gas Furnace');
  engine.importData({ device: { name: 'testo 550' }, properties: [], channels: [channel('HP', 'psi', 340)] });
  await vi.advanceTimersByTimeAsync(100);
  expectOwnTest();
  // The import holds only the high-side pressure, so the low side is null instead of keeping a
  // demo value.
  expect([engine.data.pressure_condenser, engine.data.pressure_evaporator]).toEqual([340, null]);

  for (const [measure, co2] of [
    [() => engine.importData({ ...GAS, channels: [{ type: { description: 'CO2' }, values: [{ value: 9 }] }] }), 9],
    [() => engine.decodedDataController({ co2: '8.1' } as AnalyzerTest), '8.1'],
  ] as const) {
    // The demo is chosen anew in each round, because the measurement before has ended it. The
    // furnace mode remains, as the new reading is a furnace's, and co2 keeps its form: the number
    // 9 or the text 8.1.
    await choose('Gas Furnace');
    measure();
    await vi.advanceTimersByTimeAsync(100);
    expect([engine.demo, globals.mode]).toEqual([undefined, 'Gas Furnace']);
    const { co, temperature_stack } = engine.data_heating;
    expect([engine.data_heating.co2, co, temperature_stack]).toEqual([co2, undefined, undefined]);
  }
});

it.each([STAGING, 'job'])('another unit in "%s" ends a demo, and has the mode from before it', async (project) => {
  const { choose, engine, globals } = await visit(project);
  await choose('Refrigeration');
  engine.beginUnit();
  expect([engine.demo, engine.mode, globals.mode]).toEqual([undefined, 'efficiency', 'efficiency']);
  // Another unit starts without readings, so even the customer's own 144 from before the demo must
  // not return.
  expect(engine.data.temperature_discharge_line).toBeUndefined();
});
