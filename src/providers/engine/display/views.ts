/** The order of the bottom views, from left to right; a view without a number has no side of its own. */
const ORDER: Partial<Record<string, number>> = {
  info: 1,
  outdoor: 2,
  outdoor2: 2.2,
  indoor: 3,
  indoor2: 3.2,
  performance: 4,
  performance2: 4.2,
  environment: 5,
  combustion: 2,
  combustion2: 2.2,
  combustion3: 2.4,
  input: 3,
  input_heating: 3,
  t_p: 4.2,
  t_p2: 4.4,
  electrical: 5,
};

/** Views with a second page of the same name and a 2. */
const TWO_PAGES = ['outdoor', 'indoor', 'performance', 'combustion', 't_p'];

/** What a swipe goes through, and what the arrows of the pager do. */
export const SWIPE_CYCLE = ['outdoor', 'indoor', 'performance', 'environment', 'info'];
const COOLING_CYCLE = [
  'outdoor',
  'outdoor2',
  'indoor',
  'indoor2',
  'performance',
  'performance2',
  'environment',
  'info',
];
const FURNACE_CYCLE = ['info_heating', 't_p', 't_p2', 'input', 'combustion', 'combustion2', 'electrical'];

export const scoreView = (view: string): number | undefined => (Object.hasOwn(ORDER, view) ? ORDER[view] : undefined);

export const isHeatingView = (view: string): boolean => FURNACE_CYCLE.includes(view);

/** The next view of a cycle, or with -1 the one before; none from a view outside it. */
export function stepFrom(view: string, cycle: readonly string[], step: 1 | -1): string | undefined {
  const at = cycle.indexOf(view);
  return at < 0 ? undefined : cycle[(at + step + cycle.length) % cycle.length];
}

export const pagerStep = (view: string, furnace: boolean, step: 1 | -1): string | undefined =>
  furnace
    ? stepFrom(view === 'info' ? 'info_heating' : view, FURNACE_CYCLE, step)
    : stepFrom(view, COOLING_CYCLE, step);

/** Where a view button leads: the button of the view on show turns its page. */
export function requestedView(requested: string, current: string, furnace: boolean): string {
  if (requested === 'info' && furnace) return 'info_heating';
  return TWO_PAGES.includes(requested) && current === requested ? `${requested}2` : requested;
}

/** The view on show, or the first one of the mode if the view belongs to another mode. */
export function viewOfMode(view: string, furnace: boolean): string {
  if (isHeatingView(view) === furnace) return view;
  return furnace ? 'info_heating' : 'info';
}

export interface Pager {
  showPager: boolean;
  active1: boolean;
  active2: boolean;
}

export function pagerOf(view: string): Pager {
  const active1 = TWO_PAGES.includes(view);
  const active2 = TWO_PAGES.some((first) => view === `${first}2`);
  return { showPager: active1 || active2, active1, active2 };
}
