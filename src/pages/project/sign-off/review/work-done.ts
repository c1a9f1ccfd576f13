/*
 * Turns a project's answers into the lines of work shown to the customer.
 */
import type { ProjectRecord } from '../../../../providers/global-vars/records';

/** What was done on a job, in the customer's words. */
export function workDone({ installationCompleted, performDuctTest, performTuneUp }: ProjectRecord): string[] {
  // The order here is the order shown. An unanswered question counts as not done, and so does
  // 'No'.
  const lines: [string, boolean | undefined][] = [
    ['New Equipment Installation & Commissioning', installationCompleted],
    ['Performed Duct Test', performDuctTest === 'Yes'],
    ['Performed A/C System Test', performTuneUp === 'Yes'],
  ];
  return lines.filter(([, done]) => done).map(([line]) => line);
}
