import type { Browser } from '../../platform/browser';
import { busyDuring } from '../dialogs/busy-during';
import type { Dialogs } from '../dialogs/dialogs';
import { isSet } from '../engine/formulas/presence';
import { displaySettings } from '../engine/display/display-settings';
import type { DisplaySettings } from '../engine/units/unit-scales';
import type { RAVAzedavo } from '../engine/ravazedavo';
import { visitedSince } from '../engine/saved-tests/later-visit';
import { knownTonnage } from '../global-vars/record-defaults';
import { aboutTest, type TestedRecords } from '../global-vars/earlier-systems';
import { forOthers } from '../global-vars/owners';
import type { GlobalVars } from '../global-vars/global-vars';
import { title24Code } from '../global-vars/project-types';
import { projectOfVisit, visitOf } from '../global-vars/quick-tests/quick-tests';
import {
  NAMEPLATES,
  STAGING,
  type EquipmentRecord,
  type PhotoSection,
  type ProjectRecord,
} from '../global-vars/records';
import { isOneMachine } from '../global-vars/system-photos';
import type { Navigation } from '../navigation/navigation';
import type { PhotoManager } from '../photos/photo-manager';
import { STEP, type ExportedDocument, type ExportFile } from './export/export-file';
import { jobExport, title24Export, type JobExport } from './export/job-export';
import { callerOf, encodeJob, inLink, returnLink } from './export/return-link';
import { energyStarForm } from './forms/energy-star/energy-star-form';
import { title24Form } from './forms/title24/title24-form';
import type { Page } from './paper/drawing';
import { notesPages } from './paper/notes';
import type { Typeface } from './paper/typeface';
import type { PdfWriter } from './paper/write-pdf';
import { companyLogo, sectionsOfFiles, shownSections, taggedPhotos, testedAt } from './photos/equipment-photos';
import { photoPages } from './photos/photo-pages';
import type { ReceiptLine } from './receipt/receipt-line';
import { receiptReport } from './receipt/receipt-report';
import type { ReportImage } from './report-image';
import type { RecordsOfTest } from './older-test';
import { notesOf, type SavedTest, type TestRecords } from './report-records';
import {
  defaultTemplate,
  GAS_FURNACE_TEST,
  RETURN_DUCT_TEST,
  type ReportLayout,
  type ReportTemplate,
} from './report-template';
import { systemReport } from './system-test/system-report';

export interface ReportNeeds {
  vars: GlobalVars;
  engine: RAVAzedavo;
  navigation: Pick<Navigation, 'modal'>;
  browser: Pick<Browser, 'outside'>;
  dialogs: Dialogs;
  photos: PhotoManager;
  exportFile: ExportFile;
  openWriter: () => Promise<PdfWriter>;
  readLayout: (path: string) => Promise<ReportLayout>;
}

/** What the reports hand on to services beside them. */
export interface ReportOutlets {
  /** Prints receipts. */
  printer: { sendToPrinter(lines: readonly ReceiptLine[], picture?: string | null): void };
  /** Posts a job's results to the address that its sender gave, and tells the user of the outcome. */
  cloud: { sendToCallback(document: JobExport, callback: unknown): unknown };
  /** Posts a document to the cloud's PDF service, and tells the user of the outcome. */
  account: { sendPDF(document: Record<string, unknown>): unknown };
}

/** Where a report goes: back to the calling app, to the sender's address, or, without a kind, onto the screen. */
export type ExportKind = 'export' | 'export_t24' | 'exporttocallback';

/** What the options page is closed with. */
export interface ReportChoice {
  /** False when it was left without a wish for a report. */
  generate: boolean;
  template: ReportTemplate;
}

/** The reports of one saved test, as its result page offers them. */
export class TestReports {
  /** Set from the request of a report until it is out, or has failed. */
  creatingPDF = false;
  /** How far the last request came; 0 before the first. */
  submitTracker = 0;
  private company_logo?: ReportImage;

