/*
 * Connects the two quick tests to the record that keeps them. The page's methods and the pressure
 * test both reach that record through one getter, so they write to whichever object is in place at
 * that moment. The pressure test reports each new or dropped result back, and the page copies it
 * into the record's own result fields. Skipping and submitting set their flags first, then start
 * the storing and navigate away.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { SubmitFooter } from '../../../components/frame/submit-footer';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { STOPWATCH } from '../../../providers/location/location.provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { PDF_SERVICE } from '../../../providers/reports/pdf-service.provider';
import { EvacuationCard } from './evacuation-card';
import { PressureTestCard } from './pressure-test-card';
import { PressureTestRun } from './pressure-test-run';

/**
 * Indexed by the leakCheck of the run: 0 is no result, 1 "Pass", 2 "Fail".
 */
const RESULTS = [null, 'Pass', 'Fail'] as const;

/** One of the two quick tests of a project's circuit: its evacuation, or its pressure test. */
@Component({
  selector: 'page-evacuate',
  imports: [IonHeader, IonContent, IonButton, EvacuationCard, PageHeader, PressureTestCard, SubmitFooter],
  templateUrl: './evacuate.page.html',
})
export class EvacuatePage {
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly pdf = inject(PDF_SERVICE);
  private readonly timer = inject(STOPWATCH);

  project = '';
  section: 'evacuation' | 'leak_check' = 'evacuation';

  /**
   * Uses the timer and vars fields, so it must stay below them. The record is passed as a function
   * because the project's key is still empty while the page is constructed.
   */
  protected readonly test = new PressureTestRun(
    { engine: inject(RAVAzedavo), timer: this.timer, dialogs: inject(Dialogs), vars: this.vars },
    () => this.record,
    'pressure_condenser',
    () => this.noteResult(),
  );

  /**
   * A project wins over equipment with the same key. If neither has a record, each call gives a
   * new empty object, so nothing written to it is kept.
   */
  protected get record(): ProjectRecord {
    return this.vars.projects[this.project] ?? this.vars.equipment[this.project]?.quick_tests ?? {};
  }

  async skip(): Promise<void> {
    if (this.section === 'evacuation') this.record.zephlon_evacuation_skipped = true;
    else this.record.leak_test_skipped = true;
    await this.leave();
  }

  /** Notes the result at once, not only at "Submit": the phone may end the app before. */
  private noteResult(): void {
    // Also runs on a reset: leakCheck is 0 then, so the result becomes null, the completion false,
    // and the elapsed time goes. The run calls this before it stores, so the same storing covers
    // these fields.
    const { record, test, timer } = this;
    record.leak_test_result = RESULTS[test.leakCheck];
    record.leak_test_completed = test.leakCheck !== 0;
    if (test.leakCheck) record.elapsed_time = timer.display;
    else delete record.elapsed_time;
  }

  async submit(): Promise<void> {
    const { record } = this;
    if (this.section === 'evacuation' && !record.evacuation_pdf) {
      const { evacuation_time, decay_time, ultimate_vacuum, final_decay_vacuum } = record;
      // All four values are needed for completion, and the card then shows them as text. With one
      // missing, the page is left all the same, without the flag.
      if (evacuation_time && decay_time && ultimate_vacuum && final_decay_vacuum)
        record.zephlon_evacuation_completed = true;
    }
    await this.leave();
  }

  protected async viewPdf(): Promise<void> {
    await this.pdf.saveAndOpenPdf(this.record.evacuation_pdf ?? '', 'evacuation.pdf');
  }

  private async leave(): Promise<void> {
    // Not awaited: leaving the page doesn't wait for the storage.
    void this.vars.storeProjectStructure();
    await this.navigation.leave();
  }
}
