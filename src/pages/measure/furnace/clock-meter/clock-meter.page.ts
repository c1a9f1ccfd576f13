/*
 * Lets the user time a gas meter dial and turns the result into notices, a target text and
 * permission to submit. The stopwatch and the calculation live in GasClock; the page writes the
 * user's choices to the equipment record and then asks the clock to recalculate. That order
 * matters, because the clock reads the same record through the profile getter. Opening the page
 * opens the clock and leaving it closes the clock, and submitting completes the 'gas' step only
 * while the clock allows it.
 */
import { Component, type OnDestroy, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { arrowDownCircle, arrowUpCircle, calculator, informationCircle, warningOutline } from 'ionicons/icons';
import type { Choice } from '../../../../components/entries/choices';
import { unitLabel } from '../../../../components/entries/unit-label';
import { InfoCard } from '../../../../components/frame/info-card';
import { PageHeader } from '../../../../components/frame/page-header';
import { SubmitFooter } from '../../../../components/frame/submit-footer';
import { Icon } from '../../../../components/icons/icon';
import { ChoiceRow } from '../../../../components/rows/choice-row';
import { RowLabel } from '../../../../components/rows/row-label';
import { ValueRow } from '../../../../components/rows/value-row';
import { adjustableManifold } from '../../../../providers/engine/targets/furnace-zones';
import { hasStage } from '../../../../providers/engine/state/heating-stage';
import type { EquipmentRecord } from '../../../../providers/global-vars/records';
import { GasRating, USUAL_INPUTS } from '../../../../providers/engine/formulas/gas-rating';
import { HeatingPage } from '../heating.page';
import { GasClock, type Verdict } from './gas-clock';
import { dialChoices } from './meter-dials';

const OUTSIDE = 'Re-Clock Meter. Calculated value is outside of permissible adjustable range.';
/**
 * The place belongs to the notice and may differ from the clock's targetPlace: an excessive input
 * is marked 'over', although the target pressure it leads to lies under the band.
 */
const NOTICES: Record<NonNullable<Verdict>, { text: string; icon: string; place: 'over' | 'under' }> = {
  excessive: {
    text: 'Indicated input is excessive. Make sure no other gas appliances are operating.',
    icon: 'warning-outline',
    place: 'over',
  },
  upsize: { text: `Upsize Orifice and ${OUTSIDE}`, icon: 'arrow-up-circle', place: 'over' },
  downsize: { text: `Downsize Orifice and ${OUTSIDE}`, icon: 'arrow-down-circle', place: 'under' },
};
const MISSING = {
  pressure: 'Measure the manifold pressure first. The target follows from it.',
  rating: 'Choose the rated input. The target follows from it.',
};

/**
 * Serves both as the choice in the list and as the value stored in gas_input_rated_selection, so a
 * changed text would no longer match records that already hold it.
 */
const CUSTOM = 'Custom';

/** Measures the gas input of a furnace at the meter, and tells the manifold pressure that it needs. */
@Component({
  selector: 'page-clock-meter',
  imports: [ChoiceRow, InfoCard, IonButton, IonContent, IonHeader, Icon, PageHeader, RowLabel, SubmitFooter, ValueRow],
  templateUrl: './clock-meter.html',
  styleUrl: './clock-meter.css',
})
export class VozModalSubpageClockMeterPage extends HeatingPage implements OnInit, OnDestroy {
  /**
   * The record is passed as a function, so the clock can ask for the current one instead of
   * holding on to the record from construction.
   */
  protected readonly clock = new GasClock(this.engine, () => this.profile);
  private readonly none: EquipmentRecord = {};

  protected readonly fuels = ['Natural Gas', 'Propane'];
  protected readonly unitLabel = unitLabel;
  protected readonly about =
    'To <b>Clock Meter</b>, find the gas meter and choose a dial to time 1 or 2 full revolutions. This will then ' +
    "automatically calculate the gas input based on the heat content of the system's fuel.";

  constructor() {
    super();
    // Ionicons registers these under their kebab-case names too, which is how NOTICES and notice()
    // refer to them.
    addIcons({ arrowDownCircle, arrowUpCircle, calculator, informationCircle, warningOutline });
  }

  /** Written quietly: what opening the page fills in is no change that must be sent. */
  ngOnInit(): void {
    const { vars } = this;
    const system = vars.projectOf()?.equipmentKey ?? '';
    vars.recordKeeper.records.changeQuietly(vars, 'equipment', system, () => this.clock.open());
  }

  ngOnDestroy(): void {
    this.clock.close();
  }

  protected get profile(): EquipmentRecord {
    return this.vars.equipmentOf() ?? this.none;
  }

  /** The clocked input is the high fire's. That of the low fire follows from its pressure. */
  protected get hasLowFire(): boolean {
    return hasStage(this.engine, '_low_fire');
  }

  protected dials(): Choice<string>[] {
    return dialChoices(this.vars.units.gas_meter_dial_units);
  }

  /**
   * A verdict goes before a missing value, and with neither the result is falsy, so there is no
   * notice. The hint for a missing value has a blank place, as it lies on neither side of the
   * band.
   */
  protected notice() {
    const { verdict, missing } = this.clock;
    if (verdict) return NOTICES[verdict];
    return missing && { text: MISSING[missing], icon: 'information-circle', place: '' };
  }

  protected targetText(): string {
    const { target, targetPlace } = this.clock;
    // A target outside the band is formatted as null, so its number isn't offered as a pressure to
    // set; the notice speaks for it instead.
    return this.engine.prettifyData(targetPlace === 'within' ? target : null, 'pressurestatic2');
  }

  protected chooseFuel(fuel: string): void {
    // The fuel has to be in the record before the default heat content is changed, and both before
    // the recalculation, or the input would be worked out with the previous fuel's heat.
    this.profile.fuel_type = fuel;
    this.clock.changeDefaultHeatContent();
    this.clock.recalculate();
  }

  protected chooseDial(dial: string): void {
    this.profile.dial = dial;
    this.clock.recalculate();
  }

  protected ratedInputs(): (string | Choice<string>)[] {
    return [CUSTOM, ...USUAL_INPUTS.map((value) => ({ value, text: this.engine.prettifyData(value, 'capacity') }))];
  }

  protected ratedInput() {
    return this.isCustom() ? CUSTOM : this.profile.gas_input_rated;
  }

  /** With "Custom" the last rated input stays, to be corrected. */
  protected chooseRatedInput(chosen: string): void {
    // The selection is stored for the usual inputs too, since isCustom() looks at nothing else and
    // would otherwise stay true after leaving "Custom".
    this.profile.gas_input_rated_selection = chosen;
    if (chosen === CUSTOM) return;
    this.rateInput(chosen);
    this.clock.recalculate();
  }

  /** The rated output follows, as in the system's own form. */
  protected rateInput(rated: number | string | null): void {
    this.profile.gas_input_rated = rated;
    // Only the record is edited here; the targets stay as they are until the clock recalculates,
    // as chooseRatedInput does next.
    new GasRating().edit(this.profile, 'input');
  }

  protected isCustom(): boolean {
    return this.profile.gas_input_rated_selection === CUSTOM;
  }

  /** At the very ends of the band only the button below offers it. */
  protected hasCheckMark(): boolean {
    const { canSubmit, target } = this.clock;
    const [least, most] = adjustableManifold(this.profile);
    // An undefined target passes as well, because a boiler without a manifold pressure to set can
    // still be submitted. Both comparisons are strict: in a band from 3.2 to 3.8, a target of
    // exactly 3.2 gets no check mark.
    return canSubmit && (target === undefined || (target > least && target < most));
  }

  async submit(): Promise<void> {
    // The tap also ends an entry, which may have changed the target.
    if (this.clock.canSubmit) await this.complete('gas');
  }
}
