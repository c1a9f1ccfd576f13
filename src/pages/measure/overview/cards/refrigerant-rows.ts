/*
 * Describes the cells of the refrigerant side and of the surroundings. Rows that never vary are
 * constants; those whose labels, text or quantity depend on mode, metering device, refrigerant or
 * gauges are functions of the engine. The liquid line and the approach compete for the same
 * places, and `hasPressuresOrValve` decides which of them the outdoor view shows. Because both
 * outdoor views ask it, they have to be changed together.
 */
import { nonZero } from '../../../../providers/engine/formulas/amounts';
import {
  gaugePressure,
  isAdjustingDevice,
  isFixedDevice,
  isHeatPumpHeating,
} from '../../../../providers/engine/state/mode-and-device';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { CALCULATED, cooling, DESIGN, type CoolingRow, type ViewRows } from './card-row';
import * as texts from './texts/refrigerant-side';

/** A refrigerant with glide boils and condenses over a range: the target is its middle. */
const saturationTarget = ({ refrigerant }: RAVAzedavo) => ({
  ...DESIGN,
  targetLabel: refrigerant.t_to_p_dew ? 'Design Target (Center of Glide)' : 'Design Target',
});

/**
 * A function of the units, so the card follows the gauge unit that is set when it opens.
 */
const IN_GAUGE_UNIT: Partial<CoolingRow> = { unit: ({ pressurece_units }) => pressurece_units };

/**
 * The pressure is the main figure and the saturation temperature the second. Naming `second` also
 * makes `detailCard` assign the card to the outdoor view.
 */
export const evaporatorSaturation = (engine: RAVAzedavo): CoolingRow =>
  cooling('Evaporator Saturation', 'pressure_evaporator', 'pressure', texts.EVAPORATOR, {
    ...IN_GAUGE_UNIT,
    ...saturationTarget(engine),
    second: 'temperature_saturation_evaporator',
  });

export const condenserSaturation = (engine: RAVAzedavo): CoolingRow =>
  cooling('Condenser Saturation', 'pressure_condenser', 'pressure', texts.CONDENSER, {
    ...IN_GAUGE_UNIT,
    ...saturationTarget(engine),
    second: 'temperature_saturation_condenser',
  });

/**
 * An adjusting device is held to a design target. Any other device has a calculated one, which can
 * be absent, so the row also carries the sentence that explains the gap; heating has its own,
 * because there is none to wait for.
 */
export const superheat = (engine: RAVAzedavo): CoolingRow =>
  cooling('Superheat', 'superheat', 'temperature_differential', texts.SUPERHEAT, {
    article: '/what-should-my-superheat-be/',
    ...(isAdjustingDevice(engine.metering_device)
      ? DESIGN
      : {
          ...CALCULATED,
          missingTarget: isHeatPumpHeating(engine.mode)
            ? 'In heating, a fixed metering device has no superheat target.'
            : 'Target not calculated. Make sure outdoor air temperature and return air wet bulb temperature are present.',
        }),
  });

/**
 * Without an adjusting device the figure in the middle of the band is no goal, and the label says
 * so; the wider name for the range fits that too.
 */
export const subcooling = (engine: RAVAzedavo): CoolingRow =>
  cooling('Subcooling', 'subcooling', 'temperature_differential', texts.SUBCOOLING, {
    article: '/what-should-my-subcooling-be/',
    ...(isAdjustingDevice(engine.metering_device)
      ? { targetLabel: 'Design Target', rangeLabel: 'Ideal Range' }
      : { targetLabel: 'Center of Range (no target)', rangeLabel: 'Allowable Range' }),
  });

/**
 * One constant for three views, so the cell reads the same wherever it turns up.
 */
const LIQUID_LINE = cooling(
  'Liquid Line Temp.',
  'temperature_liquid_line',
  'temperature',
  texts.LIQUID_LINE,
  CALCULATED,
);
/**
 * Both approach rows read the same key. This one explains the charge, the next one the condenser,
 * and only the latter links to an article.
 */
export const APPROACH = cooling('Approach', 'approach', 'temperature_differential', texts.APPROACH_OF_CHARGE, DESIGN);
const APPROACH_OF_CONDENSER = cooling('Approach', 'approach', 'temperature_differential', texts.APPROACH_OF_CONDENSER, {
  ...DESIGN,
  article: '/approach-method-charging-condenser-efficiency/',
});

