/*
 * Gives access to the instructions, the results and the measuring screen during an evacuation, and
 * shows the two final vacuums once the active project has them. The page holds no state: the
 * template reads the project through the global variables, so another active project brings other
 * results and another parameter for the results page.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { InfoCard } from '../../../components/frame/info-card';
import { PageHeader } from '../../../components/frame/page-header';
import { StatusRow } from '../../../components/rows/status-row';
import { ValueRow } from '../../../components/rows/value-row';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';

/** The Home tab while a system is being evacuated. */
@Component({
  selector: 'page-home',
  imports: [IonButton, IonContent, IonHeader, InfoCard, PageHeader, StatusRow, ValueRow],
  template: `
    <ion-header><zv-page-header title="System Evacuation" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <section class="zv-card">
          <zv-status-row
            title="Performing an Evacuation"
            line="What to connect, and how"
            (pick)="open('HelpSubPage', { type: 'performing' })"
          />
          <zv-status-row
            title="Evacuation Results"
            line="Times and vacuums of this project"
            (pick)="open('EvacuatePage', { project: vars.activeProject, section: 'evacuation' })"
          />
          @for (row of results; track row[0]) {
            <zv-value-row [label]="row[0]" [value]="row[1]" [readOnly]="true" />
          }
        </section>
        <ion-button class="zv-submit" expand="block" (click)="measure()">Measuring Screen</ion-button>
        <zv-info-card [html]="ABOUT" />
      </div>
    </ion-content>
  `,
})
export class HomePage {
  /**
   * Not private, because the template passes the active project's key to the results page.
   */
  protected readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  /**
   * Bound as HTML by the info card, hence the tags in the text.
   */
  protected readonly ABOUT =
    'An <b>evacuation</b> removes gases and dries the system. First the vacuum is held below a target for some time. ' +
    'Then the pump and the hoses are shut off, and the vacuum may hardly rise while the decay test runs.';

  /** The results of the active project's evacuation, once there are any. */
  protected get results(): [label: string, value: string][] {
    // Without an active project the empty object leaves both values undefined, and no rows are
    // shown.
    const { final_decay_vacuum, ultimate_vacuum } = this.vars.projectOf() ?? {};
    // One value is enough for both rows to appear: with an ultimate vacuum but no decay result
    // yet, the second row shows dashes.
    if (!final_decay_vacuum && !ultimate_vacuum) return [];
    return [
      ['Ultimate Vacuum', ultimate_vacuum || '--'],
      ['Final Decay Vacuum', final_decay_vacuum || '--'],
    ];
  }

  /**
   * The page names are limited to the two that the template opens, so a misspelled one does not
   * compile. A parameter may be undefined, as the project's key is while none is active.
   */
  protected async open(
    page: 'HelpSubPage' | 'EvacuatePage',
    params: Record<string, string | undefined>,
  ): Promise<void> {
    await this.navigation.push(page, params);
  }

  /**
   * Sets a new root, whereas the two rows above push their pages.
   */
  async measure(): Promise<void> {
    await this.navigation.setRoot('VOZPage');
  }
}
