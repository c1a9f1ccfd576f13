import { conversionInH2OToPa } from '../formulas/conversions';
import type { EngineState } from '../state/engine-state';
import type { Series } from '../state/families';
import type { InitialHeatingKey } from '../state/heating-keys';
import type { TrendSeries } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { heatingTrendPoint, testPoint } from '../pass/trend-log';
import { heatClass } from './gauge-cells';
import { TREND_WINDOW, type TrendChart } from './trend-chart';

/** A line of the trend: its name, its quantity, and whether it is logged in inH2O and drawn in Pa. */
type Trace<Key> = readonly [name: string, key: Key, inPascal?: boolean];
interface Pair<Key> {
  first: Trace<Key>;
  second: Trace<Key>;
  min?: number;
  max?: number;
  minSpan?: number;
}

const pair = <Key extends string>(first: Trace<Key>, second: Trace<Key>, span?: Partial<Pair<Key>>): Pair<Key> => ({
  first,
  second,
  ...span,
});

const COOLING = new Map<string, Pair<TrendSeries>>([
  ['info', pair(['High Pressure', 'pressure_condenser'], ['Low Pressure', 'pressure_evaporator'])],
  ['outdoor', pair(['Superheat', 'superheat'], ['Subcooling', 'subcooling'])],
  [
    'outdoor2',
    pair(['Suction Line Temp', 'temperature_suction_line_condenser'], ['Liquid Line Temp', 'temperature_liquid_line']),
  ],
  ['indoor', pair(['Return Air', 'temperature_entering_dry_bulb'], ['Supply Air', 'temperature_leaving_dry_bulb'])],
  ['indoor2', pair(['Temperature Split', 'temperature_split'], ['\u0394Enthalpy', 'enthalpy_delta'])],
  [
    'performance',
    pair(['Total Capacity', 'capacity_total'], ['Sensible Capacity', 'capacity_sensible'], { minSpan: 30000 }),
  ],
  ['performance2', pair(['EER', 'efficiency'], ['SEER', 'efficiency_seasonal'], { min: 0, max: 30, minSpan: 20 })],
  [
    'environment',
    pair(['Outdoor Air', 'temperature_outdoor_dry_bulb'], ['Atmospheric Pressure', 'pressure_atmospheric']),
  ],
]);

const HEATING = new Map<string, Pair<InitialHeatingKey>>([
  ['info_heating', pair(['COaf', 'coaf'], ['CO', 'co'])],
  ['combustion', pair(['Excess Air', 'excess_air'], ['Stack Temperature', 'temperature_stack'])],
  ['combustion2', pair(['O2', 'o2'], ['CO2', 'co2'])],
  ['input', pair(['Inlet Pressure', 'pressure_fuel'], ['Manifold Pressure', 'pressure_manifold'])],
  ['t_p', pair(['Supply Temp', 'temperature_supply'], ['Return Temp', 'temperature_return'])],
  ['electrical', pair(['Net Efficiency', 'efficiency_ncv'], ['Gross Efficiency', 'efficiency_gcv'])],
]);

/** A furnace's pressures depend on how it draws its air. The log keeps the drafts in Pa already. */
function pressurePair(engine: EngineState): Pair<InitialHeatingKey> {
  const heat = heatClass(engine);
  return pair(
    heat === '90+' ? ['Manifold Pressure (Pa)', 'pressure_manifold', true] : ['Draft (Pa)', 'draft'],
    heat === '90+' || heat === '80+' ? ['Induced Draft (Pa)', 'draft_induced'] : ['CAZ Pressure (Pa)', 'pressure_caz'],
    { minSpan: 10 },
  );
}

const pascal = (point: number | null): number | null => (point === null ? null : conversionInH2OToPa(point));

/** What the chart needs of a view's two lines. */
interface Source {
  names: [string, string];
  times: number[];
  history: () => [Series, Series];
  newest: () => [number | null, number | null];
  axis: Pick<Pair<string>, 'min' | 'max' | 'minSpan'>;
}

function sourceOf(engine: EngineState, view: string): Source | undefined {
  const cooling = COOLING.get(view);
  if (cooling) {
    const { first, second } = cooling;
    const { datalog: log } = engine;
    return {
      names: [first[0], second[0]],
      times: log.time_elapsed,
      history: () => [log[first[1]], log[second[1]]],
      newest: () => [testPoint(knownReading(engine, first[1])), testPoint(knownReading(engine, second[1]))],
      axis: cooling,
    };
  }
  const heating = view === 't_p2' ? pressurePair(engine) : HEATING.get(view);
  if (!heating) return undefined;
  const { datalog_heating: log, data_heating: data } = engine;
  const logged = ([, key, inPascal]: Trace<InitialHeatingKey>) => (inPascal ? log[key].map(pascal) : log[key]);
  const live = ([, key, inPascal]: Trace<InitialHeatingKey>) => {
    const point = heatingTrendPoint(key, data[key]);
    return inPascal ? pascal(point) : point;
  };
  return {
    names: [heating.first[0], heating.second[0]],
    times: log.time_elapsed,
    history: () => [logged(heating.first), logged(heating.second)],
    newest: () => [live(heating.first), live(heating.second)],
    axis: heating,
  };
}

/** Shows the history of a view's two quantities; a view without them leaves the chart as it is. */
export function showTrendOf(engine: EngineState, chart: TrendChart, view: string): void {
  const source = sourceOf(engine, view);
  if (!source) return;
  const { names, times, axis } = source;
  const [first, second] = source.history();
  const { units } = engine.globalVars;
  chart.setSeriesSource(names[0], first, names[1], second, times, units, axis.min, axis.max, axis.minSpan);
}

/** What a view's two quantities read now, also while nothing is logged. */
export const trendReadings = (engine: EngineState, view: string): readonly (number | null)[] | undefined =>
  sourceOf(engine, view)?.newest();

/** Adds the newest readings of a view's two quantities. */
export function extendTrend(engine: EngineState, chart: TrendChart, view: string): void {
  const source = sourceOf(engine, view);
  const time = source?.times.at(-1);
  if (!source || time === undefined) return;
  // The view or the kind of furnace has changed, and nobody has told the chart: its lines are of other quantities.
  if (chart.chart?.series.some(({ name }, index) => name !== source.names[index])) {
    showTrendOf(engine, chart, view);
    return;
  }
  // The other log has grown, not the one of this view.
  if (chart.series?.data.at(-1)?.time === time) return;
  const shift = source.times.length > TREND_WINDOW;
  const [first, second] = source.newest();
  chart.addPoint1(first, time, shift);
  chart.addPoint2(second, time, shift);
}
