/*
 * Checks the share menu against fake reports and dialogs that log what reaches them, then the rows
 * shown for saved tests and the records drawn from an older test. The sharing cases compare that
 * log and the counter, which shows which steps ran and in what order. The later cases pass small
 * literal tests to the real functions and compare labels and values.
 */
import { describe, expect, it } from 'vitest';
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import { createEngine } from '../../../providers/engine/create-engine';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { recordsOfOlderTest } from '../../../providers/reports/older-test';
import type { SavedTest } from '../../../providers/reports/report-records';
import type { TestReports } from '../../../providers/reports/test-reports';
import { resultGroups } from '../../../components/saved-test/result-groups';
import { share, shareEntries } from './share-menu';
import { title24Results } from '../../../components/saved-test/title24-results';

/**
 * Each call builds its own log and counter, so one case cannot affect another. Setting sent to
 * false makes the form submission fail.
 */
function sharing({ sent = true, submitTracker = 0 } = {}) {
  const done: string[] = [];
  const reports = {
    submitTracker,
    // A call without a kind is logged as 'report', which tells a plain export from a named one.
    createPDF: async (kind = 'report') => void done.push(kind),
    sendCaliforniaPDF: async () => sent,
  } as unknown as TestReports;
  let choice = '';
  const dialogs: Pick<Dialogs, 'choose' | 'tell'> = {
    // Matching by prefix lets a case pick an entry without spelling out its source or counter. The
    // first match wins, and no match gives null, as if nothing was chosen.
    choose: async (_title, buttons) => buttons.find((button) => button.startsWith(choice)) ?? null,
    tell: async (title) => void done.push(title),
  };
  const needs = { reports, dialogs, sendToThirdParty: () => done.push('vendor') };
  // The choice is set before share runs, because the fake dialog reads it when it is opened.
  const choose = (project: ProjectRecord, text: string) => ((choice = text), share(project, needs));
  return { needs, done, reports, choose };
}

describe('Sharing a saved test', () => {
  // Each row holds a project, the counter and the expected labels in order. Brasket's label leaves
  // out the counter of 4 while Tolvane's shows it, and the Energy Star row has a source yet gets
  // no entry for it.
  it.each<[ProjectRecord, number, string]>([
    [{}, 0, 'Export as PDF, Print to ZV Printer'],
    [{ source: 'brasket' }, 4, 'Send to Brasket, Export as PDF, Print to ZV Printer'],
    [{ source: 'tol_vane' }, 4, 'Send to Tolvane, Code: 4, Export as PDF, Print to ZV Printer'],
    [{ service_titan_job_id: 7 }, 0, 'Save to Service Titan, Export as PDF, Print to ZV Printer'],
    [
      { specialProjectType: 'Energy Star', source: 'brasket' },
      0,
      'Export Energy Star PDF, Export ZV PDF, Print to ZV Printer',
    ],
    [
      { specialProjectType: 'Title 24 - RNC' },
      3,
      'Send to drevik Test: 3, Export ZV Report, Print to ZV Printer, Preview Title 24 Report, Send Title 24 Report',
    ],
  ])('%o with the counter at %i offers %s', (project, submitTracker, offered) => {
    const entries = shareEntries(project, sharing({ submitTracker }).needs);
    expect(entries.map(([text]) => text).join(', ')).toBe(offered);
  });

  it('makes the report of a program only once its form has been handed over', async () => {
    const project = { specialProjectType: 'Title 24 - AOR', source: 'office' };
    const { choose, done, reports } = sharing();
    await choose(project, 'Send to');
    // The project has a source, so the counter becomes 1 rather than 2.
    expect([done, reports.submitTracker]).toEqual([['export_t24'], 1]);
    const offline = sharing({ sent: false });
    await offline.choose(project, 'Send to');
    // The failure message is the sole log entry, which proves that no export was started.
    expect(offline.done).toEqual(['Send Failed']);
  });
});

