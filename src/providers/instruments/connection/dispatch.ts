import type { Advertisement } from '../../../platform/ble-central';
import { runThrottled } from '../probes/calculation-throttle';
import type { AdvertisingFamily, ConnectingFamily, FieldpieceFamily, ProbeStatus } from './driver';
import type { ConnectionNeeds } from './needs';
import { hasPair, MARKER, packetOf } from './packets';
import { SPORLAN_LEGACY_NAMES } from './recognition';

/** How long an advertising family may be silent before its probes are marked, and then before the user is told, ms. */
const MARKED = 10_000;
const TOLD = 5_000;
/** How long one automatic connection holds back the next, ms. */
const CONNECT_GUARD = 5_000;

/** The letter that tells the kind of a Fieldpiece packet, and what takes it. */
const FIELDPIECE_HANDLERS = new Map<string, Extract<keyof FieldpieceFamily, `handler${string}`>>([
  ['T', 'handlerManifold'],
  ['R', 'handlerManifold'],
  ['F', 'handlerTemperatureProbe'],
  ['G', 'handlerPressureProbe'],
  ['H', 'handlerHygrometerProbe'],
  ['O', 'handlerScale'],
]);

const letters = (bytes: Uint8Array, at: number, count: number): string =>
  String.fromCharCode(...bytes.subarray(at, at + count));

/** "EFBA0002" from a service identifier (iOS), or two letters of the packet, "HP" (Android). */
function sporlanKind({ raw, serviceUuids }: Advertisement, bytes: Uint8Array): string {
  if (raw) return letters(bytes, 18, 2);
  return serviceUuids?.[0]?.split('-')[0].toUpperCase() ?? '';
}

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
    const bytes = packetOf(advertisement);
    if (!bytes) return null;
    const { fp, uei, sporlan_pro } = this.needs.drivers;
    const rssi = advertisement.rssi ?? null;

    if (hasPair(bytes, 0, MARKER.fieldpiece) && fp.status === 'streaming' && bytes.length >= 8) {
      const handler = FIELDPIECE_HANDLERS.get(letters(bytes, 3, 1));
      if (handler) fp[handler](bytes, rssi);
      return fp;
    }
    if (hasPair(bytes, 0, MARKER.uei) && uei.status === 'streaming' && bytes.length >= 9) {
      if (letters(bytes, 3, 2) === 'AD') uei.handlerPressureProbe(bytes, rssi);
      if (letters(bytes, 3, 2) === 'AE') uei.handlerHygrometerProbe(bytes, rssi);
      if (letters(bytes, 16, 2) === 'AF') uei.handlerTemperatureProbe(bytes, rssi);
      return uei;
    }
    if (hasPair(bytes, 0, MARKER.sporlanPro) && sporlan_pro.status === 'streaming') {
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
