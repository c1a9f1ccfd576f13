import {
  copyOf,
  dropOtherName,
  hasOtherName,
  isLookedUp,
  isNamed,
  isOther,
  namesOf,
  restoreEntries,
} from '../../global-vars/names';
import { isFar, isGuessed } from '../../global-vars/on-site';
import { NOTED_SITE } from '../../global-vars/quick-tests';
import {
  factsOfLast,
  noteRenamed,
  endNamelessVisit,
  nextCustomer,
  timesAtSite,
  type NextCustomer,
} from '../../global-vars/next-customer';
import { defaultEquipment, defaultSite } from '../../global-vars/record-defaults';
import { allFields, NAMEPLATES, STAGING, type EquipmentRecord, type SiteRecord } from '../../global-vars/records';
import { makeCircuitActive } from '../state/active-circuit';
import { VISIT } from '../state/charge-progress';
import { initChargeAirflow } from '../state/charge-reset';
import type { EngineState } from '../state/engine-state';
import { makeHeatingActive } from '../state/heating-stage';
import { initialTitle24 } from '../state/title24';
import { CORRECTING, ENTERING, OF_FORMS, ON_THE_WAY, type Ages } from './ages';
import { heldForNext, isEnteredForNext } from './held-for-next';
import { copyOfSystem, jsonCopy } from '../../global-vars/copies';
import { loadTitle24 } from '../saved-tests/title24-load-save';
import { systemOf } from '../equipment/active-system';
import { ownSystem } from '../equipment/running-demo';

/*
 * Whom the quick tests serve, and whose tests are whose when another customer is named. The last one's name tells:
 * whoever entered it before his tests does so again, and so does whoever entered it after them.
 */

/** What has been entered of whom the quick tests serve now. An added site is somebody's, also before he is named. */
export function quickCustomer({ globalVars }: Pick<EngineState, 'globalVars'>): unknown {
  const site = globalVars.siteOf(STAGING);
  if (!site || (!isNamed(site) && globalVars.projects[STAGING].siteKey === STAGING)) return undefined;
  const { customer, location } = copyOf(site);
  return [customer, location];
}

/** Who is served now. Without a name, his house tells him from the next one. */
export function servedNow(engine: Pick<EngineState, 'globalVars'>): unknown {
  const { latitude, location } = engine.globalVars.siteOf(STAGING) ?? {};
  return quickCustomer(engine) ?? (latitude ? [latitude, location?.address] : undefined);
}

/** A form is about to write over the customer. The app may end before it is left. */
export function noteCustomer({ globalVars }: Pick<EngineState, 'globalVars'>): void {
  const site = globalVars.siteOf(STAGING);
  if (site) globalVars.sites[NOTED_SITE] ??= copyOf(site);
}

/** What the form showed when it was left. What else is known of a site was the last customer's. */
function enteredSite(now: SiteRecord, before: SiteRecord): SiteRecord {
  const isChanged = (field: string): boolean =>
    JSON.stringify(allFields(now)[field]) !== JSON.stringify(allFields(before)[field]);
  // An address that the phone had looked up before was that of the last one's house.
  const isEntered = (field: string): boolean =>
    ['site_name', 'customer'].includes(field) || isChanged(field) || (field === 'location' && !isLookedUp(now));
  const copy = copyOf(now);
  dropOtherName((copy.customer ??= {}), before.customer);
  const entered = Object.entries(copy).filter(([field]) => isEntered(field));
  return { ...defaultSite(), ...Object.fromEntries(entered) };
}

/** Customers without a name are known by their houses, also by those that the phone has found. */
function isAtNextHouse({ collaborators, globalVars }: EngineState, before: SiteRecord, next: SiteRecord): boolean {
  if (namesOf(next).length) return false;
  const pause = collaborators.clock.now() - (timesAtSite(globalVars).at(-1) ?? 0);
  const { latitude = before.latitude, longitude = before.longitude } = next;
  if (latitude === before.latitude && longitude === before.longitude)
    return isOther(before, next) && pause >= ON_THE_WAY;
  // The pin was moved there, or only put right.
  return !isGuessed(before) && isFar(before, { latitude: latitude!, longitude: longitude! }) && pause >= ENTERING;
}

