import { STANDARD_ATMOSPHERE } from '../calculations/saturation';
import type { EngineState } from '../state/engine-state';
import { readingOf } from '../targets/amounts';
import type { DisplaySettings } from './unit-scales';

/** The user's units, and the atmosphere as measured. */
export const displaySettings = ({ globalVars, data }: EngineState): DisplaySettings => ({
  units: globalVars.units,
  atmosphere: readingOf(data.pressure_atmospheric) ?? STANDARD_ATMOSPHERE,
});
