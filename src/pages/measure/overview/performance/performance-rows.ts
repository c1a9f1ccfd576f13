/*
 * Builds the titled groups of label and text that make up the list of performance values.
 * `performanceGroups` takes its readings from a finished test or else from the live engine,
 * compares capacities with their targets through `compareSizes`, and sends the figures through the
 * engine's formatter. The mode then shapes the rows: a heat pump that heats loses the moisture and
 * bypass rows and shows COP instead of the efficiency ratings, and refrigeration shows no design
 * airflow. Nothing is stored, so each call reflects the state at that moment.
 */
import { hasReading, isEntered } from '../../../../providers/engine/formulas/presence';
import type { DisplayKind } from '../../../../providers/engine/units/prettify-data';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { Reading } from '../../../../providers/engine/state/keys';
import { fromNonZero, nonZero, readingOf } from '../../../../providers/engine/formulas/amounts';
import { isHeatPumpHeating } from '../../../../providers/engine/state/mode-and-device';
import { compareSizes } from '../../../../providers/engine/targets/compare-sizes';
import { knownTonnage } from '../../../../providers/global-vars/record-defaults';

interface PerformanceRow {
  /**
   * The page tracks rows by this text, so it should differ from the other labels of its group.
   */
  label: string;
  /** May hold markup, such as a second line in small type. */
  value: string;
  /**
   * Set only on the rows that show a target.
   */
  icon?: string;
}

export interface PerformanceGroup {
  /**
   * The page tracks groups by title, so two groups must not share one.
   */
  title: string;
  rows: PerformanceRow[];
}

/** What a test keeps: the engine's own, or that of a finished one. */
export type OfTest = Pick<RAVAzedavo, 'data' | 'targets'> &
  Partial<Pick<RAVAzedavo, 'tonnage_nominal' | 'capacity_nominal' | 'airflow_nominal'>>;

type Capacity = 'capacity_total' | 'capacity_sensible' | 'capacity_latent';

/** Btu/h of a ton */
const TON = 12_000;

const row = (label: string, value: string, icon?: string): PerformanceRow => ({ label, value, icon });

/**
 * What the engine has worked out for the system. `finished` stands in for the live readings; the ratings and the mode
 * are always the engine's.
 */
