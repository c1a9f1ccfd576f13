/*
 * Types only: the bundle of platform services and drivers that the scan code reads as
 * `this.needs`. `ContinuousScan` hands the same object on to `AdvertDispatch`, so both act on the
 * same driver instances.
 */
import type { AppLifecycle } from '../../../platform/app-lifecycle';
import type { BleCentral } from '../../../platform/ble-central';
import type { Enter } from '../../../platform/capacitor/events';
import type { DeviceKind } from '../../../platform/device-kind';
import type { KeyValueStore } from '../../../platform/key-value-store';
import type { SerialLink } from '../../../platform/serial-link';
import type { Dialogs } from '../../dialogs/dialogs';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { ToolDrivers } from '../connection/driver';
import type { ProbeFamilies } from './tool-families';

export interface ConnectionNeeds {
  ble: BleCentral;
  serial: SerialLink;
  store: KeyValueStore;
  dialogs: Dialogs;
  device: DeviceKind;
  lifecycle: Pick<AppLifecycle, 'paused' | 'resumed'>;
  globalVars: Pick<GlobalVars, 'timeNow' | 'timeForLog' | 'isInBackground'>;
  /**
   * Keyed by the `driver` name of each `TOOL_FAMILIES` entry, which is how scans and dispatch get
   * from a family to its live state.
   */
  drivers: ToolDrivers & ProbeFamilies;
  /** Runs work where the screen notices its effects. Packets are decoded outside it. */
  enter: Enter;
}
