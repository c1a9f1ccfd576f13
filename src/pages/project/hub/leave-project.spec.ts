/*
 * Checks what is left on the screen and in the records when a project is closed and the quick
 * tests, kept under the key staging, become active again. Each test starts from a partner's
 * project with readings, a theme and equipment of its own, so that leftovers would show. Several
 * go on to open and leave the project again, since values could also come back on that way.
 */
import { expect, it } from 'vitest';
import { noteMode } from '../../../providers/engine/pass/test-mode';
import type { TestMode } from '../../../providers/global-vars/records';
import { startForTests } from '../../../providers/project-template/start/start.fixture';
import { leaveProject, returnUnlessReplaced } from './leave-project';

/**
 * The partner's system and theme differ from those expected after leaving: Piston against TXV,
 * sarnell-theme against zv-theme. Both readings must be gone by then.
 */
function workedOn() {
  const { services, vars, engine, theme } = startForTests();
  vars.projects['partner'] = { specialProjectType: 'Sarnell', equipmentKey: 'roof', siteKey: 'roof' };
  vars.equipment['roof'] = { metering_device: 'Piston' };
  vars.activeProject = 'partner';
  theme.setActiveTheme((vars.selectedTheme = 'sarnell-theme'));
  engine.setActiveDisplay();
  engine.data.power_ahu = 400;
  engine.data_heating.co_ambient = 9;
  return { services, vars, engine };
}

it('leaves nothing of a project behind, for the next test', () => {
  const { services, vars, engine } = workedOn();
  // A benchmark and a changed airflow on the quick tests' own system, which leaving takes back to
  // 400.
  vars.equipment['staging'].benchmarks = [{ timestamp: 0, mode: 'efficiency', benchmark: {} }];
  Object.assign(vars.equipment['staging'], { airflow_nominal: '350' });
  // The mode was chosen before the project. What the screen shows now is the project's.
  vars.projects['staging'].goes_on_in = { mode: 'Heat Pump', time: 0 };
  leaveProject(services);
  expect(vars.projectOf()?.goes_on_in).toBeUndefined();
  expect([vars.equipmentOf()?.airflow_nominal, engine.airflow_nominal]).toEqual(['400', '400']);
  expect([vars.activeProject, vars.selectedTheme, engine.metering_device]).toEqual(['staging', 'zv-theme', 'TXV']);
  expect([engine.data.power_ahu ?? null, engine.data_heating.co_ambient ?? null]).toEqual([null, null]);
  expect(vars.projects['partner']).toBeDefined();
});

it('keeps the benchmark of a customer’s system at which the quick tests point, too', () => {
  const { services, vars } = workedOn();
  // Quick tests and partner now share one system record. Resetting it as in the test above would
  // take the customer's benchmark and the 350 away.
  vars.projects['staging'].equipmentKey = 'roof';
  Object.assign(vars.equipment['roof'], {
    airflow_nominal: '350',
    benchmarks: [{ timestamp: 0, mode: 'efficiency', benchmark: {} }],
  });
  leaveProject(services);
  expect([vars.isBenchmarked('partner'), vars.equipment['roof'].airflow_nominal]).toEqual([true, '350']);
});

it.each([
  ['none of a freezer, whose nameplate was entered after its test', ['F-1'], undefined],
  ['its own, entered since another mode was chosen', ['F-1', 'A-1'], 'A-1'],
])('an air conditioner’s project has %s, also after a look at another project', (_, [freezer, next], serial) => {
  const { services, vars, engine } = workedOn();
  leaveProject(services);
  // The mode is set on both vars and engine before it is noted.
  const choose = (mode: TestMode) => {
    vars.mode = engine.mode = mode;
    noteMode(engine);
  };
  choose('Refrigeration');
  engine.startSnapshot();
  // Entered after the snapshot began, so the serial belongs to the refrigeration test and must not
  // turn up under efficiency.
  vars.equipment['staging'].condenser_serial = freezer;
  if (next) {
    choose('efficiency');
    vars.equipment['staging'].condenser_serial = next;
  }
  // Twice, so that what the first round trip stores is also read back and stored again by a
  // second.
  for (const project of ['partner', 'partner']) {
    engine.activateProject(project);
    leaveProject(services);
  }
  const { condenser_serial } = engine.visit.systemFor(vars.equipment['staging'], 'efficiency');
  expect(condenser_serial).toBe(serial);
});

it('returns to the quick tests before another project opens, unless that is active already', () => {
  const { services, vars, engine } = workedOn();
  vars.projects['next'] = {};
  vars.activeProject = 'next';
  returnUnlessReplaced(services, 'partner');
  expect(vars.activeProject).toBe('next');
  vars.activeProject = 'partner';
  returnUnlessReplaced(services, 'partner');
  // The readings stay at 400 here, whereas leaveProject empties them.
  expect([vars.activeProject, engine.data.power_ahu]).toEqual(['staging', 400]);
});

it('a guided charge of the quick tests stays with its customer, and the next one begins anew', () => {
  const { services, vars, engine } = workedOn();
  leaveProject(services);
  // The screen's log holds whole entries; the project's record is expected to keep the bare value,
  // -12.
  engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -12, tank: null }];
  engine.calculateChargeAirflowStep('confirm');
  engine.activateProject('partner');
  leaveProject(services);
  // The step and the log on the screen start over, while the finished charge remains in the record
  // of the quick tests.
  expect([engine.charge_airflow_current_step, engine.data.refrigerant_charge_log]).toEqual([0, []]);
  expect(vars.projectOf()?.guided_charge?.log).toEqual([-12]);
});
