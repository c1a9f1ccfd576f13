/*
 * Shows one component of the system and takes its entries. It holds no readings of its own: its
 * methods work them out from the shared engine whenever they are asked, and entries go back there
 * through `writeReading`. The wiring and the kind of meter decide which rows appear. A power can
 * be typed, captured from the live value in `meter`, or requested from the Testo app. What is
 * stored as its source decides whether typing may replace it.
 */
import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { warningOutline } from 'ionicons/icons';
import type { Choice } from '../../../components/entries/choices';
import { SectionHead } from '../../../components/frame/section-head';
import { Icon } from '../../../components/icons/icon';
import { ChoiceRow } from '../../../components/rows/choice-row';
import { SegmentRow } from '../../../components/rows/segment-row';
import { ValueRow } from '../../../components/rows/value-row';
import { BROWSER } from '../../../platform/tokens';
import { isEntered, isSet } from '../../../providers/engine/formulas/presence';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { storeElectricalSettings } from '../../../providers/engine/equipment/electrical-settings';
import type { Data } from '../../../providers/engine/state/families';
import { captureMark, type DataKey } from '../../../providers/engine/state/keys';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { templatePaths } from '../shared/reading-row';
import { captureTypes } from './configuration';
import { lineLabel, SECTIONS, wiringOf, type ElectricalLine, type Section, type Wiring } from './electrical-lines';
import type { ClampMode, GuidedCapture } from './guided-capture';
import type { PowerCapture } from './power-capture';
import {
  lineReading,
  meterReadings,
  powerFactorReading,
  powerReading,
  stepReading,
  writeReading,
  type ShownReading,
  type ShownStep,
} from './readings';
import { sectionRows, type SectionRow } from './section-rows';
import { StepRow } from './step-row';

const CLAMPS: Choice<ClampMode>[] = [
  { value: '10mV', text: '10mV/A' },
  { value: '1mV', text: '1mV/A' },
];

/**
 * Worked out once for all sections, since the paths depend on nothing but the keys.
 */
const MARKS = Object.fromEntries(
  SECTIONS.map(({ side, power, powerFactor }) => [
    side,
    { power: templatePaths(power), powerFactor: templatePaths(powerFactor) },
  ]),
);

/**
 * For each side the engine's flag that `isRebuilt` reads. The literal types let the compiler check
 * these names against the engine.
 */
const REBUILT = {
  ahu: 'reloadElectricalEvaporator',
  condenser: 'reloadElectricalCondenser',
  strip: 'reloadElectricalStrip',
} as const;
/**
 * The condensing unit's key has no ending, so it can't be formed from the name of the side.
 */
const CAPTURE_TYPE = {
  ahu: 'electrical_capture_type_ahu',
  condenser: 'electrical_capture_type',
  strip: 'electrical_capture_type_strip',
} as const;

/** The Testo app measures, and sends the power back by link. */
const TESTO_770 =
  'testosmartprobes://start?userinfo=targetapplication=default,language=en_EN,tutorial=false,targetapplicationlocked=true,zvdata=testo770&bundleid=zv';

/** One component: how it is measured, and its readings or its power. */
@Component({
  selector: 'zv-electrical-section',
  imports: [ChoiceRow, IonButton, Icon, SectionHead, SegmentRow, StepRow, ValueRow],
  templateUrl: './electrical-section.html',
  styles: `
    .notice {
      font-weight: 600;
    }
    .actions {
      display: flex;
      gap: 12px;
      padding: 10px 12px;
    }
    .actions ion-button {
      flex: 2;
      margin: 0;
    }
    .actions ion-button + ion-button {
      flex: 1;
    }
  `,
  host: { class: 'zv-card' },
})
export class ElectricalSection {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly vars = inject(GlobalVars);
  private readonly browser = inject(BROWSER);

  readonly section = input.required<Section>();
  readonly guided = input.required<GuidedCapture>();
  readonly meter = input.required<PowerCapture>();
  /** The rows are the steps of the guided capture. */
  readonly isGuided = input(false);
  /** The readings of a finished test, which are only shown. */
  readonly saved = input<Data>({});

  /**
   * The section only passes on the wish; the page asks before a measured step is taken again.
   */
  readonly stepChosen = output<number>();

