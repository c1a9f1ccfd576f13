/*
 * Checks that a finished charge is judged by the readings at the end of its check, whatever the
 * probes show afterwards. `checked` brings a simulated system through a passed check with labelled
 * instruments, and its `run` can then let chosen kits drift away from the system. The tests finish
 * the charge and read the newest saved test back through `savedTest`. They cover removed probes,
 * resumed charging, typed values and a change of project.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { simulatedCharge, type SimulatedSystem } from '../fixtures/charge.fixture';
import { ofCircuit } from '../pass/circuit';
import type { EngineGlobals } from '../state/collaborators';
import type { EngineState } from '../state/engine-state';
import { type CircuitNumber, type DataKey } from '../state/keys';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const CHECK = 300;
const IN_RANGE = { TXV: { superheat: 10, subcooling: 10 }, Piston: { superheat: 10, subcooling: 15 } };
const PROBES = {
  gauges: ['pressure_evaporator', 'pressure_condenser'],
  clamps: ['temperature_suction_line_condenser', 'temperature_liquid_line'],
  'air probes': [
    'temperature_entering_dry_bulb',
    'relative_humidity_entering',
    'temperature_leaving_dry_bulb',
    'relative_humidity_leaving',
  ],
  'outdoor probe': ['temperature_outdoor_dry_bulb'],
} as const satisfies Record<string, readonly DataKey[]>;
type Kit = keyof typeof PROBES;

const savedTest = (globals: EngineGlobals) => globals.projectOf()!.tests!.at(-1)!.testInfo as unknown as EngineState;

/** A charge whose check has ended, read by instruments that can be taken off. */
function checked(device: 'TXV' | 'Piston', circuit: CircuitNumber = '') {
  const charge = simulatedCharge();
  const { engine, report, shown, unit } = charge;
  Object.assign(unit, { metering_device: device, multi_circuit: !!circuit, num_of_circuits: 2 });
  Object.assign(engine, { metering_device: device, multi_circuit_mode: !!circuit, circuit_number: circuit });
  Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: 12 });
  // The labels mark these readings as an instrument's: `readingsAtEnd` keeps readings by their
  // label, and `hasComeOff` reports no removal when all labels pass `isOwnLabel`.
  ofCircuit(engine, () => {
    for (const key of Object.values(PROBES).flat()) engine.source[key] = 'Fieldpiece';
  });
  /** `off`: since how many seconds, of this run, each kit lies in air of 95 °F. */
  const run = (system: SimulatedSystem, seconds: number, off: Partial<Record<Kit, number>> = {}) => {
    const heard = new Set<string>();
    for (let second = 0; second < seconds; second++) {
      ofCircuit(engine, () => {
        report(system);
        for (const [kit, since] of Object.entries(off) as [Kit, number][])
          for (const key of second >= since ? PROBES[kit] : []) {
            // Starts from the value just reported, so the drift doesn't add up over the passes. A
            // suction line of 52 is still 52 at `since`, and 20 seconds later 95 - 0.37 * 43,
            // about 79. Gauges drop to 0 at once.
            const share = Math.exp((since - second) / 20);
            const air = key.startsWith('relative') ? 40 : 95;
            engine.data[key] = kit === 'gauges' ? 0 : air + share * (Number(engine.data[key]) - air);
          }
      });
      engine.runCalculations('Probe');
      vi.advanceTimersByTime(1000);
      heard.add(shown()[1]);
    }
    return [...heard];
  };
  // Twice the length of the check leaves room for the steps before it starts.
  run(IN_RANGE[device], 2 * CHECK);
  return { ...charge, run };
}

it.each<['TXV' | 'Piston', Partial<Record<Kit, number>>]>(
  (['TXV', 'Piston'] as const).flatMap((device) => [
    [device, { gauges: 0 }],
    [device, { clamps: 0 }],
    [device, { 'air probes': 0 }],
    [device, { 'outdoor probe': 0 }],
    [device, { clamps: 0, gauges: 90, 'air probes': 200 }],
    [device, { 'air probes': 0, 'outdoor probe': 30, clamps: 60, gauges: 65 }],
  ]),
)('of a %s, "Finish" saves what was read before the probes came off: %o', (device, off) => {
  const { engine, globals, run, shown } = checked(device);
  expect(shown()).toEqual([24, 'Charge & Airflow Complete']);
  const { superheat, subcooling, capacity_total } = engine.data;
  expect(run(IN_RANGE[device], 400, off)).toEqual(['Charge & Airflow Complete']);
  engine.finishChargeAirflow();
  const { data, diagnostics } = savedTest(globals);
  expect(data.superheat).toBeCloseTo(Number(superheat));
  expect(data.subcooling).toBeCloseTo(Number(subcooling));
  expect(data.capacity_total).toBeCloseTo(Number(capacity_total));
  expect(diagnostics.multi_point_analysis).toEqual([]);
  expect(diagnostics.superheat?.target_ref).toBe(0);
});

