import { Component, inject, type OnInit } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { afterRows } from '../../../../components/frame/after-rows';
import { BlockTitle } from '../../../../components/frame/block-title';
import { InfoCard } from '../../../../components/frame/info-card';
import { PageHeader } from '../../../../components/frame/page-header';
import { SubmitFooter } from '../../../../components/frame/submit-footer';
import { ChoiceRow } from '../../../../components/rows/choice-row';
import { TextRow } from '../../../../components/rows/text-row';
import { ValueRow } from '../../../../components/rows/value-row';
import { CODE_SCANNER } from '../../../../platform/tokens';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { copyUnderOlderNames } from '../../../../providers/engine/records/older-names';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { Navigation } from '../../../../providers/navigation/navigation';
import { systemTypes } from '../../../equipment/models-serials/system-types';
import { asksForAge, unitGroups } from '../../../equipment/models-serials/unit-groups';
import { SYSTEM_INFORMATION } from '../../../pickers/shared/system-information-text';
import { ownRecords, recorded, recordNameplates } from './nameplates';

const SYSTEM_TYPES = ['Split', 'Package'];

/** Which machines the system under test is made of. */
@Component({
  selector: 'page-model-and-serials',
  imports: [IonHeader, IonContent, PageHeader, BlockTitle, ChoiceRow, TextRow, ValueRow, SubmitFooter, InfoCard],
  templateUrl: './model-and-serials.page.html',
})
export class VozModalSubpageModelAndSerialsPage implements OnInit {
  protected readonly engine = inject(RAVAzedavo);
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly scanner = inject(CODE_SCANNER);

  isPushed = false;
  private readonly afterRows = afterRows();
  readonly activeInfo = { description: '' };
  private readonly projectType = this.vars.projects[this.vars.activeProject ?? '']?.specialProjectType;
  protected readonly asksForAge = asksForAge(this.projectType);
  protected readonly systemTypes = systemTypes(this.projectType, SYSTEM_TYPES);

  ngOnInit(): void {
    this.afterRows(() => this.changeModalView());
  }

  protected text(value: unknown): string {
    return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
  }

  protected get groups() {
    return unitGroups(this.engine.system_type === 'Package' ? 'Package' : undefined);
  }

  protected get age(): string {
    return this.text(this.vars.equipmentOf()?.['equipment_age']);
  }

  protected set age(years: string) {
    const record = this.vars.equipmentOf();
    if (record) record['equipment_age'] = years;
  }

  protected get barcode(): string {
    return this.text(recorded(this.vars, 'system_barcode'));
  }

  protected set barcode(code: string) {
    for (const record of ownRecords(this.vars)) record['system_barcode'] = code;
  }

  protected get coordinates(): string {
    return ['latitude', 'longitude']
      .map((field) => this.engine.prettifyData(recorded(this.vars, field), '4'))
      .join(', ');
  }

  protected nameplate(field: string): string {
    return this.text(Reflect.get(this.engine, field));
  }

  protected enter(field: string, text: string): void {
    Object.assign(this.engine, { [field]: text });
  }

  modelSerialFocusout(): void {
    recordNameplates(this.engine, this.vars);
  }

  storeSysInfoEquipment(): void {
    for (const record of ownRecords(this.vars)) copyUnderOlderNames(this.engine, record);
    void this.vars.storeProjectStructure();
  }

  async barcodeClick(field: string): Promise<void> {
    const { text } = await this.scanner.scan();
    if (text) this.enter(field, text);
  }

  async scanSystem(): Promise<void> {
    const { text } = await this.scanner.scan();
    if (text) this.barcode = text;
  }

  /** A number that was scanned last has not been recorded yet. */
  async submit(): Promise<void> {
    this.modelSerialFocusout();
    if (this.vars.projects[this.vars.activeProject ?? '']) this.engine.setProjectFromActive();
    await this.closeModal();
  }

  async closeModal(): Promise<void> {
    if (this.isPushed) await this.navigation.pop();
    else await this.navigation.closeModal();
  }

  changeModalView(): void {
    this.activeInfo.description = SYSTEM_INFORMATION;
  }
}
