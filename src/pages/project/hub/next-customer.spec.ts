/*
 * Plays through one phone serving several customers and compares it with a phone that has measured
 * nothing. One helper starts a phone, another fills its engine and records with conspicuous
 * values, and a table holds the ways in which the next project can begin. Both phones take the
 * same way, and their states, reduced to plain JSON, must then be equal. Time is simulated
 * throughout, since both the age of the readings and the delayed work of the providers depend on
 * it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { linkRecord } from '../../../components/map/link-record';
import { keepTestedUnit } from '../../../providers/engine/equipment/earlier-unit';
import { allFields, type TestMode } from '../../../providers/global-vars/records';
import { openTest, type OwnTest } from '../../../providers/project-template/start/open-test';
import { specialTest } from '../../../providers/project-template/start/special-test';
import { startForTests } from '../../../providers/project-template/start/start.fixture';
import { newEquipment } from '../../equipment/equipment/new-equipment';
import { leaveProject } from './leave-project';

/**
 * In milliseconds. The tests move the clock by 23 of these where the readings must count as old,
 * and by a single one where they must still go along.
 */
const HOUR = 3_600_000;
const NO_TEMPLATE = { photo_documentation: {} };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Phone = Awaited<ReturnType<typeof startedPhone>>;

/**
 * The stored readings are restored before the display is set up, and the clock then runs 100 ms so
 * that work put off by timers is done before a test touches the engine.
 */
async function startedPhone() {
  const phone = startForTests();
  await phone.engine.typedReadings.restoreAtStart();
  phone.engine.setActiveDisplay();
  vi.advanceTimersByTime(100);
  return phone;
}

/** Everything that one customer's system can leave in the engine, and a saved test. */
function serve({ engine, vars }: Phone): void {
  const typed = ['temperature_discharge_line', 'pressure_static_total_external', 'pressure_condenser', 'voltage_l1'];
  const others = ['nsop', 'duct_test_capacity_loss', 'weight_refrigerant', 'pressure_evaporator2', 'airflow'];
  // Ten fields get the same value, 77, so a leftover is easy to recognise in a failed comparison.
  for (const key of [...typed, ...others, 'refrigerant_charge_log_total']) allFields(engine.data)[key] = 77;
  Object.assign(engine.data, { temperature_liquid_line: 95, temperature_liquid_line_captured: 7 });
  engine.source.temperature_liquid_line = 'Testo';
  Object.assign(engine.data_heating, { o2: 7.7, gas_input: 77_000, draft: -0.07 });
  engine.source_heating.o2 = 'Caldrix';
  engine.grills = [{ airflow: 77, grillToFill: false }];
  engine.title24.project_information.client_name = engine.energystar.project_information['area_served'] = 'Smith';
  engine.user_supplied_targets = { airflow: 377 };
  Object.assign(engine, { seerType: 'Custom', efficiency_seasonal: 'Custom', blower_motor_type: 'ECM' });
  Object.assign(engine, { gas_clock_time: 777, charge_airflow_current_step: 7, circuit_number: 2 });
  engine.makeRefrigerantActive('R22');
  engine.diagnostics.multi_point_analysis_cleared = ['stability'];
  engine.datalog.time_elapsed.push(1000);
  engine.datalog_stability.superheat.push(7);
  engine.setProjectFromActive();
  vars.siteOf()!.customer = { name: 'Smith' };
  engine.runCalculations();
  engine.startSnapshot();
  // Comes last, when the typed values, the calculated ones and the snapshot are all there to be
  // kept.
  engine.typedReadings.keep();
}

/**
 * The names stay literal types through "as const", so that stateOf can index the engine with them.
 */
const FAMILIES = [
  'data',
  'source',
  'data_heating',
  'source_heating',
  'grills',
  'datalog',
  'datalog_stability',
] as const;
const SYSTEM = ['refrigerant', 'seerType', 'efficiency_seasonal', 'blower_motor_type', 'gas_clock_time'] as const;
const OTHERS = [
  'user_supplied_targets',
  'energystar',
  'charge_airflow_current_step',
  'circuit_number',
  'mode',
] as const;

