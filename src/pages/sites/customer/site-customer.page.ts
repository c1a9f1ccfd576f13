/*
 * Shows the customer form for one project and tells the engine's visit when the page comes and
 * goes, so that it can take up what was entered.
 */
import { Component, inject } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { STAGING, type StoredTest } from '../../../providers/global-vars/records';
import type { PageHooks } from '../../../providers/navigation/navigation';
import { CUSTOMER_FORM } from './customer-form';

@Component({
  selector: 'page-site-customer',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class SiteCustomerModal implements PageHooks {
  private readonly engine = inject(RAVAzedavo);

  protected readonly form = CUSTOMER_FORM;
  // Navigation parameters
  project = '';
  /** The quick test whose customer is named here. */
  test?: StoredTest;

  pageShown(): void {
    if (this.project === STAGING) this.engine.visit.noteCustomer();
  }

  /**
   * Waits until the page is hidden, when the entries have been made. A given test names the visit;
   * otherwise the customer is settled.
   */
  pageHidden(): void {
    const { visit } = this.engine;
    if (this.test) visit.nameByTest(this.test);
    else visit.settleCustomer();
  }
}
