import { isLookedUp } from '../names';
import { isFar, type Placed, type Position } from '../positions';
import { earlierSystemsAt, testsOf, type Records } from './quick-tests';
import { STAGING, type EquipmentRecord, type ProjectRecord, type SiteRecord } from '../records';

/*
 * When the phone's position is taken as the customer's:
 *
 *     before the first test         it is a guess of where the site is (`guessed_at`)
 *     when a test is saved          the technician stands beside the system: site and system get this place, unless
 *                                   somebody has placed them
 *     an hour after the last test   it says nothing about the customer any more
 */

/** ms for which the phone counts as being at the same house after a test. */
export const ON_SITE = 3_600_000;

/** The tests of a project; of the quick tests, those of the present customer. */
const testsAt = (vars: Records, project: string) =>
  project === STAGING
    ? testsOf(vars, STAGING, ...earlierSystemsAt(vars, STAGING))
    : (vars.projects[project]?.tests ?? []);

/** ms since the last of those tests; NaN before the first one. */
export function sinceTested(vars: Records, project: string): number {
  const times = testsAt(vars, project).map(({ timestamp_created }) => Number(timestamp_created) || 0);
  return times.length ? Date.now() - Math.max(...times) : NaN;
}

/** Whether the last test is so long ago that the technician may have left the house. */
export const hasLeft = (vars: Records, project: string): boolean => sinceTested(vars, project) > ON_SITE;

const isPlaced = (record: Placed): boolean => !!record.latitude && !!record.longitude;
const placeOf = ({ latitude, longitude }: Placed): string => `${latitude},${longitude}`;

/** Whether the site's place is only the phone's guess. */
export const isGuessed = (site: SiteRecord): boolean => site.guessed_at === placeOf(site);

export function guessPlace(site: SiteRecord, { latitude, longitude }: Position): void {
  Object.assign(site, { latitude, longitude, guessed_at: placeOf({ latitude, longitude }) });
}

/** Removes a wrongly guessed place, and the address that was looked up for it. */
function dropPlace(site: SiteRecord): void {
  if (isLookedUp(site)) {
    Object.assign(site.location!, { address: '', city: '', state: '', zip: '', country: '' });
    site.googleAddress = '';
  }
  delete site.latitude;
  delete site.longitude;
}

/** Gives site and system the place where a test was taken, unless somebody has placed them already. */
export function placeTested(site: SiteRecord, system: EquipmentRecord, { latitude, longitude }: Position): void {
  const isOpen = (record: Placed): boolean => !isPlaced(record) || (record === site && isGuessed(site));
  if (isFar(site, { latitude, longitude }) && isGuessed(site)) dropPlace(site);
  for (const record of [system, site].filter(isOpen)) Object.assign(record, { latitude, longitude });
  delete site.guessed_at;
}

/**
 * Notes that the phone was at a place at that time, ms. A new stay at the quick tests' customer's begins there only if
 * something was `begun` since the last one: a name or a note may be written anywhere.
 */
export function noteStay(
  project: ProjectRecord,
  { latitude, longitude }: Position,
  time: number,
  begun: readonly number[] = [],
): void {
  const stays = [...(project.stays ?? [])];
  const last = stays.at(-1);
  const from = Math.min(...begun.filter((one) => !last || one > last.to));
  const there = from <= time && { latitude, longitude };
  if (last && !isFar(last, { latitude, longitude }))
    stays.splice(-1, 1, { ...last, ...there, to: Math.max(last.to, time) });
  else if (there) stays.push({ from, to: time, ...there });
  project.stays = stays;
}

/** To be called when a test has been saved. Returns a callback for the phone's position, unless none is needed. */
export function placeWithTest(
  vars: Records & { siteOf(project: string): SiteRecord | undefined },
  key: string,
): ((here: Position) => void) | undefined {
  const { [key]: project = {} } = vars.projects;
  const served = () => [vars.siteOf(key) ?? {}, vars.equipment[project.equipmentKey ?? ''] ?? {}] as const;
  if (key !== STAGING) {
    const [site, system] = served();
    if (isPlaced(system) && isPlaced(site) && !isGuessed(site)) return undefined;
    return (here) => placeTested(site, system, here);
  }
  const time = Number(project.tests?.at(-1)?.timestamp_created);
  return (here) => {
    const times = testsAt(vars, STAGING).map(({ timestamp_created }) => Number(timestamp_created));
    // The next customer may have begun meanwhile.
    if (!times.includes(time)) return;
    noteStay(project, here, time, [time]);
    // Only the first test gives the site its place: later ones may be the next customer's, who gets his when he begins.
    if (times[0] === time) placeTested(...served(), here);
  };
}
