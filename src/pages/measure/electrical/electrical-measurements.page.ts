/*
 * Joins the wiring choices, the sections of the components and a connected clamp meter on one
 * page. Typed and measured values meet in the shared engine, from which the sections show them.
 * `open` decides whether a finished test is shown or entries are kept for an unfinished one;
 * `pageShown` subscribes to the meter, and `pageHidden` ends that and keeps what was measured.
 * Readings of one kind of meter go through `guided`, step by step, those of the other through
 * `meter`. `kept` links the calls: while it is unset, `keepEntries` does nothing.
 */
import { Component, inject, NgZone } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Subscription } from 'rxjs';
import { FoldSection } from '../../../components/frame/fold-section';
import { SubmitPage } from '../../../components/frame/submit-page';
import { ChoiceRow } from '../../../components/rows/choice-row';
import { SOUND_PLAYER } from '../../../platform/tokens';
import { storeElectricalSettings } from '../../../providers/engine/equipment/electrical-settings';
import { confirmWiring } from '../../../providers/engine/equipment/active-system';
import { saveElectricalReadings, shownElectrical } from '../../../providers/engine/saved-tests/electrical-entries';
import type { Data } from '../../../providers/engine/state/families';
import { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import { DezoradConnect } from '../../../providers/instruments/meters/clamp-meter/dezorad-connect';
import { MeasurementsPage } from '../shared/measurements.page';
import type { CrucialReading } from '../shared/submit-measurements';
import { CONFIGURATION, type ConfigurationRow } from './configuration';
import { ELECTRICAL_LINES, SECTIONS, type Machine } from './electrical-lines';
import { ElectricalSection } from './electrical-section';
import { GuidedCapture, type Wanted } from './guided-capture';
import { POWER_SOURCE, PowerCapture } from './power-capture';

/**
 * The name under which the sound is loaded, played and unloaded; the three calls must agree on it.
 */
const CAPTURE_SOUND = 'capture';

/** Voltages, currents and power of the system's components: typed, or read from a clamp meter. */
@Component({
  selector: 'page-electrical-measurements',
  imports: [ChoiceRow, ElectricalSection, FoldSection, IonButton, SubmitPage],
  template: `
    <zv-submit-page
      title="Electrical Measurements"
      [viewing]="vars.lumetra"
      [about]="about"
      (closed)="closeModal()"
      (submitted)="submit()"
    >
      <zv-fold-section
        title="Configuration"
        [open]="!!engine.collapsibles['electrical_configuration']"
        (openChange)="engine.collapsibles['electrical_configuration'] = $event"
      >
        @for (row of configuration; track row.field) {
          @if (hasSide(row.side)) {
            <zv-choice-row
              [label]="row.label"
              [options]="row.options(engine)"
              [value]="engine[row.field]"
              [inSheet]="true"
              [readOnly]="vars.lumetra"
              [required]="row.paths"
              (valueChange)="choose(row, $event)"
            />
          }
        }
      </zv-fold-section>
      @for (section of sections; track section.side) {
        @if (hasSide(section.side)) {
          <zv-electrical-section
            [section]="section"
            [guided]="guided"
            [meter]="meter"
            [isGuided]="activeDezoradMeter"
            [saved]="savedTestData"
            (stepChosen)="setStep($event)"
          />
        }
      }
      @if (canReset) {
        <ion-button expand="block" fill="outline" (click)="resetAll(true)">Reset All Electrical</ion-button>
      }
    </zv-submit-page>
  `,
  host: { '(input)': 'keepEntries()' },
})
export class VozModalSubpageElectricalMeasurementsPage extends MeasurementsPage {
  private readonly bluetooth = inject(BluetoothConnect);
  private readonly dezorad = inject(DezoradConnect);
  private readonly sounds = inject(SOUND_PLAYER);
  private readonly zone = inject(NgZone);

  protected readonly group = 'electrical';
  /**
   * There is one of each for the whole page, handed to all sections, so these share the current
   * step and the live power.
   */
  protected readonly guided = new GuidedCapture(this.engine);
  protected readonly meter = new PowerCapture(this.engine);
  /** An iDVM-510 measures step by step. */
  protected activeDezoradMeter = false;
  protected savedTestData: Data = {};
  /** What the page showed when its entries were last kept; only for a saved test that is not finished yet. */
  private kept?: ReturnType<typeof shownElectrical>;
  /**
   * This one is closed from the start, so `pageHidden` can unsubscribe even if no meter was ever
   * followed.
   */
  private followed = Subscription.EMPTY;

  protected readonly configuration = CONFIGURATION;
  protected readonly sections = SECTIONS;
  protected readonly about =
    'The <b>electrical</b> measurements allow for the calculation of EER (Energy Efficiency Ratio) &amp; estimated ' +
    'SEER (Seasonal Energy Efficiency Ratio).';

  /**
   * A finished test leaves `kept` unset, and so does a page without a test section. Later input
   * then isn't written to a saved test.
   */
  protected open(): void {
    const finished = this.engine.enterTestHalf(this.testSection, 'electrical');
    this.savedTestData = finished ?? {};
    if (this.testSection && !finished) this.kept = shownElectrical(this.engine);
  }

  /**
   * Runs at every input event that bubbles up to the page. Each call hands over what was shown
   * last time and takes the result as the basis of the next comparison, so the calls build on one
   * another.
   */
  protected keepEntries(): void {
    if (this.kept) this.kept = saveElectricalReadings(this.engine, this.kept);
  }

  override async submit(): Promise<void> {
    confirmWiring(this.engine);
    // Compared with nothing, all readings count as entered, also those that nobody has changed.
    if (this.kept) this.kept = {};
    // The empty object above still counts as set, so this call does save; `undefined` would have
    // skipped it. It comes before the base class goes on with the submission.
    this.keepEntries();
    await super.submit();
  }

  /**
   * The strip's power is not among them, even if the system has a strip.
   */
  protected crucialReadings(): CrucialReading[] {
    const { power_ahu, power_condenser } = this.engine.data;
    return [
      { name: 'Evaporator Fan Power', value: power_ahu },
      { name: 'Condensing Unit Power', value: power_condenser },
    ];
  }

  /** A meter that connects later is followed when the page is entered again. */
  override pageShown(): void {
    super.pageShown();
    const { active_dezorad_device: meter, active_dezorad550_device: powerMeter } = this.bluetooth;
    // A real meter of either kind ends the demo, before its first reading is taken.
    if (meter.id || powerMeter.id) this.engine.typedReadings.returnFromDemo();
    this.guided.enter();
    // A closed subscription would end at once whatever is added to it, so each visit to the page
    // needs a new one.
    this.followed = new Subscription();
    const { dezorad, bluetooth } = this;
    // The iDVM550 may have been disconnected in the toolbox meanwhile.
    if (!bluetooth.active_dezorad550_device.id && this.meter.power !== undefined) this.meter.disconnected();
    // The step-by-step meter goes first: if both are connected, the live power of the other isn't
    // followed.
    if (bluetooth.active_dezorad_device.id) {
      this.activeDezoradMeter = true;
      this.sound('preload', 'assets/sounds/capture.mp3');
      // The guided capture stores the reading and answers with what the page has to do about it, a
      // sound or the clamp message.
      this.follow(dezorad.data_device_observable, (reading) => this.take(this.guided.dezoradAutofill(reading)));
    } else if (bluetooth.active_dezorad550_device.id) {
      this.follow(dezorad.data_device_observable550, (reading) => this.meter.dezoradPower(reading));
      // Without this the last power would stay on the screen as if it were live.
      this.follow(dezorad.disconnect_observable550, () => this.meter.disconnected());
    }
  }

  pageHidden(): void {
    // Comes first, so that no reading arrives while the guided capture is being left.
    this.followed.unsubscribe();
    // Asks what `pageShown` has set up and not whether the meter is connected: it may have gone in
    // the meantime, and the sound must be unloaded all the same.
    if (this.activeDezoradMeter) {
      this.guided.leave();
      this.sound('unload');
      this.activeDezoradMeter = false;
    }
    this.keepEntries();
    // A typed entry has been stored already, but not what an instrument has measured.
    if (this.kept) void this.vars.storeProjectStructure();
  }

  protected hasSide(side: Machine | undefined): boolean {
    // A row without a side concerns the whole system and is always shown. The strip needs a heat
    // type that contains 'Strip'; without an equipment record it stays hidden.
    return side !== 'strip' || !!this.vars.equipmentOf()?.heat_type?.includes('Strip');
  }

  protected choose({ field, changed }: ConfigurationRow, value: string): void {
    // The field is set before `changed` is called, because that reads the new value from the
    // engine: after a new phase, for example, the voltage has to fit it.
    this.engine[field] = value;
    changed?.(this.engine);
    const record = this.vars.equipmentOf();
    // Also if the default is chosen: that is an answer, too.
    if (record) Object.assign(record, { [field]: value });
    // Stored only after `changed`, so that the choices it has adapted are already in place.
    storeElectricalSettings(this.engine);
    this.keepEntries();
    this.engine.setProjectFromActive();
  }

  /**
   * A step that has no reading yet is taken at once. For a measured one, every answer but 'Yes'
   * leaves the current step and its reading as they are.
   */
  protected async setStep(step: number): Promise<void> {
    const question = 'Are you sure you want to remeasure this measurement?';
    const mayGo =
      !this.guided.isMeasured(step) ||
      (await this.dialogs.ask('Remeasure', question, ['No', 'Yes'], { in: 'message' })) === 'Yes';
    if (mayGo) this.take(this.guided.setStep(step));
  }

  /** Whether all fields can be reset: not with a live or captured power, which has a button of its own. */
  protected get canReset(): boolean {
    // A live power of 0 W counts as none here, so it doesn't hide the button.
    return !this.vars.lumetra && !this.meter.power && this.engine.source.power_condenser !== POWER_SOURCE;
  }

  /**
   * With `ask` false it resets without a question. The strip's readings stay in either case.
   */
  async resetAll(ask: boolean): Promise<void> {
    const question = 'Are you sure you want to reset all fields?';
    const answer = ask ? await this.dialogs.ask('Reset Fields', question, ['No', 'Yes'], { in: 'message' }) : 'Yes';
    if (answer !== 'Yes') return;
    const lines = ELECTRICAL_LINES.filter(({ side }) => side !== 'strip');
    const { data, source } = this.engine;
    // The source is emptied along with the value: while a source is set, a typed power is ignored.
    // Both ways of measuring a line are covered, between the lines and against ground.
    for (const key of [
      ...lines.flatMap(({ toLine, toGround }) => [toLine, toGround]),
      'power_condenser' as const,
      'power_ahu' as const,
    ])
      data[key] = source[key] = null;
    // The steps start again only after the readings are gone.
    this.guided.startOver();
    this.engine.setProjectFromActive();
  }

  /**
   * Sound and clamp message are independent of each other, and neither is waited for, so the next
   * reading isn't held up.
   */
  private take({ sound, clamp }: Wanted): void {
    if (sound) this.sound('play');
    if (clamp) void this.showClampPopup();
  }

  /** Readings go on arriving, but count only once the clamp is connected. */
  private async showClampPopup(): Promise<void> {
    await this.dialogs.tell('Connect Clamp', 'Connect the clamp to the iDVM-510, then click Ok to continue.', 'Ok', {
      in: 'message',
      stays: true,
    });
    this.guided.clampNeeded = false;
  }

  /** Readings arrive outside Angular's zone, where they wouldn't refresh the screen. */
  private follow<T>(channel: { subscribe(take: (value: T) => void): Subscription }, take: (value: T) => void): void {
    // All channels hang on the one subscription, so a single call in `pageHidden` ends them.
    this.followed.add(channel.subscribe((value) => this.zone.run(() => take(value))));
  }

  /**
   * A failure is only logged, since measuring works without the sound. Just the loading needs a
   * path.
   */
  private sound(action: 'preload' | 'play' | 'unload', path = ''): void {
    this.sounds[action](CAPTURE_SOUND, path).catch((error: unknown) => console.info('No capture sound', error));
  }
}
