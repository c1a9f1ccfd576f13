/*
 * Decides what the four bottom cells show in each view. `cellsOf` looks the view up in a table of
 * functions, makes the unit texts from the user's settings and passes both engine and texts to the
 * function found. The cells carry a label, a unit, a format and the key of a reading, not the
 * reading itself. Mode, metering device, heating stage and, in places, the presence of readings
 * decide which keys are taken, so the cells have to be asked for again when one of these changes.
 */
import { hasReading } from '../formulas/presence';
import type { UnitSettings } from '../../global-vars/unit-settings';
import type { CellFactor } from '../state/display-factors';
import type { EngineState } from '../state/engine-state';
import { checkForLowFire } from '../state/heating-stage';
import { stageKey, type HeatingKey } from '../state/heating-keys';
import type { DataKey } from '../state/keys';
import { nonZero } from '../formulas/amounts';
import { gaugePressure, isFixedDevice, isHeatPumpHeating, isNonInvasive } from '../state/mode-and-device';
import { escapeMarkup } from '../units/number-text';
import type { DisplayKind } from '../units/prettify-data';
import { capacityUnit } from '../units/unit-scales';

/**
 * The order is the position on the screen: the first entry belongs to the first bottom cell.
 */
export type FourCells = readonly [CellFactor, CellFactor, CellFactor, CellFactor];

/**
 * Label and unit may contain markup and are passed on unescaped, so text from settings has to be
 * escaped by the caller.
 */
const cell = (type: string, unit: string, value: CellFactor['value'], format: CellFactor['format']): CellFactor => ({
  type,
  unit,
  value,
  format,
});

/** Moisture of the air as the user wants to see it. */
const MOISTURE = {
  WB: ['temperature_entering_wet_bulb', 'temperature_leaving_wet_bulb'],
  DP: ['dew_point_entering', 'dew_point_leaving'],
  RH: ['relative_humidity_entering', 'relative_humidity_leaving'],
} as const;

export interface MoistureCell {
  /**
   * Doubles as the short name in the cell's label, as in "Return WB".
   */
  label: keyof typeof MOISTURE;
  unit: string;
  entering: DataKey;
  leaving: DataKey;
  format: DisplayKind;
}

/**
 * Both keys share one unit and one format, so the entering and the leaving air stay comparable.
 */
export function moistureCell({ globalVars }: EngineState): MoistureCell {
  const chosen = globalVars.airMoistureIndicators;
  // Anything but DP or RH, a missing choice included, falls back to the wet bulb.
  const label = chosen === 'DP' || chosen === 'RH' ? chosen : 'WB';
  const [entering, leaving] = MOISTURE[label];
  // A relative humidity is a percentage, so it takes neither the user's temperature unit nor a
  // temperature format.
  return label === 'RH'
    ? { label, unit: '%', entering, leaving, format: '1' }
    : { label, unit: unitTexts(globalVars.units).T, entering, leaving, format: 'temperature1' };
}

const LEAF = '<div class="img-icon"><img src="assets/img/zv-leaf-green.png" width="17" alt=""></div>';

/** The texts of the user's units, escaped: stored settings may hold a text that this version doesn't know. */
function unitTexts(units: UnitSettings) {
  // Escaping comes before the subscript is put into a unit ending in H2O; the other way round, the
  // added tags would be escaped too. Differences get K where temperatures are in °C, but keep °F
  // otherwise.
  const { temperature, static_pressure_units: water, airflow_units: air } = units;
  const T = `&deg;${escapeMarkup(temperature)}`;
  // Only this known unit gets a superscript of our own; any other text is escaped. Airflows not in
  // SCFM are then marked with "(S)".
  const airflow = air === 'm3/h' ? 'm<sup>3</sup>/h' : escapeMarkup(air);
  return {
    T,
    TD: temperature === 'C' ? 'K' : T,
    P: escapeMarkup(units.pressurece_units),
    S: escapeMarkup(water).replace(/H2O$/, 'H<sub>2</sub>O'),
    A: air === 'SCFM' ? airflow : `${airflow} (S)`,
    C: escapeMarkup(capacityUnit(units)),
    FE: `W/${airflow}`,
    plainFE: `W/${escapeMarkup(air)}`,
  };
}

