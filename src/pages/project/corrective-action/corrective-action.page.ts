/*
 * Shows the corrective action form, built for a partner's task if the page was opened with one.
 */
import { Component, type OnInit } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { correctiveActionForm, type PartnerTask } from './corrective-action-form';

/** Works on the active project. */
@Component({
  selector: 'page-corrective-action',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" />`,
})
export class CorrectiveActionPage implements OnInit {
  sarnellSection?: PartnerTask;
  protected form = correctiveActionForm();

  ngOnInit(): void {
    // The task is still undefined while the fields are initialised, so the form is built again
    // here.
    this.form = correctiveActionForm(this.sarnellSection);
  }
}
