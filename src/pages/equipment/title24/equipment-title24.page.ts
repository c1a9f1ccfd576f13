/*
 * Hands the shared Title 24 form and the project set on it to the form page that shows them.
 */
import { Component } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { TITLE24_FORM } from './title24-form';

@Component({
  selector: 'page-equipment-title24',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentTitle24Modal {
  protected readonly form = TITLE24_FORM;
  project = '';
}
