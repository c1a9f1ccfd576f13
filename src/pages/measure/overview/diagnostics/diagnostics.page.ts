/*
 * Shows what the engine diagnosed in one page that switches between a list and the explanation of
 * a single fault. The getters read the engine's diagnostics on each access, so the page holds no
 * copy of them; its own state is chiefly the current view and the title, flag and text of the
 * chosen fault. A tapped fault fills that state, while a tapped finding on one quantity usually
 * pushes a modal on the card of that quantity. Clearing and resetting faults change the engine's
 * diagnostics first and then run its calculations again.
 */
import { Component, inject, type OnInit, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { chevronForward } from 'ionicons/icons';
import { SectionHead } from '../../../../components/frame/section-head';
import { FoldSection } from '../../../../components/frame/fold-section';
import { InfoCard } from '../../../../components/frame/info-card';
import { PageHeader } from '../../../../components/frame/page-header';
import { GivesWay } from '../../../../components/frame/short-screen';
import { Icon } from '../../../../components/icons/icon';
import { addOwnIcons } from '../../../../components/icons/own-icons';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { AnalysisItem, SingleFinding } from '../../../../providers/engine/state/families';
import { knownData } from '../../../../providers/engine/state/known-reading';
import { isHeatPumpHeating } from '../../../../providers/engine/state/mode-and-device';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { isFurnaceTested } from '../../../../providers/global-vars/project-types';
import { Navigation } from '../../../../providers/navigation/navigation';
import {
  detailsFlag,
  faultMarks,
  findingMark,
  type FaultMarks,
  type Flag,
} from '../../../../components/faults/fault-marks';
import { explainFault, FLAG_LEGEND } from '../../../../components/faults/fault-texts';
import { cellOfFinding } from './finding-cells';
import { FlagSign } from '../../../../components/faults/flag-sign';

type View = 'diagnostics' | 'diagnostics_details';

/** What the engine concluded about the live measurement: the ranked faults, and the findings on single quantities. */
@Component({
  selector: 'page-diagnostics',
  imports: [
    GivesWay,
    SectionHead,
    FlagSign,
    FoldSection,
    InfoCard,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    Icon,
    PageHeader,
  ],
  templateUrl: './diagnostics.page.html',
  styleUrl: './diagnostics.page.css',
})
export class VozModalSubpageDiagnosticsPage implements OnInit {
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  protected readonly vars = inject(GlobalVars);
  /**
   * A required view query throws when it is read before the view exists, so
   * `showMultiPointDiagnostics` must not be called from the constructor or `ngOnInit`.
   */
  private readonly content = viewChild.required(IonContent);

  isPushed = false;
  position: View = 'diagnostics';
  minor_faults = false;
  /**
   * `readonly` guards the reference alone; opening a fault overwrites both fields in place.
   */
  readonly link: { diagnostics_details: string; flag: Flag } = { diagnostics_details: '', flag: 'red' };
  protected readonly findingMark = findingMark;
  readonly activeInfo = { description: '' };

  constructor() {
    addOwnIcons();
    addIcons({ chevronForward });
  }

  ngOnInit(): void {
    this.changeModalView();
  }

  /**
   * The empty list stands in for a missing one, so it cannot tell "no faults" from "not judged
   * yet"; `isJudged` does that.
   */
  protected get faults(): readonly AnalysisItem[] {
    return this.engine.diagnostics.multi_point_analysis ?? [];
  }

  protected get findings(): readonly SingleFinding[] {
    return this.engine.diagnostics.single_point_analysis ?? [];
  }

  /** Whether a furnace is tested, of which cooling faults say nothing. */
  protected get isFurnace(): boolean {
    // The furnace mode is enough by itself, whereas the project type counts only while `lumetra`
    // is unset.
    const { lumetra, mode } = this.vars;
    return mode === 'Gas Furnace' || (!lumetra && isFurnaceTested(this.vars.projectOf()));
  }

  /** Before the first reading there is nothing to say, good or bad. */
  protected get isJudged(): boolean {
    // An empty array is truthy, so a pass that found no fault counts as judged.
    return Boolean(this.engine.diagnostics.multi_point_analysis);
  }

  protected get hasCleared(): boolean {
    return Boolean(this.engine.diagnostics.multi_point_analysis_cleared?.length);
  }

  protected marks(fault: AnalysisItem): FaultMarks {
    return faultMarks(fault, this.vars.lumetra);
  }

  /**
   * The text is built once, from the engine's state at this moment, and is not rewritten when
   * readings change while the details are open.
   */
  showMultiPointDiagnostics(type: string, title: string, score?: number): void {
    this.position = 'diagnostics_details';
    this.link.diagnostics_details = title;
    this.link.flag = detailsFlag(type, score);
    this.activeInfo.description = this.getMultiPointInfo(type);
    void this.content().scrollToTop();
  }

  async showSinglePointDiagnostics(type: string): Promise<void> {
    // These two types have no cell in any table of `cellOfFinding`, so without these lines a tap
    // on them would do nothing. They carry no score, which gives a red flag for `key_factors` and
    // a yellow one for `stability`.
    if (type === 'key_factors') return this.showMultiPointDiagnostics(type, 'Key Factors Missing');
    if (type === 'stability') return this.showMultiPointDiagnostics(type, 'System Stability');
    const place = cellOfFinding(type, this.engine);
    if (!place) return;
    const [position, activeBottomView] = place;
    const params = { position, activeBottomView, incomingData: this.engine, isPushed: true };
    await this.navigation.push('VOZModal', params);
  }

  /** The engine leaves a cleared fault out of every later pass. */
  clearProblem(index: number, { type }: AnalysisItem): void {
    // The index must fit the list as it stands now, because the splice goes by position while the
    // type comes from the fault itself. The type and the override have to be stored before the
    // calculations run, or that pass would not know of them.
    const { diagnostics } = this.engine;
    diagnostics.multi_point_analysis?.splice(index, 1);
    (diagnostics.multi_point_analysis_cleared ??= []).push(type);
    if (type === 'stability') diagnostics.stability_override = true;
    this.engine.runCalculations();
  }

  /**
   * Clears the stored types and the stability override together, then recalculates so that faults
   * which still apply can return to the list.
   */
  resetCleared(): void {
    const { diagnostics } = this.engine;
    diagnostics.multi_point_analysis_cleared = [];
    delete diagnostics.stability_override;
    this.engine.runCalculations();
  }

  switchModalView(position: View): void {
    this.position = position;
    this.changeModalView();
  }

  /**
   * In the details view the text stays as it is, since `showMultiPointDiagnostics` has already
   * written it.
   */
  changeModalView(): void {
    if (this.position === 'diagnostics') this.activeInfo.description = FLAG_LEGEND;
  }

  getMultiPointInfo(type: string): string {
    const { mode, stable, metering_device } = this.engine;
    return explainFault(type, {
      stable,
      metering_device,
      data: knownData(this.engine),
      heats: isHeatPumpHeating(mode),
      refrigerates: mode === 'Refrigeration',
    });
  }

  /** The cross leads from a fault back to the list, and from there out. */
  protected async tapClose(): Promise<void> {
    // Going back through `switchModalView` also replaces the fault's text with the legend of the
    // flags.
    if (this.position === 'diagnostics_details') this.switchModalView('diagnostics');
    else await this.closeModal();
  }

  async closeModal(): Promise<void> {
    await this.navigation.closeModal();
  }
}
