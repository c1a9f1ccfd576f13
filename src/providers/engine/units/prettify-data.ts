import { condenserDifference, ratingRange, ratingUnit, seasonalRating } from './energy-ratings';
import { delimitNumbers, escapeMarkup, fixedDecimals } from './number-text';
import { absolutePressureScale, capacityUnit, SCALES, type DisplaySettings } from './unit-scales';

/** What stands where there is no value. */
export const NO_VALUE = '--';

/** A value in the user's units; 1 decimal and no unit unless they are given. Texts are shown as they stand. */
interface Shown {
  value: number | string;
  decimals?: number;
  unit?: string;
}
/** `value` is not a number where the caller gave a text, such as a range; `text` is that text. */
type Format = (value: number, settings: DisplaySettings, text: string) => Shown;

type Scaled = keyof typeof SCALES;
const scaled = (value: number, kind: Scaled, settings: DisplaySettings): number =>
  SCALES[kind](settings)?.show(value) ?? value;

const plain =
  (decimals: number, unit = ''): Format =>
  (value) => ({ value, decimals, unit });

/** A number in the user's unit, without its unit. */
const bare =
  (kind: Scaled, decimals: number): Format =>
  (value, settings) => ({ value: scaled(value, kind, settings), decimals });

/** How many more decimals a unit needs than the engine's own, to say as much. */
const FINER: Partial<Record<string, number>> = { PSIG: 1, kPa: 1, inHg: 1, Pa: -3 };
const staticPressure =
  (decimals: number, unit: (settings: DisplaySettings) => string = () => ''): Format =>
  (value, settings) => ({
    value: scaled(value, 'pressurestatic', settings),
    decimals: Math.max(0, decimals + (FINER[settings.units.static_pressure_units] ?? 0)),
    unit: unit(settings),
  });

/** The units of mass, volume and length follow the temperature's. */
const metric =
  (convert: (value: number) => number, decimals: number, unit: string, metricUnit: string): Format =>
  (value, { units }) =>
    units.temperature === 'C' ? { value: convert(value), decimals, unit: metricUnit } : { value, decimals, unit };

const difference =
  (unit: string): Format =>
  (value, settings) => ({
    value: scaled(value, 'temperature_differential', settings),
    unit: settings.units.temperature === 'C' ? ' K' : unit,
  });

const PRESSURE_DECIMALS = { PSIG: 0, PSIA: 0, Bar: 2, kPa: 1, MPa: 3 };
/** A gauge pressure with so many decimals at least. */
const gaugePressure =
  (least: number): Format =>
  (value, settings) => ({
    value: scaled(value, 'pressurece', settings),
    decimals: Math.max(least, PRESSURE_DECIMALS[settings.units.pressurece_units] ?? 0),
  });

/** How many of each vacuum unit make 1 psi. */
const PER_PSI = { PSIG: 1, PSIA: 1, mmHg: 51.7149, inHg: 2.036 };
/** A vacuum has units of its own, which may count from the atmosphere or from absolute zero. */
function vacuum(psig: number, { units, atmosphere }: DisplaySettings): number {
  const vacuumUnit = units.negative_pressure_units;
  const absolute = vacuumUnit === 'PSIA' || (units.pressurece_units === 'PSIA' && vacuumUnit !== 'PSIG');
  return (absolute ? psig + atmosphere : psig) * PER_PSI[vacuumUnit];
}

const bareAbsolutePressure: Format = (value, settings) => ({
  value: absolutePressureScale(settings)?.show(value) ?? value,
  decimals: 3,
});
const absolutePressure: Format = (value, settings, text) => {
  const { pressurece_units: unit } = settings.units;
  return {
    ...bareAbsolutePressure(value, settings, text),
    unit: unit === 'PSIG' || unit === 'PSIA' ? ' PSIA' : ` ${unit}`,
  };
};

const AIRFLOW_UNITS = { SCFM: 'CFM', 'm3/h': 'm\u00B3/h', 'L/s': 'L/s' };
/** Standard airflow is marked S, actual airflow A; the imperial unit has the letter in front. */
function airflowUnit({ units }: DisplaySettings, mark: 'S' | 'A'): string {
  const unit = AIRFLOW_UNITS[units.airflow_units];
  return units.airflow_units === 'SCFM' ? ` ${mark}${unit}` : ` ${unit} (${mark})`;
}
const airflow =
  (mark: 'S' | 'A', decimals: number): Format =>
  (value, settings) => ({ value: scaled(value, 'airflow', settings), decimals, unit: airflowUnit(settings, mark) });

