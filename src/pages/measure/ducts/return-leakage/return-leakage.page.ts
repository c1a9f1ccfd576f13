/*
 * Runs the screen that estimates a return duct's losses and hands the measuring, calculating and
 * saving to a ReturnLeakage. The page opens that test once and then has it follow the engine on
 * every change detection, so readings that arrive from instruments reach the result without a
 * handler. With showResults set, an earlier test is displayed and following stops. Probes are
 * mapped through a dialog whose options come from GlobalFuncs, and saving leaves the page only if
 * the test was accepted.
 */
import { Component, type DoCheck, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { finishEntry } from '../../../../components/entries/finish-entry';
import { unitLabel } from '../../../../components/entries/unit-label';
import { InfoCard } from '../../../../components/frame/info-card';
import { PageHeader } from '../../../../components/frame/page-header';
import { SubmitFooter } from '../../../../components/frame/submit-footer';
import { CaptureButtons } from '../../../../components/rows/capture-buttons';
import { ChoiceRow } from '../../../../components/rows/choice-row';
import { SwitchRow } from '../../../../components/rows/switch-row';
import { ValueRow } from '../../../../components/rows/value-row';
import { Dialogs } from '../../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { captureMark } from '../../../../providers/engine/state/keys';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { GlobalFuncs } from '../../../../providers/instruments/probes/mapping-options';
import { Navigation } from '../../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../../providers/project-template/project-template.provider';
import { TONNAGES } from '../../system-info/options';
import { LEAKAGE_ROWS, mapLabel, type LeakageRow } from './leakage-rows';
import { ReturnLeakage } from './return-leakage';

/**
 * The value is kept without its prefix, so '4.2' is shown as 'R-4.2', and a duct without
 * insulation is the text '0'.
 */
const R_VALUES = ['2.1', '4.2', '6.0', '8.0', '0'].map((value) => ({
  value,
  text: value === '0' ? 'Not insulated' : `R-${value}`,
}));

/** Estimates the cooling that a return duct in a hot attic loses, and its leakage. */
@Component({
  selector: 'page-return-leakage',
  imports: [
    CaptureButtons,
    ChoiceRow,
    InfoCard,
    IonButton,
    IonContent,
    IonHeader,
    PageHeader,
    SubmitFooter,
    SwitchRow,
    ValueRow,
  ],
  templateUrl: './return-leakage.html',
  styleUrl: './return-leakage.css',
})
export class VozModalSubpageDuctLeakagePage implements DoCheck, OnInit {
  /** Navigation parameter: shows only the results of an earlier test. */
  showResults?: boolean;

  protected readonly engine = inject(RAVAzedavo);
  protected readonly vars = inject(GlobalVars);
  protected readonly funcs = inject(GlobalFuncs);
  private readonly dialogs = inject(Dialogs);
  private readonly navigation = inject(Navigation);
  /**
   * Reads the fields above it, so it has to be declared after engine, vars and dialogs.
   */
  protected readonly test = new ReturnLeakage({
    engine: this.engine,
    vars: this.vars,
    dialogs: this.dialogs,
    template: inject(PROJECT_TEMPLATE),
  });

  /**
   * Angular templates reach only members of the class, which is why the imported constants and
   * functions are repeated as fields.
   */
  protected readonly ROWS = LEAKAGE_ROWS;
  protected readonly TONNAGES = TONNAGES;
  protected readonly R_VALUES = R_VALUES;
  protected readonly mapLabel = mapLabel;
  protected readonly unitLabel = unitLabel;
  protected readonly captureMark = captureMark;
  /**
   * The 10 °F are a difference between two temperatures, so they convert by 10 / 1.8 = 5.6 K,
   * without the offset of 32.
   */
  protected readonly about =
    'The <b>return duct leakage</b> is estimated from how much a hot attic warms the return air. Measure the return ' +
    'air at the grille, the mixed air where it enters the unit, and the air in the attic, which must be more than ' +
    '10 °F (5.6 K) warmer than the return air. With the return static pressure, the leakage is given at 25 Pa.';

  ngOnInit(): void {
    this.test.open(this.showResults);
  }

  /**
   * Angular calls this after ngOnInit and then on every change detection, so the test is open
   * before it follows. It runs often and has to stay cheap. Results of an earlier test must not
   * move with today's readings, hence the condition.
   */
  ngDoCheck(): void {
    if (!this.showResults) this.test.follow();
  }

  /**
   * One of the two kinds of probe is enough, but it has to be streaming; any other status does not
   * count.
   */
  protected hasProbes(): boolean {
    const { testo, fp } = this.funcs.bluetooth;
    return [testo, fp].some(({ status }) => status === 'streaming');
  }

  /**
   * An earlier test answers from what was stored with it, a running one from its present state.
   */
  protected isAt25Pa(): boolean {
    return this.showResults ? !!this.test.duct.leakage_at_25_pa : this.test.isAt25Pa;
  }

  async showActionSheet({ key, probe }: LeakageRow): Promise<void> {
    const options = this.funcs.mappingOptions(key, probe);
    if (!options.length)
      return this.dialogs.tell('', 'No probes available to map. Check your toolbox and try again.', 'OK', {
        in: 'message',
      });
    const chosen = await this.dialogs.choose(
      'Map Probe',
      options.map(({ text }) => text),
    );
    // The dialog returns only the text, so the option is found again by it: of two options with
    // equal texts the first would run, and an answer that matches none does nothing.
    options.find(({ text }) => text === chosen)?.handler();
  }

  protected async save(): Promise<void> {
    finishEntry();
    // A refused snapshot, for instance of a test that was saved already, keeps the user on the
    // page.
    if (await this.test.takeSnapshot()) await this.navigation.leave();
  }
}
