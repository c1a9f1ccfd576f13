import { Subject } from 'rxjs';
import { BluetoothWorld } from './bluetooth-world';
import { MemoryStore } from '../../src/platform/storage/memory-store';
import { TestDialogs } from '../../src/providers/instruments/instruments.fixture';
import { BluetoothConnect } from '../../src/providers/instruments/connection/bluetooth-connect';
import type { ConnectingFamily, ProbeStatus } from '../../src/providers/instruments/connection/driver';
import type { ConnectionNeeds } from '../../src/providers/instruments/connection/needs';
import { TOOL_FAMILIES, type FamilyDriver } from '../../src/providers/instruments/connection/tool-families';

/** An advertising family that notes which handler was called with which packet. */
function advertisingFamily() {
  const calls: string[] = [];
  const note =
    (name: string) =>
    (bytes: Uint8Array, ...others: unknown[]): void =>
      void calls.push([name, [...bytes.subarray(0, 2)].map((byte) => byte.toString(16)).join(' '), ...others].join());
  const data = new Subject<boolean>();
  return {
    calls,
    status: null as string | null,
    ready: Promise.resolve(),
    scan_wanted: new Subject<void>(),
    probes_active: [] as ProbeStatus[],
    connectionTimeout: undefined as ReturnType<typeof setTimeout> | undefined,
    data_observer: data,
    data_observable: data,
    checkActivity: () => void calls.push('checkActivity'),
    runCalcs: () => void calls.push('runCalcs'),
    disconnect: async (silent = false) => void calls.push(silent ? 'disconnect' : 'Check Probes'),
    handlerManifold: note('manifold'),
    handlerTemperatureProbe: note('temperature'),
    handlerPressureProbe: note('pressure'),
    handlerHygrometerProbe: note('hygrometer'),
    handlerScale: note('scale'),
  };
}

function connectingFamily(): ConnectingFamily & {
  tried: string[];
  settles: boolean;
  scanning_observable: Subject<boolean>;
} {
  const tried: string[] = [];
  return {
    tried,
    settles: true,
    status: null,
    ready: Promise.resolve(),
    scan_wanted: new Subject<void>(),
    probes_active: Object.create(null) as Record<string, ProbeStatus>,
    connected: Object.create(null) as Record<string, boolean>,
    autoConnecting: false,
    scanning_observable: new Subject<boolean>(),
    connect(probe) {
      tried.push(probe.serial);
      return this.settles ? Promise.reject('out of reach') : new Promise(() => undefined);
    },
    disconnectAll: () => undefined,
    getMapping: () => 'a slot',
    getZeroing: () => 1.5,
    getOffset: () => 0.3,
    getLabel: () => null,
  };
}

type Noted<D extends FamilyDriver> = D extends 'testo' | 'sporlan_legacy'
  ? ReturnType<typeof connectingFamily>
  : ReturnType<typeof advertisingFamily>;

/** One for each maker of probes. */
const probeDrivers = () =>
  Object.fromEntries(
    TOOL_FAMILIES.map((family) => [family.driver, 'marker' in family ? advertisingFamily() : connectingFamily()]),
  ) as unknown as { [D in FamilyDriver]: Noted<D> };

const meter = () => ({
  connect: async () => undefined as unknown,
  scan: async () => undefined as unknown,
  disconnect: async () => undefined as unknown,
  disconnect_observable: new Subject<never>(),
});

/** The connection manager among simulated instruments, with drivers that only take notes. */
export function connectionForTests(needs: Partial<ConnectionNeeds> = {}) {
  const world = new BluetoothWorld();
  const store = new MemoryStore();
  const paused = new Subject<void>();
  const resumed = new Subject<void>();
  const dialogs = new TestDialogs();
  const drivers = {
    ...probeDrivers(),
    tec: meter(),
    caldrix: meter(),
    velnor: { ...meter(), deviceInfo: {}, device_info_observable: new Subject<never>() },
    dezorad: {
      ...meter(),
      connect550: async () => undefined as unknown,
      disconnect550: async () => undefined as unknown,
      disconnect_observable550: new Subject<never>(),
    },
  };
  const globalVars = { timeNow: undefined as number | undefined, timeForLog: Date.now(), isInBackground: false };
  const bluetooth = new BluetoothConnect({
    ble: world.ble,
    serial: world.serial,
    store,
    dialogs,
    device: { onDevice: true, system: 'android' },
    lifecycle: { paused, resumed },
    globalVars,
    drivers,
    enter: (work) => work(),
    ...needs,
  });
  return { bluetooth, world, store, drivers, globalVars, paused, resumed, told: dialogs.said };
}
