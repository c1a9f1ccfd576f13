import { readingOrNaN } from './loose-numbers';
import { isEntered, type Loose } from './presence';

/** A check of the energy code; "--" while it cannot be made. */
export type PassFail = 'Pass' | 'Fail' | '--';

/** How far the superheat may be from its target on either side, °F. */
const TOLERANCE = 6;

/**
 * The superheat check of the energy code, all in °F: with a "TXV" the superheat must lie on its gauge's scale, with any
 * other metering device near its target.
 */
export function superheatCheck(
  meteringDevice: string | null | undefined,
  superheat: Loose,
  targets: { superheat?: Loose; superheat_lower_bounds?: Loose; superheat_upper_bounds?: Loose },
): PassFail {
  if (!isEntered(superheat)) return '--';
  const measured = Number(superheat);
  const target = readingOrNaN(targets.superheat);
  const [lowest, highest] =
    meteringDevice === 'TXV'
      ? [readingOrNaN(targets.superheat_lower_bounds), readingOrNaN(targets.superheat_upper_bounds)]
      : [target - TOLERANCE, target + TOLERANCE];
  // There is no target until the outdoor air and the return air have been measured.
  if (Number.isNaN(lowest) || Number.isNaN(highest)) return '--';
  return lowest <= measured && measured <= highest ? 'Pass' : 'Fail';
}
