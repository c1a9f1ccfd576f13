import { Subject, type Observable } from 'rxjs';
import type { BleCentral, Uuid } from '../../../platform/ble-central';
import type { Enter } from '../../../platform/capacitor/events';
import { fixedDecimals } from '../../engine/units/number-text';
import type { DataKey } from '../../engine/state/keys';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { ConnectingFamily, ProbeStatus, Timer } from '../connection/driver';
import { runThrottled } from './calculation-throttle';
import { plainMap, ProbeDriver, type ProbeNeeds } from './probe-driver';
import { ProbeSearches } from './probe-searches';

export interface ConnectingNeeds extends ProbeNeeds {
  ble: BleCentral;
  /** Runs work where the screen notices its effects. Readings are taken outside it. */
  enter: Enter;
  globalVars: ProbeNeeds['globalVars'] & Pick<GlobalVars, 'equipmentOf'>;
}

/** The slots of line and pressure probes. Each bears the name of the value that it feeds. */
export const LINE_SLOTS = [
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_discharge_line',
  'temperature_vapor_line',
] as const satisfies readonly DataKey[];
export const PRESSURE_SLOTS = ['pressure_evaporator', 'pressure_condenser'] as const satisfies readonly DataKey[];

/** A reading as it is shown, or null when it lies beyond everything that can be measured. */
export const inRange = (value: number | null): number | null =>
  value !== null && Math.abs(value) < 10_000 ? value : null;

export const asText = (value: number | null, decimals: number): string | null =>
  value === null ? null : fixedDecimals(value, decimals);

/** psi that these families' pressure probes show as nothing. */
const DEAD_BAND = 1.2;
export const withoutNoise = (pressure: number): number => (Math.abs(pressure) < DEAD_BAND ? 0 : pressure);

/** A family with one connection per probe. Its entries are made from the saved tools. */
export abstract class ConnectedProbeDriver extends ProbeDriver implements ConnectingFamily {
  probes_active: Record<string, ProbeStatus> = plainMap();
  connected: Record<string, boolean> = plainMap();
  autoConnecting = false;
  /** Emits true after each throttled calculation pass. */
  readonly data_observable = new Subject<boolean>();
  autoConnectingTimeout?: Timer;
  /** True while the driver itself looks for probes, which interrupts every other scan; false when that is over. */
  readonly scanning_observable: Observable<boolean>;

  private readonly searches: ProbeSearches;
  private readonly pending = new Map<string, Promise<ProbeStatus>>();

  constructor(
    protected override readonly needs: ConnectingNeeds,
    family: ProbeDriver['family'],
  ) {
    super(needs, family);
    this.searches = new ProbeSearches(needs.ble, async (probe) => {
      await this.connect(probe);
      return this.connected[probe.serial];
    });
    this.scanning_observable = this.searches.underWay;
  }

  /** Any of them finds the family's probes; none finds every device. */
  protected abstract readonly searchedServices: Uuid[];
  /** Listens to a probe that has just been connected. */
  protected abstract notify(probe: ProbeStatus): void;
  /** Drops what has arrived of a reading. */
  protected abstract forgetBytes(serial: string): void;

  protected get entries(): ProbeStatus[] {
    return Object.values(this.probes_active);
  }

  protected forgetEntries(): void {
    this.probes_active = plainMap();
  }

  protected override find(serial: string): ProbeStatus | undefined {
    return this.probes_active[serial];
  }

  /** Looks for a probe and connects it; rejects with the text to show. */
  scan(probe: ProbeStatus): Promise<ProbeStatus> {
    probe.isLetGo = false;
    return this.searches.lookFor(probe, this.searchedServices);
  }

  /** Resolves at the first outcome, connected or not. */
  connect(probe: ProbeStatus): Promise<ProbeStatus> {
    const { serial } = probe;
    if (this.connected[serial]) return Promise.resolve(probe);
    const attempt = this.pending.get(serial) ?? this.open(probe).finally(() => this.pending.delete(serial));
    this.pending.set(serial, attempt);
    return attempt;
  }

  async disconnect(probe: ProbeStatus): Promise<void> {
    probe.isLetGo = true;
    if (probe.id) await this.needs.ble.disconnect(probe.id).catch(() => undefined);
    this.leave(probe.serial);
  }

  async disconnectAll(): Promise<void> {
    this.searches.giveUp();
    await Promise.all(
      this.entries.map(async (probe) => {
        // A connection that is still being made ends, too.
        if (this.connected[probe.serial] || this.pending.has(probe.serial)) await this.disconnect(probe);
        probe.isLetGo = false;
      }),
    );
  }

  connectAll(): void {
    for (const probe of this.entries)
      if (!this.connected[probe.serial])
        this.scan(probe).catch((error: unknown) => console.info(`${probe.serial} was not found`, error));
  }

  /** While the family is switched on, the continuous scan connects its saved probes as they show up. */
  autoConnect(): void {
    if (this.status === 'streaming') this.scan_wanted.next();
  }

  /** Frees the first slot that holds the probe. */
  clearMapping(serial: string): void {
    const slot = this.getMapping(serial);
    if (slot === null) return;
    this.probes_mapped[slot] = null;
    this.unsetValues(slot);
  }

  /** Clears what the probe feeds; it keeps its slots. */
  clearMappedValue(serial: string): null {
    for (const slot in this.probes_mapped) if (this.probes_mapped[slot] === serial) this.unsetValues(slot);
    return null;
  }

  runCalcs(tag?: string): void {
    this.calculate(this.needs.globalVars.mode, tag);
    setTimeout(() => this.needs.engine.updatePoints());
  }

  protected listen(probe: ProbeStatus, service: Uuid, characteristic: Uuid, take: (bytes: Uint8Array) => void): void {
    this.needs.ble.notify(
      probe.id ?? '',
      service,
      characteristic,
      (bytes) => {
        take(bytes);
        runThrottled(this.needs.globalVars, () =>
          this.needs.enter(() => {
            this.runCalcs('logit');
            this.data_observable.next(true);
          }),
        );
      },
      (error) => console.info('Measurement Data Eror', error),
    );
  }

  /** The first of these slots that holds the probe. */
  protected slotAmong<S extends string>(serial: string, slots: readonly S[]): S | undefined {
    return slots.find((slot) => this.probes_mapped[slot] === serial);
  }

  protected setProbeActivity(serial: string, value: ProbeStatus['value'], value2: ProbeStatus['value'] = null): void {
    const entry = this.find(serial);
    if (!entry) return;
    Object.assign(entry, { last_measured: Date.now(), value, value2, mapping: this.getMapping(serial) });
  }

  private async open(probe: ProbeStatus): Promise<ProbeStatus> {
    const { serial } = probe;
    try {
      await this.needs.ble.connect(probe.id ?? '', () => this.leave(serial));
    } catch (error) {
      console.info(`${serial} did not connect: ${String(error)}`);
      this.leave(serial);
      return probe;
    }
    if (!this.find(serial)) {
      // Taken out of the toolbox in the meantime.
      await this.disconnect(probe);
      return probe;
    }
    this.connected[serial] = true;
    this.autoConnecting = false;
    clearTimeout(this.autoConnectingTimeout);
    this.notify(probe);
    return probe;
  }

  private leave(serial: string): void {
    const wasConnected = this.connected[serial];
    this.connected[serial] = false;
    this.forgetBytes(serial);
    const entry = this.find(serial);
    if (entry) entry.value = entry.value2 = null;
    this.clearMappedValue(serial);
    // What was derived from the readings goes with them.
    if (wasConnected) this.runCalcs();
  }
}
