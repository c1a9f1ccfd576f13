import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { correctedNameplate } from '../../../providers/global-vars/quick-tests/system-of-test';
import { servedSites, siteOfTest } from '../../../providers/global-vars/quick-tests/given-test';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isNamed } from '../../../providers/global-vars/names';
import { timeOf } from '../../../providers/global-vars/quick-tests/visit-times';
import { ProjectRecords } from '../../../providers/global-vars/project-records';
import {
  countRecords,
  isOfPastVisit,
  isOfQuickTests,
  noteUnsent,
  othersAtSite,
  testsOf,
  visitOf,
  noteRenamed,
} from '../../../providers/global-vars/quick-tests/quick-tests';
import {
  NAMEPLATES,
  STAGING,
  type EquipmentRecord,
  type SiteRecord,
  type StoredTest,
} from '../../../providers/global-vars/records';
import { filesOf } from '../../../providers/global-vars/system-photos';
import type { Navigation } from '../../../providers/navigation/navigation';
import { customerName } from '../../../providers/reports/report-records';
import { MODELS_SERIALS_FORM } from '../../equipment/models-serials/models-serials-form';
import { tellEngine } from '../../equipment/models-serials/tell-engine';
import { addedSite } from '../../sites/added-site';
import { customerAndStreet, streetOf } from '../../sites/customer-and-street';
import { CUSTOMER_FORM } from '../../sites/customer/customer-form';

/* The technician puts right whose a quick test is, and of which system. */

interface Needs {
  vars: GlobalVars;
  engine: RAVAzedavo;
  navigation: Navigation;
  dialogs: Dialogs;
}

/** Other customers on the sheet. */
const OFFERED = 5;

const nameAt = (vars: GlobalVars, siteKey: string): string => customerName(vars.sites[siteKey]?.customer).trim();

/** The customer's name, or his address if that is all there is. */
const textAt = (vars: GlobalVars, siteKey: string): string | undefined =>
  nameAt(vars, siteKey) || vars.sites[siteKey]?.location?.address?.trim();

/** With his street, once he has a name: the test may have been given to another of a landlord's houses. */
export function customerOfTest(vars: GlobalVars, test: StoredTest): string {
  const siteKey = siteOfTest(vars, test);
  return nameAt(vars, siteKey) && customerAndStreet(vars.sites[siteKey]);
}

/** Whether two sites have the same customer, and aren't known to be two of his houses or flats. */
function isSamePlace(vars: GlobalVars, one: string, other: string): boolean {
  const [street, otherStreet] = [one, other].map((key) => streetOf(vars.sites[key]));
  return textAt(vars, one) === textAt(vars, other) && (!street || !otherStreet || street === otherStreet);
}

/**
 * The sites of the quick tests' other customers, by name, each once: those who were served nearest to this test. Some
 * are known only by their addresses; a landlord's sites have theirs behind his name.
 */
function otherCustomers(vars: GlobalVars, test: StoredTest): Map<string, string> {
  const sites = [siteOfTest(vars, test)];
  for (const siteKey of servedSites(vars, timeOf(test))) {
    if (textAt(vars, siteKey) && !sites.some((one) => isSamePlace(vars, one, siteKey))) sites.push(siteKey);
    if (sites.length > OFFERED) break;
  }
  const textOf = (siteKey: string): string => {
    const text = textAt(vars, siteKey) ?? '';
    const isShared = sites.some((one) => one !== siteKey && textAt(vars, one) === text);
    return isShared ? customerAndStreet(vars.sites[siteKey]) : text;
  };
  return new Map(sites.slice(1).map((siteKey) => [textOf(siteKey), siteKey]));
}

/**
 * Whether the test's site may be known by its address, so that another name there is another customer's. That of the
 * quick tests isn't, nor one that was just added, of which only the phone has found the address.
 */
function isKnownByAddress(vars: GlobalVars, test: StoredTest): boolean {
  const siteKey = siteOfTest(vars, test);
  if (isOfQuickTests(siteKey)) return false;
  const isTested = vars.projects[STAGING].tests?.some((one) => one !== test && siteOfTest(vars, one) === siteKey);
  // Another test that was taken there has been given away.
  const isParted = !!vars.equipmentOf(visitOf(test.testInfo ?? {}))?.parted;
  return isNamed(vars.sites[siteKey]) || isTested || isParted || othersAtSite(vars, siteKey).length > 0;
}

/** Asks whose test it is, and gives it to him. */
export async function askWhoseTest(needs: Needs, test: StoredTest): Promise<void> {
  const { dialogs, engine, navigation, vars } = needs;
  await vars.recordKeeper.records.complete;
  // The present customer may have been left meanwhile.
  const isServed = engine.visit.isServedWith(test);
  const site = siteOfTest(vars, test);
  const name = isKnownByAddress(vars, test) ? textAt(vars, site) : nameAt(vars, site);
  const others = otherCustomers(vars, test);
  const correct = name ? [`Correct ${name}`] : [];
  const buttons = [...others.keys(), 'New Customer', 'Saved Customer', ...correct, 'Cancel'];
  const choice = await dialogs.choose('Whose test is this?', buttons);
  const siteKey = others.get(choice ?? '');
  if (siteKey) await engine.visit.giveTest(test, siteKey);
  else if (choice === 'New Customer' && name) await addCustomer(needs, test);
  // Whoever is named now is the one whom the quick tests serve.
  else if (choice === 'New Customer' && isServed && !isNamed(vars.siteOf(STAGING)))
    await navigation.push('SiteCustomerModal', { project: STAGING, test });
  else if (choice === 'New Customer' || choice === correct[0]) await correctCustomer(needs, test);
  else if (choice === 'Saved Customer')
    await navigation.push('SiteSelectPage', {
      project: visitOf(test.testInfo ?? {}),
      choose: (key: string) => engine.visit.giveTest(test, key),
      add: () => addCustomer(needs, test),
    });
}

