/**
 * Converts pressures, temperatures and a few other quantities between units with fixed factors,
 * without rounding or range checks, so NaN passes straight through. Several factors are rounded,
 * so a round trip such as inH2O to Pa and back drifts by about one part in a million.
 */
export const conversionPsiToPa = (psi: number): number => psi * 6894.75729;
export const conversionPaToPsi = (pa: number): number => pa / 6894.75729;
/** The rounded factor with which the probes' pressures are read; moist air uses conversionPaToPsi. */
export const conversionPaToPSI = (pa: number): number => pa * 0.000145038;
export const conversionHPaToPSI = (hPa: number): number => hPa * 0.0145038;
export const conversionMbarToPSI = (mbar: number): number => mbar * 0.0145038;
export const conversionBarToPSI = (bar: number): number => bar * 14.5038;
export const conversionTorrToPSI = (torr: number): number => torr * 0.0193368;

export const conversionInH2OToPa = (inH2O: number): number => inH2O * 248.84;
export const conversionPaToInH2O = (pa: number): number => pa * 0.00401865;
export const conversionHPaToInH2O = (hPa: number): number => hPa * 0.401865;

/**
 * Converts a reading, not a difference, because the offset of 32 is taken off first: 212 gives 5 *
 * 180 / 9 = 100.
 */
export const conversionDegFToDegC = (fahrenheit: number): number => (5 * (fahrenheit - 32)) / 9;
export const conversionDegCToDegF = (celsius: number): number => (9 * celsius) / 5 + 32;

export const conversionKJkgToBtuLb = (kJkg: number): number => kJkg * 0.429922614;
export const conversionKgM3ToLbsFt3 = (kgM3: number): number => kgM3 * 0.0624279606;
export const conversionKmToMi = (km: number): number => km * 0.621371;
export const conversionKgToLbs = (kg: number): number => kg * 2.20462;
