/*
 * Lets the user pick the design airflow of the system under test, or its application in
 * refrigeration. An airflow is put into the result object and takes effect in the engine through a
 * callback passed along when the page closes. An application takes the other path: its targets are
 * written to the record and the engine at once, before the closing. Either way the page ends
 * through the one closing method.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { InfoCard } from '../../../components/frame/info-card';
import { PickerPage } from '../../../components/rows/picker-page';
import type { ListedChoice } from '../../../components/rows/choice-list';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { finishChoice } from '../shared/finish-choice';
import { explainAirflow } from './airflow-explanations';
import { airflowRows, rowOf, type RatedSystem } from './airflow-rows';
import { ApplicationList } from './application-list';
import { applicationTargets } from './applications';

const ABOUT =
  '<p>The <b>design airflow</b> is what the indoor fan should move for each ton of cooling. The targets for the evaporator, the temperature split and the airflow follow from it.</p>';

/** The airflow that the system under test is designed for; in refrigeration, what it cools. */
@Component({
  selector: 'page-nominal-airflow',
  imports: [ApplicationList, InfoCard, PickerPage],
  template: `
    <zv-picker-page
      [title]="refrigeration ? 'Refrigeration Applications' : 'Design Airflow'"
      [options]="options"
      [value]="rowOf(currentValue)"
      (choose)="choose($event)"
      (explain)="showAlert($event)"
      (closed)="closeModal('cancel')"
    >
      @if (refrigeration) {
        <zv-application-list [value]="currentApplication" (choose)="applicationChange($event)" />
      }
      <zv-info-card after [html]="about" />
    </zv-picker-page>
  `,
})
export class VozModalSubpageNominalAirflowPage implements OnInit {
  private readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly dialogs = inject(Dialogs);
  private readonly ending = finishChoice();

  incomingData?: RatedSystem;
  currentValue?: number | string;

  /**
   * Handed back as the result of the page. It stays empty after a cancel or a choice of
   * application.
   */
  readonly data: { airflow?: string } = {};
  protected about = '';
  protected readonly rowOf = rowOf;
  protected readonly refrigeration = this.vars.mode === 'Refrigeration';
  protected readonly currentApplication = String(this.vars.equipmentOf()?.targets?.application ?? '');
  protected options: ListedChoice[] = [];

  ngOnInit(): void {
    // In refrigeration the options and the explanation stay empty, and the template shows the
    // application list instead.
    if (this.refrigeration) return;
    this.options = airflowRows(this.engine, this.vars.units, this.incomingData ?? {});
    this.about = ABOUT;
  }

  async choose(code: string): Promise<void> {
    // Must be set before closing, because the callback looks at this field to decide whether there
    // is an airflow to activate.
    this.data.airflow = code;
    await this.closeModal('save');
  }

  async applicationChange(name: string): Promise<void> {
    const targets = applicationTargets(name);
    const equipment = this.vars.equipmentOf();
    // The record gets a new object that keeps its other targets, while the engine's own targets
    // are changed in place below. Both need the values, or the two would disagree about the
    // application.
    if (equipment) equipment.targets = { ...equipment.targets, ...targets };
    Object.assign(this.engine.targets, targets);
    await this.closeModal('save');
  }

  async closeModal(kind: 'cancel' | 'save'): Promise<void> {
    const { data, engine } = this;
    const apply = () => {
      // After a choice of application the airflow is undefined, so saving then activates nothing.
      if (data.airflow) engine.makeAirflowActive(data.airflow, false);
    };
    await this.ending.finish({ result: data, apply: kind === 'save' ? apply : undefined });
  }

  showAlert(code: string): void {
    void explainAirflow(this.dialogs, code);
  }
}
