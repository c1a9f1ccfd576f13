import { InjectionToken } from '@angular/core';

/** Pictures of where projects are. */
export interface StaticMaps {
  /** The address of a picture; empty when no place is known. */
  getStaticImage(projectKey: string): Promise<string>;
}

export const STATIC_MAPS = new InjectionToken<StaticMaps>('StaticMaps', {
  providedIn: 'root',
  factory: () => ({ getStaticImage: async () => '' }),
});