/** What a form corrects: records that are given, in place of those that belong to the test's visit. */
class CorrectedRecords extends ProjectRecords {
  constructor(
    vars: GlobalVars,
    systemKey: string,
    private readonly given: { site?: SiteRecord; equipment?: EquipmentRecord; test?: StoredTest },
  ) {
    super(vars, systemKey);
  }

  /** A test's own records may move while its form is open: when the next customer begins, for example. */
  override get key(): string {
    return this.given.test ? visitOf(this.given.test.testInfo ?? {}) : super.key;
  }

  override get site(): SiteRecord {
    return this.given.site ?? super.site;
  }

  override get equipment(): EquipmentRecord {
    return this.given.equipment ?? super.equipment;
  }
}

/** Asks for a new customer, who gets the test once he has a name. */
async function addCustomer({ engine, navigation, vars }: Needs, test: StoredTest): Promise<void> {
  const siteKey = vars.newKey();
  const site = (vars.sites[siteKey] = addedSite(vars));
  const left = (): void => {
    // The technician has looked at another tab, and come back to the form.
    if (siteOfTest(vars, test) === siteKey) return noteCorrected(vars, test);
    if (!isNamed(site)) return void delete vars.sites[siteKey];
    vars.sites[siteKey] = site;
    site.site_name ||= `Site ${countRecords(vars.sites)}`;
    void engine.visit.giveTest(test, siteKey);
  };
  await navigation.push('CorrectTestPage', {
    form: CUSTOMER_FORM,
    records: new CorrectedRecords(vars, '', { site }),
    taken: timeOf(test),
    left,
  });
}

/** What is known of the test's customer was changed: the cloud gets it, too. */
function noteCorrected(vars: GlobalVars, { testInfo = {} }: StoredTest): void {
  const systemKey = visitOf(testInfo);
  if (isOfPastVisit(systemKey)) noteUnsent(vars.projects[STAGING], systemKey);
  else noteRenamed(vars);
  void vars.storeProjectStructure();
}

async function correctCustomer({ navigation, vars }: Needs, test: StoredTest): Promise<void> {
  const records = new CorrectedRecords(vars, '', { test });
  let before = JSON.stringify(records.site);
  const left = (): void => {
    if (JSON.stringify(records.site) === before) return;
    before = JSON.stringify(records.site);
    noteCorrected(vars, test);
  };
  await navigation.push('CorrectTestPage', { form: CUSTOMER_FORM, records, taken: timeOf(test), left });
}

/** The first serial number of a system, or else what is known of its nameplate. */
export function systemText(system: EquipmentRecord = {}): string {
  const serial = system.condenser_serial || system.ah_serial || system.evaporator_serial;
  return serial ? `S/N ${serial}` : String(NAMEPLATES.map((field) => system[field]).find(Boolean) ?? '');
}

/** Asks whether a test is of another unit than the other tests of its system. False if the technician doesn't say. */
async function askWhichUnit({ dialogs, engine, vars }: Needs, test: StoredTest): Promise<boolean> {
  const { length: count } = testsOf(vars, visitOf(test.testInfo ?? {}));
  if (count < 2) return true;
  const tests = [`${count} tests`, nameAt(vars, siteOfTest(vars, test))].filter(Boolean).join(' of ');
  const question = `${tests} are of this system. Is this one of another unit?`;
  const answer = await dialogs.choose(question, ['Same Unit', 'Another Unit', 'Cancel']);
  if (answer === 'Another Unit') engine.visit.partUnit(test);
  return answer === 'Another Unit' || answer === 'Same Unit';
}

/** `printed` gives the system as the test's report prints it. */
export async function correctSystem(
  needs: Needs,
  test: StoredTest,
  printed: () => EquipmentRecord | undefined,
): Promise<void> {
  const { engine, navigation, vars } = needs;
  await vars.recordKeeper.records.complete;
  if (!(await askWhichUnit(needs, test))) return;
  const records = new CorrectedRecords(vars, '', { equipment: correctedNameplate(vars, test, printed() ?? {}), test });
  const before = filesOf(vars.equipmentOf(records.key));
  const left = (): void => {
    const taken = filesOf(vars.equipmentOf(records.key)).filter((file) => !before.includes(file));
    const { testInfo = {} } = test;
    const photographed = (testInfo['photographed'] ?? []) as unknown[];
    if (taken.length) testInfo['photographed'] = [...new Set([...photographed, ...taken])];
    const system = vars.equipmentOf();
    if (records.key === STAGING && vars.activeProject === STAGING && system) tellEngine(engine, system);
    void vars.storeProjectStructure();
  };
  await navigation.push('CorrectTestPage', { form: MODELS_SERIALS_FORM, records, taken: timeOf(test), left });
}
