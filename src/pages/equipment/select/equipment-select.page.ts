import { Component, ElementRef, inject } from '@angular/core';
import { linkRecord } from '../../../components/map/link-record';
import { RecordSelect, recordSelection } from '../../../components/map/record-select';
import type { SelectTable } from '../../../components/map/record-selection';
import { skipOnWayBack } from '../../../components/map/skip-on-way-back';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { hasNameplate, isOtherUnit, keepTestedUnit } from '../../../providers/engine/records/earlier-unit';
import { hasUnsavedReadings } from '../../../providers/engine/records/typed-readings';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { renewSystem } from '../../../providers/global-vars/quick-tests';
import { STAGING, TEMP, type EquipmentRecord } from '../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { newEquipment } from '../equipment/new-equipment';
import { copyForQuickTests } from './copy-for-quick-tests';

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

  /** What has been read and tested is the unit's that goes. False when the technician stays with it. */
  private async leaveUnit(nextKey: string): Promise<boolean> {
    const { engine, project, vars } = this;
    const isActive = project === vars.activeProject;
    if (isActive && hasUnsavedReadings(engine)) {
      const answer = await this.dialogs.ask('Change Equipment?', UNSAVED, ['Cancel', 'Continue']);
      if (answer !== 'Continue') return false;
    }
    keepTestedUnit(vars, project, nextKey);
    if (isActive) engine.beginUnit();
    return true;
  }

  async newEquipmentSelect(key: string): Promise<void> {
    const replaces = isOtherUnit(this.engine, this.project, this.vars.equipment[key] ?? {});
    if (replaces && !(await this.leaveUnit(key))) return;
    const project = this.vars.projects[this.project];
    if (project?.specialProjectType) project.lockLevel = 2;
    const equipmentKey = this.project === STAGING ? copyForQuickTests(this.vars, key) : key;
    linkRecord(this, this.project, { equipmentKey });
    await this.navigation.pop();
  }

  async addNewEquipment(): Promise<void> {
    // A second tap would leave the first new system behind.
    if (this.isLeaving) return;
    this.isLeaving = true;
    const { project, vars } = this;
    const equipmentKey = vars.newKey();
    const system = newEquipment();
    const replaces = isOtherUnit(this.engine, project, system);
    const wasKnown = hasNameplate(vars.equipmentOf(project));
    this.isLeaving = !replaces || (await this.leaveUnit(equipmentKey));
    if (!this.isLeaving) return;
    if (project === STAGING) renewSystem(vars);
    vars.equipment[equipmentKey] = system;
    linkRecord(replaces || wasKnown ? this : { vars }, project, { equipmentKey });
    if (this.lastPage !== 'project') return void (await this.navigation.pop());
    await this.navigation.push('EquipmentPage', { project });
    await skipOnWayBack(this.element.nativeElement);
  }
}
