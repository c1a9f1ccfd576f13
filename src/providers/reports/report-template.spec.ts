/*
 * Checks the kinds that a slot is offered against the default choices of a type, and that those
 * defaults leave no slot empty. Each row lays its change over a proposed template, then asks for
 * one slot under a mode that may differ from the type's own.
 */
import { describe, expect, it } from 'vitest';
import { labelOf, offeredKinds, proposedTemplate, SLOTS } from './report-template';

const OUTDOOR = 'Outdoor Measurements';
const DUCTS = 'Pressure/Duct';

describe('the choices for a report', () => {
  it.each([
    { type: 'RAZ', mode: 'efficiency', change: {}, slot: 'section1', offers: [OUTDOOR] },
    { type: 'RAZ', mode: 'efficiency', change: {}, slot: 'section5', offers: ['Geolocation', DUCTS] },
    {
      type: 'RAZ',
      mode: 'efficiency',
      change: { section1: '' },
      slot: 'section2',
      offers: [OUTDOOR, 'Indoor Measurements'],
    },
    {
      type: 'Gas Furnace Test',
      mode: 'Gas Furnace',
      change: {},
      slot: 'section4',
      offers: ['Performance Metrics', DUCTS],
    },
    // A furnace's kinds stay chosen while something else is measured, but are not offered.
    {
      type: 'Gas Furnace Test',
      mode: 'efficiency',
      change: {},
      slot: 'section1',
      offers: [OUTDOOR, 'Indoor Measurements', 'System Info & Weather Data'],
    },
  ] as const)('in $mode for $type, $slot: $offers', ({ type, mode, change, slot, offers }) => {
    const template = { ...proposedTemplate(type), ...change };
    // A slot's own kind stays on offer, while those held by the other four are left out. With
    // section1 emptied, its outdoor kind becomes free for section2.
    expect(offeredKinds(template, slot, mode)).toEqual(offers);
  });

  it('fill all slots from the start, and name two kinds in other words', () => {
    for (const type of [undefined, 'Gas Furnace Test'])
      expect(SLOTS.filter((slot) => !proposedTemplate(type)[slot])).toEqual([]);
    expect(labelOf('Gas System Info & Weather Data')).toBe('System Info & Weather Data');
  });
});
