import { Component, inject, type OnInit } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { ELECTRICAL_FORM } from './electrical-form';

@Component({
  selector: 'page-equipment-electric',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentElectricModal implements OnInit {
  private readonly vars = inject(GlobalVars);
  protected readonly form = ELECTRICAL_FORM;
  project = '';

  ngOnInit(): void {
    const record = this.vars.equipmentOf(this.project);
    if (!record) return;
    record.capacitor_run_dual ??= true;
    // One program's units run on nothing else.
    if (this.vars.projectOf(this.project)?.specialProjectType === 'Dozevuz Arezozizave') record.voltage_nominal = 240;
  }
}
