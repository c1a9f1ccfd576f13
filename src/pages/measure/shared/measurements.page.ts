import { Directive, inject, type OnInit } from '@angular/core';
import { isEnergyStarType } from '../../../providers/global-vars/project-types';
import type { TestHalf } from '../../../providers/global-vars/fields/program-tasks';
import { FieldRules } from '../../../providers/project-template/field-rules';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { SubmittedGroup } from '../../../providers/engine/state/taken-off';
import type { Data } from '../../../providers/engine/state/families';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { leaveFurnace } from '../../../providers/project-template/start/change-mode';
import { submitMeasurements, type CrucialReading } from './submit-measurements';

/** A page with typed readings of one half of a test: how it opens, closes and submits. */
@Directive()
export abstract class MeasurementsPage implements OnInit, PageHooks {
  preTest?: boolean;
  type?: string;
  /** The part of a project's checklist that the readings belong to. */
  testSection?: string;

  readonly engine = inject(RAVAzedavo);
  readonly vars = inject(GlobalVars);
  protected readonly navigation = inject(Navigation);
  protected readonly dialogs = inject(Dialogs);
  private readonly rules = inject(FieldRules);

  private submitting = false;
  /** The engine's readings when the page began. */
  private readings?: Data;

  protected abstract readonly group: SubmittedGroup;
  protected abstract readonly about: string;
  protected abstract open(): void;
  protected abstract crucialReadings(): CrucialReading[];

  ngOnInit(): void {
    this.begin();
  }

  /**
   * While the page stays open in its tab, another mode may be chosen on the measuring screen, which begins new
   * readings.
   */
  pageShown(): void {
    if (this.testSection) leaveFurnace(this.engine, this.vars);
    if (this.readings !== this.engine.data) this.begin();
  }

  private begin(): void {
    this.open();
    this.readings = this.engine.data;
  }

  /** The checklist asks more than other programs do. */
  protected get energyStar(): boolean {
    return this.vars.mode === 'energystar' || isEnergyStarType(this.vars.projectOf()?.specialProjectType);
  }

  get section(): TestHalf {
    return this.testSection === 'ac_system_test_out' ? 'test_out' : 'test_in';
  }

  async closeModal(): Promise<void> {
    this.engine.setProjectFromActive();
    await this.navigation.leave();
  }

  async submit(): Promise<void> {
    if (this.submitting) return;
    this.submitting = true;
    try {
      const { engine, vars, dialogs, rules } = this;
      const crucial = () => this.crucialReadings();
      if (await submitMeasurements({ engine, vars, dialogs, rules }, this.section, crucial, this.group))
        await this.navigation.leave();
    } finally {
      this.submitting = false;
    }
  }
}
