import { createEnvironmentInjector, EnvironmentInjector, inject, InjectionToken, type Provider } from '@angular/core';

/** Loads what the app gives as later services, however long that takes. */
export const LATER_PROVIDERS = new InjectionToken<() => Promise<Provider[]>>('LaterProviders');

/** The services that no page needs before the tabs. Their script is read while the first page already shows. */
export class LaterServices {
  private readonly parent = inject(EnvironmentInjector);
  private readonly load = inject(LATER_PROVIDERS);
  private services?: EnvironmentInjector;
  private loading?: Promise<void>;

  /** Every page but the very first waits for this. */
  ready(): Promise<void> {
    return (this.loading ??= this.load().then((providers) => {
      this.services = createEnvironmentInjector(providers, this.parent);
    }));
  }

  get<T>(token: InjectionToken<T>): T {
    if (!this.services) throw new Error(`${token} was asked for before its script had come`);
    return this.services.get(token);
  }

  async whenReady<T>(token: InjectionToken<T>): Promise<T> {
    await this.ready();
    return this.get(token);
  }
}

/** The name under which a later service is injected: its class itself would bring the script along. */
export function laterService<T>(name: string): InjectionToken<T> {
  const token: InjectionToken<T> = new InjectionToken<T>(name, {
    providedIn: 'root',
    factory: () => inject(LaterServices).get(token),
  });
  return token;
}
