// A steady-state air conditioner by the rules of the trade, not by the app's targets. Temperatures in °F, pressures in
// psia, humidity in %. It answers to its charge, its metering device, its air, its condenser and what is in its lines.

/** What a fault changes. Charge and airflow are shares of what is right; the others are 0 in a sound system. */
export const FAULTS = {
  none: {},
  'low charge': { charge: 0.75 },
  'too much charge': { charge: 1.25 },
  'clogged metering device': { restriction: 1 },
  'dirty condenser': { fouling: 1 },
  'clogged filter': { airflow: 0.6 },
  'too much air': { airflow: 1.3 },
  'air in the refrigerant': { foreignGas: 12 },
  'dead outdoor fan': { fouling: 2.2 },
};

/** Near it the pressure switch opens. */
const HIGHEST_CONDENSING = 145;

const vaporPressure = (celsius) => 6.112 * Math.exp((17.62 * celsius) / (243.12 + celsius));
const celsius = (fahrenheit) => (fahrenheit - 32) / 1.8;

/** By the common approximation from temperature and humidity; thin air changes it by less than 1 °F. */
function wetBulb({ indoor, humidity }) {
  const t = celsius(indoor);
  const degrees =
    t * Math.atan(0.151977 * Math.sqrt(humidity + 8.313659)) +
    Math.atan(t + humidity) -
    Math.atan(humidity - 1.676331) +
    0.00391838 * humidity ** 1.5 * Math.atan(0.023101 * humidity) -
    4.686035;
  return degrees * 1.8 + 32;
}

/** The superheat that a piston should have: the line that is printed on charging charts. */
const pistonSuperheat = (weather) => (3 * wetBulb(weather) - 80 - weather.outdoor) / 2;

export class AirConditioner {
  charge = 1;
  airflow = 1;
  restriction = 0;
  fouling = 0;
  /** °F that a gas which doesn't condense adds to the head pressure's temperature. */
  foreignGas = 0;

  constructor(device, weather, fault) {
    Object.assign(this, { device, weather }, FAULTS[fault]);
  }

  /** The temperatures at which the system settles. */
  get state() {
    const { charge, airflow, restriction, fouling, foreignGas, weather, device } = this;
    const extra = 100 * (charge - 1);
    const air = airflow - 1;
    const valve = device === 'TXV';

    // Charge collects as liquid in the condenser, and liquid that the device holds back does so too.
    const liquid = 10 + 0.6 * extra + 9 * restriction;
    const starved = Math.max(-liquid, 0) + (valve ? 0 : Math.max(-extra, 0) * 0.2);
    const flooded = Math.max(liquid - 10 - 9 * restriction, 0);
    const condensing = Math.min(
      weather.outdoor +
        20 +
        16 * fouling +
        0.5 * flooded -
        0.2 * Math.max(-extra, 0) -
        3 * restriction +
        5 * Math.min(air, 0),
      HIGHEST_CONDENSING,
    );
    const subcooling = Math.min(Math.max(liquid - (valve ? 1 : 0) * fouling, 0), condensing - weather.outdoor - 1);

    // 10 °F of coil temperature for 100 CFM a ton; moist air loads the coil, a starved coil boils colder.
    const coil =
      weather.indoor -
      35 +
      40 * air +
      0.35 * (wetBulb(weather) - 62.5) -
      0.6 * starved -
      15 * restriction +
      2 * fouling +
      (valve ? 0 : 0.2 * Math.max(extra, 0));
    const superheat = valve
      ? 10 + 1.8 * starved + 24 * restriction - 18 * Math.max(-air - 0.2, 0)
      : pistonSuperheat(weather) - extra + 20 * restriction + 32 * air - 6 * fouling;

    const usualSplit = 20 - 0.8 * (wetBulb(weather) - 62.5) + 0.6 * (weather.indoor - 75);
    const capacity =
      1 - 0.015 * starved - 0.4 * restriction - 0.06 * fouling - (valve ? 0 : 0.006 * Math.max(-extra, 0));
    return {
      coil,
      condensing: condensing + foreignGas,
      superheat: Math.max(superheat, 0.5),
      liquidLine: condensing - subcooling,
      split: usualSplit * capacity * airflow ** -0.8,
    };
  }

  /** What instruments show, at an atmospheric pressure; `saturation` gives the refrigerant's psig for a temperature. */
  readings(saturation, atmosphere) {
    const { weather, airflow } = this;
    const { coil, condensing, superheat, liquidLine, split } = this.state;
    const supply = weather.indoor - split;
    const moisture = (vaporPressure(celsius(weather.indoor)) * weather.humidity) / 100;
    return {
      pressure_evaporator: saturation(coil, 'evaporator', atmosphere),
      pressure_condenser: saturation(condensing, 'condenser', atmosphere),
      temperature_suction_line_condenser: Math.min(coil + superheat, weather.outdoor),
      temperature_liquid_line: liquidLine,
      temperature_outdoor_dry_bulb: weather.outdoor,
      temperature_entering_dry_bulb: weather.indoor,
      relative_humidity_entering: weather.humidity,
      temperature_leaving_dry_bulb: supply,
      relative_humidity_leaving: Math.min(86, (100 * moisture) / vaporPressure(celsius(supply))),
      // A clogged filter raises it, a strong blower too.
      pressure_static_total_external: airflow < 1 ? 0.5 + 1.2 * (1 - airflow) : 0.5 * airflow ** 2,
    };
  }
}
