import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { image } from 'ionicons/icons';
import type { Choice } from '../../../components/entries/choices';
import { InfoCard } from '../../../components/frame/info-card';
import { PageHeader } from '../../../components/frame/page-header';
import { GivesWay } from '../../../components/frame/short-screen';
import { ChoiceRow } from '../../../components/rows/choice-row';
import { TickRow } from '../../../components/rows/tick-row';
import { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isVendorType } from '../../../providers/global-vars/project-types';
import { Navigation } from '../../../providers/navigation/navigation';
import { COMPANY_LOGO } from '../../../providers/photos/photo-manager';
import { PHOTO_MANAGER } from '../../../providers/photos/photo-manager.provider';
import { PDF_WRITER } from '../../../providers/reports/paper/pdf-writer.provider';
import { readLayout } from '../../../providers/reports/read-layout';
import type { TestMode } from '../../../providers/global-vars/records';
import {
  GAS_FURNACE_TEST,
  labelOf,
  offeredKinds,
  proposedTemplate,
  SLOTS,
  type ReportTemplate,
  type SectionKind,
  type SlotName,
} from '../../../providers/reports/report-template';
import type { ReportChoice } from '../../../providers/reports/test-reports';

/** What a report shows, where, and in which design. Closes with the choices, which begin anew each time. */
@Component({
  selector: 'page-pdf-options',
  imports: [GivesWay, IonButton, IonContent, IonFooter, IonHeader, IonIcon, ChoiceRow, InfoCard, PageHeader, TickRow],
  templateUrl: './pdf-options.page.html',
  styleUrl: './pdf-options.page.css',
})
export class PDFOptionsPage implements OnInit {
  protected readonly vars = inject(GlobalVars);
  protected readonly photos = inject(PHOTO_MANAGER);
  private readonly engine = inject(RAVAzedavo);
  private readonly cloud = inject(CloudDataCallsProvider);
  private readonly navigation = inject(Navigation);

  /** The kind of the test's project. */
  type?: string;
  projectSelected = '';
  testID = '';

  protected readonly slots = SLOTS;
  protected template: ReportTemplate = proposedTemplate(undefined);
  private layout: Promise<void> = Promise.resolve();
  private closing = false;

  constructor() {
    addIcons({ image });
    // Loaded while the user chooses. A failure shows when the report is made, which loads it again.
    inject(PDF_WRITER)().catch(() => undefined);
  }

  ngOnInit(): void {
    const template = (this.template = proposedTemplate(this.type));
    template.zevar_logo = this.isThermostats;
    this.layout = readLayout(template.path).then(
      (layout) => void (template.json = layout),
      // A layout that can't be read now is read again when the report is made.
      () => undefined,
    );
  }

  /** The thermostat vendor's program tests furnaces, too. */
  protected get isThermostats(): boolean {
    return isVendorType(this.vars.projects[this.projectSelected]?.specialProjectType);
  }

  /** The mode in which the test was taken: by now something else may be measured. */
  private get mode(): TestMode {
    const { mode } = this.engine;
    if (this.type === GAS_FURNACE_TEST) return 'Gas Furnace';
    return mode === 'Gas Furnace' ? 'efficiency' : mode;
  }

  protected choices(slot: SlotName): Choice<SectionKind>[] {
    return offeredKinds(this.template, slot, this.mode).map((kind) => ({ value: kind, text: labelOf(kind) }));
  }

  /** A kind that isn't offered in this mode still shows under its own name. */
  protected shown(slot: SlotName): string {
    const kind = this.template[slot];
    return kind && !this.choices(slot).some(({ value }) => value === kind) ? labelOf(kind) : kind;
  }

  protected choose(slot: SlotName, kind: SectionKind): void {
    this.template[slot] = kind;
  }

  protected isComplete(): boolean {
    return SLOTS.every((slot) => this.template[slot]);
  }

  protected reset(): void {
    for (const slot of SLOTS) this.template[slot] = '';
  }

  protected viewLogo(): void {
    void this.photos.viewPhoto(COMPANY_LOGO);
  }

  protected async uploadCompanyLogo(): Promise<void> {
    await this.cloud.logo.replace(await this.photos.displayPhotoOptions(COMPANY_LOGO));
  }

  protected async dismiss(generate: boolean): Promise<void> {
    if (this.closing) return;
    this.closing = true;
    const { template } = this;
    if (!this.vars.photo_company_logo) template.logo = false;
    if (generate) await this.layout;
    await this.navigation.leave({ generate, template } satisfies ReportChoice);
  }
}
