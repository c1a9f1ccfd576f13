import { writeDate } from '../../global-vars/dates';
import type { Office } from '../../global-vars/programs';
import type { EquipmentRecord, ProjectRecord, StoredTest } from '../../global-vars/records';
import { fromNonZero, fromReadings, nonZero, type Amount } from '../formulas/amounts';
import type { Reading } from '../state/keys';
import { jsonCopy } from '../../global-vars/copies';
import { ofUnit } from '../completion/required-readings';
import type { Block } from './blocks';
import { partnerTest } from './partner-work';

/** Copies of what was saved with the tests, by the role that each plays. */
export type SubmittedTests = Partial<Record<'system_test' | 'hvac_tuneup_test_in' | 'hvac_tuneup_test_out', Block>>;

export interface ProgramTests {
  tests: SubmittedTests;
  /** Figures that the program wants with the project and with the system. */
  projectExtras?: Block;
  equipmentExtras?: Block;
  referenceId?: unknown;
}

/** The record without the gain that the work of an earlier visit has brought. This visit has other tests, or none. */
export const withoutGain = ({ efficiency_loss: _loss, percent: _percent, ...system }: EquipmentRecord) => system;

type TestCopy = Block | undefined;

const copyOf = (test: StoredTest | undefined): TestCopy =>
  test?.testInfo ? (jsonCopy(test.testInfo) as Block) : undefined;
/** The test in that place, unless it is an earlier unit's. */
const copyAt = (project: ProjectRecord, index: number): TestCopy => copyOf(ofUnit(project, project.tests?.[index]));

const readingsOf = (test: TestCopy): Partial<Record<string, Reading>> =>
  (test?.['data'] as Partial<Record<string, Reading>> | null | undefined) ?? {};

const setReading = (test: TestCopy, key: string, value: Reading): void => {
  if (test) test['data'] = { ...readingsOf(test), [key]: value };
};

function inRoles(testIn: TestCopy, testOut: TestCopy): SubmittedTests {
  return {
    ...(testIn && { hvac_tuneup_test_in: testIn }),
    ...(testOut && { hvac_tuneup_test_out: testOut }),
  };
}

/** Administrators read the time, they do not calculate with it. */
function writeTimes(...tests: TestCopy[]): void {
  for (const test of tests) {
    const created = nonZero(test?.['timestamp_created'] as Reading);
    if (test && created !== undefined) test['timestamp_created'] = writeDate(new Date(created));
  }
}

/** Measured capacity in percent of the rated one. */
const capacityPercent = (test: TestCopy, equipment: EquipmentRecord | undefined): Amount =>
  fromNonZero(
    [readingsOf(test)['capacity_total'], equipment?.capacity_rated as Reading],
    (measured, rated) => (measured / rated) * 100,
  );

/** How much efficiency the work has brought; heat pumps get the program's flat figures. */
function efficiencyGain(project: ProjectRecord, testIn: TestCopy, testOut: TestCopy): Amount {
  if (project.program_type === 'HP') {
    setReading(testIn, 'efficiency', 5);
    setReading(testOut, 'efficiency', 7);
    return testIn && testOut ? 2 : undefined;
  }
  // A system that didn't cool at all had an efficiency of 0.
  return fromReadings(
    [readingsOf(testIn)['efficiency'], readingsOf(testOut)['efficiency']],
    (before, after) => after - before,
  );
}

function perTon(testIn: TestCopy, testOut: TestCopy, tons: Reading): void {
  const both = [testIn, testOut];
  const divide = (test: TestCopy, key: string) => {
    const value = fromNonZero([readingsOf(test)[key], tons], (airflow, tonnage) => airflow / tonnage);
    if (value !== undefined) setReading(test, key, value);
  };
  if (both.every((test) => nonZero(readingsOf(test)['airflow']) !== undefined))
    for (const test of both) divide(test, 'airflow');
  for (const test of both) divide(test, 'airflow_estimated');
}

/** The saved tests that play a part, in copies: what was saved stays as it is. */
function chosenTests(office: Office | null | undefined, project: ProjectRecord): [TestCopy, TestCopy] {
  switch (office?.tests) {
    case 'in and out':
      return [copyAt(project, 0), copyAt(project, 1)];
    case 'system tests in and out':
      return [copyOf(partnerTest(project, 'baseline')), copyOf(partnerTest(project, 'tuned'))];
    case 'out':
      return [undefined, copyAt(project, 0)];
    default:
      return [undefined, copyOf(project.tests?.findLast((test) => ofUnit(project, test)))];
  }
}

/**
 * The tests that an office wants, with the changes that it wants in them. Without an office, the newest test stands for
 * all.
 */
export function testsFor(
  office: Office | null | undefined,
  project: ProjectRecord,
  equipment: EquipmentRecord | undefined,
): ProgramTests {
  const [testIn, testOut] = chosenTests(office, project);
  if (office?.writtenTimes) writeTimes(testIn, testOut);
  const sent: Omit<ProgramTests, 'tests'> = {};
  if (office?.projectNumber) sent.referenceId = project.project_reference_id;
  if (office?.figures === 'gain') {
    const efficiency_loss = efficiencyGain(project, testIn, testOut);
    const percent = capacityPercent(testOut, equipment);
    sent.equipmentExtras = {
      ...(efficiency_loss !== undefined && { efficiency_loss }),
      ...(percent !== undefined && { percent }),
    };
  } else if (office?.figures === 'per ton') {
    perTon(testIn, testOut, equipment?.tonnage_nominal);
    const efficiency = capacityPercent(testOut, equipment)?.toFixed(1);
    if (efficiency) sent.projectExtras = { efficiency };
  }
  return { ...sent, tests: inRoles(testIn, testOut) };
}
