/*
 * Shows a stored record with its tests and lets the user rename it, write notes, open a test or
 * delete one. The record comes in as a navigation parameter and is changed in place; each change
 * is then handed to StoredRuns, which queues the writing. The page does not wait for these writes,
 * but its reads go through the same queue and so see them. Coming back to the page reads the list
 * of tests again.
 */
import { Component, ElementRef, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { chevronForward, informationCircleOutline } from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { SectionHead } from '../../../components/frame/section-head';
import { Icon } from '../../../components/icons/icon';
import { RecordList } from '../../../components/map/record-list';
import { skipOnWayBack } from '../../../components/map/skip-on-way-back';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { LegacyRecord } from '../../../providers/engine/saved-tests/older-records';
import { writeDate } from '../../../providers/global-vars/dates';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { NameCard } from './name-card';
import { StoredRuns, type LegacyTest } from './stored-runs';

type ListedTest = LegacyRecord['tests'][number];

/** What one measuring run of the older layout has left: its tests, under a name and with notes. */
@Component({
  selector: 'page-record',
  imports: [IonContent, IonHeader, Icon, NameCard, PageHeader, RecordList, SectionHead],
  templateUrl: './record.page.html',
  styleUrl: './record.page.css',
})
export class RecordPage implements OnInit, PageHooks {
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly settings = inject(APP_SETTINGS);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly runs = new StoredRuns({ vars: inject(GlobalVars), engine: inject(RAVAzedavo) });

  /**
   * Has to be set before ngOnInit, which reads the name from it.
   */
  obj!: LegacyRecord;
  /** As it is being typed. */
  protected name = '';

  constructor() {
    addIcons({ chevronForward, informationCircleOutline });
  }

  ngOnInit(): void {
    this.name = this.record.record_name;
  }

  /** A test may have got another name on its own page. */
  async pageShown(): Promise<void> {
    // Only the tests are taken over, so the object that the page and its callbacks hold stays the
    // same. When nothing is stored any more, the old list stays.
    const stored = await this.runs.latest<LegacyRecord>(this.record.record_id);
    if (stored) this.record.tests = stored.tests;
  }

  protected get record(): LegacyRecord {
    return this.obj;
  }

  protected convertToDateTime(ms: number): string {
    return writeDate(new Date(ms));
  }

  protected async testSelected({ test_id, type }: ListedTest): Promise<void> {
    const { record_id, equip_info, customer_info, chartSrc } = this.record;
    // The list holds just an entry for the test, so the full one is read from the store by its
    // identifier. If that is gone, nothing opens.
    const obj = await this.runs.latest<LegacyTest>(test_id);
    if (!obj) return;
    if (type === 'Evacuation') await this.navigation.push('TestPage', { obj, record_id });
    if (type === 'A/C System Snapshot')
      await this.navigation.push('VOZTestPage', {
        obj,
        record_id,
        equip_obj: equip_info,
        customer_obj: customer_info,
        chartSrc,
      });
  }

  protected async modalNotes(): Promise<void> {
    const { notes } = this.record.info_obj;
    // Handed to the notes page, which gives the new text back through it. The record is looked up
    // when the text arrives, not when the page opens.
    const keep = (text: string) => {
      this.record.info_obj.notes = text;
      this.save();
    };
    // Without notes the key is left out altogether, not passed as undefined or as an empty text.
    await this.navigation.modal('NotesPage', { keep, ...(notes && { notes }) });
  }

  protected rename(name: string): void {
    // Leaving the field without a change must not give the record a new time.
    if (name === this.record.record_name) return;
    this.record.record_name = name;
    this.save();
  }

  private save(): void {
    // Set before saveRecord is called, since that copies the time at once for the entry in the
    // list of records.
    this.record.timestamp_updated = Date.now();
    void this.runs.saveRecord(this.record);
  }

  protected async deleteOne({ test_id }: ListedTest): Promise<void> {
    // Asked before the list is filtered below; afterwards the length would be 0 for the last test.
    const isLast = this.record.tests.length === 1;
    const title = isLast ? 'Delete Final Test' : 'Delete Test';
    const warning = isLast ? ' Deleting this test will also remove the record.' : '';
    const question = `Are you sure you want to delete this test?${warning}`;
    if ((await this.dialogs.ask(title, question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    // Has to come before deleteTest, which decides by the length of this list whether the record
    // is stored or goes as well.
    this.record.tests = this.record.tests.filter((test) => test.test_id !== test_id);
    void this.runs.deleteTest(this.record, test_id);
    if (!isLast) return;
    // The record is gone with its last test, so the way leads on to the list of records.
    await this.navigation.push('RecordsPage');
    await skipOnWayBack(this.element.nativeElement);
  }

  protected getInfo(): void {
    const about =
      'This record page is powered by Zelvora, a measurement making, data aggregating, teaching, and analytics platform.';
    // Only the scheme at the front is cut off; the rest of the address is shown as it is set.
    const site = this.settings.productURL.replace(/^https?:\/\//, '');
    void this.dialogs.tell('Record Data', `${about} Learn more at ${site}.`, 'Dismiss');
  }
}
