import { Subject } from 'rxjs';
import type { KeyValueStore } from '../../../platform/key-value-store';
import type { Dialogs } from '../../dialogs/dialogs';
import { hasReading } from '../../engine/formulas/presence';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { ProbeFamily, ProbeStatus } from '../connection/driver';
import { SourceClaims } from '../source-claims';

/** Slot → serial of the probe that feeds it. */
export type ProbeMapping = Record<string, string | null>;

/** What the user set for one probe. */
export interface ProbeSettings {
  /** psi, inH2O or lb that the probe shows without a load. */
  zero?: number;
  /** °F */
  offset?: number;
  label?: string | null;
}

export interface ProbeNeeds {
  engine: RAVAzedavo;
  globalVars: Pick<GlobalVars, 'timeNow' | 'timeForLog' | 'disableAutoMap' | 'mode'>;
  store: KeyValueStore;
  dialogs: Dialogs;
}

/** What tells one family from another. */
export interface Family {
  /** Names the family in the engine's sources. */
  label: string;
  /** Begins the names under which the family's mapping and settings are stored. */
  prefix: string;
  /** The slots of a fresh mapping. The first that holds a serial is the probe's. */
  slots: readonly string[];
  /** How the family calls a serial: "S/N" or "ID". */
  serialName: string;
  labelColors?: readonly string[];
}

/** °F */
const OFFSET_LIMIT = 5;

/** Without a prototype: serials come off the air, and "__proto__" must be a serial like any other. */
export function plainMap<T>(from?: unknown): Record<string, T> {
  const isMap = typeof from === 'object' && from !== null && !Array.isArray(from);
  return Object.assign(Object.create(null) as Record<string, T>, isMap ? from : {});
}

const oneDecimal = (value: number): number => Math.round(value * 10) / 10;
/** Removes what binary fractions leave behind (72.39999999999999). */
const tidy = (value: number): number => Math.round(value * 1e6) / 1e6;

/** Which probe of a family feeds what, and what the user set for each probe. */
export abstract class ProbeDriver extends SourceClaims implements ProbeFamily {
  status: string | null = null;
  probes_mapped: ProbeMapping;
  probes_storage: Record<string, ProbeSettings> = plainMap();
  readonly ready: Promise<void>;
  readonly scan_wanted = new Subject<void>();

  constructor(
    protected readonly needs: ProbeNeeds,
    readonly family: Family,
  ) {
    super(needs.engine, family.label);
    this.probes_mapped = this.freshMapping();
    this.ready = Promise.all([this.initProbeMappings(), this.initProbeStorage()]).then(() => undefined);
  }

  /** Every probe known, in the order of the list. */
  protected abstract get entries(): ProbeStatus[];
  protected abstract forgetEntries(): void;
  /** Clears what a slot feeds. */
  abstract unsetValues(slot: string | null): void;
  abstract clearMapping(serial: string): void;

  async initProbeMappings(): Promise<void> {
    const stored = await this.load('mapped');
    this.forgetEntries();
    // Slots that a page has added stay behind the family's own.
    if (stored) this.probes_mapped = Object.assign(this.freshMapping(), stored);
    else this.resetProbeMappings();
  }

  resetProbeMappings(): void {
    this.probes_mapped = this.freshMapping();
    this.saveProbeMappings();
  }

  async initProbeStorage(): Promise<void> {
    this.probes_storage = plainMap(await this.load('storage'));
  }

  saveProbeMappings(): void {
    this.save('mapped', this.probes_mapped);
  }

  getMapping(serial: string): string | null {
    const mapped = this.probes_mapped;
    for (const slot in mapped) if (mapped[slot] === serial) return slot;
    return null;
  }

  /** Shows a remapped probe's slot in its entry, and in no other. */
  updateProbeActivity(serial: string): void {
    const slot = this.getMapping(serial);
    for (const entry of this.entries)
      if (entry.serial === serial) entry.mapping = slot;
      else if (entry.mapping === slot) entry.mapping = null;
  }

  /** Gives a probe the slot that the user chose. The one that held it has none from now on, and its readings go. */
  mapProbe(serial: string, slot: string): void {
    for (const probe of [serial, this.probes_mapped[slot]])
      while (probe && this.getMapping(probe) !== null) this.clearMapping(probe);
    this.probes_mapped[slot] = serial;
    this.updateProbeActivity(serial);
    this.saveProbeMappings();
  }

  getZeroing(serial: string): number {
    return this.probes_storage[serial]?.zero || 0;
  }

