/*
 * Checks the answers and signs of single steps of the guided charge. The helper puts a new engine
 * at a step, with or without a finding, and the tests compare what `messageOf` makes of it.
 */
import { describe, expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { messageOf } from './message';

describe('the message centre', () => {
  // Unsteady readings need both the stability flag and the diagnosis set. Without a finding the
  // analysis is an empty list.
  const at = (step: number, finding?: { score: number; format: 0 | 1 }, unsteady = false) => {
    const { engine } = createEngine();
    engine.charge_airflow_current_step = step;
    engine.canRunStability = unsteady;
    engine.diagnostics.system_wide.stability = unsteady ? 1 : 0;
    engine.diagnostics.multi_point_analysis = finding ? [{ title: '', type: 'low_airflow', ...finding }] : [];
    return messageOf(engine);
  };

  it.each([
    [1, ['open editor', 'confirm']],
    [2, ['open editor']],
    [5, ['no', 'yes']],
    [9, ['ecm', 'psc']],
    [24, ['finish']],
    [37, ['skip', 'open editor']],
    [42, ['confirm']],
    [35, []],
  ])('offers at step %d %o', (step, taps) => {
    expect(at(step)?.buttons.map(({ tap }) => tap)).toEqual(taps);
  });

  it('marks what the readings point to', () => {
    const sign = (...given: Parameters<typeof at>) => at(...given)?.sign?.kind;
    // These two signs come from the step itself and need no finding.
    expect([sign(33), sign(34)]).toEqual(['clockwise', 'counter-clockwise']);
    expect(sign(12, { score: 12, format: 1 })).toBe('caution');
    expect(sign(12, { score: 5, format: 0 })).toBe('minor');
    expect(sign(12, { score: 16, format: 1 })).toBeUndefined();
    // The same finding as in the caution case above, but unsteady readings keep its sign back.
    expect(sign(12, { score: 12, format: 1 }, true)).toBeUndefined();
    // The finding that gives a sign at step 12 has no effect here, as the sign also depends on the
    // kind of step.
    expect(sign(15, { score: 12, format: 1 })).toBeUndefined();
  });

  it('is silent at a step that does not exist', () => expect(at(44)).toBeUndefined());
});
