import { Directive, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { flash } from 'ionicons/icons';
import { InfoCard } from '../../../components/frame/info-card';
import { PickerPage } from '../../../components/rows/picker-page';
import { SubmitFooter } from '../../../components/frame/submit-footer';
import type { ListedChoice } from '../../../components/rows/choice-list';
import { SegmentRow } from '../../../components/rows/segment-row';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { hasReading, type Loose } from '../../../providers/engine/formulas/presence';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { benchmarkedRating } from '../../../providers/engine/units/energy-ratings';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { SYSTEM_INFORMATION } from '../shared/system-information-text';
import { bandOptions, SEER_TYPES } from './bands';

/** What the template of these pages is built from. */
export const EFFICIENCY_PARTS = [InfoCard, IonButton, PickerPage, SegmentRow, SubmitFooter];

/**
 * A page on which a system's seasonal efficiency is chosen, or its own condenser difference entered. A system with a
 * benchmark shows that instead, until it is cleared.
 */
@Directive()
export abstract class EfficiencyPicker implements OnInit {
  protected readonly vars = inject(GlobalVars);
  protected readonly engine = inject(RAVAzedavo);
  private readonly dialogs = inject(Dialogs);

  currentValue?: string;
  isPushed = false;

  seerType = 'Standard';
  /** The user's own difference as it stands in the field, in his unit. It counts when it is submitted. */
  customValue = '';
  benchmarkValue?: EquipmentRecord['efficiency_seasonal_ctoa'];
  protected readonly about: string = SYSTEM_INFORMATION;

  protected readonly seerTypes = SEER_TYPES;
  protected options: ListedChoice[] = [];

  constructor() {
    addIcons({ flash });
  }

  /** The project whose system it is. */
  protected abstract get projectSelected(): string | undefined;
  /** Where the system's efficiency is kept. */
  protected abstract get system(): { efficiency_seasonal?: Loose; efficiency_seasonal_benchmark?: Loose } | undefined;
  protected abstract get showsScales(): boolean;

  abstract choose(band: string): Promise<void>;
  abstract setCustom(): Promise<void>;
  abstract closeModal(): Promise<void>;
  abstract clearBenchmark(): void;

  ngOnInit(): void {
    if (this.benchmarked) this.benchmarkValue = this.vars.equipmentOf(this.projectSelected)?.efficiency_seasonal_ctoa;
    this.showScale(this.seerType);
  }

  protected get benchmarked(): boolean {
    return this.vars.isBenchmarked(this.projectSelected);
  }

  protected get active(): boolean {
    return this.projectSelected === this.vars.activeProject;
  }

  protected get choosable(): boolean {
    return !this.active || !this.benchmarked;
  }

  protected get title(): string {
    const unit = this.vars.units.energy_ratings_units;
    return this.benchmarked ? `Benchmark CTOA/Approx. ${unit}` : `Choose ${unit}/CTOA`;
  }

  protected get benchmark(): { label: string; value: Loose }[] {
    const { system, engine, vars } = this;
    const rating = benchmarkedRating(system?.efficiency_seasonal_benchmark, system?.efficiency_seasonal);
    return [
      { label: 'Benchmark CTOA:', value: engine.prettifyData(this.benchmarkValue, 'temperature_differential') },
      { label: `Approx. ${vars.units.energy_ratings_units}:`, value: engine.prettifyData(rating, 'energy_ratings1') },
    ];
  }

  /** The browser gives an empty text for what is no number, such as "10-12". */
  protected async submitCustom({ validity }: HTMLInputElement): Promise<void> {
    if (validity.badInput) await this.dialogs.tell('Invalid entry', 'Please try again', 'Dismiss', { in: 'message' });
    else await this.setCustom();
  }

  protected showTarget(difference: Loose): void {
    if (hasReading(difference))
      this.customValue = this.engine.prettifyData(difference, 'temperature_differential1', true);
  }

  showScale(seerType: string): void {
    this.seerType = seerType;
    this.options = this.choosable ? bandOptions(this.engine, seerType, this.vars.mode === 'Refrigeration') : [];
  }

  /** Leaves the system with the usual band, as the list then shows. */
  protected showCleared(seerType: string): void {
    this.currentValue = '13-16';
    this.showScale(seerType);
  }
}
