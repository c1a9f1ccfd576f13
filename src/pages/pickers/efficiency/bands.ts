import type { ListedChoice } from '../../../components/rows/choice-list';
import { condenserDifference } from '../../../providers/engine/units/energy-ratings';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';

/** The scales of seasonal efficiency. A system may also have its own difference, or that of its benchmark. */
export const SEER_TYPES = ['Standard', 'Lennox', 'Custom'] as const;

const RED = '#ba3232';
const ORANGE = '#c66e21';
const YELLOW = '#e5e240';
const GREEN = '#34ba16';

/** Each band as records keep it, with the colour of its sign. */
const BANDS: Partial<Record<string, readonly (readonly [band: string, colour: string])[]>> = {
  Standard: [
    ['6-9', RED],
    ['10-12', ORANGE],
    ['13-16', YELLOW],
    ['17+', GREEN],
  ],
  Lennox: [
    ['6-7', RED],
    ['8-9', RED],
    ['10-11', ORANGE],
    ['12-13', YELLOW],
    ['14-16', YELLOW],
  ],
};

/** The rows of a scale. Refrigeration thinks in temperature differences, everything else in efficiency. */
export function bandOptions(
  engine: Pick<RAVAzedavo, 'prettifyData'>,
  seerType: string | undefined,
  refrigeration: boolean,
): ListedChoice[] {
  return (BANDS[seerType ?? ''] ?? []).map(([value, colour]) => {
    const rating = engine.prettifyData(value, 'energy_ratings');
    const ctoa = `CTOA = ${engine.prettifyData(condenserDifference(value), 'temperature_differential')}`;
    const [text, line] = refrigeration ? [ctoa, rating] : [rating, ctoa];
    return { value, text, line, icon: 'flash', colour };
  });
}
