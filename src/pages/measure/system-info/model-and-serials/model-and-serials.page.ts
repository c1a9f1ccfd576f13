/*
 * Shows the nameplate form and connects it to the engine and the global state through one answers
 * object, which lives as long as the page.
 */
import { Component, inject } from '@angular/core';
import { FormPage } from '../../../../components/form/form-page';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { LiveNameplates } from './live-nameplates';
import { MODEL_AND_SERIALS_FORM } from './model-and-serials-form';

/** Which machines the system under test is made of. */
@Component({
  selector: 'page-model-and-serials',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [answers]="plates" />`,
})
export class VozModalSubpageModelAndSerialsPage {
  protected readonly form = MODEL_AND_SERIALS_FORM;
  /**
   * The inject calls work here because field initializers run in Angular's injection context.
   */
  protected readonly plates = new LiveNameplates(inject(RAVAzedavo), inject(GlobalVars));
}
