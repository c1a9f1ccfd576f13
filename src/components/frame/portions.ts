import { computed, DestroyRef, effect, inject, signal, type Signal } from '@angular/core';

/** While the page slides in, nothing else keeps the browser busy, ms. */
const SLIDING = 300;
/** From the frame in which a page is built until it is seen to move, ms. */
const BEGINNING = 50;
/** Between two portions the browser paints, and hears taps, ms. */
const GAP = 40;

/** Something that will have happened soon, for all parts of a page at once. */
function moment(wait: (then: () => void) => void): () => Signal<boolean> {
  let next: Signal<boolean> | undefined;
  return () => {
    if (next) return next;
    const come = signal(false);
    wait(() => {
      next = undefined;
      come.set(true);
    });
    return (next = come);
  };
}

/** Whether the page has begun to slide in. What stands in its lower half is made while its upper half comes into sight. */
export const begun = moment((then) => requestAnimationFrame(() => setTimeout(then, BEGINNING)));

/** Whether the page has slid in. What nobody sees or reaches before may be made then. */
export const slidIn = moment((then) => setTimeout(then, SLIDING));

/**
 * How many parts of a long page stand by now: `first` in the upper half, the portion that fills the screen almost at
 * once, the rest portion by portion.
 */
export function inPortions(portion: number, length: () => number, first = Math.ceil(portion / 2)): Signal<number> {
  const moves = begun();
  const standing = signal(portion);
  let timer: ReturnType<typeof setTimeout>;
  effect(() => {
    const all = length();
    const gap = standing() === portion ? SLIDING : GAP;
    if (standing() < all) timer = setTimeout(() => standing.update((count) => count + portion), gap);
    // What is added later shows at once. An empty list may still be on its way.
    else if (all) standing.set(Infinity);
  });
  inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  return computed(() => (moves() ? standing() : first));
}
