/*
 * Drives `enterTestHalf` through the life of a two-part test: the readings in `engine.data` are
 * emptied page by page, typed or received, saved by a snapshot, and taken up again from the saved
 * copy. The cases differ mainly in what happens between two entries of the same half, such as a
 * demo, a restart, a change of project or an instrument that stops. Nearly all state sits on the
 * one engine built per case, so the order of the calls inside a case is what it tests. Values are
 * chosen so that the saved, the typed and the sent reading can be told apart.
 */
import { describe, expect, it } from 'vitest';
import { loadDemoSet } from '../demo/demo-sets';
import { fillEngine } from '../fixtures/own-values.fixture';
import { engineInProject } from '../fixtures/records.fixture';
import { takeHoodReading } from '../pass/airflow-hood';
import { legs } from '../state/keys';
import { noteSender, stopSlot, takeResult } from '../state/live-readings';
import { resumeTestHalf } from './test-half';
import { beginReadings } from './test-in-hand';

const IN = 'ac_system_test_in';
const OUT = 'ac_system_test_out';
const inProgram = (tests?: Record<string, unknown>[]) => engineInProject({ specialProjectType: 'RAZ', tests });

it('empties a group once, and leaves what has been typed since', () => {
  const { engine } = inProgram();
  Object.assign(engine.data, { temperature_entering_dry_bulb: 70, temperature_liquid_line: 90 });
  engine.enterTestHalf(IN, 'indoor');
  // Entering the indoor page takes the 70 away but leaves the 90, because the liquid line belongs
  // to the outdoor page.
  expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: undefined, temperature_liquid_line: 90 });
  engine.data.temperature_entering_dry_bulb = 75;
  engine.enterTestHalf(IN, 'outdoor');
  engine.data.temperature_outdoor_dry_bulb = 95;
  // Emptying counts per circuit for readings that carry a circuit suffix. The outdoor page has
  // been entered for the first circuit only, so the 91 typed for circuit 2 still goes at the next
  // entry, while the outdoor air at 95, which has no suffix, stays.
  engine.circuit_number = 2;
  engine.data.temperature_liquid_line2 = 91;
  engine.enterTestHalf(IN, 'outdoor');
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data).toMatchObject({
    temperature_entering_dry_bulb: 75,
    temperature_outdoor_dry_bulb: 95,
    temperature_liquid_line: undefined,
    temperature_liquid_line2: undefined,
  });
  // The second half keeps its own account of emptied pages, so the 75 that survived every return
  // to the first half goes here.
  engine.enterTestHalf(OUT, 'indoor');
  expect(engine.data.temperature_entering_dry_bulb).toBeUndefined();
});

it.each([
  ['indoor', 'temperature_entering_dry_bulb'],
  ['outdoor', 'temperature_liquid_line'],
  ['electrical', 'power_ahu'],
] as const)('leaves what is typed into %s readings that were complete at the first look', (group, key) => {
  const { engine, job } = inProgram();
  engine.data[key] = 70;
  // The mark has to be set before the first entry: it is what tells complete readings of this half
  // from leftovers of an earlier test.
  job[`test_in_${group}_measurements_completed`] = true;
  engine.enterTestHalf(IN, group);
  expect(engine.data[key]).toBe(70);
  // A probe has taken another one with it.
  job[`test_in_${group}_measurements_completed`] = false;
  // The page now looks unfinished, yet its first look is over. Emptying at this point would lose
  // the 75 just typed.
  engine.data[key] = 75;
  engine.enterTestHalf(IN, group);
  expect(engine.data[key]).toBe(75);
});

it('leaves what was typed before a demo, in which another page was opened', () => {
  const { engine } = inProgram();
  engine.enterTestHalf(IN, 'indoor');
  engine.data.temperature_entering_dry_bulb = 75;
  loadDemoSet(engine, 'normal');
  // This is the first outdoor entry and happens inside the demo. Afterwards the indoor page must
  // still count as emptied, or the last entry would remove the 75 again.
  engine.enterTestHalf(IN, 'outdoor');
  engine.typedReadings.returnFromDemo();
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.temperature_entering_dry_bulb).toBe(75);
});

