/*
 * Decides which quantity, labels and explanation the bottom cells of the air and performance views
 * carry. A cell is either a finished row or a function that chooses one from the engine's present
 * state, so choices that depend on mode, units or readings must stay functions. Rows hold data
 * keys and not the readings themselves. Two modes are consulted: the titles of entering air follow
 * globalVars.mode, the other choices engine.mode, so a change of mode has to reach both.
 */
import { nonZero } from '../../../../providers/engine/formulas/amounts';
import { isHeatPumpHeating } from '../../../../providers/engine/state/mode-and-device';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import {
  CALCULATED,
  cooling,
  DESIGN,
  GENERAL_RANGE,
  NO_TARGET,
  NORMALIZED,
  type CoolingRow,
  type ViewRows,
} from './card-row';
import * as air from './texts/air-side';
import * as performance from './texts/performance';

type Moisture = 'WB' | 'DP' | 'RH';
const MOISTURE_NAMES: Record<Moisture, string> = { WB: 'Wet Bulb', DP: 'Dew Point', RH: 'Relative Humidity' };
/**
 * Looks at own properties only, so an inherited name such as 'toString' is no moisture indicator
 * either.
 */
const isMoisture = (chosen: string): chosen is Moisture => Object.hasOwn(MOISTURE_NAMES, chosen);

/** A refrigerated case has no return duct. */
const entering = ({ globalVars }: RAVAzedavo, [inCase, inDuct]: [string, string], quantity: string): string =>
  `${globalVars.mode === 'Refrigeration' ? inCase : inDuct} ${quantity}`;

export const SUPPLY_DRY_BULB = cooling(
  'Supply Air Dry Bulb',
  'temperature_leaving_dry_bulb',
  'temperature',
  air.SUPPLY_DRY_BULB,
  CALCULATED,
);

const GENERAL = { targetLabel: GENERAL_RANGE, rangeLabel: GENERAL_RANGE };

export const INDOOR_ROWS: ViewRows = {
  bottom1: (engine) =>
    cooling(
      entering(engine, ['Case Temp', 'Return Air'], 'Dry Bulb'),
      'temperature_entering_dry_bulb',
      'temperature',
      air.RETURN_DRY_BULB,
      DESIGN,
    ),
  bottom2: (engine) => {
    const { airMoistureIndicators: chosen } = engine.globalVars;
    // Any other setting, such as 'other', gives the cell no row. The check also narrows the type,
    // which lets the switch cover all cases without a default.
    if (!isMoisture(chosen)) return undefined;
    const title = entering(engine, ['Case', 'Return Air'], MOISTURE_NAMES[chosen]);
    switch (chosen) {
      case 'WB':
        return cooling(title, 'temperature_entering_wet_bulb', 'temperature', air.RETURN_WET_BULB, DESIGN);
      case 'DP':
        return cooling(title, 'dew_point_entering', 'temperature', air.INDOOR, DESIGN);
      case 'RH':
        return cooling(title, 'relative_humidity_entering', 'percent', air.INDOOR, DESIGN);
    }
  },
  bottom3: ({ globalVars: { airMoistureIndicators: chosen } }) => {
    if (!isMoisture(chosen)) return undefined;
    const title = `Supply Air ${MOISTURE_NAMES[chosen]}`;
    switch (chosen) {
      case 'WB':
        return cooling(title, 'temperature_leaving_wet_bulb', 'temperature', air.INDOOR, CALCULATED);
      case 'DP':
        return cooling(title, 'dew_point_leaving', 'temperature', air.INDOOR, DESIGN);
      case 'RH':
        return cooling(title, 'relative_humidity_leaving', 'percent', air.INDOOR, DESIGN);
    }
  },
  bottom4: SUPPLY_DRY_BULB,
};

/**
 * A reading of 0 counts as not measured: with airflow 0 the row reads airflow_estimated. The title
 * stays the same, so only the key tells which of the two is shown.
 */
const airflow = ({ data }: RAVAzedavo): CoolingRow =>
  cooling(
    'Airflow',
    nonZero(data.airflow) === undefined ? 'airflow_estimated' : 'airflow',
    'airflow',
    air.AIRFLOW,
    DESIGN,
  );

/**
 * Pairs a calculated target with an allowable range, which none of the shared label pairs does.
 */
