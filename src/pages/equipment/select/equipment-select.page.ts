/*
 * Lists the saved systems and links the chosen or newly added one to a project. Both ways run
 * through leaveFor, which first lets leaveUnit settle what becomes of the present unit's work and
 * changes the link only if the technician didn't cancel. A project of the quick tests gets a copy
 * of a chosen system instead of the system itself.
 */
import { Component, ElementRef, inject } from '@angular/core';
import { linkRecord } from '../../../components/map/link-record';
import { RecordSelect, recordSelection } from '../../../components/map/record-select';
import type { SelectTable } from '../../../components/map/record-selection';
import { skipOnWayBack } from '../../../components/map/skip-on-way-back';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { renewSystem } from '../../../providers/global-vars/quick-tests/renewed-system';
import { STAGING, TEMP, type EquipmentRecord } from '../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { newEquipment } from '../equipment/new-equipment';
import { copyForQuickTests } from './copy-for-quick-tests';
import { calledBy, leaveUnit, plateOf } from './leave-unit';

export const SYSTEMS: SelectTable<EquipmentRecord> = {
  title: 'Equipment Select',
  records: ({ equipment }) => equipment,
  name: calledBy,
  // An unnamed system already has its nameplate as its title, so the line stays empty rather than
  // repeat it.
  line: (system) => (system.name?.trim() ? plateOf(system) : ''),
  linked: ({ equipmentKey }) => equipmentKey,
  inUse: { text: 'You cannot delete aa equipment connected to a project.', button: 'OK' },
  // The app itself makes these two anew, also while a project uses them.
  hidden: [STAGING, TEMP],
};

/** Which of the saved systems a project is about. */
@Component({
  selector: 'page-equipment-select',
  imports: [RecordSelect],
  template: `<zv-record-select
    [selection]="systems"
    [chosen]="vars.projects[project]?.equipmentKey"
    (choose)="newEquipmentSelect($event)"
    (add)="addNewEquipment()"
  />`,
})
export class EquipmentSelectPage implements PageHooks {
  readonly vars = inject(GlobalVars);
  readonly engine = inject(RAVAzedavo);
  readonly dialogs = inject(Dialogs);
  private readonly navigation = inject(Navigation);
  private readonly template = inject(PROJECT_TEMPLATE);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);

  protected readonly systems = recordSelection(SYSTEMS);

  /** Navigation parameters: the project's key, and what the page was opened from. */
  project = '';
  lastPage: 'project' | 'equipment' = 'equipment';
  /**
   * True from the first tap until the question is answered and the link and navigation are done.
   */
  private isLeaving = false;
  private isInSight = true;

  pageShown(): void {
    this.isInSight = true;
    // A choice made by the selection itself takes the same path as a tap in the list. Each start
    // is matched by the end in pageHidden.
    void this.systems.begin((key) => void this.newEquipmentSelect(key), this.project);
  }

  pageHidden(): void {
    this.isInSight = false;
    this.systems.end();
  }

  /** A second tap does nothing meanwhile. */
  private async leaveFor(next: Parameters<typeof leaveUnit>[2], turn: () => Promise<void>): Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    try {
      // The project must still point to the present record while leaveUnit runs, since it looks
      // there for the work to keep. Hence the link is changed only in the turn, and a cancel
      // leaves everything as it was.
      if (await leaveUnit(this, this.project, next)) await turn();
    } finally {
      // Also reached after a cancel or an error; otherwise the page would ignore all further taps.
      this.isLeaving = false;
    }
  }

  private link(equipmentKey: string): void {
    linkRecord(this, this.project, { equipmentKey });
    // What follows concerns the active project, so for another one the link is enough.
    if (this.project !== this.vars.activeProject) return;
    this.template.validateProject();
    // The project may have had this unit before: readings that were submitted for its next test then come back.
    this.engine.takeFurnaceReadings();
  }

  async newEquipmentSelect(key: string): Promise<void> {
    // A key without a record counts as an empty system, of which nothing is known.
    await this.leaveFor({ key, record: this.vars.equipment[key] ?? {} }, async () => {
      const project = this.vars.projects[this.project];
      if (project?.specialProjectType) project.lockLevel = 2;
      // Evaluated after leaveUnit has kept the earlier work, because the copy replaces the staging
      // record. The key linked is then STAGING, not the chosen one.
      this.link(this.project === STAGING ? copyForQuickTests(this.vars, key) : key);
      // With another page in front, going back would close that page instead of this one.
      if (this.isInSight) await this.navigation.pop();
    });
  }

  async addNewEquipment(): Promise<void> {
    const { project, vars } = this;
    // One object is shared with leaveUnit, which may put a renewed copy of the present system in
    // place of the record when both are the same unit. Read next.record only after it has
    // returned, as the turn does.
    const next = { key: vars.newKey(), record: newEquipment(vars.projects[project]), isAdded: true };
    await this.leaveFor(next, async () => {
      if (project === STAGING) renewSystem(vars);
      // Stored only now, so a cancelled addition leaves no record behind, and before the link,
      // which refers to it by key.
      vars.equipment[next.key] = next.record;
      this.link(next.key);
      // A link may have opened another job while the question stood.
      if (!this.isInSight) return;
      // Opened from the equipment page, this page just closes; opened from the project, it goes on
      // to the equipment page.
      if (this.lastPage !== 'project') return void (await this.navigation.pop());
      await this.navigation.push('EquipmentPage', { project });
      await skipOnWayBack(this.element.nativeElement);
    });
  }
}
