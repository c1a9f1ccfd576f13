/*
 * Opens addresses in a new tab that gets no handle on this page, for inside as well as outside.
 */
import type { Browser } from '../browser';

export class PageBrowser implements Browser {
  outside(address: string): Promise<void> {
    window.open(address, '_blank', 'noopener');
    return Promise.resolve();
  }

  inside(address: string): Promise<void> {
    return this.outside(address);
  }
}
