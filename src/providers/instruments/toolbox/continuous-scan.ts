import type { ScanHandle } from '../../../platform/ble-central';
import { AdvertDispatch } from './dispatch';
import type { AdvertisingFamily, ConnectingFamily, Timer } from '../connection/driver';
import type { ConnectionNeeds } from './needs';
import { TOOL_FAMILIES } from './tool-families';
import { Toolbox } from './toolbox';

/** How long the continuous scan runs before it starts anew, ms. */
const RESTART = 15_000;

/** The scan that runs for as long as a probe family is switched on, and gives way to every other scan. */
export class ContinuousScan extends Toolbox {
  /** The continuous scan was interrupted, and starts again when the last interruption ends. */
  restartUniversalScan = false;
  universalScanTimeout?: Timer;

  private continuous?: ScanHandle;
  /** The scans and connections that hold the continuous scan back; they may overlap. */
  private readonly interruptions = new Set<object>();
  private interruptedAt?: number;
  private readonly dispatch: AdvertDispatch;

  constructor(needs: ConnectionNeeds) {
    super(needs);
    this.dispatch = new AdvertDispatch(needs);
  }

  universalScan(): void {
    this.forgiveInterruption();
    void this.continuous?.stop();
    this.continuous = this.needs.ble.startScan(
      { services: [], duplicates: true },
      (advertisement) => this.dispatch.take(advertisement),
      (error) => console.warn('The probes cannot be heard', error),
    );
    clearTimeout(this.universalScanTimeout);
    // Its own restart is no interruption: the silence timers run on.
    this.universalScanTimeout = setTimeout(() => {
      if (this.isStreaming) this.universalScan();
      else this.stopContinuousScan();
    }, RESTART);
  }

  protected get advertisingFamilies(): AdvertisingFamily[] {
    return this.families.filter((family): family is AdvertisingFamily => !('disconnectAll' in family));
  }

  protected get families(): (AdvertisingFamily | ConnectingFamily)[] {
    return TOOL_FAMILIES.map(({ driver }) => this.needs.drivers[driver]);
  }

  protected get isStreaming(): boolean {
    return this.families.some((family) => family.status === 'streaming');
  }

  /** Starts the continuous scan, or has it start when the last interruption ends. */
  protected wantContinuousScan(): void {
    if (this.interruptions.size > 0) this.restartUniversalScan = true;
    else this.universalScan();
  }

  /**
   * To be called before another scan or a connection; the result is to be called afterwards. Until then, nobody is told
   * that the probes are silent.
   */
  protected interruptContinuousScan(): () => void {
    const interruption = {};
    this.interruptions.add(interruption);
    this.holdContinuousScan();
    return () => {
      if (!this.interruptions.delete(interruption) || this.interruptions.size > 0) return;
      if (!this.restartUniversalScan) return;
      this.restartUniversalScan = false;
      if (!this.isStreaming) return;
      this.dispatch.resumeSilence();
      this.universalScan();
    };
  }

  protected async inPlaceOfContinuousScan<T>(work: () => Promise<T>): Promise<T> {
    const resume = this.interruptContinuousScan();
    try {
      return await work();
    } finally {
      resume();
    }
  }

  /** Also for a scan that was started while the interruption lasts. */
  protected holdContinuousScan(): void {
    this.stopContinuousScan();
    if (!this.isStreaming) return;
    this.restartUniversalScan = true;
    this.interruptedAt ??= Date.now();
    this.pauseSilence();
  }

  protected pauseSilence(): void {
    this.dispatch.pauseSilence(this.advertisingFamilies);
  }

  /** After the app was in the background. */
  protected listenAgain(): void {
    if (!this.isStreaming) return;
    this.wantContinuousScan();
    // The end of an interruption brings the silence timers back as well.
    if (this.interruptions.size > 0) return;
    for (const family of this.advertisingFamilies) if (family.status === 'streaming') this.dispatch.watch(family);
  }

  private stopContinuousScan(): void {
    clearTimeout(this.universalScanTimeout);
    void this.continuous?.stop();
    this.continuous = undefined;
  }

  /** Leaves out the time in which nobody listened: otherwise all probes would show as lost until their next packet. */
  private forgiveInterruption(): void {
    if (this.interruptedAt === undefined) return;
    const now = Date.now();
    for (const { probes_active } of this.advertisingFamilies)
      for (const entry of probes_active)
        entry.last_measured = Math.min(now, entry.last_measured + now - this.interruptedAt);
    this.interruptedAt = undefined;
  }
}