/** Watts per CFM, in watts per user's unit of airflow. */
const bareEfficacy: Format = (value, settings) => ({ value: value / scaled(1, 'airflow', settings), decimals: 2 });
const efficacy =
  (cubicMetres: string): Format =>
  (value, settings, text) => {
    const { airflow_units: unit } = settings.units;
    return { ...bareEfficacy(value, settings, text), unit: ` W/${unit === 'm3/h' ? cubicMetres : unit}` };
  };

const capacity: Format = (value, settings) => ({
  value: scaled(value, 'capacity', settings),
  decimals: settings.units.capacity_units === 'kWh' ? 2 : 0,
});

const efficiency: Format = (value, settings) => ({
  value: scaled(value, 'efficiency', settings),
  decimals: settings.units.efficiency_units === 'COP' ? 2 : 1,
});

/** The enthalpy of dry air at 0 °C, where the metric scale begins, Btu/lb. */
const ENTHALPY_AT_FREEZING = 7.68;
const enthalpyFrom =
  (start: number): Format =>
  (value, { units }) =>
    units.capacity_units === 'kWh'
      ? { value: (value - start) * 2.326, decimals: 2, unit: ' kJ/kg' }
      : { value, decimals: 2, unit: ' Btu/lb' };
/** A difference between two air states. */
const enthalpy = enthalpyFrom(0);

const waterByWeight = metric((lbs) => lbs * 7.55987, 1, ' lb/hr', ' g/min');
const waterByVolume = metric((gallons) => gallons * 3.78, 1, ' gal/hr', ' kg/hr');

/** A seasonal efficiency: a number, one of the stored ranges, or another text such as "Custom". */
const rating: Format = (value, settings, text) => ({
  value: Number.isNaN(value) ? (ratingRange(text, settings) ?? escapeMarkup(text)) : seasonalRating(value, settings),
});

/** A benchmark stores the condenser temperature difference itself in place of a range. */
const ctoa: Format = (value, settings, text) => ({
  value: scaled(condenserDifference(text) ?? value, 'temperature_differential', settings),
});

/** Pounds and ounces; the ounces are rounded first, so that they never reach a pound. */
export function convertToLbsOz(pounds: number): string {
  const ounces = Number(fixedDecimals(Math.abs(pounds) * 16, 1));
  const whole = Math.floor(ounces / 16);
  return `${pounds < 0 && ounces > 0 ? '-' : ''}${whole} lbs ${fixedDecimals(ounces - whole * 16, 1)} oz`;
}

