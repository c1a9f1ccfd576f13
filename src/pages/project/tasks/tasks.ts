/*
 * Builds the task list of a project, before the work or during it. The project's type, its answers
 * and the template page together decide which tasks appear; flags on the project or the template's
 * own judgement decide their marks. Each task carries a goal, which tells the page what to open
 * when it is tapped. Nothing here changes the project or the template.
 */
import type { StatusMark } from '../../../components/rows/status-row';
import { isDuctTestAlone } from '../../../providers/global-vars/duct-test-alone';
import { asks, isFurnaceTested, isPartnerType } from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { markOf } from '../../../components/rows/mark-of';
import { childOf, type TemplateEntry } from '../../../providers/project-template/template-tree';
import type { PartnerTask } from '../corrective-action/corrective-action-form';

export { testCount } from '../../../components/saved-test/stored-tests';

export type TestTask = 'test in' | 'test out';

/** What a tap on a task opens. */
export type TaskGoal =
  { to: 'profile' } | { to: 'duct test' } | { to: TestTask; furnace?: boolean } | { to: 'work'; step?: PartnerTask };

export interface Task {
  title: string;
  line: string;
  /** None for a task that the project's template does not judge. */
  mark: StatusMark | null;
  /**
   * Read by the page in place of the title, so titles can be reworded freely.
   */
  goal: TaskGoal;
}

/** Which list it is: the one before the work, and the partner firm's own tasks. */
export interface TaskList {
  /**
   * Leaves out what belongs after the work: the corrective actions and the tests out.
   */
  preTest: boolean;
  /**
   * Puts the leak test and the evacuation at the head of the list.
   */
  forPartner?: boolean;
}

const MEASURE = 'Take and save system measurements';

/** What is to be done in a project, in the order of the work. `template` is the page that holds the list. */
export function tasksOf(
  project: ProjectRecord,
  template: TemplateEntry | undefined,
  { preTest, forPartner }: TaskList,
): Task[] {
  const type = project.specialProjectType ?? '';
  const isSarnell = isPartnerType(type);
  const isFamily = asks(type, 'furnace');
  const testsFurnace = isFurnaceTested(project);
  // For a type that asks about a furnace, the test is either of the furnace or of the cooling,
  // never both, and the template isn't consulted. Other types need the section in the template,
  // and a project that is more than a duct test alone.
  const testsCooling = (section: string): boolean =>
    isFamily ? !testsFurnace : has(section) && !isDuctTestAlone(project);

  const has = (section: string): boolean => !!childOf(template, section);
  // Null when the template has no such section, so the task is listed without a mark.
  const judged = (section: string): StatusMark | null => (has(section) ? markOf(childOf(template, section)) : null);
  // Just a real `true` counts as done. Otherwise a section that the template has waived is 'open'
  // instead of 'missing'; without a section, as for the partner's tasks, 'open' can't occur.
  const done = (flag: unknown, section?: string): StatusMark =>
    flag === true ? 'done' : section && childOf(template, section)?.waived ? 'open' : 'missing';
  const cooling = isSarnell ? 'System' : 'A/C System';

  // The order here is the order on the page. A condition that fails leaves false or undefined in
  // its place, which is dropped at the end.
  const tasks: (Task | false | undefined)[] = [
    forPartner && {
      title: 'Pressure Leak Test',
      line: 'Pressure temperature compensated test',
      mark: done(project.sarnell_leak_test_completed),
      goal: { to: 'work', step: 'leak-test' },
    },
    forPartner && {
      title: 'Evacuation',
      line: 'Zephlon evacuation log',
      mark: done(project.sarnell_evacuation_completed),
      goal: { to: 'work', step: 'evacuation' },
    },
    {
      title: 'System Profile',
      line: 'Enter information about the system',
      mark: judged('system_profile'),
      goal: { to: 'profile' },
    },
    has('duct_test_return_leakage') && {
      title: 'Return Duct Leakage Test',
      line: 'Perform a duct test',
      mark: done(project.duct_test_return_leakage_completed, 'duct_test_return_leakage'),
      goal: { to: 'duct test' },
    },
    has('duct_test') && {
      title: 'Duct Test',
      line: 'Perform a duct test',
      mark: judged('duct_test'),
      goal: { to: 'duct test' },
    },
    testsCooling('ac_system_test_in') && {
      title: `${cooling} Test In`,
      line: MEASURE,
      mark: done(project.ac_system_test_in_completed, 'ac_system_test_in'),
      goal: { to: 'test in' },
    },
    testsFurnace && {
      title: 'Gas Furnace System Test In',
      line: MEASURE,
      mark: judged('gas_furnace_system_test_in'),
      goal: { to: 'test in', furnace: true },
    },
    !preTest &&
      has('corrective_actions') && {
        ...(asks(type, 'installation completed')
          ? { title: 'Work Done', line: 'Verify work that was completed' }
          : { title: 'Corrective Actions', line: 'Log what was done to the system' }),
        mark: judged('corrective_actions'),
        goal: { to: 'work' },
      },
    !preTest &&
      testsCooling('ac_system_test_out') && {
        title: `${cooling} Test Out`,
        line: MEASURE,
        mark: done(project.ac_system_test_out_completed, 'ac_system_test_out'),
        goal: { to: 'test out' },
      },
    !preTest &&
      testsFurnace && {
        title: 'Gas Furnace System Test Out',
        line: MEASURE,
        mark: judged('gas_furnace_system_test_out'),
        goal: { to: 'test out', furnace: true },
      },
  ];
  return tasks.filter((task) => !!task);
}

/** A duct test that is still to be made needs its entries, whatever else has been tested. */
export const showsDuctResults = ({
  duct_test_return_leakage_completed: completed,
  specialProjectType: type,
  tests,
}: ProjectRecord): boolean => completed === true && !isPartnerType(type) && !!tests?.length;
