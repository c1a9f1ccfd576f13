import { writeDate } from '../../global-vars/dates';
import type { EquipmentRecord, ProjectRecord, StoredTest } from '../../global-vars/records';
import { fromNonZero, nonZero, type Amount } from '../targets/amounts';
import type { Reading } from '../state/keys';
import { jsonCopy } from '../records/copies';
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

type TestCopy = Block | undefined;

const copyOf = (test: StoredTest | undefined): TestCopy =>
  test?.testInfo ? (jsonCopy(test.testInfo) as Block) : undefined;
const copyAt = (project: ProjectRecord, index: number): TestCopy => copyOf(project.tests?.at(index));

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
    return 2;
  }
  return fromNonZero(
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

/** The tests that a program wants, with the changes that it wants in them; the saved tests stay as they are. */
export function testsOfProgram(project: ProjectRecord, equipment: EquipmentRecord | undefined): ProgramTests {
  const type = project.specialProjectType ?? '';
  const [first, second] = [copyAt(project, 0), copyAt(project, 1)];

  if (type.includes('Vuvaziz Azuvozuv')) {
    const efficiency_loss = efficiencyGain(project, first, second);
    const percent = capacityPercent(second, equipment);
    writeTimes(first, second);
    const equipmentExtras = {
      ...(efficiency_loss !== undefined && { efficiency_loss }),
      ...(percent !== undefined && { percent }),
    };
    return { tests: inRoles(first, second), equipmentExtras };
  }

  switch (type) {
    case 'REDozezu - Midstream':
      return { tests: inRoles(undefined, first) };
    case 'REDozezu - Low Income':
      return { tests: inRoles(first, second) };
    case 'Sarnell':
      return { tests: inRoles(copyOf(partnerTest(project, 'baseline')), copyOf(partnerTest(project, 'tuned'))) };
    case 'RAZ':
      writeTimes(first, second);
      return { tests: inRoles(first, second), referenceId: project.project_reference_id };
    case 'VUZO IEMF':
    case 'VUZO Whole House':
      writeTimes(first, second);
      return { tests: inRoles(first, second) };
    case 'Dozevuz Arezozizave': {
      writeTimes(first, second);
      perTon(first, second, equipment?.tonnage_nominal);
      const efficiency = capacityPercent(second, equipment)?.toFixed(1);
      return { tests: inRoles(first, second), ...(efficiency && { projectExtras: { efficiency } }) };
    }
    default:
      return { tests: inRoles(undefined, copyAt(project, -1)) };
  }
}
