import { markOperations } from '../../engine/completion/completion-marks';
import { isBrandvikType } from '../../global-vars/project-types';
import { isRecord, type ProjectRecord } from '../../global-vars/records';
import { parseRecord } from './job-document';

const isSubmitted = (row: unknown): boolean | undefined => {
  const written = isRecord(row) ? parseRecord(row['o_json'] as string | undefined) : undefined;
  return written && written['submitted'] === true;
};

/**
 * Whether an office has accepted the project, and the cloud's record doesn't say so yet. That alone is no change of the
 * project, so it must be asked for, or the cloud would never learn it.
 */
export const isUntold = ({ submitted }: ProjectRecord, row: unknown): boolean =>
  submitted === true && isSubmitted(row) === false;

/**
 * Notes in a project what follows from colleagues' work: whether it was submitted, and which tests document the unit.
 * `merged`: the project as it goes to the cloud; `hasOtherTests`: tests have come or gone.
 */
export function followColleagues(
  ours: ProjectRecord,
  merged: ProjectRecord,
  row: unknown,
  hasOtherTests: boolean,
): void {
  // A phone may have lost the mark.
  if (merged.submitted || (ours.submitted === false && isSubmitted(row))) ours.submitted = merged.submitted = true;
  if (!hasOtherTests || !isBrandvikType(ours.specialProjectType)) return;
  // The places of the tests that the unit is documented with.
  markOperations(ours);
  const { cooling_snapshot_index, heating_snapshot_index } = ours;
  Object.assign(merged, { cooling_snapshot_index, heating_snapshot_index });
}
