/*
 * Shows the form for the system under test and passes what was entered on to tests that are
 * already saved. One EngineAnswers wraps the injected engine, and the form, the Title 24 load and
 * the record of entries all work through it. That record starts when the page is built and is read
 * when the page is hidden or the app pauses.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { calculator, flash } from 'ionicons/icons';
import { FormPage } from '../../../components/form/form-page';
import { APP_LIFECYCLE } from '../../../platform/tokens';
import type { PageHooks } from '../../../providers/navigation/navigation';
import { EngineAnswers } from '../../../providers/engine/engine-answers';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { followCorrectedSystem } from '../../../providers/engine/saved-tests/corrected-system';
import { noteTargets } from '../../../providers/engine/saved-tests/entered-targets';
import { loadTitle24 } from '../../../providers/engine/saved-tests/title24-load-save';
import { SYSTEM_INFORMATION_FORM } from './system-information-form';

/** Describes the system under test. Every entry goes straight into the engine, in the engine's units. */
@Component({
  selector: 'page-system-information',
  imports: [FormPage],
  template: `<zv-form-page [form]="form" [answers]="answers" />`,
})
export class VozModalSubpageSystemInformationPage implements OnInit, PageHooks {
  protected readonly form = SYSTEM_INFORMATION_FORM;
  protected readonly answers = new EngineAnswers(inject(RAVAzedavo));
  /**
   * Reads `answers`, so it must stay declared below it: field initializers run from top to bottom.
   */
  private readonly entered = noteTargets(this.answers.engine.globalVars);

  /**
   * takeUntilDestroyed without an argument needs an injection context, so the subscription has to
   * be made here and not in ngOnInit.
   */
  constructor() {
    addIcons({ calculator, flash });
    // The app may never come back.
    inject(APP_LIFECYCLE)
      .paused.pipe(takeUntilDestroyed())
      .subscribe(() => this.pageHidden());
  }

  ngOnInit(): void {
    const { engine } = this.answers;
    if (engine.globalVars.mode === 'title24' || engine.globalVars.projectIsT24()) loadTitle24(engine);
  }

  /** Tests that have been saved already take what was entered here. */
  pageHidden(): void {
    const { engine } = this.answers;
    const entered = this.entered();
    // With nothing entered, or with a demo engine, the saved tests stay as they are.
    if (entered.length && !engine.demo) followCorrectedSystem(engine, entered);
  }
}
