/*
 * Works out anew which entries of a project's template tree are complete or waived, and writes the
 * flags into the tree itself. `validateProject` runs the steps over one `Judge`, which holds the
 * tree and the records, and each step marks entries by their dotted path. Later marks replace
 * earlier ones and pages are judged after their parts, so the order of the steps matters. A path
 * that the tree lacks is passed over, so the same steps serve templates with different pages. Some
 * results also go into the project record.
 */
import { isDuctTestAlone } from '../global-vars/duct-test-alone';
import { asks, isBrandvikType, isPartnerType } from '../global-vars/project-types';
import type { EquipmentRecord, ProjectRecord } from '../global-vars/records';
import { isPageComplete, isSectionComplete } from './completion';
import type { TemplateRecords } from './field-values';
import { scorePhotos } from './photo-documentation';
import { childOf, entryAt, type TemplateEntry } from './template-tree';
import { waivedWork } from './waived-work';

/**
 * `projects` is written as well as read: `sarnell_charge_completed` and `quick_tests_completed`
 * are set on the caller's own object.
 */
export interface ProjectUnderWay extends TemplateRecords {
  projects: ProjectRecord;
  equipment?: EquipmentRecord;
}

/** Whether nothing on the page had to be done. */
function isWaivedWhole(page: TemplateEntry): boolean {
  const parts = Object.keys(page)
    .map((key) => childOf(page, key))
    .filter((part) => part !== undefined);
  // `every` is true of an empty list, so without the check of the length a page without parts
  // would count as waived.
  return parts.length > 0 && parts.every(({ waived }) => waived === true);
}

/** Marks what the template holds; what it lacks is passed over. */
class Judge {
  /**
   * Worked out once, from the project's answers at construction; a change to them afterwards needs
   * a new `Judge`.
   */
  private readonly waived: readonly string[];

  constructor(
    readonly tree: TemplateEntry,
    private readonly records: ProjectUnderWay,
  ) {
    this.waived = waivedWork(records.projects);
  }

  /**
   * Marks an entry as complete or not. Work that is not needed counts as complete, and as waived, to tell it from work
   * that was done.
   */
  mark(path: string, complete: unknown): void {
    const entry = entryAt(this.tree, path);
    if (!entry) return;
    // The dot added to both sides makes only whole steps of a path match: a waived `tasks` covers
    // `tasks` and `tasks.duct_test`, but not `precheck_tasks`. Work that was done is not waived,
    // even where it was not needed.
    const isWaived = !complete && this.waived.some((one) => `${path}.`.startsWith(`${one}.`));
    entry.complete = Boolean(complete) || isWaived;
    // Written when false, too, so that a waiver from an earlier run does not outlive the answer
    // that caused it.
    entry.waived = isWaived;
  }

  /** Marks sections by their own fields. */
  sections(...paths: string[]): void {
    for (const path of paths) this.mark(path, this.isComplete(path));
  }

  page(path: string): void {
    const page = entryAt(this.tree, path);
    // Waived parts count as complete, so a page of nothing else could pass for done. Handing on
    // false lets `mark` record it as waived, if the page's own path is among the waived ones.
    if (page) this.mark(path, isPageComplete(page) && !isWaivedWhole(page));
  }

  isComplete(path: string): boolean {
    const section = entryAt(this.tree, path);
    return Boolean(section && isSectionComplete(this.records, section));
  }

  /**
   * Reads the mark, which waived work has too, while `isComplete` judges the section anew by its
   * fields. It is therefore of use only after the entry has been marked.
   */
  isMarked = (path: string): boolean => entryAt(this.tree, path)?.complete === true;
}

const isSarnell = (project: ProjectRecord): boolean => isPartnerType(project.specialProjectType);

/** The path of the system's profile: once that is complete, so is the task of filling it in. */
const profileOf = (project: ProjectRecord): string =>
  isSarnell(project) ? 'precheck_tasks.system_profile' : 'equipment_information.system_profile';

function judgeForms(judge: Judge): void {
  judge.sections('project', 'project_notes');
  for (const [page, sections] of [
    ['job_site', ['customer_information', 'building_information', 'utility_information']],
    [
      'equipment_information',
      [
        'system_information',
        'system_profile',
        'current_condition',
        'electrical_information',
        'title_24_information',
        'installation_information',
      ],
    ],
  ] as const) {
    judge.sections(...sections.map((section) => `${page}.${section}`));
    judge.page(page);
  }
}

function judgePrecheck(judge: Judge, project: ProjectRecord): void {
  // Outside the partner program the profile is filled in under `equipment_information`, so this
  // task takes its state from a section of another page.
  judge.mark('precheck_tasks.system_profile', judge.isComplete(profileOf(project)));
  judge.mark('precheck_tasks.duct_test_return_leakage', project.duct_test_return_leakage_completed);
  judge.mark('precheck_tasks.ac_system_test_in', project.ac_system_test_in_completed);
  judge.page('precheck_tasks');
}

