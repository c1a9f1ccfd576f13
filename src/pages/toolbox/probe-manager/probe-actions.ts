/*
 * Carries out what the user does with a probe: mapping it, clearing or resetting places,
 * disconnecting, removing, or handing it to a partner's workflow. A tap enters at remapProbe,
 * which picks one of three ways: hand over, search for the lost probe, or open the sheet whose
 * answer leads to the other methods. The driver owns the mapping and the bluetooth service the
 * saved devices; a row's own mapping field is a copy that has to be kept in step. Drivers that
 * hold a connection per probe get extra steps throughout.
 */
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import type { ProbeStatus } from '../../../providers/instruments/connection/driver';
import { familyOf, type FamilyDriver } from '../../../providers/instruments/toolbox/tool-families';
import { ConnectedProbeDriver } from '../../../providers/instruments/probes/connected-probe-driver';
import type { ProbeDriver } from '../../../providers/instruments/probes/probe-driver';
import type { MappingChoice } from '../../../providers/instruments/probes/probe-maker';
import type { Navigation } from '../../../providers/navigation/navigation';
import { getMappingText } from './slot-names';

const FURNACE_NOTICE =
  'This probe will read temperature up to 140°F and is not be suitable for Furnaces that run at a supply temperature higher than 140°F.';
const CLEARED = 'All active mappings will be cleared.';
const CLEARED_AND_REFILLED =
  'All active mappings will be cleared and probes will be mapped randomly based on the order they come in. To remap your probes, tap each probe and map it to the desired function.';

export interface ProbeActionNeeds {
  bluetooth: BluetoothConnect;
  driver: ProbeDriver;
  dialogs: Dialogs;
  navigation: Pick<Navigation, 'pop'>;
  globalVars: Pick<GlobalVars, 'projectOf'>;
  engine: { mode?: string };
}

/** What the user does with the probes of one family. */
export class ProbeActions {
  constructor(
    private readonly needs: ProbeActionNeeds,
    private readonly family: FamilyDriver,
    /** The probe that a partner's workflow asks for: "temperature" or "pressure". */
    private readonly sarnellConfig?: string | null,
  ) {}

  /** Asks where the probe measures. One that has lost its connection is looked for instead. */
  async remapProbe(probe: ProbeStatus): Promise<void> {
    const { driver } = this.needs;
    // Comes before the check of the connection, so a probe can be handed over even while it is not
    // connected.
    if (this.sarnellConfig && familyOf(this.family).panel.canBeChosen) return this.choose(probe);
    if (driver instanceof ConnectedProbeDriver && !driver.connected[probe.serial]) {
      // A failed search is logged and goes no further, so the caller sees a completed tap in
      // either case.
      await driver.scan(probe).catch((error: unknown) => console.info(`${probe.serial} was not found`, error));
      return;
    }
    // Undefined when the probe cannot be mapped, for instance with an invalid switch position; the
    // tap then does nothing.
    const choices = familyOf(this.family).places(probe, driver.probes_mapped);
    if (choices) await this.presentActionSheet(probe, choices);
  }

  async resetMappings(): Promise<void> {
    const { driver, dialogs } = this.needs;
    const text = driver instanceof ConnectedProbeDriver ? CLEARED : CLEARED_AND_REFILLED;
    const answer = await dialogs.ask(`Reset All ${familyOf(this.family).scanType} Mappings`, text, ['Cancel', 'OK']);
    // A dismissed question returns null and is treated like "Cancel".
    if (answer !== 'OK') return;
    // Must precede resetProbeMappings, because the mapping still tells which slots are occupied
    // and have values to withdraw.
    for (const slot in driver.probes_mapped) if (driver.probes_mapped[slot]) driver.unsetValues(slot);
    // The rows carry their own copy of the mapping, and a silent probe would otherwise keep
    // showing its old place.
    for (const probe of this.probes) probe.mapping = null;
    driver.resetProbeMappings();
  }

