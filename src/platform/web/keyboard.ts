/*
 * Hides the on-screen keyboard by taking the focus from the active element; its showing goes
 * unreported, as NEVER emits nothing.
 */
import { NEVER, type Observable } from 'rxjs';
import type { Keyboard } from '../keyboard';

export class PageKeyboard implements Keyboard {
  readonly shown: Observable<boolean> = NEVER;

  showAccessoryBar(): Promise<void> {
    return Promise.resolve();
  }

  hide(): Promise<void> {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    return Promise.resolve();
  }
}