/**
 * The replacer turns null into undefined, which JSON leaves out of objects: { a: null, b: 0 }
 * becomes { b: 0 }. A field that was emptied therefore equals one that was never set, while 0,
 * false and an empty text still count. The result is also a copy that later changes to the engine
 * do not reach.
 */
const stateOf = ({ engine, vars }: Phone): unknown =>
  JSON.parse(
    JSON.stringify(
      {
        ...Object.fromEntries([...FAMILIES, ...SYSTEM, ...OTHERS].map((field) => [field, engine[field]])),
        dismissed: engine.diagnostics.multi_point_analysis_cleared,
        client: engine.title24.project_information.client_name,
        customer: vars.siteOf()?.customer,
        system: vars.equipmentOf(),
      },
      (_, value: unknown) => value ?? undefined,
    ),
  );

const own = (type: OwnTest) => (phone: Phone) => void openTest(phone.services, type, NO_TEMPLATE);

/**
 * Each entry begins a project on the given phone. Only the last one activates a record that is put
 * in place beforehand, with a unit and a site under the same key; the others start a new project.
 */
const ROADS: Record<string, (phone: Phone) => void> = {
  'an ordinary project': own('efficiency'),
  'a test without gauges': own('nist-efficiency'),
  'a utility’s program': (phone) => specialTest(phone.services, 'RAZ'),
  'an energy code': (phone) => specialTest(phone.services, 'Title 24 - AOR'),
  'a customer from the cloud': ({ services }) =>
    void openTest(services, 'efficiency', NO_TEMPLATE, { site: { site_name: 'Roof' }, customer: { name: 'Jones' } }),
  'an earlier project': ({ engine, vars }) => {
    Object.assign(vars.projects, { old: { specialProjectType: 'efficiency', equipmentKey: 'old', siteKey: 'old' } });
    Object.assign(vars.equipment, { old: { tonnage_nominal: 3 } });
    vars.sites['old'] = {};
    engine.activateProject('old');
  },
};

it.each(Object.keys(ROADS))('a day after the quick tests, %s begins as if there had been none', async (road) => {
  const phone = await startedPhone();
  serve(phone);
  vi.setSystemTime(Date.now() + 23 * HOUR);
  phone.engine.typedReadings.keep();
  // Started after the clock has moved, so both phones begin their project at the same simulated
  // time.
  const fresh = await startedPhone();
  for (const one of [phone, fresh]) ROADS[road](one);
  vi.advanceTimersByTime(1000);
  expect(stateOf(phone)).toEqual(stateOf(fresh));
});

it('a day later the first reading finds the gauges empty, unless what they show is in no test yet', async () => {
  for (const isSaved of [true, false]) {
    const phone = await startedPhone();
    const { engine } = phone;
    engine.data.pressure_static_total_external = 77;
    if (isSaved) engine.takeSnapshot('A/C System Snapshot', 'Open');
    engine.typedReadings.keep();
    vi.setSystemTime(Date.now() + 23 * HOUR);
    engine.typedReadings.keep();
    // A day alone clears nothing: the old value is still shown until a new reading arrives.
    expect(engine.data.pressure_static_total_external).toBe(77);
    engine.data.temperature_suction_line_condenser = 50;
    engine.typedReadings.keep();
    const { pressure_static_total_external: old, temperature_suction_line_condenser: own } = engine.data;
    // With the snapshot taken, the new 50 pushes out the old 77 and the pair is [undefined, 50].
    // Without it the 77 exists nowhere else, and the pair stays [77, 50].
    expect([old, own]).toEqual([isSaved ? undefined : 77, 50]);
  }
});

it('within an hour the quick tests’ readings go along, but a test without gauges gets no pressures', async () => {
  const phone = await startedPhone();
  serve(phone);
  vi.setSystemTime(Date.now() + HOUR);
  phone.engine.typedReadings.keep();
  ROADS['a test without gauges'](phone);
  vi.advanceTimersByTime(1000);
  const { engine, vars } = phone;
  expect([engine.mode, vars.mode, engine.refrigerant.name]).toEqual(['nist-efficiency', 'nist-efficiency', 'R22']);
  // Of two values that were both set to 77, the temperature goes along and the pressure is
  // emptied, as this test works without gauges.
  expect(engine.data).toMatchObject({ temperature_discharge_line: 77, pressure_condenser: null });
});

