import { existsSync } from 'node:fs';
import { expect, it } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import { PROBES } from '../../engine/state/probe-sources';
import { TOOL_FAMILIES } from './tool-families';

it.each(TOOL_FAMILIES)('$title feed the engine under the label that rows and reports know', (family) => {
  expect(createBench()[family.driver].family.label).toBe(family.scanType);
  const { icon, picture } = PROBES[family.scanType];
  for (const file of [`reports/${icon}`, picture]) expect(existsSync(`src/assets/img/${file}`), file).toBe(true);
});
