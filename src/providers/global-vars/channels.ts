import { Observable, Subject } from 'rxjs';

/**
 * Delivers to its newest listener only. Pages that subscribe each time they are built thus hear an event once,
 * in their newest instance. An event without a listener is lost.
 */
export class LatestListener<T> extends Observable<T> {
  private newest = new Subject<T>();

  constructor() {
    super((listener) => {
      this.newest = new Subject<T>();
      return this.newest.subscribe(listener);
    });
  }

  next(value: T): void {
    this.newest.next(value);
  }
}