it('shows what a test found in the user’s units, also when readings are missing', () => {
  const { engine, globals } = createEngine();
  // Flattens the groups into a map from label to text, with the share appended where there is one.
  // A label that occurs twice would keep its last value.
  const shown = (test: SavedTest) =>
    new Map(
      resultGroups(test, globals.units, (value, kind) => engine.prettifyData(value, kind))
        .flatMap((group) => group.rows)
        .map(({ label, value, share }) => [label, share ? `${value} ${share}` : value]),
    );
  // At 12,000 Btu/h to the ton, 24,000 gives 2.0 tons, and 24,000 of the 30,000 target is 80.0%.
  // The negative dehumidification appears as a positive amount under the opposite label.
  const wet = shown({ data: { capacity_total: 24_000, dehumidification: -2.5 }, targets: { capacity_total: 30_000 } });
  expect(wet.get('Actual:')).toBe('2.0 Tons / 24,000 Btu/h (80.0% Normalized)');
  expect(wet.get('Humidification:')).toBe('2.5 lb/hr');
  // The efficiency key is present but undefined, and still no EER row may appear.
  const heating = shown({ specialTestType: 'Heat Pump: Heating Snapshot', data: { cop: 3.14, efficiency: undefined } });
  expect([heating.get('COP:'), heating.has('EER:')]).toEqual(['3.14', false]);
  // Without any data the rows remain, with dashes in place of numbers.
  const empty = shown({});
  expect(empty.get('Actual:')).toBe('-- / -- (-- Normalized)');
  expect([empty.has('Dehumidification:'), empty.get('Nominal:')]).toEqual([true, '-- / --']);
});

it('shows a program’s results, the duct test from the project’s first test', () => {
  const first = { title24: { test_results: { duct_test_pass_non_compliant: 'Pass' } } } as SavedTest;
  const test = { title24: { test_results: { subcool_pass_non_compliant: 'Fail' } } } as SavedTest;
  const results = (...tests: [SavedTest, SavedTest?]) => title24Results(...tests).map(({ value }) => value);
  // The duct result comes from the second argument and leads the list. 'Fail' is reworded as
  // 'Non-Compliant', and results that are absent stay as blank rows.
  expect(results(test, first)).toEqual(['Pass', '', 'Non-Compliant', '', '', '']);
  // When the first test has title24 set to false, the duct row is dropped, leaving five values
  // instead of six.
  expect(results(test, { title24: false })).toEqual(['', 'Non-Compliant', '', '', '']);
  // Every value is different, so a result placed under the wrong label would fail the comparison
  // below.
  const all = {
    duct_test_pass_non_compliant: 'own ducts',
    temp_split_pass_non_compliant: 'own split',
    subcool_pass_non_compliant: 'own subcooling',
    superheat_pass_non_compliant: 'own superheat',
    airflow_pass_non_compliant: 'own airflow',
    fan_watt_pass_non_compliant: 'own fan',
  };
  const own = { title24: { test_results: all } } as unknown as SavedTest;
  expect(title24Results(own, own).map(({ label, value }) => `${label}: ${value}`)).toEqual([
    'Duct Test: own ducts',
    'Temperature Split Test: own split',
    'Subcooling Test: own subcooling',
    'Superheat Test: own superheat',
    'Airflow Verification: own airflow',
    'Fan Watt Draw Test: own fan',
  ]);
});

it('gives a test without a project its customer and system', () => {
  // The older record keeps phone and city together under the customer, while the result splits
  // them between customer and location.
  const { site, equipment } = recordsOfOlderTest({
    customer_obj: { name: 'Maria Delgado', custPhoneNum: '555', city: 'Naperville' },
    equip_obj: { condenser_make: 'Northfield' },
  });
  expect([site?.customer?.phone, site?.location?.city, equipment?.condenser_make]).toEqual([
    '555',
    'Naperville',
    'Northfield',
  ]);
});
