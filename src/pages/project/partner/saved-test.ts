import type { ProjectRecord } from '../../../providers/global-vars/records';

const RETURN_DUCT = 'Return Duct Leakage Test';

/** The test before the work, and the one after it. Duct screenings stand in the same list. */
export const savedTest = ({ tests }: ProjectRecord, which: 'baseline' | 'tuned') =>
  tests?.filter(({ type }) => type !== RETURN_DUCT)[which === 'tuned' ? 1 : 0];
