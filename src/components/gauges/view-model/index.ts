export { bottomCellsView, hasTarget, type BottomCellsView } from './bottom-cells';
export { statusMarkView, type StatusMarkName } from './status-mark';
export { topDialsView, type SilentProbes, type TopDialsView } from './top-dials';
