/*
 * Shows the condition form for one project by handing the form and the project's key to the
 * general form page.
 */
import { Component } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { CONDITION_FORM } from './condition-form';

@Component({
  selector: 'page-equipment-current',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentCurrentModal {
  protected readonly form = CONDITION_FORM;
  project = '';
}
