/*
 * Checks the logic behind number, choice and date entries without a page. The field tests put
 * NumberField over a plain object and give it the engine's real conversions, so an entry passes
 * through true rounding and units. Their order of calls matters: a field ignores show between
 * enter and leave, and read decides which text the next show takes as already standing there. The
 * remaining tests are tables or single calls of functions that keep no state.
 */
import { describe, expect, it, vi } from 'vitest';
import { convertData } from '../../providers/engine/units/convert-data';
import { prettifyData } from '../../providers/engine/units/prettify-data';
import { initialUnitSettings } from '../../providers/global-vars/unit-settings';
import { plainNumber } from './decimal-sign';
import { chosen, toChoice } from './choices';
import { dateEntry, today } from './date-text';
import { isPossible } from './limits';
import { NumberField } from './number-field';
import { UnitText, type NumberKind } from './unit-text';

/**
 * The settings are bound here, since UnitText calls both conversions without them.
 */
const thermometer = (temperature: 'F' | 'C'): UnitText => {
  const settings = { units: { ...initialUnitSettings(), temperature }, atmosphere: 14.696 };
  return new UnitText(
    {
      prettifyData: (value, kind, raw) => prettifyData(value, kind, settings, raw),
      convertData: (entry, kind) => convertData(entry, kind, settings),
    },
    'temperature1',
  );
};
const inFahrenheit = thermometer('F');
const inCelsius = thermometer('C');

/**
 * The text given here serves only the first show. type enters the field but never leaves it, so a
 * test must call leave before show can write again.
 */
const open = (value: number | null, text = inFahrenheit) => {
  const input = { value: '', validity: { badInput: false } };
  const field = new NumberField(input);
  field.show(value, text);
  const type = (entry: string) => {
    field.enter();
    input.value = entry;
    field.type();
  };
  return { input, field, type };
};

describe('a number field', () => {
  // read remembers the text made from 3.5, so the last show finds nothing new and leaves the typed
  // zero alone.
  it('keeps what was typed once the value has come back', () => {
    const { input, field, type } = open(75);
    type('3.50');
    field.show(75, inFahrenheit);
    expect(field.leave()).toBe(true);
    field.show(field.read(inFahrenheit), inFahrenheit);
    expect(input.value).toBe('3.50');
  });

  // Saving on mere touch would turn 75.3456 into 75.3.
  it('does not save a rounded value that was only touched', () => {
    const { field, input } = open(75.3456);
    field.enter();
    expect(input.value).toBe('75.3');
    expect(field.leave()).toBe(false);
  });

  // read makes the text of 900 the remembered one. Without it, "75.0" would still count as shown
  // and 900 would stay in the field.
  it('shows the kept value again when the entry was refused', () => {
    const { input, field, type } = open(75);
    type('900');
    field.leave();
    field.read(inFahrenheit);
    field.show(75, inFahrenheit);
    expect(input.value).toBe('75.0');
  });

  // The value stays 212, but its text changes with the unit, and that is what show compares.
  it('follows another unit, and reads in it', () => {
    const { input, field, type } = open(212);
    field.show(212, inCelsius);
    expect(input.value).toBe('100.0');
    type('20');
    expect(field.read(inCelsius)).toBe(68);
  });

  it('tells an emptied field from a zero', () => {
    const { field, type, input } = open(0);
    expect(input.value).toBe('0.0');
    type('');
    expect(field.read(inCelsius)).toBeNull();
    type('0');
    expect(field.read(inFahrenheit)).toBe(0);
  });
});

// The last digit of a kind is dropped before its limits are looked up, so "0" and "1" have none. A
// whole replaces the limits with 0 to whole, and null passes either way.
it.each<[NumberKind | undefined, number | null, boolean, number?]>([
  ['temperature1', 9285, false],
  ['pressurece1', 121_118, false],
  ['temperature1', 1800, true],
  ['temperature1', -40, true],
  ['pressurece1', -14.7, true],
  ['0', 9_999_999, true],
  [undefined, -5, true],
  ['airflow0', null, true],
  ['1', 100, true, 100],
  ['1', 505, false, 100],
  ['1', -3, false, 100],
  [undefined, 95, false, 1],
  [undefined, null, true, 1],
])('takes for %s an entry of %s: %s, as a share of %s', (kind, value, isTaken, whole) => {
  expect(isPossible(kind, value, whole)).toBe(isTaken);
});

it('finds a choice by its text, whatever kind of value is stored', () => {
  const voltages = ['208', '240'].map((option) => toChoice(option));
  expect(chosen(voltages, 240)).toBe(1);
  expect(chosen(voltages, null)).toBe(-1);
  expect(chosen([toChoice(''), ...voltages], undefined)).toBe(0);
});

// A text that starts with an ISO day keeps that day, though 23:30 at -08:00 is already May 1 in
// UTC.
it.each([
  ['2019-04-30', '2019-04-30'],
  ['2019-04-30T23:30:00-08:00', '2019-04-30'],
  ['4/30/2019, 2:05:09 PM', '2019-04-30'],
  ['last spring', ''],
  [undefined, ''],
])('brings the stored date %s into a date field as "%s"', (stored, shown) => {
  expect(dateEntry(stored)).toBe(shown);
});

// 03:30 UTC on January 6 is 19:30 on January 5 in Los Angeles.
it('takes the user’s own day for today, also in the evening', () => {
  vi.stubEnv('TZ', 'America/Los_Angeles');
  vi.useFakeTimers({ now: new Date('2026-01-06T03:30:00Z') });
  expect(dateEntry(today())).toBe('2026-01-05');
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// A point in a comma language separates thousands only before groups of three digits and after a
// first digit other than 0: "76.000" loses it, "0.500" keeps it.
it.each([
  ['76,000', 'en-US', '76000'],
  ['1,200.5', 'en-US', '1200.5'],
  [',', 'en-US', ''],
  ['12.5', 'en-US', '12.5'],
  [',', 'de-DE', '.'],
  ['12,5', 'de-DE', '12.5'],
  ['1.200,5', 'de-DE', '1200.5'],
  ['76.000', 'de-DE', '76000'],
  ['-12.5', 'fr-FR', '-12.5'],
  ['0.500', 'fr-FR', '0.500'],
])('reads %s in %s as %s', (text, language, plain) => {
  expect(plainNumber(text, language)).toBe(plain);
});