/**
 * Two ratings are shown by a sign: SEER gets an "approximately equal" sign before it, and Energy
 * Stars becomes a star. Any other text is escaped.
 */
function ratingLabel(rating: UnitSettings['energy_ratings_units']): string {
  if (rating === 'SEER') return '\u2248 SEER';
  return rating === 'Energy Stars' ? '\u2605' : escapeMarkup(rating);
}

/** Without gauges, superheat cannot be read, and a fixed device is judged by the approach. */
const isPressurelessFixed = (engine: EngineState): boolean =>
  isNonInvasive(engine.mode) &&
  !hasReading(gaugePressure(engine, 'evaporator')) &&
  !hasReading(gaugePressure(engine, 'condenser')) &&
  isFixedDevice(engine.metering_device);

/** While the gas meter is clocked, the manifold pressure is taken before and after the adjustment. */
export function manifoldKey(engine: EngineState): HeatingKey {
  // The stage is asked first, so low fire has its own key whatever has been captured.
  const { data_heating: data, active_heating_stage_or_cell: stage } = engine;
  if (stage === '_low_fire') return 'pressure_manifold_low_fire';
  // Three steps follow: until the first capture the key is the "before" one, after it the plain
  // one, and after the second capture the "after" one.
  if (!data.pressure_manifold_before_captured) return 'pressure_manifold_before';
  return data.pressure_manifold_after_captured ? 'pressure_manifold_after' : 'pressure_manifold';
}

/** The kind of furnace or boiler, such as "80+". */
export const heatClass = ({ globalVars }: EngineState): string | undefined =>
  globalVars.equipmentOf()?.heat_type?.slice(0, 3);

type Texts = ReturnType<typeof unitTexts>;
/**
 * The tuple type holds a view to exactly four cells; a fifth or a missing one does not compile.
 */
type View = (engine: EngineState, texts: Texts) => FourCells;

/**
 * 'icon' is a marker in place of a data key; a dial shows no reading for it.
 */
const icon = (type = 'icon', format: CellFactor['format'] = 'icon'): CellFactor => cell(type, 'icon', 'icon', format);

/**
 * This and the next two are differences between temperatures, hence the TD unit and the
 * differential format. With the plain temperature format, a change to °C would also subtract the
 * 32 degrees of offset.
 */
const approach = ({ TD }: Texts): CellFactor => cell('Approach', TD, 'approach', 'temperature_differential1');
const superheat = ({ TD }: Texts): CellFactor => cell('Superheat', TD, 'superheat', 'temperature_differential1');
const subcooling = ({ TD }: Texts): CellFactor => cell('Subcooling', TD, 'subcooling', 'temperature_differential1');
const liquidLine = ({ T }: Texts): CellFactor => cell('Liquid Line', T, 'temperature_liquid_line', 'temperature1');
const staticPressure = ({ S }: Texts): CellFactor =>
  cell('TESP', S, 'pressure_static_total_external', 'pressurestatic2');

/** The measured airflow, or else the estimated one. */
const airflowKey = ({ data }: EngineState): DataKey | undefined =>
  (['airflow', 'airflow_estimated'] as const).find((key) => nonZero(data[key]) !== undefined);

