/*
 * Checks each probe family's table entry against its driver, the engine's probe sources and the
 * image files on disk, so that a label, prefix or picture changed in one place alone fails here.
 */
import { existsSync } from 'node:fs';
import { expect, it } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import { PROBES } from '../../engine/state/probe-sources';
import { TOOL_FAMILIES, toolFamily } from './tool-families';

it.each(TOOL_FAMILIES)('$title feed the engine under the label that rows and reports know', (family) => {
  expect(createBench()[family.driver].family.label).toBe(family.scanType);
  const { icon, picture } = PROBES[family.scanType];
  // The path is relative to the working directory, so the tests must start at the project root.
  for (const file of [`reports/${icon}`, picture]) expect(existsSync(`src/assets/img/${file}`), file).toBe(true);
});

it.each(TOOL_FAMILIES)(
  "$title keep places and settings of their own, and are never taken for another maker's",
  (family) => {
    expect(createBench()[family.driver].family.prefix).toBe(family.driver);
    expect(toolFamily({ type: family.row })).toBe(family);
    // Joined to text because arrays compare by identity: [0x46, 0x50] becomes "70,80".
    const marker = 'marker' in family ? family.marker.join() : '';
    const alike = TOOL_FAMILIES.filter(
      (other) => other.kind === family.kind || ('marker' in other && other.marker.join() === marker),
    );
    // The family always matches itself, so a second name means a shared kind or marker.
    expect(alike.map(({ driver }) => driver)).toEqual([family.driver]);
  },
);
