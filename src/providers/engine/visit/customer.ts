import { turnCharge } from '../../global-vars/earlier-systems';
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
import { takeAlong } from '../../global-vars/quick-tests/begun-project';
import { isGuessed } from '../../global-vars/quick-tests/on-site';
import { isFar, positionOf, type Position } from '../../global-vars/positions';
import { NOTED_SITE, noteRenamed } from '../../global-vars/quick-tests/quick-tests';
import { nextCustomer, type NextCustomer } from '../../global-vars/quick-tests/next-customer';
import { renewSystem } from '../../global-vars/quick-tests/renewed-system';
import { defaultSite } from '../../global-vars/record-defaults';
import { allFields, NAMEPLATES, STAGING, type SiteRecord } from '../../global-vars/records';
import { takeEntries } from '../equipment/active-system';
import { takePowers } from '../equipment/electrical-settings';
import { makeCircuitActive } from '../state/active-circuit';
import { VISIT_LENGTH } from '../state/visit-length';
import { initChargeAirflow } from '../state/charge-reset';
import type { EngineState } from '../state/engine-state';
import { makeHeatingActive } from '../state/heating-stage';
import { leaveAnalyzer } from '../state/left-analyzer';
import { dropEnded, forgetSaved } from '../state/live-readings';
import { dropSubmitted } from '../state/taken-off';
import { initialTitle24 } from '../state/title24';
import { OF_FORMS, OF_PROJECT, type Ages } from './ages';
import {
  arrivalAtNewHouse,
  arrivalAtTested,
  firstWorkplace,
  isNextStayNearPrevious,
  lastWorkplaceBefore,
  POSITION_ERROR,
  startAtOtherHouse,
  startOfGiven,
  startOfNamedNext,
  startOfNamelessNext,
  startOfProjectWork,
  workingStaysSince,
  type VisitFacts,
} from './drive';
import { dropHeld, freshReadings, heldValues } from './fresh-readings';
import { hasUnsavedReadings, heldReadings, NOTHING } from './gather-held';
import { heldForNext } from './held-for-next';
import { dropParts, systemOfNext } from './next-system';
import { quickCustomer } from './served-now';
import { gatherFacts } from './visit-facts';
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

/** Whether two customers live in different houses, and neither has a name. */
function isAtOtherHouse(before: SiteRecord, next: SiteRecord): boolean {
  if (isNamed(before) || namesOf(next).length) return false;
  const { latitude = before.latitude, longitude = before.longitude } = next;
  if (latitude === before.latitude && longitude === before.longitude) return isOtherCustomer(before, next);
  // The site's pin was moved: to another house, or only a little.
  return !isGuessed(before) && isFar(before, { latitude: latitude!, longitude: longitude! });
}

/** Whether the form tells of another customer now, and not more of the same one. `isSaved`: it shows a saved site. */
function isOtherOnForm(before: SiteRecord, next: SiteRecord, isSaved: boolean): boolean {
  // A saved site stays one house, however its address is corrected.
  if (isSaved) return hasOtherTenant(before, next);
  if (isNamed(before)) return isOtherCustomer(before, next);
  return isNamed(next) || isAtOtherHouse(before, next);
}

/** Whether anything was done or entered before the next customer began. */
const isServedBefore = ({ done, tests }: VisitFacts, since: number): boolean =>
  [...tests, ...done.map(([, to]) => to)].some((time) => time < since);

/** Whether the phone is known to be at another house than that of the previous customer. */
const isElsewhere = (before: SiteRecord, { here, ...facts }: VisitFacts): boolean =>
  !!here && (arrivalAtNewHouse(facts, here) !== undefined || (!isGuessed(before) && isFar(before, here)));

/**
 * Begins the next customer, if one was named on the form that was just left. `here`: where the phone was while it was
 * open.
 */
export function settleCustomer(engine: RecordsState, ages: Ages, here?: Position): void {
  const { projects, sites } = engine.globalVars;
  const [before, site] = [sites[NOTED_SITE], engine.globalVars.siteOf(STAGING)];
  if (!before) return;
  delete sites[NOTED_SITE];
  if (!site) return;
  const isSaved = projects[STAGING].siteKey !== STAGING;
  const next = enteredSite(site, before);
  if (JSON.stringify(copyOf(site)) !== JSON.stringify(before)) noteRenamed(engine.globalVars);
  if (!isOtherOnForm(before, next, isSaved)) return;
  const [wasNamed, isHouse] = [isNamed(before), isAtOtherHouse(before, next)];
  const isDeleted = !isNamed(next) && !isHouse;
  const facts = gatherFacts(engine, ages, before, wasNamed, here);
  // If the name was only deleted, the tests stay with the previous customer. A typed name is that of the customer at
  // the address that the phone had found.
  const typed = { ...facts, found: undefined };
  const since = isDeleted ? facts.now : isHouse ? startAtOtherHouse(facts) : startOfNamedNext(typed);
  if (since === undefined) return;
  // A nameless customer gets this name, unless the previous work was for somebody else.
  if (!wasNamed && !isServedBefore(facts, since)) return;
  // If `since` is 0, only the name was corrected: all other details stay.
  // Where the phone knows no place, a saved customer's address stays with him.
  if (since) dropOtherDetails(next, before, isElsewhere(before, facts) || (isSaved && !here));
  restoreEntries(site, before);
  begin(engine, ages, since, facts, { site: next });
}

