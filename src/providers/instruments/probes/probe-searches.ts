import { Subject } from 'rxjs';
import type { BleCentral, ScanHandle, Uuid } from '../../../platform/ble-central';
import type { ProbeStatus } from '../connection/driver';
import { NOT_FOUND } from '../connection/find-and-connect';

interface Search {
  probe: ProbeStatus;
  isConnecting: boolean;
  found(): void;
  giveUp(): void;
}

const SEARCH_LIMIT = 7_000;

/** Looks for saved probes, any number of them at once, and connects each as soon as it is heard. */
export class ProbeSearches {
  /** True when the first search begins, false when the last one is over. */
  readonly underWay = new Subject<boolean>();

  private readonly searches = new Set<Search>();
  private scan?: ScanHandle;

  constructor(
    private readonly ble: BleCentral,
    /** Tells whether the probe has been connected. */
    private readonly connect: (probe: ProbeStatus) => Promise<boolean>,
  ) {}

  /** Any of the services finds the probe; none finds every device. Rejects with the text to show. */
  lookFor(probe: ProbeStatus, services: Uuid[]): Promise<ProbeStatus> {
    return new Promise((resolve, reject) => {
      const leave = (): void => {
        clearTimeout(timer);
        this.searches.delete(search);
        if (this.searches.size > 0) return;
        void this.scan?.stop();
        this.underWay.next(false);
      };
      const search: Search = {
        probe,
        isConnecting: false,
        found: () => {
          leave();
          resolve(probe);
        },
        giveUp: () => {
          leave();
          reject(NOT_FOUND);
        },
      };
      const timer = setTimeout(search.giveUp, SEARCH_LIMIT);
      if (this.searches.size === 0) this.underWay.next(true);
      this.searches.add(search);
      void this.scan?.stop();
      this.scan = this.ble.startScan(
        { services, duplicates: true },
        ({ id }) => void this.heard(id),
        (error) => console.warn('The probes cannot be looked for', error),
      );
    });
  }

  giveUp(): void {
    for (const search of this.searches) search.giveUp();
  }

  private async heard(id: string): Promise<void> {
    for (const search of this.searches) {
      if (search.probe.id !== id || search.isConnecting) continue;
      search.isConnecting = true;
      const isConnected = await this.connect(search.probe);
      search.isConnecting = false;
      if (isConnected && this.searches.has(search)) search.found();
    }
  }
}
