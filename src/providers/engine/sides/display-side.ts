import { STAGING } from '../../global-vars/records';
import type { Loose } from '../formulas/presence';
import type { Side } from '../formulas/refrigerant-table';
import type { Collaborators } from '../state/collaborators';
import type { EngineScreen } from '../state/engine-screen';
import type { HeatingKey } from '../state/heating-keys';
import { getNextCell, turnToStage } from '../state/heating-stage';
import type { DataKey, Reading } from '../state/keys';
import { InputSide } from './input-side';
import type { Amount } from '../formulas/amounts';
import {
  cellDial,
  highSideDial,
  lowSideDial,
  pressurePerTick,
  temperatureEnds,
  type DialOptions,
} from '../display/dial-options';
import { cellsOf, heatClass, moistureCell } from '../display/gauge-cells';
import { initialGaugeMarks, type DialSide, type GaugeMarks } from '../display/gauge-marks';
import {
  cellAngle,
  describeArc,
  efficiencyAngle,
  heatingCellAngle,
  pressureAngle,
  topGaugeAngle,
} from '../display/gauge-scales';
import { colorNeedles, drawTargetArc, turnCellNeedles, turnNeedle, turnTopNeedles } from '../display/needles';
import { TrendChart } from '../display/trend-chart';
import { extendTrend, showTrendOf } from '../display/trend-pairs';
import { pagerOf, pagerStep, requestedView, scoreView, stepFrom, SWIPE_CYCLE, viewOfMode } from '../display/views';

/** How long a view switch takes; taps during it are lost, ms. */
const SLIDE = 250;

const APP_TITLE = 'Zelvora HVAC';
const MODE_TITLES: Partial<Record<string, string>> = {
  efficiency: 'Air Conditioning',
  'nist-efficiency': 'Air Conditioning',
  'Heat Pump': 'Heat Pump',
  'nist-efficiency-hp': 'Heat Pump',
  Refrigeration: 'Refrigeration',
  'Gas Furnace': 'Gas Furnace',
};

/** What the measuring screen shows, as data that its elements draw. */
export abstract class DisplaySide extends InputSide implements EngineScreen {
  readonly marks: GaugeMarks = initialGaugeMarks();
  readonly trendChart = new TrendChart();
  /** The way in which the bottom cells are sliding to another view; empty when they rest. */
  bottomGridSlide: '' | 'right-then-left' | 'left-then-right' = '';

  // Options of dials that a charting component draws, once `chartOptions` has made them
  optionsTopLeft?: DialOptions;
  optionsTopRight?: DialOptions;
  optionsBottom1?: DialOptions;
  optionsBottom2?: DialOptions;
  optionsBottom3?: DialOptions;
  optionsBottom4?: DialOptions;

  constructor(collaborators: Collaborators) {
    super(collaborators);
    this.screen = this;
  }

  private get showsFurnace(): boolean {
    return this.globalVars.mode === 'Gas Furnace';
  }

  /** What is under test: the project, or without one the kind of system. */
  changeTitle(custom: string): string {
    const { activeProject, mode } = this.globalVars;
    const project = activeProject === STAGING ? undefined : this.globalVars.projectOf()?.name;
    return custom || project || (MODE_TITLES[mode] ?? APP_TITLE);
  }

  /** Redraws needles and trend after another tab was in front. */
  showGauges(): void {
    this.updatePoints();
    this.checkChartSize();
  }

  // Needles

  updatePoints(): void {
    this.getActiveDisplayFactors(this.activeBottomView);
    turnTopNeedles(this, this.marks);
    turnCellNeedles(this, this.marks);
  }

  updatePoint(gauge: string, angle: Amount): void {
    turnNeedle(this.marks, gauge, angle);
  }

  /** The colour of the needles, which follows the mode, already tells estimated pressures from measured ones. */
  showGhostNeedles(): void {}
  hideGhostNeedles(): void {}

  updateRefrigerantPlotBand(color: string): void {
    for (const id of ['refColorLeft', 'refColorRight'] as const) this.marks[id].fill = this.marks[id].stroke = color;
  }

  readonly describeArc = describeArc;

  /** The angle of a gauge pressure, psig, on a top dial; with `efficiency`, of a furnace's efficiency, %. */
  getRefrigerantPressureRatio(value: Loose, side: Side, efficiency = false): Amount {
    return efficiency ? efficiencyAngle(value) : pressureAngle(this, value, side);
  }

  getRatio(value: Reading, key: DataKey): number;
  getRatio(value: Reading, key: HeatingKey, family: 'heating'): number;
  getRatio(value: Reading, key: DataKey | HeatingKey, family?: 'heating'): number {
    return family ? heatingCellAngle(this, value, key as HeatingKey) : cellAngle(this, value, key as DataKey);
  }

  /** The tap on the stage or cell in the header shows the next one. */
  changeActiveStageOrCell(): void {
    const stage = this.active_heating_stage_or_cell;
    if (heatClass(this) === '70+') {
      const cell = stage === '' ? 1 : Number(stage.slice('_cell_'.length));
      turnToStage(this, getNextCell(this, cell));
    } else turnToStage(this, stage === '' ? '_low_fire' : '');
    this.getActiveDisplayFactors(this.activeBottomView);
    this.checkHeatingTargets();
    setTimeout(() => this.updatePoints());
  }