/** The form has been left: has another customer been named? */
export function settleCustomer(engine: EngineState, ages: Ages): void {
  const { projects, sites } = engine.globalVars;
  const [before, site] = [sites[NOTED_SITE], engine.globalVars.siteOf(STAGING)];
  if (!before) return;
  delete sites[NOTED_SITE];
  if (!site) return;
  const isSaved = projects[STAGING].siteKey !== STAGING;
  const next = enteredSite(site, before);
  const wasNamed = isNamed(before);
  if (JSON.stringify(copyOf(site)) !== JSON.stringify(before)) noteRenamed(engine.globalVars);
  const isElsewhere = !wasNamed && isAtNextHouse(engine, before, next);
  const isUnnamed = !isNamed(next);
  if (isSaved ? !hasOtherName(before, next) : wasNamed ? !isOther(before, next) : isUnnamed && !isElsewhere) return;
  // Nobody gets the tests of a name that has only been taken out, or of the house before.
  const isWithout = isUnnamed || isElsewhere;
  const since = isWithout ? engine.collaborators.clock.now() : beginningOf(engine, ages, false, wasNamed);
  // A site that had no name gets this one, unless somebody else has been tested there.
  if (!wasNamed && !timesAtSite(engine.globalVars).some((time) => time < since)) return;
  restoreEntries(site, before);
  changeCustomer(engine, ages, { site: next }, since);
}

/** Another customer is served from now on: one of a saved site, or whoever has been entered. */
export function changeCustomer(
  engine: EngineState,
  ages: Ages,
  next: Pick<NextCustomer, 'site' | 'siteKey'>,
  since: number,
): void {
  begin(engine, ages, since, next);
  ages.renew('named');
}

/**
 * ms: from when on the tests and photos are the new customer's. The first line that fits decides:
 *
 *     the last customer …                             the new one gets …
 *     had no name, and the visit is over              what came within the last hour
 *     had only an address that the phone has found,
 *     longer ago than a name takes                    nothing
 *     had no name                                     what came after the way from house to house, else all
 *     was named a moment ago, and not tested since    all: his name is put right, but not by an added site
 *     was named after a test                          what came after the longest pause since, of 20 minutes at least
 *     was tested longer ago than a name takes         nothing
 *     was named before his tests                      what came after the way from house to house, else nothing
 */
export function beginningOf(
  engine: EngineState,
  ages: Ages,
  isAdded: boolean,
  wasNamed = quickCustomer(engine) !== undefined,
): number {
  const now = engine.collaborators.clock.now();
  const times = timesAtSite(engine.globalVars);
  const afterDrive = times.findLast((time, index) => time - times[index - 1] >= ON_THE_WAY);
  const { customer = now, named = 0 } = ages.times;
  if (!wasNamed) {
    if (now - (times.at(-1) ?? now) >= VISIT) return now - ON_THE_WAY;
    const isFound = isLookedUp(engine.globalVars.siteOf(STAGING) ?? {});
    return isFound && now - Math.max(customer, times.at(-1) ?? 0) > ENTERING ? now : (afterDrive ?? 0);
  }
  const since = [...times.filter((time) => time >= named), now];
  // Nobody can have been tested under that name since.
  if (!isAdded && now - named < CORRECTING && since.length === 1) return 0;
  if (times[0] < named) {
    const pauses = since.map((time, index) => time - (since[index - 1] ?? named));
    const longest = Math.max(...pauses);
    // In less, nobody gets to the next house and tests there.
    return longest < ENTERING ? now : since[pauses.indexOf(longest)];
  }
  if (now - (times.at(-1) ?? 0) > ENTERING) return now;
  return afterDrive ?? now;
}

