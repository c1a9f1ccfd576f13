/*
 * Builds two sets of rows, the main one and the balancing block, over the same three static
 * pressures: return, supply and total. Both sets use the same data keys, so they stand for the
 * same readings. Saving in either set is followed by calculationStaticPressure.
 */
import type { Reading } from '../../../../providers/engine/state/keys';
import { LiveRow, ReadingRow, type PageReadings } from '../../shared/reading-row';
import { calculationStaticPressure } from '../../shared/static-pressure';

const RETURN = 'pressure_static_return_external';
const SUPPLY = 'pressure_static_supply_external';
const TOTAL = 'pressure_static_total_external';

class PressureRow extends ReadingRow {
  /**
   * The calculation gets only the engine, not the value, so the reading has to be saved before it.
   */
  override saveData(value: Reading): void {
    super.saveData(value);
    calculationStaticPressure(this.page.engine);
  }
}

/** A finished test is shown in the balancing block only. */
class MainPressureRow extends PressureRow {
  protected override get finished(): boolean {
    return false;
  }
}

/**
 * Repeats the saving of PressureRow because it needs LiveRow as its base, and a class can extend
 * only one.
 */
class BalancedRow extends LiveRow {
  override saveData(value: Reading): void {
    super.saveData(value);
    calculationStaticPressure(this.page.engine);
  }
}

export interface PressureRows {
  main: ReadingRow[];
  balancing: { back: ReadingRow; supply: ReadingRow; total: ReadingRow };
}

/**
 * In the balancing block the total is a plain PressureRow, not a BalancedRow. Its longer `known`
 * list must follow the spread, or ['Testo'] would overwrite it.
 */
export function pressureRows(page: PageReadings): PressureRows {
  const look = (label: string, placeholder: string) =>
    ({
      label,
      kind: 'pressurestatic3',
      placeholder,
      known: ['Testo'],
    }) as const;

  return {
    main: [
      new MainPressureRow(page, RETURN, look('Return Static Pressure', 'i.e. 0.2')),
      new MainPressureRow(page, SUPPLY, look('Supply Static Pressure', 'i.e. 0.3')),
      new MainPressureRow(page, TOTAL, look('Total Static Pressure', 'i.e. 0.2')),
    ],
    balancing: {
      back: new BalancedRow(page, RETURN, look('Return External Static Pressure', 'i.e. 0.2')),
      supply: new BalancedRow(page, SUPPLY, look('Supply External Static Pressure', 'i.e. 0.3')),
      total: new PressureRow(page, TOTAL, {
        ...look('Total External Static Pressure', 'i.e. 0.2'),
        known: ['Testo', 'Velnor Model 410M', 'Tarnic Model 410C'],
      }),
    },
  };
}