  /** Takes a probe out of the toolbox, the list and its slot. */
  async delete(probe: ProbeStatus): Promise<void> {
    const { bluetooth, driver } = this.needs;
    // Matches by id, while the driver's lists below go by serial.
    bluetooth.devices_saved_to_storage = bluetooth.devices_saved_to_storage.filter(({ id }) => id !== probe.id);
    // Rows of the other drivers are not saved per probe and stay in the list here.
    if (driver instanceof ConnectedProbeDriver) delete driver.probes_active[probe.serial];
    driver.clearMapping(probe.serial);
    driver.saveProbeMappings();
    // Runs after the device has been filtered out, so that it works on the shortened list, and
    // before that list is stored.
    bluetooth.consolidateTesto();
    await bluetooth.storeToolbox();
  }

  get probes(): ProbeStatus[] {
    return Object.values(this.needs.bluetooth.drivers[this.family].probes_active);
  }

  private async presentActionSheet(probe: ProbeStatus, choices: readonly MappingChoice[]): Promise<void> {
    const { driver, dialogs } = this.needs;
    const connection = driver instanceof ConnectedProbeDriver ? ['Disconnect', 'Remove Probe'] : [];
    // Keyed by the button's text, which is what the dialog returns. Two slots with the same name
    // would collapse into one button, and the later would win.
    const places = new Map(choices.map((choice) => [`Map to ${getMappingText(choice.slot)}`, choice]));
    const buttons = [...places.keys(), 'Clear Mapping', ...connection, 'Cancel'];
    const answer = await dialogs.choose('Re-map Probe', buttons, 'Remove Probe');
    // A dismissal looks up the empty text, which no button has, and so falls through all branches.
    const choice = places.get(answer ?? '');
    if (choice) await this.map(probe, choice);
    else if (answer === 'Clear Mapping') this.clearMapping(probe);
    else if (driver instanceof ConnectedProbeDriver && (answer === 'Disconnect' || answer === 'Remove Probe')) {
      // The connection is ended before the entry is deleted, while the driver still lists the
      // probe.
      await driver.disconnect(probe);
      if (answer === 'Remove Probe') await this.delete(probe);
    }
  }

  private async map({ serial }: ProbeStatus, { slot, companion, isTooHotInFurnace }: MappingChoice): Promise<void> {
    const { driver, dialogs, engine } = this.needs;
    driver.mapProbe(serial, slot);
    // mapProbe is given the main slot alone, so the companion, as humidity_leaving for
    // temperature_leaving_dry_bulb, is entered by hand and saved separately.
    if (companion) {
      driver.probes_mapped[companion] = serial;
      driver.saveProbeMappings();
    }
    // Shown after the mapping is done: it informs the user and does not hold anything back.
    if (isTooHotInFurnace && engine.mode === 'Gas Furnace') await dialogs.tell('NOTICE:', FURNACE_NOTICE, 'OK');
  }

  /** Clears the probe's place, also in its row, which nothing else would refresh while the probe is silent. */
  private clearMapping(probe: ProbeStatus): void {
    const { driver } = this.needs;
    driver.clearMapping(probe.serial);
    driver.saveProbeMappings();
    probe.mapping = driver.getMapping(probe.serial);
  }

  /** Hands the probe to the partner's workflow, two pages back. */
  private async choose(probe: ProbeStatus): Promise<void> {
    const { globalVars, navigation } = this.needs;
    // There may be no active project or no record in it; the probe is then not stored, but the
    // pages are still left.
    const record = globalVars.projectOf()?.sarnell;
    const isWanted = this.sarnellConfig === 'temperature' || this.sarnellConfig === 'pressure';
    // Writes into the existing record, as temperature_probe or pressure_probe, and keeps the row
    // object itself, not a copy.
    if (isWanted && typeof record === 'object' && record !== null)
      Object.assign(record, { [`${this.sarnellConfig}_probe`]: probe });
    // The second step back is taken only if the first one succeeded, so a refused step leaves the
    // user where he is.
    if (await navigation.pop()) await navigation.pop();
  }
}
