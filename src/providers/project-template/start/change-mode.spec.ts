/*
 * Checks what outlives a switch of mode and what is dropped: readings, the chosen system, targets
 * and a charge in progress. changeMode is given the new mode, while followProject takes it from
 * the active project, which must therefore be set first. Both have to leave engine.mode and
 * globals.mode equal. Part of the work waits for timers, so the tests run faked ones before they
 * look at its results.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createEngine } from '../../engine/create-engine';
import type { TestMode } from '../../global-vars/records';
import { changeMode, followProject } from './change-mode';

describe('changing the mode', () => {
  // The fakes must be in place before an engine is made, so that the timers it starts can be run
  // by hand.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  // Leaves a reading, an application and an open view behind, switches the mode and reports which
  // calculations followed. The first entry of passes tells whether runCalculations ran from a
  // timer, the second whether the heating values were worked out.
  function change(to: TestMode) {
    const { engine, globals } = createEngine();
    engine.data.temperature_liquid_line = 95;
    engine.targets.application = 'Walk-in cooler';
    engine.activeBottomView = 'outdoor';
    const keep = vi.fn(async () => undefined);
    // The spy still calls the real method, so the calculations take place as usual.
    const pass = vi.spyOn(engine, 'runCalculations');
    changeMode(engine, globals, to, keep);
    // Forgets the calls made during the switch itself, so only a pass that was put off to a timer
    // is counted.
    pass.mockClear();
    // These arrive after the switch, so a rise of 130 - 70 = 60 can only come from a heating pass
    // that ran later.
    Object.assign(engine.data_heating, { temperature_supply: 130, temperature_return: 70 });
    vi.runAllTimers();
    expect([engine.mode, globals.mode, engine.activeBottomView]).toEqual([to, to, 'info']);
    expect(keep).toHaveBeenCalledWith('active_mode', to);
    return { engine, passes: [pass.mock.calls.length > 0, engine.data_heating.temperature_rise === 60] };
  }

  // Choosing the current mode again is not a no-op: the 95 stays, yet the cooling pass runs once
  // more. The heating pass does not.
  it('keeps the readings of the mode that is active already, and calculates anew', () => {
    const { engine, passes } = change('efficiency');
    expect(engine.data.temperature_liquid_line).toBe(95);
    expect(passes).toEqual([true, false]);
  });

  it("goes back from a project's own workflow with the readings that were taken there", () => {
    const { engine, globals } = createEngine();
    // Both copies of the mode are set by hand, since the engine and the globals each keep their
    // own.
    engine.mode = globals.mode = 'energystar';
    engine.data.temperature_liquid_line = 95;
    changeMode(engine, globals, 'efficiency', async () => undefined);
    expect([engine.mode, engine.data.temperature_liquid_line]).toEqual(['efficiency', 95]);
  });

  it('runs the heating pass for a furnace', () => {
    const { engine, passes } = change('Gas Furnace');
    // The liquid line reading belongs to cooling and is gone after the switch to a furnace.
    expect(engine.data.temperature_liquid_line).toBeFalsy();
    expect(passes[1]).toBe(true);
  });

  // A project type with a mode of its own replaces the furnace mode; an empty type gives no reason
  // to change, so the furnace stays.
  it.each([
    ['Title 24 - AOR', 'efficiency'],
    ['', 'Gas Furnace'],
  ])('goes on after a furnace with a project of type "%s" in mode %s', (specialProjectType, mode) => {
    const { engine, globals } = createEngine();
    engine.mode = globals.mode = 'Gas Furnace';
    globals.projects['next'] = { specialProjectType };
    // Has to come before followProject, which gets no project key and looks up the active one.
    globals.activeProject = 'next';
    followProject(engine, globals, async () => undefined);
    expect([engine.mode, globals.mode]).toEqual([mode, mode]);
  });

  it("keeps the quick tests' system", () => {
    const { engine, globals } = createEngine();
    const system = { refrigerant: { name: 'R22', hex: '#8FE2B0' }, tonnage_nominal: '3', metering_device: 'Piston' };
    // No project was made active, so equipmentOf() gives the record that the quick tests use.
    Object.assign(globals.equipmentOf()!, system, { targets: { superheat_non_fixed: 8 } });
    engine.setActiveDisplay();
    changeMode(engine, globals, 'Heat Pump', async () => undefined);
    vi.runAllTimers();
    expect([engine.refrigerant.name, engine.tonnage_nominal, engine.metering_device]).toEqual(['R22', '3', 'Piston']);
    // The record is checked as well as the engine, because a switch that wrote back emptied values
    // would lose the system for good.
    expect(globals.equipmentOf()).toMatchObject({ refrigerant: { name: 'R22' }, tonnage_nominal: '3' });
    changeMode(engine, globals, 'efficiency', async () => undefined);
    // The target of 8 from the equipment record applies again after the way through another mode.
    expect(engine.targets.superheat_non_fixed).toBe(8);
  });

  it('leaves a charge whose check has ended to be saved', () => {
    const { engine, globals } = createEngine();
    const source = { pressure_condenser: 'Fieldpiece' };
    const end = { says: 'Charge & Airflow Complete', data: { pressure_condenser: 340 }, source };
    // A finished check consists of its result and the step it stopped at. Both must remain until
    // they are saved.
    const ended = { charge_airflow_end: end, charge_airflow_precheck: true, charge_airflow_current_step: 24 };
    Object.assign(engine, ended, { charge_airflow_timer_in_range_complete: true });
    // Goes to the furnace and back, so neither leaving nor entering a mode may clear the finished
    // check.
    for (const mode of ['Gas Furnace', 'efficiency'] as const) changeMode(engine, globals, mode, async () => undefined);
    vi.runAllTimers();
    expect(engine).toMatchObject(ended);
  });

  it('keeps what has been weighed in the quick tests, and ends the check of their charge', () => {
    const { engine, globals } = createEngine();
    engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -2, tank: null }];
    engine.calculateChargeAirflowStep('confirm');
    // Puts the check in the middle of its timed phase, so that the switch has something running to
    // end.
    Object.assign(engine, { charge_airflow_timer_in_range_on: true });
    engine.startTimer();
    changeMode(engine, globals, 'Heat Pump', async () => undefined);
    vi.advanceTimersByTime(1000);
    engine.diagnostics.subcooling = { ...engine.diagnostics.subcooling!, target_ref: 0 };
    // 301 seconds go by in the other mode. The check must not complete in the meantime, while the
    // weighed -2 is still there on return.
    vi.advanceTimersByTime(301_000);
    changeMode(engine, globals, 'efficiency', async () => undefined);
    expect(engine.charge_airflow_timer_in_range_complete).toBe(false);
    expect(engine.data.refrigerant_charge_log_total).toBe(-2);
  });

  it('goes back to the mode before a demo when another project becomes active', () => {
    const { engine, globals } = createEngine();
    // Entering the page with toolboxData set starts a demo, which brings its own mode and
    // readings.
    globals.toolboxData = 'Refrigeration';
    engine.functionForDidEnter();
    vi.runAllTimers();
    globals.projects['next'] = { equipmentKey: 'theirs' };
    globals.equipment['theirs'] = { refrigerant: { name: 'R32', hex: '#000' } };
    globals.activeProject = 'next';
    followProject(engine, globals, async () => undefined);
    engine.setActiveDisplay();
    vi.runAllTimers();
    expect([engine.mode, globals.mode, engine.refrigerant.name]).toEqual(['efficiency', 'efficiency', 'R32']);
    // A pressure left here would be the demo's, shown as if it were measured on the new project.
    expect(engine.data.pressure_condenser).toBeFalsy();
  });

  it('goes on from a demo with the system and the charge of a project that was activated before', () => {
    const { engine, globals } = createEngine();
    globals.toolboxData = 'default';
    engine.functionForDidEnter();
    vi.runAllTimers();
    // Vitest fakes Date along with the timers, so this charge is dated by the same clock that the
    // engine reads.
    const guided_charge = { time: Date.now(), step: 4, live: false, by_approach: false, steps: {}, log: [-2] };
    globals.projects['next'] = { equipmentKey: 'theirs', guided_charge };
    globals.equipment['theirs'] = { refrigerant: { name: 'R22', hex: '#000' }, targets: { subcooling_non_fixed: 14 } };
    // Here the engine has already activated the project when followProject runs. Ending the demo
    // at that point must not put back the older system over R22, the target of 14 or the logged
    // -2.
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
    // The demo is in this mode already, but the choice still counts: without it, the end of the
    // demo would lead back to efficiency.
    changeMode(engine, globals, 'Heat Pump', async () => undefined);
    engine.senders.cooling.set('temperature_liquid_line', { label: 'Testo', slot: null });
    // The instrument assigned above ends the demo during this pass, which is why demo is undefined
    // afterwards.
    engine.runCalculations();
    expect([engine.demo, engine.mode, globals.mode]).toEqual([undefined, 'Heat Pump', 'Heat Pump']);
  });

  it.each(['another mode', 'another project'])(
    'goes back from a demo by way of %s with what was typed before',
    (way) => {
      const { engine, globals } = createEngine();
      engine.setActiveDisplay();
      // Typed before the demo starts, so it has to be set aside during the demo and brought back
      // by either way out.
      engine.data.temperature_liquid_line = 95;
      engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -1.5, tank: null }];
      globals.toolboxData = 'Heat Pump';
      engine.functionForDidEnter();
      vi.runAllTimers();
      if (way === 'another mode') {
        changeMode(engine, globals, 'efficiency', async () => undefined);
        // Checked before the timers run: the total of the restored log is right as soon as
        // changeMode returns.
        expect(engine.data.refrigerant_charge_log_total).toBe(-1.5);
      } else {
        globals.projects['next'] = { specialProjectType: 'efficiency', equipmentKey: 'theirs' };
        // The new project's equipment is empty, so the 95 expected below can only be the value
        // typed before the demo.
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
      expect(engine.data.pressure_condenser).toBeFalsy();
    },
  );

  it('judges no cold box by the air conditioner that was tested before', () => {
    const { engine, globals } = createEngine();
    // Gives the air conditioner an airflow and makes it the current system, so there are targets
    // that could wrongly carry over into refrigeration.
    engine.makeAirflowActive('400');
    engine.setProjectFromActive();
    changeMode(engine, globals, 'Refrigeration', async () => undefined);
    expect(engine.targets.temperature_difference_evaporator).toBeUndefined();
  });

  it('starts refrigeration without an application', () => {
    const { engine } = change('Refrigeration');
    expect(engine.targets.head_pressure_controls).toBe('None');
    // change() had set 'Walk-in cooler' before the switch. It must be dropped, and with no
    // application there is no evaporator temperature difference to aim for.
    expect(engine.targets.application).toBeUndefined();
    expect(engine.targets.temperature_difference_evaporator).toBeUndefined();
  });
});
