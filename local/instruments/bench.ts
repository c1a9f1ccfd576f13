import { Subject } from 'rxjs';
import type { Enter } from '../../src/platform/capacitor/events';
import type { Power } from '../../src/platform/power';
import { createEngine } from '../../src/providers/engine/create-engine';
import { MemoryStore } from '../../src/platform/storage/memory-store';
import { BluetoothConnect } from '../../src/providers/instruments/toolbox/bluetooth-connect';
import type { FamilyDriver } from '../../src/providers/instruments/toolbox/tool-families';
import { createDrivers } from '../../src/providers/instruments/create-drivers';
import { TestDialogs } from '../../src/providers/instruments/instruments.fixture';
import { Simulation } from './simulation';

interface BenchOptions {
  /** What an earlier run of the app has stored. */
  store?: MemoryStore;
  system?: 'android' | 'ios';
  power?: Pick<Power, 'keepRunning'>;
}

/**
 * The app without its screens, in Node: engine, connection manager and every driver, among simulated instruments on a
 * running air conditioner. It knows time only through `setTimeout` and `Date`, so that false timers drive all of it.
 */
export function createBench({
  store = new MemoryStore(),
  system = 'android',
  power = { keepRunning: async () => undefined },
}: BenchOptions = {}) {
  const dialogs = new TestDialogs();
  const { engine, globals } = createEngine({ store, dialogs });
  const simulation = new Simulation();
  simulation.world.shape = system;
  const enter: Enter = (work) => work();
  const drivers = createDrivers({
    ble: simulation.world.ble,
    serial: simulation.world.serial,
    device: { onDevice: true, system },
    power,
    engine,
    globalVars: globals,
    store,
    dialogs,
    enter,
  });
  const paused = new Subject<void>();
  const resumed = new Subject<void>();
  const bluetooth = new BluetoothConnect({
    ble: simulation.world.ble,
    serial: simulation.world.serial,
    store,
    dialogs,
    device: { onDevice: true, system },
    lifecycle: { paused, resumed },
    globalVars: globals,
    drivers,
    enter,
  });
  /** As the toolbox does it: the family's probes are read from now on. */
  const stream = (family: FamilyDriver): void => {
    drivers[family].status = 'streaming';
    bluetooth.restartUniversalScan = true;
    bluetooth.universalScan();
  };
  return { engine, globals, store, simulation, bluetooth, ...drivers, stream, paused, resumed, told: dialogs.said };
}
