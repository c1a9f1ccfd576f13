import { callerScheme } from '../../../platform/links/caller-scheme';
import { isTitle24Type } from '../../global-vars/project-types';
import type { ReportedProject } from '../report-records';
import type { JobExport } from './job-export';

const SIGNS: Record<string, string> = { '+': '-', '/': '_', '=': ',' };

/** Base64 that can stand in a link. */
export const inLink = (base64: string): string => base64.replace(/[+/=]/g, (sign) => SIGNS[sign]);

/** The calling app takes one byte for one character; all others are written out. */
export function encodeJob(job: JobExport): string {
  const text = JSON.stringify(job).replace(
    /[^\0-\xff]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
  return inLink(btoa(text));
}

/** The link scheme of the app that sent the job. It is checked again, since customer data will go there. */
export const callerOf = ({ source }: ReportedProject): string | null => callerScheme(source);

const TITLE_24_TESTS = [
  ['duct_test', 'ducts'],
  ['fan_watt', 'fan_efficacy'],
  ['airflow', 'airflow'],
  ['refrigerant_charge', 'refrigerant_charge'],
] as const;

function testsOf({ specialProjectType, title24 }: ReportedProject): string {
  if (!isTitle24Type(specialProjectType)) return 'system_test';
  const asked = title24?.project_information ?? {};
  return TITLE_24_TESTS.flatMap(([flag, name]) => (asked[flag] ? [name] : [])).join(',');
}

/** Leads back to the calling app with the job's results and its report, both as `inLink` writes them. */
export function returnLink(project: ReportedProject, caller: string, job: string, pdf: string): string {
  const { project_reference_id: reference } = project;
  const tests = testsOf(project);
  return [
    `${caller}://data?source=zv&`,
    // As the caller gave it, but for what would break the link.
    reference ? `id=${String(reference).replace(/[ %&#+]/g, encodeURIComponent)}&` : '',
    tests && `test_results=${tests}&`,
    `json_version=1&json=${job}&pdf=${pdf}`,
  ].join('');
}
