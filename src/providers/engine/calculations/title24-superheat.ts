import { hasReading, isEntered, type Loose } from './presence';

export type CheckResult = 'Pass' | 'Fail' | '--';

/** How far the superheat may be from its target on either side, °F. */
const TOLERANCE = 6;

const numberOf = (value: Loose): number => (hasReading(value) ? Number(value) : NaN);

/**
 * The superheat check of the energy code, all in °F: with a "TXV" the superheat must lie on its gauge's scale, with any
 * other metering device near its target.
 */
export function superheatCheck(
  meteringDevice: string | null | undefined,
  superheat: Loose,
  targets: { superheat?: Loose; superheat_lower_bounds?: Loose; superheat_upper_bounds?: Loose },
): CheckResult {
  if (!isEntered(superheat)) return '--';
  const measured = Number(superheat);
  const target = numberOf(targets.superheat);
  const [lowest, highest] =
    meteringDevice === 'TXV'
      ? [numberOf(targets.superheat_lower_bounds), numberOf(targets.superheat_upper_bounds)]
      : [target - TOLERANCE, target + TOLERANCE];
  return lowest <= measured && measured <= highest ? 'Pass' : 'Fail';
}
