/*
 * Connects the duct leakage screen to a DuctTest, which holds the rules and works on the engine's
 * record. Opening the page loads the stored test; destroying it calls close, which takes back a
 * corrected furnace output that was only looked at. The handlers change the record first and then
 * call the method that saves or recalculates, so their order matters. A manometer reading is
 * merely displayed while it is live and enters the record only when it is captured.
 */
import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { checkmarkCircle, closeCircle, warningOutline } from 'ionicons/icons';
import { finishEntry } from '../../../../components/entries/finish-entry';
import { PageHeader } from '../../../../components/frame/page-header';
import { SectionHead } from '../../../../components/frame/section-head';
import { SubmitFooter } from '../../../../components/frame/submit-footer';
import { Icon } from '../../../../components/icons/icon';
import { ChoiceRow } from '../../../../components/rows/choice-row';
import { RowLabel } from '../../../../components/rows/row-label';
import { SegmentRow } from '../../../../components/rows/segment-row';
import { SourceBadge } from '../../../../components/rows/source-badge';
import { TickRow } from '../../../../components/rows/tick-row';
import { ValueRow } from '../../../../components/rows/value-row';
import { isEntered, type Loose } from '../../../../providers/engine/formulas/presence';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { TECConnect } from '../../../../providers/instruments/meters/manometer/dg1000-connect';
import { Navigation } from '../../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../../providers/project-template/project-template.provider';
import { DuctTest } from './duct-test';

/** Tells whether a system's ducts leak no more than the energy code allows. */
@Component({
  selector: 'page-duct-test',
  imports: [
    ChoiceRow,
    IonButton,
    IonContent,
    IonHeader,
    Icon,
    PageHeader,
    RowLabel,
    SectionHead,
    SegmentRow,
    SourceBadge,
    SubmitFooter,
    TickRow,
    ValueRow,
  ],
  templateUrl: './duct-test.html',
  styleUrl: './duct-test.css',
})
export class VozModalSubpageDuctTestPage implements OnDestroy, OnInit {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly manometer = inject(TECConnect);
  private readonly navigation = inject(Navigation);
  /**
   * Field initializers run from top to bottom, so engine and manometer must stay above this one.
   * The `inject` calls work here because the initializers run in Angular's injection context.
   */
  protected readonly test = new DuctTest({
    engine: this.engine,
    vars: inject(GlobalVars),
    manometer: this.manometer,
    template: inject(PROJECT_TEMPLATE),
  });

  protected readonly LOCATIONS = ['Attic', 'Crawlspace', 'Outside', 'Conditioned'];
  protected readonly R_VALUES = ['R-2.1', 'R-4.2', 'R-6.0', 'R-8.0'];
  protected readonly TYPES = [
    { value: 'cooling', text: 'Cooling' },
    { value: 'heating', text: 'Heating' },
    { value: 'airflow', text: 'Airflow' },
  ];

  constructor() {
    addIcons({ checkmarkCircle, closeCircle, warningOutline });
  }

  ngOnInit(): void {
    this.test.open();
  }

  /**
   * Does nothing once something was saved, since saveDuctTest drops the undo step.
   */
  ngOnDestroy(): void {
    this.test.close();
  }

  /**
   * Both fields are saved without a new calculation: the limit and the verdict stay as they are.
   */
  protected keep(field: 'location' | 'r_value', value: string): void {
    this.test.record[field] = value;
    this.test.saveDuctTest();
  }

  /**
   * The type must be in the record before changeDuctTestType, which hands that record to
   * setDuctLimit, then settles the verdict and saves.
   */
  protected chooseType(type: string): void {
    finishEntry();
    this.test.record.duct_test_type = type;
    this.test.changeDuctTestType();
  }

  /** What was captured, or else what the manometer tells at the moment. */
  protected measured(): { label: string; unit: string; value: Loose; isLive: boolean }[] {
    const { record, isCaptured, isMeasuring } = this.test;
    const { channel_a_value: pressure, channel_b_value: flow, channel_a_units, channel_b_units } = this.manometer;
    // A capture wins over the live reading: with 95 captured and 110 on the channel, the value is
    // 95. Without a capture the row shows the live number, or null while the manometer is not
    // measuring the flow at 25 Pa.
    const row = (label: string, unit: string, stored: Loose, live: number | null) => {
      const isLive = isMeasuring && isEntered(live);
      return { label, unit, isLive, value: isCaptured ? stored : isLive ? live : null };
    };
    return [
      row('Pressure Differential', channel_a_units, record.tested_pressure_differential, pressure),
      row('Duct Leakage', channel_b_units, record.tested_cfm, flow),
    ];
  }

  protected act(): void {
    finishEntry();
    // Asked after finishEntry, at the moment of the press. A stored leakage means reset, even
    // while the manometer is measuring.
    if (this.test.action === 'capture') this.test.saveAndCalculateDuctTest();
    else this.test.resetAndCalculateDuctTest();
  }

  protected async save(): Promise<void> {
    // Saving also drops the undo step, so close has nothing to take back afterwards.
    this.test.takeSnapshot();
    await this.navigation.leave();
  }
}
