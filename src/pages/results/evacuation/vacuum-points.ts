import {
  msToHMS,
  numberOf,
  rateText,
  type EvacuationTest,
  type Sample,
} from '../../../providers/reports/evacuation/evacuation-test';
import { delimitNumbers } from '../../../providers/engine/units/number-text';

/** A sample on the chart, with what is shown beneath a finger. */
export interface VacuumPoint {
  /** ms since the start. */
  x: number;
  /** Microns. */
  y: number;
  satTemp: string;
  ambTemp: string;
  vacRate: string;
}

/** Microns that a gauge reports at atmospheric pressure. */
const ATMOSPHERE = 760_000;
/** Above it a gauge hardly tells one reading from the next. */
const COARSE = 25_000;
const SPAN = 150_000;

/** The longer a test, the fewer of its samples are drawn: each doubling of its length leaves out one more between two. */
export function sampleStep(length: number): number {
  const spans = Math.floor(length / SPAN);
  return 1 + (spans ? Math.floor(Math.log2(spans)) + 1 : 0);
}

const degrees = (sample: Sample | undefined): string => (sample === undefined || sample === null ? '' : `${sample}°F`);

function rateOf(sample: Sample | undefined): string {
  const rate = numberOf(sample);
  return rate ? `${rateText(rate)} Microns/s` : '';
}

export function vacuumPoints(test: EvacuationTest): VacuumPoint[] {
  const { timestamps = [], vacuum_readings: readings = [] } = test;
  const step = sampleStep(numberOf(timestamps.at(-1)));
  return timestamps.flatMap((time, at) => {
    const [x, y] = [numberOf(time), numberOf(readings[at])];
    const isNews = y <= COARSE || y === ATMOSPHERE || y !== numberOf(readings[at - 1]);
    if (at % step || !isNews || Number.isNaN(x) || Number.isNaN(y)) return [];
    return {
      x,
      y,
      satTemp: degrees(test.temperature_saturation_readings?.[at]),
      ambTemp: degrees(test.temperature_ambient_readings?.[at]),
      vacRate: rateOf(test.vacuum_rate_readings?.[at]),
    };
  });
}

const STAGES: readonly [from: number, name: string][] = [
  [76_000, '1st Stage Roughing Vacuum'],
  [25_000, '2nd Stage Roughing Vacuum'],
  [2000, '3rd Stage Roughing Vacuum'],
  [1000, 'Dehydrating'],
  [500, '1st Stage Finishing Vacuum'],
  [-Infinity, 'Final Finishing Vacuum'],
];

/** What an evacuation does at that vacuum; nothing above atmospheric pressure. */
export const stageOf = (vacuum: number): string | undefined =>
  vacuum > ATMOSPHERE ? undefined : STAGES.find(([from]) => vacuum >= from)?.[1];

export const describe = ({ x, y, ambTemp, satTemp, vacRate }: VacuumPoint): [label: string, value: string][] => [
  ['Vacuum:', `${delimitNumbers(y)} Microns`],
  ['Vacuum Rate:', vacRate],
  ['Saturation Temp:', satTemp],
  ['Ambient Temp:', ambTemp],
  ['Time:', msToHMS(x)],
];
