/*
 * Tells the sign-off which papers a project type asks for, and their titles. A type without a
 * program, or whose program names no proofs, gets the whole PROOFS list.
 */
import { type Proof, PROOFS } from '../../../providers/global-vars/fields/sign-off';
import { utilityProgram } from '../../../providers/global-vars/project-types';

export const PROOF_TITLES: Record<Proof, string> = {
  invoice: 'Invoice',
  proof_low_income: 'Proof of Low Income',
  terms_and_conditions: 'Signed Terms & Conditions',
};

/** The papers that a program wants photos of. */
export const proofsOf = (type: string): readonly Proof[] => utilityProgram(type)?.proofs ?? PROOFS;
