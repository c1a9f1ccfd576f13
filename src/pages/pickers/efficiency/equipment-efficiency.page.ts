import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { flash } from 'ionicons/icons';
import { PickerPage, type PickerOption } from '../../../components/frame/picker-page';
import { SubmitFooter } from '../../../components/frame/submit-footer';
import { SegmentRow } from '../../../components/rows/segment-row';
import { ValueRow } from '../../../components/rows/value-row';
import { hasReading } from '../../../providers/engine/calculations/presence';
import { condenserDifference } from '../../../providers/engine/display/energy-ratings';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { Equipment } from '../../../providers/global-vars/records';
import { Navigation } from '../../../providers/navigation/navigation';
import { bandOptions, SEER_TYPES } from './bands';
import { clearBenchmark } from './clear-benchmark';

/** How efficient a recorded system is, which says how far its condenser runs above the outdoor air. */
@Component({
  selector: 'page-equipment-efficiency',
  imports: [IonButton, PickerPage, SegmentRow, SubmitFooter, ValueRow],
  templateUrl: './equipment-efficiency.page.html',
})
export class EquipmentEfficiencyPage implements OnInit {
  protected readonly vars = inject(GlobalVars);
  protected readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);

  project?: string;
  currentValue?: string;

  projectSelected = '';
  seerType = 'Standard';
  /** The user's own difference as it stands in the field, in his unit. */
  customValue = '';
  benchmarkValue?: Equipment['efficiency_seasonal_ctoa'];

  protected readonly seerTypes = SEER_TYPES;
  protected options: PickerOption[] = [];
  private cleared = false;
  private closed = false;

  constructor() {
    addIcons({ flash });
  }

  ngOnInit(): void {
    this.projectSelected = this.project ?? this.vars.activeProject ?? '';
    const record = this.record;
    const recorded = record?.['seerType'];
    this.showScale(typeof recorded === 'string' && recorded ? recorded : this.seerType);
    const target = record?.targets?.['temperature_difference_condenser'];
    if (this.seerType === 'Custom' && hasReading(target))
      this.customValue = this.engine.prettifyData(target, 'temperature_differential1', true);
    if (this.benchmarked) this.benchmarkValue = record?.efficiency_seasonal_ctoa;
  }

  private get record(): Equipment | undefined {
    return this.vars.equipmentOf(this.projectSelected);
  }

  /** Ends for this page when the benchmark is cleared, though its history stays: a band must be chosen anew. */
  protected get benchmarked(): boolean {
    return !this.cleared && this.vars.isBenchmarked(this.projectSelected);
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

  protected get approximate(): string {
    const record = this.record;
    return this.engine.prettifyData(
      record?.efficiency_seasonal_benchmark || record?.efficiency_seasonal,
      'energy_ratings1',
    );
  }

  showScale(seerType: string): void {
    this.seerType = seerType;
    this.options = this.choosable ? bandOptions(this.engine, seerType, this.vars.mode === 'Refrigeration') : [];
  }

  async choose(band: string): Promise<void> {
    // A system with a benchmark in its history takes its difference from the record, not from the band.
    const ctoa = this.vars.isBenchmarked(this.projectSelected) ? condenserDifference(band) : undefined;
    await this.save({
      efficiency_seasonal: band,
      ...(ctoa !== undefined && { targets: { ...this.record?.targets, temperature_difference_condenser: ctoa } }),
    });
  }

  /** An entry that is no number changes nothing, and the page stays. */
  async submit(): Promise<void> {
    const ctoa = this.engine.convertData(this.customValue, 'temperature_differential');
    if (!hasReading(ctoa)) return;
    await this.save({
      efficiency_seasonal: 'Custom',
      efficiency_seasonal_custom: Number(ctoa),
      targets: { ...this.record?.targets, temperature_difference_condenser: Number(ctoa) },
    });
  }

  private async save(changes: Equipment): Promise<void> {
    const record = this.record;
    if (!record || this.closed) return;
    this.closed = true;
    Object.assign(record, changes, { seerType: this.seerType });
    void this.vars.storeProjectStructure();
    await this.navigation.pop();
  }

  clearBenchmark(): void {
    clearBenchmark(this.engine, this.vars);
    this.cleared = true;
    this.engine.seerType = 'Custom';
    this.showScale('Custom');
  }
}
