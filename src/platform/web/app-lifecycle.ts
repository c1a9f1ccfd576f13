/*
 * Turns changes of the page's visibility into paused and resumed, and leaves the back button to
 * backPresses; a page is ready at once.
 */
import { filter, fromEvent, map } from 'rxjs';
import type { AppLifecycle } from '../app-lifecycle';
import { backPresses } from '../back-presses';
import type { Enter } from '../capacitor/events';

/** A browser's page counts as paused while its tab is hidden. */
export class PageLifecycle implements AppLifecycle {
  readonly paused = this.whenVisibility('hidden');
  readonly resumed = this.whenVisibility('visible');
  readonly backPressed;

  constructor(enter: Enter) {
    this.backPressed = backPresses(enter);
  }

  ready(): Promise<void> {
    return Promise.resolve();
  }

  exit(): Promise<void> {
    // Browsers may ignore this for a tab that no script opened.
    window.close();
    return Promise.resolve();
  }

  private whenVisibility(state: DocumentVisibilityState) {
    // Tells changes only: a new subscriber hears nothing of the present state.
    return fromEvent(document, 'visibilitychange').pipe(
      filter(() => document.visibilityState === state),
      map(() => undefined),
    );
  }
}
