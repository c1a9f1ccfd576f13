import { Directive, inject } from '@angular/core';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isFirstTestSaved } from '../../../providers/engine/saved-tests/test-in-hand';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import type { TestHalf } from '../../../providers/global-vars/fields/program-tasks';

type HeatingGroup = 'ambient' | 'temperature' | 'pressure' | 'electrical_gas' | 'combustion' | 'gas';

/** A page with one group of a furnace's readings. They go straight into the engine, however the page is left. */
@Directive()
export abstract class HeatingPage implements PageHooks {
  /** The part of a project's checklist that the readings belong to. */
  testSection?: string;

  protected readonly engine = inject(RAVAzedavo);
  protected readonly vars = inject(GlobalVars);
  protected readonly navigation = inject(Navigation);

  pageShown(): void {
    if (this.testSection && isFirstTestSaved(this.engine, this.section)) void this.navigation.pop();
  }

  get section(): TestHalf {
    return this.testSection === 'gas_furnace_system_test_out' ? 'test_out' : 'test_in';
  }

  /** Notes in the project that the group has been measured, and leaves. */
  protected async complete(group?: HeatingGroup): Promise<void> {
    const project = this.vars.projectOf();
    if (group && project) {
      project[`${this.section}_${group}_measurements_completed`] = true;
      this.engine.keepFurnaceReadings(this.testSection ? this.section : undefined, `${group}_measurements`);
      this.engine.validateTuneUpData();
      void this.vars.storeProjectStructure();
    }
    await this.navigation.leave();
  }
}
