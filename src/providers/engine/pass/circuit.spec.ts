/*
 * Runs one engine with a two-circuit unit through passes, saved tests and changes of unit or
 * project, and checks which circuit's readings come out. The engine and its globals are made once
 * and shared, so the setup before each test enters project, unit and readings again and returns to
 * the first circuit. A test then picks a circuit through `circuit_number`, where '' is the first,
 * and runs a pass or saves a test before it looks at the results.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import { partnerReadings } from '../programs/partner-work';
import type { Data } from '../state/families';
import { circuitKey } from '../state/keys';
import { knownPressure, knownReading } from '../state/known-reading';
import { hasUnsavedReadings } from '../visit/gather-held';

/**
 * The first circuit's keys have no suffix, the second's end in 2. The circuits differ in each
 * quantity, so a reading taken from the wrong one changes the result.
 */
const FIRST = { pressure_condenser: 365, pressure_evaporator: 118, temperature_suction_line_condenser: 52 };
const SECOND = { pressure_condenser2: 420, pressure_evaporator2: 90, temperature_suction_line_condenser2: 60 };
const { engine, globals } = createEngine();
/**
 * Reads through the known readings because `engine.data` keeps both circuits under their own keys,
 * whichever is on the screen.
 */
const shown = () => ({
  high: knownPressure(engine, 'condenser'),
  suctionLine: knownReading(engine, 'temperature_suction_line_condenser'),
  superheat: Math.round(Number(knownReading(engine, 'superheat'))),
  ratio: Number(knownReading(engine, 'compression_ratio')).toFixed(1),
});
/**
 * With about 14.7 psia of atmosphere the ratio is (365 + 14.7) / (118 + 14.7) = 2.86, shown as
 * 2.9; for the second circuit it is 434.7 / 104.7 = 4.15, shown as 4.2.
 */
const ONE = { high: 365, suctionLine: 52, superheat: 12, ratio: '2.9' };
const TWO = { high: 420, suctionLine: 60, superheat: 34, ratio: '4.2' };

beforeEach(() => {
  globals.projects['job'] = { equipmentKey: 'unit' };
  globals.equipment['unit'] = { multi_circuit: true, num_of_circuits: 2 };
  globals.activeProject = 'job';
  engine.setActiveDisplay();
  Object.assign(engine.data, FIRST, SECOND);
  engine.circuit_number = '';
  engine.runCalculations();
});

it('a pass reads the circuit on the screen, and leaves the readings of both circuits where they are', () => {
  expect(shown()).toEqual(ONE);
  engine.circuit_number = 2;
  engine.runCalculations();
  expect(shown()).toEqual(TWO);
  // An exchange of the circuits that wasn't undone after the pass would leave 420 under
  // `pressure_condenser`.
  expect(engine.data).toMatchObject({ ...FIRST, ...SECOND });
  engine.circuit_number = '';
  engine.runCalculations();
  expect(shown()).toEqual(ONE);
});

describe('the air that all circuits cool', () => {
  // Suction pressures, psig: the higher, the warmer the coil.
  const [COLD, WARM, RESTING] = [118, 142, 215];
  const HUMID = { relative_humidity_entering: 50, relative_humidity_leaving: 86 };
  const DRY = { relative_humidity_entering: 35, relative_humidity_leaving: 60 };
  beforeEach(() => {
    const air = { temperature_entering_dry_bulb: 75, temperature_leaving_dry_bulb: 57.5, airflow: 4000 };
    // The shared setup gave the second circuit 90 psig, which would be the coldest coil in each
    // row. It has to count as unmeasured until `latentOf` enters its pressure.
    Object.assign(engine.data, air, { pressure_atmospheric: 14.696, pressure_evaporator2: undefined });
  });

  /** The latent capacity, tons, as the test of a circuit saves it after its suction pressure was measured. */
  function latentOf(circuit: '' | 2, pressure: number): number {
    engine.circuit_number = circuit;
    engine.data[circuitKey('pressure_evaporator', circuit)] = pressure;
    engine.runCalculations();
    engine.takeSnapshot('A/C System Snapshot', 'Open');
    const { data } = engine.savedTest!.testInfo as { data: Data };
    return Number((Number(data.capacity_latent) / 12_000).toFixed(1));
  }

  // Entering air of 75 °F has its dew point near 55 °F at 50 % and near 45.5 °F at 35 %. In the
  // second row only the resting circuit is known at the first save, yet the result is already 0.9
  // tons; two coils too warm to dry the air give 0. In the last row the leaving air would hold
  // more water than the entering air, which counts as 0, too.
  it.each([
    ['one rests', HUMID, [COLD, RESTING], [0.9, 0.9]],
    ['the one that rests is measured first', HUMID, [RESTING, COLD], [0.9, 0.9]],
    ['one is warmer than the dew point', DRY, [COLD, WARM], [0.7, 0.7]],
    ['both are', DRY, [WARM, WARM], [0, 0]],
    ['the hygrometers differ', { ...DRY, relative_humidity_leaving: 70 }, [COLD, COLD], [0, 0]],
  ])('is dried by the coldest coil: %s', (_, air, [first, second], latent) => {
    Object.assign(engine.data, air);
    engine.data.pressure_evaporator = undefined;
    // The elements are worked out from left to right, so the first test is saved before the second
    // circuit has a pressure.
    expect([latentOf('', first), latentOf(2, second)]).toEqual(latent);
  });
});

