import { isRecord } from '../global-vars/records';
import { valueOf, type TemplateRecords } from './field-values';
import { childOf, markerOf, type TemplateEntry } from './template-tree';

const isText = (value: unknown): boolean =>
  Boolean(value) && (Number((value as { length?: unknown }).length) > 0 || Number(value) > 0);

/** When an answer counts, by the type of its field. Every other type needs just any answer. */
const VALID = new Map<string | undefined, (value: unknown) => boolean>([
  ['text', isText],
  ['select', isText],
  ['number', (value) => Boolean(value) && String(value) !== ''],
  // What nobody has touched is an answer too.
  ['toggle', () => true],
  ['radio', () => true],
]);

/** Whether an answer is valid as one of the given type, whatever its field's own is. */
export const isValidAs = (
  type: string | undefined,
  records: TemplateRecords,
  field: TemplateEntry | undefined,
  key: string,
): boolean => {
  const value = valueOf(records, field, key);
  return VALID.get(type)?.(value) ?? Boolean(value);
};

export const isFieldValid = (records: TemplateRecords, field: TemplateEntry | undefined, key: string): boolean =>
  Boolean(field?.type) && isValidAs(field?.type, records, field, key);

/** Only the first dependency counts, and one on the system type never holds. */
function isNeeded(records: TemplateRecords, section: TemplateEntry, field: TemplateEntry): boolean {
  if (!field.dependency) return true;
  const [key, values] = Object.entries(field.dependency)[0] ?? [];
  const sibling = key && key !== 'system_type' ? childOf(section, key) : undefined;
  return Boolean(sibling && values?.includes(valueOf(records, sibling, key!)));
}

/** What only a system that cools has. */
const OF_COOLING = [
  'condenser_make',
  'condenser_model',
  'condenser_serial',
  'tonnage_nominal',
  'refrigerant',
  'phase',
  'voltage_nominal',
];

/** Whether the system's forms have an entry for the field: those of a system that only heats leave out the cooling. */
const isOffered = ({ equipment }: TemplateRecords, key: string): boolean =>
  !isRecord(equipment) || equipment['system_type'] !== 'Heat Only' || !OF_COOLING.includes(key);

/** Whether the field lets its section be complete. */
export function isFieldDone(records: TemplateRecords, section: TemplateEntry, key: string): boolean {
  const field = childOf(section, key);
  if (!isOffered(records, key)) return true;
  return !field?.required || !isNeeded(records, section, field) || isFieldValid(records, field, key);
}

export const isSectionComplete = (records: TemplateRecords, section: TemplateEntry): boolean =>
  Object.keys(section).every((key) => key === 'complete' || isFieldDone(records, section, key));

/** What a page holds beside its sections, and the measurements, whose tests are judged by themselves. */
const NOT_JUDGED = [
  'tests',
  'complete',
  'waived',
  'object_type',
  'site_name',
  'project_name',
  'equipment_name',
  'name',
];

/** Whether a page is complete, by the marks of its parts, which are judged before. */
export const isPageComplete = (page: TemplateEntry): boolean =>
  Object.keys(page).every((key) => NOT_JUDGED.includes(key) || childOf(page, key)?.complete === true);

/** Judges everything below a page by the general rules. */
export function markParts(records: TemplateRecords, page: TemplateEntry): void {
  for (const key of Object.keys(page)) {
    const part = childOf(page, key);
    if (!part || !('complete' in part)) continue;
    if (part.object_type === 'page') markParts(records, part);
    part.complete = part.object_type === 'section' ? isSectionComplete(records, part) : isPageComplete(part);
  }
}

interface Found {
  section?: TemplateEntry;
  sectionName: string;
  field?: TemplateEntry;
  key: string;
}

/** Paths begin at the service that holds the tree: "data.job_site.customer_information.first_name". */
function find(tree: TemplateEntry, path: string): Found {
  const steps = path.split('.');
  const key = steps.pop() ?? '';
  const section = steps.reduce<TemplateEntry | undefined>(childOf, { data: tree });
  return { section, sectionName: steps.at(-1) ?? '', field: childOf(section, key), key };
}

export const isRequired = (tree: TemplateEntry, paths: readonly string[]): boolean =>
  paths.some((path) => find(tree, path).field?.required === true);

/** Nothing is missing before its form has been submitted. Of several submitted ones the last decides. */
export function lacksAnswer(tree: TemplateEntry, records: TemplateRecords, paths: readonly string[]): boolean {
  let missing = false;
  for (const path of paths) {
    const { section, sectionName, field, key } = find(tree, path);
    const marker = markerOf(sectionName);
    if (section && field?.required && isFieldValid(records, childOf(section, marker), marker))
      missing = !isFieldDone(records, section, key);
  }
  return missing;
}
