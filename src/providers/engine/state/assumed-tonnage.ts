import type { EngineGlobals } from './collaborators';
import type { Reading } from './keys';

/** Tons, until somebody names them; what is chosen is a text. */
export const ASSUMED_TONNAGE = 1;

/** What follows from a tonnage that nobody has named is no verdict. */
export const isTonnageAssumed = (engine: { globalVars: EngineGlobals; tonnage_nominal: Reading }): boolean =>
  engine.tonnage_nominal === ASSUMED_TONNAGE && !engine.globalVars.equipmentOf()?.tonnage_nominal;