  constructor(
    private readonly needs: ReportNeeds,
    private readonly outlets: ReportOutlets,
    private readonly projectSelected: string,
    private readonly testInfo: SavedTest,
    /** The records of a test that belongs to no project. */
    private readonly older?: RecordsOfTest,
  ) {}

  /** Makes the report of the system test; a second request while one is under way is ignored. */
  async createPDF(kind?: ExportKind): Promise<void> {
    if (this.creatingPDF) return;
    this.creatingPDF = true;
    try {
      const template = await this.settleTemplate();
      if (!template) return;
      await this.note(() => (this.testInfo.template = template));
      await this.generatePDF(template, kind);
    } catch (error) {
      console.warn('No report was made', error);
    } finally {
      this.creatingPDF = false;
    }
  }

  /**
   * Keeps a choice for the report in the test. It doesn't count as a change, or a colleague's notes on the test would
   * not be taken over.
   */
  private async note(change: () => unknown): Promise<void> {
    const { vars } = this.needs;
    const { records } = vars.recordKeeper;
    await records.complete;
    records.changeQuietly(vars, 'projects', this.projectSelected, () => void change());
  }

  /** Prints the test on the receipt printer. */
  zVPrint(): void {
    this.zVPrintStage2();
  }

  zVPrintStage2(picture?: string): void {
    const lines = receiptReport(this.records, this.settings);
    this.outlets.printer.sendToPrinter(lines, picture);
  }

  /**
   * Submits a Title 24 test to the cloud's PDF service; false when there was nothing to hand over. With `waits`, it lasts
   * until the cloud has answered.
   */
  sendCaliforniaPDF(waits = false): Promise<boolean> {
    return busyDuring(this.needs.dialogs, 'Submitting Data...', this.submitTest(waits));
  }

  private async submitTest(waits: boolean): Promise<boolean> {
    const { photos } = this.needs;
    try {
      const images = await taggedPhotos(photos, this.projectSelected, this.tested);
      const ofTest = (this.testInfo.title24 || {}).project_information;
      const document = {
        ...this.testInfo,
        notes: notesOf(this.records),
        project_type: ofTest?.project_type || title24Code(this.project.specialProjectType) || 'aor',
        equipment: this.equipment,
        project: forOthers(this.project),
        site: this.site,
        ...(images.length && { photos: images }),
      };
      const answer = this.outlets.account.sendPDF(document);
      if (waits) await answer;
      return true;
    } catch (error) {
      console.warn('No test was submitted:', String(error));
      return false;
    }
  }

  /** The checklist of an Energy Star project. */
  async createEnergyStarPDF(): Promise<void> {
    // The form knows no other mode, and the test keeps the answer.
    await this.note(() => Object.assign((this.testInfo.data ??= {}), { higher_design_airflow_mode: 'cooling' }));
    return this.createForm('energystar.pdf', async (face) => energyStarForm(face, this.records));
  }

  /** The form of a Title 24 project, with the photos of its system. */
  createCaliforniaPDF(): Promise<void> {
    return this.createForm('title24.pdf', async (face) => {
      const photos = await taggedPhotos(this.needs.photos, this.projectSelected, this.tested);
      return title24Form(face, this.records, photos);
    });
  }

  private async createForm(downloadName: string, draw: (face: Typeface) => Promise<Page[]>): Promise<void> {
    const { dialogs, exportFile, openWriter } = this.needs;
    const busy = dialogs.busy('Creating PDF...');
    const make = async (): Promise<ExportedDocument> => {
      const writer = await openWriter();
      return { content: await writer.write(await draw(writer.face)), extension: 'pdf', downloadName };
    };
    await exportFile.export(make, { progress: (step) => this.progress(step) });
    await busy.close();
  }

  private progress(step: number): void {
    this.submitTracker = step;
  }

