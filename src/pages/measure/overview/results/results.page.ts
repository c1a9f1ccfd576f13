/*
 * Lists the outcome of the Title 24 tests that belong to the project, as read-only rows. The
 * constructor loads the Title 24 record into the engine, `included` then reads the project's
 * flags, and the template calls the engine's test methods for the flagged tests only. These calls
 * run whenever the template is checked, so the results follow the engine's state.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../../components/frame/page-header';
import { ValueRow } from '../../../../components/rows/value-row';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { loadTitle24 } from '../../../../providers/engine/saved-tests/title24-load-save';

/** How the system stands in the tests that its Title 24 project includes, at this moment. */
@Component({
  selector: 'page-title24-results',
  imports: [IonHeader, IonContent, PageHeader, ValueRow],
  template: `
    <ion-header><zv-page-header title="Results" /></ion-header>
    <ion-content>
      <div class="zv-form">
        @if (included('duct_test', 'refrigerant_charge', 'airflow', 'fan_watt')) {
          <div class="zv-card">
            @if (included('duct_test')) {
              <zv-value-row label="Duct Test" [value]="engine.calculateDuctTestResults()" [readOnly]="true" />
            }
            @if (included('refrigerant_charge')) {
              <zv-value-row label="Temperature Split" [value]="engine.t24SplitTest()" [readOnly]="true" />
              <zv-value-row label="Subcool" [value]="engine.t24SubcoolTest()" [readOnly]="true" />
              <zv-value-row label="Superheat" [value]="engine.t24SuperheatTest()" [readOnly]="true" />
            }
            @if (included('airflow')) {
              <zv-value-row label="Airflow Verification" [value]="engine.t24AirflowTest()" [readOnly]="true" />
            }
            @if (included('fan_watt')) {
              <zv-value-row label="Fan Watt Draw" [value]="engine.t24FanWattDrawTest()" [readOnly]="true" />
            }
          </div>
        }
      </div>
    </ion-content>
  `,
})
export class VozModalSubpageResultsPage {
  /**
   * Not private, because the template calls the test methods on it directly.
   */
  protected readonly engine = inject(RAVAzedavo);

  constructor() {
    // Done in the constructor so that the load is called before the template first asks for flags
    // and results.
    loadTitle24(this.engine);
  }

  /** Whether the project includes one of the tests. Records hold true as well as 1. */
  protected included(...tests: ('duct_test' | 'refrigerant_charge' | 'airflow' | 'fan_watt')[]): boolean {
    // One match is enough. The template passes all four names to decide on the card, then single
    // names for its rows, so a project without these tests shows no empty card. A missing flag
    // becomes NaN and counts as not included.
    return tests.some((test) => Number(this.engine.title24.project_information[test]) === 1);
  }
}
