/*
 * Shows the combustion readings of the active stage or cell and offers the buttons that fit their
 * source: a connected analyzer, a scanned code or an import. Typed values go through the rows
 * straight into the engine, while the buttons order a test, keep its results, set capture marks or
 * clear readings. The engine holds the readings and the mode of the running test; the page itself
 * keeps just the last order to the analyzer and the rows of the stage it shows. Submitting checks
 * the targets and keeps the analyzer's results before the step is completed.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark, close } from 'ionicons/icons';
import { finishEntry } from '../../../../components/entries/finish-entry';
import { Note } from '../../../../components/frame/note';
import { SubmitPage } from '../../../../components/frame/submit-page';
import { CODE_SCANNER } from '../../../../platform/tokens';
import { forgetFlueGas } from '../../../../providers/engine/import/flue-gas';
import { CAPTURED_COMBUSTION, stageKey, type StageSuffix } from '../../../../providers/engine/state/heating-keys';
import { captureMark } from '../../../../providers/engine/state/keys';
import { measureHere } from '../../../../providers/engine/state/left-analyzer';
import { keepResults } from '../../../../providers/engine/state/live-readings';
import { CaldrixConnect } from '../../../../providers/instruments/meters/analyzer/caldrix-connect';
import { CALDRIX_SOURCE } from '../../../../providers/instruments/meters/analyzer/heating-readings';
import { ReadingRowComponent } from '../../shared/reading-row.component';
import { HeatingPage } from '../heating.page';
import { heatingFamily } from '../readings/furnace-reading';
import { StageButton } from '../stage-button';
import { combustionRows, type CombustionRow } from './combustion-rows';

/** ms after which the analyzer may be told to start or stop again. */
const PATIENCE = 12_000;

/** The flue gas of the firing stage or cell on the screen: typed, scanned, imported, or live from an analyzer. */
@Component({
  selector: 'page-combustion',
  imports: [IonButton, IonIcon, Note, ReadingRowComponent, StageButton, SubmitPage],
  template: `
    <zv-submit-page title="Combustion Testing" [viewing]="vars.lumetra" (submitted)="submit()">
      <zv-stage-button [isFlueGas]="true" />
      @if (!vars.lumetra && analyzer.connected && !engine.bacharachActive && !engine.testoActiveCombustion) {
        @if (engine.active_heating_mode === 'combustion') {
          <ion-button expand="block" color="danger" [disabled]="isTold" (click)="tell(analyzer.stopTest)">
            <ion-icon slot="start" name="close" aria-hidden="true" />Stop Analyzer
          </ion-button>
          <ion-button expand="block" color="secondary" [disabled]="isTold" (click)="capture()">
            <ion-icon slot="start" name="checkmark" aria-hidden="true" />Capture Values
          </ion-button>
        } @else {
          <ion-button expand="block" color="secondary" [disabled]="isTold" (click)="tell(analyzer.startCombustionTest)">
            <ion-icon slot="start" name="checkmark" aria-hidden="true" />Start Analyzer
          </ion-button>
        }
        @if (isTold) {
          <zv-note [waiting]="true" text="Waiting for the analyzer..." />
        }
      }
      @if (!vars.lumetra && hasResults()) {
        <ion-button expand="block" fill="outline" color="danger" (click)="clearResults()">
          <ion-icon slot="start" name="close" aria-hidden="true" />Clear Analyzer Values
        </ion-button>
      }
      @if (engine.bacharachActive) {
        <ion-button expand="block" fill="outline" (click)="barcodeClick()">
          <img slot="start" src="assets/img/bacharach.jpg" width="30" height="30" alt="" />Scan QR Code
        </ion-button>
        @if (engine.combustionScanned()) {
          <ion-button expand="block" fill="outline" color="danger" (click)="clearScanned()">
            <ion-icon slot="start" name="close" aria-hidden="true" />Clear All
          </ion-button>
        }
      }
      @if (engine.testoActiveCombustion) {
        <ion-button expand="block" fill="outline" (click)="captureAll()">
          <img slot="start" src="assets/img/testo_logo.png" width="30" height="30" alt="" />Capture All
        </ion-button>
        @if (engine.combustionCaptured()) {
          <ion-button expand="block" fill="outline" color="danger" (click)="clearImported()">
            <ion-icon slot="start" name="close" aria-hidden="true" />Clear All
          </ion-button>
        }
      }
      <section class="zv-card">
        @for (row of rows(); track row.key) {
          <zv-reading-row [row]="row" [saveOn]="row.saveOn" />
        }
      </section>
    </zv-submit-page>
  `,
  styles: `
    img {
      margin-inline-end: 10px;
      border-radius: 6px;
    }
  `,
})
export class VozModalSubpageCombustionPage extends HeatingPage {
  protected readonly analyzer = inject(CaldrixConnect);
  private readonly scanner = inject(CODE_SCANNER);