it.each([
  [
    'indoor',
    `temperature_entering_dry_bulb relative_humidity_entering temperature_entering_wet_bulb
     temperature_leaving_dry_bulb relative_humidity_leaving temperature_leaving_wet_bulb airflow
     pressure_static_return_external pressure_static_supply_external pressure_static_total_external`,
  ],
  [
    'outdoor',
    `pressure_evaporator pressure_condenser temperature_suction_line_condenser temperature_liquid_line
     temperature_discharge_line temperature_vapor_line temperature_outdoor_dry_bulb`,
  ],
  [
    'electrical',
    `power_condenser power_factor power_ahu power_factor_ahu
     ${['', '_ph_to_gnd', '_ahu', '_ahu_ph_to_gnd'].flatMap(legs).join(' ')}`,
  ],
] as const)('empties the readings of the %s page, and no others', (group, keys) => {
  // `fillEngine` must run before the entry, since a reading without a value beforehand would be
  // counted as emptied below.
  const { engine } = inProgram();
  fillEngine(engine);
  engine.enterTestHalf(IN, group);
  // `calculated` is set aside because it is no reading of a page.
  const { calculated: _, ...readings } = engine.data;
  // Null, undefined and 0 all count as emptied. `flatMap` drops the keys that still hold a value,
  // since they yield an empty list.
  const emptied = Object.entries(readings).flatMap(([key, value]) => (value ? [] : key));
  // Capture marks and `nsop` are emptied along with their readings, so they are left out of the
  // comparison. Sorting both sides makes the order of the keys irrelevant.
  expect(emptied.filter((key) => !/_captured|nsop/.test(key)).sort()).toEqual(keys.split(/\s+/).sort());
});

it('goes on from a copy of an unfinished saved test until something replaces it', () => {
  // No completion mark is set on the project, which makes this saved test an unfinished one that
  // can be continued.
  const saved = { testInfo: { data: { superheat: 9 }, targets: { superheat: 4 } } };
  const { engine, job } = inProgram([saved]);
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.superheat).toBe(9);
  engine.data.superheat = 12;
  engine.enterTestHalf(IN, 'performance');
  // The typed 12 outlives a change of page, and the saved 9 is untouched. Were the saved object
  // itself put into the engine, typing would alter the stored test.
  expect([engine.data.superheat, engine.targets.superheat, saved.testInfo.data.superheat]).toEqual([12, 4, 9]);

  // Another saved test in the project overrules what is in hand: the 12 gives way to 20.
  job.tests = [{ testInfo: { data: { superheat: 20 } } }];
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.superheat).toBe(20);

  // A new `data` object means that the readings in hand no longer come from the saved test, so it
  // is loaded again.
  engine.data = { superheat: 1 };
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.superheat).toBe(20);

  engine.data.superheat = 2;
  // Leaving the project and returning also ends the continuation, and the 2 typed before is
  // dropped for the saved 20.
  engine.activateProject('staging');
  engine.activateProject('job');
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.superheat).toBe(20);
});

