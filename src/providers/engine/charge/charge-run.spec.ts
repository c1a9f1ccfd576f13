/*
 * Plays simulated systems through the charge engine and checks which step and text the technician
 * sees, from the first set-up answer to the saved project. Each test builds its own engine with
 * `simulatedCharge`, so the tests share nothing but the faked clock. `report` hands readings over,
 * while `run` holds a system for some seconds and returns the step number with its text. Many
 * tests skip the set-up by marking the precheck as done and starting at step 12, where the engine
 * waits for readings. The last group mostly asks for steps directly, to pin down how long an
 * instruction is held back before it shows.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { simulatedCharge, type SimulatedSystem } from '../fixtures/charge.fixture';
import type { ChargeAnswer } from './set-up-steps';

// Countdown and hold both run on the clock, so it must be faked before a test builds its engine.
// Faking also covers `Date`, which the test of the locked phone moves by itself.
beforeEach(() => void vi.useFakeTimers());
// Puts the real clock back, so that a time set in one test does not reach the next.
afterEach(() => void vi.useRealTimers());

/** Longer than an instruction is held back, also after an earlier one. */
const A_WHILE = 15;
/**
 * Seconds the charge must stay in range before step 40 passes. The display agrees: after the first
 * minute it shows 4:00.
 */
const CHECK = 300;

interface Run {
  name: string;
  device: string;
  /**
   * Answers that depend on the device, given between the first three confirmations and those that
   * follow. An expansion valve takes four of them, a piston two.
   */
  setUp: ChargeAnswer[];
  /**
   * System, expected step and expected text, in the order they are played. The first system is
   * also reported before the start is confirmed, so the list must not be empty.
   */
  readings: [SimulatedSystem, number, string][];
  inRange: SimulatedSystem;
}

/**
 * Step numbers follow from the distance to the band, which reaches 2 °F to either side of the
 * target. Take a valve with a subcooling target of 10: 0 is below 1 and gives step 25, 4 is 4
 * short of the band and gives 26, 6 is 2 short and gives 27. On the other side 35 is 23 above the
 * band and gives 30, 24 is 12 above and gives 29, 15 is 3 above and gives 28. A piston goes by
 * superheat when refrigerant is to be added.
 */
const RUNS: Run[] = [
  {
    name: 'an undercharged system with an expansion valve',
    device: 'TXV',
    setUp: ['no', 'confirm', 'confirm', 'yes'],
    readings: [
      [{ superheat: 30, subcooling: 0 }, 25, 'Add 14.4oz refrigerant to suction line'],
      [{ superheat: 20, subcooling: 4 }, 26, 'Slowly add 8oz refrigerant to suction line'],
      [{ superheat: 14, subcooling: 6 }, 27, 'Slowly add 1.6oz refrigerant to suction line, approaching target'],
    ],
    inRange: { superheat: 12, subcooling: 10 },
  },
  {
    name: 'an overcharged system with an expansion valve',
    device: 'TXV',
    setUp: ['no', 'confirm', 'confirm', 'yes'],
    readings: [
      [{ superheat: 12, subcooling: 35 }, 30, 'Remove 14.4oz refrigerant from liquid line'],
      [{ superheat: 12, subcooling: 24 }, 29, 'Remove 8oz refrigerant from liquid line'],
      [{ superheat: 12, subcooling: 15 }, 28, 'Remove 1.6oz refrigerant from liquid line'],
    ],
    inRange: { superheat: 12, subcooling: 10 },
  },
  {
    name: 'an undercharged system with a piston',
    device: 'Piston',
    setUp: ['confirm', 'yes'],
    readings: [
      [{ superheat: 45, subcooling: 2 }, 15, 'Add 14.4oz refrigerant to suction line'],
      [{ superheat: 25, subcooling: 6 }, 16, 'Slowly add 8oz refrigerant to suction line'],
      [{ superheat: 14, subcooling: 10 }, 17, 'Slowly add 1.6oz refrigerant to suction line'],
    ],
    inRange: { superheat: 10, subcooling: 15 },
  },
  {
    name: 'an overcharged system with a piston',
    device: 'Piston',
    setUp: ['confirm', 'yes'],
    readings: [
      [{ superheat: 2, subcooling: 35 }, 18, 'Remove 14.4oz refrigerant from liquid line'],
      [{ superheat: 2, subcooling: 25 }, 19, 'Remove 8oz refrigerant from liquid line'],
    ],
    inRange: { superheat: 10, subcooling: 15 },
  },
];