const FULL = { superheat: 9, subcooling: 22, condenser: 107 };
/**
 * Has to pass for a running system, not for loose probes: superheat rises by 20, but the
 * evaporator moves from 42 to 34, well over a tenth of that, so `hasComeOff` doesn't see superheat
 * changing alone.
 */
const LOW = { superheat: 30, subcooling: 4, evaporator: 34 };

it.each([
  ['TXV', FULL, /^Remove/],
  ['TXV', LOW, /^Slowly add/],
  ['Piston', LOW, /^Slowly add/],
] as const)('whoever goes on charging a %s is led again, and has to pass another check: %o', (device, system, says) => {
  const { engine, globals, run, shown } = checked(device);
  run(system, 180);
  expect(shown()[1]).toMatch(says);
  expect(globals.projectOf()?.guided_charge?.end).toBeUndefined();
  run(IN_RANGE[device], 2 * CHECK);
  expect(shown()[1]).toBe('Charge & Airflow Complete');
  // With the gauges at 0 the live superheat is useless, so the 10 expected below has to come from
  // readings kept at the end of a check.
  run(system, 2, { gauges: 0 });
  engine.finishChargeAirflow();
  expect(savedTest(globals).data.superheat).toBeCloseTo(10, 0);
});

it('typed readings lead on, since nobody takes them off', () => {
  const { engine, run, shown } = simulatedCharge();
  Object.assign(engine, { metering_device: 'TXV', charge_airflow_precheck: true, charge_airflow_current_step: 12 });
  run(IN_RANGE.TXV, CHECK + 15);
  expect(shown()[1]).toBe('Charge & Airflow Complete');
  // Superheat moves by 10 while both coils stay put, which on labelled probes would count as a
  // clamp taken off. No instrument label was set here, so `hasComeOff` returns false before it
  // compares anything.
  run({ superheat: 20, subcooling: 4 }, 15);
  expect(shown()[1]).toMatch(/^Slowly add/);
});

it('what is typed or weighed after the check is saved with what was read at its end', () => {
  const { engine, globals, run } = checked('TXV');
  const estimated = Number(engine.data.capacity_total);
  run(IN_RANGE.TXV, 60, { gauges: 0, clamps: 0, 'air probes': 0 });
  // `asCheckEnded` puts back only what had a label at the end of the check, so this typed value
  // stays and the capacity is settled again from it.
  engine.data.airflow = 900;
  engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -1, tank: null }];
  engine.finishChargeAirflow();
  const { data } = savedTest(globals);
  expect(data).toMatchObject({ airflow: 900, refrigerant_charge_log: [{ value: -1 }] });
  expect(Number(data.capacity_total)).toBeLessThan(0.9 * estimated);
  // The gauges go on with what instruments send.
  expect(engine.data.pressure_condenser).toBe(0);
  // These seconds also let the zero-delay timer in `finishCharge` clear `stateToSave`, so that the
  // plain snapshot below takes the live superheat of 30.
  run(LOW, 5);
  engine.startSnapshot();
  expect(savedTest(globals).data.superheat).toBeCloseTo(30, 0);
});

it.each(['', 2] as const)(
  'the end of the check outlasts a restart and another project (circuit %s)',
  async (circuit) => {
    const { engine, globals, run, shown } = checked('TXV', circuit);
    const first = globals.activeProject!;
    engine.loadedProject = first;
    globals.projects['second'] = { equipmentKey: 'second' };
    globals.equipment['second'] = { tonnage_nominal: 3 };
    const open = async (project: string) => {
      engine.activateProject(project);
      await vi.advanceTimersByTimeAsync(100);
    };
    await open('second');
    expect(shown()[0]).toBe(0);
    // The circuit is set first, so that the readings emptied are those of the circuit under test.
    ofCircuit(Object.assign(engine, { circuit_number: circuit }), () => {
      for (const key of Object.values(PROBES).flat()) engine.data[key] = engine.source[key] = null;
    });
    await open(first);
    engine.runCalculations();
    expect([shown()[1], engine.circuit_number]).toEqual(['Charge & Airflow Complete', circuit]);
    engine.finishChargeAirflow();
    expect(savedTest(globals).data).toMatchObject({
      superheat: expect.closeTo(10, 0),
      subcooling: expect.closeTo(10, 0),
    });
    await open('second');
    await open(first);
    // `finishCharge` deleted `guided_charge` from the project, so opening it again must start at
    // step 0 with no end to bring back.
    expect([shown()[0], engine.charge_airflow_end]).toEqual([0, undefined]);
    // No assertion follows: a pass after reopening merely has to run without throwing.
    run(IN_RANGE.TXV, 1);
  },
);
