/*
 * Shows the electrical form for one project; the project's key comes from the base class, and the
 * form is a constant shared by instances.
 */
import { Component } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { SystemFormPage } from '../system-form-page';
import { ELECTRICAL_FORM } from './electrical-form';

@Component({
  selector: 'page-equipment-electric',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentElectricModal extends SystemFormPage {
  protected readonly form = ELECTRICAL_FORM;
}
