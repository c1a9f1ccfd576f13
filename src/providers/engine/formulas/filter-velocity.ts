import type { ReturnFilter } from '../../global-vars/records';
import { isEntered, isSet, type Loose } from './presence';

export type FaceVelocities = Partial<Record<`velocity_face_filter${number}`, number | undefined>>;

/** The face of a filter, ft²; none until all three of its sizes are known. */
function faceArea(filter: ReturnFilter | null | undefined): number | undefined {
  if (!filter) return undefined;
  const { filterSize1, filterSize2, filterSize3 } = filter;
  if (![filterSize1, filterSize2, filterSize3].every(isEntered)) return undefined;
  return (Number(filterSize1) * Number(filterSize2)) / 144;
}

const velocity = (airflow: Loose, area: number | undefined): number | undefined =>
  isEntered(airflow) && area ? Number(airflow) / area : undefined;

/**
 * How fast the air meets each return filter, ft/min, under the keys of the engine's data: per grill, each with the
 * return filter of the same place in the list, or for the whole airflow, CFM, when there are no grills.
 */
export function filterFaceVelocities(
  grills: readonly { airflow?: Loose }[] | null | undefined,
  filters: readonly ReturnFilter[] | null | undefined,
  airflow: Loose,
  airflowEstimated: Loose,
): FaceVelocities {
  const velocities: FaceVelocities = {};
  if (grills?.length) {
    grills.forEach((grill, i) => {
      const filter = filters?.[i];
      const area = isSet(filter?.hasFilter) ? faceArea(filter) : undefined;
      velocities[`velocity_face_filter${i + 1}`] = velocity(grill.airflow, area);
    });
  } else if (isEntered(airflow) || isEntered(airflowEstimated)) {
    const whole = isEntered(airflow) ? airflow : airflowEstimated;
    velocities.velocity_face_filter1 = velocity(whole, faceArea(filters?.[0]));
  }
  return velocities;
}
