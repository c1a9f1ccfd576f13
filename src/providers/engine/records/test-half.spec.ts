/*
 * Checks what enterTestHalf does to the working readings when a technician opens a group of a
 * program's test in or test out. A group is emptied at its first entry, an unfinished saved test
 * is loaded as a copy, and a finished one is only returned for display. The cases depend on the
 * order of entries, as the engine remembers what it has already emptied or loaded.
 */
import { expect, it } from 'vitest';
import { engineInProject } from './records.fixture';

const IN = 'ac_system_test_in';
const OUT = 'ac_system_test_out';
const inProgram = (tests?: Record<string, unknown>[]) => engineInProject({ specialProjectType: 'RAZ', tests });

it('empties a group once, and leaves what has been typed since', () => {
  const { engine } = inProgram();
  Object.assign(engine.data, { temperature_entering_dry_bulb: 70, temperature_liquid_line: 90 });
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: undefined, temperature_liquid_line: 90 });
  engine.data.temperature_entering_dry_bulb = 75;
  engine.enterTestHalf(IN, 'outdoor');
  engine.data.temperature_outdoor_dry_bulb = 95;
  engine.circuit_number = 2;
  engine.data.temperature_liquid_line2 = 91;
  // Circuit 2 has its own first entry: its 91 was there before and goes, while the 95 typed after
  // the first outdoor entry stays.
  engine.enterTestHalf(IN, 'outdoor');
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data).toMatchObject({
    temperature_entering_dry_bulb: 75,
    temperature_outdoor_dry_bulb: 95,
    temperature_liquid_line: undefined,
    temperature_liquid_line2: undefined,
  });
  // The other half starts afresh, so the 75 that survived every entry of the first half goes now.
  engine.enterTestHalf(OUT, 'indoor');
  expect(engine.data.temperature_entering_dry_bulb).toBeUndefined();
});

it('goes on from a copy of an unfinished saved test until something replaces it', () => {
  const saved = { testInfo: { data: { superheat: 9 }, targets: { superheat: 4 } } };
  const { engine, job } = inProgram([saved]);
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.superheat).toBe(9);
  engine.data.superheat = 12;
  // Another group of the same half does not load the test again, so 12 stays; the saved 9 is
  // untouched because the engine works on a copy.
  engine.enterTestHalf(IN, 'performance');
  expect([engine.data.superheat, engine.targets.superheat, saved.testInfo.data.superheat]).toEqual([12, 4, 9]);

  job.tests = [{ testInfo: { data: { superheat: 20 } } }];
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.superheat).toBe(20);

  // A new data object counts as a replacement, as do a new saved test and a change of project:
  // each time the saved 20 is loaded again.
  engine.data = { superheat: 1 };
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.superheat).toBe(20);

  engine.data.superheat = 2;
  engine.activateProject('staging');
  engine.activateProject('job');
  engine.enterTestHalf(IN, 'indoor');
  expect(engine.data.superheat).toBe(20);
});

it('only shows a finished test, and stays out of ordinary projects', () => {
  const { engine, job } = inProgram([{ testInfo: { data: { superheat: 9 } } }]);
  job['ac_system_test_in_completed'] = true;
  // This working value has to survive both entries below: the finished test's 9 is returned but
  // not loaded.
  engine.data.superheat = 3;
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
  engine.enterTestHalf(OUT, 'indoor');
  expect(engine.data).toMatchObject({
    airflow: undefined,
    nsop: undefined,
    pressure_static_total_external_captured: null,
  });
  // Labels of emptied values become null, which toEqual tells from undefined. The Testo label
  // stays, although its temperature belongs to the indoor group too.
  expect(engine.source).toEqual({
    airflow: null,
    pressure_static_total_external: null,
    temperature_entering_dry_bulb: 'Testo',
  });
});
