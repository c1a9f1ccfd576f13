/*
 * Checks how buttons, swipes and pager arrows move the engine between its bottom views, and what a
 * reset leaves of them. A change of view comes with a slide that takes time, so the tests run on
 * fake timers and let 250 ms pass where the slide has to be over.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { displayEngine, type DisplayOnly } from '../fixtures/display-engine.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Takes the steps one after the other, each when the slide before has ended, and gives the view after each. */
const walk = (engine: DisplayOnly, steps: (() => void)[]): string[] =>
  steps.map((step) => {
    step();
    vi.advanceTimersByTime(250);
    return engine.activeBottomView;
  });

describe('the bottom views', () => {
  it('turn their page when the button of the view on show is tapped', () => {
    const engine = displayEngine({ activeBottomView: 'performance' });
    const tap = (view: string) => () => engine.changeGaugeView(view);
    expect(walk(engine, [tap('performance'), tap('performance'), tap('performance')])).toEqual([
      'performance2',
      'performance',
      'performance2',
    ]);
    engine.changeGaugeView('outdoor');
    expect([engine.activeBottomView, engine.bottomGridSlide]).toEqual(['outdoor', 'right-then-left']);
    // This request comes while the slide to "outdoor" is still running, and the view must not jump
    // to "indoor".
    engine.changeGaugeView('indoor');
    expect(engine.activeBottomView).toBe('outdoor');
    vi.advanceTimersByTime(250);
    expect(engine.pager).toEqual({ showPager: true, active1: true, active2: false });
  });

  // The plain steps use the swipe cycle, which lacks second pages, so "outdoor2" stays where it
  // is. The sub steps use the pager's cycle of the mode and wrap round: for a furnace "info"
  // counts as "info_heating" at index 0, and one step back gives (0 - 1 + 7) % 7 = 6,
  // "electrical".
  it.each([
    ['info', 'efficiency', 'stepForward', 'outdoor'],
    ['outdoor', 'efficiency', 'stepBackward', 'info'],
    ['outdoor2', 'efficiency', 'stepForward', 'outdoor2'],
    ['outdoor2', 'efficiency', 'stepSubForward', 'indoor'],
    ['outdoor', 'efficiency', 'stepSubForward', 'outdoor2'],
    ['indoor2', 'efficiency', 'stepSubBackward', 'indoor'],
    ['info_heating', 'Gas Furnace', 'stepSubForward', 't_p'],
    ['info', 'Gas Furnace', 'stepSubBackward', 'electrical'],
    ['electrical', 'Gas Furnace', 'stepSubForward', 'info_heating'],
    ['charge_airflow', 'efficiency', 'stepSubForward', 'charge_airflow'],
  ] as const)('from "%s" in %s, %s leads to "%s"', (activeBottomView, mode, step, expected) => {
    const engine = displayEngine({ activeBottomView, mode });
    engine[step]();
    expect(engine.activeBottomView).toBe(expected);
  });

  it('stay when the screen is reset, as the guided charge does, unless the mode has no such view', () => {
    const engine = displayEngine({ activeBottomView: 'indoor2', topUI: 'singleLeft', showChargeAirflow: true });
    engine.resetUI();
    expect([engine.activeBottomView, engine.topUI, engine.pager.active2]).toEqual(['indoor2', 'double', true]);
    expect(engine.showChargeAirflow).toBe(true);
    // "indoor2" is no furnace view, so this reset falls back to the first view of the mode and
    // ends the guided charge.
    engine.globalVars.mode = 'Gas Furnace';
    engine.resetUI();
    expect([engine.activeBottomView, engine.showChargeAirflow]).toEqual(['info_heating', false]);
  });
});
