/*
 * Checks the forms of a system without drawing pages: the tests open a project on a fixture, read
 * the rows that a form would show and call their actions directly. Covered are the returns and
 * their filters, the belt's length, the rows and titles that depend on the system or program, and
 * the presets with their undoing.
 */
import { expect, it } from 'vitest';
import { ask, type Form, type FormRow } from '../../components/form/form';
import { openProject, shownLabels, shownRows } from '../../components/form/shown-rows.fixture';
import type { EquipmentRecord } from '../../providers/global-vars/records';
import { beltSize } from './belt/belt-length';
import { CONDITION_FORM } from './condition/condition-form';
import { ELECTRICAL_FORM } from './electrical/electrical-form';
import { installationForm } from './installation/installation-form';
import { migrateFilters } from './installation/returns';

/**
 * One form serves the tests below, with the fold state that it keeps inside. A test that folded
 * the returns would hide their rows from the tests after it.
 */
const form = installationForm();

/**
 * Migrates the record before the project is opened, as the form's begin would do, so the tests
 * start from a list of returns.
 */
function installation(equipment: EquipmentRecord) {
  migrateFilters(equipment);
  const open = openProject({ equipment });
  const told: string[] = open.told;
  // Collects the shown rows anew at each tap, because a tap may add or remove some. The nth counts
  // among rows of the same label. If there is no such row the call throws, so tapping something
  // hidden fails the test.
  const tap = (label: string, nth = 0) => {
    const rows = shownRows(form, open).filter((row: FormRow) => ask(row.label, open.records) === label);
    rows.at(nth)!.act?.(open.records, open.services);
  };
  // The filters and labels are functions, so that a test reads the state after its latest tap.
  return { open, told, tap, filters: () => open.records.equipment.filters!, labels: () => shownLabels(form, open) };
}

it('takes the one filter of older records into the first return, once', () => {
  const equipment = { filterType: 'pleated', filterSize1: '16', filterQuantity: 2 } as EquipmentRecord;
  const { filters } = installation(equipment);
  expect(filters()).toMatchObject([{ label: 'Return 1', hasFilter: true, filterType: 'pleated', filterQuantity: 2 }]);
  filters()[0].filterType = 'hepa';
  filters()[0].filterQuantity = '';
  // The second run must leave 'hepa' alone though the old fields still say 'pleated'; it only
  // turns the emptied quantity into 1.
  migrateFilters(equipment);
  expect(filters()).toMatchObject([{ filterType: 'hepa', filterQuantity: 1 }]);
});

it('adds and removes returns and their further filters, ten of each', () => {
  const { tap, filters, labels, told } = installation({ filters: [] });
  for (let i = 0; i < 3; i++) tap('Add Return');
  tap('Remove Return', 1);
  tap('Add Return');
  // Three taps make Return 1, 2 and 3, and the removal at place 1 takes out the second. The new
  // one is named by the count it brings about, which is three again, hence the repeated label.
  expect(filters().map(({ label }) => label)).toEqual(['Return 1', 'Return 3', 'Return 3']);
  expect(labels()).not.toContain('Add Filter');

  filters()[0].hasFilter = true;
  for (let i = 0; i < 11; i++) tap('Add Filter');
  // Ten further filters fit, so the eleventh tap is refused with one message. Counting the
  // return's own filter as the first, the last one is Filter 11.
  expect(told).toEqual(['Filter Limit Reached']);
  expect(labels()).toContain('Filter 11 Type');
  // Place 1 of the further filters is Filter 3. Once Filter 2 is removed it has to move up to
  // place 0 with its type intact.
  filters()[0].extendedFilters![1].filterType = 'metal';
  tap('Remove Filter 2');
  expect(filters()[0].extendedFilters).toHaveLength(9);
  expect(filters()[0].extendedFilters![0].filterType).toBe('metal');
});

it.each([
  [12, 3, 8, 43],
  [12, 8, 3, 43],
  [10, 2, 4, 31],
  [10, 0, 0, 21],
])('a belt over shafts %s in apart, with pulleys of %s and %s, measures %s', (distance, small, large, size) => {
  // Swapping the pulleys changes nothing, as only their sum counts. Pulleys of 0 give exactly 20 +
  // 1 = 21, which shows that a whole number isn't rounded up further.
  expect(beltSize(distance, small, large)).toBe(size);
});

it('asks a system that only heats for no wiring outdoors', () => {
  const wiring = shownLabels(ELECTRICAL_FORM, openProject({ equipment: { system_type: 'Heat Only' } })).slice(0, 3);
  expect(wiring).toEqual(['Air Handler Phase', 'Air Handler Nom. Voltage', 'Blower Motor Type']);
});

it.each<[string, Form, EquipmentRecord]>([
  ['wiring', ELECTRICAL_FORM, { capacitor_run_dual: true, voltage_nominal: 240 }],
  ['installation', form, { filters: [expect.objectContaining({ label: 'Return 1' })] }],
])('fills in the %s of a system, and takes it back when nothing was entered', (_what, form, begun) => {
  const project = { specialProjectType: 'Dozevuz Arezozizave' };
  const { records, services } = openProject({ project, equipment: { voltage_nominal: '208' } });
  // First pass: nothing is entered between begin and undo, so the record must return to just the
  // voltage it had.
  const undo = form.begin!(records, services)!;
  expect(records.equipment).toMatchObject(begun);
  undo();
  expect(records.equipment).toEqual({ voltage_nominal: '208' });

  const leave = form.begin!(records, services)!;
  // Second pass: one entered value is enough to keep the presets when the form is left.
  records.write('equipment.phase', 'Single');
  leave();
  expect(records.equipment).toMatchObject({ phase: 'Single', ...begun });
});

it('has one way to start a compressor', () => {
  // Starts with both set, a state that the handlers prevent, to see that the changed row wins.
  const open = openProject({ equipment: { capacitor_start: true, capacitor_start_assist: true } });
  const row = shownRows(ELECTRICAL_FORM, open).find(({ label }) => label === 'Start Assist');
  row?.changed?.(open.records, open.services);
  expect(open.records.equipment).toMatchObject({ capacitor_start: false, capacitor_start_assist: true });
});

it.each([
  ['RAZ', 'Current Condition'],
  ['REDozezu - Midstream', 'Photo Documentation'],
  ['DozidadUzede', 'Photo Documentation'],
  ['efficiency', ''],
])('a project of "%s" documents "%s"', (specialProjectType, title) => {
  expect(ask(CONDITION_FORM.title, openProject({ project: { specialProjectType } }).records)).toBe(title);
});
