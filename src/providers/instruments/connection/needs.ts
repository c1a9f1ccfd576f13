/*
 * Pure types that name what the managing of instrument connections is given from outside. One
 * gathers the radio and serial links, storage, dialogs and clock; the other, a member of it, maps
 * names to drivers, which the tool kinds destructure to connect or disconnect a saved tool.
 */
import type { AppLifecycle } from '../../../platform/app-lifecycle';
import type { BleCentral } from '../../../platform/ble-central';
import type { Enter } from '../../../platform/capacitor/events';
import type { DeviceKind } from '../../../platform/device-kind';
import type { KeyValueStore } from '../../../platform/key-value-store';
import type { SerialLink } from '../../../platform/serial-link';
import type { Dialogs } from '../../dialogs/dialogs';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { DezoradDriver, SearchingDriver, VelnorDriver } from './driver';
import type { ProbeFamilies } from '../toolbox/tool-families';

export interface Drivers extends ProbeFamilies {
  dezorad: DezoradDriver;
  velnor: VelnorDriver;
  /**
   * Started with scan(device), as is the analyzer below, where the hub and the clamp meter have
   * connect calls.
   */
  tec: SearchingDriver;
  caldrix: SearchingDriver;
}

export interface ConnectionNeeds {
  ble: BleCentral;
  serial: SerialLink;
  store: KeyValueStore;
  dialogs: Dialogs;
  device: DeviceKind;
  lifecycle: Pick<AppLifecycle, 'paused' | 'resumed'>;
  globalVars: Pick<GlobalVars, 'timeNow' | 'timeForLog' | 'isInBackground'>;
  drivers: Drivers;
  /** Runs work where the screen notices its effects. Packets are decoded outside it. */
  enter: Enter;
}
