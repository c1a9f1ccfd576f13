import { STANDARD_ATMOSPHERE } from '../formulas/saturation';
import type { EngineState } from '../state/engine-state';
import type { Data } from '../state/families';
import { readingOf } from '../formulas/amounts';
import type { DisplaySettings } from '../units/unit-scales';

/** The user's units, and the atmosphere as measured: now, or in a saved test. */
export const displaySettings = (
  { globalVars, data: now }: Pick<EngineState, 'globalVars' | 'data'>,
  data: Pick<Data, 'pressure_atmospheric'> = now,
): DisplaySettings => ({
  units: globalVars.units,
  atmosphere: readingOf(data.pressure_atmospheric) ?? STANDARD_ATMOSPHERE,
});
