/*
 * Tests which modes are offered, what a change of mode keeps or drops, and in which mode a project
 * returns. The engines are real ones from createEngine or startForTests, driven through changeMode
 * and followProject. followProject goes by the active project, so a test makes that project active
 * before calling it. Part of the work is put off by timers, which many tests run by hand before
 * they look at the result.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import type { ProjectType } from '../../../providers/global-vars/project-types';
import type { TestMode } from '../../../providers/global-vars/records';
import { createDuplicateProject } from '../../../providers/project-template/start/duplicate-project';
import { isOwnTest, openTest, type OwnTest } from '../../../providers/project-template/start/open-test';
import { specialTest } from '../../../providers/project-template/start/special-test';
import { startForTests } from '../../../providers/project-template/start/start.fixture';
import { leaveProject } from '../../project/hub/leave-project';
import { changeMode, followProject, isHeatPumpOnly, offeredModes } from './modes';

/**
 * In the cases below these four are offered together or not at all.
 */
const AIR = ['efficiency', 'Heat Pump', 'nist-efficiency', 'nist-efficiency-hp'];

describe('modes on offer', () => {
  // A heat pump takes away the furnace and refrigeration. In the quick tests the four air modes
  // are left; a refrigeration project, which has just the one mode, is left with none.
  it.each([
    { project: 'staging', type: '', heat: 'Gas', modes: [...AIR, 'Gas Furnace', 'Refrigeration'] },
    { project: 'staging', type: '', heat: 'Heat Pump', modes: AIR },
    { project: 'job', type: 'Refrigeration', heat: undefined, modes: ['Refrigeration'] },
    { project: 'job', type: 'Refrigeration', heat: 'Heat Pump', modes: [] },
    { project: 'job', type: 'Title 24', heat: undefined, modes: [...AIR, 'Gas Furnace'] },
    { project: undefined, type: '', heat: undefined, modes: [...AIR, 'Gas Furnace'] },
  ])('in project $project of type "$type" with heat from $heat', ({ project, type, heat, modes }) => {
    const { globals } = createEngine();
    globals.activeProject = project;
    // The last case has no active project, so there are no records to set up and the modes must
    // come out without them.
    if (project) {
      globals.projects[project] = { equipmentKey: project, specialProjectType: type };
      globals.equipment[project] = { heat_type: heat };
    }
    const offered = offeredModes(globals, isHeatPumpOnly(globals)).map(({ mode }) => mode);
    // Both sides are sorted, so the order in which the modes are offered isn't tested.
    expect(offered.sort()).toEqual(modes.sort());
  });
});