  /** The analyzer's test when it was told to start or stop; it takes some seconds to do so. */
  private told?: { mode: unknown };

  /**
   * An order counts as pending while the mode is still the one it was given in. As soon as the
   * engine's mode changes, the buttons are free again, without waiting for the timer.
   */
  protected get isTold(): boolean {
    return !!this.told && this.told.mode === this.engine.active_heating_mode;
  }

  /**
   * The order is called on its own, not as a method of the analyzer, so a function passed here
   * must not rely on `this` being set by the call.
   */
  protected tell(order: () => void): void {
    // The mode is noted before the order is given. Noted afterwards, a mode that changes at once
    // would look like the old one, and the page would wait for nothing.
    const told = (this.told = { mode: this.engine.active_heating_mode });
    order();
    // Frees the buttons if the analyzer doesn't respond. The comparison by identity keeps an old
    // timer from ending a newer wait: with orders at 0 s and 5 s, the timer of the first fires at
    // 12 s, finds another object and leaves it, and the second wait may last until 17 s.
    setTimeout(() => this.told === told && (this.told = undefined), PATIENCE);
  }

  protected capture(): void {
    measureHere(this.engine, 'combustion_measurements');
    // The results are kept before the stop is ordered, so keeping them doesn't depend on when or
    // whether the analyzer obeys.
    keepResults(this.engine, CALDRIX_SOURCE);
    this.tell(this.analyzer.stopTest);
  }

  /**
   * One object for all rows, whichever stage they are built for. It reads `engine` and `vars` from
   * the base class, which are set before the fields of this class.
   */
  private readonly page = { engine: this.engine, vars: this.vars, entries: {}, family: heatingFamily };
  private shown?: { stage: StageSuffix; rows: CombustionRow[] };

  constructor() {
    super();
    addIcons({ checkmark, close });
  }

  override pageShown(): void {
    super.pageShown();
    measureHere(this.engine, 'combustion_measurements');
  }

  /** The stage may also change on the measuring screen, while the page lies open in another tab. */
  protected rows(): CombustionRow[] {
    const stage = this.engine.active_heating_stage_or_cell;
    // The template calls this at each change detection, so the rows are built anew just when the
    // stage changes. A row remembers what was typed into it; a fresh one would have forgotten that
    // and would round a typed temperature when its entry is left. On the first call nothing is
    // shown yet, which differs even from the '' of the first stage.
    if (this.shown?.stage !== stage) this.shown = { stage, rows: combustionRows(this.page, stage) };
    return this.shown.rows;
  }

  async barcodeClick(): Promise<void> {
    const { text, cancelled, format } = await this.scanner.scan();
    // A cancelled scan, an empty text or a code of another format leaves the readings as they are,
    // without a message.
    if (text && !cancelled && format === 'QR_CODE') this.engine.decodedDataController(this.engine.qrDecoder(text));
  }

  private results(): CombustionRow[] {
    // Goes by the source of each row, so typed readings and those of other instruments are left
    // out. The rows include the outdoor air, which is shared by the stages.
    return this.rows().filter(({ source }) => source === CALDRIX_SOURCE);
  }

  /** Whether the analyzer's last test has left results. Nothing else can take their place until they are cleared. */
  protected hasResults(): boolean {
    // While a test is running the values are still live, so there is nothing to clear yet.
    return this.engine.active_heating_mode !== 'combustion' && this.results().length > 0;
  }

  protected clearResults(): void {
    finishEntry();
    // The filtered list is an array of its own, so a row that loses its source in this loop
    // doesn't make the loop skip the next one.
    for (const { key } of this.results()) this.engine.clearMeasurement(key, true);
    // The analyzer has measured more of the flue gas than the page shows.
    forgetFlueGas(this.engine, (key) => this.engine.source_heating[key] === CALDRIX_SOURCE);
    // Comes last, so that the targets are judged without the cleared readings.
    this.engine.checkHeatingTargets();
  }

  protected clearScanned(): void {
    finishEntry();
    // Empties more than its name says: a typed stack temperature goes as well.
    this.engine.clearAllCombustion();
  }

  /** Without their marks, so that the next import fills them. */
  protected clearImported(): void {
    this.clearScanned();
    this.engine.clearAllCombustionTesto();
  }

  captureAll(): void {
    finishEntry();
    const { data_heating: data, active_heating_stage_or_cell: stage } = this.engine;
    // Sets marks for the active stage or cell alone and changes no reading. At the fourth cell,
    // for instance, the marks belong to the keys that end in `_cell_4`.
    for (const quantity of CAPTURED_COMBUSTION) data[captureMark(stageKey(quantity, stage))] = true;
  }

  async submit(): Promise<void> {
    this.engine.checkHeatingTargets();
    keepResults(this.engine, CALDRIX_SOURCE);
    await this.complete('combustion');
  }
}
