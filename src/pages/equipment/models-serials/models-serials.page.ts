/*
 * Shows the model and serial form for one project and, when the page is destroyed, hands the
 * record's nameplates and system type to the engine.
 */
import { Component, inject, type OnDestroy } from '@angular/core';
import { addIcons } from 'ionicons';
import { location } from 'ionicons/icons';
import { FormPage } from '../../../components/form/form-page';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { MODELS_SERIALS_FORM } from './models-serials-form';
import { tellEngine } from './tell-engine';

/** Which machines a project's system is made of, with photos of their nameplates. */
@Component({
  selector: 'page-equipment-models-serials',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentModelsSerialsPage implements OnDestroy {
  private readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  protected readonly form = MODELS_SERIALS_FORM;
  project = '';

  constructor() {
    // The Coordinates row refers to its icon by this name only, so it has to be registered here.
    addIcons({ location });
  }

  ngOnDestroy(): void {
    const record = this.vars.equipmentOf(this.project);
    // The engine's nameplates are overwritten, so a record of a project other than the active one
    // must not reach it.
    if (record && this.project === this.vars.activeProject) tellEngine(this.engine, record);
  }
}
