import { withoutPictures } from '../../global-vars/copies';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { fieldsOf, forOthers, PROJECT_FIELDS } from '../../global-vars/owners';
import { ofCircuit } from '../../engine/pass/circuit';
import { SYSTEM_FIELDS, type SystemField } from '../../engine/state/system-fields';
import type { GlobalVars } from '../../global-vars/global-vars';
import { NOTED_SITE, visitOf } from '../../global-vars/quick-tests/quick-tests';
import { STAGING, type ProjectRecord } from '../../global-vars/records';

const SYSTEM = Object.entries(SYSTEM_FIELDS)
  .filter(([, { streamed }]) => streamed)
  .sort(([, one], [, other]) => Number(one.streamed) - Number(other.streamed))
  .map(([field]) => field as SystemField);

/** What viewers see of the engine, in the order in which it travels. */
const SHOWN: readonly (keyof RAVAzedavo)[] = [
  'mode',
  ...SYSTEM,
  'data',
  'targets',
  'source',
  'weather',
  'refrigerant',
  'data_heating',
  'targets_heating',
  'diagnostics_heating',
  'source_heating',
];

const NOTES = Object.fromEntries(fieldsOf(PROJECT_FIELDS, 'note').map((field) => [field, undefined]));

/**
 * The project without what the quick tests hold of earlier customers: their tests, and where and when they were served.
 */
function ofPresentCustomer(vars: GlobalVars): ProjectRecord {
  const project = vars.projectOf() ?? {};
  if (vars.activeProject !== STAGING) return project;
  const tests = project.tests?.filter(({ testInfo }) => visitOf(testInfo ?? {}) === STAGING);
  return { ...project, ...NOTES, tests };
}

/** The measurement of this moment as JSON text. */
export function streamPayload(engine: RAVAzedavo, vars: GlobalVars): string {
  return ofCircuit(engine, () => {
    const payload = {
      active: Object.fromEntries(SHOWN.map((field) => [field, engine[field]])),
      diagnostics: engine.diagnostics,
      project: forOthers(ofPresentCustomer(vars)),
      equipment: vars.equipmentOf(),
      // While a form may be writing the next customer over the present one, the present one is noted here.
      site: (vars.activeProject === STAGING && vars.sites[NOTED_SITE]) || vars.siteOf(),
    };
    return JSON.stringify(payload, withoutPictures);
  });
}
