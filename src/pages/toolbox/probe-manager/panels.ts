/** dBm from which on one more bar shows. */
const SIGNAL = [-57, -69, -81, -93, -105];
/**
 * A missing rssi counts as 0 and gives five bars; -70 reaches only -81, -93 and -105 and gives
 * three.
 */
export const signalBars = (rssi: number | null | undefined): number =>
  SIGNAL.filter((limit) => (rssi ?? 0) >= limit).length;

export const formatFloat = (text: string): string => (text === '-0.0' ? '0.0' : text);

const LABEL_COLOURS: readonly [ending: string, colour: string][] = [
  ['Red', '#d32020'],
  ['Blue', '#0080ff'],
  ['Orange', '#c25700'],
  ['Light Purple', '#d09cd9'],
];
/**
 * The ending is compared with its capitals, and a label without a listed colour gets dark grey.
 */
export const labelColour = (label: string): string =>
  LABEL_COLOURS.find(([ending]) => label.endsWith(ending))?.[1] ?? '#444444';
