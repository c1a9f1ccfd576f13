import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { flash } from 'ionicons/icons';
import { InfoCard } from '../../../components/frame/info-card';
import { PickerPage, type PickerOption } from '../../../components/frame/picker-page';
import { SubmitFooter } from '../../../components/frame/submit-footer';
import { SegmentRow } from '../../../components/rows/segment-row';
import { ValueRow } from '../../../components/rows/value-row';
import { hasReading } from '../../../providers/engine/calculations/presence';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { Equipment } from '../../../providers/global-vars/records';
import { finishChoice } from '../metering-device/finish-choice';
import { INFO_DELAY, SYSTEM_INFORMATION } from '../metering-device/system-information-text';
import { bandOptions, SEER_TYPES } from './bands';
import { clearBenchmark } from './clear-benchmark';
import { keepCustomDifference } from './custom-difference';

interface Chosen {
  efficiency_seasonal?: string;
  custom_selected_efficiency?: 'Custom';
  /** °F */
  efficiency_seasonal_custom?: number;
}

/** How efficient the system under test is, which says how far its condenser runs above the outdoor air. */
@Component({
  selector: 'page-efficiency',
  imports: [InfoCard, IonButton, PickerPage, SegmentRow, SubmitFooter, ValueRow],
  templateUrl: './efficiency.page.html',
})
export class VozModalSubpageEfficiencyPage implements OnInit, OnDestroy {
  protected readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly ending = finishChoice();

  currentValue?: string;
  isPushed = false;

  seerType = this.engine.seerType || 'Standard';
  /** The user's own difference as it stands in the field, in his unit. */
  customValue = '';
  benchmarkValue?: Equipment['efficiency_seasonal_ctoa'];
  readonly activeInfo = { description: '' };

  protected readonly seerTypes = SEER_TYPES;
  protected options: PickerOption[] = [];
  private cleared = false;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    addIcons({ flash });
  }

  ngOnInit(): void {
    const target = this.engine.targets.temperature_difference_condenser;
    if (hasReading(target)) this.customValue = this.engine.prettifyData(target, 'temperature_differential1', true);
    if (this.benchmarked) this.benchmarkValue = this.vars.equipmentOf()?.efficiency_seasonal_ctoa;
    this.showScale(this.seerType);
    this.timer = setTimeout(() => this.changeModalView(), INFO_DELAY);
  }

  ngOnDestroy(): void {
    clearTimeout(this.timer);
  }

  /** Ends for this page when the benchmark is cleared, though its history stays: a band must be chosen anew. */
  protected get benchmarked(): boolean {
    const { activeProject } = this.vars;
    return !this.cleared && Boolean(activeProject) && this.vars.isBenchmarked(activeProject);
  }

  protected get title(): string {
    const unit = this.vars.units.energy_ratings_units;
    return this.benchmarked ? `Benchmark CTOA/Approx. ${unit}` : `Choose ${unit}/CTOA`;
  }

  protected get approximate(): string {
    const { efficiency_seasonal_benchmark, efficiency_seasonal } = this.engine;
    return this.engine.prettifyData(efficiency_seasonal_benchmark || efficiency_seasonal, 'energy_ratings1');
  }

  showScale(seerType: string): void {
    this.seerType = seerType;
    this.options = this.benchmarked ? [] : bandOptions(this.engine, seerType, this.vars.mode === 'Refrigeration');
  }

  async choose(band: string): Promise<void> {
    this.engine.seerType = this.seerType;
    await this.closeModal('save', { efficiency_seasonal: band });
  }

  async setCustom(): Promise<void> {
    const ctoa = keepCustomDifference(this.engine, this.vars, this.customValue);
    this.engine.seerType = this.seerType;
    await this.closeModal('save', { custom_selected_efficiency: 'Custom', efficiency_seasonal_custom: ctoa });
  }

  /** The opener of a modal applies the choice itself. */
  async closeModal(action: 'cancel' | 'save', chosen: Chosen = {}): Promise<void> {
    const { engine, isPushed } = this;
    const { efficiency_seasonal: band, efficiency_seasonal_custom: ctoa = 0 } = chosen;
    const apply = () => {
      if (ctoa > 0) engine.makeSEERActive('Custom', false, ctoa);
      else if (band) engine.makeSEERActive(band, false);
    };
    await this.ending.finish({ isPushed, result: chosen, apply: isPushed && action === 'save' ? apply : undefined });
  }

  clearBenchmark(): void {
    const { engine } = this;
    clearBenchmark(engine, this.vars);
    this.cleared = true;
    engine.seerType = 'Standard';
    this.showScale('Standard');
    engine.makeAirflowActive('400', false);
    engine.makeSEERActive('13-16', false);
    setTimeout(() => {
      engine.runCalculations();
      engine.updatePoints();
    });
  }

  changeModalView(): void {
    this.activeInfo.description = SYSTEM_INFORMATION;
  }
}
