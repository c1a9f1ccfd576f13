import { Component, inject, type OnInit } from '@angular/core';
import { PickerPage } from '../../../components/frame/picker-page';
import type { RefrigerantRecord } from '../../../providers/engine/calculations/refrigerant-table';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { HIGH_GLIDE } from './high-glide';
import { RefrigerantList } from './refrigerant-list';
import { recordsOf } from './refrigerant-rows';
import { takeRefrigerant } from './take-refrigerant';

/** What is in a recorded system. */
@Component({
  selector: 'page-equipment-refrigerants',
  imports: [PickerPage, RefrigerantList],
  template: `
    <zv-picker-page title="Refrigerants" [options]="[]">
      <zv-refrigerant-list [table]="table" [value]="currentValue" (choose)="choose($event)" />
    </zv-picker-page>
  `,
})
export class EquipmentRefrigerantsPage implements OnInit {
  private readonly engine = inject(RAVAzedavo);
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly highGlide = inject(HIGH_GLIDE);

  incomingData?: readonly RefrigerantRecord[];
  currentValue?: string;
  project = '';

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
    if (await this.highGlide.accepted(record)) {
      takeRefrigerant(this.engine, this.vars, this.project, record);
      void this.vars.storeProjectStructure();
      await this.navigation.pop();
    } else this.busy = false;
  }
}
