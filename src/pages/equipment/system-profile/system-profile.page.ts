/*
 * Shows the system profile form as a page, registers the icons it needs and sets which blocks
 * begin unfolded.
 */
import { Component, type OnInit } from '@angular/core';
import { addIcons } from 'ionicons';
import { alert, calculator, flash, thumbsUp } from 'ionicons/icons';
import { FormPage } from '../../../components/form/form-page';
import { APPLICATION_ICONS } from '../../pickers/airflow/applications';
import { GasRating } from '../../../providers/engine/formulas/gas-rating';
import { unitOf } from '../../../providers/global-vars/project-types';
import { SystemFormPage } from '../system-form-page';
import { systemProfileForm } from './system-profile-form';

@Component({
  selector: 'page-system-profile',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class EquipmentSystemProfileModal extends SystemFormPage implements OnInit {
  protected readonly form = systemProfileForm(new GasRating());

  constructor() {
    super();
    // 'thumbs-up' needs its own key, because the benchmark sign asks for the icon by that name.
    addIcons({ alert, calculator, flash, 'thumbs-up': thumbsUp, ...APPLICATION_ICONS });
  }

  ngOnInit(): void {
    // In a contractor's project, furnace and air conditioner are one unit.
    const heatsOnly =
      this.vars.mode === 'Gas Furnace' && !unitOf(this.vars.projectOf(this.project)?.specialProjectType);
    // cooling_profile also governs the charge and rating blocks, so in a project that only heats
    // they begin hidden along with the folded cooling rows.
    Object.assign(this.engine.collapsibles, {
      heating_profile: true,
      cooling_profile: !heatsOnly,
      custom_program_fields: true,
    });
  }
}
