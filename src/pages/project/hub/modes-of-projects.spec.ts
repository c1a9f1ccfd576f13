/*
 * Checks that a project comes back in its own test mode after another one has been active. Each
 * row of the table begins a test, does some work on it, leaves it, begins a Refrigeration test and
 * then makes the first project active again by its key. After followProject, vars and engine must
 * both hold the mode in the last column.
 */
import { expect, describe, it } from 'vitest';
import type { ProjectType } from '../../../providers/global-vars/project-types';
import type { TestMode } from '../../../providers/global-vars/records';
import { changeMode, followProject } from '../../../providers/project-template/start/change-mode';
import { createDuplicateProject } from '../../../providers/project-template/start/duplicate-project';
import { isOwnTest, openTest, type OwnTest } from '../../../providers/project-template/start/open-test';
import { specialTest } from '../../../providers/project-template/start/special-test';
import { startForTests } from '../../../providers/project-template/start/start.fixture';
import { leaveProject } from './leave-project';

describe('a project that another one has taken the place of', () => {
  type Phone = ReturnType<typeof startForTests>;
  const keep = async () => undefined;
  const choose =
    (mode: TestMode) =>
    ({ engine, vars }: Phone) =>
      changeMode(engine, vars, mode, keep);

  // The helpers declared further down are wrapped in arrow functions because this table is built
  // before those constants have a value; choose is called right here and so has to stand above.
  // The last column need not be the mode chosen last: the Brandvik row chooses "efficiency" and
  // still returns in "Heat Pump".
  it.each<[OwnTest, string, work: (phone: Phone) => unknown, TestMode]>([
    ['efficiency-hp', 'nothing was done', () => undefined, 'Heat Pump'],
    ['efficiency', 'heating was chosen', choose('Heat Pump'), 'Heat Pump'],
    ['RAZ', 'heating was chosen', choose('Heat Pump'), 'Heat Pump'],
    ['RAZ', 'it was duplicated', (phone) => duplicateHeating(phone), 'Heat Pump'],
    ['nist-efficiency-hp', 'it was tested cooling', (phone) => testCooling(phone), 'nist-efficiency'],
    ['nist-efficiency', 'gauges were connected', (phone) => connectGauges(phone), 'efficiency'],
    ['efficiency', 'a demo was shown', (phone) => showDemo(phone, 'Heat Pump'), 'efficiency'],
    ['Brandvik - Package Heat Pump', 'its cooling was measured', choose('efficiency'), 'Heat Pump'],
  ])('%s returns in its own mode after %s', async (type, _, work, mode) => {
    const phone = startForTests();
    const { engine, services, template, vars } = phone;
    const begin = async (test: OwnTest) => {
      // There is no template of its own for "efficiency-hp" here, so it loads the one of
      // "efficiency".
      const loaded = await template.loadTemplate(test === 'efficiency-hp' ? 'efficiency' : test);
      if (isOwnTest(test)) openTest(services, test, loaded);
      else specialTest(services, test as ProjectType);
    };
    await begin(type);
    await work(phone);
    // Read after the work, which may have made another project active, and before leaveProject,
    // which puts STAGING in its place.
    const key = vars.activeProject!;
    leaveProject(services);
    await begin('Refrigeration');
    vars.activeProject = key;
    followProject(engine, vars, keep);
    expect([vars.mode, engine.mode]).toEqual([mode, mode]);
  });

  const duplicateHeating = (phone: Phone) => {
    choose('Heat Pump')(phone);
    return createDuplicateProject(phone.services, 'RAZ');
  };
  const testCooling = (phone: Phone) => {
    choose('nist-efficiency')(phone);
    phone.engine.startSnapshot();
  };
  // A condenser pressure alone has to turn the test without gauges into "efficiency" once the
  // calculations have run.
  const connectGauges = ({ engine }: Phone) => {
    engine.data.pressure_condenser = 300;
    engine.runCalculations();
  };
  const showDemo = ({ engine, vars }: Phone, set: string) => {
    vars.toolboxData = set;
    engine.functionForDidEnter();
    engine.startSnapshot();
  };
});