describe('An unfinished test goes on with what has changed since it was saved', () => {
  const TYPED = { temperature_entering_dry_bulb: 75, temperature_liquid_line: 95, airflow: 900 };
  // Saves a first test holding `TYPED` and returns with it as `job.tests[0]`. The page is entered
  // before anything is typed, since that first entry would empty the readings. One grill of 900
  // matches the typed airflow.
  const begin = (circuit: '' | 2 = '') => {
    const program = inProgram();
    const { engine } = program;
    engine.turnToTest('test_in');
    engine.circuit_number = circuit;
    engine.enterTestHalf(IN, 'indoor');
    Object.assign(engine.data, TYPED);
    engine.grills = [{ airflow: 900, grillToFill: false }];
    expect(engine.startSnapshot('test in')).toBe(true);
    return program;
  };

  // Each row changes one thing after the save. `expected` is spread over `TYPED`, so a liquid line
  // typed anew gives 75, 85 and 900, with the other two still from the saved test.
  it.each<[string, object, object]>([
    ['typed for the first time', { temperature_outdoor_dry_bulb: 90 }, { temperature_outdoor_dry_bulb: 90 }],
    ['typed anew', { temperature_liquid_line: 85 }, { temperature_liquid_line: 85 }],
    ['cleared', { temperature_liquid_line: null }, { temperature_liquid_line: undefined }],
    ['the sum of emptied grills', { airflow: 0 }, { airflow: undefined }],
  ])('%s', (_what, since, expected) => {
    const { engine } = begin();
    Object.assign(engine.data, since);
    engine.enterTestHalf(IN, 'outdoor');
    expect(engine.data).toMatchObject({ ...TYPED, ...expected });
    // A restart brings back no more.
    const { half, data } = engine.heldReadings()!;
    // Stands for the restart: the held readings were taken just before, because this call starts
    // afresh. The half is resumed first, then the held data is laid over the result.
    beginReadings(engine);
    resumeTestHalf(engine, half!);
    expect({ ...engine.data, ...data }).toMatchObject({ ...TYPED, ...expected });
    // The grill has to follow the airflow. If it kept its 900 after the airflow was emptied, the
    // two would contradict each other.
    expect(engine.grills).toMatchObject([{ airflow: engine.data.airflow }]);
  });

  it('a captured power, with its mark and its instrument', () => {
    const { engine } = begin();
    Object.assign(engine, { electrical_capture_type_ahu: 'Power' });
    takeResult(engine, 'cooling', 'power_ahu', 'Testo', 410);
    engine.data.power_ahu_captured = 1;
    engine.enterTestHalf(IN, 'electrical');
    expect([engine.data.power_ahu, engine.data.power_ahu_captured, engine.source.power_ahu]).toEqual([410, 1, 'Testo']);
  });

  it.each(['a restart', 'a demo'])('what was cleared stays so after %s, though nothing else was typed', (what) => {
    const { engine, job } = begin();
    // Leaves a single saved reading, so that clearing it is the only difference from the saved
    // test.
    job.tests![0].testInfo!['data'] = { temperature_liquid_line: 95 };
    engine.enterTestHalf(IN, 'outdoor');
    engine.data.temperature_liquid_line = null;
    if (what === 'a demo') {
      loadDemoSet(engine, 'normal');
      engine.typedReadings.returnFromDemo();
    } else {
      // Only the half is passed on, not the held data, so the knowledge that the reading was
      // cleared must travel with the half.
      const { half } = engine.heldReadings()!;
      beginReadings(engine);
      resumeTestHalf(engine, half!);
    }
    engine.enterTestHalf(IN, 'outdoor');
    expect(engine.data.temperature_liquid_line ?? null).toBeNull();
  });

  it('the refrigerant that was weighed since, not that of the saved test', () => {
    const { engine, job } = begin();
    const weigh = (...pounds: number[]) =>
      pounds.map((value) => ({ type: 'charge_adjustment' as const, value, tank: null }));
    const saved = job.tests![0].testInfo!['data'] as typeof engine.data;
    saved.refrigerant_charge_log = weigh(3);
    // The saved log holds 3. One log adds 1 to it, the other is empty, and the empty one must
    // count as a change too, not as a log still to be filled.
    for (const log of [weigh(3, 1), []]) {
      engine.data.refrigerant_charge_log = log;
      engine.enteredHalf = undefined;
      engine.enterTestHalf(IN, 'outdoor');
      expect(engine.data.refrigerant_charge_log).toEqual(log);
    }
  });

  it('the circuit that was chosen', () => {
    const { engine } = begin(2);
    engine.circuit_number = '';
    engine.enterTestHalf(IN, 'outdoor');
    expect(engine.circuit_number).toBe('');
  });

  it('what instruments send just now, but for what the test has captured', () => {
    const { engine, job } = begin();
    // Marks the liquid line as captured in the saved test. Both readings are then sent as 85, but
    // only the outdoor temperature may take it; the captured 95 wins.
    Object.assign(job.tests![0].testInfo!['data'] as object, { temperature_liquid_line_captured: 1 });
    for (const key of ['temperature_liquid_line', 'temperature_outdoor_dry_bulb'] as const) {
      [engine.data[key], engine.source[key]] = [85, 'Testo'];
      noteSender(engine, 'cooling', key, { label: 'Testo', slot: null });
    }
    engine.enterTestHalf(IN);
    expect(engine.data).toMatchObject({ temperature_liquid_line: 95, temperature_outdoor_dry_bulb: 85 });
  });

  it('the saved reading again once an instrument that has replaced it is gone, until it is cleared', () => {
    const { engine } = begin();
    engine.enterTestHalf(IN, 'indoor');
    // The two changes look alike but differ in origin: the 85 comes from an instrument, while the
    // airflow was cleared by hand and has no sender.
    Object.assign(engine.data, { temperature_liquid_line: 85, airflow: null });
    engine.source.temperature_liquid_line = 'Testo';
    noteSender(engine, 'cooling', 'temperature_liquid_line', { label: 'Testo', slot: null });
    // Readings are held while the instrument still sends. Its 85 must not be remembered as typed,
    // or it would stand in place of the saved 95 once the instrument stops.
    engine.heldReadings();
    stopSlot(engine, 'Testo');
    engine.enterTestHalf(IN, 'outdoor');
    expect([engine.data.temperature_liquid_line, engine.data.airflow]).toEqual([95, null]);
    // The same reading is now cleared with no instrument behind it, so the 95 must not return.
    engine.data.temperature_liquid_line = null;
    engine.enterTestHalf(IN, 'outdoor');
    expect(engine.data.temperature_liquid_line).toBeNull();
  });

  it('all saved readings again once the instruments that have replaced them are gone', () => {
    const { engine } = begin();
    engine.enterTestHalf(IN, 'indoor');
    const keys = ['temperature_entering_dry_bulb', 'temperature_liquid_line', 'airflow'] as const;
    for (const key of keys) {
      [engine.data[key], engine.source[key]] = [85, 'Testo'];
      noteSender(engine, 'cooling', key, { label: 'Testo', slot: null });
    }
    engine.heldReadings();
    stopSlot(engine, 'Testo');
    engine.enterTestHalf(IN, 'outdoor');
    expect(engine.data).toMatchObject(TYPED);
  });

  it('but with no reading of another project, and no gap that an instrument has left', () => {
    const { engine, globals } = begin();
    // With a sender noted when the readings are held, the later null is a gap left by the
    // instrument and not a clearing, so the saved 95 comes back.
    noteSender(engine, 'cooling', 'temperature_liquid_line', { label: 'Testo', slot: null });
    engine.heldReadings();
    engine.senders.cooling.clear();
    engine.data.temperature_liquid_line = null;
    engine.enterTestHalf(IN, 'outdoor');
    expect(engine.data.temperature_liquid_line).toBe(95);

    globals.projects['staging'] = {};
    engine.activateProject('staging');
    beginReadings(engine);
    // The 66 belongs to the other project and must not follow into the job, whereas the 150 typed
    // after the return is kept.
    engine.data.temperature_outdoor_dry_bulb = 66;
    engine.activateProject('job');
    engine.data.temperature_discharge_line = 150;
    engine.enterTestHalf(IN, 'outdoor');
    expect(engine.data).toMatchObject({
      ...TYPED,
      temperature_outdoor_dry_bulb: undefined,
      temperature_discharge_line: 150,
    });
  });
});

