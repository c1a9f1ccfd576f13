import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import { recognise } from '../../../providers/instruments/toolbox/recognition';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolFamily, type ToolFamily } from '../../../providers/instruments/toolbox/tool-families';
import type { ActiveDevice, ToolKind } from '../../../providers/instruments/connection/tool-kind';
import { TOOL_KINDS, toolKind } from '../../../providers/instruments/toolbox/tool-kinds';
import { IDVM510 } from '../../../providers/instruments/meters/clamp-meter/dezorad';

/** The analyzer may be looked for longer than anyone wants to see an overlay, ms. */
const ANALYZER_OVERLAY = 14_000;

interface ToolNeeds {
  bluetooth: BluetoothConnect;
  dialogs: Dialogs;
  isBluetoothOn: () => Promise<boolean>;
}

/** What the rows of the toolbox do. */
export class ToolActions {
  /**
   * Tools that are being connected. A second tap starts no second attempt, whose failure would undo the first one's
   * success.
   */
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
      return (await this.isFree(kind, row)) && (await this.open(row));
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
    // Before they are disconnected, or the continuous scan would connect the probes again.
    bluetooth.drivers[family.driver].status = null;
    await bluetooth.disconnect(row);
  }

  /** Takes a tool out of the toolbox, or all tools that a folded row stands for. */
  async delete(row: SavedDevice): Promise<void> {
    const { bluetooth } = this.needs;
    const family = toolFamily(row);
    const goes = (saved: SavedDevice): boolean =>
      family && 'holds' in family ? family.holds(saved.type ?? '') : saved === row || (!!row.id && saved.id === row.id);
    bluetooth.devices_saved_to_storage = bluetooth.devices_saved_to_storage.filter((saved) => !goes(saved));
    const probes = family && bluetooth.drivers[family.driver].probes_active;
    if (Array.isArray(probes)) probes.length = 0;
    bluetooth.consolidateTesto();
    await bluetooth.storeToolbox();
  }

  /** Puts a tool that has connected into the toolbox, if it isn't there. */
  async deviceAdded(device: SavedDevice): Promise<void> {
    const { bluetooth } = this.needs;
    if (bluetooth.isSaved(device)) return;
    const { kind } = TOOL_KINDS.find(({ announced }) => announced?.test(device.name ?? '')) ?? IDVM510;
    bluetooth.devices_saved_to_storage.push(
      Object.assign(device, recognise({ id: device.id ?? '', name: device.name }, kind)),
    );
    bluetooth.consolidateTesto();
    await bluetooth.storeToolbox();
  }

  private activate({ driver }: ToolFamily): void {
    const { bluetooth } = this.needs;
    bluetooth.drivers[driver].status = 'streaming';
    bluetooth.restartUniversalScan = true;
    bluetooth.universalScan();
  }

  private async isFree({ active, shortName }: ToolKind, row: SavedDevice): Promise<boolean> {
    const id = active && this.needs.bluetooth[active].id;
    if (!id) return true;
    const text =
      id === row.id
        ? 'You are already connected to this device.'
        : `Another ${shortName} is already connected. You can only be connected to one at a time.`;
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
