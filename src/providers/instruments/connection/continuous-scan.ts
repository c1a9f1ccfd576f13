import type { ScanHandle } from '../../../platform/ble-central';
import { AdvertDispatch } from './dispatch';
import type { AdvertisingFamily, ProbeFamily, Timer } from './driver';
import type { ConnectionNeeds } from './needs';
import { Toolbox } from './toolbox';

/** How long the continuous scan runs before it starts anew, ms. */
const RESTART = 15_000;

/** The scan that runs for as long as a probe family is switched on, and gives way to every other scan. */
export class ContinuousScan extends Toolbox {
  /** The continuous scan was interrupted, and starts again when the interruption ends. */
  restartUniversalScan = false;
  universalScanTimeout?: Timer;

  private continuous?: ScanHandle;
  private interruptedAt?: number;
  private readonly dispatch: AdvertDispatch;

  constructor(needs: ConnectionNeeds) {
    super(needs);
    this.dispatch = new AdvertDispatch(needs);
  }

  universalScan(): void {
    this.forgiveInterruption();
    this.continuous = this.needs.ble.startScan(
      { services: [], duplicates: true },
      (advertisement) => this.dispatch.take(advertisement),
      (error) => console.warn('The probes cannot be heard', error),
    );
    clearTimeout(this.universalScanTimeout);
    this.universalScanTimeout = setTimeout(() => void this.renew(), RESTART);
  }

  protected get advertisingFamilies(): AdvertisingFamily[] {
    return [this.fp, this.uei, this.sporlan_pro];
  }

  protected get families(): ProbeFamily[] {
    return [...this.advertisingFamilies, this.testo, this.sporlan_legacy];
  }

  protected get isStreaming(): boolean {
    return this.families.some((family) => family.status === 'streaming');
  }

  protected get isInterrupted(): boolean {
    return this.restartUniversalScan && !this.continuous;
  }

  /** Before another scan or a connection. Nobody is told that the probes are silent meanwhile. */
  protected interruptContinuousScan(): void {
    if (!this.isStreaming) return;
    this.restartUniversalScan = true;
    this.interruptedAt ??= Date.now();
    this.continuous = undefined;
    clearTimeout(this.universalScanTimeout);
    this.stopSilenceTimers();
  }

  /** After another scan or a connection. */
  protected resumeContinuousScan(): void {
    if (!this.restartUniversalScan) return;
    this.restartUniversalScan = false;
    if (!this.isStreaming) return;
    this.stopSilenceTimers();
    this.universalScan();
  }

  protected stopSilenceTimers(): void {
    for (const family of this.advertisingFamilies) clearTimeout(family.connectionTimeout);
  }

  protected watchSilence(): void {
    for (const family of this.advertisingFamilies) if (family.status === 'streaming') this.dispatch.watch(family);
  }

  /** While nobody listened no probe was silent: none shows as lost for the moment until its next packet. */
  private forgiveInterruption(): void {
    if (this.interruptedAt === undefined) return;
    const now = Date.now();
    for (const { probes_active } of this.advertisingFamilies)
      for (const entry of probes_active)
        entry.last_measured = Math.min(now, entry.last_measured + now - this.interruptedAt);
    this.interruptedAt = undefined;
  }

  private async renew(): Promise<void> {
    const scan = this.continuous;
    await scan?.stop();
    // Another scan or a connection has begun in the meantime, and will start this one again.
    if (this.continuous !== scan) return;
    if (!this.isStreaming) return;
    this.stopSilenceTimers();
    for (const family of this.advertisingFamilies) if (family.status === 'streaming') this.clearSilent(family);
    this.universalScan();
  }

  /** A family whose probes are all silent gets no packet that would clear their readings. */
  private clearSilent(family: AdvertisingFamily): void {
    const readings = (): number => family.probes_active.filter(({ value }) => value !== null).length;
    this.needs.enter(() => {
      const before = readings();
      family.checkActivity();
      if (readings() < before) family.runCalcs('logit');
    });
  }
}
