type Weight = number | string | null | undefined;

/** A typed 0 is a charge; a scale that shows nothing is none. */
function chargeOf(weight: Weight): number | undefined {
  const pounds = weight === 0 ? NaN : parseFloat(String(weight ?? ''));
  return Number.isFinite(pounds) ? pounds : undefined;
}

/** How much of the new refrigerant to begin with, lb: four fifths of the smaller charge. */
export function startingCharge(nameplate: Weight, recovered: Weight): string {
  const charges = [chargeOf(nameplate), chargeOf(recovered)].filter((charge) => charge !== undefined);
  return charges.length ? (0.8 * Math.min(...charges)).toFixed(1) : '--';
}
