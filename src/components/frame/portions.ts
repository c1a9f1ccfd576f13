import { DestroyRef, effect, inject, signal, type Signal } from '@angular/core';

/** Between two portions the browser paints, and hears taps, ms. */
const GAP = 40;

/** How many parts of a long page stand by now: what fills the screen at once, the rest portion by portion. */
export function inPortions(portion: number, length: () => number): Signal<number> {
  const standing = signal(portion);
  let timer: ReturnType<typeof setTimeout>;
  effect(() => {
    const all = length();
    if (standing() < all) timer = setTimeout(() => standing.update((count) => count + portion), GAP);
    // What is added later shows at once. An empty list may still be on its way.
    else if (all) standing.set(Infinity);
  });
  inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  return standing;
}
