/*
 * Lets the user pick the metering device of the system under test. The choice is put into a result
 * object, and the page then closes through one method for saving and cancelling alike. Whether the
 * device is also activated in the engine here depends on how the page was opened.
 */
import { Component, inject } from '@angular/core';
import { InfoCard } from '../../../components/frame/info-card';
import { PickerPage } from '../../../components/rows/picker-page';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { isHeatPumpHeating } from '../../../providers/engine/state/mode-and-device';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { meteringDevices } from './devices';
import { finishChoice } from '../shared/finish-choice';
import { SYSTEM_INFORMATION } from '../shared/system-information-text';

/** What meters the refrigerant of the system under test. */
@Component({
  selector: 'page-metering-device',
  imports: [InfoCard, PickerPage],
  template: `
    <zv-picker-page
      [title]="title"
      [options]="options"
      [value]="currentValue"
      (choose)="choose($event)"
      (closed)="closeModal('cancel')"
    >
      <zv-info-card after [html]="about" />
    </zv-picker-page>
  `,
})
export class VozModalSubpageMeteringDevicePage {
  private readonly engine = inject(RAVAzedavo);
  private readonly ending = finishChoice();

  currentValue?: string;
  isPushed = false;

  readonly data: { metering_device?: string } = {};
  protected readonly about = `<p>The correct metering device must be selected to assure precise troubleshooting, correct charging, and correct superheat and subcooling targets.</p><p>${SYSTEM_INFORMATION}</p>`;
  /**
   * A heat pump that is heating evaporates its refrigerant in the outdoor coil, so the device in
   * use is the outdoor one.
   */
  protected readonly title = isHeatPumpHeating(this.engine.mode) ? 'Outdoor M/D' : 'Indoor M/D';
  /**
   * The inject call works here because field initialisers run while Angular constructs the page.
   */
  protected readonly options = meteringDevices(inject(GlobalVars).projectIsArkansas());

  async choose(device: string): Promise<void> {
    // Stored before closing, since the closing method reads the device from this object.
    this.data.metering_device = device;
    await this.closeModal('save');
  }

  /** The opener of a modal applies the device itself. */
  async closeModal(action: 'cancel' | 'save'): Promise<void> {
    const { data, engine, isPushed } = this;
    const { metering_device: device } = data;
    // Needs all three: a pushed page, a save and a device. Otherwise apply is undefined and the
    // page just ends with its result.
    const apply =
      isPushed && action === 'save' && device ? () => engine.makeMeteringDeviceActive(device, false) : undefined;
    await this.ending.finish({ result: data, apply });
  }
}
