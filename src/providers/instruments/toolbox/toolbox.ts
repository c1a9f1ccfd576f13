import { LatestListener } from '../../global-vars/channels';
import { IDVM510 } from '../meters/clamp-meter/dezorad';
import { foldToolbox } from './folding';
import type { ConnectionNeeds } from './needs';
import { recognise } from './recognition';
import type { SavedDevice } from '../connection/saved-device';
import type { Find } from '../connection/tool';
import { TOOL_FAMILIES, toolFamily, type FamilyDriver } from './tool-families';
import { toolKind } from './tool-kinds';

/** Where a clamp meter keeps its name. */
const NAME_CHARACTERISTIC = '1000eef0-0a12-8b1d-4acc-e552a12edf15';

/** What is stored may be anything; a toolbox is a list of records. */
const asToolbox = (stored: unknown): SavedDevice[] =>
  Array.isArray(stored) ? stored.filter((device) => typeof device === 'object' && device !== null) : [];

const none = (): SavedDevice => ({ id: '' });

/** What became of a find that the user saved. */
export interface Saving {
  saved: boolean;
  /** The stored toolbox could not be read, so that the one in memory was stored. */
  fromMemory: boolean;
}

/** The saved tools, the finds of a scan, and which tool of each kind is connected. */
export class Toolbox {
  /** Last activity; informative only. */
  status = 'uninitialized';
  devices_saved_to_storage: SavedDevice[] = [];
  readonly devices_found_in_scan: SavedDevice[] = [];
  devices_list: SavedDevice[] = [];

  /** An empty `id` says that none of that kind is connected. */
  active_velnor_device = none();
  active_dezorad_device = none();
  active_dezorad550_device = none();
  /** Stays empty: the vacuum gauges are not read over Bluetooth. */
  active_zephlon_device = none();
  active_dg1000_device = none();
  active_caldrix_device = none();

  /** Emits an iDVM550 that has just connected. */
  readonly observable = new LatestListener<SavedDevice>();
  /** Settles when the stored toolbox is in place. */
  readonly loaded: Promise<void>;

  private probesReady = false;
  private saving: Promise<unknown>;

  constructor(protected readonly needs: ConnectionNeeds) {
    this.status = 'initializing';
    this.loaded = this.load();
    this.saving = this.loaded;
  }

  get drivers() {
    return this.needs.drivers;
  }
  get fp() {
    return this.needs.drivers.fp;
  }
  get uei() {
    return this.needs.drivers.uei;
  }
  get sporlan_pro() {
    return this.needs.drivers.sporlan_pro;
  }
  get sporlan_legacy() {
    return this.needs.drivers.sporlan_legacy;
  }
  get testo() {
    return this.needs.drivers.testo;
  }
  get dezorad() {
    return this.needs.drivers.dezorad;
  }
  get velnor() {
    return this.needs.drivers.velnor;
  }
  get tec() {
    return this.needs.drivers.tec;
  }
  get caldrix() {
    return this.needs.drivers.caldrix;
  }

  get active_fieldpiece(): boolean {
    return this.isOn('fp');
  }
  get active_uei(): boolean {
    return this.isOn('uei');
  }
  get active_sporlan_pro(): boolean {
    return this.isOn('sporlan_pro');
  }
  get active_sporlan_legacy(): boolean {
    return this.isOn('sporlan_legacy');
  }
  get active_testo(): boolean {
    return this.isOn('testo');
  }

  /** Whether a family of probes is switched on. */
  isOn(driver: FamilyDriver): boolean {
    return this.needs.drivers[driver].status === 'streaming';
  }

  deviceFound(result: Find, kind: string): void {
    if (!this.isSaved(result)) this.devices_found_in_scan.push(recognise(result, kind));
  }

  isSaved(device: { id?: string }): boolean {
    return this.devices_saved_to_storage.some(({ id }) => id === device.id);
  }

  /** Whether a tool is connected, or a family switched on. */
  isEngaged(row: SavedDevice): boolean {
    const family = toolFamily(row);
    if (family) return this.isOn(family.driver);
    const active = toolKind(row)?.active;
    return !!active && !!row.id && this[active].id === row.id;
  }

