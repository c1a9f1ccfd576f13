import { AirConditioner } from './air-conditioner';
import { BluetoothWorld } from './bluetooth-world';
import { KITS } from './kits';

/** A running air conditioner and every simulated instrument on it, switched off. */
export class Simulation {
  readonly world = new BluetoothWorld();
  readonly system = new AirConditioner();
  private readonly kits = new Map(Object.entries(KITS).map(([name, kit]) => [name, kit(this.system)]));

  constructor() {
    for (const instruments of this.kits.values()) this.world.add(...instruments);
  }

  get names(): string[] {
    return [...this.kits.keys()];
  }

  /** Switches a kit on or off by its name. */
  readonly power = (name: string, on = true): void => {
    const instruments = this.kits.get(name);
    if (!instruments) throw new Error(`There is no kit "${name}"`);
    for (const { id } of instruments) this.world.power(id, on);
  };
}