describe('a guided charge', () => {
  it.each(RUNS)('leads $name from start to finish', async ({ device, setUp, readings, inRange }) => {
    const { engine, globals, report, run, shown, told } = simulatedCharge({ 'Choose Blower Speed': 'High' });
    const answer = (...answers: ChargeAnswer[]) => answers.forEach((given) => engine.calculateChargeAirflowStep(given));
    expect(shown()).toEqual([0, 'Start Quick Charge']);
    engine.metering_device = device;
    // The order matters: every answer applies to the step on show, so one answer more or less
    // would shift all that follow.
    answer('confirm', 'confirm', 'confirm', ...setUp);
    answer('confirm', 'confirm', 'confirm', 'confirm', 'psc');
    // Moves no time, but lets pending promises settle before the screen is read.
    await vi.advanceTimersByTimeAsync(0);
    expect(shown()).toEqual([11, 'Start the system']);

    report(readings[0][0]);
    answer('confirm');
    // Each system is held for 15 s because a changed instruction shows only after it has been
    // asked for during about 10 s.
    for (const [system, step, text] of readings) expect(run(system, A_WHILE)).toEqual([step, text]);
    expect(run(inRange, A_WHILE)).toEqual([40, 'Charge Creep Check']);
    expect(engine.charge_airflow_procedure[40].beside).toMatch(/ 4:\d\d left$/);
    // Together with the 15 s before, this makes 15 + 284 = 299 s in range, one second short of a
    // pass. The next 15 s carry it over the limit.
    expect(run(inRange, CHECK - A_WHILE - 1)[0]).toBe(40);
    expect(run(inRange, A_WHILE)).toEqual([24, 'Charge & Airflow Complete']);

    engine.data.refrigerant_charge_log = [-1.25, -1.25].map((value) => ({
      type: 'charge_adjustment',
      value,
      tank: null,
    }));
    engine.data.refrigerant_charge_log_total = -2.5;
    engine.finishChargeAirflow();
    const project = globals.projects[globals.activeProject!];
    // The adjustment is stored as text with two decimals and without its sign: a total of -2.5
    // becomes '2.50'.
    expect(project).toMatchObject({ measurements_completed: true, lbsAdjustment: '2.50' });
    // The empty object accepts whatever the second entry holds, but the log must still have two
    // entries. They have to outlive the finish, which empties the engine's own log.
    expect(project.tests?.at(-1)).toMatchObject({
      testInfo: { data: { refrigerant_charge_log_total: -2.5, refrigerant_charge_log: [{ value: -1.25 }, {}] } },
    });
    expect(shown()[0]).toBe(0);
    expect(engine.data.refrigerant_charge_log).toEqual([]);
    expect(told).toEqual([]);
  });

  // Low readings point in opposite directions. Low subcooling on a valve means too little
  // refrigerant, low superheat on a piston means too much, which is why the rules of the two
  // devices name the ways in reverse order.
  it.each([
    ['TXV', { superheat: 12, subcooling: 10 }, { superheat: 12, subcooling: 6.5 }, 'Add'],
    ['Piston', { superheat: 10, subcooling: 15 }, { superheat: 2, subcooling: 15 }, 'Remove'],
  ])('of a %s whose charge creeps out of range says which way to go', (device, inRange, crept, way) => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { metering_device: device, charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    expect(run(inRange, CHECK - 5)[0]).toBe(40);
    // By now 295 + 6 = 301 s have gone by, yet the check must not pass, since the last of them
    // were out of range.
    expect(run(crept, 6)).toEqual([42, `${way} additional refrigerant`]);
    // The failed step stays until the technician answers, because its rule stands first in both
    // lists and applies for as long as that step is on show.
    expect(run(crept, A_WHILE)[0]).toBe(42);

    engine.calculateChargeAirflowStep('confirm');
    // After the confirmation the check starts over with its full time; the 295 s from before do
    // not count.
    expect(run(inRange, CHECK - 1)[0]).toBe(40);
    expect(run(inRange, 3)[0]).toBe(24);
  });

  it('counts its check down without a pass, and goes by the clock where the phone was locked', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    const left = () => engine.charge_airflow_procedure[40].beside?.match(/(\d:\d\d) left$/)?.[1];
    expect(run({ superheat: 12, subcooling: 10 }, 1)[0]).toBe(40);
    vi.advanceTimersByTime(59_000);
    expect(left()).toBe('4:00');
    // Moves the clock by ten minutes without firing a timer, as when a phone sleeps. The next tick
    // then finds far more time gone than the check had left.
    vi.setSystemTime(Date.now() + 10 * 60_000);
    vi.advanceTimersByTime(1000);
    // The gap does not pass the check by itself: 30 s remain, in which the readings can still show
    // a charge out of range. Those seconds then run down without a new calculation pass.
    expect([left(), engine.charge_airflow_current_step]).toEqual(['0:30', 40]);
    vi.advanceTimersByTime(30_000);
    expect(engine.charge_airflow_current_step).toBe(24);
  });

  it('takes the high superheat that a piston has on a mild day neither for a restriction nor for a low charge', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, {
      metering_device: 'Piston',
      charge_airflow_precheck: true,
      charge_airflow_current_step: 12,
    });
    expect(run({ superheat: 20, subcooling: 11 }, A_WHILE)[1]).toContain('Charge set');
    expect(run({ superheat: 10, subcooling: 11 }, CHECK)[0]).toBe(40);
    // The text names no way to go. That happens when a fixed device has high superheat beside
    // enough subcooling, or when one of the first things to look at applies; adding refrigerant
    // would be the wrong advice in both cases.
    expect(run({ superheat: 16, subcooling: 9 }, A_WHILE)).toEqual([42, 'Charge Creep Check Failed']);
  });

  // Some of these systems look like a wrong charge. The loose bulb has a subcooling of 2, which is
  // 6 below the band for a target of 10 and would call for 8oz. The fault has to be named before
  // the rules that add or remove get their turn, so the order of the rules is what this table
  // protects.
  it.each<[string, string, SimulatedSystem, string]>([
    ['a clogged filter', 'TXV', { superheat: 5, subcooling: 10, evaporator: 28, supplyAir: 49 }, 'Increase airflow'],
    ['too much air', 'Piston', { superheat: 20, subcooling: 10, evaporator: 52, supplyAir: 60 }, 'High Airflow'],
    ['a clogged valve', 'TXV', { superheat: 35, subcooling: 20, evaporator: 23, supplyAir: 64 }, 'Restriction'],
    ['a clogged piston', 'Piston', { superheat: 35, subcooling: 16, evaporator: 25, supplyAir: 63 }, 'Restriction'],
    ['a piston that is too small', 'Piston', { superheat: 24, subcooling: 12 }, 'Restriction'],
    ['a piston that is too large', 'Piston', { superheat: 1, subcooling: 2 }, 'Metering Device Oversized'],
    ['a loose bulb', 'TXV', { superheat: 1, subcooling: 2 }, 'Bulb Loose'],
    ['a dirty condenser', 'TXV', { superheat: 10, subcooling: 9, condenser: 121 }, 'Dirty Condenser'],
    // Dirt heats the condenser as well, and is quicker to rule out.
    ['a foreign gas', 'TXV', { superheat: 10, subcooling: 22, condenser: 117 }, 'Dirty Condenser'],
    [
      'air beside too little refrigerant',
      'TXV',
      { superheat: 12, subcooling: 11, condenser: 112 },
      'Non-condensables?',
    ],
  ])('never corrects the charge because of %s (%s)', (_, device, system, says) => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { metering_device: device, charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    expect(run(system, A_WHILE)[1]).toContain(says);
  });

  it.each<[string, SimulatedSystem, string]>([
    ['Piston', { superheat: 24, subcooling: 12, evaporator: 40 }, 'liquid_line_restriction'],
    ['Piston', { superheat: 1, subcooling: 2 }, 'oversized_or_missing_piston'],
    ['TXV', { superheat: 4, subcooling: 10 }, 'txv_bulb_loose'],
  ])('stands in the list of faults until somebody has looked after it (%s, %j)', (device, system, fault) => {
    const { engine, run } = simulatedCharge();
    const listed = () => engine.diagnostics.multi_point_analysis?.map(({ type }) => type);
    engine.metering_device = device;
    run(system, 3);
    // The same system lists nothing as long as the charge has not got past its set-up.
    expect(listed()).toEqual([]);
    Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    run(system, A_WHILE);
    expect(listed()).toEqual([fault]);
    engine.calculateChargeAirflowStep('confirm');
    run(system, A_WHILE);
    expect(listed()).toEqual([]);
  });

  it('goes on when its fault is taken off the list', () => {
    const { engine, run } = simulatedCharge();
    const system = { superheat: 24, subcooling: 12 };
    Object.assign(engine, {
      metering_device: 'Piston',
      charge_airflow_precheck: true,
      charge_airflow_current_step: 12,
    });
    expect(run(system, A_WHILE)[1]).toContain('Restriction');
    // Clearing the fault in the list has to count like a confirmation at the step, or the charge
    // would be stuck on a fault that is no longer listed.
    engine.diagnostics.multi_point_analysis_cleared = ['liquid_line_restriction'];
    expect(run(system, A_WHILE)[1]).not.toContain('Restriction');
  });

  it.each<[string, string, SimulatedSystem]>([
    ['a condenser that is 4 °F warmer than its class', 'TXV', { superheat: 10, subcooling: 10, condenser: 109 }],
    ['a cool suction line in a warm house', 'Piston', { superheat: 10, subcooling: 8 }],
    ['a piston on a hot and dry day', 'Piston', { superheat: 6, subcooling: 8, outdoorAir: 95 }],
    ['a split whose gauge is green', 'TXV', { superheat: 10, subcooling: 10, supplyAir: 57.4 }],
  ])('finds nothing wrong with %s', (_, device, system) => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { metering_device: device, charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    // The text is compared as a whole, because endings such as 'Charge set. Still found: ...' use
    // step 24 as well and would otherwise slip through.
    expect(run(system, CHECK + A_WHILE)).toEqual([24, 'Charge & Airflow Complete']);
  });

  it('goes on once the technician has looked after a fault, and names it at the end', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    const dirty = { superheat: 10, subcooling: 9, condenser: 121 };
    expect(run(dirty, A_WHILE)[1]).toContain('STOP: Dirty Condenser');
    engine.calculateChargeAirflowStep('confirm');
    expect(run(dirty, A_WHILE)[1]).toContain('Non-condensables?');
    engine.calculateChargeAirflowStep('confirm');
    // Confirming a fault only stops it from holding up the charge. The finding itself remains
    // while the condenser stays this hot, so the closing text still names it.
    expect(run(dirty, CHECK + A_WHILE)).toEqual([24, 'Charge set. Still found: Dirty Condenser']);
  });

  it.each<[string, string, SimulatedSystem, string]>([
    ['a valve that floods', 'TXV', { superheat: 1, subcooling: 10 }, 'superheat is off'],
    ['a piston that floods', 'Piston', { superheat: 1, subcooling: 2 }, 'superheat is off'],
    [
      'a worn compressor',
      'TXV',
      { superheat: 10, subcooling: 10, evaporator: 47, condenser: 100 },
      'check the compressor',
    ],
    [
      'a worn compressor',
      'Piston',
      { superheat: 2, subcooling: 9, evaporator: 47, condenser: 100 },
      'check the compressor',
    ],
  ])('comes to an end with %s (%s)', (_, device, system, says) => {
    const { engine, run, shown } = simulatedCharge();
    Object.assign(engine, { metering_device: device, charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    run(system, A_WHILE);
    // What the technician has looked after is not asked for again.
    engine.calculateChargeAirflowStep('confirm');
    // Long enough for the whole check and for a hold before and after it. The flooding piston
    // needs no check: with a subcooling of 2 nothing may be removed, so its rule ends the charge
    // directly.
    run(system, CHECK + 2 * A_WHILE);
    expect(shown()[1]).toContain(says);
    // This button belongs to the rules that end a charge, so the technician can finish even though
    // something is left to repair.
    expect(engine.charge_airflow_procedure[shown()[0]].button_type).toBe('green flag');
  });

  it('takes small steps once it has turned back', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, {
      metering_device: 'Piston',
      charge_airflow_precheck: true,
      charge_airflow_current_step: 12,
    });
    const [low, high] = [
      { superheat: 30, subcooling: 4 },
      { superheat: 1, subcooling: 16 },
    ];
    expect(run(low, A_WHILE)[1]).toBe('Slowly add 8oz refrigerant to suction line');
    expect(run(high, A_WHILE)[1]).toBe('Remove 1.6oz refrigerant from liquid line');
    // The same readings gave 8oz at first. Once the charge has gone from too little to too much,
    // the larger steps are barred, so that it closes in on its target instead of swinging around
    // it.
    expect(run(low, 2 * A_WHILE)[1]).toBe('Slowly add 1.6oz refrigerant to suction line');
  });

  it('says one thing while the readings waver about a limit', () => {
    const { engine, run, shown } = simulatedCharge();
    Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    const heard = new Set<string>();
    for (let second = 0; second < 60; second++) {
      // With a target of 10 these readings lie 1.1 and 0.9 below the band, on either side of the
      // limit of 1 where one rule hands over to another. Both rules ask for the same small step,
      // so the text must not change.
      run({ superheat: 12, subcooling: second % 2 ? 6.9 : 7.1 }, 1);
      heard.add(shown()[1]);
    }
    expect(heard.size).toBe(1);
  });

  it('judges a valve that hunts by its average', () => {
    const { engine, run, shown } = simulatedCharge();
    Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    // Lets superheat swing between 4 and 16 once a minute and returns the steps in the order they
    // appear, leaving out repeats. Any step that cuts in for even one second would be in the
    // result.
    const hunt = (subcooling: number, seconds: number) => {
      const heard: number[] = [];
      for (let second = 0; second < seconds; second++) {
        run({ superheat: 10 + 6 * Math.sin((2 * Math.PI * second) / 60), subcooling }, 1);
        if (heard.at(-1) !== shown()[0]) heard.push(shown()[0]);
      }
      return heard;
    };
    // Three full swings give the average time to settle. They end where the wave begins, so the
    // next call goes on without a jump.
    hunt(10, 3 * 60);
    expect(hunt(10, CHECK + A_WHILE)).toEqual([40, 24]);
    // What is added shows within a swing.
    expect(hunt(4, 3 * 60).at(-1)).toBe(26);
  });

  it('has the charge weighed in where it is too cold to set it', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    // At a subcooling of 4 a valve would normally be given 8oz. The cold has to be noticed first.
    const [step, says] = run({ superheat: 10, subcooling: 4, outdoorAir: 60 }, A_WHILE);
    expect(says).toBe('Too cold outdoors to set the charge. Weigh it in');
    expect(engine.charge_airflow_procedure[step].button_type).toBe('green flag');
  });

  it('has the charge of a mini-split weighed in, whose cold line looks like much subcooling', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { metering_device: 'EXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    engine.system_type = 'Mini-split';
    const [, says] = run({ superheat: 20, subcooling: 55 }, A_WHILE);
    // Without a target the distance to the band is NaN, and every comparison with NaN is false. No
    // rule that adds or removes applies, however large the 55 looks, and the rule for a missing
    // target ends the charge.
    expect(says).toBe('No target for the charge. Weigh it in');
  });

  it('takes out at once what is plainly too much', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    const full = { superheat: 10, subcooling: 25, condenser: 110 };
    expect(run(full, A_WHILE)[1]).toBe('Remove 8oz refrigerant from liquid line');
  });

  it('waits while a reading or the target of the charge is missing, and then speaks at once', () => {
    const { engine, report, run, shown } = simulatedCharge();
    // Calculates once without moving the clock, so a step seen after it was shown without being
    // held back.
    const pass = () => {
      engine.runCalculations('Probe');
      return shown()[0];
    };
    const low = { superheat: 45, subcooling: 2 };
    Object.assign(engine, {
      metering_device: 'Piston',
      charge_airflow_precheck: true,
      charge_airflow_current_step: 12,
    });
    expect(run(low, 2)[0]).toBe(15);
    engine.data.temperature_liquid_line = undefined;
    expect(pass()).toBe(12);
    report(low);
    // One hose of the manifold hangs in the air.
    engine.data.pressure_evaporator = 0;
    // A pressure of 0 counts as a missing reading, just like an undefined one.
    expect(pass()).toBe(12);
    report(low);
    expect(pass()).toBe(15);
    engine.data.temperature_outdoor_dry_bulb = undefined;
    expect(pass()).toBe(12);
    expect(shown()[1]).toBe('Waiting for data to analyze...');
    expect(engine.charge_airflow_procedure[12].beside).toBe('Missing: outdoor air');
  });

  it('that comes back before the curves of its refrigerant waits for them', () => {
    const { engine, report, run, shown } = simulatedCharge();
    Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    const inRange = { superheat: 12, subcooling: 10 };
    report(inRange);
    const { name } = engine.refrigerant;
    // A refrigerant with nothing but name and colour has no curves, so subcooling can't be
    // calculated. No instruction is given then, and the waiting step stays as it is.
    engine.refrigerant = { name, hex: '#000' };
    engine.runCalculations();
    expect(shown()).toEqual([12, 'Waiting for data to analyze...']);
    engine.makeRefrigerantActive(name);
    expect(run(inRange, 1)[1]).toBe('Charge Creep Check');
  });

  it('has the stem of a valve turned as long as that helps', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    // Stands for the answer that the valve can be adjusted. Without it the rules that turn the
    // stem do not apply.
    engine.charge_airflow_procedure[3].result = 'yes';
    const starves = (superheat: number) => ({ superheat, subcooling: 10 });
    // Superheat falls by 3 °F from one round to the next, so turning still helps and step 34
    // stays.
    for (const superheat of [36, 33, 30]) expect(run(starves(superheat), 6 * 60)[0]).toBe(34);
    // Nothing improves for 20 minutes. The stem is given up, and the check can begin although
    // superheat is still high.
    run(starves(30), 20 * 60);
    expect(run(starves(30), CHECK)[1]).toBe('Charge set, but superheat is off. Check the metering device');
  });

  it('gives the next valve its own time to answer', () => {
    const { engine, run } = simulatedCharge();
    for (let valve = 0; valve < 2; valve++) {
      engine.initChargeAirflow();
      Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
      engine.charge_airflow_procedure[3].result = 'yes';
      // Two rounds of 8 minutes make 16. If the time of the first valve carried over, the second
      // could be given up too early.
      expect(run({ superheat: 30, subcooling: 10 }, 8 * 60)[0]).toBe(34);
    }
  });

  it('asks for the resting test before refrigerant is removed from a hot condenser, and then for its dirt', () => {
    const { engine, run } = simulatedCharge();
    Object.assign(engine, {
      metering_device: 'Piston',
      charge_airflow_precheck: true,
      charge_airflow_current_step: 12,
    });
    const hot = { superheat: 2, subcooling: 21, condenser: 115 };
    expect(run(hot, A_WHILE)[1]).toMatch(/^Non-condensables\?/);
    engine.calculateChargeAirflowStep('confirm');
    expect(run(hot, A_WHILE)[1]).toMatch(/^STOP: Dirty Condenser/);
    engine.calculateChargeAirflowStep('confirm');
    // Removing was due from the beginning, as a subcooling of 21 is above the limit of 20. It has
    // to wait until both other causes of a hot condenser are dealt with.
    expect(run(hot, A_WHILE)[1]).toMatch(/^Remove /);
  });

  it('tells a lasting error once at a time', async () => {
    const { engine } = simulatedCharge();
    let dismiss = (): void => undefined;
    // The message stays open until `dismiss` is called, which resolves the promise of the latest
    // call.
    const tell = vi.fn(() => new Promise<void>((resolve) => (dismiss = resolve)));
    engine.collaborators.dialogs.tell = tell;
    Object.assign(engine.data, {
      pressure_evaporator: 120,
      pressure_condenser: 340,
      temperature_suction_line_condenser: 50,
      temperature_liquid_line: 95,
      temperature_leaving_dry_bulb: 55,
      temperature_entering_dry_bulb: 75,
      subcooling: 0,
    });
    engine.diagnostics.subcooling = undefined;
    for (let pass = 0; pass < 3; pass++) engine.chargeAirflowAnalysis();
    expect(tell).toHaveBeenCalledTimes(1);
    dismiss();
    // The engine learns of the closed message through its promise, so that has to settle before
    // the next pass.
    await vi.advanceTimersByTimeAsync(0);
    engine.chargeAirflowAnalysis();
    expect(tell).toHaveBeenCalledTimes(2);
  });
});

