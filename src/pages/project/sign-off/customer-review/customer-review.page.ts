/*
 * Collects the proofs, signatures and agreement to the terms that end a visit, for the active
 * project. The project template decides which signatures are asked for, and SIGNERS supplies their
 * wording. Signing happens on a separate page; the template judges the project again whenever this
 * page is hidden, closed or submitted.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../../components/frame/page-header';
import { SubmitFooter } from '../../../../components/frame/submit-footer';
import { GivesWay } from '../../../../components/frame/short-screen';
import { StatusRow } from '../../../../components/rows/status-row';
import { TickRow } from '../../../../components/rows/tick-row';
import { SIGNATURES, type SignatureField } from '../../../../providers/global-vars/fields/sign-off';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../../providers/project-template/project-template.provider';
import { ProofPhoto } from '../proof-photo';
import { proofsOf } from '../proofs';

/**
 * Without a type the row stands for the plain signature field, and goToSignature passes undefined
 * on.
 */
interface SignatureRow {
  field: SignatureField;
  type?: 'ta' | 'pm';
  open: string;
  done: string;
}
/**
 * Being a Record over SignatureField, this fails to compile when a new signature field has no
 * texts here.
 */
const SIGNERS: Record<SignatureField, Omit<SignatureRow, 'field'>> = {
  signature: { open: 'Capture Signature', done: 'Signature Captured' },
  ta_signature: { type: 'ta', open: 'Capture Trade Ally Signature', done: 'TA Signature Captured' },
  pm_signature: { type: 'pm', open: 'Capture Property Manager Signature', done: 'PM Signature Captured' },
};
const TERMS = 'data.job_site.building_information.agree_to_terms';

/** What a program's customer shows, signs and agrees to at the end of a visit. */
@Component({
  selector: 'page-customer-review',
  imports: [GivesWay, IonContent, IonFooter, IonHeader, PageHeader, ProofPhoto, StatusRow, SubmitFooter, TickRow],
  templateUrl: './customer-review.page.html',
})
export class CustomerReviewPage implements OnInit, PageHooks {
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly template = inject(PROJECT_TEMPLATE);
  protected readonly termsPaths = [TERMS];

  ngOnInit(): void {
    // Fills only fields that are still missing or empty; a captured signature stays.
    for (const field of SIGNATURES) this.project[field] ||= '';
  }

  /** Judges the project anew, also if the page is left without "Submit": a signature may have been added. */
  pageHidden(): void {
    this.template.validateProject();
  }

  protected get project(): ProjectRecord {
    return this.vars.projectOf() ?? {};
  }

  protected get proofs() {
    return proofsOf(this.project.specialProjectType ?? '');
  }

  /** The signatures that the program asks for. */
  protected get signatures(): SignatureRow[] {
    // A field such as ta_signature is listed only if the template has an entry
    // 'review.ta_signature'. The order is that of SIGNATURES, not of the template.
    return SIGNATURES.filter((field) => this.template.entry(`review.${field}`)).map((field) => ({
      field,
      ...SIGNERS[field],
    }));
  }

  goToSignature(type?: 'ta' | 'pm'): void {
    void this.navigation.push('SignaturePage', { type });
  }

  async closeModal(): Promise<void> {
    // Leaves review_submitted as it was, unlike submit.
    this.template.validateProject();
    await this.navigation.leave();
  }

  async submit(): Promise<void> {
    // Set before storing and judging, so that both work on the submitted state. The write is not
    // awaited, and the page closes without waiting for it.
    this.project.review_submitted = true;
    void this.vars.storeProjectStructure();
    this.template.validateProject();
    await this.navigation.leave();
  }
}
