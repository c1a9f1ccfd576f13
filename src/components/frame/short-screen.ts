import { signal, type Signal } from '@angular/core';

const SHORT = matchMedia('(max-height: 500px)');
const short = signal(SHORT.matches);
SHORT.addEventListener('change', () => short.set(SHORT.matches));

/** A phone on its side, or one whose keyboard is up: what else stands in a footer then scrolls with the page. */
export const shortScreen: Signal<boolean> = short.asReadonly();
