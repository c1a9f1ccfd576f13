/*
 * Tests Grills together with a real engine, while the manometer is a plain object and the browser
 * only records the addresses it is given. Each test starts with a new engine whose project is
 * 'Title 24 - AOR', the setting in which these tests can capture; tests of other projects change
 * specialProjectType themselves. They follow an airflow that is typed, captured from the manometer
 * or imported from the hood until it is stored, shown and cleared.
 */
import { beforeEach, expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import type { Data } from '../../../../providers/engine/state/families';
import { Grills } from './grills';

/**
 * As it stands, this manometer counts as measuring airflow; tests override single fields to change
 * that. Its values have decimals so that rounding shows: 1133.4 is stored as 1133, and 48.26 as
 * 48.3.
 */
const manometer = {
  connected: true,
  channel_b_mode: '12',
  channel_b_value: 1133.4,
  nsop_value: 48.26,
  flow_device: '3',
};
/**
 * Shared by the whole file and not emptied between tests. The exact comparison in the hood's test
 * holds because no other test opens an address.
 */
const opened: string[] = [];
const browser = { outside: async (address: string) => void opened.push(address) };

let { engine, globals } = createEngine();
beforeEach(() => {
  ({ engine, globals } = createEngine());
  globals.projects['staging']!.specialProjectType = 'Title 24 - AOR';
});

it('sums up the grills, text or number', () => {
  const grills = new Grills(engine, globals, undefined, browser);
  grills.addGrill();
  // Grills without a reading count as 0, so the sum is 0 and not null.
  expect(engine.data.airflow).toBe(0);
  const [first, second] = engine.grills;
  grills.saveGrill(first!, '95');
  grills.saveGrill(second!, 15);
  expect(engine.data.airflow).toBe(110);
  engine.data.velocity_face_filter2 = 300;
  grills.removeGrill(1);
  // After the removal one grill is left, so removeGrill deletes the velocity numbered 1 + 1 = 2,
  // and the sum falls from 110 back to 95.
  expect([engine.data.airflow, engine.data.velocity_face_filter2]).toEqual([95, undefined]);
  // Leaving a grill's entry restores a sum that was cleared, but doesn't replace a total that is there.
  Object.assign(engine, { targets: { airflow: 1200 } });
  for (const [total, then] of [
    [null, 95],
    [900, 900],
  ] as const) {
    engine.data.airflow = total;
    grills.leaveGrill(engine.grills[0]!);
    expect(engine.data.airflow).toBe(then);
  }
});

it('neither the findings nor a saved test count an emptied airflow', () => {
  globals.projects['staging']!.specialProjectType = undefined;
  const grills = new Grills(engine, globals, undefined, browser);
  const [grill] = engine.grills;
  for (const [typed, saved] of [
    [900, 900],
    [null, undefined],
  ] as const) {
    grills.saveGrill(grill!, typed);
    engine.runCalculations();
    engine.takeSnapshot('A/C System Snapshot', 'Open');
    const { data } = engine.savedTest!.testInfo as { data: Data };
    // The two results are opposites. 900 is saved and target_ref isn't -10; for the emptied grill,
    // whose sum is 0, nothing is saved and target_ref is -10.
    expect([data.airflow, engine.diagnostics.airflow?.target_ref === -10]).toEqual([saved, !saved]);
  }
});

it('keeps what was captured from the manometer, shows it in a free row, and lets it go again', () => {
  const grills = new Grills(engine, globals, manometer, browser);
  const [first] = engine.grills;
  // Nothing is stored yet: the 1133.4 comes straight from the manometer, which also makes the row
  // read-only.
  expect([grills.shown(first!), grills.canCapture(first!), grills.readOnly(first!)]).toEqual([1133.4, true, true]);
  grills.saveAirflow();
  grills.addGrill();
  // addGrill recalculates the sum, but calcAirflow leaves a total with the source 'dg-1000' alone.
  // Otherwise the two empty grills would turn 1133 into 0.
  expect(engine.data).toMatchObject({ airflow: 1133, nsop: 48.3 });
  expect(engine.source).toMatchObject({ airflow: 'dg-1000', airflow_flow_device: '3' });
  expect(engine.grills.map((grill) => [grills.shown(grill), grills.canClear(grill)])).toEqual([
    [1133, true],
    [undefined, false],
  ]);
  grills.resetAirflow();
  expect([engine.data.airflow, engine.data.nsop, engine.source.airflow]).toEqual([null, undefined, '']);
});

it('a capture in a demo belongs to the customer’s own test', () => {
  // The 233 is set before the demo's values come in. saveAirflow returns from the demo before it
  // takes hold of engine.data, so 1133 ends up beside the 233, without the demo's amperage and
  // pressure.
  engine.data.voltage_l1 = 233;
  engine.defaultData();
  new Grills(engine, globals, manometer, browser).saveAirflow();
  const { airflow, amperage_l1, pressure_condenser, voltage_l1 } = engine.data;
  expect([airflow, voltage_l1, Boolean(amperage_l1 || pressure_condenser)]).toEqual([1133, 233, false]);
});

it('a capture leaves what was typed in its grill', () => {
  const grills = new Grills(engine, globals, manometer, browser);
  grills.addGrill();
  grills.saveGrill(engine.grills[0]!, 500);
  // The typed 500 makes the first grill hold its own airflow, so only the second can capture.
  expect(engine.grills.map((grill) => grills.canCapture(grill))).toEqual([false, true]);
  grills.saveAirflow();
  // The total is 1133, not 1633, since the manometer measures the whole airflow. It is shown in
  // the second row, the first one that is free.
  expect([engine.data.airflow, engine.grills.map((grill) => grills.shown(grill))]).toEqual([1133, [500, 1133]]);
});

it.each([
  ['another mode', { ...manometer, channel_b_mode: 2 }],
  ['no airflow', { ...manometer, channel_b_value: 0 }],
  ['no connection', { ...manometer, connected: false }],
])('captures nothing with %s', (_case, silent) => {
  // An airflow set beforehand shows that a failed capture clears the total instead of keeping the
  // old one.
  engine.data.airflow = 900;
  new Grills(engine, globals, silent, browser).saveAirflow();
  expect(engine.data.airflow).toBeNull();
});

it("gives the hood's next reading to the grill that asked for it", () => {
  const grills = new Grills(engine, globals, undefined, browser);
  grills.addGrill();
  grills.testTesto420(engine.grills[1]!);
  expect(opened).toEqual(['testot420://start?bundleid=zv']);
  expect(engine.grills.map(({ grillToFill }) => grillToFill)).toEqual([false, true]);

  const hood = (airflow: unknown) => ({
    device: { name: 'testo 420' },
    properties: [],
    channels: [
      ['cfm', airflow],
      ['°F', 70],
      ['%RH', 50],
    ].map(([unit, value]) => ({ type: { name: '' }, unit: { name: unit }, values: [{ value }] })),
  });
  // '1e999' overflows to Infinity as a number and must not be stored. The grill's request outlives
  // it, as the next import still fills the second grill.
  engine.importData(hood('1e999'));
  expect(engine.grills[1]!.airflow).toBeNull();
  engine.importData(hood(500));
  // The first grill has no reading and counts as 0, so the total equals the second grill's
  // airflow.
  expect([engine.grills[0]!.airflow, engine.data.airflow]).toEqual([undefined, engine.grills[1]!.airflow]);
  expect(engine.data.airflow).toBeGreaterThan(480);

  grills.addGrill();
  const added = engine.grills[2]!;
  // Only a total from the manometer moves into a free row; one from the hood leaves the added
  // grill empty, with nothing to clear.
  expect([grills.shown(added), grills.canClear(added)]).toEqual([undefined, false]);

  // Once the hood's grill is gone, the others can be typed.
  grills.removeGrill(2);
  // The grill with the hood's reading is still there, so the source stays set and locks the first
  // grill.
  expect(grills.readOnly(engine.grills[0]!)).toBe(true);
  grills.removeGrill(1);
  expect(grills.readOnly(engine.grills[0]!)).toBe(false);
});

it.each([
  ['stands in place of a typed one', {}, undefined, 1133],
  ['is off', { connected: false }, undefined, undefined],
  ['has no reading yet', { channel_b_value: null }, undefined, undefined],
  ['stands beside a typed one', {}, 950, 950],
  ['can be captured', {}, undefined, undefined, 'Title 24 - AOR'],
])('submits the airflow of a manometer that %s', (_case, state, typed, airflow, type?: string) => {
  // The first four cases leave `type` undefined, which undoes the project type set before each
  // test and lets submit save a live reading. In the fifth, submit returns at once.
  globals.projects['staging']!.specialProjectType = type;
  const grills = new Grills(engine, globals, { ...manometer, ...state }, browser);
  if (typed) grills.saveGrill(engine.grills[0]!, typed);
  grills.submit();
  expect(engine.data.airflow).toBe(airflow);
});

it('a manometer measures anew what was read with a hood and cleared', () => {
  const grills = new Grills(engine, globals, manometer, browser);
  const [grill] = engine.grills;
  Object.assign(grill!, { airflow: 380 });
  Object.assign(engine.data, { airflow: 380 });
  engine.source.airflow = 'Testo';
  expect([grills.shown(grill!), grills.canCapture(grill!)]).toEqual([380, false]);
  grills.resetAirflow();
  // The grill still has its 380, but with no source, no total and a live manometer it is passed
  // over for the live value.
  expect([grills.shown(grill!), grills.canCapture(grill!)]).toEqual([1133.4, true]);
  grills.saveAirflow();
  expect(engine.data.airflow).toBe(1133);
});
