// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest';
import { followTextSize } from './text-size';

/**
 * Hoisted because the mock's factory needs it before this module's own lines have run.
 */
const getPlatform = vi.hoisted(() => vi.fn<() => string>());
vi.mock('@capacitor/core', () => ({ Capacitor: { getPlatform } }));

afterEach(() => vi.restoreAllMocks());

// 23 px over the usual 17 is 1.353, hence 135%; 53 px would give 312% and stops at 150%, while 14
// px is raised to 100%.
it.each([
  { of: 'the usual size', system: 'ios', body: '17px', adjusted: '100%' },
  { of: 'a larger one', system: 'ios', body: '23px', adjusted: '135%' },
  { of: 'the largest for weak eyes', system: 'ios', body: '53px', adjusted: '150%' },
  { of: 'the smallest', system: 'ios', body: '14px', adjusted: '100%' },
  { of: 'Android, whose web view enlarges texts by itself', system: 'android', body: '23px', adjusted: '' },
])('texts follow $of', ({ system, body, adjusted }) => {
  getPlatform.mockReturnValue(system);
  // While the page is hidden, followTextSize would return before measuring.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(false);
  vi.spyOn(window, 'getComputedStyle').mockReturnValue({ fontSize: body } as CSSStyleDeclaration);
  document.body.removeAttribute('style');
  followTextSize();
  expect(document.body.style.getPropertyValue('-webkit-text-size-adjust')).toBe(adjusted);
  // No measuring text may stay behind.
  expect(document.body.childElementCount).toBe(0);
});
