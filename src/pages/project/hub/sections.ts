/*
 * Turns a project record and its template into the list of rows that the hub shows. The project
 * type and the entries present in the template decide which rows appear, while the marks come
 * either from judging a template entry or from flags on the project. Each row also carries a goal,
 * a plain description of what a tap opens, which the page carries out. Nothing is stored here, so
 * a new call reflects the latest state.
 */
import type { StatusMark } from '../../../components/rows/status-row';
import {
  isBrandvikType,
  isEnergyStarType,
  isPartnerType,
  isTitle24Type,
  isVendorType,
  isZuzType,
  utilityProgram,
} from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import type { PageName } from '../../../providers/navigation/page-names';
import { markOf } from '../../../components/rows/mark-of';
import { childOf, type TemplateEntry } from '../../../providers/project-template/template-tree';

/** The partner firm's steps, each with a page or a screen of its own. */
export type PartnerStep = 'baseline' | 'recover' | 'retrofit' | 'tests' | 'charge' | 'label';

/** What a tap on a section opens. */
export type SectionGoal =
  | { to: 'site' }
  | { to: 'equipment' }
  | { to: 'step'; step: PartnerStep }
  | { to: 'page'; page: PageName | 'measurement'; preTest?: boolean; heating?: boolean };

export interface Section {
  title: string;
  line?: string;
  /**
   * Null where the template has no entry to judge, as opposed to an entry that is still to be
   * done.
   */
  mark: StatusMark | null;
  goal: SectionGoal;
  /** A submitted project can be submitted again from here. */
  canResubmit?: boolean;
}

/**
 * Adds the options only if given: page('TasksPage', { preTest: true }) yields { to: 'page', page:
 * 'TasksPage', preTest: true }.
 */
const page = (page: PageName | 'measurement', more: { preTest?: boolean; heating?: boolean } = {}): SectionGoal => ({
  to: 'page',
  page,
  ...more,
});

/** What a project's own tasks are, before and during the work. */
function taskLines(type: string): { before?: string; during?: string } {
  // A type without a program, or a program without tasks, yields an empty object; its rows then
  // simply have no second line.
  if (!isPartnerType(type)) return utilityProgram(type)?.tasks ?? {};
  return {
    before: 'Baseline, Test In, Stabilization & Diagnostics',
    during: 'Leak Test, Evacuation, Charge & Test Out',
  };
}

/** Whom the measurements are for, in projects that are measured once for somebody else. */
const measuredFor = (type: string): string | undefined =>
  isEnergyStarType(type) ? 'Energy Star' : isVendorType(type) ? 'Zevar Predict' : undefined;
/**
 * For these types the measurements row opens the measuring page itself and is marked by the
 * project's own flag.
 */
const OWN_TESTS = ['efficiency', 'nist-efficiency', 'nist-efficiency-hp', 'Refrigeration', 'Gas Furnace Test'];

/**
 * The order here is the order on the screen. The second value is both the goal of the tap and the
 * name of the template entry that gives the mark.
 */
const PARTNER_STEPS: readonly [string, PartnerStep][] = [
  ['Baseline', 'baseline'],
  ['Recover', 'recover'],
  ['Prep For Retrofit', 'retrofit'],
  ['Quick Tests', 'tests'],
  ['Charge', 'charge'],
  ['Label', 'label'],
];

