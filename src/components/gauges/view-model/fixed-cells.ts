/*
 * Builds the cells of the bottom row that show a text or a lone value instead of a dial.
 * fixedCellsOf looks up a builder by the engine's active view; the builder reads mode, units and
 * values from the engine and returns cells by position, with a gap where it has none. Formatted
 * values go through fixed, which takes their markup apart, while texts from records go through
 * stored, which leaves them as they are. Nothing is kept between calls, so a changed unit or mode
 * shows at the next call.
 */
import { NO_VALUE, type DisplayKind } from '../../../providers/engine/units/prettify-data';
import type { GaugeEngine } from './gauge-engine';
import { readingOf } from '../../../providers/engine/formulas/amounts';
import { stageKey } from '../../../providers/engine/state/heating-keys';
import type { Reading } from '../../../providers/engine/state/keys';
import { isHeatPumpHeating } from '../../../providers/engine/state/mode-and-device';
import { isOutOfReach } from '../../../providers/engine/targets/furnace-zones';
import { benchmarkedRating, rangeOrOwn } from '../../../providers/engine/units/energy-ratings';
import { airflowPerTon } from './airflow-per-ton';
import { richText, type TextLine } from './rich-text';

/** A setting, a condition or a lone reading, in place of a dial. */
export interface FixedCellView {
  kind: 'fixed';
  icon: string;
  color: string;
  /** The colour inside the refrigerant's tank. */
  filling?: string;
  lines: readonly TextLine[];
  /**
   * An empty list when there is no caption, since richText drops empty lines.
   */
  caption: readonly TextLine[];
  /** What the icon says of the value, for a screen reader. */
  name?: string;
  /** The value is a target. */
  target?: boolean;
  /** The value stands in large type over a caption in capitals. */
  strong?: boolean;
}
/**
 * The index is the place from the left. A gap or a shorter array means that no fixed cell stands
 * there; the type itself doesn't enforce the length of four.
 */
type FourFixedCells = readonly (FixedCellView | undefined)[];

/**
 * A CSS variable, so it follows the page's styles, while the colours below are the same
 * everywhere.
 */
const INK = 'var(--zv-ink-2)';
const BLUE = '#2b69ca';
const RED = '#cc1f1f';
const ORANGE = '#e06a00';
const GREY = '#8a97a5';

/**
 * The extras are spread last and so win over everything before them. Value and caption may both
 * carry markup and entities.
 */
const fixed = (
  icon: string,
  color: string,
  value: string,
  caption = '',
  extras: Partial<FixedCellView> = {},
): FixedCellView => ({ kind: 'fixed', icon, color, lines: richText(value), caption: richText(caption), ...extras });

/** A text from a record, as it stands. */
const stored = (icon: string, color: string, text: string, extras: Partial<FixedCellView> = {}): FixedCellView => ({
  ...fixed(icon, color, '', '', extras),
  lines: text ? [[{ text }]] : [],
});

/**
 * Anything but a string becomes empty, so that the callers can put their own text in its place
 * with ||.
 */
const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

/** The heating profile; it belongs to a project. */
function heatingProfile({ globalVars }: GaugeEngine): FourFixedCells {
  const equipment = globalVars.equipmentOf();
  // Tells apart the two reasons for a gap: a project whose profile isn't filled in, and no project
  // at all.
  const missing = globalVars.activeProject ? 'Set Profile' : 'Project Required';
  const heat = textOf(equipment?.heat_type);
  // Only the start of the heat type counts. With no heat type this is false too, which is why the
  // flue gas cell asks for heat again before it says "Non-Condensing".
  const condensing = heat.startsWith('90+');
  // A missing flag counts as single stage. In a project without a profile the other three cells
  // therefore ask for one, while this one reads "Single Stage".
  const staging = equipment?.multi_stage_heat_system ? 'Multi-Stage' : 'Single Stage';
  return [
    stored('cube', INK, heat || missing, { name: 'Heat type' }),
    stored('flame', BLUE, textOf(equipment?.fuel_type) || missing, { name: 'Fuel' }),
    condensing
      ? stored('water', BLUE, 'Condensing', { name: 'Flue gas' })
      : stored('water-outline', RED, heat ? 'Non-Condensing' : missing, { name: 'Flue gas' }),
    stored('build', INK, globalVars.activeProject ? staging : missing, { name: 'Staging' }),
  ];
}

