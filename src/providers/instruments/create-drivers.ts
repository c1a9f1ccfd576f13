/*
 * Builds the instrument drivers and decides which links each gets. Two wrappers are combined: one
 * starts a screen pass after readings, the other asks the phone to keep the app running after a
 * connection. Engine, dialogs and the other needs are shared among the drivers.
 */
import type { DeviceKind } from '../../platform/device-kind';
import type { Power } from '../../platform/power';
import type { SerialLink } from '../../platform/serial-link';
import { loadXmlReader } from '../../platform/xml-reader/load-xml-reader';
import { createProbeDrivers } from './toolbox/tool-families';
import { VelnorConnect } from './hub/velnor-connect';
import { CaldrixConnect } from './meters/analyzer/caldrix-connect';
import { DezoradConnect, type DezoradNeeds } from './meters/clamp-meter/dezorad-connect';
import { TECConnect } from './meters/manometer/dg1000-connect';
import type { ConnectingNeeds } from './probes/connected-probe-driver';
import { noticedLinks } from './connection/noticed-links';
import { runningLinks } from './connection/running-links';

interface DriverNeeds extends ConnectingNeeds {
  /** Reaches the manifold hub. */
  serial: SerialLink;
  device: DeviceKind;
  power: Pick<Power, 'keepRunning'>;
}

/** The driver of every instrument family, under the names by which the connection manager knows them. */
export function createDrivers(needs: DriverNeeds & DezoradNeeds) {
  const { ble, serial } = noticedLinks(needs.ble, needs.serial, needs.enter);
  // `ble` must follow the spread, or the unwrapped link would win.
  const meterNeeds = { ...needs, ble };
  // The manometer and the analyzer get both wrappers; the clamp meter gets only the first.
  const runningNeeds = { ...needs, ble: runningLinks(ble, needs.power) };
  // The probe drivers start from the original link, so this wrapper adds no screen passes for
  // their readings.
  return {
    ...createProbeDrivers({ ...needs, ble: runningLinks(needs.ble, needs.power) }),
    tec: new TECConnect(runningNeeds),
    dezorad: new DezoradConnect(meterNeeds),
    caldrix: new CaldrixConnect(runningNeeds),
    velnor: new VelnorConnect({
      serial,
      device: needs.device,
      engine: needs.engine,
      dialogs: needs.dialogs,
      loadXmlReader,
    }),
  };
}

/**
 * Derived from the returned object, so a driver added there appears here by itself.
 */
export type InstrumentDrivers = ReturnType<typeof createDrivers>;
