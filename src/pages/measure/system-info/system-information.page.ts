import { Component, inject, type OnInit, viewChild } from '@angular/core';
import { IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { calculator, flash } from 'ionicons/icons';
import { afterRows } from '../../../components/frame/after-rows';
import { FoldSection } from '../../../components/frame/fold-section';
import { InfoCard } from '../../../components/frame/info-card';
import { PageHeader } from '../../../components/frame/page-header';
import { SubmitFooter } from '../../../components/frame/submit-footer';
import { ChoiceRow } from '../../../components/rows/choice-row';
import { PickerRow } from '../../../components/rows/picker-row';
import { SegmentRow } from '../../../components/rows/segment-row';
import { SwitchRow } from '../../../components/rows/switch-row';
import { ValueRow } from '../../../components/rows/value-row';
import { hasReading } from '../../../providers/engine/calculations/presence';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { makeMiniSplit } from '../../../providers/engine/state/mini-split';
import { isFixedDevice } from '../../../providers/engine/targets/system-under-test';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { Navigation, type PageParams } from '../../../providers/navigation/navigation';
import type { PageName } from '../../../providers/navigation/page-names';
import { systemTypes } from '../../equipment/models-serials/system-types';
import * as options from './options';
import { Title24Sections } from './title24-sections';

/** Describes the system under test. Every entry goes straight into the engine, in the engine's units. */
@Component({
  selector: 'page-system-information',
  imports: [
    IonHeader,
    IonContent,
    IonIcon,
    PageHeader,
    FoldSection,
    ChoiceRow,
    PickerRow,
    SegmentRow,
    SwitchRow,
    ValueRow,
    SubmitFooter,
    InfoCard,
    Title24Sections,
  ],
  templateUrl: './system-information.page.html',
  styles: '.calculated { flex: none; font-size: 24px; color: var(--zv-ink-2); }',
})
export class VozModalSubpageSystemInformationPage implements OnInit {
  protected readonly active = inject(RAVAzedavo);
  protected readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly content = viewChild.required(IonContent);

  isPushed = false;
  private readonly afterRows = afterRows();
  readonly activeInfo = { description: '' };
  protected readonly options = options;

  constructor() {
    addIcons({ calculator, flash });
  }

  ngOnInit(): void {
    this.afterRows(() => this.changeModalView());
  }

  private get activeProject(): ProjectRecord | undefined {
    return this.vars.projects[this.vars.activeProject ?? ''];
  }

  protected get systemTypes(): readonly string[] {
    return systemTypes(this.activeProject?.specialProjectType, options.SYSTEM_TYPES);
  }

  protected get fixedDevice(): boolean {
    return isFixedDevice(this.active.metering_device);
  }

  /** Counts only while no airflow has been designed for the whole system. */
  protected get nominalAirflow(): string | null {
    const { active } = this;
    if (hasReading(active.airflow_rated)) return null;
    return active.prettifyData(active.prettifyData(active.airflow_nominal, 'airflow0', true), 'airflow_per_ton');
  }

  collapseExpand(key: string): void {
    this.active.collapsibles[key] = this.active.collapsibles[key] !== true;
  }

  changeSystemType(): void {
    if (this.active.system_type === 'Mini-split') makeMiniSplit(this.active);
    this.storeSysInfoEquipment();
  }

  storeSysInfoEquipment(): void {
    this.active.setProjectFromActive();
    void this.vars.storeProjectStructure();
  }

  // Pickers apply the choice to the engine themselves.

  async goToRefrigerantPage(): Promise<void> {
    const { refrigerants, refrigerant } = this.active;
    await this.push('VozModalSubpageRefrigerantsPage', { incomingData: refrigerants, currentValue: refrigerant.name });
  }

  async goToNominalAirflowPage(): Promise<void> {
    const { airflow_rated, tonnage_nominal, airflow_nominal } = this.active;
    const incomingData = { airflow_rated, tonnage_nominal };
    await this.pushAndCopy('VozModalSubpageNominalAirflowPage', { incomingData, currentValue: airflow_nominal });
  }

  async goToSEERPage(): Promise<void> {
    await this.pushAndCopy('VozModalSubpageEfficiencyPage', { currentValue: this.active.efficiency_seasonal });
  }

  async goToMeteringDevicePage(): Promise<void> {
    await this.pushAndCopy('VozModalSubpageMeteringDevicePage', { currentValue: this.active.metering_device });
  }

  private push(page: PageName, params: PageParams): Promise<void> {
    return this.navigation.push(page, { ...params, isPushed: true });
  }

  private async pushAndCopy(page: PageName, params: PageParams): Promise<void> {
    const pushed = this.push(page, params);
    this.copyToProject();
    await pushed;
  }

  private copyToProject(): void {
    if (this.activeProject) this.active.setProjectFromActive();
  }

  async submit(): Promise<void> {
    this.copyToProject();
    await this.closeModal();
  }

  async closeModal(): Promise<void> {
    if (this.isPushed) await this.navigation.pop();
    else await this.navigation.closeModal();
  }

  changeModalView(): void {
    this.activeInfo.description = `<p><b>System Information</b> lets the app work out the system airflow, a capacity
      that is corrected for supply voltage, design airflow and line set length, and wider diagnostics. The more of it
      you enter, the closer the targets come to this system.</p>`;
    void this.content().scrollToTop(0);
  }
}
