/*
 * Shows the installation form for one project. Each instance builds a form of its own, so folding
 * the returns doesn't carry over between pages.
 */
import { Component } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { SystemFormPage } from '../system-form-page';
import { installationForm } from './installation-form';

@Component({
  selector: 'page-equipment-install',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentInstallModal extends SystemFormPage {
  protected readonly form = installationForm();
}
