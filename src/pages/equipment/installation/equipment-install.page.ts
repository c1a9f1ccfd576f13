import { Component, inject, type OnInit } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { installationForm } from './installation-form';
import { migrateFilters } from './returns';

@Component({
  selector: 'page-equipment-install',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentInstallModal implements OnInit {
  private readonly vars = inject(GlobalVars);
  protected readonly form = installationForm();
  project = '';

  ngOnInit(): void {
    const record = this.vars.equipmentOf(this.project);
    if (record) migrateFilters(record);
  }
}
