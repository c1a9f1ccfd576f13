/*
 * Lets the user pick the refrigerant of a recorded system. The list and the handling of a choice
 * come from the base class; this class supplies where the refrigerant goes and how the page ends.
 */
import { Component, inject } from '@angular/core';
import { PickerPage } from '../../../components/rows/picker-page';
import type { RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { RefrigerantList } from './refrigerant-list';
import { RefrigerantPicker } from './refrigerant-picker';
import { takeRefrigerant } from './take-refrigerant';

/** What is in a recorded system. */
@Component({
  selector: 'page-equipment-refrigerants',
  imports: [PickerPage, RefrigerantList],
  template: `
    <zv-picker-page title="Refrigerants">
      <zv-refrigerant-list [table]="table" [value]="currentValue" (choose)="choose($event)" />
    </zv-picker-page>
  `,
})
export class EquipmentRefrigerantsPage extends RefrigerantPicker {
  private readonly vars = inject(GlobalVars);

  project = '';

  protected setNewRefrigerant(refrigerant: RefrigerantRecord): void {
    // The project is passed along so that the choice goes to that system, which need not be the
    // active one.
    takeRefrigerant(this.engine, this.vars, this.project, refrigerant);
  }

  async closeModal(): Promise<void> {
    // Storing is started but not awaited, so the page closes without waiting for it to end.
    void this.vars.storeProjectStructure();
    await this.navigation.pop();
  }
}
