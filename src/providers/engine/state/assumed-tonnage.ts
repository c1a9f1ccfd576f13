import type { EngineGlobals } from './collaborators';
import type { Reading } from './keys';

/** Tons, until somebody names them; what is chosen is a text. */
export const ASSUMED_TONNAGE = 1;

/** An added system's begins with that number. */
const TONNAGE_OF_ADDED = 2;

/** Nobody has chosen it, as far as one can tell: the quick tests' system begins with 1, also as a text. */
export const isUsualTonnage = (tons: Reading): boolean => tons === TONNAGE_OF_ADDED || Number(tons) === ASSUMED_TONNAGE;

/** What follows from a tonnage that nobody has named is no verdict. */
export const isTonnageAssumed = (engine: { globalVars: EngineGlobals; tonnage_nominal: Reading }): boolean =>
  engine.tonnage_nominal === ASSUMED_TONNAGE && !engine.globalVars.equipmentOf()?.tonnage_nominal;
