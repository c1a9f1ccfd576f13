import { Component, inject, type OnInit } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { CONDITION_FORM } from './condition-form';

@Component({
  selector: 'page-equipment-current',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentCurrentModal implements OnInit {
  private readonly vars = inject(GlobalVars);
  protected readonly form = CONDITION_FORM;
  project = '';

  ngOnInit(): void {
    this.vars.initializeEquipmentPhotos(this.project);
  }
}
