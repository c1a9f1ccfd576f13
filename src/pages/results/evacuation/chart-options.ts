import { numberOf, type EvacuationTest } from '../../../providers/reports/evacuation/evacuation-test';
import { vacuumPoints, type VacuumPoint } from './vacuum-points';

export interface ChartOptions {
  points: readonly VacuumPoint[];
  /** ms. */
  tickInterval: number;
  /** The end of the time axis, ms. */
  end: number;
  /** Where the logarithmic axis of the vacuum begins, microns. */
  lowest: number;
  targets: readonly { value: number; colour: string; label: string }[];
}

const SHORTEST = 150_000;
const PARTS = 5;
/** The newest sample does not touch the edge. */
const ROOM = 5000;

export function chartOptions(test: EvacuationTest): ChartOptions {
  const length = Math.max(SHORTEST, numberOf(test.timestamps?.at(-1)) || 0);
  const targets = [
    { value: numberOf(test.target_pull_down), colour: '#008800', name: 'Evacuation Target' },
    { value: numberOf(test.target_decay), colour: '#ff0000', name: 'Decay Target' },
  ];
  return {
    points: vacuumPoints(test),
    tickInterval: length / PARTS,
    end: length + ROOM,
    lowest: (test.vacuum_readings ?? []).some((reading) => numberOf(reading) <= 100) ? 1 : 100,
    targets: targets
      .filter(({ value }) => value > 0)
      .map(({ value, colour, name }) => ({ value, colour, label: `${name} (${value})` })),
  };
}
