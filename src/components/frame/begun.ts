import { signal, type Signal } from '@angular/core';

/** From the frame in which a page is built until it is seen to move, ms. */
const BEGINNING = 50;

/**
 * Whether the page has begun to slide in. Long pages draw what lies below their upper half only then: it would hold up
 * the movement.
 */
export function begun(): Signal<boolean> {
  const moves = signal(false);
  requestAnimationFrame(() => setTimeout(() => moves.set(true), BEGINNING));
  return moves.asReadonly();
}
