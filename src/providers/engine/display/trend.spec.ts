/*
 * Checks the trend of the measuring screen from two sides. The first group drives it through the
 * engine: each log call adds a moment to the history, and the chart has to follow the view on
 * show, whether its points are loaded from that history or added live. The second group uses a
 * `TrendChart` alone for its texts, its limits on single points, its bands and its axes. A chart
 * has to be handed over with `load` before points, bands or ranges reach it.
 */
import { describe, expect, it } from 'vitest';
import { initialUnitSettings, type UnitSettings } from '../../global-vars/unit-settings';
import { Chart } from './chart';
import { displayEngine, setHeatType, type DisplayOnly } from '../fixtures/display-engine.fixture';
import { TrendChart, type TrendKind } from './trend-chart';

/**
 * The clock moves on by 1000 ms whenever it is read, so times in the tests follow from the number
 * of log calls and no real time passes. `log` looks at the mode at each call and fills the history
 * that belongs to it.
 */
function engineWithChart(state: Partial<DisplayOnly> = {}): { engine: DisplayOnly; chart: Chart; log: () => void } {
  const engine = displayEngine(state);
  let now = 0;
  engine.collaborators.clock.now = () => (now += 1000);
  const chart = new Chart(engine.trendChart.options);
  engine.trendChart.load(chart);
  return { engine, chart, log: () => (engine.mode === 'Gas Furnace' ? engine.logDataHeating() : engine.logData()) };
}

describe('the trend of a view', () => {
  // Of 1000 seconds the last 240 stay, 760 to 999. The missing reading at 900 lies inside that
  // window, so its gap is still there to be found at the end.
  it('keeps the newest 240 points however long it runs, with a gap where a reading is missing', () => {
    const { engine, chart, log } = engineWithChart({ activeBottomView: 'outdoor' });
    engine.changeChart('outdoor');
    for (let second = 0; second < 1000; second++) {
      const superheat = second === 900 ? '' : String(second);
      engine.data = { pressure_evaporator: 118, superheat, subcooling: 5 };
      log();
    }
    const [superheat, subcooling] = chart.series;
    expect([superheat.data.length, subcooling.data.length]).toEqual([240, 240]);
    expect(superheat.data.at(-1)).toEqual({ time: 999_000, value: 999 });
    expect(superheat.data.find(({ time }) => time === 900_000)?.value).toBeNull();

    // Choosing the view again loads the points from the history. They must equal those that were
    // added one by one, gap included.
    const live = structuredClone(chart.series);
    engine.changeChart('outdoor');
    expect(chart.series).toEqual(live);
  });

  // Only the manifold pressure is converted for the chart: 3.5 inH2O × 248.84 = 870.94 Pa. The
  // drafts are in Pa by the time they are logged, 0.05 becoming 12.442, and the CAZ pressure stays
  // at -3. Of the two points one comes from the history and one is added live, so both ways must
  // convert alike.
  it.each([
    ['90+ Boiler', ['Manifold Pressure (Pa)', 'Induced Draft (Pa)'], [870.94, 24.884]],
    ['80+ Furnace', ['Draft (Pa)', 'Induced Draft (Pa)'], [12.442, 24.884]],
    ['70+ Furnace', ['Draft (Pa)', 'CAZ Pressure (Pa)'], [12.442, -3]],
  ])('shows the pressures of a "%s" in Pa, loaded and live', (heatType, names, values) => {
    const { engine, chart, log } = engineWithChart({ mode: 'Gas Furnace', activeBottomView: 't_p2' });
    setHeatType(engine, heatType);
    engine.data_heating = { pressure_manifold: 3.5, draft: '0.05', draft_induced: 0.1, pressure_caz: -3 };
    log();
    engine.changeChart('t_p2');
    log();
    expect(chart.series.map(({ name }) => name)).toEqual(names);
    for (const [index, { data }] of chart.series.entries()) {
      expect(data).toHaveLength(2);
      for (const { value } of data) expect(value).toBeCloseTo(values[index], 3);
    }
  });

  // "charge_airflow" has no pair of quantities, so the second log leaves the chart alone. With
  // "info" the names of the lines no longer match, and the whole history is loaded instead of one
  // point being added: three logs, three values of 400.
  it('never adds a quantity to the line of another', () => {
    const { engine, chart, log } = engineWithChart({ activeBottomView: 'outdoor' });
    engine.data = { superheat: 10, subcooling: 5, pressure_condenser: 400, pressure_evaporator: 120 };
    log();
    engine.activeBottomView = 'charge_airflow';
    log();
    expect(chart.series[0]).toMatchObject({ name: 'Superheat', data: [{ value: 10 }] });
    engine.activeBottomView = 'info';
    log();
    expect(chart.series[0].name).toBe('High Pressure');
    expect(chart.series[0].data.map(({ value }) => value)).toEqual([400, 400, 400]);
  });

  it('starts over with the log', () => {
    const { engine, chart, log } = engineWithChart();
    log();
    engine.clearChart();
    expect(chart.series.map(({ data }) => data.length)).toEqual([0, 0]);
  });
});

