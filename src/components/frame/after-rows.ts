import { DestroyRef, inject } from '@angular/core';

/** ms */
const DELAY = 250;

/** For a field of a page: does a thing that can wait until the page's rows stand, unless the page is closed by then. */
export function afterRows(): (show: () => void) => void {
  const destroyed = inject(DestroyRef);
  return (show) => {
    const timer = setTimeout(show, DELAY);
    destroyed.onDestroy(() => clearTimeout(timer));
  };
}