/** What a project consists of, in the order of the work, with what is still to be done. */
export function sectionsOf(project: ProjectRecord, template: TemplateEntry): Section[] {
  // A record without a type is treated as an empty text, so the checks below need no case for
  // undefined.
  const type = project.specialProjectType ?? '';
  const isSarnell = isPartnerType(type);
  const measured = measuredFor(type);
  const review = utilityProgram(type)?.review;
  const has = (name: string): boolean => !!childOf(template, name);
  // A row can be shown although the template lacks its entry, as with "job_site", which depends on
  // the type alone. Such a row gets no mark.
  const judged = (name: string): StatusMark | null => (has(name) ? markOf(childOf(template, name)) : null);
  // Any truthy flag counts as done. Optional rows pass "open" as the second argument, so that they
  // are not shown as missing.
  const done = (flag: unknown, otherwise: StatusMark = 'missing'): StatusMark => (flag ? 'done' : otherwise);
  const lines = taskLines(type);
  const information = page('SpecialTestsProjectInfoPage');

  // Each condition must give a real boolean, because only the value false is filtered out at the
  // end; hence the "!!" before a text such as measured. Rows titled "Measurements" differ by type:
  // under Title 24 the row is judged by the "tasks" entry and takes the place of the "Tasks" row,
  // elsewhere it follows measurements_completed. The partner firm's steps come last, after photos
  // and review.
  const sections: (Section | false)[] = [
    has('precheck_tasks') && {
      title: 'Pre-Check Tasks',
      line: lines.before,
      mark: judged('precheck_tasks'),
      goal: page('TasksPage', { preTest: true }),
    },
    has('project') && {
      title: 'Project',
      line: 'Details about the project',
      mark: judged('project'),
      goal: information,
      canResubmit: true,
    },
    has('project_notes') && {
      title: 'Project Notes',
      line: 'Notes about the project',
      mark: judged('project_notes'),
      goal: information,
    },
    !isSarnell && {
      title: 'Job Site',
      line: isVendorType(type) ? 'Contact and Address' : 'Contacts, Address & Building Information',
      mark: judged('job_site'),
      goal: { to: 'site' },
    },
    !isSarnell && {
      title: 'Equipment Information & System Profile',
      line: 'Enter details about the system',
      mark: judged('equipment_information'),
      goal: { to: 'equipment' },
    },
    has('tasks') &&
      !isTitle24Type(type) && {
        title: 'Tasks',
        line: lines.during,
        mark: judged('tasks'),
        goal: page('TasksPage'),
      },
    !!measured && {
      title: 'Measurements',
      line: `Take snapshot for ${measured}`,
      mark: done(project.measurements_completed),
      goal: page('measurement'),
    },
    isTitle24Type(type) && {
      title: 'Measurements',
      line: 'Measure leakage and seal ducts',
      mark: judged('tasks'),
      goal: page('TasksPage'),
    },
    OWN_TESTS.includes(type) && {
      title: 'Measurements',
      line: 'Take measurements of system',
      mark: done(project.measurements_completed),
      goal: page('TuneUpPage'),
    },
    isBrandvikType(type) && {
      title: 'Cooling Measurements',
      line: 'Take measurements of cooling system',
      mark: done(project.cooling_measurements_completed || project.skip_cooling),
      goal: page('TuneUpPage', { heating: false }),
    },
    isBrandvikType(type) && {
      title: 'Heating Measurements',
      line: 'Take measurements of heating system',
      mark: done(project.heating_measurements_completed || project.skip_heating),
      goal: page('TuneUpPage', { heating: true }),
    },
    !isZuzType(type) &&
      !isSarnell && {
        title: 'Quick Tests',
        line: 'Perform various tests on the system',
        mark: done(project.quick_tests_completed, 'open'),
        goal: page('QuickTestsPage'),
      },
    !isZuzType(type) && {
      title: 'Photo Documentation',
      line: 'Take photos of the equipment and job site',
      mark: done(project.photo_documentation_submitted, isBrandvikType(type) ? 'missing' : 'open'),
      goal: page('PhotoDocumentationPage'),
    },
    has('review') && {
      ...(review === 'invoice'
        ? { title: 'Invoice', line: 'Take a photo of the invoice' }
        : { title: 'Review', line: isSarnell ? 'TPQC & Reports' : 'Review test results & corrective actions' }),
      mark: judged('review'),
      // The customer signs these on the same page.
      goal: page(review === 'signatures' ? 'CustomerReviewPage' : 'ReviewPage'),
    },
    ...PARTNER_STEPS.map(
      ([title, step]): Section | false =>
        isSarnell &&
        (step !== 'retrofit' || project.sarnell?.require_retrofit === true) && {
          title,
          mark: judged(step),
          goal: { to: 'step', step },
        },
    ),
  ];
  // For a partner project that needs no retrofit, that step is false and drops out here, so
  // "Recover" is followed by "Quick Tests".
  return sections.filter((section) => section !== false);
}
