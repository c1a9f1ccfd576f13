import type { Advertisement, ScanHandle, ScanOptions } from '../ble-central';
import { asError } from './as-error';
import { longUuid } from './uuid';

/** The phone's own scanner: unfiltered, reporting every packet. */
export interface NativeScanner {
  start(onResult: (advertisement: Advertisement) => void): Promise<void>;
  stop(): Promise<void>;
}

/** How long the phone goes on scanning after the last scan of the app ended, ms. */
const LINGER = 5_000;
/** Android quietly weakens a scan that runs for half an hour. */
const RENEW_AFTER = 10 * 60_000;
/** A scan that hears nothing for so long may have failed: the phone does not tell, ms. */
const DEAF_AFTER = 12_000;

interface Scan {
  options: ScanOptions;
  services: string[];
  /** Device to whether it was reported with its name. */
  reported: Map<string, boolean>;
  onResult: (advertisement: Advertisement) => void;
  onError?: (error: Error) => void;
}

/**
 * Serves all scans of the app from one native scan: Android withholds results from an app that starts more than five
 * scans in 30 s.
 */
export class SharedScan {
  private readonly scans = new Set<Scan>();
  /** When the native scan was started; undefined while there is none. */
  private since?: number;
  private lastHeard = 0;
  private lingering?: ReturnType<typeof setTimeout>;
  private work: Promise<void> = Promise.resolve();

  constructor(private readonly native: NativeScanner) {}

  start(
    options: ScanOptions,
    onResult: (advertisement: Advertisement) => void,
    onError?: (error: Error) => void,
  ): ScanHandle {
    const scan: Scan = { options, services: options.services.map(longUuid), reported: new Map(), onResult, onError };
    this.scans.add(scan);
    clearTimeout(this.lingering);
    this.work = this.work.then(() => this.ensureRunning(scan));
    return { stop: async () => this.end(scan) };
  }

  /** Bluetooth is on again. The native scan had ended with it, or was started in vain. */
  startAnew(): void {
    this.work = this.work.then(async () => {
      await this.stopNative();
      this.since = undefined;
      const [scan] = this.scans;
      if (scan) await this.ensureRunning(scan);
    });
  }

  private end(scan: Scan): void {
    if (!this.scans.delete(scan) || this.scans.size > 0) return;
    this.lingering = setTimeout(() => {
      this.work = this.work.then(() => this.stopIfIdle());
    }, LINGER);
  }

  private async ensureRunning(scan: Scan): Promise<void> {
    // A clock that was set back must not keep an old scan alive.
    const within = (time: number, limit: number) => Math.abs(Date.now() - time) < limit;
    const isHearing = within(Math.max(this.since ?? 0, this.lastHeard), DEAF_AFTER);
    if (this.since !== undefined && isHearing && within(this.since, RENEW_AFTER)) return;
    try {
      if (this.since !== undefined) await this.stopNative();
      await this.native.start((advertisement) => this.take(advertisement));
      this.since = Date.now();
    } catch (error) {
      this.since = undefined;
      scan.onError?.(asError(error));
    }
  }

  private async stopIfIdle(): Promise<void> {
    if (this.scans.size > 0 || this.since === undefined) return;
    this.since = undefined;
    await this.stopNative();
  }

  private async stopNative(): Promise<void> {
    await this.native.stop().catch((error: unknown) => console.warn('The Bluetooth scan did not stop', error));
  }

  private take(advertisement: Advertisement): void {
    this.lastHeard = Date.now();
    for (const scan of this.scans) this.report(scan, advertisement);
  }

  private report(scan: Scan, advertisement: Advertisement): void {
    if (scan.services.length > 0) {
      const offered = (advertisement.serviceUuids ?? []).map(longUuid);
      if (!scan.services.some((service) => offered.includes(service))) return;
    }
    if (!scan.options.duplicates) {
      // A name may arrive in a second packet; the device is then reported once more, now with it.
      const named = scan.reported.get(advertisement.id);
      if (named || (named === false && !advertisement.name)) return;
      scan.reported.set(advertisement.id, Boolean(advertisement.name));
    }
    scan.onResult(advertisement);
  }
}
