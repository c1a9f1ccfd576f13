/*
 * Declares how the app follows its start, pauses, resumption, back button and end.
 */
import type { Observable } from 'rxjs';

export interface AppLifecycle {
  ready(): Promise<void>;
  readonly paused: Observable<void>;
  readonly resumed: Observable<void>;
  /** Android's back button. */
  readonly backPressed: Observable<void>;
  exit(): Promise<void>;
}
