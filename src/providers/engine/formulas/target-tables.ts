import { hasReading, isEntered, type Loose } from './presence';

type Coefficients = readonly [number, number, number, number, number, number, number, number, number];

/**
 * The temperature difference across the evaporator, °F, as a polynomial in the entering wet bulb, °F: one row of
 * coefficients, lowest power first, per whole degree of entering dry bulb from 70 °F.
 */
const SPLIT_CURVES: readonly Coefficients[] = [
  [
    -373.878375039354, 0.681663618819635, 6.3937344677263, -0.545029635948182, 0.0207386468124577,
    -0.000434004478543385, 5.1883186327393e-6, -3.33547809081949e-8, 8.97497016817896e-11,
  ], // 70 °F
  [
    9.50000623030332, 27.8157380223433, -0.000458359009372822, -0.155676389522871, 0.00846572267680374,
    -0.000206246109281339, 2.66779577250864e-6, -1.78999647049967e-8, 4.92288618925062e-11,
  ], // 71 °F
  [
    496.202705692867, -9.09646710860406, -5.8740816675303, 0.509470999052419, -0.0190577738565991, 0.000389700829914837,
    -4.54780754405914e-6, 2.85460961468944e-8, -7.5026505398644e-11,
  ], // 72 °F
  [
    -1.4519416826536, 2.95923912650165, 2.13741303918894, -0.223656812433205, 0.00932768224588055, -0.00020479504987663,
    2.50998509802629e-6, -1.63162763506287e-8, 4.39956676105619e-11,
  ], // 73 °F
  [
    9.31915951726123, 17.9238848832583, -4.57605005449868, 0.348873727886147, -0.0128323177677516, 0.00026275246825008,
    -3.08028673952698e-6, 1.94165525923524e-8, -5.11863993269201e-11,
  ], // 74 °F
  [
    2.84627885021594, -848.521357362343, 96.7112994726621, -4.70592008157991, 0.126814704025927, -0.00204405861415163,
    1.97062325524832e-5, -1.05217080190023e-7, 2.40024296217082e-10,
  ], // 75 °F
  [
    -12193.6047708142, 790.771463395951, -0.0776056779107497, -1.43101909404773, 0.0574428714661063,
    -0.00110297269726088, 1.17289677400894e-5, -6.66134970813488e-8, 1.5841842206664e-10,
  ], // 76 °F
  [
    17185.4459091479, -1827.78413778703, 78.3643026146877, -1.64124140652788, 0.0137205581913651, 8.87868558835245e-5,
    -2.95909292150016e-6, 2.42857886196074e-8, -7.07575186867869e-11,
  ], // 77 °F
  [
    130303.80121338, -16065.2244925665, 866.676654021698, -26.7308634431558, 0.515822518127244, -0.00637990212646011,
    4.9409457790881e-5, -2.19124529684825e-7, 4.26139874691687e-10,
  ], // 78 °F
  [
    306565.648775071, -31390.930689508, 1346.10091626736, -30.7983997327105, 0.388622695463088, -0.00229740256113711,
    -1.1859468482993e-6, 8.65248748471269e-8, -3.18934695982628e-10,
  ], // 79 °F
  [
    -0.125844884286682, 186.564066522974, -22.5350078453628, 1.14462273986457, -0.0317069082054275,
    0.000518830835031712, -5.02743263346859e-6, 2.67574474499053e-8, -6.04196481695819e-11,
  ], // 80 °F
  [
    151.372885409814, 124.297997775748, -10.9531001575118, 0.370235019864499, -0.00595102704212074, 3.79444056376736e-5,
    1.27476094199778e-7, -2.99060653381102e-9, 1.14242404200667e-11,
  ], // 81 °F
  [
    -29215.6839728753, 2707.05124046154, -105.356458349899, 2.22455030298043, -0.0273907292475073, 0.000196862888565257,
    -7.96298280056345e-7, 1.84801718204867e-9, -3.09987715645615e-12,
  ], // 82 °F
  [
    -2.41713289209516, -2.12409647158947, 20.2207303361199, -1.80903562129336, 0.0676827396931034, -0.00135037204724163,
    1.5139406433509e-5, -9.04067289260047e-8, 2.24631925576394e-10,
  ], // 83 °F
  [
    143.040854695139, 559.817848737214, -38.9782290797501, 0.873177927823921, -0.000582509556788315,
    -0.000295525150010963, 5.2514778623152e-6, -3.84237108394702e-8, 1.06613310553239e-10,
  ], // 84 °F
];
const SPLIT_CURVES_FROM = 70;
/** How far the target moves beyond either end of the table, °F. */
const BEYOND_TABLE = 0.5446;
/** The temperature difference to expect while the entering air is not known, or beyond the table, °F. */
export const USUAL_SPLIT = 20.9;

