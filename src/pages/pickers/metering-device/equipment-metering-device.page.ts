import { Component, inject } from '@angular/core';
import { PickerPage } from '../../../components/frame/picker-page';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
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
  private readonly navigation = inject(Navigation);

  project = '';
  currentValue?: string;

  protected readonly options = meteringDevices(this.vars.projectIsArkansas());
  private closed = false;

  async choose(device: string): Promise<void> {
    const equipment = this.vars.equipmentOf(this.project);
    if (!equipment || this.closed) return;
    this.closed = true;
    equipment.metering_device = device;
    void this.vars.storeProjectStructure();
    await this.navigation.pop();
  }
}