const SPLIT = cooling('Temperature Split', 'temperature_split', 'temperature_differential', air.SPLIT, {
  targetLabel: 'Calculated Target',
  rangeLabel: 'Allowable Range',
});

export const INDOOR2_ROWS: ViewRows = {
  bottom1: cooling('&Delta; Enthalpy', 'enthalpy_delta', 'enthalpy', air.ENTHALPY, DESIGN),
  // Refrigeration gives this cell and the next to the temperature differences of the coils;
  // airflow and split then remain reachable through CASE_ROWS.
  bottom2: (engine) =>
    engine.mode === 'Refrigeration'
      ? cooling(
          'Evaporator TD',
          'temperature_difference_evaporator',
          'temperature_differential',
          air.EVAPORATOR_TD,
          DESIGN,
        )
      : airflow(engine),
  bottom3: ({ mode }) =>
    mode === 'Refrigeration'
      ? cooling(
          'Condenser TD',
          'temperature_difference_condenser',
          'temperature_differential',
          air.CONDENSER_TD,
          DESIGN,
        )
      : SPLIT,
  // A negative amount means that water is added: -2.5 is titled Humidification and gets its own
  // display kind. 0 stays Dehumidification, and so does a missing value, because Number(undefined)
  // is NaN and not below 0.
  bottom4: ({ data }) =>
    Number(data.dehumidification) < 0
      ? cooling('Humidification', 'dehumidification', 'lbs_per_hour_h', air.HUMIDIFICATION, NO_TARGET)
      : cooling('Dehumidification', 'dehumidification', 'lbs_per_hour', air.DEHUMIDIFICATION, NO_TARGET),
};

export const PERFORMANCE_ROWS: ViewRows = {
  bottom1: cooling('Total Capacity', 'capacity_total', 'capacity', performance.TOTAL_CAPACITY, NORMALIZED),
  bottom2: cooling('Sensible Capacity', 'capacity_sensible', 'capacity', performance.SENSIBLE_CAPACITY, NORMALIZED),
  bottom3: cooling('Latent Capacity', 'capacity_latent', 'capacity', performance.LATENT_CAPACITY, NORMALIZED),
  // Key and title are the same in both modes; only the explanation changes.
  bottom4: ({ mode }) =>
    cooling(
      'Sensible Heat Ratio',
      'sensible_heat_ratio',
      '2',
      mode === 'Refrigeration' ? performance.HEAT_RATIO_OF_BOX : performance.HEAT_RATIO,
      NORMALIZED,
    ),
};

const STATIC_PRESSURE = cooling('TESP', 'pressure_static_total_external', 'pressurestatic', performance.TESP, {
  ...DESIGN,
  article: '/static-pressure-why-measure-it/',
});
const COP = cooling('COP', 'cop', '2', performance.COP, DESIGN);

export const PERFORMANCE2_ROWS: ViewRows = {
  // The title is the user's efficiency unit, so it has to be read at each call.
  bottom1: ({ mode, globalVars }) =>
    isHeatPumpHeating(mode)
      ? COP
      : cooling(globalVars.units.efficiency_units, 'efficiency', 'efficiency1', performance.EER, GENERAL),
  // The kind '0' names no unit, so the row brings its own W.
  bottom2: ({ mode, globalVars }) =>
    isHeatPumpHeating(mode)
      ? cooling('Power', 'power_total', '0', performance.POWER, { ...DESIGN, unit: () => 'W' })
      : cooling(
          globalVars.units.energy_ratings_units,
          'efficiency_seasonal',
          'energy_ratings_guage1',
          performance.SEER,
          GENERAL,
        ),
  // In refrigeration COP takes the place of the static pressure, which CASE_ROWS still offers.
  bottom3: ({ mode }) => (mode === 'Refrigeration' ? COP : STATIC_PRESSURE),
  bottom4: cooling('Fan Efficacy', 'power_fan_draw_ahu', 'ratioEfficacy', performance.FAN_EFFICACY, {
    ...DESIGN,
    article: '/fan-blower-efficacy/',
  }),
};

/** What the cells of a refrigerated case leave out, and its diagnostics still judge. */
export const CASE_ROWS: ViewRows = {
  ...INDOOR2_ROWS,
  bottom1: COP,
  bottom2: airflow,
  bottom3: SPLIT,
  bottom4: STATIC_PRESSURE,
};