const VIEWS = {
  // Return air fills the first two cells and supply air the last two, with the dry bulbs on the
  // outside.
  indoor: (engine, { T }) => {
    const { label, unit, entering, leaving, format } = moistureCell(engine);
    return [
      cell('Return DB', T, 'temperature_entering_dry_bulb', 'temperature1'),
      cell(`Return ${label}`, unit, entering, format),
      cell(`Supply ${label}`, unit, leaving, format),
      cell('Supply DB', T, 'temperature_leaving_dry_bulb', 'temperature1'),
    ];
  },
  // In refrigeration, the temperature differences of the two coils replace airflow and temperature
  // split. Otherwise the airflow cell takes the estimate when the measured value is 0 or missing;
  // with neither it has no key and shows no reading.
  indoor2: (engine, { TD, A }) => {
    const refrigeration = engine.mode === 'Refrigeration';
    // Follows the unit of capacity: kWh leads to kJ/kg, everything else to Btu/lb.
    const enthalpyUnit = engine.globalVars.units.capacity_units === 'kWh' ? 'kJ/kg' : 'Btu/lb';
    return [
      cell('&Delta; Enthalpy', enthalpyUnit, 'enthalpy_delta', 'enthalpy2'),
      refrigeration
        ? cell('EVAP TD', TD, 'temperature_difference_evaporator', 'temperature_differential1')
        : cell('Airflow', A, airflowKey(engine), 'airflow0'),
      refrigeration
        ? cell('COND TD', TD, 'temperature_difference_condenser', 'temperature_differential1')
        : cell('&Delta; Temp. Split', TD, 'temperature_split', 'temperature_differential1'),
      icon(),
    ];
  },
  // The last cell and the second one of `outdoor2` trade places, so the two views together show
  // both approach and liquid line. A gauge reading of 0 counts as present: with
  // `pressure_condenser` at 0, a piston in a non-invasive mode gets the liquid line here.
  outdoor: (engine, texts) => [
    cell('Suction Line', texts.T, 'temperature_suction_line_condenser', 'temperature1'),
    superheat(texts),
    subcooling(texts),
    isPressurelessFixed(engine) ? approach(texts) : liquidLine(texts),
  ],
  outdoor2: (engine, texts) => {
    // Must be the same test as in `outdoor`, or one of the two quantities would appear twice and
    // the other not at all. It also keeps the discharge line in a heat pump that is heating
    // without gauges.
    const pressureless = isPressurelessFixed(engine);
    return [
      cell('OUTDOOR AIR', texts.T, 'temperature_outdoor_dry_bulb', 'temperature1'),
      pressureless ? liquidLine(texts) : approach(texts),
      cell('Comp. Ratio', ':', 'compression_ratio', '2'),
      isHeatPumpHeating(engine.mode) && !pressureless
        ? cell('Vapor Line', texts.T, 'temperature_vapor_line', 'temperature1')
        : cell('Discharge Line', texts.T, 'temperature_discharge_line', 'temperature1'),
    ];
  },
  performance: (_, { C }) => [
    cell('Total', C, 'capacity_total', 'capacity2'),
    cell('Sensible', C, 'capacity_sensible', 'capacity2'),
    cell('Latent', C, 'capacity_latent', 'capacity2'),
    cell('SHR', 'S:T', 'sensible_heat_ratio', '2'),
  ],
  performance2: ({ mode, globalVars: { units } }, texts) => {
    const refrigeration = mode === 'Refrigeration';
    const cop = cell('COP', LEAF, 'cop', '2');
    // Refrigeration shows the airflow unit as plain text, such as W/m3/h; other modes use the one
    // with a superscript.
    const fan = cell('Fan Efficacy', refrigeration ? texts.plainFE : texts.FE, 'power_fan_draw_ahu', 'ratioEfficacy2');
    // Heating with a heat pump is shown by COP and power instead of the efficiency and the
    // seasonal rating, so this return comes before those are built.
    if (isHeatPumpHeating(mode)) return [cop, cell('POWER', 'W', 'power_total', '0'), staticPressure(texts), fan];
    return [
      cell(escapeMarkup(units.efficiency_units), LEAF, 'efficiency', 'efficiency1'),
      cell(ratingLabel(units.energy_ratings_units), LEAF, 'efficiency_seasonal', 'energy_ratings_guage1'),
      refrigeration ? cop : staticPressure(texts),
      fan,
    ];
  },
  environment: () => [
    cell('Outdoor Air', 'icon', 'temperature_outdoor_dry_bulb', 'temperature'),
    icon('icon', '1'),
    icon('icon', '1'),
    icon('icon', '1'),
  ],
  charge_airflow: (engine, texts) => {
    // A fixed device does not regulate the superheat, so the approach takes its cell and
    // subcooling always stands third.
    const fixed = isFixedDevice(engine.metering_device);
    return [
      cell('Low Pressure', texts.P, 'pressure_evaporator', 'pressure'),
      fixed ? approach(texts) : superheat(texts),
      fixed || engine.showChargeAirflowApproach ? subcooling(texts) : approach(texts),
      cell('High Pressure', texts.P, 'pressure_condenser', 'pressure'),
    ];
  },
  combustion: ({ active_heating_stage_or_cell: stage }, { T }) => [
    cell('CO', 'ppm', stageKey('co', stage), '0'),
    cell('Excess Air', '%', stageKey('excess_air', stage), '1'),
    cell('Comb. Air', T, stageKey('temperature_air', stage), 'temperature1'),
    cell('Stack', T, stageKey('temperature_stack', stage), 'temperature1'),
  ],
  // The outer two cells are icons with labels of their own and name no reading; only the O2 and
  // CO2 keys depend on the stage.
  combustion2: ({ active_heating_stage_or_cell: stage }) => [
    icon('Dew Point', '1'),
    cell('O2', '%', stageKey('o2', stage), '1'),
    cell('CO2', '%', stageKey('co2', stage), '1'),
    icon('Outdoor Air', 'temperature'),
  ],
  input: (engine, { S, C }) => [
    icon('Manifold<br>Pressure Target'),
    cell('Manifold<br>Pressure', S, manifoldKey(engine), 'pressurestatic2'),
    cell('Gas Input', C, stageKey('gas_input', engine.active_heating_stage_or_cell), 'capacity0'),
    icon('Rated Input'),
  ],
  t_p: ({ active_heating_stage_or_cell: stage }, { T, TD, A }) => {
    // The four keys are built from the result of this check, whereas the combustion cells use the
    // stage as it stands.
    const fire = checkForLowFire(stage);
    return [
      cell('Supply', T, stageKey('temperature_supply', fire), 'temperature1'),
      cell('Return', T, stageKey('temperature_return', fire), 'temperature1'),
      cell('Temp Rise', TD, stageKey('temperature_rise', fire), 'temperature_differential1'),
      cell('Airflow', A, stageKey('airflow', fire), 'airflow0'),
    ];
  },
  t_p2: (engine, { S }) => {
    const fire = checkForLowFire(engine.active_heating_stage_or_cell);
    // "90+ Boiler" gives "90+" and shows manifold pressure and induced draft; "80+" shows draft
    // and induced draft. Anything else, including equipment without a heat type, shows draft and
    // CAZ.
    const heat = heatClass(engine);
    return [
      cell('Inlet', S, 'pressure_fuel', 'pressurestatic3'),
      heat === '90+'
        ? cell('Manifold<br>Pressure', S, manifoldKey(engine), 'pressurestatic2')
        : cell('Draft', S, stageKey('draft', fire), 'pressurestatic3'),
      heat === '90+' || heat === '80+'
        ? cell('Ind. Draft', S, stageKey('draft_induced', fire), 'pressurestatic3')
        : cell('CAZ', 'Pa', stageKey('pressure_caz', fire), '1'),
      cell('TESP', S, stageKey('pressure_static_total_external', fire), 'pressurestatic3'),
    ];
  },
  // Shows efficiencies and gas input and output, with the stage unchanged in each key.
  electrical: ({ active_heating_stage_or_cell: stage }, { C }) => [
    cell('Eff. Net', '%', stageKey('efficiency_ncv', stage), '1'),
    cell('Eff. Gross', '%', stageKey('efficiency_gcv', stage), '1'),
    cell('Input', C, stageKey('gas_input', stage), 'capacity0'),
    cell('Output', C, stageKey('gas_output', stage), 'capacity0'),
  ],
} satisfies Record<string, View>;

/**
 * Looks at own keys only; with `in`, an inherited name such as "toString" would pass as a view.
 */
const isView = (view: string): view is keyof typeof VIEWS => Object.hasOwn(VIEWS, view);

/** What the four bottom cells of a view show; nothing in a view that has none. */
export function cellsOf(engine: EngineState, view: string): FourCells {
  // Four empty cells rather than none, so a caller can take all four positions without a check.
  if (!isView(view)) return [{}, {}, {}, {}];
  // The views declare different parameters; the common type lets them all be called in one way.
  const cells: View = VIEWS[view];
  // The unit texts are made anew at each call, so changed settings show from the next call on.
  return cells(engine, unitTexts(engine.globalVars.units));
}
