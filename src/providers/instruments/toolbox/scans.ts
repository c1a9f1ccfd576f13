import type { Advertisement } from '../../../platform/ble-central';
import { longUuid } from '../../../platform/bluetooth/uuid';
import { explainRefusal } from '../../dialogs/explain-refusal';
import { ContinuousScan } from './continuous-scan';
import { HUB, HUB_NAME } from '../hub/velnor';
import { CALDRIX, CALDRIX_NAMES } from '../meters/analyzer/caldrix';
import { IDVM510, IDVM550 } from '../meters/clamp-meter/dezorad';
import { DG1000 } from '../meters/manometer/dg1000';
import { packetOf } from './packets';
import { TOOLS } from './recognition';
import type { SavedDevice } from '../connection/saved-device';
import type { Find } from '../connection/tool';
import { TOOL_FAMILIES, toolFamily, type FamilyDriver } from './tool-families';

const CALDRIX_SCAN = 20_000;
/** A phone keeps only a handful of connections at once. */
const PROBED_AT_ONCE = 6;

interface Step {
  run(signal: AbortSignal): Promise<void>;
  /** Asked when the step's turn has come. */
  isNeeded?(): boolean;
}

/** Settles after the given time, or at once when the scan is given up. */
const pause = (duration: number, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    if (signal.aborted) return resolve();
    const timer = setTimeout(resolve, duration);
    signal.addEventListener('abort', () => {
      clearTimeout(timer);
      resolve();
    });
  });

/** Looks for instruments. Every scan resolves with the list of finds and none rejects. */
export class Scans extends ContinuousScan {
  /** True while the page that shows the finds is up. A scan ends at its next step when it is not. */
  onScanPage = false;

  private running?: AbortController;

  scan(): Promise<SavedDevice[]> {
    const android = this.needs.device.system === 'android';
    const usual = android ? 4000 : 2000;
    let lookedForAdvertising = false;
    const probes = TOOL_FAMILIES.map((family): Step => {
      const isAdvertising = 'marker' in family;
      return {
        isNeeded: () => !isAdvertising || !this.toolboxHas(family.driver),
        run: (signal) => {
          lookedForAdvertising ||= isAdvertising;
          return this.lookFor(family.kind, usual, signal);
        },
      };
    });
    return this.run([
      {
        run: (signal) => {
          void this.bluetooth_classic_scan(signal);
          return this.lookFor(IDVM550.kind, usual, signal);
        },
      },
      ...probes,
      { run: (signal) => this.lookFor(IDVM510.kind, usual, signal) },
      { run: (signal) => this.lookFor(DG1000.kind, lookedForAdvertising ? usual + 2000 : 2000, signal) },
      { run: (signal) => this.lookForCaldrix(CALDRIX_SCAN, signal) },
    ]);
  }

  /** Looks for one kind of instrument alone, or for all of them. */
  scanForType(scanType?: string): Promise<SavedDevice[]> {
    if (scanType === HUB.scanType) return this.scanForVelnor();
    if (scanType === CALDRIX.scanType) return this.scanForCaldrix();
    const tool = TOOLS.find((one) => one.scanType === scanType);
    if (!scanType || !tool) return this.scan();
    const family = TOOL_FAMILIES.find((one) => one === tool);
    if (family && 'already' in family && this.toolboxHas(family.driver)) return this.refuse(family.already);
    return this.run([{ run: (signal) => this.lookFor(tool.kind, 8000, signal) }], true);
  }

  scanForDezorad550 = (): Promise<SavedDevice[]> => this.scanForType('Dezorad550');
  scanForDezorad510 = (): Promise<SavedDevice[]> => this.scanForType('Dezorad510');
  scanForDG1000 = (): Promise<SavedDevice[]> => this.scanForType('DG-1000');
  scanForFieldpiece = (): Promise<SavedDevice[]> => this.scanForType('Fieldpiece');
  scanForUEI = (): Promise<SavedDevice[]> => this.scanForType('UEi HUB');
  scanForTesto = (): Promise<SavedDevice[]> => this.scanForType('Testo');
  scanForSporlanPro = (): Promise<SavedDevice[]> => this.scanForType('Sporlan Pro/R');
  scanForSporlanLegacy = (): Promise<SavedDevice[]> => this.scanForType('Sporlan Legacy');

  scanForCaldrix(): Promise<SavedDevice[]> {
    return this.run([{ run: (signal) => this.lookForCaldrix(CALDRIX_SCAN, signal) }], true);
  }

  scanForVelnor(): Promise<SavedDevice[]> {
    return this.run([{ run: (signal) => this.bluetooth_classic_scan(signal) }]);
  }

  /** One step by itself, whatever page is up. */
  bluetooth_low_energy_scan(kind: string, duration = 2000): Promise<void> {
    return this.runAlone((signal) => this.lookFor(kind, duration, signal));
  }

  bluetooth_low_energy_scan_caldrix(duration = 10_000): Promise<void> {
    return this.runAlone((signal) => this.lookForCaldrix(duration, signal));
  }

  /** Lists the paired manifold hubs. */
  async bluetooth_classic_scan(signal?: AbortSignal): Promise<void> {
    try {
      for (const device of await this.needs.serial.list())
        if (HUB_NAME.test(device.name ?? '')) this.take(device, HUB.kind, signal);
    } catch (error) {
      console.info('The paired devices could not be listed', error);
      if (!signal?.aborted) this.status = 'error_scanning';
    }
  }

