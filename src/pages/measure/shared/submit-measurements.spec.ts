/*
 * Runs the submission of a measurement against a fresh engine, with a dialog that records its text
 * and gives a prepared answer. The cases cover when the readings are judged, which of them count
 * as missing, and what lets the page close.
 */
import { beforeEach, expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { SilentDialogs } from '../../../providers/engine/stand-ins';
import { submitMeasurements, type CrucialReading } from './submit-measurements';

/**
 * Both are replaced before each test, so helpers have to read these variables when they run and
 * must not keep a copy.
 */
let { engine, globals: vars } = createEngine();
const dialogs = new SilentDialogs();
let asked: string[] = [];
let answer: string | null = null;
beforeEach(() => {
  ({ engine, globals: vars } = createEngine());
  vars.showPopup = true;
  asked = [];
  dialogs.ask = async (_title, text, buttons) => {
    asked.push(text);
    // A prepared answer that is not among the offered buttons comes back as null, like a dialog
    // that is closed without a choice.
    return buttons.find((button) => button === answer) ?? null;
  };
});

const submit = (crucial: () => CrucialReading[]) =>
  submitMeasurements({ engine, vars, dialogs, rules: { validateProject: () => undefined } }, 'test_out', crucial);

// The readings come from a function, which is called after the recalculation, so the split is
// judged by its new value.
it('judges the readings after the calculation', async () => {
  engine.data.temperature_entering_dry_bulb = 80;
  engine.data.temperature_leaving_dry_bulb = 60;
  expect(await submit(() => [{ name: 'Split', value: engine.data.temperature_split }])).toBe(true);
  expect([asked, vars.projects['staging']!['snapshot_being_taken']]).toEqual([[], 'test_out']);
});

it.each([
  ['Save Data As Is', true],
  ['Edit Data', false],
  [null, false],
])('asks about missing readings; "%s" closes the page: %s', async (button, closes) => {
  answer = button;
  const readings = [
    { name: 'Low Pressure', value: 0 },
    { name: 'High Pressure', value: 300 },
    { name: 'Outdoor Air Temperature', value: 0 },
    { name: 'Suction Line Temperature', value: -5 },
    { name: 'Liquid Line Temperature', value: null },
  ];
  expect(await submit(() => readings)).toBe(closes);
  // Low Pressure counts as missing at 0, but the outdoor temperature does not: 0 and -5 are valid
  // temperatures, and only null is missing there.
  expect(asked[0]).toMatch(/<br>Low Pressure<br>Liquid Line Temperature<br>$/);
});

it('does not ask when the user wants no warnings, nor fail without a project', async () => {
  vars.showPopup = false;
  vars.activeProject = 'gone';
  expect(await submit(() => [{ name: 'Low Pressure', value: null }])).toBe(true);
  expect(asked).toEqual([]);
});