/** After hours in which nobody has worked for the last customer, another one begins, who may have been tested by now. */
export function endVisit(engine: EngineState, ages: Ages): void {
  const { collaborators, globalVars } = engine;
  const now = collaborators.clock.now();
  const project = globalVars.projects[STAGING];
  if (!project) return;
  const isNameless = !servedNow(engine);
  const tests = timesAtSite(globalVars);
  // He was served when he was changed or tested last.
  const { customer: served = tests[0] } = ages.times;
  const times = [served, ...tests.filter((time) => time > served), now];
  const next = times.findLast((time, index) => time - times[index - 1] >= VISIT);
  if (!next) return;
  if (!isNameless) return begin(engine, ages, next, {});
  endNamelessVisit(globalVars, next, heldForNext(engine, tests, ages, next));
  endCharge(engine);
  void globalVars.storeProjectStructure();
}

/** Whoever has no name keeps what came before the way to the next house. False without one, or while a form may name him. */
export function leaveNameless(engine: EngineState, ages: Ages): boolean {
  const since = beginningOf(engine, ages, false, false);
  if (!since || NOTED_SITE in engine.globalVars.sites) return false;
  begin(engine, ages, since, {});
  return true;
}

/** A charge that has stayed with the last customer goes on no longer. */
function endCharge(engine: EngineState): void {
  const { activeProject, projects } = engine.globalVars;
  if (activeProject === STAGING && !projects[STAGING].guided_charge) initChargeAirflow(engine);
}

/** Entered together: the next one may live in the same town. */
const ADDRESS = ['address', 'city', 'zip'];

/** Of the answers to a program's questions only those of the next customer stay: the last one's permit is not his. */
function keepAnswers(engine: EngineState, isHis: (answer: string) => boolean): void {
  const isKept = (field: string): boolean => (ADDRESS.includes(field) ? ADDRESS.some(isHis) : isHis(field));
  const keptOf = (form: object) => Object.fromEntries(Object.entries(form).filter(([field]) => isKept(field)));
  const { energystar, title24 } = engine;
  const initial = initialTitle24();
  const project_information = { ...initial.project_information, ...keptOf(title24.project_information) };
  Object.assign(title24, { ...initial, project_information });
  // Of his system and its ducts, what the project has kept for him.
  loadTitle24(engine);
  engine.energystar = { project_information: keptOf(energystar.project_information) };
}

function begin(engine: EngineState, ages: Ages, since: number, next: Pick<NextCustomer, 'site' | 'siteKey'>): void {
  const { globalVars } = engine;
  const times = timesAtSite(globalVars);
  const held = heldForNext(engine, times, ages, since);
  nextCustomer(globalVars, { ...next, since, system: systemOfNext(engine, times, ages, since), held });
  endCharge(engine);
  if (globalVars.activeProject === STAGING) {
    for (const field of NAMEPLATES) Object.assign(engine, { [field]: globalVars.equipment[STAGING][field] ?? null });
    keepAnswers(engine, (answer) => isEnteredForNext(times, ages, since, OF_FORMS + answer));
    // His system may lack the circuit, or the stage, at which the last one's was left.
    makeCircuitActive(engine);
    makeHeatingActive(engine);
  }
  void globalVars.storeProjectStructure();
}

/** The gauges go on as they are. What else is known of the system is the last customer's, unless it was entered since. */
function systemOfNext(engine: EngineState, times: readonly number[], ages: Ages, since: number): EquipmentRecord {
  const { globalVars } = engine;
  const system = globalVars.equipmentOf(STAGING);
  const tested = factsOfLast(globalVars, since);
  const isTested = tested && NAMEPLATES.every((field) => (tested[field] ?? '') === (system?.[field] ?? ''));
  if (system && !isTested && isEnteredForNext(times, ages, since, 'system')) {
    const entered = globalVars.activeProject === STAGING ? ownSystem(engine, system) : system;
    // The answers to the energy code are those that the project has for him.
    const { cloud_id: _id, record_key: _key, siteKey: _site, title24: _answers, ...own } = copyOfSystem(entered);
    // He lives elsewhere.
    delete own.latitude;
    delete own.longitude;
    return own;
  }
  if (globalVars.activeProject !== STAGING || !system || engine.demo) return defaultEquipment();
  const shown = [...Object.keys(systemOf(engine)), 'targets'].filter((field) => field in system);
  return {
    ...defaultEquipment(),
    ...jsonCopy(Object.fromEntries(shown.map((field) => [field, allFields(system)[field]]))),
  };
}
