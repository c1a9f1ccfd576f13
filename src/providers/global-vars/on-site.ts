import { isLookedUp } from './names';
import { isFar, type Placed, type Position } from './positions';
import { earlierSystemsAt, testsOf, type Records } from './quick-tests';
import { STAGING, type EquipmentRecord, type ProjectRecord, type SiteRecord } from './records';

/*
 * Where a customer lives. A phone knows only where it is itself:
 *
 *     before the first test       that is a guess of where the site is (`guessed_at`)
 *     when a test is saved        whoever saves it stands beside the system: both are placed, unless somebody has placed them
 *     an hour after the last one  it says nothing of the customer any more
 */

/** ms around a test in which the phone is still where it was taken. */
export const ON_SITE = 3_600_000;

/** Of a project, or of whom the quick tests serve now. */
const testsAt = (vars: Records, project: string) =>
  project === STAGING
    ? testsOf(vars, STAGING, ...earlierSystemsAt(vars, STAGING))
    : (vars.projects[project]?.tests ?? []);

/** ms since the last of those tests; NaN before the first one. */
export function sinceTested(vars: Records, project: string): number {
  const times = testsAt(vars, project).map(({ timestamp_created }) => Number(timestamp_created) || 0);
  return times.length ? Date.now() - Math.max(...times) : NaN;
}

/** The technician may have gone home since. */
export const hasLeft = (vars: Records, project: string): boolean => sinceTested(vars, project) > ON_SITE;

const isPlaced = (record: Placed): boolean => !!record.latitude && !!record.longitude;
const placeOf = ({ latitude, longitude }: Placed): string => `${latitude},${longitude}`;

/** Nobody has placed the site yet. */
export const isGuessed = (site: SiteRecord): boolean => site.guessed_at === placeOf(site);

export function guessPlace(site: SiteRecord, { latitude, longitude }: Position): void {
  Object.assign(site, { latitude, longitude, guessed_at: placeOf({ latitude, longitude }) });
}

/** That was the place of something else, and so is the address that the phone has looked up there. */
function dropPlace(site: SiteRecord): void {
  if (isLookedUp(site)) {
    Object.assign(site.location!, { address: '', city: '', state: '', zip: '', country: '' });
    site.googleAddress = '';
  }
  delete site.latitude;
  delete site.longitude;
}

/** Whoever tests that system stands beside it. What somebody else has placed stays. */
export function placeTested(site: SiteRecord, system: EquipmentRecord, { latitude, longitude }: Position): void {
  const isOpen = (record: Placed): boolean => !isPlaced(record) || (record === site && isGuessed(site));
  if (isFar(site, { latitude, longitude }) && isGuessed(site)) dropPlace(site);
  for (const record of [system, site].filter(isOpen)) Object.assign(record, { latitude, longitude });
  delete site.guessed_at;
}

/**
 * The quick tests' customer is served where the phone is at that time, if anything was `begun` beside a system since he was
 * last seen. A name or a note may be written anywhere.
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

/** A test has just been saved: gives what is to be done with the phone's place, or nothing where it isn't needed. */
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
    // Later tests may be the next customer's, who is placed once he begins.
    if (times[0] === time) placeTested(...served(), here);
  };
}
