import { expect, it } from 'vitest';
import refrigerants from '../../../assets/json/refrigerants.json' with { type: 'json' };
import { findingsOf, systemOnTarget } from '../fixtures/on-target.fixture';

/** Expansion valves, other devices that adjust themselves, and those that do not. */
const DEVICES = ['TXV', 'AXV', 'Piston'];

/** Refrigerants that boil or condense at pressures where their curves end. */
const CANNOT_WORK = ['R23', 'R245fa', 'R503', 'R508B', 'R718', 'R744'];

// `tools/check-targets.mjs` does the same for more outdoor temperatures, devices and condensers.
it.each([
  ['efficiency', [70, 115]],
  ['nist-efficiency', [95]],
  ['Heat Pump', [17, 65]],
  ['nist-efficiency-hp', [47]],
  ['Refrigeration', [17, 115]],
] as const)(
  'in mode %s a system that meets its own targets shows no finding, whatever its refrigerant',
  (mode, air) => {
    const found = new Map<string, string>();
    for (const { name: refrigerant } of refrigerants.objects)
      for (const metering_device of DEVICES)
        for (const outdoor of air) {
          const engine = systemOnTarget({ mode, refrigerant, metering_device, outdoor });
          if (!engine) expect(CANNOT_WORK).toContain(refrigerant);
          for (const finding of engine ? findingsOf(engine) : [])
            found.set(finding, `${refrigerant}, ${metering_device}, ${outdoor} °F`);
        }
    expect(Object.fromEntries(found)).toEqual({});
  },
);
