/*
 * Lets the user choose units, turn switches, load demo data and, by hidden taps, pick the update
 * channel. Units are edited in a copy and reach the engine and the global variables just when the
 * page closes with "save". The switches act on the global variables directly and then read their
 * own state back from there. Demo data is handed over as a name in the global variables while the
 * page closes.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { analytics, closeCircleOutline, flame, refresh, snow } from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { SectionHead } from '../../../components/frame/section-head';
import { Icon } from '../../../components/icons/icon';
import { addOwnIcons } from '../../../components/icons/own-icons';
import { ChoiceRow } from '../../../components/rows/choice-row';
import { SwitchRow } from '../../../components/rows/switch-row';
import { KEY_VALUE_STORE } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { applyUnits, switchSeaLevel } from './apply-settings';
import { CLAMP_METER } from './meter-mode';
import { DEMO_ROWS } from './demo-rows';
import { AIR_MOISTURE, UNIT_ROWS, type UnitRow } from './unit-rows';
import { askForChannel } from './update-channel';

/** So many taps in a row on the heading of the switches open the choice of the update channel. */
const HIDDEN_TAPS = 7;

/** Units count once they are saved; everything else at once. */
@Component({
  selector: 'page-settings',
  imports: [IonHeader, IonContent, Icon, IonIcon, IonButton, PageHeader, SectionHead, ChoiceRow, SwitchRow],
  templateUrl: './settings.page.html',
  styleUrl: './settings.page.css',
  host: { '(click)': 'countTaps($event)' },
})
export class VOZSettingsPage implements OnInit {
  protected readonly vars = inject(GlobalVars);
  private readonly meter = inject(CLAMP_METER);
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly store = inject(KEY_VALUE_STORE);

  touchIndicators = false;
  screenAwake = false;
  seaLevel = false;

  /**
   * A copy, so that closing without saving leaves the units in use as they were. It needs the
   * variables injected above, as fields are set in their written order.
   */
  protected readonly units = { ...this.vars.units };
  protected readonly airMoisture = AIR_MOISTURE;
  protected readonly demoRows = DEMO_ROWS;
  private taps = 0;

  constructor() {
    addOwnIcons();
    addIcons({ analytics, closeCircleOutline, flame, refresh, snow });
  }

  ngOnInit(): void {
    // Whatever stands in the three fields when the page starts, undefined included, becomes a
    // plain true or false for the switches.
    this.touchIndicators = Boolean(this.touchIndicators);
    this.screenAwake = Boolean(this.screenAwake);
    this.seaLevel = Boolean(this.seaLevel);
  }

  /**
   * Rows without a meter mode are offered in any case, the others just while the clamp meter is in
   * that mode. The mode may come as text, so "2" counts as 2; null becomes 0 and undefined NaN,
   * which match none of the bound rows.
   */
  protected get rows(): UnitRow[] {
    return UNIT_ROWS.filter(({ meterMode }) => !meterMode || meterMode === Number(this.meter.mode));
  }

  /**
   * Changes the page's copy alone; the engine hears of it when the page is saved.
   */
  protected choose({ field }: UnitRow, unit: string): void {
    Object.assign(this.units, { [field]: unit });
  }

  async closeModal(action?: string): Promise<void> {
    const save = action === 'save';
    // Applied before the closing, so that whoever waits for the page to close finds the new units
    // in place. Any other action drops the copy.
    if (save) applyUnits(this.engine, this.vars, this.units);
    await this.navigation.closeModal(save ? {} : false);
  }

  /** The measuring screen looks for the set's name as soon as this page has closed. */
  changeVOZInputData(set: string): void {
    // Not awaited: the name is set in the same turn, before code that waits for the closing can go
    // on.
    void this.closeModal();
    this.vars.toolboxData = set;
  }

  turnOnSeaLevel(): void {
    switchSeaLevel(this.engine, this.vars);
    // Taken from the variables after the switching, so the switch shows what is in force.
    this.seaLevel = Boolean(this.vars.seaLevel);
  }

  turnOnIndicators(): void {
    // Turns the stored value around, not the page's field, which is then brought in line.
    this.vars.setTouchIndicators(!this.vars.touchIndicators);
    this.touchIndicators = Boolean(this.vars.touchIndicators);
  }

  turnOnScreenAwake(): void {
    this.vars.setScreenAwake(!this.vars.screenAwake);
    this.screenAwake = Boolean(this.vars.screenAwake);
  }

  async resetAlerts(): Promise<void> {
    // Has to be cleared before the saving, which is given no values and so relies on what the
    // variables hold.
    this.vars.popups_do_not_show.high_glide_refrigerant_popup = false;
    this.vars.savePopupSettings();
    await this.dialogs.tell('Reset Alerts', 'All alerts have been reset.', 'Dismiss');
  }

  /**
   * Hears every click that reaches the page. One outside the options sets the count back to 0, so
   * six taps there, one elsewhere and one more there count as 1.
   */
  protected async countTaps({ target }: Event): Promise<void> {
    this.taps = (target as Element).closest('.options') ? this.taps + 1 : 0;
    if (this.taps < HIDDEN_TAPS) return;
    // Set back before the question opens, so that an eighth tap starts a new count instead of
    // asking again.
    this.taps = 0;
    await askForChannel(this.store, this.dialogs);
  }
}