  /** Rebuilds the shown rows. Probe entries copy their zero and offset once, so they wait for the stored ones. */
  consolidateTesto(): void {
    this.devices_list = foldToolbox(this.devices_saved_to_storage, this.probesReady ? this.needs.drivers : {});
  }

  /** The first-generation sensors are folded by `consolidateTesto`. */
  consolidateSporlanLegacy(): void {}

  storeToolbox(): Promise<void> {
    return this.needs.store.set('devices', this.devices_saved_to_storage);
  }

  /** Saves a find; one after another, so that quick taps lose nothing. */
  saveDevice(device: SavedDevice): Promise<Saving> {
    const save = this.saving.then(() => this.save(device));
    this.saving = save;
    return save;
  }

  async StartDeviceRename(device: SavedDevice): Promise<void> {
    if (toolKind(device) !== IDVM510)
      return this.needs.dialogs.tell("Can't Rename", "This device can't be renamed.", 'Ok');
    const question = 'Enter a new name for the device.';
    const name = await this.needs.dialogs.askText('Rename Device', 'New Name', 'Rename', question);
    if (name !== null) await this.RenameDevice(device, name);
  }

  async RenameDevice(device: SavedDevice, name: string): Promise<void> {
    const refuse = (text: string): Promise<void> => this.needs.dialogs.tell('Invalid Name', text, 'Ok');
    if (name.length < 1 || name.length > 20) return refuse('The name of the device must be 1-20 characters long.');
    const codes = Array.from({ length: name.length }, (_, at) => name.charCodeAt(at));
    if (codes.some((code) => code > 255))
      return refuse('The name of the device can only contain alphanumeric characters.');
    void this.writeName(device.id ?? '', Uint8Array.from(codes));
    const saved = this.devices_saved_to_storage.find(({ id, type }) => id === device.id && type === device.type);
    if (saved) saved.name = name;
    await this.storeToolbox();
  }

  /** Takes over into a hub's entry what it has told of itself. */
  protected async takeHubInformation(): Promise<void> {
    const information = this.velnor.deviceInfo;
    const { model } = information;
    for (const device of this.devices_saved_to_storage) {
      if (device.id !== this.active_velnor_device.id) continue;
      device.model = device.type = model;
      device.src = model === 'Tarnic Model 410C' ? 'assets/img/tarnic_icon.png' : 'assets/img/velnor_logo.png';
      device.device_info = { ...information };
    }
    await this.storeToolbox();
  }

  private async writeName(id: string, name: Uint8Array): Promise<void> {
    try {
      await this.needs.ble.write(id, IDVM510.kind, NAME_CHARACTERISTIC, name);
      await this.needs.ble.read(id, IDVM510.kind, NAME_CHARACTERISTIC);
    } catch (error) {
      console.info('The meter did not take its new name', error);
    }
  }

  private async load(): Promise<void> {
    const { store, drivers } = this.needs;
    try {
      await store.ready();
      this.devices_saved_to_storage = asToolbox(await store.get<unknown>('devices'));
    } catch (error) {
      console.warn('The toolbox could not be read', error);
    }
    await Promise.allSettled(TOOL_FAMILIES.map(({ driver }) => drivers[driver].ready));
    this.probesReady = true;
    this.consolidateTesto();
  }

  private async save(device: SavedDevice): Promise<Saving> {
    let list: SavedDevice[];
    let fromMemory = false;
    try {
      list = asToolbox(await this.needs.store.get<unknown>('devices'));
    } catch (error) {
      console.error('ERROR getting devices from storage.', error);
      list = this.devices_saved_to_storage;
      fromMemory = true;
    }
    if (!list.some(({ id }) => id === device.id)) list.push(device);
    try {
      await this.needs.store.set('devices', list);
    } catch (error) {
      console.error('ERROR saving devices to storage.', error);
      return { saved: false, fromMemory };
    }
    this.devices_saved_to_storage = list;
    this.consolidateTesto();
    const found = this.devices_found_in_scan.findIndex(({ id }) => id === device.id);
    if (found >= 0) this.devices_found_in_scan.splice(found, 1);
    return { saved: true, fromMemory };
  }
}
