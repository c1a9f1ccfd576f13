/*
 * Puts a BluetoothConnect among simulated surroundings: a Bluetooth and a serial world, a store in
 * memory, dialogs whose messages can be read, and drivers that barely act. A test calls
 * connectionForTests, works through the world, subjects and drivers that it returns, and then
 * compares what was noted in calls, tried or told. Families with a marker note the handlers called
 * on them, the others note the probes they were asked to connect, and the meters resolve at once.
 * Waiting for a scan moves the false clock, so vitest's fake timers have to be on by then.
 */
import { Subject } from 'rxjs';
import { vi } from 'vitest';
import { BluetoothWorld } from './bluetooth-world';
import { MemoryStore } from '../../src/platform/storage/memory-store';
import { TestDialogs } from '../../src/providers/instruments/instruments.fixture';
import { BluetoothConnect } from '../../src/providers/instruments/toolbox/bluetooth-connect';
import type { ConnectingFamily, ProbeStatus } from '../../src/providers/instruments/connection/driver';
import type { ConnectionNeeds } from '../../src/providers/instruments/toolbox/needs';
import {
  TOOL_FAMILIES,
  type FamilyDriver,
  type ProbeFamilies,
} from '../../src/providers/instruments/toolbox/tool-families';

/** An advertising family that notes which handler was called with which packet: `handlerScale` as "scale". */
function advertisingFamily() {
  const calls: string[] = [];
  // Only the first two bytes are kept, in hex without leading zeros, followed by the other
  // arguments: handlerScale with the bytes 0x46, 0x05, 0x01 and "x" is noted as "scale,46 5,x".
  const note =
    (name: string) =>
    (bytes: Uint8Array, ...others: unknown[]): void =>
      void calls.push([name, [...bytes.subarray(0, 2)].map((byte) => byte.toString(16)).join(' '), ...others].join());
  const data = new Subject<boolean>();
  const family = {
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
    // Called without an argument it is noted as "Check Probes", and as "disconnect" when silent,
    // so a test can tell the two apart in calls.
    disconnect: async (silent = false) => void calls.push(silent ? 'disconnect' : 'Check Probes'),
  };
  // Handlers exist only at the moment they are read: a name that starts with "handler" yields a
  // new noting function, and handlerClampProbe would be noted as "clamp". A name need not be
  // listed above, but `in` and Object.keys do not find it.
  return new Proxy(family, {
    get: (target, name, proxy): unknown =>
      String(name).startsWith('handler')
        ? note(
            String(name)
              .replace(/^handler|Probe$/g, '')
              .toLowerCase(),
          )
        : Reflect.get(target, name, proxy),
  });
}

/**
 * A family that notes the serial of a probe before the attempt has any outcome, so failed and
 * hanging attempts are listed in tried as well.
 */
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
    // While settles is true the attempt is rejected at once; when it is false the promise stays
    // pending for good. The flag is read through `this` at each call, so a change affects later
    // attempts only.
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

type Noted<D extends FamilyDriver> = ProbeFamilies[D] extends ConnectingFamily
  ? ReturnType<typeof connectingFamily>
  : ReturnType<typeof advertisingFamily> & ProbeFamilies[D];

/** One for each maker of probes. */
const probeDrivers = () =>
  Object.fromEntries(
    TOOL_FAMILIES.map((family) => [family.driver, 'marker' in family ? advertisingFamily() : connectingFamily()]),
  ) as unknown as { [D in FamilyDriver]: Noted<D> };

/** Lets time pass until a scan has ended, however many kinds of instruments it looks for. */
export async function scanned<T>(scan: Promise<T>): Promise<T> {
  // Each step runs the timers of one second and the promise callbacks between them. A scan of 3.5
  // seconds is therefore over after the fourth step, with the clock at 4 seconds.
  let isOver = false;
  void scan.then(() => (isOver = true));
  while (!isOver) await vi.advanceTimersByTimeAsync(1000);
  return scan;
}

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
  // The needs come last and so replace the defaults, while the function still returns the default
  // store, world and drivers.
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
