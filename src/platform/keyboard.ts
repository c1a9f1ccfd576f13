/*
 * Hides the on-screen keyboard and tells whether it is shown.
 */
import type { Observable } from 'rxjs';

export interface Keyboard {
  showAccessoryBar(): Promise<void>;
  hide(): Promise<void>;
  readonly shown: Observable<boolean>;
}