it('empties what was measured for the last test, and nothing that has been typed since', () => {
  const { engine } = inProgram();
  engine.data.power_ahu = 400;
  engine.enterTestHalf(IN, 'electrical');
  // This reading is emptied to null, unlike the temperatures above, which become undefined.
  expect(engine.data.power_ahu).toBeNull();
  engine.data.power_ahu = 450;
  engine.enterTestHalf(IN, 'electrical');
  expect(engine.data.power_ahu).toBe(450);
});

it('only shows a finished test, and stays out of ordinary projects', () => {
  const { engine, job } = inProgram([{ testInfo: { data: { superheat: 9 } } }]);
  job['ac_system_test_in_completed'] = true;
  engine.data.superheat = 3;
  // A finished test is handed back as the return value and not loaded, so the 3 in the engine
  // stays as it is.
  expect(engine.enterTestHalf(IN, 'indoor')).toEqual({ superheat: 9 });
  job.specialProjectType = '';
  engine.enterTestHalf(OUT, 'indoor');
  expect(engine.data.superheat).toBe(3);
});

it('empties the airflow with its grills, and what was derived and captured can be typed again', () => {
  const { engine } = inProgram();
  engine.grills = [{ airflow: 900, grillToFill: false }];
  Object.assign(engine.data, { airflow: 900, nsop: 48, pressure_static_total_external_captured: 1 });
  engine.source = {
    airflow: 'dg-1000',
    pressure_static_total_external: 'Calculated',
    temperature_entering_dry_bulb: 'Testo',
  };
  // The sources of the emptied airflow and of the calculated pressure go with their values. A
  // leftover source would mark the next typed value as coming from an instrument.
  engine.enterTestHalf(OUT, 'indoor');
  expect(engine.data).toMatchObject({
    airflow: undefined,
    nsop: undefined,
    pressure_static_total_external_captured: null,
  });
  expect(engine.source).toEqual({
    airflow: null,
    pressure_static_total_external: null,
    temperature_entering_dry_bulb: 'Testo',
  });
});

