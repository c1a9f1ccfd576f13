/*
 * Drives TestButtons without rendering it, through a sequence of button lists and taps. The timers
 * are faked and the clock is never moved on, so the wait for Activate can end only because the
 * list changed. The required input is written through its signal node, as no template binds it.
 */
import '@angular/compiler';
import { Injector, runInInjectionContext } from '@angular/core';
import { SIGNAL } from '@angular/core/primitives/signals';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { RowButton } from './row-buttons';
import { TestButtons } from './test-buttons';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { activeElement: null });
  vi.stubGlobal('HTMLElement', class {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('a test that has begun and ended can be told to begin again at once', () => {
  const row = runInInjectionContext(Injector.create({ providers: [] }), () => new TestButtons());
  const { told, act } = row as unknown as { told(): string | undefined; act(button: RowButton): void };
  const button = (text: RowButton['text']): RowButton => ({ text, act: () => undefined });
  /** The button that waits for the analyzer, among these. */
  const waiting = (...texts: RowButton['text'][]) => {
    const input = row.buttons[SIGNAL];
    input.applyValueToInputSignal(input, texts.map(button));
    // Reading after each write matters: the linked signal computes lazily, so an unread list
    // without Activate would be skipped and the old wait would survive.
    return told();
  };
  expect(waiting('Activate')).toBeUndefined();
  act.call(row, button('Activate'));
  expect(waiting('Activate')).toBe('Activate');
  expect(waiting('Deactivate', 'Capture')).toBeUndefined();
  act.call(row, button('Capture'));
  expect(waiting('Activate', 'Clear')).toBeUndefined();
});
