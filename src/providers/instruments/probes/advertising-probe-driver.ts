import { Subject } from 'rxjs';
import { hasReading } from '../../engine/formulas/presence';
import type { HeatingKey } from '../../engine/state/heating-keys';
import { firingKey } from '../../engine/state/heating-stage';
import type { DataKey } from '../../engine/state/keys';
import type { AdvertisingFamily, ProbeStatus, Timer } from '../connection/driver';
import { plainMap, ProbeDriver, type Family, type ProbeNeeds } from './probe-driver';

/** What a slot feeds. */
export interface Slot {
  data: DataKey;
  /** The humidity of the same air. It counts as captured when the temperature is. */
  humidity?: DataKey;
  /** Only air probes write it. */
  heating?: 'temperature_return' | 'temperature_supply' | 'temperature_outdoor_air';
}

/** What a packet says of its probe, beside the readings. */
export interface Heard {
  serial: string;
  firmware: string;
  battery: number | null;
  switch_position?: number | null;
}

/** How the probes of a kind are listed. */
export interface ProbeKind {
  name?: string;
  type: string;
  model: string;
  unit: string;
  unit2?: string;
  decimals?: string;
  corrected?: 'zero' | 'offset';
}

export interface AdvertisingKind extends Family {
  routes: Readonly<Record<string, Slot>>;
  /** The order in which probes are listed; those without a slot come last. */
  order: readonly string[];
  /** What to tell when the whole family is silent. */
  silence: string;
}

/** Ages in ms up to which a probe is lively, slow and nearly lost; then when its values are cleared. */
const AGES = { usual: [2_000, 6_000, 10_000, 60_000], hygrometer: [20_000, 40_000, 60_000, 600_000] } as const;

/** ms after which a probe without a slot is forgotten: a neighbour's, most likely. */
const FORGOTTEN = 60 * 60_000;

/** A family whose probes broadcast their readings. */
export abstract class AdvertisingProbeDriver extends ProbeDriver implements AdvertisingFamily {
  probes_active: ProbeStatus[] = [];
  /** Slots whose probe has stopped sending. */
  probes_lost_connection: Record<string, boolean>;
  connectionTimeout?: Timer;
  readonly data_observer = new Subject<boolean>();
  readonly data_observable = this.data_observer.asObservable();

  constructor(
    needs: ProbeNeeds,
    override readonly family: AdvertisingKind,
  ) {
    super(needs, family);
    this.probes_lost_connection = plainMap(Object.fromEntries(family.slots.map((slot) => [slot, false])));
  }

  protected get entries(): ProbeStatus[] {
    return this.probes_active;
  }

  /** The values that still show what a probe sent last before it fell silent. */
  get silentReadings(): DataKey[] {
    return Object.keys(this.probes_lost_connection)
      .filter((slot) => this.probes_lost_connection[slot])
      .flatMap((slot) => this.routeOf(slot)?.data ?? [])
      .filter((key) => this.readings.source[key] === this.label);
  }

  protected forgetEntries(): void {
    this.probes_active = [];
    for (const slot in this.probes_lost_connection) this.probes_lost_connection[slot] = false;
  }

  clearMapping(serial: string): void {
    for (const slot in this.probes_mapped)
      if (this.probes_mapped[slot] === serial) {
        this.probes_mapped[slot] = null;
        this.unsetValues(slot);
      }
  }

  override updateProbeActivity(serial: string): void {
    super.updateProbeActivity(serial);
    this.reorderArray();
  }

  unsetValues(slot: string | null): void {
    if (slot) this.releaseSlot(slot);
  }

  reorderArray(): void {
    const { order } = this.family;
    const place = ({ mapping }: ProbeStatus): number => {
      if (!mapping) return order.length + 1;
      const at = order.indexOf(mapping);
      return at < 0 ? order.length : at;
    };
    this.probes_active.sort((a, b) => place(a) - place(b));
  }

  setProbeLostConnection(slot: string | null, isLost: boolean): void {
    if (slot) this.probes_lost_connection[slot] = isLost;
  }

  applyDeadBand(value: number): number {
    return Math.abs(value) < 1 ? 0 : value;
  }

  checkActivity(): void {
    const now = Date.now();
    for (const entry of this.probes_active) {
      // A clock that was set back must not keep a silent probe's last value alive.
      const age = Math.abs(now - entry.last_measured);
      const ages = entry.type === 'Hygrometer' ? AGES.hygrometer : AGES.usual;
      const slot = this.getMapping(entry.serial);
      const passed = ages.filter((limit) => age >= limit).length;
      entry.activity = Math.max(0, 3 - passed);
      this.setProbeLostConnection(slot, passed === 3);
      if (passed === ages.length) {
        this.clearSilent(slot);
        entry.value = entry.value2 = null;
      }
    }
    const isKept = ({ serial, last_measured }: ProbeStatus): boolean =>
      Math.abs(now - last_measured) < FORGOTTEN || this.getMapping(serial) !== null;
    if (!this.probes_active.every(isKept)) this.probes_active = this.probes_active.filter(isKept);
  }

  runCalcs(tag?: string): void {
    this.deriveWetBulb((source) => source === this.label);
    const { engine } = this.needs;
    if (tag) this.calculate(engine.mode, tag);
    engine.updatePoints();
  }

