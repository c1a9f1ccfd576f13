import { Directive, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { APP_LIFECYCLE } from '../../platform/tokens';
import { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { takeEntries } from '../../providers/engine/equipment/active-system';
import { followInOtherProjects } from '../../providers/engine/equipment/other-projects';
import { noteTargets } from '../../providers/engine/saved-tests/entered-targets';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import type { PageHooks } from '../../providers/navigation/navigation';
import { GasClock } from '../measure/furnace/clock-meter/gas-clock';

/**
 * A form about a system. What has been entered counts as soon as the form is out of sight, submitted or not: the engine
 * writes its own idea of the system into the record with the next measurement.
 */
@Directive()
export abstract class SystemFormPage implements PageHooks {
  protected readonly vars = inject(GlobalVars);
  protected readonly engine = inject(RAVAzedavo);
  /** Navigation parameter: the project's key. */
  project = '';
  /** What the record said when it was last looked at. */
  private known?: string;
  private entered?: ReturnType<typeof noteTargets>;

  constructor() {
    // The app may never come back.
    inject(APP_LIFECYCLE)
      .paused.pipe(takeUntilDestroyed())
      .subscribe(() => this.pageHidden());
  }

  pageShown(): void {
    // A page above this one stores what is chosen there at once.
    if (this.known) return this.pageHidden();
    this.known = this.system();
    this.entered = noteTargets(this.vars, this.project);
  }

  pageHidden(): void {
    const { engine, known, project, vars } = this;
    const { equipmentKey = '' } = vars.projects[project] ?? {};
    this.known = this.system();
    if (this.known === known) return;
    const entered = this.entered?.();
    void followInOtherProjects(engine, equipmentKey, entered);
    // The active project may have the same system, though the form was opened for another project.
    if (vars.projectOf()?.equipmentKey !== equipmentKey) return;
    takeEntries(engine, entered);
    new GasClock(engine, () => vars.equipmentOf() ?? {}).recalculate();
  }

  private system(): string {
    return JSON.stringify(this.vars.equipmentOf(this.project));
  }
}
