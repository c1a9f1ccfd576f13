/*
 * Writes dates and reads them back in many languages and two time zones, and reads texts that were
 * written in another language or name no date.
 */
import { describe, expect, it, vi } from 'vitest';
import { readDate, writeDate } from './dates';

describe('dates of records', () => {
  // March 7 would reveal a swap of day and month, which reading can't notice while both are 12 or
  // less. 0:30 and 12:00:01 try both meanings of 12 on a half-day clock.
  const moments = [new Date(2020, 2, 7, 14, 5, 9), new Date(2021, 11, 25, 0, 30, 0), new Date(2019, 0, 2, 12, 0, 1)];

  it.each([
    'en-US',
    'en-CA',
    'fr-CA',
    'en-GB',
    'en-AU',
    'de-DE',
    'es-MX',
    'es-US',
    'zh-CN',
    'zh-TW',
    'ko-KR',
    'ja-JP',
    'ar-EG',
    'hu-HU',
    'fa-IR',
    'vi-VN',
  ])('are read back as written in %s', (locale) => {
    for (const moment of moments) expect(readDate(writeDate(moment, locale), locale)).toEqual(moment);
  });

  it('follow the phone into the next time zone, and through both changes of the clock', () => {
    try {
      for (const [zone, hours] of [
        ['America/New_York', [10, 11]],
        ['America/Chicago', [9, 10]],
      ] as const) {
        // The second zone meets the writer that was kept for en-US in the first. In July, 15:00
        // UTC less New York's 240 minutes gives 11:00.
        vi.stubEnv('TZ', zone);
        const moments = [new Date(Date.UTC(2026, 0, 5, 15)), new Date(Date.UTC(2026, 6, 5, 15))];
        const texts = moments.map((moment) => writeDate(moment, 'en-US'));
        expect(texts).toEqual([`1/5/2026, ${hours[0]}:00:00 AM`, `7/5/2026, ${hours[1]}:00:00 AM`]);
        expect(texts.map((text) => readDate(text, 'en-US'))).toEqual(moments);
      }
    } finally {
      vi.unstubAllEnvs();
    }
  });

  it('are still read after the phone has changed its language, as far as the text tells', () => {
    // German puts the day first, which gives month 17 and day 3: these are then swapped.
    expect(readDate('3/17/2020, 2:05:09 PM', 'de-DE')).toEqual(new Date(2020, 2, 17, 14, 5, 9));
    expect(readDate('2020-03-17, 2:05:09 p.m.', 'en-US')).toEqual(new Date(2020, 2, 17, 14, 5, 9));
    expect(readDate('14:05:09 17/3/2020', 'en-US')).toEqual(new Date(2020, 2, 17, 14, 5, 9));
  });

  it('are null for texts that name no date', () => {
    // Month 99 rolls over into a later year, so the month that comes out isn't the one in the
    // text.
    for (const text of ['', 'yesterday', '99/99/2020', undefined, null, 17]) expect(readDate(text, 'en-US')).toBeNull();
  });
});
