import type { Polynomial } from './refrigerant-table';

const POWERS = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'i'] as const;

/** The polynomial's value at x; the coefficients start with that of the power 0. */
export const sumOfPowers = (coefficients: readonly number[], x: number): number =>
  coefficients.reduceRight((sum, coefficient) => sum * x + coefficient, 0);

interface Piece {
  lower: number;
  upper: number;
  coefficients: number[];
}

/** The texts of a curve are read once; the table's records themselves keep their stored form. */
const curves = new WeakMap<Polynomial, Piece[]>();

function piecesOf(curve: Polynomial): Piece[] {
  let pieces = curves.get(curve);
  if (!pieces) {
    const at = (value: string | string[] | undefined, piece: number) =>
      Number(Array.isArray(value) ? value[piece] : value);
    const count = Array.isArray(curve.lower_bounds) ? curve.lower_bounds.length : 1;
    pieces = Array.from({ length: count }, (_, piece) => ({
      lower: at(curve.lower_bounds, piece),
      upper: at(curve.upper_bounds, piece),
      coefficients: POWERS.map((power) => at(curve[power], piece)),
    }));
    curves.set(curve, pieces);
  }
  return pieces;
}

/** The number of the piece that holds x, or -1. A curve of one piece excludes both of its ends. */
export function pieceAt(curve: Polynomial, x: number): number {
  const pieces = piecesOf(curve);
  if (!Array.isArray(curve.lower_bounds)) return pieces[0].lower < x && x < pieces[0].upper ? 0 : -1;
  const last = pieces.length - 1;
  return pieces.findIndex(({ lower, upper }, piece) => lower <= x && (x < upper || (piece === last && x === upper)));
}

/** The value of one piece at x, whatever its range; NaN when the curve lacks that piece. */
export function evaluate(curve: Polynomial, x: number, piece = 0): number {
  const coefficients = piecesOf(curve)[piece]?.coefficients;
  return coefficients ? sumOfPowers(coefficients, x) : NaN;
}
