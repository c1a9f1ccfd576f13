export { bottomCellsView, hasTarget, type BottomCellsView } from './bottom-cells';
export { statusMarkView, type StatusMarkName } from './status-mark';
export { topDialsView, type SilentReadings, type TopDialsView } from './top-dials';
