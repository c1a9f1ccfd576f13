import { AirConditioner } from './air-conditioner';
import { BluetoothWorld } from './bluetooth-world';
import { HUBS, KITS } from './kits';

/** A running air conditioner and every simulated instrument on it, switched off. */
export class Simulation {
  readonly world = new BluetoothWorld();
  readonly system = new AirConditioner();
  private readonly kits = new Map(Object.entries(KITS).map(([name, kit]) => [name, kit(this.system)]));
  private readonly hubs = new Map(
    Object.entries(HUBS).map(([name, hub]) => [name, hub(this.system, this.world.serial)]),
  );

  constructor() {
    for (const instruments of this.kits.values()) this.world.add(...instruments);
    for (const hub of this.hubs.values()) {
      this.world.serial.add(hub);
      this.world.serial.power(hub.address, false);
    }
  }

  get names(): string[] {
    return [...this.kits.keys(), ...this.hubs.keys()];
  }

  /** Takes instruments off the system, or puts them on again: `put('Gauges', 'taken off')`. */
  readonly put = this.system.places.put;

  /** Switches a kit on or off by its name. */
  readonly power = (name: string, on = true): void => {
    const hub = this.hubs.get(name);
    if (hub) return this.world.serial.power(hub.address, on);
    const instruments = this.kits.get(name);
    if (!instruments) throw new Error(`There is no kit "${name}"`);
    for (const { id } of instruments) this.world.power(id, on);
  };
}