/**
 * The superheat of a system with a piston or a capillary tube: a line in the indoor wet bulb, °F, per whole degree of
 * outdoor temperature from 55 °F. Each row: the wet bulb above which the line holds, its slope and its intercept.
 */
const SUPERHEAT_LINES: readonly (readonly [above: number, slope: number, intercept: number])[] = [
  [50, 1.433, 62.89], // 55 °F
  [50, 1.419, 62.45], // 56 °F
  [50, 1.409, 62.19], // 57 °F
  [50, 1.4, 62.1], // 58 °F
  [50, 1.395, 62.28], // 59 °F
  [50, 1.393, 62.6], // 60 °F
  [50, 1.393, 63.1], // 61 °F
  [50, 1.391, 63.45], // 62 °F
  [50, 1.396, 64.28], // 63 °F
  [51, 1.399, 65.01], // 64 °F
  [51, 1.405, 65.96], // 65 °F
  [52, 1.413, 66.93], // 66 °F
  [52, 1.423, 68.15], // 67 °F
  [53, 1.429, 69.12], // 68 °F
  [53, 1.444, 70.63], // 69 °F
  [54, 1.454, 71.87], // 70 °F
  [54, 1.471, 73.5], // 71 °F
  [55, 1.484, 74.95], // 72 °F
  [55, 1.502, 76.72], // 73 °F
  [56, 1.517, 78.25], // 74 °F
  [56, 1.538, 80.21], // 75 °F
  [57, 1.552, 81.7], // 76 °F
  [57, 1.578, 84.05], // 77 °F
  [58, 1.596, 85.75], // 78 °F
  [58, 1.618, 87.85], // 79 °F
  [59, 1.638, 89.74], // 80 °F
  [59, 1.665, 92.1], // 81 °F
  [59, 1.689, 94.27], // 82 °F
  [60, 1.707, 96.01], // 83 °F
  [60, 1.733, 98.3], // 84 °F
  [61, 1.752, 100.1], // 85 °F
  [61, 1.776, 102.3], // 86 °F
  [61, 1.804, 104.8], // 87 °F
  [62, 1.82, 106.4], // 88 °F
  [62, 1.847, 108.7], // 89 °F
  [63, 1.856, 109.8], // 90 °F
  [63, 1.884, 112.3], // 91 °F
  [63, 1.902, 114], // 92 °F
  [64, 1.916, 115.4], // 93 °F
  [64, 1.931, 116.9], // 94 °F
  [64, 1.952, 118.9], // 95 °F
  [65, 1.955, 119.6], // 96 °F
  [65, 1.972, 121.2], // 97 °F
  [65, 1.987, 122.7], // 98 °F
  [65, 2.013, 125], // 99 °F
  [65, 2.035, 127], // 100 °F
  [66, 2.053, 128.7], // 101 °F
  [66, 2.075, 130.7], // 102 °F
  [66, 2.093, 132.5], // 103 °F
  [66, 2.117, 134.6], // 104 °F
  [67, 2.143, 136.9], // 105 °F
  [67, 2.167, 139], // 106 °F
  [67, 2.188, 140.9], // 107 °F
  [67, 2.21, 142.9], // 108 °F
  [68, 2.228, 144.6], // 109 °F
  [68, 2.253, 146.8], // 110 °F
  [68, 2.278, 149.1], // 111 °F
  [68, 2.305, 151.4], // 112 °F
  [69, 2.326, 153.3], // 113 °F
  [69, 2.356, 155.8], // 114 °F
  [69, 2.385, 158.4], // 115 °F
];
const SUPERHEAT_LINES_FROM = 55;
/** Below this the compressor may draw in liquid, °F. */
const LEAST_SUPERHEAT = 5;

/** Airflow of a ton of cooling by default, CFM. */
export const AIRFLOW_PER_TON = 400;
/** Capacity of a ton of cooling, Btu/h. */
export const CAPACITY_PER_TON = 12000;

