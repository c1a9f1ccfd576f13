import { markOperations } from '../../engine/completion/completion-marks';
import { isBrandvikType } from '../../global-vars/project-types';
import { isRecord, type ProjectRecord } from '../../global-vars/records';
import { parseRecord } from './job-document';

const isSubmitted = (row: unknown): boolean | undefined => {
  const written = isRecord(row) ? parseRecord(row['o_json'] as string | undefined) : undefined;
  return written && written['submitted'] === true;
};

/** Whether the cloud's project has still to say that an office has accepted it. Nobody has changed the project by that. */
export const isUntold = ({ submitted }: ProjectRecord, row: unknown): boolean =>
  submitted === true && isSubmitted(row) === false;

/**
 * What a project notes beside its content, where that follows from what colleagues have done. `merged`: as it goes to the
 * cloud; `hasOtherTests`: some have come or gone.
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
