import { isLookedUp, isNamed } from './names';
import { earlierSystemsAt, testsOf, type Records } from './quick-tests';
import { STAGING, type EquipmentRecord, type SiteRecord } from './records';

/*
 * Where a customer lives. A phone knows only where it is itself:
 *
 *     before the first test       that is a guess of where the site is (`guessed_at`)
 *     when a test is saved        whoever saves it stands beside the system: both are placed, unless somebody has placed them.
 *                                 Far from the last house, the quick tests' next customer begins with it
 *     an hour after the last one  it says nothing of the customer any more
 */

interface Position {
  latitude: number;
  longitude: number;
}

/** ms around a test in which the phone is still where it was taken. */
export const ON_SITE = 3_600_000;
/** Degrees, some 500 m. */
const NEARBY = 0.005;

/** Of a project, or of whom the quick tests serve now. */
const testsAt = (vars: Records, project: string) =>
  project === STAGING
    ? [STAGING, ...earlierSystemsAt(vars, STAGING)].flatMap((visit) => testsOf(vars, visit))
    : (vars.projects[project]?.tests ?? []);

/** ms since the last of those tests; NaN before the first one. */
export function sinceTested(vars: Records, project: string): number {
  const times = testsAt(vars, project).map(({ timestamp_created }) => Number(timestamp_created) || 0);
  return times.length ? Date.now() - Math.max(...times) : NaN;
}

/** The technician may have gone home since. */
export const hasLeft = (vars: Records, project: string): boolean => sinceTested(vars, project) > ON_SITE;

type Placed = Partial<Position>;
const isPlaced = (record: Placed): boolean => !!record.latitude && !!record.longitude;
const placeOf = ({ latitude, longitude }: Placed): string => `${latitude},${longitude}`;

/** Nobody has placed the site yet. */
export const isGuessed = (site: SiteRecord): boolean => site.guessed_at === placeOf(site);

export function guessPlace(site: SiteRecord, { latitude, longitude }: Position): void {
  Object.assign(site, { latitude, longitude, guessed_at: placeOf({ latitude, longitude }) });
}

export const isFar = (record: Placed, here: Position): boolean =>
  isPlaced(record) &&
  (['latitude', 'longitude'] as const).some((way) => Math.abs(Number(record[way]) - here[way]) > NEARBY);

/** That was the place of something else, and so is the address that the phone has looked up there. */
function dropPlace(site: SiteRecord, system: EquipmentRecord): void {
  if (isLookedUp(site)) {
    Object.assign(site.location!, { address: '', city: '', state: '', zip: '', country: '' });
    site.googleAddress = '';
  }
  for (const record of [site, system]) {
    delete record.latitude;
    delete record.longitude;
  }
}

/**
 * A test has just been saved: gives what is to be done with the phone's place, or nothing where it isn't needed. `turnToNext`
 * leaves the last house to whoever was tested there, unless nobody can tell their tests apart.
 */
export function placeWithTest(
  vars: Records & { siteOf(project: string): SiteRecord | undefined },
  project: string,
  turnToNext = (): boolean => false,
): ((here: Position) => void) | undefined {
  const { equipmentKey = '', siteKey } = vars.projects[project] ?? {};
  const site = vars.siteOf(project) ?? {};
  const system: EquipmentRecord = vars.equipment[equipmentKey] ?? {};
  const isOpen = (record: Placed): boolean => !isPlaced(record) || (record === site && isGuessed(site));
  // The quick tests' next customer may have been tested before he is named.
  const isFirst = project !== STAGING || testsAt(vars, project).length === 1;
  const isNobody = siteKey === STAGING && !isNamed(site);
  if (isFirst ? ![system, site].some(isOpen) : !isNobody) return undefined;
  const place = ({ latitude, longitude }: Position): void => {
    if (isFar(site, { latitude, longitude }) && isGuessed(site)) dropPlace(site, {});
    for (const record of [system, site].filter(isOpen)) Object.assign(record, { latitude, longitude });
    delete site.guessed_at;
  };
  const leave = (here: Position): void => {
    // He may have been named before the phone knew where it is.
    if (vars.siteOf(project) !== site || !isFar(site, here)) return;
    if (turnToNext()) placeWithTest(vars, project)?.(here);
    else dropPlace(site, system);
  };
  return isFirst ? place : leave;
}