  getOffset(serial: string): number {
    return this.probes_storage[serial]?.offset || 0;
  }

  getLabel(serial: string): string | null {
    return this.probes_storage[serial]?.label || null;
  }

  setLabel(probe: ProbeStatus, label: string | null): void {
    const entry = this.find(probe.serial);
    if (entry) entry.label = label;
    this.keep(probe.serial, { label });
  }

  async setLabelActionSheet(probe: ProbeStatus): Promise<void> {
    const colors = this.family.labelColors ?? [];
    const labels = Array.from({ length: 9 }, (_, n) => colors.map((color) => `${n + 1} - ${color}`)).flat();
    const buttons = [...labels, 'Remove Label', 'Cancel'];
    const choice = await this.needs.dialogs.choose('Label Probe', buttons, 'Remove Label');
    if (choice === 'Remove Label') this.setLabel(probe, null);
    else if (choice && choice !== 'Cancel') this.setLabel(probe, choice);
  }

  /** Moves a line temperature's correction by 0.1 °F up or down. */
  offsetLineTemperature(probe: ProbeStatus, step: number): void {
    const entry = this.find(probe.serial);
    if (!entry || !hasReading(entry.value)) return;
    const by = step === 0.1 ? 0.1 : -0.1;
    const offset = entry.offset ?? 0;
    const isInside = Math.abs(offset) < OFFSET_LIMIT;
    if (!isInside && offset > 0 === by > 0) {
      const text = 'The offset cannot be less than -5 degrees F or greater than 5 degrees F.';
      void this.needs.dialogs.tell('Offset Limit Reached', text, 'OK');
      return;
    }
    entry.offset = oneDecimal(offset + by);
    if (isInside) entry.value = tidy(Number(entry.value) + by);
    this.keep(entry.serial, { offset: entry.offset });
  }

  /** Takes what the probe shows now as nothing. Asks first when that is 1 or more. */
  async zeroPressure(probe: Pick<ProbeStatus, 'serial' | 'type'>): Promise<void> {
    const entry = this.find(probe.serial);
    if (!entry || !hasReading(entry.value)) return;
    if (Math.abs(Number(entry.value)) >= 1) {
      const text = 'Please confirm the probe is not attached to pressure and continue.';
      if ((await this.needs.dialogs.ask('Confirm Zero', text, ['Cancel', 'Zero'])) !== 'Zero') return;
    }
    if (this.tare(probe.serial)) await this.sayZeroed(probe.serial);
  }

  /** False when the probe has fallen silent in the meantime. */
  protected tare(serial: string): boolean {
    const entry = this.find(serial);
    if (!entry || !hasReading(entry.value)) return false;
    entry.zero = Number(entry.value) + (entry.zero ?? 0);
    // A second tap before the next packet must not take the same reading off twice.
    entry.value = 0;
    this.keep(serial, { zero: entry.zero });
    return true;
  }

  protected sayZeroed(serial: string): Promise<void> {
    const text = `Probe ${this.family.serialName}: ${serial} has been zeroed.`;
    return this.needs.dialogs.tell('Probe Successfully Zeroed', text, 'Dismiss');
  }

  protected find(serial: string): ProbeStatus | undefined {
    return this.entries.find((entry) => entry.serial === serial);
  }

  /** The pass for the system under test. */
  protected calculate(mode: string | undefined, tag?: string): void {
    if (mode === 'Gas Furnace') this.needs.engine.checkHeatingTargets(tag);
    else this.needs.engine.runCalculations(tag);
  }

  private freshMapping(): ProbeMapping {
    return plainMap(Object.fromEntries(this.family.slots.map((slot) => [slot, null])));
  }

  private keep(serial: string, settings: ProbeSettings): void {
    this.probes_storage[serial] = { ...this.probes_storage[serial], ...settings };
    this.save('storage', this.probes_storage);
  }

  /** Null when nothing usable is stored. */
  private async load(what: 'mapped' | 'storage'): Promise<object | null> {
    const key = `${this.family.prefix}_probes_${what}`;
    try {
      const stored = await this.needs.store.get<unknown>(key);
      return typeof stored === 'object' && !Array.isArray(stored) ? stored : null;
    } catch (error) {
      console.warn(`${key} could not be read`, error);
      return {};
    }
  }

  private save(what: 'mapped' | 'storage', value: unknown): void {
    const key = `${this.family.prefix}_probes_${what}`;
    this.needs.store.set(key, value).catch((error: unknown) => console.warn(`${key} could not be stored`, error));
  }
}