function judgeTasks(judge: Judge, project: ProjectRecord): void {
  judge.mark('tasks.system_profile', judge.isComplete(profileOf(project)));
  judge.sections('tasks.duct_test');
  judge.mark('tasks.duct_test_return_leakage', project.duct_test_return_leakage_completed);
  // Where the duct test stands alone, the test-in is passed as complete, so it is not recorded as
  // waived.
  judge.mark('tasks.ac_system_test_in', project.ac_system_test_in_completed || isDuctTestAlone(project));
  judge.mark('tasks.ac_system_test_out', project.ac_system_test_out_completed);
  judge.mark('tasks.gas_furnace_system_test_in', project.gas_furnace_system_test_in_completed);
  judge.mark('tasks.gas_furnace_system_test_out', project.gas_furnace_system_test_out_completed);
  judge.mark(
    'tasks.corrective_actions',
    judge.isComplete('tasks.corrective_actions') && project.corrective_actions_submitted,
  );
  // Replaces marks set above, so it must come after them and before the page is judged. With the
  // test type "Gas Furnace" both `ac_system` tests become complete; with any other value, or none,
  // both `gas_furnace_system` tests do.
  if (asks(project.specialProjectType, 'furnace')) {
    // The tests of the other kind of system are none of this project's work.
    const other = project.test_type === 'Gas Furnace' ? 'ac_system' : 'gas_furnace_system';
    judge.mark(`tasks.${other}_test_in`, true);
    judge.mark(`tasks.${other}_test_out`, true);
  }
  // Without this check a template that lacks the section would set the project's flag to false.
  if (entryAt(judge.tree, 'tasks.refrigerant_charge')) {
    judge.sections('tasks.refrigerant_charge');
    project.sarnell_charge_completed = judge.isMarked('tasks.refrigerant_charge');
  }
  if (!isSarnell(project)) return judge.page('tasks');
  // For a partner project the page follows these five conditions, not the marks of its parts.
  judge.mark(
    'tasks',
    project.sarnell_leak_test_completed &&
      project.sarnell_evacuation_completed &&
      project.duct_test_return_leakage_completed &&
      project.ac_system_test_out_completed &&
      judge.isMarked('tasks.system_profile'),
  );
}

function judgeReview(judge: Judge, project: ProjectRecord): void {
  judge.mark('review.verification', project.sarnell_verification_completed);
  judge.mark('review.report', project.sarnell_report_completed);
  judge.sections('review.customer_review');
  judge.mark('review', judge.isComplete('review') && project.review_submitted);
}

function judgeRetrofit(judge: Judge, project: ProjectRecord): void {
  const steps = project.sarnell ?? {};
  judge.sections('baseline.profile', 'baseline.baseline_airflow', 'recover');
  judge.mark('baseline.baseline_charge', steps.baselined);
  judge.page('baseline');
  // An unset `require_retrofit` counts as no. The page and its two sections are then complete
  // outright, without being waived.
  if (steps.require_retrofit) {
    judge.sections('retrofit.controls', 'retrofit.driers_seals');
    judge.page('retrofit');
  } else for (const path of ['retrofit', 'retrofit.controls', 'retrofit.driers_seals']) judge.mark(path, true);
  judge.sections('tests.leak_check', 'tests.evacuate', 'label');
  judge.page('tests');
  judge.mark('charge', steps.charge_submitted);
}

/**
 * Works out anew how far a project is; the engine has marked before what has been measured. Parts go before the pages
 * that they belong to, and a program's own rules replace the general ones. The caller stores the records.
 */
export function validateProject(tree: TemplateEntry, records: ProjectUnderWay): void {
  const project = records.projects;
  const judge = new Judge(tree, records);
  judgeForms(judge);
  judgePrecheck(judge, project);
  judge.mark('measurements', project.measurements_completed);
  judgeTasks(judge, project);
  judgeReview(judge, project);
  if (isSarnell(project)) judgeRetrofit(judge, project);
  if (isBrandvikType(project.specialProjectType)) {
    // A skipped measurement counts as complete, not as waived.
    judge.mark('cooling_measurements', project.skip_cooling || project.cooling_measurements_completed);
    judge.mark('heating_measurements', project.skip_heating || project.heating_measurements_completed);
    judge.mark('photo_documentation', scorePhotos(tree, project, records.equipment));
  }
  // Evacuation and leak test may each be done or skipped, but the duct test has to be done.
  // `Boolean` stores false where a field is unset.
  project.quick_tests_completed = Boolean(
    (project.zephlon_evacuation_completed || project.zephlon_evacuation_skipped) &&
    (project.leak_test_completed || project.leak_test_skipped) &&
    project.duct_test_return_leakage_completed,
  );
  // Comes last, since the tree as a whole is judged by what the steps above have marked.
  tree.complete = isPageComplete(tree);
}
