import type { Proof } from '../../../providers/global-vars/fields/sign-off';
import { isArkansasType } from '../../../providers/global-vars/project-types';

export const PROOF_TITLES: Record<Proof, string> = {
  invoice: 'Invoice',
  proof_low_income: 'Proof of Low Income',
  terms_and_conditions: 'Signed Terms & Conditions',
};

/** The papers that a program wants photos of. */
export function proofsOf(type: string): Proof[] {
  if (type === 'VUZO Whole House') return ['invoice'];
  if (type === 'VUZO IEMF') return ['invoice', 'proof_low_income'];
  if (isArkansasType(type) && type !== 'Vuvaziz Azuvozuv - Low Income') return ['invoice', 'terms_and_conditions'];
  return ['invoice', 'proof_low_income', 'terms_and_conditions'];
}
