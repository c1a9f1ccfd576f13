import { Subject, type Observable } from 'rxjs';
import type { Enter } from './capacitor/events';

/** Android's back button. The handler of the highest priority answers, and may leave it to the next one. */
export interface BackButtonEvent extends Event {
  detail: { register(priority: number, handler: (next: () => void) => void): void };
}

/** Presses of Android's back button that no open alert, sheet or modal has answered. */
export function backPresses(enter: Enter): Observable<void> {
  const presses = new Subject<void>();
  document.addEventListener('ionBackButton', (event) =>
    (event as BackButtonEvent).detail.register(0, () => enter(() => presses.next())),
  );
  return presses.asObservable();
}
