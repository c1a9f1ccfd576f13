/*
 * Checks what the settings page sets off, without the page: saving units, switching sea level and
 * changing the update channel. Each test works on a fresh engine or memory store. Time is faked
 * throughout, because the recalculation after a sea level switch waits for a timer that the tests
 * release themselves.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../../platform/storage/memory-store';
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import { createEngine } from '../../../providers/engine/create-engine';
import { applyUnits, switchSeaLevel } from './apply-settings';
import { setChannelKind, type ChannelKind } from './update-channel';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('shows every value in the saved units, also after a restart', async () => {
  const store = new MemoryStore();
  const { engine, globals } = createEngine({ store });
  applyUnits(engine, globals, { ...globals.units, temperature: 'C', pressurece_units: 'Bar', capacity_units: 'kWh' });
  expect(engine.units).toMatchObject({ temperature: 'C', temperature_differential: 'C', pressure: 'Bar' });
  // 212 °F is 100 °C, so the engine must convert and not just change the unit's name.
  expect(engine.prettifyData(212, 'temperature')).toContain('100');
  // Lets the storing finish, which nobody awaits.
  await vi.advanceTimersByTimeAsync(0);
  expect(await store.get('unit_settings')).toEqual(globals.units);
});

describe('sea level', () => {
  // "on" is the state after the switching, "before" the pressure in use until then, and "passes"
  // how many recalculations follow. Where the pressure stays at 14.696, none may run; without a
  // site pressure, switching off keeps the standard value.
  it.each([
    { on: true, site: 12.2, before: 12.2, after: 14.696, passes: 1 },
    { on: true, site: 12.2, before: 14.696, after: 14.696, passes: 0 },
    { on: false, site: 12.2, before: 14.696, after: 12.2, passes: 1 },
    { on: false, site: undefined, before: 14.696, after: 14.696, passes: 0 },
  ])('switched to $on at $site psia calculates with $after', ({ on, site, before, after, passes }) => {
    const { engine, globals } = createEngine();
    // Starts from the opposite, since the function turns the state around.
    globals.seaLevel = !on;
    engine.data.pressure_atmospheric = before;
    engine.data.pressure_atmospheric_actual = site;
    const pass = vi.spyOn(engine, 'runCalculations');
    switchSeaLevel(engine, globals);
    // The pressure changes at once, but the calculation must wait for the timer.
    expect(pass).not.toHaveBeenCalled();
    vi.runAllTimers();
    expect([globals.seaLevel, engine.data.pressure_atmospheric]).toEqual([on, after]);
    expect(pass).toHaveBeenCalledTimes(passes);
  });
});

// A channel that already is of the wanted kind keeps its number, as "Development2" and
// "Production4" do. Changing from another kind, or from none, gives the kind's default, such as
// "Production3".
it.each<[string | null, ChannelKind, string, string]>([
  [null, 'Development', 'Development4', 'App Set To Development'],
  ['Development2', 'Development', 'Development2', 'App Already Set To Development'],
  ['Production4', 'Production', 'Production4', 'App Already Set to Production'],
  ['Internal', 'Production', 'Production3', 'App Set To Production'],
  ['Production4', 'Internal Testing', 'Internal', 'App Set To Internal Testing'],
])('the update channel %s, asked for %s, becomes %s', async (before, kind, after, title) => {
  const store = new MemoryStore();
  // Null stands for a store in which no channel was ever set.
  if (before) await store.set('channel', before);
  const tell = vi.fn(async () => undefined);
  await setChannelKind(kind, store, { tell } as unknown as Dialogs);
  expect(await store.get('channel')).toBe(after);
  expect(tell).toHaveBeenCalledWith(title, '', 'Dismiss');
});
