import type { EngineGlobals } from './collaborators';
import type { Reading } from './keys';

/** Tons until the technician chooses them. This is a number, while a choice is stored as a text. */
export const ASSUMED_TONNAGE = 1;

/** Tons with which the form of a new system begins. */
const TONNAGE_OF_ADDED = 2;

/** Whether a stored tonnage may be a default that nobody chose. The quick tests' system begins with the text "1". */
export const isUsualTonnage = (tons: Reading): boolean => tons === TONNAGE_OF_ADDED || Number(tons) === ASSUMED_TONNAGE;

/** Whether the tonnage is still the default, so that nothing may be judged by it. */
export const isTonnageAssumed = (engine: { globalVars: EngineGlobals; tonnage_nominal: Reading }): boolean =>
  engine.tonnage_nominal === ASSUMED_TONNAGE && !engine.globalVars.equipmentOf()?.tonnage_nominal;
