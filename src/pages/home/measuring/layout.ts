/** The size classes of the measuring screen, each with its own positions and scales. */
export type DeviceSize = 'tiny' | 'small' | 'small-medium' | 'medium' | 'large' | 'extra-large';

export interface WindowSize {
  width: number;
  height: number;
}

/** Tablets held sideways have little height: once the window has settled they count as medium. */
export function sizeClass({ width, height }: WindowSize, settled = false): DeviceSize {
  const either = (limit: number): boolean => width < limit || height < limit;
  if (width <= 360 || height <= 360) return 'tiny';
  if ((width < 400 && height < 667) || (width < 667 && height < 400)) return 'small';
  if (width < 400 || height < 400) return 'small-medium';
  if (either(600)) return 'medium';
  if (either(1000)) return height < 900 || (settled && isLandscape({ width, height })) ? 'medium' : 'large';
  if (either(2000)) return height < 1200 ? 'large' : 'extra-large';
  return 'small';
}

export const isLandscape = ({ width, height }: WindowSize): boolean => width > height;

const PHONES: readonly DeviceSize[] = ['tiny', 'small', 'small-medium'];

/** The largest phones count as medium, but are no wider than this, px. */
const WIDEST_PHONE = 480;

/** A phone held sideways has room for the trend chart only. */
export const showsOnlyTrend = (size: DeviceSize, height: number, landscape: boolean): boolean =>
  landscape && (PHONES.includes(size) || height <= WIDEST_PHONE);

export interface Layout {
  /** The class of the content area, from which the style sheet takes positions and scales. */
  sizeName: string;
  /** Lower selector area with smaller buttons. */
  compact: boolean;
  full: boolean;
  smallFooter: boolean;
  selectorHidden: boolean;
  footerHidden: boolean;
}

const SIZE_NAMES: Record<DeviceSize, string> = {
  tiny: 'tinyDevice',
  small: 'smallDevice',
  'small-medium': 'smallMediumDevice',
  medium: 'mediumDevice',
  large: 'largeDevice',
  'extra-large': 'extraLargeDevice',
};

export function layoutOf(size: DeviceSize, height: number, landscape: boolean): Layout {
  const small = size === 'tiny' || size === 'small';
  const tablet = size === 'large' || size === 'extra-large';
  return {
    sizeName: SIZE_NAMES[size],
    compact: small || (size === 'medium' && height <= 660),
    full: !small && height > 660,
    smallFooter: small,
    selectorHidden: landscape && !tablet && height < 760,
    footerHidden: showsOnlyTrend(size, height, landscape),
  };
}
