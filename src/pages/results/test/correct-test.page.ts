import { Component, inject, type OnDestroy } from '@angular/core';
import type { Form } from '../../../components/form/form';
import { FormPage } from '../../../components/form/form-page';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import type { PageHooks } from '../../../providers/navigation/navigation';

/** A form in which the technician corrects what is known of a saved quick test: its customer, or its system. */
@Component({
  selector: 'page-correct-test',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [answers]="records" />`,
})
export class CorrectTestPage implements OnDestroy, PageHooks {
  private readonly engine = inject(RAVAzedavo);

  // Navigation parameters
  form!: Form;
  records!: ProjectRecords;
  /** When the test was taken, ms. */
  taken = 0;
  /** Called each time the form is out of sight, submitted or not. */
  left!: () => void;
  private end?: () => void;

  pageShown(): void {
    this.end ??= this.engine.visit.beginCorrection(this.taken);
  }

  pageHidden(): void {
    this.left();
    this.ngOnDestroy();
  }

  /** Also when the whole tab is closed. */
  ngOnDestroy(): void {
    this.end?.();
    this.end = undefined;
  }
}
