import type { Line, Quantity, Wiring } from './electrical-lines';

/** The rows of a section's body, in their order. */
export type SectionRow = `${Quantity} ${Line}` | 'transducer' | 'power factor';

export interface MeterState {
  /** An iDVM-510 measures step by step. */
  isGuided: boolean;
  /** The page only shows values. */
  isViewing: boolean;
}

/** The lines that a component with this wiring has. `isFan` for the air handler's fan. */
export function sectionRows(
  { phase, volts, captureType }: Wiring,
  { isGuided, isViewing }: MeterState,
  isFan = false,
): SectionRow[] {
  const isThree = phase === 'Three';
  const isHigh = volts > 200;
  const hasSecondVoltage =
    isHigh && (isThree ? captureType === 'Phase to Phase' : phase === 'Single' && captureType === 'Phase to Ground');
  const hasSecondCurrent = isHigh && (captureType !== 'Phase to Phase' || isThree);
  const rows: [SectionRow, boolean][] = [
    ['voltage 1', true],
    ['voltage 2', hasSecondVoltage],
    ['voltage 3', isThree],
    ['transducer', isGuided && !(isFan && isViewing)],
    ['amperage 1', true],
    ['amperage 2', hasSecondCurrent],
    ['amperage 3', isThree],
    ['power factor', true],
  ];
  return rows.flatMap(([row, isShown]) => (isShown ? row : []));
}
