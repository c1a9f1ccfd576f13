import {
  copyOf,
  dropOtherName,
  hasOtherTenant,
  isLookedUp,
  isNamed,
  isOther,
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
import { VISIT } from '../state/charge-progress';
import { initChargeAirflow } from '../state/charge-reset';
import type { EngineState } from '../state/engine-state';
import { makeHeatingActive } from '../state/heating-stage';
import { initialTitle24 } from '../state/title24';
import { OF_FORMS, type Ages } from './ages';
import { leftSince, namedSince, sinceLastTest, sinceOtherHouse, staysSince, type Work } from './drive';
import { dropHeld, freshReadings, heldValues } from './fresh-readings';
import { hasUnsavedReadings, heldReadings, NOTHING } from './gather-held';
import { heldForNext } from './held-for-next';
import { dropParts, systemOfNext } from './next-system';
import { quickCustomer } from './served-now';
import { workDone } from './work-done';
import { loadTitle24 } from '../saved-tests/title24-load-save';
import type { RecordsState } from '../saved-tests/records-state';

/* Whom the quick tests serve. `drive.ts` tells what is whose when another customer begins. */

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
function isAtOtherHouse(before: SiteRecord, next: SiteRecord): boolean {
  const { latitude = before.latitude, longitude = before.longitude } = next;
  if (latitude === before.latitude && longitude === before.longitude) return isOther(before, next);
  // The pin was moved there, or only put right.
  return !isGuessed(before) && isFar(before, { latitude: latitude!, longitude: longitude! });
}

const isServedBefore = ({ done, tests }: Work, since: number): boolean =>
  [...tests, ...done.map(([, to]) => to)].some((time) => time < since);

/** The form has been left: has another customer been named? `here`: where the phone was meanwhile. */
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
  if (isSaved ? !hasOtherTenant(before, next) : wasNamed ? !isOther(before, next) : isUnnamed) return;
  const work = workDone(engine, ages, before, wasNamed, here);
  // Nobody gets the tests of a name that has only been taken out. One that is typed goes with the address found before.
  const since = isUnnamed ? work.now : isHouse ? sinceOtherHouse(work) : namedSince({ ...work, found: undefined });
  if (since === undefined) return;
  // A site that had no name gets this one, unless somebody else has been tested there.
  if (!wasNamed && !isServedBefore(work, since)) return;
  restoreEntries(site, before);
  begin(engine, ages, since, work, { site: next });
}

/** The quick tests turn to one of the saved sites, or to one that has just been added. */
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
  // The phone may have missed where he has worked since.
  const isPlaced = !!last && [...work.tests, ...work.done.map(([, to]) => to)].every((time) => time <= last.to);
  const livesFar = isPlaced && !!house && !livesThere;
  const since = namedSince({ ...work, livesFar, found: livesThere ? undefined : work.found }, isAdded);
  begin(engine, ages, since, work, { siteKey });
}

/** The customer has been left: the next one begins, who may have been tested by now, without a name. */
export function endVisit(engine: RecordsState, ages: Ages): void {
  const { globalVars } = engine;
  if (!globalVars.projects[STAGING] || NOTED_SITE in globalVars.sites) return;
  const isNamed = quickCustomer(engine) !== undefined;
  const work = workDone(engine, ages, globalVars.siteOf(STAGING), isNamed);
  const since = leftSince(work);
  if (since) begin(engine, ages, since, work, {});
}