describe('an instruction', () => {
  // Does the work first and then lets a second go by, so n rounds ask n times and end n seconds
  // later.
  const every = (seconds: number, work: () => void): void => {
    for (let second = 0; second < seconds; second++) {
      work();
      vi.advanceTimersByTime(1000);
    }
  };

  it('shows after it alone has been asked for during 10 s', () => {
    const { engine, shown } = simulatedCharge();
    engine.charge_airflow_current_step = 21;
    const ask = (step: number) => () => engine.chargeAirflowHold(step);
    every(8, ask(15));
    ask(16)();
    every(9, ask(15));
    // The single request for step 16 has cancelled the 8 s before it. Nine seconds of asking for
    // 15 are not enough; the tenth shows it.
    expect(shown()[0]).toBe(21);
    every(1, ask(15));
    expect(shown()[0]).toBe(15);

    // The wait that is over swallows the first request.
    every(10, ask(16));
    expect(shown()[0]).toBe(15);
    every(1, ask(16));
    expect(shown()[0]).toBe(16);
  });

  it('that is waiting goes with its charge', () => {
    for (const leave of ['back', 'finish'] as const) {
      const { engine, shown } = simulatedCharge();
      engine.charge_airflow_current_step = 24;
      engine.chargeAirflowHold(28);
      if (leave === 'back') engine.calculateChargeAirflowStep('cancel', true);
      else engine.finishChargeAirflow();
      vi.advanceTimersByTime(10_000);
      // The waiting step 28 would be due by now. If it outlived its charge, it would replace the
      // start screen or the step gone back to.
      expect(shown()[0]).toBe(leave === 'back' ? 11 : 0);
    }
  });

  it('shows at once after the way back, though another one was waiting for it', () => {
    const { engine, run, shown } = simulatedCharge();
    Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    run({ superheat: 12, subcooling: 5 }, A_WHILE);
    const [before] = shown();
    run({ superheat: 12, subcooling: 30 }, 2);
    // A subcooling of 30 is 18 above the band for a target of 10, so removing is asked for, but
    // two seconds are too short to show it.
    expect(shown()[0]).toBe(before);
    engine.calculateChargeAirflowStep('cancel', true);
    engine.calculateChargeAirflowStep('confirm');
    expect(shown()[1]).toMatch(/^Remove/);
  });
});