  // Bottom cells

  getActiveDisplayFactors(view: string): void {
    const [bottom1, bottom2, bottom3, bottom4] = cellsOf(this, view);
    Object.assign(this.activeDisplayFactors, { bottom1, bottom2, bottom3, bottom4 });
  }

  getAirMoistureIndicators(): string {
    return moistureCell(this).label;
  }

  getAirMoistureIndicatorsEnteringVariable(): DataKey {
    return moistureCell(this).entering;
  }

  getAirMoistureIndicatorsLeavingVariable(): DataKey {
    return moistureCell(this).leaving;
  }

  // Views

  changeGaugeView(requested: string): void {
    if (this.tapLocked) return;
    const view = requestedView(requested, this.activeBottomView, this.showsFurnace);
    const goesBack = Number(scoreView(view)) < Number(scoreView(this.activeBottomView));
    if (goesBack) this.translateRightThenLeft('bottomGrid', view);
    else this.translateLeftThenRight('bottomGrid', view);
    this.changeChart(view);
    this.tapLocked = true;
    setTimeout(() => {
      this.tapLocked = false;
      this.bottomGridSlide = '';
      this.checkChartSize();
    }, SLIDE);
  }

  translateRightThenLeft(_id: 'bottomGrid', view: string): void {
    this.slideTo(view, 'right-then-left');
  }

  translateLeftThenRight(_id: 'bottomGrid', view: string): void {
    this.slideTo(view, 'left-then-right');
  }

  /** The view changes at once, for steps and the trend go by it; the slide follows. */
  private slideTo(view: string, slide: DisplaySide['bottomGridSlide']): void {
    this.activeBottomView = view;
    this.bottomGridSlide = slide;
    this.getActiveDisplayFactors(view);
    this.updateSmallGauges();
  }

  stepForward(): void {
    this.stepTo(stepFrom(this.activeBottomView, SWIPE_CYCLE, 1));
  }

  stepBackward(): void {
    this.stepTo(stepFrom(this.activeBottomView, SWIPE_CYCLE, -1));
  }

  stepSubForward(): void {
    this.stepTo(pagerStep(this.activeBottomView, this.showsFurnace, 1));
  }

  stepSubBackward(): void {
    this.stepTo(pagerStep(this.activeBottomView, this.showsFurnace, -1));
  }

  private stepTo(view: string | undefined): void {
    if (view) this.changeGaugeView(view);
  }

  scoreView(view: string): number | undefined {
    return scoreView(view);
  }

  updateSmallGauges(): void {
    this.pager = pagerOf(this.activeBottomView);
    setTimeout(() => this.updatePoints());
  }

  /** Shows one of the top dials alone; the same tap again shows both. */
  switchTopUI(layout: 'double' | 'singleLeft' | 'singleRight'): void {
    this.topUI = this.topUI === layout ? 'double' : layout;
  }

  /** Runs whenever a page above the screen closes: the guided charge, the title and a fitting view stay. */
  resetUI(): void {
    this.topUI = 'double';
    // The page may have changed the test mode, and only an air conditioner that cools is charged.
    if (this.showChargeAirflow && this.globalVars.mode !== 'efficiency') {
      this.showChargeAirflow = false;
      this.custom_title = '';
      this.activeBottomView = 'info';
    }
    this.activeBottomView = viewOfMode(this.activeBottomView, this.showsFurnace);
    this.pager = pagerOf(this.activeBottomView);
    this.getActiveDisplayFactors(this.activeBottomView);
    // The page may have changed the view, or the units of its trend.
    this.changeChart(this.activeBottomView);
  }

  // Trend

  changeChart(view: string): void {
    showTrendOf(this, this.trendChart, view);
  }

  routeAddPoint(view: string): void {
    extendTrend(this, this.trendChart, view);
  }

  clearChart(): void {
    this.trendChart.resetData([], []);
  }

  checkChartSize(): void {
    if (this.trendChart.overflows) this.trendChart.resize();
  }

  // Dials for a charting component

  chartOptions(): void {
    this.optionsTopLeft = lowSideDial(this, this.marks.refColorLeft.fill);
    this.optionsTopRight = highSideDial(this, this.marks.refColorRight.fill);
    this.optionsBottom1 = cellDial(this, 'bottom1');
    this.optionsBottom2 = cellDial(this, 'bottom2');
    this.optionsBottom3 = cellDial(this, 'bottom3');
    this.optionsBottom4 = cellDial(this, 'bottom4');
  }

  // The app itself calls none of the following.

  ghostNeedles(on: boolean): void {
    colorNeedles(this, this.marks, on);
  }

  targetArc(low: Amount, high: Amount, side: DialSide): void {
    drawTargetArc(this.marks, low, high, side);
  }

  getTopGaugeRatio(value: Reading, key: DataKey): number {
    return topGaugeAngle(this, value, key);
  }

  getAirMoistureIndicatorsUnits(): string {
    return moistureCell(this).unit;
  }

  getAirMoistureIndicatorsFormat(): string {
    return moistureCell(this).format;
  }

  getRefrigerantPressureUpperBoundsOld(length: number, side: Side): number {
    return pressurePerTick(this, length, side);
  }

  getRefrigerantTemperatureBoundsOld(_length: number, side: Side): { lower: number; upper: number } {
    return temperatureEnds(this, side);
  }
}