/** Begins the customer of a saved site that the technician has chosen for the quick tests, or added (`isAdded`). */
export function chooseCustomer(
  engine: RecordsState,
  ages: Ages,
  siteKey: string,
  isAdded: boolean,
  here?: Position,
): void {
  const wasNamed = quickCustomer(engine) !== undefined;
  const facts = gatherFacts(engine, ages, engine.globalVars.siteOf(STAGING), wasNamed, here);
  const [last, house] = [facts.stays.at(-1), positionOf(engine.globalVars.sites[siteKey])];
  const livesThere = !!last && !!house && !isFar(last, house);
  // How far away the next customer lives is known only if the phone has noted its place since the last work.
  const isPlaced = !!last && [...facts.tests, ...facts.done.map(([, to]) => to)].every((time) => time <= last.to);
  const livesFar = isPlaced && !!house && !livesThere;
  const since = startOfNamedNext({ ...facts, livesFar, found: livesThere ? undefined : facts.found }, isAdded);
  begin(engine, ages, since, facts, { siteKey });
}

/** Begins the customer to whom the technician gives the latest test by hand: the quick tests serve him already. */
export function turnToTested(engine: RecordsState, ages: Ages, siteKey: string): void {
  const facts = gatherFacts(engine, ages, engine.globalVars.siteOf(STAGING), true);
  const since = startOfGiven(facts, ages.times['nameplate']);
  // He may have been tested before, so that the readings on the gauges are his, too.
  begin(engine, ages, since, facts, { siteKey }, Math.min(since, arrivalAtTested(facts)));
}

/**
 * Begins the next customer, who has no name yet, if the technician has left the present one. `Visit` calls this now and
 * then, before a test is saved, and before a form about the customer opens: while that is open, it does nothing.
 * `tested`: when the technician was at the system whose test is about to be saved, ms.
 */
export function endVisit(engine: RecordsState, ages: Ages, tested?: number): void {
  const { globalVars } = engine;
  if (!globalVars.projects[STAGING] || NOTED_SITE in globalVars.sites) return;
  const isNamed = quickCustomer(engine) !== undefined;
  const facts = gatherFacts(engine, ages, globalVars.siteOf(STAGING), isNamed);
  if (tested) facts.tests = [...facts.tests, tested].sort((one, other) => one - other);
  const since = startOfNamelessNext(facts);
  if (since) begin(engine, ages, since, facts, {});
  dropTypedAtPrevious(engine, ages, facts);
}

/**
 * Gives a new project what was entered for it in the quick tests. `isHere`: the phone has found out since that the
 * project is at their customer's house. Returns since when that was entered, ms (0: the customer was only entered);
 * undefined if there was nothing.
 */
export function handOver(engine: RecordsState, ages: Ages, project: string, isHere = false): number | undefined {
  const { globalVars } = engine;
  const [site, chosen] = [globalVars.siteOf(STAGING), globalVars.siteOf(project)];
  if (!globalVars.projects[STAGING]) return undefined;
  const facts = gatherFacts(engine, ages, site, quickCustomer(engine) !== undefined);
  // At the same house, a pause between readings was no drive.
  const since = startOfProjectWork(isHere ? { ...facts, read: [] } : facts);
  // If the project is at the house of the last test, what was entered since belongs to both.
  if (since === undefined || (isHere && since)) return undefined;
  // The project is for somebody else, who was chosen from the cloud: the quick tests' customer is still expected.
  if (!since && site && chosen && namesOf(chosen).length && hasOtherTenant(site, chosen)) return undefined;
  const hasPlate = ages.isSince(since, 'nameplate');
  if (!since) noteWorkplace(engine, facts, facts.now);
  takeAlong(globalVars, project, { since, hasPlate, before: ages.systemBefore(since) });
  if (!since) ages.beginNextCustomer(false);
  else {
    const before = [...facts.tests, ...facts.done.map(([from]) => from)].filter((time) => time < since);
    ages.forgetSystem(since, Math.max(...before));
  }
  void globalVars.storeProjectStructure();
  return since;
}

/**
 * Turns to another system of the present customer, at which the technician has been since then, ms. The charge that was
 * left stays with the previous one.
 */