  /** Sends the written report to where the job came from. */
  private async handOn(kind: ExportKind): Promise<void> {
    const { exportFile } = this.needs;
    const { records } = this;
    if (kind === 'exporttocallback') {
      const document = { ...jobExport(records), pdf: await exportFile.read() };
      return void (await this.outlets.cloud.sendToCallback(document, this.project.callback));
    }
    this.progress(STEP.returning);
    const job = encodeJob((kind === 'export_t24' ? title24Export : jobExport)(records));
    this.progress(STEP.encoded);
    const pdf = await exportFile.read();
    if (kind === 'export_t24') this.progress(STEP.fileRead);
    await this.generateURL(job, inLink(pdf.slice(pdf.indexOf(',') + 1)));
  }

  private async generateURL(job: string, pdf: string): Promise<void> {
    const { browser, dialogs } = this.needs;
    this.progress(STEP.linking);
    const caller = callerOf(this.project);
    if (caller) {
      try {
        await browser.outside(returnLink(this.project, caller, job, pdf));
      } catch {
        // A phone hands over links up to a certain length. The error may hold this one, and is not for the log.
        const advice = 'The results could not be handed over. Try it without photos.';
        return void dialogs.tell('Send Failed', advice, 'Dismiss');
      }
    } else {
      const reason = 'The data does not contain a source and cannot be sent back.';
      void dialogs.tell('Source Not Received', reason, 'Dismiss');
    }
    this.progress(STEP.returned);
  }

  private get project(): ProjectRecord {
    const { older, needs, projectSelected } = this;
    if (older?.project) return older.project;
    if (projectSelected === STAGING) return projectOfVisit(needs.vars, visitOf(this.testInfo));
    return aboutTest(needs.vars, projectSelected, this.testInfo).project ?? {};
  }

  /** The system as the report prints it. */
  get equipment(): EquipmentRecord | undefined {
    if (this.older) return this.older.equipment;
    const { vars } = this.needs;
    if (this.projectSelected === STAGING) return this.asQuickTested(vars.equipmentOf(visitOf(this.testInfo)));
    const { equipment } = aboutTest(vars, this.projectSelected, this.testInfo);
    return this.testInfo.equipmentKey === undefined ? this.asTested(equipment) : equipment;
  }

  /** A quick test keeps its nameplate, since a house may have two units. What was entered later of the same unit is added. */
  private asQuickTested(record: EquipmentRecord | undefined): EquipmentRecord | undefined {
    const { equipment: tested, targets } = this.testInfo;
    if (!tested) return record;
    const ofTest = { ...targets, ...tested.targets } as EquipmentRecord['targets'];
    const isOther = this.isOtherThan(record);
    const { testedSince } = this;
    // The same machine may have been photographed anew since.
    const isOfTest = (field: string): boolean =>
      isOther || !field.startsWith('photo_') || !isOneMachine(testedSince, field);
    const known = Object.entries(tested).filter(([field, value]) => isSet(value) && isOfTest(field));
    const added = isOther ? { photos: record?.photos } : record;
    return { ...added, ...Object.fromEntries(known), targets: ofTest };
  }

  /** Whether the nameplates show that the record is another unit's by now. */
  private isOtherThan(record: EquipmentRecord | undefined): boolean {
    const { equipment: tested } = this.testInfo;
    return NAMEPLATES.some(
      (field) => isSet(tested?.[field]) && isSet(record?.[field]) && tested?.[field] !== record?.[field],
    );
  }

  /** What this quick test and the later ones of the same visit say of their systems. */
  private get testedSince(): EquipmentRecord[] {
    return testedAt(this.needs.vars, visitOf(this.testInfo), this.testInfo.test_id);
  }

  private get photos(): Record<string, PhotoSection> {
    const isQuick = this.projectSelected === STAGING;
    const isKnown = !isQuick || this.isOtherThan(this.needs.vars.equipmentOf(visitOf(this.testInfo)));
    return shownSections(this.equipment, isKnown ? undefined : this.testedSince);
  }

