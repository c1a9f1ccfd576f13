/*
 * Checks the text that a detail card shows, how titles are turned into plain text, and which
 * entries the data list offers. Cards are built from an empty one plus the few fields a case
 * needs, and are formatted by a real engine, so the expected strings include its rounding and
 * units. The data list is tested on fresh engines whose mode and duct test are set by hand.
 */
import { describe, expect, it } from 'vitest';
import { engineWith } from '../../../../providers/engine/fixtures/engine.fixture';
import { emptyCard, type CardRecord } from '../cards/detail-card';
import { cardLines } from './card-lines';
import { listEntries } from './data-list';
import { plainTitle } from './plain-title';

const engine = engineWith({});
/**
 * The fields of a case come last and so override the design target and the format, which in turn
 * override the empty card.
 */
const linesOf = (link: Partial<CardRecord>) =>
  cardLines({ ...emptyCard(), target_type: 'Design Target', format: '1', ...link }, (value, kind) =>
    engine.prettifyData(value, kind),
  );
/**
 * Both limits belong to the band: 7 and 13 are inside, 6.99 is below and 13.01 above.
 */
const BAND = { target: 10, target_ideal_low: 7, target_ideal_high: 13 };

describe('lines of a detail card', () => {
  it.each([
    [0, 'below'],
    [6.99, 'below'],
    [7, 'inside'],
    [13, 'inside'],
    [13.01, 'above'],
  ])('%s lies %s the band', (value, verdict) => {
    expect(linesOf({ ...BAND, value }).verdict).toBe(verdict);
  });

  // With `better` at 1 the upper limit no longer counts, so 14 is inside although the band ends at
  // 13; the lower limit still holds.
  it('never call a total capacity too high, as its gauge and the diagnosis do not', () => {
    const capacity = { ...BAND, better: 1 } as const;
    expect(linesOf({ ...capacity, value: 14 })).toMatchObject({ verdict: 'inside', range: '7.0 or more' });
    expect(linesOf({ ...capacity, value: 6 }).verdict).toBe('below');
  });

  it.each<[Partial<CardRecord>, string | undefined]>([
    [{}, 'No information available for this measurement'],
    [BAND, 'Measurement not entered.'],
    [{ value: 5 }, 'Target not specified or calculated'],
    [{ value: 0 }, undefined],
    [{ value: 5, target_type: '' }, undefined],
    [{ value: 5, target_type: 'General Range' }, undefined],
  ])('%j says %s', (link, note) => {
    expect(linesOf(link).note).toBe(note);
  });

  // The value lies within the band, yet neither verdict nor range may appear. `toEqual` treats an
  // undefined field like a missing one.
  it('shows the value alone where there is only a general range', () => {
    expect(linesOf({ ...BAND, value: 11, target_type: 'General Range' })).toEqual({
      showsTargetSign: false,
      note: undefined,
      value: '11.0',
    });
  });

  it('puts the saturation temperature beside the pressure', () => {
    const pressures = { format: 'pressure', value: 118, ...BAND } as const;
    const temperatures = {
      format2: 'temperature',
      value2: 40.04,
      target_ideal_low2: 35,
      target_ideal_high2: 45,
    } as const;
    expect(linesOf({ ...pressures, ...temperatures })).toMatchObject({
      value: '118 / 40.0&deg;F',
      range: '7 to 13<br>35.0&deg;F to 45.0&deg;F',
    });
    // Zero is a real temperature here and must be printed, both as value and as lower limit.
    expect(linesOf({ ...pressures, ...temperatures, value2: 0, target_ideal_low2: 0 })).toMatchObject({
      value: '118 / 0.0&deg;F',
      range: '7 to 13<br>0.0&deg;F to 45.0&deg;F',
    });
  });

  // A missing percentage leaves dashes in its place and keeps the second line.
  it.each([
    [95, '11,400 Btu/h<br><small>(95.0% Normalized)</small>'],
    [undefined, '11,400 Btu/h<br><small>(-- Normalized)</small>'],
  ])('tells how much of its target a capacity reaches: %s', (percent_from_target, value) => {
    expect(linesOf({ name: 'capacity_total', format: 'capacity', value: 11_400, percent_from_target }).value).toBe(
      value,
    );
  });

  it.each([
    ['&Delta; Enthalpy', '\u0394 Enthalpy'],
    ['Oxygen (O<sub>2</sub>)', 'Oxygen (O\u2082)'],
  ])('writes %s into the bar as %s', (markup, text) => {
    expect(plainTitle(markup)).toBe(text);
  });
});

describe('the data list', () => {
  // Order matters in these lists, since the keys are compared as whole arrays.
  const ALWAYS = ['modelsAndSerials', 'systemInformation'];
  const MEASURED = [...ALWAYS, 'list-outdoor', 'list-indoor', 'list-electrical'];
  // The duct test adds its entry in mode `title24` alone; the last row has it set too and shows
  // none.
  it.each([
    ['evacuation', 1, ALWAYS],
    ['title24', 1, [...MEASURED, 'duct-test', 'list-results']],
    ['title24', 0, [...MEASURED, 'list-results']],
    ['efficiency', 1, [...MEASURED, 'performance', 'list-environment', 'diagnostics']],
  ])('in mode %s with a duct test of %s', (mode, duct_test, keys) => {
    const tested = engineWith({});
    Object.assign(tested.globalVars, { mode });
    Object.assign(tested.title24, { project_information: { duct_test } });
    expect(listEntries(tested).map(({ key }) => key)).toEqual(keys);
  });
});