it('a test of the second circuit is saved with its readings and under its name', () => {
  engine.circuit_number = 2;
  engine.runCalculations();
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  // A saved test has the tested circuit in the first one's place, and the first circuit's 365 in
  // the place of the second.
  expect(engine.savedTest).toMatchObject({ testInfo: { data: { pressure_condenser: 420, pressure_condenser2: 365 } } });
  expect(engine.savedTest?.test_name).toContain('Circuit 2');
});

it.each(['goes on', 'is only shown'])(
  'a saved test of the second circuit that %s has the readings of both circuits in their places',
  (way) => {
    const project = globals.projects['job'];
    project.specialProjectType = 'RAZ';
    engine.circuit_number = 2;
    engine.takeSnapshot('A/C System Snapshot', 'Test In');
    expect(hasUnsavedReadings(engine)).toBe(false);
    // Whatever is found afterwards must come from the saved test.
    engine.data = {};
    if (way === 'is only shown') project.ac_system_test_in_completed = true;
    const shown = engine.enterTestHalf('ac_system_test_in', 'outdoor');
    // A test that is only shown is returned, one that goes on is put into `engine.data`.
    expect(shown ?? engine.data).toMatchObject({ ...FIRST, ...SECOND });
    // `returnCircuits` changes the data it is given, so the stored test must not be what it works
    // on: there 420 stays in the first place.
    expect(project.tests?.[0]).toMatchObject({ testInfo: { data: { pressure_condenser: 420 } } });
  },
);

// A test that goes on brings its circuit back to the screen, and 420 is found under
// `pressure_condenser2`. One that is only shown leaves the screen at '', and the tested circuit
// stands in the first place.
it.each([
  ['goes on', 2],
  ['is only shown', ''],
])('after a restart, a saved test of the second circuit that %s has its readings on the screen', (way, circuit) => {
  const project = globals.projects['job'];
  project.specialProjectType = 'RAZ';
  engine.circuit_number = 2;
  engine.takeSnapshot('A/C System Snapshot', 'Test In');
  Object.assign(engine, { data: {}, circuit_number: '' });
  if (way === 'is only shown') project.ac_system_test_in_completed = true;
  const data = engine.enterTestHalf('ac_system_test_in', 'outdoor') ?? engine.data;
  expect(engine.circuit_number).toBe(circuit);
  expect(data[`pressure_condenser${engine.circuit_number}`]).toBe(420);
});

it('a partner gets the readings of the circuit on the screen, and a program asks for them', () => {
  engine.circuit_number = 2;
  // This liquid line is the first circuit's, so the check still fails for the second until
  // `temperature_liquid_line2` is entered.
  Object.assign(engine.data, { temperature_liquid_line: 95, temperature_outdoor_dry_bulb: 58 });
  expect(partnerReadings(engine, 'after')).toMatchObject({ low_pressure: 90, suction_line_temperature: 60 });
  expect(engine.validateOutdoorMeasurements(0)).toBe(false);
  engine.data.temperature_liquid_line2 = 95;
  expect(engine.validateOutdoorMeasurements(0)).toBe(true);
});

it('the first circuit is on the screen again when the unit has fewer circuits, and for the next unit', () => {
  for (const next of [() => (globals.equipment['unit']['num_of_circuits'] = '2'), () => engine.beginUnit()]) {
    // The first round lowers the count to 2, so each round sets it to 3 again. In the second round
    // the count stays at 3, and `beginUnit` alone brings the first circuit back.
    globals.equipment['unit']['num_of_circuits'] = '3';
    engine.circuit_number = 3;
    engine.setActiveDisplay();
    expect(engine.circuit_number).toBe(3);
    next();
    engine.setActiveDisplay();
    expect(engine.circuit_number).toBe('');
  }
});

it('the next project begins with its first circuit on the screen', () => {
  engine.circuit_number = 2;
  globals.projects['next'] = { equipmentKey: 'other' };
  globals.equipment['other'] = { multi_circuit: true };
  engine.activateProject('next');
  expect(engine.circuit_number).toBe('');
  // If the screen were still at circuit 2, this entry under the plain key wouldn't be the one read
  // back.
  engine.data.pressure_condenser = 300;
  expect(knownPressure(engine, 'condenser')).toBe(300);
});