it('what a hood and other apps have read for the last test stays away, and can be typed', () => {
  const { engine } = inProgram();
  engine.data.pressure_atmospheric = 14.696;
  const hood = { airflow: 500, temperature: 70, humidity: 50 };
  takeHoodReading(engine, hood);
  takeResult(engine, 'cooling', 'temperature_entering_dry_bulb', 'Testo', 72);
  engine.enterTestHalf(OUT, 'indoor');
  expect([engine.data.temperature_entering_dry_bulb, engine.source.temperature_entering_dry_bulb]).toEqual([
    undefined,
    null,
  ]);
  // Gives the second hood reading a grill of its own, so that the first one, emptied on entry, can
  // be watched separately.
  engine.grills.push({ airflow: null, grillToFill: true });
  takeHoodReading(engine, hood);
  // A changed air pressure followed by a calculation must not revive the first grill from its old
  // hood reading. The total therefore equals the second grill alone.
  engine.data.pressure_atmospheric = 12.1;
  engine.runCalculations();
  const [first, second] = engine.grills;
  expect([first!.airflow, engine.data.airflow]).toEqual([undefined, second!.airflow]);
});

// The extra brackets make each list of grills one argument. Both lists add up to 900, as 500 + 400
// or as a single grill, so the total alone could not show whether the grills came back.
it.each([[[500, 400]], [[900]]])('a saved test goes on with its grills: %j', async (airflows) => {
  const { engine, nextSave } = inProgram();
  engine.enterTestHalf(IN, 'indoor');
  engine.grills = airflows.map((airflow) => ({ airflow, grillToFill: false }));
  engine.data.airflow = 900;
  // Asked for before the snapshot, because the save is announced only after the records are
  // written and must not be missed.
  const saved = nextSave();
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  await saved;
  beginReadings(engine);
  engine.enterTestHalf(IN, 'indoor');
  expect([engine.data.airflow, engine.grills.map(({ airflow }) => airflow)]).toEqual([900, airflows]);
});