  async disconnect(silent = false): Promise<void> {
    clearTimeout(this.connectionTimeout);
    this.connectionTimeout = undefined;
    this.handlerDisconnect(silent);
  }

  handlerDisconnect(silent = false): void {
    for (const entry of this.probes_active) {
      const slot = this.getMapping(entry.serial);
      entry.activity = 0;
      entry.value = entry.value2 = null;
      this.setProbeLostConnection(slot, false);
    }
    this.releaseSlot();
    // What was derived from the readings goes with them.
    const { engine } = this.needs;
    this.calculate(engine.mode);
    engine.updatePoints();
    if (!silent) void this.needs.dialogs.tell('Check Probes', this.family.silence, 'OK');
  }

  /** Clears what a probe fed that has been silent for long. */
  protected clearSilent(slot: string | null): void {
    this.unsetValues(slot);
  }

  /** Gives a probe that has no slot the one that `choose` names. */
  protected autoMap(serial: string, choose: () => string | null): void {
    if (this.needs.globalVars.disableAutoMap || this.getMapping(serial)) return;
    const slot = choose();
    if (!slot) return;
    this.probes_mapped[slot] = serial;
    this.saveProbeMappings();
  }

  protected firstFree(...slots: string[]): string | null {
    return slots.find((slot) => !this.probes_mapped[slot]) ?? null;
  }

  /** Two main slots that hold the same probe: the second one is emptied. */
  protected separate(first: string, second: string): void {
    const mapped = this.probes_mapped;
    if (mapped[first] && mapped[first] === mapped[second]) mapped[second] = null;
  }

  /** Clamps fill the two main slots, then the discharge line. Once that one is held, the user maps by hand. */
  protected clampSlot(liquid: string, suction: string, discharge: string): string | null {
    this.separate(liquid, suction);
    return this.probes_mapped[discharge] ? null : this.firstFree(liquid, suction, discharge);
  }

  /** The user's offset is added to a listed probe's temperature. */
  protected withOffset(serial: string, value: number | null): number | null {
    return value === null ? null : value + (this.find(serial)?.offset ?? 0);
  }

  protected withoutZero(serial: string, value: number): number {
    return value - (this.find(serial)?.zero ?? 0);
  }

  /** Writes a single reading to what the probe's slot feeds. */
  protected feed(serial: string, value: number | null): void {
    const slot = this.getMapping(serial);
    const route = this.routeOf(slot);
    if (slot && route) this.supply(route.data, value, slot);
  }

  /** Writes an air probe's readings. */
  protected feedAir(slot: string | null, temperature: number | null, humidity: number | null): void {
    const route = this.routeOf(slot);
    if (!slot || !route) return;
    this.supply(route.data, temperature, slot);
    if (route.heating) this.supplyHeat(this.heatingKey(route.heating), temperature, slot);
    if (route.humidity) this.supply(route.humidity, humidity, slot, route.data);
  }

  /** Makes or refreshes the probe's entry. */
  protected setProbeActivity(
    heard: Heard,
    rssi: number | null,
    kind: ProbeKind,
    value: number | null,
    value2: number | null = null,
  ): void {
    const { serial, battery, switch_position } = heard;
    const mapping = this.getMapping(serial);
    const entry = this.find(serial);
    if (!entry) {
      this.probes_active.push(this.newEntry(heard, kind, mapping, value, value2));
      this.reorderArray();
      return;
    }
    entry.last_measured = Date.now();
    entry.value = value;
    entry.value2 = value2;
    entry.battery = battery;
    if (hasReading(rssi)) entry.rssi = rssi;
    if (switch_position !== undefined) entry.switch_position = switch_position ?? undefined;
    if (entry.mapping !== mapping) {
      entry.mapping = mapping;
      this.reorderArray();
    }
  }

  private newEntry(
    { serial, firmware, battery, switch_position }: Heard,
    { name, type, model, unit, unit2, decimals, corrected }: ProbeKind,
    mapping: string | null,
    value: number | null,
    value2: number | null,
  ): ProbeStatus {
    return {
      ...(name && { name }),
      serial,
      type,
      model,
      firmware,
      ...(switch_position !== undefined && { switch_position: switch_position ?? undefined }),
      mapping,
      rssi: null,
      battery,
      value,
      unit,
      value2,
      unit2: unit2 ?? null,
      ...(decimals && { decimals }),
      last_measured: Date.now(),
      activity: 3,
      ...(this.family.labelColors && { label: this.getLabel(serial) }),
      ...(corrected === 'zero' && { zero: this.getZeroing(serial) }),
      ...(corrected === 'offset' && { offset: this.getOffset(serial) }),
    };
  }

  private routeOf(slot: string | null): Slot | undefined {
    return slot !== null && Object.hasOwn(this.family.routes, slot) ? this.family.routes[slot] : undefined;
  }

  private heatingKey(quantity: NonNullable<Slot['heating']>): HeatingKey {
    if (quantity === 'temperature_outdoor_air') return quantity;
    return firingKey(quantity, this.needs.engine.active_heating_stage_or_cell);
  }
}
