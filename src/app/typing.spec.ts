// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { followTyping, pauseInTyping } from './typing';

// Called once for the whole file, because its listeners stay on the document and would pile up
// with each test.
followTyping(document);
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * It has to be an `InputEvent`: `followTyping()` ignores a plain `Event` of the same name.
 */
const type = () => document.dispatchEvent(new InputEvent('input'));
function openAlert() {
  const opened = vi.fn();
  void pauseInTyping().then(opened);
  return opened;
}

it('an alert opens when nothing has been typed for a moment', async () => {
  type();
  const opened = openAlert();
  await vi.advanceTimersByTimeAsync(2000);
  type();
  // 4000 ms after the start, but only 2000 after the last key, which is less than the pause of
  // 3000.
  await vi.advanceTimersByTimeAsync(2000);
  expect(opened).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2000);
  expect(opened).toHaveBeenCalledOnce();
});

it.each([
  new Event('pointerdown'),
  new KeyboardEvent('keydown', { key: 'Enter' }),
  new FocusEvent('focusout'),
  new Event('ionBackButton'),
])('an alert that the user may have asked for opens at once: $type', async (event) => {
  type();
  document.dispatchEvent(event);
  const opened = openAlert();
  // Advancing by 0 runs the pending promises but would not reach the 100 ms poll, so a wait of
  // even one round fails here.
  await vi.advanceTimersByTimeAsync(0);
  expect(opened).toHaveBeenCalledOnce();
});
