import type { PluginListenerHandle } from '@capacitor/core';
import { Subject, type Observable } from 'rxjs';

/** Runs work where the screen notices its effects. */
export type Enter = <T>(work: () => T) => T;

/** A plugin's event as a stream. Every callback of a plugin comes into the app through here. */
export function pluginEvents<T = void>(
  enter: Enter,
  listen: (callback: (event: T) => void) => Promise<PluginListenerHandle>,
): Observable<T> {
  const events = new Subject<T>();
  listen((event) => enter(() => events.next(event))).catch((error: unknown) =>
    console.warn('A device event cannot be followed', error),
  );
  return events.asObservable();
}
