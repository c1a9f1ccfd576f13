/*
 * Chooses the efficiency of the system under test, as a band of a scale or as the user's own
 * condenser difference. The base class supplies the list and the field, and this class connects
 * them to the engine. A choice first sets the engine's scale, then closes the page with a result;
 * when the page was pushed, a callback also activates the choice in the engine.
 */
import { Component, type OnInit } from '@angular/core';
import { finishChoice } from '../shared/finish-choice';
import { clearBenchmark } from './clear-benchmark';
import { keepCustomDifference } from './condenser-target';
import { EFFICIENCY_PARTS, EfficiencyPicker } from './efficiency-picker';

interface Chosen {
  efficiency_seasonal?: string;
  custom_selected_efficiency?: 'Custom';
  /** °F */
  efficiency_seasonal_custom?: number;
}

/** How efficient the system under test is, which says how far its condenser runs above the outdoor air. */
@Component({
  selector: 'page-efficiency',
  imports: EFFICIENCY_PARTS,
  templateUrl: './efficiency-picker.html',
})
export class VozModalSubpageEfficiencyPage extends EfficiencyPicker implements OnInit {
  private readonly ending = finishChoice();

  override ngOnInit(): void {
    // The scale and the field are set before the base class runs, because it builds the rows from
    // the scale it finds.
    this.seerType = this.engine.seerType || this.seerType;
    this.showTarget(this.engine.targets.temperature_difference_condenser);
    super.ngOnInit();
  }

  protected get projectSelected(): string | undefined {
    return this.vars.activeProject;
  }

  protected get system() {
    return this.engine;
  }

  protected get showsScales(): boolean {
    // A benchmarked system shows the scales as well, unless its scale is "Benchmark" itself.
    return !this.benchmarked || this.seerType !== 'Benchmark';
  }

  async choose(band: string): Promise<void> {
    this.engine.seerType = this.seerType;
    await this.closeModal('save', { efficiency_seasonal: band });
  }

  async setCustom(): Promise<void> {
    // An entry that is no number gives undefined here. The page still closes, but the difference
    // then defaults to 0 and no band is set, so nothing is activated.
    const ctoa = keepCustomDifference(this.engine, this.vars, this.customValue);
    this.engine.seerType = this.seerType;
    await this.closeModal('save', { custom_selected_efficiency: 'Custom', efficiency_seasonal_custom: ctoa });
  }

  /** The opener of a modal applies the choice itself. */
  async closeModal(action: 'cancel' | 'save' = 'cancel', chosen: Chosen = {}): Promise<void> {
    const { engine, isPushed } = this;
    const { efficiency_seasonal: band, efficiency_seasonal_custom: ctoa = 0 } = chosen;
    const apply = () => {
      if (ctoa > 0) engine.makeSEERActive('Custom', false, ctoa);
      else if (band) engine.makeSEERActive(band, false);
    };
    await this.ending.finish({ result: chosen, apply: isPushed && action === 'save' ? apply : undefined });
  }

  clearBenchmark(): void {
    // The benchmark has to go first: the rows of the list stay empty for the active system as long
    // as it counts as benchmarked.
    clearBenchmark(this.engine, this.vars, 'Standard');
    this.showCleared('Standard');
  }
}
