import { isRecord } from '../global-vars/records';

/**
 * A page, a section or a field of a project's template, told apart by their keys. Pages hold sections, sections hold
 * fields, each under its own name; their order is the file's.
 */
export interface TemplateEntry {
  [child: string]: unknown;
  /** Of pages and sections. */
  complete?: boolean;
  /** Complete only because the project's answers make it unnecessary. */
  waived?: boolean;
  object_type?: 'page' | 'section';

  /** Of fields. */
  required?: boolean;
  type?: string;
  value?: unknown;
  /** The record that holds the answer, such as "sites.customer". */
  global_mapping?: string;
  /** The field is needed only while a field beside it has one of the values. */
  dependency?: Record<string, readonly unknown[]>;
}

/** While no project's template is loaded. */
export const emptyTree = (): TemplateEntry => ({ job_site: {}, equipment_information: {} });

export function childOf(entry: TemplateEntry | undefined, key: string): TemplateEntry | undefined {
  const child = entry?.[key];
  return isRecord(child) ? child : undefined;
}

/** The entry at a path such as "job_site.customer_information". */
export const entryAt = (tree: TemplateEntry, path: string): TemplateEntry | undefined =>
  path.split('.').reduce<TemplateEntry | undefined>(childOf, tree);

/** The field that tells whether a section's form has been submitted. */
export const markerOf = (section: string): string => `${section}_submitted`;