  /**
   * A template sees only members of its class, so imported constants and functions are repeated
   * here.
   */
  protected readonly CLAMPS = CLAMPS;
  protected readonly captureTypes = captureTypes;
  protected readonly lineLabel = lineLabel;
  protected readonly meterReadings = meterReadings;

  constructor() {
    // An icon has to be registered before it can be shown by its name.
    addIcons({ warningOutline });
  }

  /**
   * Made anew at each call, so a phase or voltage changed in the configuration counts at once for
   * labels, rows and capture types.
   */
  protected wiring(): Wiring {
    return wiringOf(this.engine, this.section().side);
  }

  /** True for a moment while the engine makes the choices agree: the buttons are then made anew. */
  protected isRebuilt(): boolean {
    return this.engine[REBUILT[this.section().side]];
  }

  protected measureAs(captureType: string): void {
    this.engine[CAPTURE_TYPE[this.section().side]] = captureType;
    // The choice is stored right away and needs no submission.
    storeElectricalSettings(this.engine);
  }

  /**
   * The same wiring can give other rows when the capture is guided or the page is only for
   * viewing, and the fan is treated apart from the other two.
   */
  protected rows(): SectionRow[] {
    const meter = { isGuided: this.isGuided(), isViewing: this.vars.lumetra };
    return sectionRows(this.wiring(), meter, this.section().side === 'ahu');
  }

  protected lineOf(row: SectionRow): ElectricalLine {
    const [quantity, line] = row.split(' ');
    return this.section().lines.find((one) => one.quantity === quantity && one.line === Number(line))!;
  }

  protected marks() {
    return MARKS[this.section().side];
  }

  protected reading(line: ElectricalLine): ShownReading {
    return lineReading(line, this.engine, this.vars.lumetra);
  }

  protected step(line: ElectricalLine): ShownStep {
    // The current step comes from the guided capture that all sections share, so at most one line
    // in the fan and condensing unit sections has that number.
    return stepReading(line, this.engine, this.guided().step);
  }

  protected powerFactor(): ShownReading {
    return powerFactorReading(this.section(), this.engine, this.vars.lumetra);
  }

  protected power(): ShownReading {
    // Needs more than the other readings: the live power of the meter and the values of a finished
    // test may both take part in what is shown.
    return powerReading(this.section(), this.engine, this.meter(), {
      isViewing: this.vars.lumetra,
      saved: this.saved(),
    });
  }

  protected write(key: DataKey | undefined, value: number | null): void {
    // A row without a key has nothing to write to, so its entry is dropped.
    if (key) writeReading(this.section(), this.engine, key, value);
  }

  /** Also takes an entry during which the meter has begun to show a power: that one counts only once it is captured. */
  protected typePower(watts: number | null): void {
    const { power } = this.section();
    if (!isSet(this.engine.source[power])) this.write(power, watts);
  }

  // The iDVM550

  protected isCaptured(): boolean {
    // Goes by the mark beside the power and not by its value, which may just as well have been
    // typed.
    return !!this.engine.data[captureMark(this.section().power)];
  }

  protected canCapture(): boolean {
    // Stays true after a capture even when the meter shows nothing any more. A live power of 0 W
    // is not enough by itself, and the strip can't be captured at all.
    return this.section().side !== 'strip' && (!!this.meter().power || this.isCaptured());
  }

  protected capture(): void {
    // The strip would fall into the second branch and be taken for the condensing unit;
    // `canCapture` is false for it.
    if (this.section().side === 'ahu') this.meter().captureAHUMeasurements();
    else this.meter().captureCondenserMeasurements();
    // With the meter's choice of power: otherwise the next load would work the power out anew.
    storeElectricalSettings(this.engine);
  }

  protected clear(): void {
    if (this.section().side === 'ahu') this.engine.clearAHUMeasurements();
    else this.engine.clearCondenserMeasurements();
  }

  // The Testo 770

  protected hasPower(): boolean {
    // Asks for an entered value, wherever it came from.
    return isEntered(this.engine.data[this.section().power]);
  }

  protected testTesto770(): void {
    // Noted before the app is left, because the power comes back later by link and this field
    // holds the side for which it was requested.
    this.engine.activeElectricalCapture = this.section().side;
    void this.browser.outside(TESTO_770);
  }

  protected resetTesto770(): void {
    const { data, source } = this.engine;
    // With the source emptied as well, `typePower` accepts a typed value again.
    data[this.section().power] = source[this.section().power] = null;
  }
}