/** A project begins, and takes along what was entered for it. */
export function handOver(engine: RecordsState, ages: Ages, project: string): void {
  const { globalVars } = engine;
  if (!globalVars.projects[STAGING]) return;
  const work = workDone(engine, ages, globalVars.siteOf(STAGING), quickCustomer(engine) !== undefined);
  const since = work.tests.length ? sinceLastTest(work) : 0;
  // At the house of the last test, it belongs to both.
  if (since === undefined) return;
  const hasPlate = ages.isSince(since, 'nameplate');
  takeAlong(globalVars, project, { since, hasPlate, before: ages.systemBefore(since) });
  if (since) ages.forgetSystem(since, work.tests.at(-1)!);
  else ages.turn(false);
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

/** A test that is older holds none of what is on the gauges, though he may have typed the same. */
const isUnsaved = (engine: RecordsState): boolean =>
  hasUnsavedReadings(engine, engine.collaborators.clock.now() - VISIT);

/** What was typed or captured until then leaves the gauges: the previous customer's last test has it. */
function dropTyped(engine: RecordsState, ages: Ages, until: number): void {
  // What was typed last may have no age yet.
  const isSince = (name: string): boolean => !((ages.times[name] ?? Infinity) <= until);
  // When it ends, the gauges show what was held before.
  if (engine.demo) {
    engine.demo.held &&= freshReadings(engine.demo.held, isSince);
    return;
  }
  dropHeld(engine, heldReadings(engine) ?? NOTHING, (family, key) => !isSince(`${family}.${key}`));
  takePowers(engine, engine.globalVars.equipmentOf());
  takeEntries(engine);
}

/** ms in which a phone finds out where it is, and nobody has looked at the gauges. */
const FINDING = 60_000;

/** Another customer is served from now on: one of a saved site, whoever has been entered, or nobody that is known. */
function begin(
  engine: RecordsState,
  ages: Ages,
  since: number,
  work: Work,
  next: Pick<NextCustomer, 'site' | 'siteKey'>,
): void {
  const { globalVars } = engine;
  const held = heldForNext(engine, work, ages, since);
  // Before a first name, all was his.
  const [lastSystem, stays] = [since ? ages.systemBefore(since) : undefined, staysSince(work, since)];
  const isNamed = !!next.site || !!next.siteKey;
  const isRead = ages.isReadSince(work.tests.at(-1) ?? 0) && isUnsaved(engine);
  const isTested = work.tests.some((time) => time >= since);
  const isMeasured = isRead || isTested || !!held.guided_charge;
  // Whom the phone has found late is at work with them.
  const worked = Math.max(since, ...work.deeds.map(([, to]) => to));
  const isFoundLate = !isNamed && stays.length > 0 && work.now - worked >= FINDING;
  const keepsParts = isMeasured || isFoundLate;
  const system = systemOfNext(engine, ages, since, keepsParts);
  nextCustomer(globalVars, { ...next, since, system, lastSystem, held, stays });
  ages.turn(isNamed);
  endCharge(engine);
  if (globalVars.activeProject === STAGING) {
    // No test of his holds what instruments go on sending.
    if (!isTested) for (const sender of engine.senders.heating.values()) sender.isSaved = undefined;
    // What was dismissed beside the last one's system may be amiss here.
    if (isNamed && !isTested && !ages.isSince(since, 'dismissed')) engine.diagnostics.multi_point_analysis_cleared = [];
    const lastTest = work.tests.findLast((time) => time < since);
    // Four hours after the last work nobody has come yet, and the gauges stay as they are until the next reading.
    const hasCome = isNamed || work.done.some(([, to]) => to >= since);
    if (lastTest !== undefined && hasCome) dropTyped(engine, ages, lastTest);
    for (const field of NAMEPLATES) Object.assign(engine, { [field]: globalVars.equipment[STAGING][field] ?? null });
    keepAnswers(engine, (answer) => ages.isSince(since, OF_FORMS + answer));
    if (!keepsParts) {
      dropParts(engine);
      engine.multi_circuit_mode = !!globalVars.equipment[STAGING].multi_circuit;
    }
    // His system may lack the circuit, or the stage, at which the last one's was left. A new one begins at the first.
    makeCircuitActive(engine, isMeasured ? undefined : '');
    makeHeatingActive(engine, isMeasured ? undefined : '');
    // What changes from now on, the technician enters.
    ages.note(heldValues(engine, heldReadings(engine)));
  }
  void globalVars.storeProjectStructure();
}
