import type { Advertisement } from '../../../platform/ble-central';
import { runThrottled } from '../probes/calculation-throttle';
import type { AdvertisingFamily, ConnectingFamily, ProbeStatus } from '../connection/driver';
import type { ConnectionNeeds } from './needs';
import { packetOf } from './packets';
import { TOOL_FAMILIES } from './tool-families';

/** How long an advertising family may be silent before its probes are marked, and then before the user is told, ms. */
const MARKED = 10_000;
const TOLD = 5_000;
/** How long one automatic connection holds back the next, ms. */
const CONNECT_GUARD = 5_000;

/** Hands every advertisement to the family that it belongs to, and connects saved probes that show up. */
export class AdvertDispatch {
  /** Entries whose automatic connection has not been settled. */
  private readonly pending = new Set<ProbeStatus>();
  /** Families whose silence timer was stopped by an interruption. */
  private readonly paused = new Set<AdvertisingFamily>();

  constructor(private readonly needs: ConnectionNeeds) {}

  take(advertisement: Advertisement): void {
    const family = this.takenBy(advertisement);
    if (family) this.afterPacket(family);
    else this.autoConnect(advertisement);
  }

  private takenBy(advertisement: Advertisement): AdvertisingFamily | null {
    const packet = packetOf(advertisement);
    if (!packet) return null;
    const { family, bytes } = packet;
    const driver = this.needs.drivers[family.driver] as AdvertisingFamily;
    return driver.status === 'streaming' && family.hear(driver, bytes, advertisement) ? driver : null;
  }

  private afterPacket(family: AdvertisingFamily): void {
    const { globalVars, enter } = this.needs;
    runThrottled(globalVars, () =>
      enter(() => {
        family.runCalcs('logit');
        family.data_observer.next(true);
      }),
    );
    // In the background the phone withholds packets; that is no silence of the probes.
    if (!globalVars.isInBackground) this.watch(family);
  }

  /** Starts a family's silence timer afresh. */
  watch(family: AdvertisingFamily): void {
    const { enter } = this.needs;
    clearTimeout(family.connectionTimeout);
    this.paused.delete(family);
    family.connectionTimeout = setTimeout(() => {
      enter(() => family.checkActivity());
      family.connectionTimeout = setTimeout(() => {
        family.connectionTimeout = undefined;
        void enter(() => family.disconnect());
      }, TOLD);
    }, MARKED);
  }

  pauseSilence(families: readonly AdvertisingFamily[]): void {
    for (const family of families) {
      if (family.connectionTimeout === undefined) continue;
      clearTimeout(family.connectionTimeout);
      family.connectionTimeout = undefined;
      this.paused.add(family);
    }
  }

  /** What was being watched has its full time again. */
  resumeSilence(): void {
    for (const family of this.paused) if (family.status === 'streaming') this.watch(family);
    this.paused.clear();
  }

  private autoConnect(advertisement: Advertisement): void {
    if (!advertisement.name) return;
    for (const family of TOOL_FAMILIES) {
      if (!('heard' in family)) continue;
      const driver = this.needs.drivers[family.driver] as ConnectingFamily;
      if (driver.status === 'streaming') this.connectFirst(driver, family.heard(driver, advertisement));
    }
  }

  private connectFirst(family: ConnectingFamily, probes: ProbeStatus[]): void {
    if (family.autoConnecting) return;
    const probe = probes.find((entry) => !entry.isLetGo && !family.connected[entry.serial] && !this.pending.has(entry));
    if (!probe) return;
    family.autoConnecting = true;
    clearTimeout(family.autoConnectingTimeout);
    family.autoConnectingTimeout = setTimeout(() => (family.autoConnecting = false), CONNECT_GUARD);
    this.pending.add(probe);
    this.needs
      .enter(() => family.connect(probe))
      .catch((error: unknown) => console.info(`${probe.serial} did not connect`, error))
      .finally(() => this.pending.delete(probe));
  }
}
