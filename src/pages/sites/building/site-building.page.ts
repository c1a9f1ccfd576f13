/*
 * Puts BUILDING_FORM into the shared form page and passes on the project, which is empty until
 * set.
 */
import { Component } from '@angular/core';
import { FormPage } from '../../../components/form/form-page';
import { BUILDING_FORM } from './building-form';

@Component({
  selector: 'page-site-building',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [project]="project" />`,
})
export class SiteBuildModal {
  protected readonly form = BUILDING_FORM;
  project = '';
}
