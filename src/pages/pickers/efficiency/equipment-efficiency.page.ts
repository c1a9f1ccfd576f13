/*
 * Chooses the efficiency of a recorded system and writes it to that record. A band and a custom
 * entry both end in one save method, which adds the scale on show and leaves the rest to the
 * shared record function. The condenser target is stored along with the choice, so the record's
 * rating and its target move together.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { hasReading } from '../../../providers/engine/formulas/presence';
import { condenserDifference } from '../../../providers/engine/units/energy-ratings';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { Navigation } from '../../../providers/navigation/navigation';
import { recordChoice } from '../shared/record-choice';
import { clearBenchmark } from './clear-benchmark';
import { EFFICIENCY_PARTS, EfficiencyPicker } from './efficiency-picker';

/** How efficient a recorded system is, which says how far its condenser runs above the outdoor air. */
@Component({
  selector: 'page-equipment-efficiency',
  imports: EFFICIENCY_PARTS,
  templateUrl: './efficiency-picker.html',
})
export class EquipmentEfficiencyPage extends EfficiencyPicker implements OnInit {
  private readonly navigation = inject(Navigation);
  private readonly finish = recordChoice();

  override isPushed = true;
  project?: string;

  override ngOnInit(): void {
    const recorded = this.system?.seerType;
    // Without a recorded scale the default of the base class, "Standard", remains.
    if (typeof recorded === 'string' && recorded) this.seerType = recorded;
    // The field is filled for a custom difference alone; with a band, the target comes from the
    // band and not from the user.
    if (this.seerType === 'Custom') this.showTarget(this.system?.targets?.temperature_difference_condenser);
    super.ngOnInit();
  }

  protected get projectSelected(): string | undefined {
    return this.project ?? this.vars.activeProject;
  }

  protected get system(): EquipmentRecord | undefined {
    return this.vars.equipmentOf(this.projectSelected);
  }

  protected get showsScales(): boolean {
    return !this.benchmarked;
  }

  protected override get benchmark() {
    // Puts the approximate rating before the CTOA. The base getter builds a new array at each
    // call, so reversing it in place affects nobody else.
    return super.benchmark.reverse();
  }

  async choose(band: string): Promise<void> {
    const ctoa = condenserDifference(band);
    await this.save({
      efficiency_seasonal: band,
      ...(ctoa !== undefined && { targets: { ...this.system?.targets, temperature_difference_condenser: ctoa } }),
    });
  }

  /** An entry that is no number changes nothing, and the page stays. */
  async setCustom(): Promise<void> {
    // The entry is in the user's unit and the record keeps °F, so 10 entered in °C is stored as
    // 18.
    const ctoa = this.engine.convertData(this.customValue, 'temperature_differential');
    if (!hasReading(ctoa)) return;
    await this.save({
      efficiency_seasonal: 'Custom',
      efficiency_seasonal_custom: Number(ctoa),
      targets: { ...this.system?.targets, temperature_difference_condenser: Number(ctoa) },
    });
  }

  private async save(changes: EquipmentRecord): Promise<void> {
    // The scale is spread last and is the one on show, which may differ from the recorded one
    // until this save.
    await this.finish(this.system, { ...changes, seerType: this.seerType });
  }

  async closeModal(): Promise<void> {
    await this.navigation.pop();
  }

  clearBenchmark(): void {
    clearBenchmark(this.engine, this.vars, 'Custom');
    // Read after the clearing, so that the field shows the restored target and not the benchmark's
    // measured one.
    this.showTarget(this.engine.targets.temperature_difference_condenser);
    this.showCleared('Custom');
  }
}
