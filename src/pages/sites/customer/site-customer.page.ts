import { Component } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { CUSTOMER_FORM } from './customer-form';

@Component({
  selector: 'page-site-customer',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class SiteCustomerModal {
  protected readonly form = CUSTOMER_FORM;
  project = '';
}
