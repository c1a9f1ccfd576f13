import {
  copyOf,
  dropOtherDetails,
  dropOtherName,
  hasOtherTenant,
  isLookedUp,
  isNamed,
  isOtherCustomer,
  namesOf,
  restoreEntries,
} from '../../global-vars/names';
import { takeAlong } from '../../global-vars/begun-project';
import { isGuessed } from '../../global-vars/on-site';
import { isFar, positionOf, type Position } from '../../global-vars/positions';
import { NOTED_SITE } from '../../global-vars/quick-tests';
import { noteRenamed, nextCustomer, type NextCustomer } from '../../global-vars/next-customer';
import { defaultSite } from '../../global-vars/record-defaults';
import { allFields, NAMEPLATES, STAGING, type SiteRecord } from '../../global-vars/records';
import { takeEntries } from '../equipment/active-system';
import { takePowers } from '../equipment/electrical-settings';
import { makeCircuitActive } from '../state/active-circuit';
import { VISIT_LENGTH } from '../state/visit-length';
import { initChargeAirflow } from '../state/charge-reset';
import type { EngineState } from '../state/engine-state';
import { makeHeatingActive } from '../state/heating-stage';
import { initialTitle24 } from '../state/title24';
import { OF_FORMS, type Ages } from './ages';
import {
  isNearby,
  leftSince,
  namedSince,
  sinceElsewhere,
  sinceOtherHouse,
  sinceProject,
  staysSince,
  type VisitFacts,
} from './drive';
import { dropHeld, freshReadings } from './fresh-readings';
import { hasUnsavedReadings, heldReadings, NOTHING } from './gather-held';
import { heldForNext } from './held-for-next';
import { dropParts, systemOfNext } from './next-system';
import { quickCustomer } from './served-now';
import { workDone } from './work-done';
import { loadTitle24 } from '../saved-tests/title24-load-save';
import type { RecordsState } from '../saved-tests/records-state';

/*
 * Ends the visit of the quick tests' customer, and begins the next one's. `drive.ts` tells from which moment on
 * everything is the next customer's.
 */

/**
 * Keeps a copy of the customer before a form may write another one over him. The app may end while the form is open.
 */
export function noteCustomer({ globalVars }: Pick<EngineState, 'globalVars'>): void {
  const site = globalVars.siteOf(STAGING);
  if (site) globalVars.sites[NOTED_SITE] ??= copyOf(site);
}

/** The next customer's site: what the form showed when it was left. The rest of the record is the previous one's. */
function enteredSite(now: SiteRecord, before: SiteRecord): SiteRecord {
  const isChanged = (field: string): boolean =>
    JSON.stringify(allFields(now)[field]) !== JSON.stringify(allFields(before)[field]);
  // An unchanged address that the phone had looked up is that of the previous customer's house.
  const isEntered = (field: string): boolean =>
    ['site_name', 'customer'].includes(field) || isChanged(field) || (field === 'location' && !isLookedUp(now));
  const copy = copyOf(now);
  dropOtherName((copy.customer ??= {}), before.customer);
  const entered = Object.entries(copy).filter(([field]) => isEntered(field));
  return { ...defaultSite(), ...Object.fromEntries(entered) };
}

/** Whether two customers without a name live in different houses. */
function isAtOtherHouse(before: SiteRecord, next: SiteRecord): boolean {
  const { latitude = before.latitude, longitude = before.longitude } = next;
  if (latitude === before.latitude && longitude === before.longitude) return isOtherCustomer(before, next);
  // The site's pin was moved: to another house, or only a little.
  return !isGuessed(before) && isFar(before, { latitude: latitude!, longitude: longitude! });
}

const isServedBefore = ({ done, tests }: VisitFacts, since: number): boolean =>
  [...tests, ...done.map(([, to]) => to)].some((time) => time < since);

/** Whether the phone is known to be at another house than that of the previous customer. */
const isElsewhere = (before: SiteRecord, { here, ...work }: VisitFacts): boolean =>
  !!here && (sinceElsewhere(work, here) !== undefined || (!isGuessed(before) && isFar(before, here)));

