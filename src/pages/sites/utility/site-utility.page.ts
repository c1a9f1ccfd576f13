/*
 * Joins the utility form's definition to one project's key, and leaves showing and submitting to
 * the form page.
 */
import { Component } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { UTILITY_FORM } from './utility-form';

@Component({
  selector: 'page-site-utility',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class SiteUtilityModal {
  protected readonly form = UTILITY_FORM;
  project = '';
}