describe('the trend chart', () => {
  it.each<[number | string | null, TrendKind | undefined, Partial<UnitSettings>, string]>([
    [0, 'temperature', { temperature: 'C' }, '-17.8'],
    [20, 'temperature_differential', { temperature: 'C' }, '11.1'],
    [14.696, 'pressure_atmospheric', { pressurece_units: 'PSIA' }, '14.696 PSIA'],
    [14.696, 'pressure_atmospheric', { pressurece_units: 'kPa' }, '101.325 kPa'],
    [120, 'pressure', { pressurece_units: 'PSIA' }, '120'],
    ['120', 'pressure', { pressurece_units: 'Bar' }, '8.27'],
    [36000, 'capacity', {}, '36,000'],
    [36000, 'capacity', { capacity_units: 'kWh' }, '10.55'],
    [10, 'enthalpy', { capacity_units: 'kWh' }, '23.26 kJ/kg'],
    [1234.5, undefined, {}, '1,234.5'],
    [null, 'ratio', {}, '--'],
  ])('writes %s as %s in %j: %s', (value, kind, units, text) => {
    const chart = new TrendChart();
    // There is no chart here, and none is needed: the units are stored before the method looks for
    // one.
    chart.setSeriesSource('', [], '', [], [], { ...initialUnitSettings(), ...units });
    expect(chart.prettifyData(value, kind)).toBe(text);
  });

  // "mTorr" has no factor of its own and is shown as microns, with one decimal up to 1000 and none
  // above. Otherwise the factor applies: 500 × 0.1333224 = 66.66, written as 66.7.
  it.each([
    [500, 'mTorr', '500.0'],
    [500, 'Pa', '66.7'],
    [500, 'mBar', '0.667'],
    [25000, undefined, '25,000'],
    [25000, 'Pa', '3,333.1'],
    [0, 'Torr', '0.000'],
    [undefined, 'Pa', '--'],
  ])('writes a vacuum of %s microns in %s as %s', (microns, unit, text) => {
    expect(new TrendChart().prettifyVacuum(microns, unit)).toBe(text);
  });

  // The length is taken before the point is added, and shifting starts above 20. The 21st point
  // finds 20 and stays, the 22nd finds 21 and pushes the oldest out.
  it('keeps 21 single points unless it is to show all', () => {
    const service = new TrendChart();
    const chart = new Chart(service.options);
    service.load(chart);
    const lengths = [20, 1, 1].map((count) => {
      for (let point = 0; point < count; point++) service.add(point, '1.5 A');
      return chart.series[0].data.length;
    });
    service.showAllPoints();
    service.add(30, 2);
    expect([...lengths, chart.series[0].data.length]).toEqual([20, 21, 21, 22]);
  });

  it('replaces all bands by one', () => {
    const service = new TrendChart();
    const chart = new Chart(service.options);
    service.load(chart);
    service.addPlotBand(1, 2, 'red', 3);
    service.setPlotBand('green', 40, 30);
    expect(chart.bands).toMatchObject([{ from: 30, to: 40, color: 'green' }]);
  });

  // The values span 10 and need 50, so the range widens evenly around 105 to 80 and 130. Time
  // keeps its start at 0 and is extended to four minutes.
  it('never shows less than the least span of an axis', () => {
    const service = new TrendChart();
    const chart = new Chart(service.options);
    service.load(chart);
    service.resetData(
      [
        { time: 0, value: 100 },
        { time: 5000, value: 110 },
      ],
      [],
    );
    expect([chart.timeRange, chart.valueRange]).toEqual([
      [0, 240_000],
      [80, 130],
    ]);
    // Limits that are given win over the data, although both values lie above 30.
    service.setRange(0, 30, 20);
    expect(chart.valueRange).toEqual([0, 30]);
  });
});
