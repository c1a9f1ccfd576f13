export { bottomCellsView, CELL_POSITIONS, hasTarget, type BottomCellView, type CellPosition } from './bottom-cells';
export { statusMarkView, type StatusMarkName } from './status-mark';
export { topDialsView, type SilentProbes, type TopDialView } from './top-dials';
