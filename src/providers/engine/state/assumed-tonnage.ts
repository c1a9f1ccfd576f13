import type { EngineState } from './engine-state';

/** Tons, until somebody names them; what is chosen is a text. */
export const ASSUMED_TONNAGE = 1;

/** What follows from a tonnage that nobody has named is no verdict. */
export const isTonnageAssumed = ({ globalVars, tonnage_nominal }: EngineState): boolean =>
  tonnage_nominal === ASSUMED_TONNAGE && !globalVars.equipmentOf()?.tonnage_nominal;
