/*
 * Checks which text and which tap the header line gets in each situation, by setting fields on a
 * real engine and its global state and then asking `headerLineOf`. Each test starts from a new
 * pair with one project that points to one equipment record.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { createEngine } from '../../providers/engine/create-engine';
import { headerLineOf } from './header-view';

describe('the line above the dials', () => {
  let { engine, globals } = createEngine();
  beforeEach(() => {
    // A new engine for each test, since the tests write straight into its fields and would
    // otherwise influence each other.
    ({ engine, globals } = createEngine());
    globals.activeProject = 'job';
    // The project refers to its equipment by key. The record itself is missing until a test stores
    // one under 'unit'.
    globals.projects['job'] = { equipmentKey: 'unit' };
  });
  // The default is worked out at each call, so it picks up equipment that a test has stored just
  // before.
  const line = (profile = globals.equipmentOf() ?? {}): ReturnType<typeof headerLineOf> =>
    headerLineOf(engine, globals, profile);

  it('names the refrigerant, and answers taps only with both dials in place', () => {
    engine.makeRefrigerantActive('R22');
    expect(line()).toMatchObject({ text: 'R22', tap: 'refrigerant' });
    engine.topUI = 'singleLeft';
    expect(line()).not.toHaveProperty('tap');
  });

  it('names the circuit, from 1 on, but not while somebody else’s measurements are watched', () => {
    engine.multi_circuit_mode = true;
    expect(line()).toEqual({ text: 'Circuit 1', tap: 'circuit' });
    engine.circuit_number = 3;
    expect(line()?.text).toBe('Circuit 3');
    globals.lumetra = true;
    expect(line()).toBeUndefined();
  });

  // The third row shows that low fire is settled before the heat type is looked at; the fifth,
  // that without low fire a missing heat type leaves the line out.
  it.each([
    [true, '80+ Furnace', '', '2nd Stage'],
    [true, '80+ Furnace', '_low_fire', '1st Stage'],
    [true, undefined, '_low_fire', '1st Stage'],
    [false, '80+ Furnace', '', 'Single Stage'],
    [false, '', '', undefined],
    [false, '70+ Boiler', '', 'Cell #1'],
    [false, '70+ Boiler', '_cell_4', 'Cell #4'],
  ] as const)('names a furnace (staged: %s, %s, "%s") "%s"', (multi_stage_heat_system, heat_type, stage, text) => {
    globals.mode = 'Gas Furnace';
    globals.equipment['unit'] = { multi_stage_heat_system, heat_type };
    engine.active_heating_stage_or_cell = stage;
    expect(line()?.text).toBe(text);
  });

  it('stays empty for a furnace without a project', () => {
    globals.mode = 'Gas Furnace';
    globals.activeProject = undefined;
    expect(line()).toBeUndefined();
  });
});
