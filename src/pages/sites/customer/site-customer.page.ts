import { Component, inject } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { noteTenant, settleTenant } from '../../../providers/engine/visit/next-flat';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { STAGING } from '../../../providers/global-vars/records';
import type { PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { CUSTOMER_FORM } from './customer-form';

@Component({
  selector: 'page-site-customer',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class SiteCustomerModal implements PageHooks {
  private readonly engine = inject(RAVAzedavo);
  private readonly vars = inject(GlobalVars);
  private readonly template = inject(PROJECT_TEMPLATE);

  protected readonly form = CUSTOMER_FORM;
  project = '';

  pageShown(): void {
    if (this.project === STAGING) this.engine.typedReadings.noteCustomer();
    noteTenant(this.vars, this.project);
  }

  pageHidden(): void {
    this.engine.typedReadings.settleCustomer();
    if (settleTenant(this.vars, this.project)) this.template.validateProject();
  }
}
