import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { correctedNameplate } from '../../../providers/global-vars/corrected-nameplate';
import { notePhotographed, servedSites, siteOfTest } from '../../../providers/global-vars/given-test';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isNamed } from '../../../providers/global-vars/names';
import { noteRenamed, timeOf } from '../../../providers/global-vars/next-customer';
import { ProjectRecords } from '../../../providers/global-vars/project-records';
import { countRecords, isOfPastVisit, noteUnsent, visitOf } from '../../../providers/global-vars/quick-tests';
import {
  NAMEPLATES,
  STAGING,
  type EquipmentRecord,
  type SiteRecord,
  type StoredTest,
} from '../../../providers/global-vars/records';
import { filesOf } from '../../../providers/global-vars/system-photos';
import { partUnits } from '../../../providers/global-vars/two-units';
import type { Navigation } from '../../../providers/navigation/navigation';
import { customerName } from '../../../providers/reports/report-records';
import { MODELS_SERIALS_FORM } from '../../equipment/models-serials/models-serials-form';
import { tellEngine } from '../../equipment/models-serials/tell-engine';
import { addedSite } from '../../sites/added-site';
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

export const customerOfTest = (vars: GlobalVars, test: StoredTest): string => nameAt(vars, siteOfTest(vars, test));

/**
 * The sites of the quick tests' other customers, by name, each once: those who were served nearest to this test. Some
 * are known only by their addresses.
 */
function otherCustomers(vars: GlobalVars, test: StoredTest): Map<string, string> {
  const own = siteOfTest(vars, test);
  const textAt = (siteKey: string) => nameAt(vars, siteKey) || vars.sites[siteKey]?.location?.address?.trim();
  const others = new Map<string, string>();
  for (const siteKey of servedSites(vars, timeOf(test))) {
    const text = textAt(siteKey);
    if (text && text !== textAt(own) && !others.has(text)) others.set(text, siteKey);
    if (others.size === OFFERED) break;
  }
  return others;
}

/** Asks whose test it is, and gives it to him. */
export async function askWhoseTest(needs: Needs, test: StoredTest): Promise<void> {
  const { dialogs, engine, navigation, vars } = needs;
  await vars.recordKeeper.records.complete;
  const name = customerOfTest(vars, test);
  // Whoever is named now is the one whom the quick tests serve.
  const isNew = engine.visit.isServedWith(test) && !isNamed(vars.siteOf(STAGING));
  const others = otherCustomers(vars, test);
  const correct = isNew ? 'New Customer' : name ? `Correct ${name}` : 'Customer Information';
  const another = isNew ? 'Saved Customer' : 'Another Customer';
  const choice = await dialogs.choose('Whose test is this?', [...others.keys(), another, correct, 'Cancel']);
  const siteKey = others.get(choice ?? '');
  if (siteKey) await engine.visit.giveTest(test, siteKey);
  else if (choice === correct && isNew) await navigation.push('SiteCustomerModal', { project: STAGING, test });
  else if (choice === correct) await correctCustomer(needs, test);
  else if (choice === another)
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
    visit: string,
    private readonly given: { site?: SiteRecord; equipment?: EquipmentRecord; test?: StoredTest },
  ) {
    super(vars, visit);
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
  const visit = visitOf(testInfo);
  if (isOfPastVisit(visit)) noteUnsent(vars.projects[STAGING], visit);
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

/** `printed`: the system as the test's report prints it. */
export async function correctSystem(
  { engine, navigation, vars }: Needs,
  test: StoredTest,
  printed: EquipmentRecord = {},
): Promise<void> {
  const keep = async (): Promise<void> => {
    const visit = visitOf(test.testInfo ?? {});
    await partUnits(vars, visit);
    const system = vars.equipmentOf();
    if (visit === STAGING && vars.activeProject === STAGING && system) tellEngine(engine, system);
    void vars.storeProjectStructure();
  };
  await keep();
  const records = new CorrectedRecords(vars, '', { equipment: correctedNameplate(vars, test, printed), test });
  const before = filesOf(vars.equipmentOf(records.key));
  const left = (): void => {
    const files = filesOf(vars.equipmentOf(records.key)).filter((file) => !before.includes(file));
    notePhotographed(test, files);
    void keep();
  };
  await navigation.push('CorrectTestPage', { form: MODELS_SERIALS_FORM, records, taken: timeOf(test), left });
}
