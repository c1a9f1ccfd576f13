/*
 * Checks how points enter the cooling and heating trend logs: the limit on their length, the
 * common time axis, and the conversion of readings.
 */
import { expect, it } from 'vitest';
import { emptyTrendLog } from '../state/cooling-defaults';
import { emptyHeatingTrendLog } from '../state/heating-defaults';
import { TREND_SERIES } from '../state/keys';
import { appendHeatingTrendPoint, appendTrendPoint } from './trend-log';

it('the trend log keeps the newest 600 points, all series in step', () => {
  const log = emptyTrendLog();
  // The 601st point pushes out the first. `time_start` stays at 5000, so the oldest point left has
  // an elapsed time of 1000 ms, not 0.
  for (let i = 0; i < 601; i++) appendTrendPoint(log, { superheat: i, subcooling: String(i) }, 5000 + i * 1000);

  expect(log.time_start).toBe(5000);
  expect(log.time_elapsed[0]).toBe(1000);
  expect(log.time_elapsed.at(-1)).toBe(600_000);
  expect([log.superheat[0], log.subcooling[0], log.superheat.at(-1)]).toEqual([1, 1, 600]);
  for (const series of TREND_SERIES) expect(log[series]).toHaveLength(600);
});

it('the trend log of a furnace has a gap for a missing reading, and drafts in Pa', () => {
  const log = emptyHeatingTrendLog();
  // The CO reading of 0 is a real point, whereas null, NaN, undefined and an empty string become
  // gaps.
  appendHeatingTrendPoint(log, { draft: 0.02, draft_induced: null, co: 0, o2: NaN }, 0);
  appendHeatingTrendPoint(log, { draft: undefined, draft_induced: '-0.01', co: '', o2: '5.5' }, 1000);

  expect(log.time_elapsed).toEqual([0, 1000]);
  // 0.02 inH2O × 248.84 gives 4.9768 Pa.
  expect(log.draft).toEqual([expect.closeTo(4.9768, 9), null]);
  expect(log.draft_induced).toEqual([null, expect.closeTo(-2.4884, 9)]);
  expect(log.co).toEqual([0, null]);
  expect(log.o2).toEqual([null, 5.5]);
  // No point is ever appended to this series.
  expect(log.lambda).toEqual([]);
});