export function performanceGroups(engine: RAVAzedavo, finished?: OfTest): PerformanceGroup[] {
  // The choice is made for all five fields at once. A finished test that lacks a nominal size
  // leaves it undefined; the live engine's size does not fill the gap.
  const { data, targets, tonnage_nominal, capacity_nominal, airflow_nominal } = finished ?? engine;
  const heats = isHeatPumpHeating(engine.mode);
  const { airflow_rated, capacity_rated } = engine;
  // Mixes two sources on purpose of the signature: sizes and readings may come from the finished
  // test, while both ratings are the engine's.
  const { shareOf, targetOf } = compareSizes({ tonnage_nominal, airflow_rated, capacity_rated, data, targets }, heats);
  const show = (value: unknown, kind: DisplayKind): string => engine.prettifyData(value, kind);

  const capacity = (btuh: unknown): string => {
    // A missing amount stays undefined and is not divided, so the formatter sees a missing value
    // instead of NaN. An amount of 36,000 gives 3 tons beside its Btu/h.
    const amount = readingOf(btuh as string | number | undefined);
    return `${show(amount === undefined ? undefined : amount / TON, 'tonnage')} / ${show(amount, 'capacity')}`;
  };
  const showPercentFromTargetOnPeformance = (key: Capacity): string =>
    `<br><small>(${engine.prettifyData(shareOf(key), 'percent', true)} Normalized)</small>`;
  // Measured value and share use the same key, which keeps the percentage tied to the figure that
  // it follows.
  const measuredCapacity = (label: string, key: Capacity): PerformanceRow =>
    row(label, capacity(data[key]) + showPercentFromTargetOnPeformance(key));

  // A rating takes the place of the nominal size. The nominal row shows its tons and its capacity
  // as two separate fields, without working one out from the other.
  const rated = isEntered(engine.capacity_rated);
  const capacities = [
    rated
      ? row('Rated:', capacity(engine.capacity_rated))
      : row('Nominal:', `${show(tonnage_nominal, 'tonnage')} / ${show(capacity_nominal, 'capacity')}`),
    row('Target:', capacity(targetOf('capacity_total')), 'zv-target'),
    measuredCapacity('Total:', 'capacity_total'),
    measuredCapacity('Sensible:', 'capacity_sensible'),
    measuredCapacity('Latent:', 'capacity_latent'),
    row('Sensible Heat Ratio:', show(data.sensible_heat_ratio, 'ratio')),
  ];

  // An assumed ton says nothing about an airflow that was measured.
  const size = isEntered(data.airflow) ? knownTonnage(tonnage_nominal) : tonnage_nominal;
  // Needs both factors: 400 per ton and 2.5 tons give 1,000, while a missing one leaves the
  // airflow missing.
  const nominalAirflow = fromNonZero([airflow_nominal, size], (perTon, tons) => perTon * tons);
  // Nobody is asked for that of a cold box: what the engine holds is an air conditioner's.
  const isBox = engine.mode === 'Refrigeration';
  // The box is tested in both branches. Even with a rating entered it falls through to the nominal
  // row, whose figure is then withheld.
  const designAirflow =
    isEntered(engine.airflow_rated) && !isBox
      ? row('Design Airflow (Rated):', show(engine.airflow_rated, 'airflow'))
      : row('Design Airflow (Nominal):', show(isBox ? undefined : nominalAirflow, 'airflow'));

  // The extra filters pass two tests. The live engine must have that many grills, a count that is
  // skipped for a finished test because the grills belong to the live system. In both cases the
  // filter also needs a reading, so its row may be absent although the grill exists.
  const air = [
    designAirflow,
    row('Estimated Airflow:', show(data.airflow_estimated, 'airflow')),
    row('Estimated Actual Airflow:', show(data.airflow_estimated_actual, 'airflow_actual')),
    row('Measured Airflow:', show(nonZero(data.airflow), 'airflow')),
    row('Temperature Split:', show(data.temperature_split, 'temperature_differential')),
    row('Target Temperature Split:', show(targets.temperature_split, 'temperature_differential'), 'zv-target'),
    ...(heats ? [] : moistureRows(data, show)),
    row('Return Filter Face Velocity:', show(data.velocity_face_filter1, 'ft_per_minute')),
    ...([2, 3, 4] as const)
      .filter((filter) => finished || engine.grills.length >= filter)
      .filter((filter) => isEntered(data[`velocity_face_filter${filter}`]))
      .map((filter) =>
        row(`Return ${filter} Filter Face Velocity:`, show(data[`velocity_face_filter${filter}`], 'ft_per_minute')),
      ),
  ];

  // Outside heat pump heating the labels themselves come from the unit settings, so their wording
  // changes with the user's choice.
  const efficiency = [
    ...(heats
      ? [row('COP:', show(data.cop, 'ratio')), row('Power (Total):', show(nonZero(data.power_total), 'power'))]
      : [
          row(`${engine.globalVars.units.efficiency_units}:`, show(data.efficiency, 'efficiency1')),
          row(
            `Approx. ${engine.globalVars.units.energy_ratings_units}:`,
            show(data.efficiency_seasonal, 'energy_ratings_guage1'),
          ),
        ]),
    row('Fan Efficacy:', show(data.power_fan_draw_ahu, 'ratioEfficacy')),
  ];

  // Only the bypass factor depends on the mode; the other rows stay, and a missing reading shows
  // through the formatter.
  const additional = [
    ...(heats ? [] : [row('Bypass Factor:', show(data.bypass_factor, 'ratio'))]),
    row('Return Enthalpy:', show(data.enthalpy_entering, 'enthalpy_of_air')),
    row('Supply Enthalpy:', show(data.enthalpy_leaving, 'enthalpy_of_air')),
    row('Enthalpy Difference:', show(data.enthalpy_delta, 'enthalpy')),
    row('Return Dew Point:', show(data.dew_point_entering, 'temperature')),
    row('Supply Dew Point:', show(data.dew_point_leaving, 'temperature')),
    row('Return Density:', show(data.density_entering, 'density')),
    row('Supply Density:', show(data.density_leaving, 'density')),
  ];

  // The verdict belongs to the live readings.
  const stability = row(
    'System Stability:',
    isEntered(engine.diagnostics.system_wide.stability) ? 'Unstable' : 'Stable',
  );
  // The group order here is the order on the page. Stability leads, but only for live readings on
  // an engine that can run the check; any entered stability value reads as 'Unstable'.
  return [
    ...(engine.canRunStability && !finished ? [{ title: 'Stability', rows: [stability] }] : []),
    { title: 'Capacity', rows: capacities },
    { title: 'Airflow & Air', rows: air },
    { title: 'Efficiency', rows: efficiency },
    { title: 'Additional Values', rows: additional },
  ];
}

/** -1, 0 or 1; not a number for a missing value. */
const checkSign = (value: Reading): number => (hasReading(value) ? Math.sign(Number(value)) : NaN);

/** Water taken from the air; a negative figure is water that the air has gained. */
function moistureRows(data: OfTest['data'], show: (value: unknown, kind: DisplayKind) => string): PerformanceRow[] {
  // A missing reading gives NaN, which never equals -1, so the row keeps the label
  // 'Dehumidification:'. A reading of -1.24 changes both the label and the display kind.
  const humidifies = checkSign(data.dehumidification) === -1;
  // The second row gives the alternative figure in gallons and picks its kind from its own sign,
  // not from that of the first.
  return [
    row(
      humidifies ? 'Humidification:' : 'Dehumidification:',
      show(data.dehumidification, humidifies ? 'lbs_per_hour_h' : 'lbs_per_hour'),
    ),
    row(
      '',
      show(data.dehumidification_alt, checkSign(data.dehumidification_alt) === -1 ? 'gal_per_hour_h' : 'gal_per_hour'),
    ),
  ];
}
