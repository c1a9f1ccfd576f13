/*
 * Pins down how a window's width and height lead to a size class, and how that class, the height
 * and the orientation lead to a layout. The sizes lie on both sides of the limits, so a moved
 * limit shows up here.
 */
import { describe, expect, it } from 'vitest';
import { layoutOf, sizeClass } from './layout';

describe('the size class of a window', () => {
  // The 980 × 920 row is the one where settling matters: 920 is not below 900, so it starts as
  // large, and being wider than high it then becomes medium.
  it.each([
    [320, 568, 'tiny', 'tiny'],
    [375, 600, 'small', 'small'],
    [375, 667, 'small-medium', 'small-medium'],
    [667, 375, 'small-medium', 'small-medium'],
    [414, 736, 'medium', 'medium'],
    [768, 1024, 'large', 'large'],
    [1024, 768, 'medium', 'medium'],
    [980, 920, 'large', 'medium'],
    [700, 950, 'large', 'large'],
    [1024, 1366, 'extra-large', 'extra-large'],
    [2560, 2048, 'small', 'small'],
  ])('%i × %i is %s, and %s once it has settled', (width, height, first, settled) => {
    expect(sizeClass({ width, height })).toBe(first);
    expect(sizeClass({ width, height }, true)).toBe(settled);
  });
});

describe('the layout of a window', () => {
  it('is compact for a medium window of little height', () => {
    expect(layoutOf('medium', 640, false)).toMatchObject({ compact: true, full: false });
    expect(layoutOf('medium', 700, false)).toMatchObject({ compact: false, full: true });
  });

  it('leaves the trend alone on a phone held sideways, and everything on a tablet', () => {
    expect(layoutOf('small-medium', 375, true)).toMatchObject({
      compact: false,
      full: false,
      selectorHidden: true,
      footerHidden: true,
    });
    // The class is medium, but 412 is within the 480 px of a phone.
    expect(layoutOf('medium', 412, true)).toMatchObject({ selectorHidden: true, footerHidden: true });
    expect(layoutOf('medium', 768, true)).toMatchObject({ selectorHidden: false, footerHidden: false });
    expect(layoutOf('large', 700, true)).toMatchObject({ selectorHidden: false, footerHidden: false });
  });
});