export function beginOtherSystem(engine: RecordsState, ages: Ages, since: number): void {
  const { globalVars } = engine;
  const project = globalVars.projects[STAGING];
  const { time = since } = project.guided_charge ?? {};
  const end = ages.beginCorrection();
  const system = systemOfNext(engine, ages, since, false);
  turnCharge(project, `${time}`, globalVars.newKey());
  renewSystem(globalVars, system, true);
  dropTyped(engine, ages, since);
  end(time, heldValues(engine, heldReadings(engine)));
  void globalVars.storeProjectStructure();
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

/** Takes what was typed or captured until the previous customer's last test off the gauges. `until`: its time, ms. */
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

/** Notes where the present customer was served. To be called before the next one begins, who is served `since` then, ms. */
function noteWorkplace({ globalVars }: RecordsState, facts: VisitFacts, since: number): void {
  const project = globalVars.projects[STAGING];
  project.previous_stay = lastWorkplaceBefore(facts, since) ?? project.previous_stay;
}

/** Takes what was typed at the previous customer's house off the gauges, once the present one is served at another. */
function dropTypedAtPrevious(engine: RecordsState, ages: Ages, facts: VisitFacts): void {
  const { activeProject, projects } = engine.globalVars;
  const { previous_stay: previous, stays = [] } = projects[STAGING];
  const served = previous && firstWorkplace({ ...facts, stays });
  if (!served || activeProject !== STAGING) return;
  delete projects[STAGING].previous_stay;
  if (isFar(previous, served, POSITION_ERROR)) dropTyped(engine, ages, previous.to);
}

/** ms that a phone needs to find its place. If the last work is longer ago, it noticed the new house late. */
const FINDING = 60_000;

/**
 * Begins the next customer, to whom everything since then belongs: the one on the form that was left (`next.site`), the
 * one at a saved site (`next.siteKey`), or one of whom nothing was entered yet. `arrived`: since when the readings and
 * the guided charge on the screen are his, ms.
 */
function begin(
  engine: RecordsState,
  ages: Ages,
  since: number,
  facts: VisitFacts,
  next: Pick<NextCustomer, 'site' | 'siteKey'>,
  arrived = since,
): void {
  const { globalVars } = engine;
  const held = heldForNext(engine, facts, ages, since);
  const project = globalVars.projects[STAGING];
  const { guided_charge } = project;
  if (guided_charge && ages.isSince(arrived, `${OF_PROJECT}guided_charge`)) held.guided_charge = guided_charge;
  // `since` is 0 if all earlier work was for this customer: then there is no previous system.
  const [previousSystem, stays] = [since ? ages.systemBefore(since) : undefined, workingStaysSince(facts, since)];
  // Also if the previous customer's name was only deleted.
  const isEntered = !!next.site || !!next.siteKey;
  const isRead = ages.isReadSince(facts.tests.at(-1) ?? 0) && isUnsaved(engine);
  const isTested = facts.tests.some((time) => time >= since);
  // His first test may be about to be saved.
  const isSaved = !!project.tests?.some(({ timestamp_created: time }) => Number(time) >= since);
  const isMeasured = isRead || isTested || !!held.guided_charge;
  // If the phone noticed the new house late, the stages and circuits on the screen are the next customer's already.
  const worked = Math.max(since, ...facts.deeds.map(([, to]) => to));
  const isFoundLate = !isEntered && stays.length > 0 && facts.now - worked >= FINDING;
  const keepsParts = isMeasured || isFoundLate;
  const system = systemOfNext(engine, ages, since, keepsParts);
  noteWorkplace(engine, facts, arrived);
  nextCustomer(globalVars, { ...next, since, system, previousSystem, held, stays });
  ages.beginNextCustomer(isEntered, !isEntered && stays.length ? since : 0);
  endCharge(engine);
  if (globalVars.activeProject === STAGING) {
    // The next customer has no test yet that could hold what instruments have left or go on sending.
    if (!isSaved) {
      dropEnded(engine);
      forgetSaved(engine);
      dropSubmitted(engine);
    }
    // A fault that was dismissed at the previous customer's system may be real at this one.
    if (isEntered && !isTested && !ages.isSince(since, 'dismissed'))
      engine.diagnostics.multi_point_analysis_cleared = [];
    const lastTest = facts.tests.findLast((time) => time < arrived);
    // The previous customer's last test holds what the analyzer measures.
    if (engine.analyzing && engine.analyzing.since <= (lastTest ?? 0)) leaveAnalyzer(engine);
    // If the visit only ended because nobody worked for four hours, the gauges stay as they are until the next reading.
    const hasCome = isEntered || isTested || facts.done.some(([, to]) => to >= since);
    if (lastTest !== undefined && hasCome && (isEntered || !isNextStayNearPrevious(facts, since)))
      dropTyped(engine, ages, lastTest);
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
