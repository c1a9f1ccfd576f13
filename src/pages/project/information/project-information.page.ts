import { Component, inject, type OnInit } from '@angular/core';
import { today } from '../../../components/entries/date-text';
import { FormPage } from '../../../components/form/form-page';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { asks } from '../../../providers/global-vars/project-types';
import { INFORMATION_FORM } from './information-form';

/** Works on the active project. */
@Component({
  selector: 'page-project-information',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" />`,
})
export class SpecialTestsProjectInfoPage implements OnInit {
  private readonly vars = inject(GlobalVars);
  protected readonly form = INFORMATION_FORM;

  /** What a job begins with. */
  ngOnInit(): void {
    const { activeProject = '' } = this.vars;
    const project = this.vars.projectOf();
    // What the cloud has stays as it was sent.
    if (!project || project.completed || this.vars.isSynced(activeProject)) return;
    project.install_date ||= today();
    if (asks(project.specialProjectType, 'installation')) project.performTuneUp = 'Yes';
    const job = ((project.energystar ??= {}).project_information ??= {});
    job.credentialed ??= {};
    job.job_date ||= today();
  }
}
