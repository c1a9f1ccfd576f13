/*
 * Shows the project info form as a page; what it asks, fills in and submits is settled in the
 * form's definition.
 */
import { Component } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { INFORMATION_FORM } from './information-form';

/** Works on the active project. */
@Component({
  selector: 'page-project-information',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" />`,
})
export class SpecialTestsProjectInfoPage {
  protected readonly form = INFORMATION_FORM;
}