/** The temperature in the case and the evaporator's temperature difference, for which it was laid out. */
function refrigerationCase(engine: GaugeEngine): FixedCellView {
  const { temperature } = engine.globalVars.units;
  const targets = engine.globalVars.equipmentOf()?.targets;
  const inCase = engine.prettifyData(targets?.box_temperature, 'temperature1');
  const difference = engine.prettifyData(targets?.temperature_difference_evaporator, 'temperature_differential1');
  // A difference between Celsius temperatures is given in kelvin, although the case temperature
  // beside it keeps its degree sign.
  const unit = temperature === 'C' ? ' K' : '&deg;F';
  return fixed(
    'snow',
    BLUE,
    `${inCase}&deg;${temperature}<small> Case</small><br>${difference}${unit}<small> DTD</small>`,
  );
}

function designAirflow(engine: GaugeEngine): FixedCellView {
  const { airflow_units: unit } = engine.globalVars.units;
  // The space after SCFM is part of the caption, which reads "SCFM /Ton". Other units get "(S)"
  // instead, and cubic metres a raised 3 that richText turns into a run of its own.
  const caption = unit === 'SCFM' ? 'SCFM ' : `${unit === 'm3/h' ? 'm<sup>3</sup>/h' : unit} (S)`;
  return fixed('zv-fan', INK, airflowPerTon(engine), `${caption}/Ton`, { name: 'Design airflow' });
}

function seasonalEfficiency(engine: GaugeEngine): string {
  const { globalVars, efficiency_seasonal: rating, efficiency_seasonal_benchmark: benchmark, targets } = engine;
  // A cold box is shown by its condenser difference. This returns before the benchmark is looked
  // at, so being benchmarked changes nothing here.
  if (globalVars.mode === 'Refrigeration')
    return engine.prettifyData(rangeOrOwn(rating, targets.temperature_difference_condenser), 'energy_ratings_ctoa');
  // On a benchmarked system the measured rating counts: 14.2 replaces a chosen 20.0, and with
  // nothing measured the cell shows "--". A range chosen since, such as 13-16, is still shown.
  const shown = globalVars.isBenchmarked() ? benchmarkedRating(benchmark, rating) : rating;
  return engine.prettifyData(shown, 'energy_ratings');
}

function information(engine: GaugeEngine): FourFixedCells {
  const { mode } = engine.globalVars;
  // The mode decides, not the name of the view, as both info views lead here. A furnace leaves
  // before the refrigerant is read.
  if (mode === 'Gas Furnace') return heatingProfile(engine);
  const { name, hex } = engine.refrigerant;
  return [
    stored('zv-refrigerant-tank', INK, name, { filling: hex, name: 'Refrigerant' }),
    mode === 'Refrigeration' ? refrigerationCase(engine) : designAirflow(engine),
    fixed('flash', BLUE, seasonalEfficiency(engine), '', { name: 'Seasonal efficiency' }),
    stored('zv-metering-device', INK, engine.metering_device ?? '', { name: 'Metering device' }),
  ];
}

function environment(engine: GaugeEngine): FourFixedCells {
  const { weather, data, activeDisplayFactors: factors } = engine;
  // The elevation's label follows the temperature unit: metres with Celsius, feet otherwise.
  const celsius = engine.globalVars.units.temperature === 'C';
  const show = (value: Reading, kind: DisplayKind): string => engine.prettifyData(value, kind);
  return [
    fixed('thermometer', INK, show(weather.currently.temperature, 'temperature'), factors.bottom1.type),
    fixed('water', BLUE, show(weather.currently.humidity, 'percentage'), 'Rel. Humidity'),
    fixed('speedometer', INK, show(data.pressure_atmospheric_actual, 'pressure_atmospheric'), 'Atmos. Press.'),
    fixed('airplane', INK, show(data.elevation, 'elevation'), `Elevation (${celsius ? 'm' : 'ft'})`),
  ];
}

/**
 * Spread into each cell that uses it, so the cells share its value but not the object.
 */
const LARGE = { strong: true };

function gasInput(engine: GaugeEngine): FourFixedCells {
  // Low fire switches both the target and the rated input to their own keys; the two have to
  // change together, or the cells would describe different stages.
  const low = engine.active_heating_stage_or_cell === '_low_fire';
  const plate = engine.globalVars.equipmentOf();
  const target = readingOf(engine.targets_heating[low ? 'pressure_manifold_low_fire' : 'pressure_manifold_after']);
  // A target out of reach is dropped and printed as "--". Without a pressure on the plate, 3.8
  // inH2O is shown but 12.7 is not. Low fire skips this check and shows its target as it is.
  const manifold = !low && isOutOfReach(target, plate) ? undefined : target;
  const rated = plate?.[low ? 'gas_input_rated_low_fire' : 'gas_input_rated'];
  return [
    fixed('zv-target', INK, engine.prettifyData(manifold, 'pressurestatic'), 'Manifold<br>Pressure', LARGE),
    undefined,
    undefined,
    fixed('flame', ORANGE, engine.prettifyData(rated, 'capacity'), 'Rated Input', LARGE),
  ];
}

