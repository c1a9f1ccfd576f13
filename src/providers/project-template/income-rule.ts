import { asks } from '../global-vars/project-types';
import type { ProjectRecord } from '../global-vars/records';
import { entryAt, type TemplateEntry } from './template-tree';

const INCOME_QUALIFIED = ['ACIQ', 'HPIQ'];

/**
 * One program asks for a proof of income, but only for its types that depend on the income. Gives whether it asks now.
 */
export function applyIncomeRule(tree: TemplateEntry, project: ProjectRecord | undefined): boolean | undefined {
  const proof = entryAt(tree, 'review.photo_proof_low_income');
  if (!project || !asks(project.specialProjectType, 'income') || !proof) return undefined;
  return (proof.required = INCOME_QUALIFIED.includes(project.program_type ?? ''));
}
