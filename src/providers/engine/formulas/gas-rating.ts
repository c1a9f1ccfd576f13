import { isEntered, type Loose } from './presence';
import type { EquipmentRecord } from '../../global-vars/records';

/** Two of a furnace's three figures give the third: Btu/h, percent, Btu/h. */
export type GasFigure = 'input' | 'efficiency' | 'output';

export const GAS_FIELDS = {
  input: 'gas_input_rated',
  efficiency: 'gas_efficiency_rated',
  output: 'gas_output_rated',
} as const satisfies Record<GasFigure, keyof EquipmentRecord>;

/** The inputs to choose from, Btu/h. */
export const USUAL_INPUTS = ['35000', '40000', '50000', '60000', '75000', '90000', '100000', '125000', '150000'];

export type GasFigures = { [Figure in GasFigure]?: Loose };

const FORMULAS: Record<GasFigure, (figures: Record<GasFigure, number>) => number> = {
  output: ({ efficiency, input }) => (efficiency / 100) * input,
  efficiency: ({ output, input }) => (output / input) * 100,
  input: ({ output, efficiency }) => output / (efficiency / 100),
};

/**
 * For each edited figure, which other one follows from it and a third. The first rule whose third figure is known
 * counts.
 */
const RULES: Record<GasFigure, readonly (readonly [result: GasFigure, from: GasFigure])[]> = {
  input: [
    ['output', 'efficiency'],
    ['efficiency', 'output'],
  ],
  efficiency: [
    ['output', 'input'],
    ['input', 'output'],
  ],
  output: [
    ['efficiency', 'input'],
    ['input', 'efficiency'],
  ],
};

/** The figure that follows from an edited one, as the record keeps it; none while two are missing. */
export function calcRatedOutput(
  edited: GasFigure,
  figures: GasFigures,
): { figure: GasFigure; value: string } | undefined {
  if (!isEntered(figures[edited])) return undefined;
  const rule = RULES[edited].find(([, from]) => isEntered(figures[from]));
  if (!rule) return undefined;
  const [figure] = rule;
  const numbers = {
    input: Number(figures.input),
    efficiency: Number(figures.efficiency),
    output: Number(figures.output),
  };
  return { figure, value: FORMULAS[figure](numbers).toFixed(figure === 'efficiency' ? 1 : 0) };
}

/**
 * Keeps the three figures together while one is typed. The other two count as they were before the first key: the
 * result of the first digit must not become an input for the second.
 */
export class GasRating {
  private before?: GasFigures;

  /** To be called at every key, and after a choice. */
  edit(equipment: EquipmentRecord, edited: GasFigure): void {
    if (equipment.gas_output_rated_custom) {
      equipment.gas_calculated = null;
      return;
    }
    const now: GasFigures = {
      input: equipment.gas_input_rated,
      efficiency: equipment.gas_efficiency_rated,
      output: equipment.gas_output_rated,
    };
    this.before ??= now;
    const result = calcRatedOutput(edited, { ...this.before, [edited]: now[edited] });
    if (!result) return;
    equipment[GAS_FIELDS[result.figure]] = result.value;
    equipment.gas_calculated = result.figure;
  }

  /** To be called when the entry is left, also if nothing was typed. */
  finish(): void {
    this.before = undefined;
  }
}