describe('changing the mode', () => {
  // Lets the tests decide when the work that changeMode puts off is run.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  // Begins with a reading, an application and the outdoor view in place, so that a test can see
  // what the change keeps and what it resets.
  function change(to: TestMode) {
    const { engine, globals } = createEngine();
    engine.data.temperature_liquid_line = 95;
    engine.targets.application = 'Walk-in cooler';
    engine.activeBottomView = 'outdoor';
    const keep = vi.fn(async () => undefined);
    const passes = [vi.spyOn(engine, 'runCalculations'), vi.spyOn(engine, 'checkHeatingTargets')];
    changeMode(engine, globals, to, keep);
    // Forgets the calls made during changeMode itself; only passes run later by a timer count in
    // what is returned.
    passes.forEach((pass) => pass.mockClear());
    vi.runAllTimers();
    // The mode is held by both the engine and the globals, and the two must agree. The lower view
    // goes back to 'info'.
    expect([engine.mode, globals.mode, engine.activeBottomView]).toEqual([to, to, 'info']);
    expect(keep).toHaveBeenCalledWith('active_mode', to);
    // The flags stand in the order of the spies: calculations first, then the heating pass.
    return { engine, passes: passes.map((pass) => pass.mock.calls.length > 0) };
  }

  it('keeps the readings of the mode that is active already, and calculates anew', () => {
    // A new engine is in 'efficiency' already, so this is a change to the same mode and the 95
    // stays.
    const { engine, passes } = change('efficiency');
    expect(engine.data.temperature_liquid_line).toBe(95);
    expect(passes).toEqual([true, false]);
  });

  it("goes back from a project's own workflow with the readings that were taken there", () => {
    const { engine, globals } = createEngine();
    // Here the mode does differ from the new one, and the reading is still kept.
    engine.mode = globals.mode = 'energystar';
    engine.data.temperature_liquid_line = 95;
    changeMode(engine, globals, 'efficiency', async () => undefined);
    expect([engine.mode, engine.data.temperature_liquid_line]).toEqual(['efficiency', 95]);
  });

  it('runs the heating pass for a furnace', () => {
    const { engine, passes } = change('Gas Furnace');
    // Unlike a change to the same mode, going from cooling to a furnace drops the liquid line
    // reading.
    expect(engine.data.temperature_liquid_line).toBeFalsy();
    expect(passes[1]).toBe(true);
  });

  // The first type names a cooling test and so ends the furnace mode. The empty type names none,
  // and the mode goes on as it was.
  it.each([
    ['Title 24 - AOR', 'efficiency'],
    ['', 'Gas Furnace'],
  ])('goes on after a furnace with a project of type "%s" in mode %s', (specialProjectType, mode) => {
    const { engine, globals } = createEngine();
    engine.mode = globals.mode = 'Gas Furnace';
    globals.projects['next'] = { specialProjectType };
    globals.activeProject = 'next';
    followProject(engine, globals, async () => undefined);
    expect([engine.mode, globals.mode]).toEqual([mode, mode]);
  });

  it("keeps the quick tests' system", () => {
    const { engine, globals } = createEngine();
    const system = { refrigerant: { name: 'R22', hex: '#8FE2B0' }, tonnage_nominal: '3', metering_device: 'Piston' };
    Object.assign(globals.equipmentOf()!, system, { targets: { superheat_non_fixed: 8 } });
    // Puts the system on the engine first, so there is something for the change of mode to lose.
    engine.setActiveDisplay();
    changeMode(engine, globals, 'Heat Pump', async () => undefined);
    vi.runAllTimers();
    expect([engine.refrigerant.name, engine.tonnage_nominal, engine.metering_device]).toEqual(['R22', '3', 'Piston']);
    expect(globals.equipmentOf()).toMatchObject({ refrigerant: { name: 'R22' }, tonnage_nominal: '3' });
    changeMode(engine, globals, 'efficiency', async () => undefined);
    // The target of 8 was set for cooling, so it is looked at after coming back to that mode.
    expect(engine.targets.superheat_non_fixed).toBe(8);
  });

  it('keeps what has been weighed in the quick tests, and ends the check of their charge', () => {
    const { engine, globals } = createEngine();
    // The total expected at the end, -2, is the sum of this single entry.
    engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -2, tank: null }];
    engine.calculateChargeAirflowStep('confirm');
    Object.assign(engine, { charge_airflow_timer_in_range_on: true });
    // The check of the charge is running when the mode changes, which is the state this test is
    // about.
    engine.startTimer();
    changeMode(engine, globals, 'Heat Pump', async () => undefined);
    vi.advanceTimersByTime(1000);
    engine.diagnostics.subcooling = { ...engine.diagnostics.subcooling!, target_ref: 0 };
    // Gives a timer that had survived the change ample time to finish; the check must still not
    // count as complete.
    vi.advanceTimersByTime(301_000);
    changeMode(engine, globals, 'efficiency', async () => undefined);
    expect(engine.charge_airflow_timer_in_range_complete).toBe(false);
    expect(engine.data.refrigerant_charge_log_total).toBe(-2);
  });

  it('goes back to the mode before a demo when another project becomes active', () => {
    const { engine, globals } = createEngine();
    // The demo is picked by toolboxData and begins with functionForDidEnter. It puts the engine
    // into refrigeration, while the mode before was 'efficiency'.
    globals.toolboxData = 'Refrigeration';
    engine.functionForDidEnter();
    vi.runAllTimers();
    globals.projects['next'] = { equipmentKey: 'theirs' };
    globals.equipment['theirs'] = { refrigerant: { name: 'R32', hex: '#000' } };
    globals.activeProject = 'next';
    followProject(engine, globals, async () => undefined);
    // Fetches the new project's system, so R32 must take the place of the demo's refrigerant.
    engine.setActiveDisplay();
    vi.runAllTimers();
    expect([engine.mode, globals.mode, engine.refrigerant.name]).toEqual(['efficiency', 'efficiency', 'R32']);
    // The demo's readings must not pass into the project.
    expect(engine.data.pressure_condenser).toBeFalsy();
  });

  it('goes on from a demo with the system and the charge of a project that was activated before', () => {
    const { engine, globals } = createEngine();
    globals.toolboxData = 'default';
    engine.functionForDidEnter();
    vi.runAllTimers();
    // The charge is kept with the project: its log holds one entry of -2, which must come back as
    // the total.
    const guided_charge = { time: Date.now(), step: 4, live: false, by_approach: false, steps: {}, log: [-2] };
    globals.projects['next'] = { equipmentKey: 'theirs', guided_charge };
    globals.equipment['theirs'] = { refrigerant: { name: 'R22', hex: '#000' }, targets: { subcooling_non_fixed: 14 } };
    // The project is activated while the demo still runs. When followProject then ends the demo,
    // the state from before it must not cover what was just loaded.
    engine.activateProject('next');
    followProject(engine, globals, async () => undefined);
    vi.runAllTimers();
    const { data, refrigerant, targets } = engine;
    expect([refrigerant.name, targets.subcooling_non_fixed, data.refrigerant_charge_log_total]).toEqual([
      'R22',
      14,
      -2,
    ]);
  });

  it('stays in the mode that was chosen during a demo once an instrument ends it', () => {
    const { engine, globals } = createEngine();
    globals.toolboxData = 'Heat Pump';
    engine.functionForDidEnter();
    vi.runAllTimers();
    // The demo shows this mode already, but now it has been chosen, so the end of the demo must
    // not lead back to 'efficiency'.
    changeMode(engine, globals, 'Heat Pump', async () => undefined);
    // A real sender for one reading is enough to end the demo at the next calculation.
    engine.senders.cooling.set('temperature_liquid_line', { label: 'Testo', slot: null });
    engine.runCalculations();
    expect([engine.demo, engine.mode, globals.mode]).toEqual([undefined, 'Heat Pump', 'Heat Pump']);
  });

  it.each(['another mode', 'another project'])(
    'goes back from a demo by way of %s with what was typed before',
    (way) => {
      const { engine, globals } = createEngine();
      engine.setActiveDisplay();
      // Typed before the demo begins, so this must be set aside while the demo shows its own
      // readings and come back afterwards.
      engine.data.temperature_liquid_line = 95;
      engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -1.5, tank: null }];
      globals.toolboxData = 'Heat Pump';
      engine.functionForDidEnter();
      vi.runAllTimers();
      // Both ways out end in 'efficiency' with the typed 95. The total of the charge is looked at
      // only where the quick tests stay active.
      if (way === 'another mode') {
        changeMode(engine, globals, 'efficiency', async () => undefined);
        expect(engine.data.refrigerant_charge_log_total).toBe(-1.5);
      } else {
        globals.projects['next'] = { specialProjectType: 'efficiency', equipmentKey: 'theirs' };
        globals.equipment['theirs'] = {};
        globals.activeProject = 'next';
        followProject(engine, globals, async () => undefined);
        engine.setActiveDisplay();
      }
      vi.runAllTimers();
      expect([engine.mode, globals.mode, engine.data.temperature_liquid_line]).toEqual([
        'efficiency',
        'efficiency',
        95,
      ]);
      // The typed readings had no condenser pressure, so a value here could only be left over from
      // the demo.
      expect(engine.data.pressure_condenser).toBeFalsy();
    },
  );

  it('judges no cold box by the air conditioner that was tested before', () => {
    const { engine, globals } = createEngine();
    // Gives the project the airflow of an air conditioner, from which a target for the evaporator
    // could wrongly be carried over.
    engine.makeAirflowActive('400');
    engine.setProjectFromActive();
    changeMode(engine, globals, 'Refrigeration', async () => undefined);
    expect(engine.targets.temperature_difference_evaporator).toBeUndefined();
  });

  it('starts refrigeration without an application', () => {
    // change() had set 'Walk-in cooler' beforehand, so the application must have been cleared and
    // not merely never set.
    const { engine } = change('Refrigeration');
    expect(engine.targets.head_pressure_controls).toBe('None');
    expect(engine.targets.application).toBeUndefined();
    expect(engine.targets.temperature_difference_evaporator).toBeUndefined();
  });
});