const FORMATS = {
  '0': plain(0),
  '1': plain(1),
  '2': plain(2),
  '3': plain(3),
  '4': plain(4),
  '5': plain(5),

  temperature: (value, settings) => ({
    value: scaled(value, 'temperature', settings),
    unit: `&deg;${settings.units.temperature}`,
  }),
  temperature0: bare('temperature', 0),
  temperature1: bare('temperature', 1),
  temperature_differential: difference('\u00B0F'),
  temperature_differential_report: difference('\u00B0F'),
  temperature_differential_printer: difference(' F'),
  temperature_differential0: bare('temperature_differential', 0),
  temperature_differential1: bare('temperature_differential', 1),

  pressure: gaugePressure(0),
  pressurece0: gaugePressure(0),
  pressurece1: gaugePressure(1),
  pressurece3: bare('pressurece', 3),
  pressurecegauges: (value, settings, text) =>
    value < 0 ? { value: vacuum(value, settings) } : gaugePressure(1)(value, settings, text),
  pressure_atmospheric: absolutePressure,
  pressure_abs: absolutePressure,
  pressure_atmospheric3: bareAbsolutePressure,
  pressurestatic: staticPressure(2, ({ units }) => ` ${units.static_pressure_units}`),
  pressurestatic1: staticPressure(1),
  pressurestatic2: staticPressure(2),
  pressurestatic3: staticPressure(3),

  airflow: airflow('S', 0),
  airflow0: bare('airflow', 0),
  airflow1: bare('airflow', 1),
  airflow_actual: airflow('A', 0),
  airflow_actual3: airflow('A', 3),
  airflow_per_ton: (value, settings) => ({ value, decimals: 0, unit: `${airflowUnit(settings, 'S')}/ton` }),
  ft_per_minute: plain(0, ' FPM'),
  ratioEfficacy: efficacy('m\u00B3/h'),
  ratioEfficacy_report: efficacy('m3/h'),
  ratioEfficacy2: bareEfficacy,

  capacity: (value, settings, text) => ({
    ...capacity(value, settings, text),
    unit: ` ${capacityUnit(settings.units)}`,
  }),
  capacity0: capacity,
  capacity2: capacity,
  tonnage: plain(1, ' Tons'),
  power: plain(2, ' W'),
  enthalpy,
  enthalpy_of_air: enthalpyFrom(ENTHALPY_AT_FREEZING),
  enthalpy2: (value, settings, text) => ({ ...enthalpy(value, settings, text), unit: '' }),
  efficiency: (value, settings, text) => ({
    ...efficiency(value, settings, text),
    unit: ` ${settings.units.efficiency_units}`,
  }),
  efficiency1: efficiency,

  energy_ratings: (value, settings, text) => ({
    ...rating(value, settings, text),
    unit: ` ${Number.isNaN(value) && !ratingRange(text, settings) ? 'SEER' : ratingUnit(settings)}`,
  }),
  energy_ratings1: rating,
  energy_ratings_guage1: (value, settings) => ({ value: seasonalRating(value, settings) }),
  energy_ratings_ctoa: (value, settings, text) => ({
    ...ctoa(value, settings, text),
    unit: `${settings.units.temperature === 'C' ? ' K' : '&deg;F'}<br><small>CTOA</small>`,
  }),
  energy_ratings_ctoa2: ctoa,

  percentage: (value) => ({ value: value * 100, unit: '%' }),
  percent: plain(1, '%'),
  percent_calculated: (value) => ({ value: value * 100 }),
  ratio: plain(2),

  elevation: (value, { units }) =>
    units.temperature === 'C' ? { value: value / 3.281, decimals: 1 } : { value, decimals: 0 },
  length1: bare('length', 1),
  density: metric((value) => value * 16.01846337396, 3, ' lbs/ft\u00B3', ' kg/m\u00B3'),
  lbs_per_hour: waterByWeight,
  lbs_per_hour_h: (value, settings, text) => waterByWeight(Math.abs(value), settings, text),
  gal_per_hour: waterByVolume,
  gal_per_hour_h: (value, settings, text) => waterByVolume(Math.abs(value), settings, text),
  heat_content0: bare('heat_content', 0),

  weight2: bare('weight', 2),
  lbs: plain(2, ' lbs'),
  oz: (value) => ({ value: value * 16, unit: ' oz' }),
  kg: (value) => ({ value: value / 2.2046226218, decimals: 2, unit: ' kg' }),
  lbs_oz: (value) => ({ value: Number.isFinite(value) ? convertToLbsOz(value) : value }),
} satisfies Record<string, Format>;

/** What a value is and how it is to be shown; a kind that ends in a number has that many decimals and no unit. */
export type DisplayKind = keyof typeof FORMATS;
export const isDisplayKind = (kind: string): kind is DisplayKind => Object.hasOwn(FORMATS, kind);

/** A number, also one that arrives as text. */
function numberOf(value: unknown): number {
  if (typeof value === 'string') return value.trim() === '' ? NaN : Number(value);
  return typeof value === 'number' ? value : NaN;
}

/**
 * The text that shows a value of the engine in the user's units. `raw` leaves the bare rounded number, for an entry
 * field or further calculation; `passText` lets a text that is no number through, with the unit. Some units hold
 * markup.
 */
export function prettifyData(
  value: unknown,
  kind: DisplayKind | '' | null | undefined,
  settings: DisplaySettings,
  raw = false,
  passText = false,
): string {
  const number = numberOf(value);
  const text = typeof value === 'string' && value !== 'NaN' ? value.trim() : '';
  if (Math.abs(number) === Infinity || (Number.isNaN(number) && text === '')) return NO_VALUE;

  const format: Format = typeof kind === 'string' && isDisplayKind(kind) ? FORMATS[kind] : plain(1);
  const { value: shown, decimals = 1, unit = '' } = format(number, settings, text);
  if (typeof shown === 'string') return shown + unit;
  if (Number.isFinite(shown)) {
    const digits = fixedDecimals(shown, decimals);
    return raw ? digits : delimitNumbers(digits) + unit;
  }
  return passText && Number.isNaN(number) ? escapeMarkup(text) + unit : NO_VALUE;
}
