/*
 * Sets up an active project in a new engine and works out which rows of a form would be shown,
 * without drawing a page. The records and services from the first function are handed to the
 * others, which put the same questions to the form's table as its page does.
 */
import { createEngine } from '../../providers/engine/create-engine';
import { ProjectRecords } from '../../providers/global-vars/project-records';
import type { EquipmentRecord, ProjectRecord, SiteRecord } from '../../providers/global-vars/records';
import { ask, type Form, type FormRow, type FormServices } from './form';

interface Given {
  project?: ProjectRecord;
  site?: SiteRecord;
  equipment?: EquipmentRecord;
}

/** The records of an active project, and what forms may use besides. */
export function openProject({ project, site = {}, equipment = {} }: Given = {}) {
  const { engine, globals } = createEngine();
  // The two keys follow the spread, so they win over keys in the given project and lead to the
  // records stored below.
  globals.projects['job'] = { ...project, siteKey: 'place', equipmentKey: 'unit' };
  globals.sites['place'] = site;
  globals.equipment['unit'] = equipment;
  globals.activeProject = 'job';
  const told: string[] = [];
  const dialogs = { tell: async (title: string) => void told.push(title) };
  const rules = { validateProject: () => undefined, checkIncomeQualified: () => undefined };
  const services = { engine, vars: globals, dialogs, rules } as unknown as FormServices;
  return { records: new ProjectRecords(globals, 'job'), services, engine, globals, told };
}

/** The rows that a form shows, from top to bottom. */
export function shownRows(form: Form, { records, services }: ReturnType<typeof openProject>): FormRow[] {
  // Serves blocks and rows alike; without `shown` a thing is visible. Blocks are filtered first,
  // so the rows of a hidden block are not even asked for.
  const shows = ({ shown }: Pick<FormRow, 'shown'>) => shown?.(records, services) ?? true;
  return ask(form.blocks, records)
    .filter(shows)
    .flatMap(({ rows }) => ask(rows, records))
    .filter(shows);
}

export const shownLabels = (form: Form, open: ReturnType<typeof openProject>): string[] =>
  shownRows(form, open).map(({ label }) => ask(label, open.records));