  async showBluetoothAlert(): Promise<void> {
    if (await explainRefusal(this.needs.dialogs, this.needs.ble.refusal)) return;
    const buttons = ['Dismiss', 'Enable Bluetooth'].slice(0, this.needs.device.system === 'android' ? 2 : 1);
    const text = 'Please enable Bluetooth to continue and try again.';
    const answer = await this.needs.dialogs.ask('Bluetooth Not Enabled', text, buttons, { in: 'message' });
    if (answer !== 'Enable Bluetooth') return;
    await this.needs.ble.requestEnable().then(
      () => console.info('Bluetooth is on'),
      (error: unknown) => console.info('Bluetooth stays off', error),
    );
  }

  toolboxHasFieldpiece = (): boolean => this.toolboxHas('fp');
  toolboxHasUEI = (): boolean => this.toolboxHas('uei');
  toolboxHasSporlanPro = (): boolean => this.toolboxHas('sporlan_pro');

  protected async isBluetoothOn(): Promise<boolean> {
    try {
      return await this.needs.ble.isEnabled();
    } catch (error) {
      console.info('Bluetooth cannot be used', error);
      return false;
    }
  }

  /** Ends a running scan: its next step would cut off whatever begins now. */
  protected giveUpScan(): void {
    this.running?.abort();
    this.running = undefined;
  }

  private takeOver(): AbortSignal {
    this.giveUpScan();
    this.running = new AbortController();
    return this.running.signal;
  }

  private toolboxHas(driver: FamilyDriver): boolean {
    return this.devices_saved_to_storage.some((device) => toolFamily(device)?.driver === driver);
  }

  private async refuse({ title, text }: { title: string; text: string }): Promise<SavedDevice[]> {
    this.giveUpScan();
    this.devices_found_in_scan.length = 0;
    const whole = `${text} already in your toolbox, you're good to go!`;
    void this.needs.dialogs.tell(`${title} Already Added`, whole, 'Dismiss', { in: 'message' });
    return this.devices_found_in_scan;
  }

  /** Runs the steps one after the other while the scan page is up; the first one does not ask unless told to. */
  private async run(steps: Step[], firstAsks = false): Promise<SavedDevice[]> {
    this.devices_found_in_scan.length = 0;
    await this.runAlone(async (signal) => {
      const isOn = await this.isBluetoothOn();
      // A newer scan or a connection has taken over.
      if (signal.aborted) return;
      if (!isOn) return void this.showBluetoothAlert();
      this.status = 'scanning';
      for (const [at, step] of steps.entries()) {
        if ((at > 0 || firstAsks) && !this.onScanPage) return;
        if (step.isNeeded && !step.isNeeded()) continue;
        await step.run(signal);
        if (signal.aborted) return;
      }
    });
    return this.devices_found_in_scan;
  }

  private runAlone(step: Step['run']): Promise<void> {
    const signal = this.takeOver();
    return this.inPlaceOfContinuousScan(() => step(signal));
  }

  private async lookFor(kind: string, duration: number, signal: AbortSignal): Promise<void> {
    const tool = TOOLS.find((one) => one.kind === kind);
    /** A family of probes that advertise is one tool, told by its packets. */
    const family = TOOL_FAMILIES.find((one) => one === tool && 'marker' in one);
    const isFind = (advertisement: Advertisement): boolean =>
      family ? packetOf(advertisement)?.family === family : (tool?.isFind?.(advertisement) ?? true);
    const finds = new Set<string>();
    await this.listen(tool?.hasNoService ? [] : [kind], false, duration, signal, (advertisement) => {
      if (finds.has(advertisement.id) || (family && finds.size > 0) || !isFind(advertisement)) return;
      finds.add(advertisement.id);
      this.take(advertisement, kind, signal);
    });
  }

  /** The analyzer may advertise without a name; then only its list of services, read over a connection, tells. */
  private async lookForCaldrix(duration: number, signal: AbortSignal): Promise<void> {
    const seen = new Set<string>();
    const probed = new Set<string>();
    const ended = new AbortController();
    const probe = async (device: Find): Promise<void> => {
      probed.add(device.id);
      try {
        const { services } = await this.needs.ble.connect(device.id, () => undefined);
        if (services.map(longUuid).includes(CALDRIX.kind) && !ended.signal.aborted)
          this.take(device, CALDRIX.kind, signal);
      } catch (error) {
        console.info('there was an error connecting to this device ', error);
      }
      await this.needs.ble.disconnect(device.id);
      probed.delete(device.id);
      setTimeout(() => {
        if (this.active_caldrix_device.id !== device.id) void this.needs.ble.disconnect(device.id);
      }, 2000);
    };
    await this.listen([], true, duration, signal, (advertisement) => {
      const { id, name } = advertisement;
      // Connecting to a saved instrument could cut it off, and it is no find anyway.
      if (seen.has(id) || this.isSaved(advertisement)) return;
      if (name) {
        seen.add(id);
        const text = name.toLowerCase();
        if (CALDRIX_NAMES.some((part) => text.includes(part))) this.take(advertisement, CALDRIX.kind, signal);
      } else if (probed.size < PROBED_AT_ONCE) {
        seen.add(id);
        void probe(advertisement);
      }
    });
    ended.abort();
    // What is still being connected would take the place of what the user connects now.
    for (const id of probed) void this.needs.ble.disconnect(id);
  }

  private async listen(
    services: string[],
    duplicates: boolean,
    duration: number,
    signal: AbortSignal,
    onResult: (advertisement: Advertisement) => void,
  ): Promise<void> {
    // A family may have been switched on since the last step, and with it the continuous scan.
    this.holdContinuousScan();
    const scan = this.needs.ble.startScan({ services, duplicates }, onResult, (error) => {
      console.info('The scan failed', error);
      this.status = 'error_scanning';
    });
    await pause(duration, signal);
    await scan.stop();
  }

  private take(find: Find, kind: string, signal?: AbortSignal): void {
    if (!signal?.aborted) this.needs.enter(() => this.deviceFound(find, kind));
  }
}
