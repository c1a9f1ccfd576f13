import { NEVER, type Observable } from 'rxjs';

/** Of several windows with the app, one alone may store data, since each has its own records in memory. */
export interface OnlyWindow {
  /** False while another window uses the app. */
  claim(): Promise<boolean>;
  /** Takes the place of the other window, once that has stored what it holds. */
  takeOver(): Promise<void>;
  /** Another window wants to take over. */
  readonly wanted: Observable<void>;
  /** Makes room for it, and starts anew. */
  leave(): void;
}

/** A phone runs an app once. */
export const onlyApp: OnlyWindow = {
  claim: () => Promise.resolve(true),
  takeOver: () => Promise.resolve(),
  wanted: NEVER,
  leave: () => undefined,
};
