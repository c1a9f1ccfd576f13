import type { Side } from '../formulas/refrigerant-table';

/** What the engine asks of the measuring screen. What draws the gauges and the trend implements it. */
export interface EngineScreen {
  /** Moves every needle and target arc of the active view. */
  updatePoints(): void;
  /** Turns one needle; an angle of 0 or none hides it. */
  updatePoint(gauge: string, angle: number | undefined): void;
  /** The needle's angle for a gauge pressure in psig; none when it has no place on the gauge. */
  getRefrigerantPressureRatio(pressure: number, side: Side): number | undefined;
  updateRefrigerantPlotBand(color: string): void;
  /** Hides the live needles of the pressure gauges, so that only the target pressures show. */
  showGhostNeedles(): void;
  hideGhostNeedles(): void;
  /** Returns the view to its first state. */
  resetUI(): void;
  /** Shows the two series of a bottom view in the trend chart. */
  changeChart(view: string): void;
  clearChart(): void;
  /** Adds the newest point of a bottom view's series to the trend chart. */
  routeAddPoint(view: string): void;
}

const nothing = (): void => undefined;

/** No screen: the engine runs by itself. */
export const quietScreen: EngineScreen = {
  updatePoints: nothing,
  updatePoint: nothing,
  getRefrigerantPressureRatio: () => undefined,
  updateRefrigerantPlotBand: nothing,
  showGhostNeedles: nothing,
  hideGhostNeedles: nothing,
  resetUI: nothing,
  changeChart: nothing,
  clearChart: nothing,
  routeAddPoint: nothing,
};
