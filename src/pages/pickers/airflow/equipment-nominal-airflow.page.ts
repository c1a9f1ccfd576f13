/*
 * Lets the user pick the design airflow of a recorded system, or the refrigeration application
 * when the app is in that mode. The mode decides which list is filled and shown. Both kinds of
 * choice look the record up by project and pass it with the changed fields to the same save
 * function, while the engine serves here to build the airflow rows.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { PickerPage } from '../../../components/rows/picker-page';
import type { ListedChoice } from '../../../components/rows/choice-list';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { recordChoice } from '../shared/record-choice';
import { explainAirflow } from './airflow-explanations';
import { airflowRows, rowOf } from './airflow-rows';
import { ApplicationList } from './application-list';
import { applicationTargets } from './applications';

/** The airflow that a recorded system is designed for; in refrigeration, what it cools. */
@Component({
  selector: 'page-equipment-nominal-airflow',
  imports: [ApplicationList, PickerPage],
  template: `
    <zv-picker-page
      [title]="refrigeration ? 'Refrigeration Applications' : 'Design Airflow'"
      [options]="options"
      [value]="rowOf(currentValue)"
      (choose)="choose($event)"
      (explain)="showAlert($event)"
    >
      @if (refrigeration) {
        <zv-application-list [value]="currentApplication" (choose)="applicationChange($event)" />
      }
    </zv-picker-page>
  `,
})
export class EquipmentNominalAirflowPage implements OnInit {
  private readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly dialogs = inject(Dialogs);
  private readonly save = recordChoice();

  project = '';
  currentValue?: number | string;

  protected readonly rowOf = rowOf;
  /**
   * Read once, when the page is created; a later change of mode does not switch the list.
   */
  protected readonly refrigeration = this.vars.mode === 'Refrigeration';
  protected currentApplication = '';
  protected options: ListedChoice[] = [];

  ngOnInit(): void {
    // The lookup waits for this hook because the project is still an empty text while the fields
    // are being initialised.
    const record = this.vars.equipmentOf(this.project);
    this.currentApplication = String(record?.targets?.application ?? '');
    if (!this.refrigeration) this.options = airflowRows(this.engine, this.vars.units, record ?? {});
  }

  async choose(code: string): Promise<void> {
    await this.save(this.vars.equipmentOf(this.project), { airflow_nominal: code });
  }

  async applicationChange(name: string): Promise<void> {
    const record = this.vars.equipmentOf(this.project);
    // The old targets are spread first, so the three of the application win and the others
    // survive. "Seafood" sets a difference of 15 and a box temperature of 33.5; spreading a
    // missing record adds nothing.
    await this.save(record, { targets: { ...record?.targets, ...applicationTargets(name) } });
  }

  showAlert(code: string): void {
    void explainAirflow(this.dialogs, code);
  }
}
