import { showGuidedCharge } from '../../engine/state/charge-progress';
import { recalculate } from '../../engine/pass/recalculate';
import { STAGING, type EquipmentRecord } from '../../global-vars/records';
import type { NewRecords } from '../../global-vars/new-records';
import { guessPlace } from '../../global-vars/quick-tests/on-site';
import type { StartServices } from './start-services';

/** In the systems that some programs look after. */
export const R22 = { hex: '#8FE2B0', name: 'R22' };

/** Makes a new project active, and gives its key. What the quick tests hold is noted before another mode is set. */
export function beginProject({ vars, engine }: StartServices): string {
  engine.typedReadings.keep();
  return (vars.activeProject = engine.visit.begunProject = vars.newKey());
}

/**
 * A new site is where the phone is; one that has its place keeps it. A place that is only guessed would give the customer
 * an invented address.
 */
export function placeSite({ vars, position }: StartServices, { project }: NewRecords): void {
  void position().then((place) => {
    const site = vars.sites[project.siteKey ?? ''];
    if (!site || !place || (site.latitude && site.longitude)) return;
    guessPlace(site, place);
    void vars.storeProjectStructure();
  });
}

/** The company of the signed-in user owns the system, unless somebody of an unknown one has left it here. */
export function claimForCompany({ vars }: StartServices, equipment: EquipmentRecord): void {
  const company = vars.profile.zv_company;
  if (company && !equipment.made_by) equipment.company_id = company.id;
}

/** The measuring screen as it first opens, with the guided charge at its beginning. */
export function resetScreen(
  { vars, engine }: Pick<StartServices, 'vars' | 'engine'>,
  isGuided = vars.systemPulsaroDefault === true && vars.mode === 'efficiency',
): void {
  engine.endDemo();
  engine.showChargeAirflow = false;
  engine.custom_title = '';
  if (isGuided) showGuidedCharge(engine);
  engine.resetUI();
  engine.initChargeAirflow();
  // A project goes on with its charge when it is opened again; the next quick test is another customer's.
  if (vars.activeProject === STAGING) engine.charge_left = vars.projectOf()?.guided_charge?.time;
}

/** After what follows in this turn. */
export const recalculateSoon = ({ engine }: StartServices): void => void setTimeout(() => recalculate(engine));
