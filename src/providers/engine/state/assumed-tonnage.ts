import { ASSUMED_TONNAGE } from '../../global-vars/record-defaults';
import type { EngineGlobals } from './collaborators';
import type { Reading } from './keys';

export { ASSUMED_TONNAGE };

/** Tons with which the form of a new system begins. */
const TONNAGE_OF_ADDED = 2;

/** Whether a stored tonnage may be a default that nobody chose. The quick tests' system once began with the text "1". */
export const isUsualTonnage = (tons: Reading): boolean => tons === TONNAGE_OF_ADDED || Number(tons) === ASSUMED_TONNAGE;

/** Whether the tonnage is still the default, so that nothing may be judged by it. */
export function isTonnageAssumed(engine: { globalVars: EngineGlobals; tonnage_nominal: Reading }): boolean {
  const stored = engine.globalVars.equipmentOf()?.tonnage_nominal;
  return engine.tonnage_nominal === ASSUMED_TONNAGE && (!stored || stored === ASSUMED_TONNAGE);
}

/** Tons, once somebody has chosen them. */
export const chosenTonnage = (engine: { globalVars: EngineGlobals; tonnage_nominal: Reading }): Reading =>
  isTonnageAssumed(engine) ? undefined : engine.tonnage_nominal;