/**
 * Six cases: a freezer after "efficiency", and five ways from the table above after
 * "Refrigeration". The last column is the test that is opened at the end to look at the quick
 * tests' own system.
 */
const NEXT: [quick: TestMode, next: string, begin: (phone: Phone) => void, same: OwnTest][] = [
  ['efficiency', 'a freezer', own('Refrigeration'), 'nist-efficiency'],
  ...Object.entries(ROADS)
    .filter(([road]) => road !== 'an earlier project')
    .map(([road, begin]): (typeof NEXT)[0] => ['Refrigeration', road, begin, 'Refrigeration']),
];

it.each(NEXT)('after quick tests in "%s", %s begins as if there had been none', async (mode, _, begin, same) => {
  const phone = await startedPhone();
  // Set in both places before the readings are made, so that they belong to this mode.
  phone.engine.mode = phone.vars.mode = mode;
  serve(phone);
  const begun = (one: Phone) => {
    begin(one);
    vi.advanceTimersByTime(1000);
    // The equipment record is taken out of the comparison, because toEqual treats an undefined
    // property like a missing one. The check for R22 at the end covers it instead.
    return { ...(stateOf(one) as object), system: undefined };
  };
  // The second project begins in the same way.
  for (let count = 0; count < 2; count++) {
    expect(begun(phone)).toEqual(begun(await startedPhone()));
    leaveProject(phone.services);
    phone.engine.typedReadings.keep();
  }
  // By now the quick tests have the project's mode, but still their own system.
  own(same)(phone);
  expect(phone.vars.equipmentOf()?.refrigerant?.name).toBe('R22');
});

it('another unit of the same project begins with nothing, and the tests of the previous unit still name that one', async () => {
  const phone = await startedPhone();
  const fresh = await startedPhone();
  for (const one of [phone, fresh]) ROADS['an ordinary project'](one);
  vi.advanceTimersByTime(1000);
  const { engine, vars } = phone;
  // Object.assign returns its target, so this is the unit's own record with a serial number added,
  // not a copy.
  const old = Object.assign(vars.equipmentOf()!, { condenser_serial: 'A-77' });
  const oldKey = vars.projectOf()!.equipmentKey!;
  serve(phone);
  for (const one of [phone, fresh]) {
    one.vars.equipment['new'] = newEquipment();
    // Has to run while the project still refers to the previous unit; linkRecord changes that
    // reference only after the engine has begun the new one.
    keepTestedUnit(one.vars, one.vars.activeProject!, 'new');
    one.engine.beginUnit();
    linkRecord(one, one.vars.activeProject!, { equipmentKey: 'new' });
  }
  vi.advanceTimersByTime(1000);
  // The project's customer, its forms and its targets stay.
  const ofProject = { customer: { name: 'Smith' }, client: 'Smith', energystar: engine.energystar };
  expect(stateOf(phone)).toEqual({
    ...(stateOf(fresh) as object),
    ...ofProject,
    user_supplied_targets: { airflow: 377 },
  });
  const { testInfo } = vars.projectOf()!.tests![0];
  expect(testInfo).toMatchObject({ equipmentKey: oldKey, equipment: { condenser_serial: 'A-77' } });
  // Going back to the first unit removes the copy from the test again, since the project's own
  // record describes that unit once more. The record itself must be unchanged.
  keepTestedUnit(vars, vars.activeProject!, oldKey);
  expect([vars.equipment[oldKey], testInfo?.['equipment']]).toEqual([old, undefined]);
});

it('a project that is left leaves nothing in the quick tests', async () => {
  const phone = await startedPhone();
  ROADS['an ordinary project'](phone);
  serve(phone);
  leaveProject(phone.services);
  // No project is begun on this phone, so the comparison is with untouched quick tests.
  const fresh = await startedPhone();
  vi.advanceTimersByTime(1000);
  expect(stateOf(phone)).toEqual(stateOf(fresh));
});
