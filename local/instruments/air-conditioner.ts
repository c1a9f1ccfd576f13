import { readRefrigerantTable } from '../../src/providers/engine/formulas/refrigerant-table';
import { saturationForSHSC, saturationPressure } from '../../src/providers/engine/formulas/saturation';
import { Places, type Attached } from './places';
// Alone, since the app's whole table would slow its start down.
import r410aTable from './r410a.json' with { type: 'json' };

/** What instruments measure on a system: °F, %, psig, inH2O. */
export interface Readings {
  lowPressure: number;
  highPressure: number;
  suctionLine: number;
  liquidLine: number;
  dischargeLine: number;
  returnAir: number;
  returnHumidity: number;
  supplyAir: number;
  supplyHumidity: number;
  outdoorAir: number;
  returnStatic: number;
  supplyStatic: number;
}

/** What each reading is taken with. */
const TAKEN_WITH = {
  lowPressure: 'Gauges',
  highPressure: 'Gauges',
  suctionLine: 'Pipe clamps',
  liquidLine: 'Pipe clamps',
  dischargeLine: 'Pipe clamps',
  returnAir: 'Air probes',
  returnHumidity: 'Air probes',
  supplyAir: 'Air probes',
  supplyHumidity: 'Air probes',
  outdoorAir: 'Outdoor probe',
  returnStatic: 'Manometer',
  supplyStatic: 'Manometer',
} as const satisfies Record<keyof Readings, Attached>;
const VAN_HUMIDITY = 40;

interface Behaviour {
  /** How far the coil boils below the return air, and condenses above the outdoor air, °F. */
  coilBelowReturn: number;
  condensingAboveOutdoor: number;
  superheat: number;
  subcooling: number;
  /** How much the air cools down in the coil, °F. */
  split: number;
  returnStatic: number;
  supplyStatic: number;
}

const HEALTHY: Behaviour = {
  coilBelowReturn: 35,
  condensingAboveOutdoor: 20,
  superheat: 10,
  subcooling: 10,
  split: 20,
  returnStatic: -0.2,
  supplyStatic: 0.3,
};

/** What each fault changes. */
export const FAULTS = {
  'Runs well': {},
  'Too little refrigerant': {
    coilBelowReturn: 46,
    condensingAboveOutdoor: 14,
    superheat: 28,
    subcooling: 2,
    split: 13,
  },
  'Too much refrigerant': { condensingAboveOutdoor: 30, superheat: 6, subcooling: 22, split: 18 },
  'Dirty outdoor coil': { condensingAboveOutdoor: 36, coilBelowReturn: 32, superheat: 8, subcooling: 9, split: 16 },
  'Clogged air filter': { coilBelowReturn: 45, superheat: 3, split: 26, returnStatic: -0.7, supplyStatic: 0.15 },
  'Clogged metering device': { coilBelowReturn: 52, superheat: 35, subcooling: 20, split: 11 },
} satisfies Record<string, Partial<Behaviour>>;

export type Fault = keyof typeof FAULTS;

const [r410a] = readRefrigerantTable(r410aTable)!;

/** A running split system whose pressures and temperatures belong together. */
export class AirConditioner {
  refrigerant = r410a;
  fault: Fault = 'Runs well';
  outdoorAir = 95;
  returnAir = 75;
  returnHumidity = 50;
  /** How warm it is in the van, where air probes lie when they are taken off. */
  vanAir = 110;
  /** What the refrigerant tank weighs from which it is charged, lb. */
  tank = 25;
  /** What a person set by hand, in place of what the system would do. */
  readonly fixed: Partial<Readings> = {};
  readonly places = new Places();

  /** What the instruments show, wherever they are. */
  get readings(): Readings {
    const { running, vanAir } = this;
    const { outdoorAir } = running;
    const away = { Gauges: 0, Manometer: 0, 'Pipe clamps': outdoorAir, 'Air probes': vanAir, 'Outdoor probe': vanAir };
    const shown = { ...running };
    for (const key of Object.keys(TAKEN_WITH) as (keyof Readings)[]) {
      const what = TAKEN_WITH[key];
      const around = key.endsWith('Humidity') ? VAN_HUMIDITY : away[what];
      shown[key] = this.places.shown(what, (place) => (place === 'in place' ? running[key] : around));
    }
    return shown;
  }

  private get running(): Readings {
    const now: Behaviour = { ...HEALTHY, ...FAULTS[this.fault] };
    const boiling = this.returnAir - now.coilBelowReturn;
    const condensing = this.outdoorAir + now.condensingAboveOutdoor;
    const supplyAir = this.returnAir - now.split;
    const lowPressure = saturationPressure(this.refrigerant, boiling, 'evaporator');
    const highPressure = saturationPressure(this.refrigerant, condensing, 'condenser');
    const dewPoint = saturationForSHSC(this.refrigerant, lowPressure, 'evaporator') ?? boiling;
    const bubblePoint = saturationForSHSC(this.refrigerant, highPressure, 'condenser') ?? condensing;
    return {
      lowPressure,
      highPressure,
      suctionLine: dewPoint + now.superheat,
      // The condenser's air can't cool it further.
      liquidLine: Math.max(bubblePoint - now.subcooling, this.outdoorAir),
      dischargeLine: condensing + 50 + now.superheat,
      returnAir: this.returnAir,
      returnHumidity: this.returnHumidity,
      supplyAir,
      // Cooling brings the air near saturation; a warmer coil dries it less.
      supplyHumidity: Math.min(95, this.returnHumidity + 1.9 * now.split),
      outdoorAir: this.outdoorAir,
      returnStatic: now.returnStatic,
      supplyStatic: now.supplyStatic,
      ...this.fixed,
    };
  }
}
