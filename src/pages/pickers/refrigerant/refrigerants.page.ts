/*
 * Lets the user change the refrigerant of the active system. The base class finds the tapped
 * record, asks about high glide and guards against further taps; this page then adjusts the head
 * pressure targets, switches the engine over and leaves.
 */
import { Component, inject } from '@angular/core';
import { PickerPage } from '../../../components/rows/picker-page';
import { KEYBOARD } from '../../../platform/tokens';
import type { RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { changeControlledRefrigerant } from './head-pressure';
import { RefrigerantList } from './refrigerant-list';
import { RefrigerantPicker } from './refrigerant-picker';

/** What is in the system that is being measured. */
@Component({
  selector: 'page-refrigerants',
  imports: [PickerPage, RefrigerantList],
  template: `
    <zv-picker-page title="Refrigerants" (closed)="closeModal()">
      <zv-refrigerant-list [table]="table" [value]="currentValue" (choose)="choose($event)" />
    </zv-picker-page>
  `,
})
export class VozModalSubpageRefrigerantsPage extends RefrigerantPicker {
  private readonly keyboard = inject(KEYBOARD);
  private readonly vars = inject(GlobalVars);

  override async choose(name: string): Promise<void> {
    this.engine.setMeteringDeviceType(name, this.engine.tonnage_nominal);
    await super.choose(name);
  }

  protected setNewRefrigerant(refrigerant: RefrigerantRecord): void {
    // The copy carries the new refrigerant, from which the curve is taken, but shares its targets
    // object with the record, so the recalculated pressures arrive there.
    changeControlledRefrigerant(this.engine, { ...this.vars.equipmentOf(), refrigerant });
    // Gives the gauges their scales, too.
    this.engine.makeRefrigerantActive(refrigerant.name);
  }

  async closeModal(): Promise<void> {
    // Set here as well, so that closing without a choice also stops later taps.
    this.busy = true;
    void this.keyboard.hide();
    // Hands back the engine's refrigerant, which is the former one if nothing was chosen.
    await this.navigation.leave(this.engine.refrigerant);
  }
}
