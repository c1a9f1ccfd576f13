import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { BluetoothConnect } from '../../../providers/instruments/connection/bluetooth-connect';
import { HUB_NAME, KIND, recognise } from '../../../providers/instruments/connection/recognition';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolFamily, type ToolFamily } from '../../../providers/instruments/connection/tool-families';
import { toolKind, type ActiveDevice } from '../../../providers/instruments/connection/tool-kinds';

const KIND_NAMES: Record<ActiveDevice, string> = {
  active_velnor_device: 'Velnor/Tarnic',
  active_dg1000_device: 'DG-1000',
  active_dezorad_device: 'iDVM510',
  active_dezorad550_device: 'iDVM550',
  active_caldrix_device: 'Caldrix',
};

/** The analyzer may be looked for longer than anyone wants to see an overlay, ms. */
const ANALYZER_OVERLAY = 14_000;

/** What a tool is that announces itself under such a name. */
const ANNOUNCED: readonly [name: RegExp, kind: string][] = [
  [/Zephlon/, KIND.zephlon],
  [/Caldrix/, KIND.caldrix],
  [HUB_NAME, KIND.velnor],
  [/DG/, KIND.dg1000],
  [/iDVM550/, KIND.dezorad550],
];

interface ToolNeeds {
  bluetooth: BluetoothConnect;
  dialogs: Dialogs;
  isBluetoothOn: () => Promise<boolean>;
}

/** What the rows of the toolbox do. */
export class ToolActions {
  /** Two quick taps are one attempt: the second one's failure would undo the first one's success. */
  private readonly connecting = new Set<ActiveDevice>();

  constructor(private readonly needs: ToolNeeds) {}

  /** Connects a tool, or switches a probe family on. True when a tool has been connected. */
  async connect(row: SavedDevice): Promise<boolean> {
    const { bluetooth } = this.needs;
    const family = toolFamily(row);
    const kind = toolKind(row);
    if (!(await this.needs.isBluetoothOn().catch(() => false))) {
      await bluetooth.showBluetoothAlert();
      return false;
    }
    if (family) this.activate(family);
    if (!kind) return false;
    if (!kind.active) return this.open(row);
    if (this.connecting.has(kind.active)) return false;
    this.connecting.add(kind.active);
    try {
      return (await this.isFree(kind.active, row)) && (await this.open(row));
    } finally {
      this.connecting.delete(kind.active);
    }
  }

  async disconnect(row: SavedDevice): Promise<void> {
    if (!this.needs.bluetooth.isEngaged(row)) return;
    try {
      await this.needs.bluetooth.disconnect(row);
    } catch (error) {
      console.error('ERROR disconnect: ', error);
    }
  }

  /** Switches a probe family off. */
  async deactivate(row: SavedDevice): Promise<void> {
    const family = toolFamily(row);
    if (!family) return;
    const { bluetooth } = this.needs;
    // First of all, or the continuous scan would connect again the probes that are being let go.
    bluetooth[family.driver].status = null;
    bluetooth[family.active] = false;
    await bluetooth.disconnect(row);
  }

  /** Takes a tool out of the toolbox, or all tools that a folded row stands for. */
  async delete(row: SavedDevice): Promise<void> {
    const { bluetooth } = this.needs;
    const family = toolFamily(row);
    const goes = (saved: SavedDevice): boolean =>
      family?.holds?.(saved.type ?? '') ?? (saved === row || (!!row.id && saved.id === row.id));
    bluetooth.devices_saved_to_storage = bluetooth.devices_saved_to_storage.filter((saved) => !goes(saved));
    const probes = family && bluetooth[family.driver].probes_active;
    if (Array.isArray(probes)) probes.length = 0;
    bluetooth.consolidateTesto();
    await bluetooth.storeToolbox();
  }

  /** A tool that has connected without being in the toolbox is put there. */
  async deviceAdded(device: SavedDevice): Promise<void> {
    const { bluetooth } = this.needs;
    if (bluetooth.isSaved(device)) return;
    const [, kind] = ANNOUNCED.find(([name]) => name.test(device.name ?? '')) ?? [null, KIND.dezorad510];
    bluetooth.devices_saved_to_storage.push(
      Object.assign(device, recognise({ id: device.id ?? '', name: device.name }, kind)),
    );
    bluetooth.consolidateTesto();
    await bluetooth.storeToolbox();
  }

  private activate({ driver, active }: ToolFamily): void {
    const { bluetooth } = this.needs;
    bluetooth[driver].status = 'streaming';
    bluetooth[active] = true;
    bluetooth.restartUniversalScan = true;
    bluetooth.universalScan();
  }

  private async isFree(active: ActiveDevice, row: SavedDevice): Promise<boolean> {
    const { id } = this.needs.bluetooth[active];
    if (!id) return true;
    const text =
      id === row.id
        ? 'You are already connected to this device.'
        : `Another ${KIND_NAMES[active]} is already connected. You can only be connected to one at a time.`;
    await this.needs.dialogs.tell('Device Connected', text, 'Dismiss');
    return false;
  }

  private async open(row: SavedDevice): Promise<boolean> {
    const { bluetooth, dialogs } = this.needs;
    const overlay = dialogs.busy('Connecting...');
    const isAnalyzer = toolKind(row)?.active === 'active_caldrix_device';
    const timer = isAnalyzer ? setTimeout(() => void overlay.close(), ANALYZER_OVERLAY) : undefined;
    try {
      return !!(await bluetooth.connect(row));
    } catch (error) {
      const text = error instanceof Error ? error.message : error;
      if (text) void dialogs.tell('Connection Failed', String(text), 'Dismiss');
      return false;
    } finally {
      clearTimeout(timer);
      void overlay.close();
    }
  }
}
