import type { DisplaySide } from '../../../providers/engine/display/display-side';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';

type Open<T> = Pick<T, keyof T>;

/** What the dials read of the engine: its state, its formats and the marks of the needles. */
export type GaugeEngine = Open<RAVAzedavo> &
  Pick<
    DisplaySide,
    | 'marks'
    | 'getAirMoistureIndicators'
    | 'getAirMoistureIndicatorsEnteringVariable'
    | 'getAirMoistureIndicatorsLeavingVariable'
  >;
