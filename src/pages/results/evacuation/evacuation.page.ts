/*
 * Shows one stored test with its chart and statistics, lets the user rename it and keep notes, and
 * exports it as CSV or PDF. The test comes in through `obj` and is changed in place, and
 * StoredRuns then saves it under `record_id`. Chart options are worked out once at the start and
 * serve both the screen and the picture in the PDF. Both kinds of PDF share one routine, which
 * lets one run at a time.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { GivesWay } from '../../../components/frame/short-screen';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { NO_VALUE } from '../../../providers/engine/units/prettify-data';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { writeDate } from '../../../providers/global-vars/dates';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { ConvertToCSV } from '../../../providers/reports/evacuation/evacuation-csv';
import { pdfContents } from '../../../providers/reports/evacuation/evacuation-report';
import { numberOf, type EvacuationTest } from '../../../providers/reports/evacuation/evacuation-test';
import { EXPORT_FILE } from '../../../providers/reports/export/export-file.provider';
import { liveTitle24Form } from '../../../providers/reports/forms/title24/title24-form';
import type { Page } from '../../../providers/reports/paper/drawing';
import { PDF_WRITER } from '../../../providers/reports/paper/pdf-writer.provider';
import type { Typeface } from '../../../providers/reports/paper/typeface';
import { NameCard } from '../record/name-card';
import { StoredRuns } from '../record/stored-runs';
import { chartOptions, type ChartOptions } from './chart-options';
import { vacuumPicture } from './paint-vacuum';
import { statistics, type Statistic } from './statistics';
import { VacuumChart } from './vacuum-chart';

/** One saved evacuation: how deep the vacuum went, and whether it held. */
@Component({
  selector: 'page-evacuation',
  imports: [GivesWay, IonButton, IonContent, IonFooter, IonHeader, NameCard, PageHeader, VacuumChart],
  templateUrl: './evacuation.page.html',
  styleUrl: './evacuation.page.css',
})
export class TestPage implements OnInit {
  private readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly exportFile = inject(EXPORT_FILE);
  private readonly openWriter = inject(PDF_WRITER);
  /**
   * Must stay below `vars` and `engine`: fields are initialised in the order they are written, and
   * this one reads both.
   */
  private readonly runs = new StoredRuns({ vars: this.vars, engine: this.engine });

  obj: EvacuationTest = { test_id: '', type: '' };
  /** The key of the record that holds the test; empty for a test of the current run. */
  record_id = '';

  /**
   * Stays undefined for a test of another type than 'Evacuation', and the PDF then gets no
   * picture.
   */
  protected options?: ChartOptions;
  protected statistics: readonly Statistic[] = [];
  /**
   * Painted for the first PDF and reused for later ones while the page lives.
   */
  private generatedImage?: string;
  private creatingPDF = false;

  /**
   * The end is derived from the number of samples: 90 timestamps put it 90,000 ms after the start,
   * and no timestamps put it at the start. It is written for all test types, before the check that
   * limits chart and statistics to evacuations.
   */
  ngOnInit(): void {
    const { testInfo } = this;
    // A sample is taken each second.
    const length = (testInfo.timestamps?.length ?? 0) * 1000;
    testInfo.timestamp_end = numberOf(testInfo.timestamp_created) + length;
    if (testInfo.type !== 'Evacuation') return;
    this.options = chartOptions(testInfo);
    this.statistics = statistics(testInfo);
  }

  protected get testInfo(): EvacuationTest {
    return this.obj;
  }

  /**
   * A time that is not a number is shown as NO_VALUE, since a Date made from it would be invalid.
   */
  protected convertToDateTime(ms: number | string | undefined): string {
    const time = numberOf(ms);
    return Number.isNaN(time) ? NO_VALUE : writeDate(new Date(time));
  }

  /**
   * The name is changed on the test first, because the same object is then handed over for
   * storing. The page does not wait for that.
   */
  protected rename(name: string | undefined): void {
    this.testInfo.test_name = name;
    void this.runs.renameTest(this.testInfo, this.record_id);
  }

  /**
   * The notes page gets a callback rather than the test, so every text it passes back is put on
   * the test and stored here. Empty notes are left out of its parameters.
   */
  protected async modalNotes(): Promise<void> {
    const { notes } = this.testInfo;
    const keep = (text: string) => {
      this.testInfo.notes = text;
      void this.runs.saveNotes(this.testInfo, this.record_id);
    };
    await this.navigation.modal('NotesPage', { keep, ...(notes && { notes }) });
  }

  /**
   * The choice is compared with the button texts themselves, so 'Cancel' or any other answer
   * exports nothing.
   */
  protected async share(): Promise<void> {
    const [csv, pdf] = ['Export as CSV', 'Export as PDF'];
    const choice = await this.dialogs.choose('Share Evacuation Data', [csv, pdf, 'Cancel']);
    if (choice === csv) await this.generateCSV();
    if (choice === pdf) await (this.vars.mode === 'title24' ? this.generateCaliPDF() : this.generatePDF());
  }

  /**
   * The CSV is built before the export starts, while createPDF draws inside the export's callback.
   */
  private async generateCSV(): Promise<void> {
    const content = new Blob([ConvertToCSV(this.testInfo)], { type: 'text/csv' });
    await this.exportFile.export(async () => ({ content, extension: 'csv', downloadName: 'SampleExport.csv' }));
  }

  /**
   * The picture is made inside the drawing callback, so it costs nothing until the writer is open.
   */
  private generatePDF(): Promise<void> {
    return this.createPDF('table.pdf', (face) => {
      if (this.options) this.generatedImage ??= vacuumPicture(this.options);
      return pdfContents(face, this.testInfo, this.generatedImage);
    });
  }

  /** The state's form, from what the engine measures now. */
  private generateCaliPDF(): Promise<void> {
    // The saved test plays no part in this form; two exports of the same test can differ if the
    // engine's readings have changed.
    return this.createPDF('title24.pdf', (face) => liveTitle24Form(face, this.engine));
  }

  /**
   * A second call returns at once while a PDF is being made. The writer has to be opened before
   * drawing, because `draw` needs its typeface to lay out the pages. The busy notice stays up
   * until the export has finished.
   */
  private async createPDF(downloadName: string, draw: (face: Typeface) => Page[]): Promise<void> {
    if (this.creatingPDF) return;
    this.creatingPDF = true;
    const busy = this.dialogs.busy('Creating PDF...');
    await this.exportFile.export(async () => {
      const writer = await this.openWriter();
      return { content: await writer.write(draw(writer.face)), extension: 'pdf', downloadName };
    });
    this.creatingPDF = false;
    await busy.close();
  }
}
