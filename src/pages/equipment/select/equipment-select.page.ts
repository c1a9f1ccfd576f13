import { Component, ElementRef, inject } from '@angular/core';
import { linkRecord } from '../../../components/map/link-record';
import { RecordSelect, recordSelection } from '../../../components/map/record-select';
import type { SelectTable } from '../../../components/map/record-selection';
import { skipOnWayBack } from '../../../components/map/skip-on-way-back';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { STAGING, TEMP, type EquipmentRecord } from '../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { newEquipment } from '../equipment/new-equipment';
import { copyForQuickTests } from './copy-for-quick-tests';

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

  async newEquipmentSelect(key: string): Promise<void> {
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
    vars.equipment[equipmentKey] = newEquipment();
    linkRecord({ vars }, project, { equipmentKey });
    if (this.lastPage !== 'project') return void (await this.navigation.pop());
    await this.navigation.push('EquipmentPage', { project });
    await skipOnWayBack(this.element.nativeElement);
  }
}
