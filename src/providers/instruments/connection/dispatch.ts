import type { Advertisement } from '../../../platform/ble-central';
import { runThrottled } from '../probes/calculation-throttle';
import type { AdvertisingFamily, ConnectingFamily, ProbeStatus } from './driver';
import type { ConnectionNeeds } from './needs';
import { SPORLAN_LEGACY_NAMES } from './recognition';

/** How long an advertising family may be silent before the user is told, ms. */
export const SILENCE = 15_000;
/** How long one automatic connection holds back the next, ms. */
const CONNECT_GUARD = 5_000;

const pairAt = (bytes: Uint8Array, at: number, first: number, second: number): boolean =>
  bytes[at] === first && bytes[at + 1] === second;

/**
 * The packet with the maker's marker at its start. iOS gives just that; Android gives the whole record, in which the
 * maker's data stand behind 2 bytes, or behind 5 (UEi HUB) or 23 (Sporlan Pro/R) when other entries come first.
 */
export function packetOf({ raw, manufacturerData }: Advertisement): Uint8Array | null {
  if (!raw) return manufacturerData ?? null;
  const bytes = raw.subarray(2);
  if (pairAt(bytes, 21, 0x48, 0x02)) return bytes.subarray(21);
  if (pairAt(bytes, 3, 0xff, 0x02)) return bytes.subarray(3);
  return bytes;
}

/** "EFBA0002" from a service identifier (iOS), or two letters of the packet, "HP" (Android). */
function sporlanKind({ raw, serviceUuids }: Advertisement, bytes: Uint8Array): string {
  if (raw) return String.fromCharCode(...bytes.subarray(18, 20));
  return serviceUuids?.[0]?.split('-')[0].toUpperCase() ?? '';
}

/** Hands every advertisement to the family that it belongs to, and connects saved probes that show up. */
export class AdvertDispatch {
  /** Entries whose automatic connection has not been settled. */
  private readonly pending = new Set<ProbeStatus>();

  constructor(private readonly needs: ConnectionNeeds) {}

  take(advertisement: Advertisement): void {
    const family = this.takenBy(advertisement);
    if (family) this.afterPacket(family);
    else this.autoConnect(advertisement);
  }

  private takenBy(advertisement: Advertisement): AdvertisingFamily | null {
    const bytes = packetOf(advertisement);
    if (!bytes) return null;
    const { fp, uei, sporlan_pro } = this.needs.drivers;
    const rssi = advertisement.rssi ?? null;

    if (pairAt(bytes, 0, 0x46, 0x50) && fp.status === 'streaming' && bytes.length >= 8) {
      if (bytes[3] === 0x54 || bytes[3] === 0x52) fp.handlerManifold(bytes, rssi);
      else if (bytes[3] === 0x46) fp.handlerTemperatureProbe(bytes, rssi);
      else if (bytes[3] === 0x47) fp.handlerPressureProbe(bytes, rssi);
      else if (bytes[3] === 0x48) fp.handlerHygrometerProbe(bytes, rssi);
      else if (bytes[3] === 0x4f) fp.handlerScale(bytes, rssi);
      return fp;
    }
    if (pairAt(bytes, 0, 0xff, 0x02) && uei.status === 'streaming' && bytes.length >= 9) {
      if (pairAt(bytes, 3, 0x41, 0x44)) uei.handlerPressureProbe(bytes, rssi);
      if (pairAt(bytes, 3, 0x41, 0x45)) uei.handlerHygrometerProbe(bytes, rssi);
      if (pairAt(bytes, 16, 0x41, 0x46)) uei.handlerTemperatureProbe(bytes, rssi);
      return uei;
    }
    if (pairAt(bytes, 0, 0x48, 0x02) && sporlan_pro.status === 'streaming') {
      const serial = advertisement.name?.split('_')[1];
      if (!serial) return null;
      const kind = sporlanKind(advertisement, bytes);
      if (kind === 'EFBA0003' || kind === 'TF') sporlan_pro.handlerTemperatureProbe(bytes, serial, rssi);
      else if (kind === 'EFBA0001' || kind === 'LP') sporlan_pro.handlerPressureProbe(bytes, serial, rssi, 'low');
      else if (kind === 'EFBA0002' || kind === 'HP') sporlan_pro.handlerPressureProbe(bytes, serial, rssi, 'high');
      return sporlan_pro;
    }
    return null;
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
    clearTimeout(family.connectionTimeout);
    family.connectionTimeout = setTimeout(() => void this.needs.enter(() => family.disconnect()), SILENCE);
  }

  private autoConnect({ id, name }: Advertisement): void {
    if (!name) return;
    const { testo, sporlan_legacy } = this.needs.drivers;
    if (name.slice(-11, -8) === 'SN:') {
      const serial = name.split(':')[1];
      this.connectFirst(testo, (probe) => probe.serial === serial);
    }
    if (SPORLAN_LEGACY_NAMES.includes(name)) {
      const own = Object.values(sporlan_legacy.probes_active).some((probe) => probe.id === id);
      this.connectFirst(sporlan_legacy, (probe) => !own || probe.id === id);
    }
  }

  private connectFirst(family: ConnectingFamily, fits: (probe: ProbeStatus) => boolean): void {
    if (family.status !== 'streaming' || family.autoConnecting) return;
    const probe = Object.values(family.probes_active).find(
      (entry) => fits(entry) && !entry.isLetGo && !family.connected[entry.serial] && !this.pending.has(entry),
    );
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
