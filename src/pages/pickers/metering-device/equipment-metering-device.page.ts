/*
 * Lets the user pick the metering device of a recorded system and saves it to the record of the
 * given project.
 */
import { Component, inject } from '@angular/core';
import { PickerPage } from '../../../components/rows/picker-page';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { recordChoice } from '../shared/record-choice';
import { meteringDevices } from './devices';

/** What meters the refrigerant of a recorded system. */
@Component({
  selector: 'page-equipment-metering-device',
  imports: [PickerPage],
  template: `
    <zv-picker-page
      title="Choose Metering Device"
      [options]="options"
      [value]="currentValue"
      (choose)="choose($event)"
    />
  `,
})
export class EquipmentMeteringDevicePage {
  private readonly vars = inject(GlobalVars);
  private readonly save = recordChoice();

  project = '';
  currentValue?: string;

  /**
   * Settled when the page is created, from the vars injected above, so that field has to come
   * first.
   */
  protected readonly options = meteringDevices(this.vars.projectIsArkansas());

  async choose(device: string): Promise<void> {
    // The record is looked up at the moment of the choice, and the device is the single field
    // passed on as changed.
    await this.save(this.vars.equipmentOf(this.project), { metering_device: device });
  }
}
