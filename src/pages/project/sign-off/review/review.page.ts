/*
 * Shows a program's job once more before it is submitted: the work done, the tests, the proofs,
 * the terms and the signatures. Nearly all that the template reads comes from getters over the
 * project that GlobalVars holds now, so changes made on the pages opened from here show on return.
 * From here the user goes to a test's measurements, the terms or the customer's page, or submits.
 * Submitting marks the project, judges it, stores it and closes the page.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle, documentTextOutline } from 'ionicons/icons';
import { FieldMarks } from '../../../../components/entries/field-marks';
import { PageHeader } from '../../../../components/frame/page-header';
import { SectionHead } from '../../../../components/frame/section-head';
import { SubmitFooter } from '../../../../components/frame/submit-footer';
import { Icon } from '../../../../components/icons/icon';
import { StatusRow } from '../../../../components/rows/status-row';
import { SHIPPED_PDF } from '../../../../platform/tokens';
import { SIGNATURES } from '../../../../providers/global-vars/fields/sign-off';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { isPartnerType, utilityProgram } from '../../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../../providers/project-template/project-template.provider';
import { testsOffered, type TestType } from '../../../../components/saved-test/stored-tests';
import { ProofPhoto } from '../proof-photo';
import { proofsOf } from '../proofs';
import { workDone } from './work-done';

/** The last look at a program's job before it is submitted. */
@Component({
  selector: 'page-review',
  imports: [
    FieldMarks,
    IonButton,
    IonContent,
    IonHeader,
    Icon,
    IonIcon,
    PageHeader,
    ProofPhoto,
    SectionHead,
    StatusRow,
    SubmitFooter,
  ],
  templateUrl: './review.page.html',
})
export class ReviewPage implements PageHooks {
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly template = inject(PROJECT_TEMPLATE);
  /** The customer signs on the next page. */
  protected readonly signaturePaths = SIGNATURES.map((field) => `data.review.${field}`);
  private readonly openPdf = inject(SHIPPED_PDF);

  /**
   * Ionicons draws an icon by name once it is registered, so both are added before the template is
   * rendered.
   */
  constructor() {
    addIcons({ checkmarkCircle, documentTextOutline });
  }

  /** Judges the project anew when the page is left: a missing photo may have been taken here. */
  pageHidden(): void {
    this.template.validateProject();
  }

  /**
   * Read anew at each use. Without a project the getters work on an empty record: the type is then
   * '' and no work is listed.
   */
  protected get project(): ProjectRecord {
    return this.vars.projectOf() ?? {};
  }

  protected get type(): string {
    return this.project.specialProjectType ?? '';
  }

  protected get isPartner(): boolean {
    return isPartnerType(this.type);
  }

  protected get terms(): string | null | undefined {
    return utilityProgram(this.type)?.terms;
  }

  /**
   * The same choice as elsewhere in the sign-off: the program's own list, or else the whole of it.
   */
  protected get proofs() {
    return proofsOf(this.type);
  }

  protected get work(): string[] {
    return workDone(this.project);
  }

  protected get tests(): TestType[] {
    return testsOffered(this.project);
  }

  /**
   * One signature entry under `review` in the project's template is enough; a template with none
   * of them asks for no signature.
   */
  protected get asksForSignatures(): boolean {
    return SIGNATURES.some((field) => this.template.entry(`review.${field}`));
  }

  async testData(testType: TestType): Promise<void> {
    await this.navigation.push('TestMeasurementsPage', { testType });
  }

  async viewTerms(terms: string): Promise<void> {
    await this.openPdf(terms);
  }

  /**
   * The flag's name is built from the action: 'report' sets `sarnell_report_completed`.
   */
  routeSarnellAction(action: 'verification' | 'report'): void {
    this.project[`sarnell_${action}_completed`] = true;
  }

  async nextPage(): Promise<void> {
    await this.navigation.modal('CustomerReviewPage');
  }

  async submit(): Promise<void> {
    // Set before the project is judged, so that the judgement and the stored project both include
    // it. The page closes without waiting for the storing.
    this.project.review_submitted = true;
    this.template.validateProject();
    void this.vars.storeProjectStructure();
    await this.navigation.pop();
  }
}
