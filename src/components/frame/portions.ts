import { DestroyRef, effect, inject, signal, type Signal, type WritableSignal } from '@angular/core';

/** While the page slides in, nothing else keeps the browser busy, ms. */
const SLIDING = 300;
/** Between two portions the browser paints, and hears taps, ms. */
const GAP = 40;

/** How many parts of a long page stand by now: what fills the screen at once, the rest portion by portion. */
export function inPortions(portion: number, length: () => number): Signal<number> {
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
  return standing;
}

let sliding: WritableSignal<boolean> | undefined;

/** Whether the page has slid in. What nobody sees or reaches before may be made then, for all parts of it at once. */
export function slidIn(): Signal<boolean> {
  if (sliding) return sliding;
  const done = (sliding = signal(false));
  setTimeout(() => {
    sliding = undefined;
    done.set(true);
  }, SLIDING);
  return done;
}
