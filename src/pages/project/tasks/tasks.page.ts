import { Component, inject, type OnInit } from '@angular/core';
import { SubmitPage } from '../../../components/frame/submit-page';
import { StatusRow } from '../../../components/rows/status-row';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isTitle24Type } from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { answerSaves } from '../../../providers/reports/saved-notice';
import { leaveFurnace, mayLeaveFurnace } from '../../../providers/project-template/start/change-mode';
import type { PartnerTask } from '../corrective-action/corrective-action-form';
import { showsDuctResults, tasksOf, testCount, type Task, type TestTask } from './tasks';

/** What is to be done in the active project, or before its work. Announces the tests that are saved meanwhile. */
@Component({
  selector: 'page-tasks',
  imports: [StatusRow, SubmitPage],
  template: `
    <zv-submit-page [title]="title" [inFooter]="true" (submitted)="submit()">
      <div class="zv-card">
        @for (task of tasks; track task.title) {
          <zv-status-row [title]="task.title" [line]="task.line" [mark]="task.mark" (pick)="open(task)" />
        }
      </div>
    </zv-submit-page>
  `,
})
export class TasksPage implements OnInit, PageHooks {
  private readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly template = inject(PROJECT_TEMPLATE);

  preTest = false;
  actionSet?: 'sarnell-tasks' | 'sarnell-precheck';

  ngOnInit(): void {
    const { project } = this;
    (project.title24 ??= {}).project_information ??= {};
    // Only once the tune-up is answered: before that the count would be 1, and a saved duct test would stay the only
    // test.
    if (project.performTuneUp) project.maxTestLength ||= testCount(project);
  }

  /** From now on this page tells when a test has been saved, also after it was left, until another page takes over. */
  pageShown(): void {
    const { dialogs, engine, navigation, vars: globalVars } = this;
    answerSaves({ dialogs, engine, globalVars, navigation }, 'project');
    // A test may have been saved on the measuring screen.
    this.template.validateProject();
  }

  protected get title(): string {
    return this.actionSet === 'sarnell-precheck' ? 'Pre-Check Tasks' : 'Tasks';
  }

  protected get project(): ProjectRecord {
    return this.vars.projectOf() ?? {};
  }

  protected get tasks(): Task[] {
    const page = this.template.entry(this.preTest ? 'precheck_tasks' : 'tasks');
    return tasksOf(this.project, page, { preTest: this.preTest, forPartner: this.actionSet === 'sarnell-tasks' });
  }

  async open({ goal }: Task): Promise<void> {
    if (goal.to === 'profile') return this.goToPage('EquipmentSystemProfileModal');
    if (goal.to === 'duct test') return this.goToDuct();
    if (goal.to === 'work') return this.goToCorrective(goal.step);
    return this.goToTuneUp(goal.to, goal.furnace);
  }

  async goToPage(page: 'EquipmentSystemProfileModal'): Promise<void> {
    await this.navigation.push(page, { project: this.vars.activeProject, preTest: this.preTest });
  }

  async goToDuct(): Promise<void> {
    const { preTest, project, navigation } = this;
    if (isTitle24Type(project.specialProjectType))
      return navigation.push('VozModalSubpageDuctTestPage', { isPushed: true, preTest });
    const params = { isPushed: true, preTest, ...(showsDuctResults(project) && { showResults: true }) };
    await navigation.push('VozModalSubpageDuctLeakagePage', params);
  }

  /** Opens the test before or after the work. Readings that are taken from now on belong to it. */
  async goToTuneUp(type: TestTask, furnace = false): Promise<void> {
    const half = type === 'test in' ? 'test_in' : 'test_out';
    if (!(await mayLeaveFurnace(this.engine, this.vars, this.dialogs))) return;
    // First, since that test's own readings are about to come back.
    leaveFurnace(this.engine, this.vars);
    this.engine.turnToTest(half);
    this.project.snapshot_being_taken = half;
    recalculate(this.engine);
    await this.navigation.push('TuneUpPage', { type, preTest: this.preTest, furnace });
  }

  async goToCorrective(sarnellSection?: PartnerTask): Promise<void> {
    await this.navigation.push('CorrectiveActionPage', { preTest: this.preTest, sarnellSection });
  }

  async submit(): Promise<void> {
    this.template.validateProject();
    void this.vars.storeProjectStructure();
    await this.navigation.leave();
  }
}