/** The form has been left: begins the next customer, if one was named there. `here`: where the phone was meanwhile. */
export function settleCustomer(engine: RecordsState, ages: Ages, here?: Position): void {
  const { projects, sites } = engine.globalVars;
  const [before, site] = [sites[NOTED_SITE], engine.globalVars.siteOf(STAGING)];
  if (!before) return;
  delete sites[NOTED_SITE];
  if (!site) return;
  const isSaved = projects[STAGING].siteKey !== STAGING;
  const next = enteredSite(site, before);
  const wasNamed = isNamed(before);
  if (JSON.stringify(copyOf(site)) !== JSON.stringify(before)) noteRenamed(engine.globalVars);
  const isHouse = !wasNamed && !namesOf(next).length && isAtOtherHouse(before, next);
  const isUnnamed = !isNamed(next) && !isHouse;
  if (isSaved ? !hasOtherTenant(before, next) : wasNamed ? !isOtherCustomer(before, next) : isUnnamed) return;
  const work = workDone(engine, ages, before, wasNamed, here);
  // If the name was only deleted, the tests stay with the previous customer. A typed name is that of the customer at
  // the address that the phone had found.
  const since = isUnnamed ? work.now : isHouse ? sinceOtherHouse(work) : namedSince({ ...work, found: undefined });
  if (since === undefined) return;
  // A nameless customer gets this name, unless the previous work was for somebody else.
  if (!wasNamed && !isServedBefore(work, since)) return;
  // Otherwise the name was only corrected.
  if (since) dropOtherDetails(next, before, isElsewhere(before, work));
  restoreEntries(site, before);
  begin(engine, ages, since, work, { site: next });
}

/** The technician has chosen a saved site for the quick tests, or added one (`isAdded`): its customer begins. */
export function chooseCustomer(
  engine: RecordsState,
  ages: Ages,
  siteKey: string,
  isAdded: boolean,
  here?: Position,
): void {
  const wasNamed = quickCustomer(engine) !== undefined;
  const work = workDone(engine, ages, engine.globalVars.siteOf(STAGING), wasNamed, here);
  const [last, house] = [work.stays.at(-1), positionOf(engine.globalVars.sites[siteKey])];
  const livesThere = !!last && !!house && !isFar(last, house);
  // How far away the next customer lives is known only if the phone has noted its place since the last work.
  const isPlaced = !!last && [...work.tests, ...work.done.map(([, to]) => to)].every((time) => time <= last.to);
  const livesFar = isPlaced && !!house && !livesThere;
  const since = namedSince({ ...work, livesFar, found: livesThere ? undefined : work.found }, isAdded);
  begin(engine, ages, since, work, { siteKey });
}

/**
 * Begins the next customer, without a name, if the technician has left the present one by now. `tested`: when the
 * technician was at the system whose test is about to be saved, ms.
 */
export function endVisit(engine: RecordsState, ages: Ages, tested?: number): void {
  const { globalVars } = engine;
  if (!globalVars.projects[STAGING] || NOTED_SITE in globalVars.sites) return;
  const isNamed = quickCustomer(engine) !== undefined;
  const work = workDone(engine, ages, globalVars.siteOf(STAGING), isNamed);
  if (tested) work.tests = [...work.tests, tested].sort((one, other) => one - other);
  const since = leftSince(work);
  if (since) begin(engine, ages, since, work, {});
}

/**
 * A new project takes along what was entered for it in the quick tests. `isHere`: the phone has found out since that the
 * project is at their customer's house. Returns since when that was entered, ms; undefined if there was nothing.
 */
export function handOver(engine: RecordsState, ages: Ages, project: string, isHere = false): number | undefined {
  const { globalVars } = engine;
  const [site, chosen] = [globalVars.siteOf(STAGING), globalVars.siteOf(project)];
  if (!globalVars.projects[STAGING]) return undefined;
  const work = workDone(engine, ages, site, quickCustomer(engine) !== undefined);
  // At the same house, a pause between readings was no drive.
  const since = sinceProject(isHere ? { ...work, read: [] } : work);
  // If the project is at the house of the last test, what was entered since belongs to both.
  if (since === undefined || (isHere && since)) return undefined;
  // The project is for somebody else, who was chosen from the cloud: the quick tests' customer is still expected.
  if (!since && site && chosen && namesOf(chosen).length && hasOtherTenant(site, chosen)) return undefined;
  const hasPlate = ages.isSince(since, 'nameplate');
  takeAlong(globalVars, project, { since, hasPlate, before: ages.systemBefore(since) });
  if (!since) ages.beginNextCustomer(false);
  else {
    const before = [...work.tests, ...work.done.map(([from]) => from)].filter((time) => time < since);
    ages.forgetSystem(since, Math.max(...before));
  }
  void globalVars.storeProjectStructure();
  return since;
}

/** Ends the guided charge on the screen, if it belongs to the previous customer. */
function endCharge(engine: EngineState): void {
  const { activeProject, projects } = engine.globalVars;
  if (activeProject === STAGING && !projects[STAGING].guided_charge) initChargeAirflow(engine);
}

/** Counts as one answer: a new street may come with an unchanged city. */
const ADDRESS = ['address', 'city', 'zip'];

