/*
 * Connects and disconnects tools and keeps the radio's competing uses apart: opening a tool
 * suspends the continuous scan for as long as the attempt lasts. Each connected tool of a kind
 * that has an active slot occupies it, and a slot with an empty id is free. The constructor
 * subscribes to the app's pause and resume and to the drivers' events, so slots are also cleared
 * when a link is lost without a call to disconnect.
 */
import { Subscription } from 'rxjs';
import type { ConnectionNeeds } from './needs';
import type { SavedDevice } from '../connection/saved-device';
import { Scans } from './scans';
import { toolFamily, type ToolFamily } from './tool-families';
import type { ActiveDevice } from '../connection/tool-kind';
import { toolKind } from './tool-kinds';

/**
 * The connection manager for all wireless instruments: the toolbox, the scans, the continuous scan that feeds the
 * probes, and the connections of the other tools.
 */
export class BluetoothConnect extends Scans {
  /**
   * Starts as the empty subscription so that pauseResumeHandling can unsubscribe before it has
   * ever subscribed.
   */
  onPauseSubscription = Subscription.EMPTY;
  onResumeSubscription = Subscription.EMPTY;

  /** Attempts to connect that are under way, by the tool. */
  private readonly attempts = new Map<string, Promise<SavedDevice | undefined>>();

  constructor(needs: ConnectionNeeds) {
    super(needs);
    this.pauseResumeHandling();
    this.followDrivers();
  }

  /** Resolves with the device, or with nothing when Bluetooth is off; rejects with the text to show. */
  connect(device: SavedDevice): Promise<SavedDevice | undefined> {
    const tool = `${device.type} ${device.id}`;
    // A second call during an attempt gets the same promise, including its rejection. The entry
    // goes when the attempt settles, so a later call tries afresh.
    const attempt = this.attempts.get(tool) ?? this.open(device).finally(() => this.attempts.delete(tool));
    this.attempts.set(tool, attempt);
    return attempt;
  }

  async disconnect(device: SavedDevice): Promise<unknown> {
    this.status = 'disconnecting';
    const family = toolFamily(device);
    if (family) return this.switchOff(family);
    const kind = toolKind(device);
    if (!kind?.disconnect || !kind.active) return undefined;
    const leave = (active: ActiveDevice): void => {
      this.status = 'disconnected';
      this[active] = { id: '' };
    };
    try {
      // The slot is freed after the driver has succeeded. On failure the tool stays active for
      // another try, unless its kind has alwaysLeaves; the error reaches the caller either way.
      const result = await kind.disconnect(this.needs.drivers, device);
      leave(kind.active);
      return result;
    } catch (error) {
      if (kind.alwaysLeaves) leave(kind.active);
      else this.status = 'error_disconnecting';
      throw error;
    }
  }

  /** For what looks for its instrument itself, such as the receipt printer. */
  inPlaceOfScans<T>(work: () => Promise<T>): Promise<T> {
    this.giveUpScan();
    return this.inPlaceOfContinuousScan(work);
  }

  /** A clamp meter serves one app at a time: it is given free before another app opens. */
  letGoClampMeters(): void {
    for (const meter of [this.active_dezorad_device, this.active_dezorad550_device])
      if (meter.id)
        this.disconnect(meter).catch((error: unknown) => console.info('The clamp meter did not let go', error));
  }

  pauseResumeHandling(): void {
    // Dropping the former subscriptions first keeps repeated calls from handling one pause twice.
    this.pauseResumeUnsubscribe();
    const { lifecycle, globalVars } = this.needs;
    this.onPauseSubscription = lifecycle.paused.subscribe(() => {
      globalVars.isInBackground = true;
      // Stops the pending round of the continuous scan and the count of silence, so that time in
      // the background is not taken for lost probes.
      clearTimeout(this.universalScanTimeout);
      this.pauseSilence();
    });
    this.onResumeSubscription = lifecycle.resumed.subscribe(() => {
      globalVars.isInBackground = false;
      this.listenAgain();
    });
  }

  pauseResumeUnsubscribe(): void {
    this.onPauseSubscription.unsubscribe();
    this.onResumeSubscription.unsubscribe();
  }

  private followDrivers(): void {
    // The link is already gone, so this frees the slot and tells the user without calling the
    // driver.
    const dropped = (active: ActiveDevice): void => {
      this[active] = { id: '' };
      void this.needs.dialogs.tell(
        'Device Disconnected',
        'Your device has been disconnected. Make sure the device is still on and in range, then try to reconnect.',
        'OK',
      );
    };
    for (const family of this.families) family.scan_wanted.subscribe(() => this.wantContinuousScan());
    for (const family of this.families) {
      if (!('scanning_observable' in family)) continue;
      // Does nothing until a scan has begun, so an end reported first is harmless. Each family
      // keeps its own function to undo its own interruption.
      let resume = (): void => undefined;
      family.scanning_observable.subscribe((begins) => {
        if (!begins) return resume();
        this.giveUpScan();
        resume = this.interruptContinuousScan();
      });
    }
    this.tec.disconnect_observable.subscribe(() => dropped('active_dg1000_device'));
    // Both meters report through this handler: model 550 frees its own slot, any other number the
    // general one.
    const meter = (model: number): void =>
      dropped(model === 550 ? 'active_dezorad550_device' : 'active_dezorad_device');
    this.dezorad.disconnect_observable.subscribe(meter);
    this.dezorad.disconnect_observable550.subscribe(meter);
    this.caldrix.disconnect_observable.subscribe(() => dropped('active_caldrix_device'));
    this.velnor.disconnect_observable.subscribe(() => (this.active_velnor_device = { id: '' }));
    this.velnor.device_info_observable.subscribe(() => void this.takeHubInformation());
  }

  private async switchOff({ driver }: ToolFamily): Promise<void> {
    const family = this.needs.drivers[driver];
    // Families with disconnectAll handle it themselves, and the status is not touched here.
    if ('disconnectAll' in family) return family.disconnectAll();
    try {
      await family.disconnect(true);
      this.status = 'disconnected';
    } catch (error) {
      this.status = 'error_disconnecting';
      throw error;
    }
  }

  private async open(device: SavedDevice): Promise<SavedDevice | undefined> {
    const kind = toolKind(device);
    if (!kind) return undefined;
    if (!kind.keepsScanning) this.giveUpScan();
    return this.inPlaceOfContinuousScan(async () => {
      // Bluetooth being off is no error for the caller: the alert is shown and the result is
      // undefined, with status and slot as they were.
      if (!(await this.isBluetoothOn())) {
        void this.showBluetoothAlert();
        return undefined;
      }
      this.status = 'connecting';
      try {
        await kind.connect?.(this.needs.drivers, device);
        // Filled after the driver has connected, so a tool still being tried does not count as
        // active. A kind without a connect function gets here at once.
        if (kind.active) this[kind.active] = device;
        if (kind.active === 'active_dezorad550_device') this.observable.next(device);
        this.status = 'connected';
        return device;
      } catch (error) {
        // A failed attempt empties the slot, whatever it held before.
        if (kind.active) this[kind.active] = { id: '' };
        this.status = 'error_connecting';
        throw error;
      }
    });
  }
}
