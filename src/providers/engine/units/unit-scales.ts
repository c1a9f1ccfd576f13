import type { UnitChoice, UnitField, UnitSettings } from '../../global-vars/unit-settings';

/** What the screen needs to know to speak the user's units. */
export interface DisplaySettings {
  units: UnitSettings;
  /** The atmosphere in psia, between gauge and absolute pressure. */
  atmosphere: number;
}

/** Capacity is a power, though the stored choice is named after a quantity of heat. */
export const capacityUnit = ({ capacity_units }: Pick<UnitSettings, 'capacity_units'>): string =>
  capacity_units === 'kWh' ? 'kW' : capacity_units;

/** The way from the engine's unit to one of the user's, and back from an entry. */
export interface Scale {
  show: (value: number) => number;
  read: (entry: number) => number;
}

const times = (factor: number): Scale => ({ show: (v) => v * factor, read: (e) => e / factor });
const over = (divisor: number): Scale => ({ show: (v) => v / divisor, read: (e) => e * divisor });

/** Whatever can be chosen has its scale here, or says that it is the engine's own unit. */
type Scales<Field extends UnitField> = Record<UnitChoice<Field>, Scale | undefined>;
const OWN = undefined;

/** From psi; the absolute scale depends on the atmosphere. */
const PRESSURE: Scales<'pressurece_units'> = {
  PSIG: OWN,
  PSIA: OWN,
  Bar: over(14.504),
  MPa: over(145.038),
  kPa: times(6.89476),
};

/** From inH2O. */
const STATIC_PRESSURE: Scales<'static_pressure_units'> = {
  inH2O: OWN,
  mmH2O: times(25.4),
  PSIG: over(27.708),
  hPa: times(2.49082),
  kPa: over(4.019),
  Pa: times(248.84),
  mmHg: times(1.86645),
  inHg: over(13.609),
  mBar: times(2.4884),
};

/** From CFM. */
const AIRFLOW: Scales<'airflow_units'> = { SCFM: OWN, 'm3/h': times(1.7), 'L/s': times(0.47) };

const TEMPERATURE: Scales<'temperature'> = {
  F: OWN,
  C: { show: (f) => ((f - 32) * 5) / 9, read: (c) => (c * 9) / 5 + 32 },
};
const KELVIN: Scale = { show: (f) => (f * 5) / 9, read: (k) => (k * 9) / 5 };
const CAPACITY: Scales<'capacity_units'> = { 'Btu/h': OWN, kWh: over(3412.142) };
const EFFICIENCY: Scales<'efficiency_units'> = { EER: OWN, COP: over(3.412) };
/** Ounces have formats of their own, and are typed as pounds. */
const WEIGHT: Scales<'weight_units'> = { lbs: OWN, lbs_oz: OWN, oz: OWN, kg: over(2.2046226218) };
const METRE: Scale = over(3.281);
/** From Btu per cubic foot to Btu per cubic metre. */
const PER_CUBIC_METRE: Scale = times(35.315);
const VOLUME: Scales<'gas_meter_dial_units'> = { ft: OWN, m: over(35.315) };

/** The scale of a pressure that is absolute already. */
export const absolutePressureScale = ({ units }: DisplaySettings): Scale | undefined =>
  PRESSURE[units.pressurece_units];

/** The scale of each kind of quantity under the user's settings; none where the user sees the engine's own unit. */
export const SCALES = {
  temperature: ({ units }) => TEMPERATURE[units.temperature],
  temperature_differential: ({ units }) => (units.temperature === 'C' ? KELVIN : undefined),
  pressurece: ({ units, atmosphere }) =>
    units.pressurece_units === 'PSIA'
      ? { show: (v) => v + atmosphere, read: (e) => e - atmosphere }
      : PRESSURE[units.pressurece_units],
  pressurestatic: ({ units }) => STATIC_PRESSURE[units.static_pressure_units],
  airflow: ({ units }) => AIRFLOW[units.airflow_units],
  capacity: ({ units }) => CAPACITY[units.capacity_units],
  efficiency: ({ units }) => EFFICIENCY[units.efficiency_units],
  weight: ({ units }) => WEIGHT[units.weight_units],
  length: ({ units }) => (units.temperature === 'C' ? METRE : undefined),
  heat_content: ({ units }) => (units.temperature === 'C' ? PER_CUBIC_METRE : undefined),
  volume: ({ units }) => VOLUME[units.gas_meter_dial_units],
} satisfies Record<string, (settings: DisplaySettings) => Scale | undefined>;
