import type { Dialogs } from '../dialogs/dialogs';
import { displaySettings } from '../engine/display/display-settings';
import type { RAVAzedavo } from '../engine/ravazedavo';
import type { GlobalVars } from '../global-vars/global-vars';
import { STAGING, type EquipmentRecord, type ProjectRecord } from '../global-vars/records';
import type { Navigation } from '../navigation/navigation';
import type { PhotoManager } from '../photos/photo-manager';
import { STEP, type ExportFile } from './export/export-file';
import type { Page } from './paper/drawing';
import { notesPages } from './paper/notes';
import type { PdfWriter } from './paper/write-pdf';
import { companyLogo, getImageBase64s } from './photos/equipment-photos';
import { photoPages } from './photos/photo-pages';
import type { ReportImage } from './report-image';
import type { SavedTest, TestRecords } from './report-records';
import { defaultTemplate, type ReportLayout, type ReportTemplate } from './report-template';
import { systemReport } from './system-test/system-report';

export interface ReportNeeds {
  vars: GlobalVars;
  engine: RAVAzedavo;
  navigation: Pick<Navigation, 'modal'>;
  dialogs: Dialogs;
  photos: PhotoManager;
  exportFile: ExportFile;
  openWriter: () => Promise<PdfWriter>;
  /** A JSON file that ships with the app. */
  readShipped: (path: string) => Promise<unknown>;
}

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
    protected readonly needs: ReportNeeds,
    protected readonly projectSelected: string,
    protected readonly testInfo: SavedTest,
  ) {}

  /** Makes the report of the system test; a second request while one is under way is ignored. */
  async createPDF(): Promise<void> {
    if (this.creatingPDF) return;
    this.creatingPDF = true;
    try {
      const template = await this.settleTemplate();
      if (!template) return;
      this.testInfo.template = template;
      await this.generatePDF(template);
    } catch (error) {
      console.warn('No report was made', error instanceof Error ? error.message : '');
    } finally {
      this.creatingPDF = false;
    }
  }

  protected get project(): ProjectRecord {
    return this.needs.vars.projects[this.projectSelected] ?? {};
  }

  protected get equipment(): EquipmentRecord | undefined {
    return this.needs.vars.equipmentOf(this.projectSelected);
  }

  protected get records(): TestRecords {
    return {
      test: this.testInfo,
      project: this.project,
      site: this.needs.vars.siteOf(this.projectSelected),
      equipment: this.equipment,
    };
  }

  /** The user's choices, or fixed ones for ordinary projects; nothing when he does not want a report. */
  private async settleTemplate(): Promise<ReportTemplate | undefined> {
    const { vars, navigation, readShipped } = this.needs;
    const type = this.project.specialProjectType;
    let template = defaultTemplate(this.testInfo.specialTestType);
    if (vars.activeProject === STAGING || type) {
      const choice = await navigation.modal<ReportChoice>('PDFOptionsPage', {
        type,
        projectSelected: this.projectSelected,
        testID: this.testInfo.test_id,
      });
      if (!choice?.generate) return undefined;
      template = choice.template;
    }
    if (!Object.keys(template.json).length) template.json = (await readShipped(template.path)) as ReportLayout;
    return template;
  }

  private async generatePDF(template: ReportTemplate): Promise<void> {
    const { dialogs, exportFile } = this.needs;
    const progress = (step: number): void => void (this.submitTracker = step);
    const busy = dialogs.busy('Creating PDF...');
    try {
      progress(STEP.started);
      await exportFile.export(
        async () => {
          const content = await this.pdfContents(template, (text) => busy.say(text));
          progress(STEP.drawn);
          return { content, extension: 'pdf', downloadName: 'table.pdf' };
        },
        { progress },
      );
    } finally {
      await busy.close();
    }
  }

  private async pdfContents(template: ReportTemplate, say: (text: string) => void): Promise<Blob> {
    const { engine, photos, openWriter } = this.needs;
    const sections = this.project['show_photo_documentation'] ? (this.equipment?.photos ?? {}) : {};
    const [writer, logo] = await Promise.all([
      openWriter(),
      template.logo ? companyLogo(photos) : undefined,
      getImageBase64s(photos, sections, (done, all) => say(`Creating PDF... Photo ${done} of ${all}`)),
    ]);
    this.company_logo = logo ?? this.company_logo;
    const { face } = writer;
    const report = { ...this.records, template, settings: displaySettings(engine), face };
    const { page, further } = systemReport(report, this.company_logo);
    const documented = photoPages(face, Object.values(sections));
    const pages: Page[] = [page, ...notesPages(face, [...further, ...documented.further]), ...documented.pages];
    return writer.write(pages);
  }
}
