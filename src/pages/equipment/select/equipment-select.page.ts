import { Component, ElementRef, inject } from '@angular/core';
import { linkRecord } from '../../../components/map/link-record';
import { RecordSelect, recordSelection } from '../../../components/map/record-select';
import type { SelectTable } from '../../../components/map/record-selection';
import { skipOnWayBack } from '../../../components/map/skip-on-way-back';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { beginWork } from '../../../providers/engine/equipment/begin-unit';
import {
  isAnotherUnit,
  isEntered,
  isOtherUnit,
  keepTestedUnit,
} from '../../../providers/engine/equipment/earlier-unit';
import { hasUnsavedReadings } from '../../../providers/engine/visit/gather-held';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { renewSystem } from '../../../providers/global-vars/next-customer';
import { STAGING, TEMP, type EquipmentRecord } from '../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { newEquipment } from '../equipment/new-equipment';
import { copyForQuickTests } from './copy-for-quick-tests';
import { recordBeforeSlip } from './slip';

const UNSAVED =
  'The readings that you have typed or captured are in no saved test yet. They are lost when you change the equipment.';

const nameplate = (system: EquipmentRecord, unit: 'condenser' | 'ah'): string =>
  [system[`${unit}_make`], system[`${unit}_model`], system[`${unit}_serial`] && `S/N: ${system[`${unit}_serial`]}`]
    .filter(Boolean)
    .join(' ');

export const SYSTEMS: SelectTable<EquipmentRecord> = {
  title: 'Equipment Select',
  records: ({ equipment }) => equipment,
  name: ({ name }) => name,
  line: (system) => nameplate(system, 'condenser') || nameplate(system, 'ah'),
  linked: ({ equipmentKey }) => equipmentKey,
  inUse: { text: 'You cannot delete aa equipment connected to a project.', button: 'OK' },
  // These two are made anew by the app itself, whoever uses them.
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
  private readonly dialogs = inject(Dialogs);
  private readonly navigation = inject(Navigation);
  private readonly template = inject(PROJECT_TEMPLATE);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);

  protected readonly systems = recordSelection(SYSTEMS);

  /** Navigation parameters: the project's key, and what the page was opened from. */
  project = '';
  lastPage: 'project' | 'equipment' = 'equipment';
  private isLeaving = false;

  pageShown(): void {
    void this.systems.begin((key) => void this.newEquipmentSelect(key));
  }

  pageHidden(): void {
    this.systems.end();
  }

  /** What has been read, tested and filled in is the unit's that goes. False when the technician stays with it. */
  private async leaveUnit(nextKey: string, next: EquipmentRecord, isNew = false): Promise<boolean> {
    const { engine, project, vars } = this;
    // After a start, tests and reports are read back last.
    await vars.recordKeeper.records.complete;
    const before = recordBeforeSlip(vars, project, nextKey);
    const { equipmentKey: shown = '' } = vars.projects[project] ?? {};
    if (before) this.turnBack(before);
    const isActive = project === vars.activeProject;
    const isMeasured = isOtherUnit(engine, project, next);
    if (isMeasured && isActive && hasUnsavedReadings(engine)) {
      const answer = await this.dialogs.ask('Change Equipment?', UNSAVED, ['Cancel', 'Continue']);
      if (answer !== 'Continue') {
        if (before) this.turnBack(shown);
        return false;
      }
    }
    const isOther = (isNew && isEntered(vars, project)) || isAnotherUnit(vars, project, next);
    const comesBack = !!vars.projects[project]?.work_on_systems?.[nextKey];
    keepTestedUnit(vars, project, nextKey, isOther, next);
    if (isMeasured && isActive) engine.beginUnit();
    else if ((isOther || comesBack) && isActive) beginWork(engine);
    return true;
  }

  private turnBack(equipmentKey: string): void {
    keepTestedUnit(this.vars, this.project, equipmentKey, false);
    this.link(equipmentKey);
  }

  private link(equipmentKey: string): void {
    linkRecord(this, this.project, { equipmentKey });
    if (this.project === this.vars.activeProject) this.template.validateProject();
  }

  async newEquipmentSelect(key: string): Promise<void> {
    const next = this.vars.equipment[key] ?? {};
    if (!(await this.leaveUnit(key, next))) return;
    const project = this.vars.projects[this.project];
    if (project?.specialProjectType) project.lockLevel = 2;
    this.link(this.project === STAGING ? copyForQuickTests(this.vars, key) : key);
    await this.navigation.pop();
  }

  async addNewEquipment(): Promise<void> {
    // A second tap would leave the first new system behind.
    if (this.isLeaving) return;
    this.isLeaving = true;
    const { project, vars } = this;
    const equipmentKey = vars.newKey();
    const system = newEquipment();
    this.isLeaving = await this.leaveUnit(equipmentKey, system, true);
    if (!this.isLeaving) return;
    if (project === STAGING) renewSystem(vars);
    vars.equipment[equipmentKey] = system;
    this.link(equipmentKey);
    if (this.lastPage !== 'project') return void (await this.navigation.pop());
    await this.navigation.push('EquipmentPage', { project });
    await skipOnWayBack(this.element.nativeElement);
  }
}
