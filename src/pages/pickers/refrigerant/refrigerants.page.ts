import { Component, inject, type OnInit } from '@angular/core';
import { PickerPage } from '../../../components/frame/picker-page';
import { KEYBOARD } from '../../../platform/tokens';
import type { RefrigerantRecord } from '../../../providers/engine/calculations/refrigerant-table';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { Navigation } from '../../../providers/navigation/navigation';
import { HIGH_GLIDE } from './high-glide';
import { RefrigerantList } from './refrigerant-list';
import { recordsOf } from './refrigerant-rows';

/** What is in the system that is being measured. */
@Component({
  selector: 'page-refrigerants',
  imports: [PickerPage, RefrigerantList],
  template: `
    <zv-picker-page title="Refrigerants" [asModal]="!isPushed" [options]="[]" (closed)="closeModal()">
      <zv-refrigerant-list [table]="table" [value]="currentValue" (choose)="choose($event)" />
    </zv-picker-page>
  `,
})
export class VozModalSubpageRefrigerantsPage implements OnInit {
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly keyboard = inject(KEYBOARD);
  private readonly highGlide = inject(HIGH_GLIDE);

  incomingData?: readonly RefrigerantRecord[];
  currentValue?: string;
  isPushed = false;

  protected table: readonly RefrigerantRecord[] = [];
  /** One choice at a time, and none after the last. */
  private busy = false;

  async ngOnInit(): Promise<void> {
    this.table = this.incomingData?.length ? this.incomingData : await this.engine.getRefrigerants();
  }

  async choose(name: string): Promise<void> {
    const [record] = recordsOf(this.table, [name]);
    if (!record || this.busy) return;
    this.busy = true;
    const accepted = this.highGlide.accepted(record);
    this.engine.setMeteringDeviceType(name, this.engine.tonnage_nominal);
    if (await accepted) {
      // Gives the gauges their scales, too.
      this.engine.makeRefrigerantActive(name);
      await this.closeModal();
    } else this.busy = false;
  }

  async closeModal(): Promise<void> {
    this.busy = true;
    void this.keyboard.hide();
    if (this.isPushed) await this.navigation.pop();
    else await this.navigation.closeModal(this.engine.refrigerant);
  }
}