function flueGas(engine: GaugeEngine): FourFixedCells {
  // The dew point belongs to a stage or cell, so stage "_cell_3" reads dew_point_cell_3. The
  // outdoor air has one value for all stages.
  const { data_heating: data, active_heating_stage_or_cell: stage } = engine;
  const show = (value: Reading): string => engine.prettifyData(value, 'temperature');
  return [
    fixed('water', BLUE, show(data[stageKey('dew_point', stage)]), 'Dew Point', LARGE),
    undefined,
    undefined,
    fixed('partly-sunny', ORANGE, show(data.temperature_outdoor_air), 'Outdoor Air', LARGE),
  ];
}

/** The moisture of the air before or behind the coil, as the user wants to see it. */
function moisture(engine: GaugeEngine, where: 'RETURN' | 'SUPPLY', icon: string, color: string): FixedCellView {
  const label = engine.getAirMoistureIndicators();
  const key =
    where === 'RETURN'
      ? engine.getAirMoistureIndicatorsEnteringVariable()
      : engine.getAirMoistureIndicatorsLeavingVariable();
  // The kind must match the label: relative humidity isn't a temperature and would be converted
  // wrongly in Celsius if it were formatted as one.
  const value = engine.prettifyData(engine.data[key], label === 'RH' ? '1' : 'temperature');
  return fixed(icon, color, value, `${where} ${label}`);
}

function indoor(engine: GaugeEngine): FourFixedCells {
  // Three entries are enough, as the last place isn't a fixed cell here.
  if (isHeatPumpHeating(engine.mode))
    return [undefined, moisture(engine, 'RETURN', 'thermometer', BLUE), moisture(engine, 'SUPPLY', 'thermometer', RED)];
  if (engine.mode !== 'Refrigeration') return [];
  const supply = engine.prettifyData(engine.data.temperature_leaving_dry_bulb, 'temperature');
  return [
    undefined,
    undefined,
    moisture(engine, 'SUPPLY', 'rainy', BLUE),
    fixed('thermometer', BLUE, supply, 'SUPPLY DB'),
  ];
}

function dehumidification(engine: GaugeEngine): FourFixedCells {
  const value = engine.prettifyData(engine.data.dehumidification, 'lbs_per_hour');
  // The formatted text is compared, so the icon turns grey exactly when the cell has no value to
  // show.
  return [undefined, undefined, undefined, fixed('water', value === NO_VALUE ? GREY : BLUE, value, 'DEHUMID.')];
}

/** Without gauges, what superheat and subcooling should be. */
function lineTargets(engine: GaugeEngine): FourFixedCells {
  // The mode is compared exactly. The heat pump variant, nist-efficiency-hp, gets no targets here.
  if (engine.mode !== 'nist-efficiency') return [];
  const show = (value: Reading): string => engine.prettifyData(value, 'temperature_differential');
  const { superheat, subcooling } = engine.targets;
  return [
    undefined,
    fixed('thermometer', BLUE, show(superheat), 'SUPERHEAT', { target: true }),
    fixed('thermometer', RED, show(subcooling), 'SUBCOOLING', { target: true }),
  ];
}

function approach(engine: GaugeEngine): FourFixedCells {
  if (!isHeatPumpHeating(engine.mode)) return [];
  const value = engine.prettifyData(engine.data.approach, 'temperature_differential');
  return [undefined, fixed('thermometer', RED, value, 'APPROACH')];
}

/**
 * Keyed by the engine's active view. A view that isn't listed has no fixed cells, and one that is
 * listed may still return none in some modes.
 */
const VIEWS: Partial<Record<string, (engine: GaugeEngine) => FourFixedCells>> = {
  info: information,
  info_heating: information,
  environment,
  input: gasInput,
  combustion2: flueGas,
  indoor,
  indoor2: dehumidification,
  outdoor: lineTargets,
  outdoor2: approach,
};

/** The cells of the active view that are no dials, each at its place from the left. */
export const fixedCellsOf = (engine: GaugeEngine): FourFixedCells => VIEWS[engine.activeBottomView]?.(engine) ?? [];