/** With a fixed device and no gauges, the liquid line and the approach change places. */
export const hasPressuresOrValve = (
  engine: Pick<RAVAzedavo, 'data' | 'metering_device'> & Partial<Pick<RAVAzedavo, 'circuit_number'>>,
): boolean =>
  nonZero(gaugePressure(engine, 'evaporator')) !== undefined ||
  nonZero(gaugePressure(engine, 'condenser')) !== undefined ||
  !isFixedDevice(engine.metering_device);

export const OUTDOOR_ROWS: ViewRows = {
  bottom1: cooling(
    'Suction Line Temp.',
    'temperature_suction_line_condenser',
    'temperature',
    texts.SUCTION_LINE,
    CALCULATED,
  ),
  bottom2: superheat,
  bottom3: subcooling,
  // One gauge pressure, or a device that is not fixed, is enough for the liquid line. A piston
  // without gauges shows the approach here.
  bottom4: (engine) => (hasPressuresOrValve(engine) ? LIQUID_LINE : APPROACH),
};

/** What the cells of a heat pump without gauges leave out, and its diagnostics still judge. */
export const LINE_ROWS: ViewRows = { ...OUTDOOR_ROWS, bottom4: LIQUID_LINE };

export const OUTDOOR2_ROWS: ViewRows = {
  bottom1: cooling('Outdoor Air', 'temperature_outdoor_dry_bulb', 'temperature', texts.OUTDOOR_AIR, DESIGN),
  // Mirrors the fourth cell of the outdoor view: a piston without gauges finds the liquid line
  // here while cooling. In heating this cell keeps the approach, so both views then show the
  // approach and neither the liquid line, which is why `LINE_ROWS` names it outright.
  bottom2: (engine) =>
    hasPressuresOrValve(engine) || isHeatPumpHeating(engine.mode) ? APPROACH_OF_CONDENSER : LIQUID_LINE,
  bottom3: cooling('Compression Ratio', 'compression_ratio', '2', texts.COMPRESSION_RATIO, {
    targetLabel: 'Ideal Value',
    rangeLabel: 'Ideal Range',
    article: '/compression-ratio-matters/',
  }),
  // The whole row changes with the mode, key included: heating reads the vapor line, the other
  // modes the discharge line. The "less than" sign belongs to the discharge line alone.
  bottom4: ({ mode }) =>
    isHeatPumpHeating(mode)
      ? cooling('Vapor Line Temp.', 'temperature_vapor_line', 'temperature', texts.VAPOR_LINE, {
          targetLabel: 'Design Target',
          rangeLabel: 'Ideal Range',
        })
      : cooling('Discharge Line Temp.', 'temperature_discharge_line', 'temperature', texts.DISCHARGE_LINE, {
          targetLabel: 'Design Target',
          rangeLabel: 'Ideal Range',
          lessThan: '< ',
          article: '/why-discharge-line-temperature-is-a-useful-reading/',
        }),
};

/**
 * The first two cells read the weather station, the last two the engine's own data. All have an
 * empty target label, which keeps the default caption "Target" off the card.
 */
export const ENVIRONMENT_ROWS: ViewRows = {
  bottom1: {
    source: 'weather',
    title: 'Outdoor Temperature',
    key: 'temperature',
    kind: 'temperature',
    text: texts.STATION_TEMPERATURE,
    targetLabel: '',
  },
  bottom2: {
    source: 'weather',
    title: 'Outdoor RH%',
    key: 'humidity',
    kind: 'percentage',
    text: texts.STATION_HUMIDITY,
    targetLabel: '',
  },
  bottom3: cooling('Atmospheric Pressure', 'pressure_atmospheric', 'pressure_atmospheric', texts.ATMOSPHERE, {
    targetLabel: '',
  }),
  bottom4: cooling('Elevation', 'elevation', 'elevation', texts.ELEVATION, {
    targetLabel: '',
    // Elevation has no unit setting of its own here: the temperature unit decides, "C" for metres
    // and anything else for feet.
    unit: ({ temperature }) => (temperature === 'C' ? 'm' : 'ft'),
  }),
};
