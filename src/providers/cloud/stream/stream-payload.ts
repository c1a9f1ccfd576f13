import { withoutPictures } from '../../engine/records/copies';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { withoutCallback } from '../../global-vars/fields/cloud';
import { ofCircuit } from '../../engine/state/circuit';
import { SYSTEM_FIELDS, type SystemField } from '../../engine/state/system-fields';
import type { GlobalVars } from '../../global-vars/global-vars';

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

/** The measurement of this moment as JSON text. */
export function streamPayload(engine: RAVAzedavo, vars: GlobalVars): string {
  return ofCircuit(engine, () => {
    const payload = {
      active: Object.fromEntries(SHOWN.map((field) => [field, engine[field]])),
      diagnostics: engine.diagnostics,
      project: withoutCallback(vars.projectOf() ?? {}),
      equipment: vars.equipmentOf(),
      site: vars.siteOf(),
    };
    return JSON.stringify(payload, withoutPictures);
  });
}