/** Keeps only those answers to a program's questions that were given for the next customer, such as his permit. */
function keepAnswers(engine: EngineState, isHis: (answer: string) => boolean): void {
  const isKept = (field: string): boolean => (ADDRESS.includes(field) ? ADDRESS.some(isHis) : isHis(field));
  const keptOf = (form: object) => Object.fromEntries(Object.entries(form).filter(([field]) => isKept(field)));
  const { energystar, title24 } = engine;
  const initial = initialTitle24();
  const project_information = { ...initial.project_information, ...keptOf(title24.project_information) };
  Object.assign(title24, { ...initial, project_information });
  // The answers about his system and its ducts come from the project.
  loadTitle24(engine);
  engine.energystar = { project_information: keptOf(energystar.project_information) };
}

/** Whether anything on the gauges is in no test yet. Tests older than four hours hold equal values only by chance. */
const isUnsaved = (engine: RecordsState): boolean =>
  hasUnsavedReadings(engine, engine.collaborators.clock.now() - VISIT_LENGTH);

/** What was typed or captured up to the previous customer's last test leaves the gauges. `until`: when that was, ms. */
function dropTyped(engine: RecordsState, ages: Ages, until: number): void {
  // Readings get their age once a second: the newest may lack one.
  const isSince = (name: string): boolean => !((ages.times[name] ?? Infinity) <= until);
  // During a demo, these are the readings that come back when it ends.
  if (engine.demo) {
    engine.demo.held &&= freshReadings(engine.demo.held, isSince);
    return;
  }
  dropHeld(engine, heldReadings(engine) ?? NOTHING, (family, key) => !isSince(`${family}.${key}`));
  takePowers(engine, engine.globalVars.equipmentOf());
  takeEntries(engine);
}

/** ms that a phone needs to find its place. If the last work is longer ago, it noticed the new house late. */
const FINDING = 60_000;

/**
 * The next customer begins, to whom everything since then belongs: the one who was just entered (`next.site`), that of
 * a saved site (`next.siteKey`), or one without a name.
 */
function begin(
  engine: RecordsState,
  ages: Ages,
  since: number,
  work: VisitFacts,
  next: Pick<NextCustomer, 'site' | 'siteKey'>,
): void {
  const { globalVars } = engine;
  const held = heldForNext(engine, work, ages, since);
  // `since` is 0 for a first name: all earlier work was for this customer, and there is no previous system.
  const [lastSystem, stays] = [since ? ages.systemBefore(since) : undefined, staysSince(work, since)];
  const isNamed = !!next.site || !!next.siteKey;
  const isRead = ages.isReadSince(work.tests.at(-1) ?? 0) && isUnsaved(engine);
  const isTested = work.tests.some((time) => time >= since);
  const isMeasured = isRead || isTested || !!held.guided_charge;
  // If the phone noticed the new house late, the stages and circuits on the screen are the next customer's already.
  const worked = Math.max(since, ...work.deeds.map(([, to]) => to));
  const isFoundLate = !isNamed && stays.length > 0 && work.now - worked >= FINDING;
  const keepsParts = isMeasured || isFoundLate;
  const system = systemOfNext(engine, ages, since, keepsParts);
  nextCustomer(globalVars, { ...next, since, system, lastSystem, held, stays });
  ages.beginNextCustomer(isNamed, !isNamed && stays.length ? since : 0);
  endCharge(engine);
  if (globalVars.activeProject === STAGING) {
    // The next customer has no test yet that could hold what instruments go on sending.
    if (!isTested) for (const sender of engine.senders.heating.values()) sender.isSaved = undefined;
    // A fault that was dismissed at the previous customer's system may be real at this one.
    if (isNamed && !isTested && !ages.isSince(since, 'dismissed')) engine.diagnostics.multi_point_analysis_cleared = [];
    const lastTest = work.tests.findLast((time) => time < since);
    // If the visit only ended because nobody worked for four hours, the gauges stay as they are until the next reading.
    const hasCome = isNamed || isTested || work.done.some(([, to]) => to >= since);
    if (lastTest !== undefined && hasCome && (isNamed || !isNearby(work, since))) dropTyped(engine, ages, lastTest);
    for (const field of NAMEPLATES) Object.assign(engine, { [field]: globalVars.equipment[STAGING][field] ?? null });
    keepAnswers(engine, (answer) => ages.isSince(since, OF_FORMS + answer));
    if (!keepsParts) {
      dropParts(engine);
      engine.multi_circuit_mode = !!globalVars.equipment[STAGING].multi_circuit;
    }
    // The next system may lack the circuit or stage on the screen. Without measurements, it begins at the first one.
    makeCircuitActive(engine, isMeasured ? undefined : '');
    makeHeatingActive(engine, isMeasured ? undefined : '');
  }
  void globalVars.storeProjectStructure();
}