describe('a project that another one has taken the place of', () => {
  type Phone = ReturnType<typeof startForTests>;
  const keep = async () => undefined;
  // Returns a function of the phone, so that the table can name a mode before any phone exists.
  const choose =
    (mode: TestMode) =>
    ({ engine, vars }: Phone) =>
      changeMode(engine, vars, mode, keep);

  // Each row gives the test that is begun, what happens to it, and the mode it must return in. The
  // helpers are wrapped in arrow functions because they are constants declared further down:
  // naming them directly would read them before they are initialised.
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
      // 'efficiency-hp' has no template of its own here and is begun from that of 'efficiency'.
      const loaded = await template.loadTemplate(test === 'efficiency-hp' ? 'efficiency' : test);
      // The app's own tests are opened from the loaded template; other types go through
      // specialTest.
      if (isOwnTest(test)) openTest(services, test, loaded);
      else specialTest(services, test as ProjectType);
    };
    await begin(type);
    // Some of the work returns a promise and some doesn't; await takes both.
    await work(phone);
    // Read after the work, which may have made another project active, as duplicating can.
    const key = vars.activeProject!;
    leaveProject(services);
    // Moves the phone to a mode that no row expects, so the right one can't simply be left over
    // from before.
    await begin('Refrigeration');
    vars.activeProject = key;
    followProject(engine, vars, keep);
    expect([vars.mode, engine.mode]).toEqual([mode, mode]);
  });

  const duplicateHeating = (phone: Phone) => {
    // The heating mode is chosen before the copy is made, so the copy has to carry it along.
    choose('Heat Pump')(phone);
    return createDuplicateProject(phone.services, 'RAZ');
  };
  // The snapshot is what ties the cooling mode to this heat pump project. A mode merely chosen for
  // the 'Brandvik - Package Heat Pump' project doesn't last.
  const testCooling = (phone: Phone) => {
    choose('nist-efficiency')(phone);
    phone.engine.startSnapshot();
  };
  // One condenser pressure is enough: the calculation then goes from 'nist-efficiency' to
  // 'efficiency', as the table expects.
  const connectGauges = ({ engine }: Phone) => {
    engine.data.pressure_condenser = 300;
    engine.runCalculations();
  };
  // Takes a snapshot during the demo, which must not leave the demo's mode with the project.
  const showDemo = ({ engine, vars }: Phone, set: string) => {
    vars.toolboxData = set;
    engine.functionForDidEnter();
    engine.startSnapshot();
  };
});