  /** The limits of the test belong to the tonnage that it was judged by, not to that of a later visit. */
  private asTested(record: EquipmentRecord | undefined): EquipmentRecord | undefined {
    const { tonnage_nominal, timestamp_created } = this.testInfo;
    const isKnown = isSet(knownTonnage(tonnage_nominal));
    if (!isKnown || !visitedSince(this.needs.vars, this.projectSelected)(timestamp_created)) return record;
    return { ...record, tonnage_nominal };
  }

  private get site(): TestRecords['site'] {
    if (this.older) return this.older.site;
    const isQuick = this.projectSelected === STAGING;
    return this.needs.vars.siteOf(isQuick ? visitOf(this.testInfo) : this.projectSelected);
  }

  private get tested(): TestedRecords {
    return { project: this.project, equipment: this.equipment };
  }

  private get records(): TestRecords {
    return {
      test: this.testInfo,
      project: this.project,
      site: this.site,
      equipment: this.equipment,
    };
  }

  /** The user's units, with the air pressure of the test, not of today: gauge and absolute pressures differ by it. */
  private get settings(): DisplaySettings {
    return displaySettings(this.needs.engine, this.testInfo.data ?? {});
  }

  /** The user's choices, or fixed ones for ordinary projects; nothing when he does not want a report. */
  private async settleTemplate(): Promise<ReportTemplate | undefined> {
    const { vars, navigation, readLayout } = this.needs;
    const { specialProjectType: program } = this.project;
    const { specialTestType: kind } = this.testInfo;
    let template = defaultTemplate(kind);
    if (vars.activeProject === STAGING || program) {
      const choice = await navigation.modal<ReportChoice>('PDFOptionsPage', {
        // A furnace can be tested in any project, and another machine in a furnace's. Then the kind of test counts,
        // since no section shows both.
        type: kind === RETURN_DUCT_TEST || [kind, program].includes(GAS_FURNACE_TEST) ? kind : program,
        projectSelected: this.projectSelected,
        testID: this.testInfo.test_id,
      });
      if (!choice?.generate) return undefined;
      template = choice.template;
    }
    if (!Object.keys(template.json).length) template.json = await readLayout(template.path);
    return template;
  }

  private async generatePDF(template: ReportTemplate, kind?: ExportKind): Promise<void> {
    const { dialogs, exportFile } = this.needs;
    const busy = dialogs.busy('Creating PDF...');
    try {
      this.progress(STEP.started);
      await exportFile.export(
        async () => {
          const content = await this.pdfContents(template, (text) => busy.say(text));
          this.progress(STEP.drawn);
          return { content, extension: 'pdf', downloadName: 'table.pdf' };
        },
        { progress: (step) => this.progress(step), handOn: kind && (() => this.handOn(kind)) },
      );
    } finally {
      await busy.close();
    }
  }

  private async pdfContents(template: ReportTemplate, say: (text: string) => void): Promise<Blob> {
    const { photos, openWriter } = this.needs;
    const sections = this.project.show_photo_documentation ? this.photos : {};
    const read = sectionsOfFiles(photos, sections, (done, all) => say(`Creating PDF... ${done} of ${all}`));
    // If it fails, that is handled below, where the photos are needed.
    read.catch(() => undefined);
    const [writer, logo] = await Promise.all([openWriter(), template.logo ? companyLogo(photos) : undefined]);
    this.company_logo = logo ?? this.company_logo;
    const { face } = writer;
    const report = { ...this.records, template, settings: this.settings, face };
    const { page, further } = systemReport(report, this.company_logo);
    /** The first page is drawn while other threads prepare the photos. */
    async function* pages(): AsyncGenerator<Page> {
      yield page;
      const documented = photoPages(face, Object.values(await read));
      yield* notesPages(face, further);
      yield* documented.pages;
      yield* notesPages(face, documented.further);
    }
    return writer.write(pages());
  }
}