/** A polynomial of the eighth degree at x; the coefficients start with the constant. */
export function calculationTemperatureDifferentialTarget(...terms: [...Coefficients, x: number]): number {
  const x = terms[9];
  return terms.slice(0, 9).reduceRight((sum, coefficient) => sum * x + coefficient, 0);
}

/**
 * The target corrected for the liquid line, all in °F: colder liquid than expected leaves the coil more capacity, and
 * warmer liquid takes some away.
 */
export function getLiquidLineOffset(
  outdoorDryBulb: number,
  condenserDifference: number,
  subcooling: number,
  liquidLine: number,
  target: number,
): number {
  const colder = outdoorDryBulb + condenserDifference - subcooling - liquidLine;
  return target + (colder > 0 ? 0.12 : 0.07) * colder;
}

/** The temperature difference to expect across the evaporator from the entering air, °F with one decimal. */
export function getTemperatureDifferentialTarget(
  enteringDryBulb: Loose,
  enteringWetBulb: Loose,
  liquidLine?: Loose,
  outdoorDryBulb?: Loose,
  condenserDifference?: Loose,
  subcooling?: Loose,
): number | undefined {
  const degrees = Math.round(Number(enteringDryBulb));
  if (!(degrees >= 65 && degrees <= 90)) return USUAL_SPLIT;
  if (!hasReading(enteringWetBulb)) return undefined;

  const row = Math.min(Math.max(degrees - SPLIT_CURVES_FROM, 0), SPLIT_CURVES.length - 1);
  let target = calculationTemperatureDifferentialTarget(...SPLIT_CURVES[row], Number(enteringWetBulb));
  if (degrees < 70) target -= BEYOND_TABLE;
  if (degrees > 84) target += BEYOND_TABLE;
  if ([liquidLine, outdoorDryBulb].every(hasReading) && [condenserDifference, subcooling].every(isEntered))
    target = getLiquidLineOffset(
      Number(outdoorDryBulb),
      Number(condenserDifference),
      Number(subcooling),
      Number(liquidLine),
      target,
    );
  return Number.isFinite(target) ? Number(target.toFixed(1)) : undefined;
}

/** The superheat to expect with a piston or a capillary tube, °F, from the outdoor air and the indoor wet bulb. */
export function getSuperheatTargetForFixedMeteringDevices(
  outdoorDryBulb: Loose,
  enteringWetBulb: Loose,
): number | undefined {
  const outdoor = Math.round(Number(outdoorDryBulb));
  const wetBulb = Number(enteringWetBulb);
  if (!hasReading(outdoorDryBulb) || !isEntered(wetBulb)) return undefined;

  const line = wetBulb >= 50 && wetBulb <= 76 ? SUPERHEAT_LINES[outdoor - SUPERHEAT_LINES_FROM] : undefined;
  let superheat = (3 * wetBulb - 80 - outdoor) / 2;
  if (line) {
    const [above, slope, intercept] = line;
    superheat = wetBulb > above ? slope * wetBulb - intercept : 0;
  }
  return Number.isFinite(superheat) ? Math.max(superheat, LEAST_SUPERHEAT) : undefined;
}

/** The share of sensible heat to expect, from the airflow and the capacity of a ton; not a number without airflow. */
export function getSensibleHeatRatioTarget(airflowPerTon: Loose, capacityPerTon?: Loose): number {
  const capacity = isEntered(capacityPerTon) ? Number(capacityPerTon) : CAPACITY_PER_TON;
  const percent = 100 - (AIRFLOW_PER_TON / Number(airflowPerTon)) * 100;
  return (8000 * (1 + 0.005 * percent)) / (capacity * (1 + 0.0025 * percent));
}

/** The temperature-difference target, °F, scaled to the system's sensible heat ratio. */
export function getSHROffset(sensibleHeatRatio: Loose, target: Loose): number | undefined {
  if (!isEntered(sensibleHeatRatio) || !hasReading(target)) return undefined;
  return (0.66 / Number(sensibleHeatRatio)) * Number(target);
}

/** The airflow, CFM, that a temperature split speaks for: the smaller the split against its target, the more air. */
export function getEstimatedAirflow(tonnage: Loose, split: Loose, target: Loose): number | undefined {
  if (!hasReading(tonnage) || !hasReading(split) || !isEntered(target)) return undefined;
  const expected = Number(target);
  return (AIRFLOW_PER_TON * Number(tonnage) * (expected + (expected - Number(split)))) / expected;
}
