/*
 * Lists three tests with a mark for each and opens the page on which the chosen one is done. The
 * marks are read from the active project's record, and the other pages are reached through one
 * method that turns a row's name into a page and its parameters. Nothing is measured or stored
 * here.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { StatusRow } from '../../../components/rows/status-row';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';

/** Three tests of the active project that stand alone. A skipped one is settled too. */
@Component({
  selector: 'page-quick-tests',
  imports: [IonContent, IonHeader, PageHeader, StatusRow],
  template: `
    <ion-header><zv-page-header title="Quick Tests" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <div class="zv-card">
          <zv-status-row
            title="Evacuation Test"
            line="Open Zephlon and perform an evacuation test"
            [mark]="record.zephlon_evacuation_completed || record.zephlon_evacuation_skipped ? 'done' : 'missing'"
            (pick)="navigateTo('EvacuatePage')"
          />
          <zv-status-row
            title="Temperature Compensated Pressure Test"
            [mark]="record.leak_test_completed || record.leak_test_skipped ? 'done' : 'missing'"
            (pick)="navigateTo('LeakCheck')"
          />
          <zv-status-row
            title="Duct Leakage Screening"
            line="Perform a duct leakage test"
            [mark]="record.duct_test_return_leakage_completed ? 'done' : 'missing'"
            (pick)="navigateTo('VozModalSubpageDuctLeakagePage')"
          />
        </div>
      </div>
    </ion-content>
  `,
})
export class QuickTestsPage implements PageHooks {
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly template = inject(PROJECT_TEMPLATE);

  /** A test may have been finished meanwhile; the project's own mark follows. */
  pageShown(): void {
    // Runs each time the page shows and not just once, since the user comes back here after a
    // test.
    this.template.validateProject();
  }

  protected get record(): ProjectRecord {
    // Without an active project the empty record makes all three rows show as missing.
    return this.vars.projectOf() ?? {};
  }

  async navigateTo(test: 'EvacuatePage' | 'LeakCheck' | 'VozModalSubpageDuctLeakagePage'): Promise<void> {
    // This page takes other parameters than the two below, so it is handled first and the method
    // ends here.
    if (test === 'VozModalSubpageDuctLeakagePage')
      return this.navigation.push(test, { isPushed: true, preTest: false });
    // The evacuation and the leak check share one page, and the section decides which opens.
    // 'LeakCheck' is thus only a name for the row: it pushes 'EvacuatePage' with 'leak_check',
    // while 'EvacuatePage' itself gets 'evacuation'.
    const section = test === 'LeakCheck' ? 'leak_check' : 'evacuation';
    await this.navigation.push('EvacuatePage', { project: this.vars.activeProject, section });
  }
}
