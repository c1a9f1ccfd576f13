/*
 * Backs the modal that explains one gauge or, at the position 'list', lists the pages of the
 * system under test. On init `changeModalView` builds a card from the engine, the position and the
 * bottom view, and stores its parts in fields; the getters then derive title, lines and entries
 * from those fields for the template. Choosing an entry sends its key through `entryOf` to the
 * navigation, which pushes the page on top.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import {
  analytics,
  barcode,
  checkmarkCircle,
  clipboard,
  document,
  flame,
  flash,
  home,
  informationCircle,
  partlySunny,
  speedometer,
  sunny,
  thermometer,
  timer,
  trendingDown,
  trendingUp,
  warning,
} from 'ionicons/icons';
import { faultMarks, findingMark, gravest, type Mark } from '../../../../components/faults/fault-marks';
import { FlagSign } from '../../../../components/faults/flag-sign';
import { InfoCard } from '../../../../components/frame/info-card';
import { PageHeader } from '../../../../components/frame/page-header';
import { Icon } from '../../../../components/icons/icon';
import { addOwnIcons } from '../../../../components/icons/own-icons';
import { Markup } from '../../../../components/rows/markup';
import { BROWSER, KEYBOARD } from '../../../../platform/tokens';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { Navigation, type PageHooks } from '../../../../providers/navigation/navigation';
import { CARD_ADDRESSES } from '../card-addresses';
import { isCell } from '../cards/card-row';
import { detailCard, emptyCard, type CardRecord } from '../cards/detail-card';
import { cardLines, type CardLines, type Show, type Verdict } from './card-lines';
import { entryOf, listEntries, type ListEntry } from './data-list';
import { plainTitle } from './plain-title';

/**
 * The texts for below and above end in a space because `verdict` appends the record's range type
 * to them.
 */
const VERDICTS: Record<Verdict, { icon: string; says: string }> = {
  inside: { icon: 'checkmark-circle', says: 'Measurement is in range' },
  below: { icon: 'trending-down', says: 'Measurement is BELOW ' },
  above: { icon: 'trending-up', says: 'Measurement is ABOVE ' },
};

/** What a gauge means, or the list of all pages on the system under test. */
@Component({
  selector: 'page-voz-modal',
  imports: [FlagSign, IonButton, IonContent, IonHeader, Icon, InfoCard, Markup, PageHeader],
  templateUrl: './modal.page.html',
  styleUrl: './modal.page.css',
})
export class VOZModal implements OnInit, PageHooks {
  private readonly engine = inject(RAVAzedavo);
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly keyboard = inject(KEYBOARD);
  private readonly browser = inject(BROWSER);
  private readonly addresses = inject(CARD_ADDRESSES);

  /**
   * Not assigned in this class, and read by `ngOnInit`, so it has to be set before then. It
   * selects the card, and decides between the list of pages and the lines of a cell.
   */
  position?: string;
  /**
   * Goes into `detailCard` as the wanted view and may come back replaced. While it is 'info', the
   * card shows no lines.
   */
  activeBottomView = '';
  isPushed = false;

  /** May hold markup. */
  type = 'Information';
  /**
   * The object stays the same for the life of the page; only its description is replaced.
   */
  readonly activeInfo: { description?: string } = {};
  link: CardRecord = emptyCard();

  constructor() {
    addOwnIcons();
    // List entries and verdicts refer to icons by name, so an entry with a new icon needs that
    // icon registered as well.
    addIcons({ analytics, barcode, clipboard, document, flash, home, informationCircle, partlySunny, sunny });
    addIcons({ flame, speedometer, thermometer, timer, warning });
    addIcons({ checkmarkCircle, trendingDown, trendingUp });
  }

  ngOnInit(): void {
    this.changeModalView();
  }

  /** Also after a page of the list, which may have changed the project. */
  pageShown(): void {
    // A project without a mode list of its own leaves the current one in place.
    const modeList = this.vars.projectOf()?.workflow?.modeList;
    if (modeList) this.vars.modeList = modeList;
  }

  /** The card keeps the figures of this moment. */
  changeModalView(): void {
    // The present view must go in before the field is overwritten. A card that names no view keeps
    // the one that was active.
    const card = detailCard(this.engine, this.position, this.activeBottomView, this.addresses);
    this.type = card.type;
    this.activeInfo.description = card.description;
    this.activeBottomView = card.activeBottomView ?? this.activeBottomView;
    this.link = card.link;
  }

  protected get title(): string {
    return plainTitle(this.type);
  }

  protected get entries(): readonly ListEntry[] {
    // Worked out anew at each access, so a mode changed on a pushed page shows in the list on
    // return.
    return this.position === 'list' ? listEntries(this.engine) : [];
  }

  /** How the lists of the diagnostics page end up; none before the first reading, nor for a furnace. */
  protected get diagnosis(): Mark | 'none' | undefined {
    // A missing list of faults means that there is no diagnosis yet, whereas missing findings
    // merely count as an empty list.
    const { multi_point_analysis: faults, single_point_analysis: findings = [] } = this.engine.diagnostics;
    if (!faults || this.vars.mode === 'Gas Furnace') return undefined;
    // Faults and findings are first reduced to marks, so that one ranking covers both lists and
    // the worst mark stands for the whole page.
    return gravest([...faults.map((fault) => faultMarks(fault, false).mark), ...findings.map(findingMark)]);
  }

  protected get lines(): CardLines | undefined {
    // Formatting happens at each access while the figures in `link` stay put, so a changed display
    // setting shows without rebuilding the card.
    const show: Show = (value, kind) => this.engine.prettifyData(value, kind);
    return isCell(this.position) && this.activeBottomView !== 'info' ? cardLines(this.link, show) : undefined;
  }

  protected verdict(verdict: Verdict): { icon: string; says: string } {
    // Inside the range the text is complete. Otherwise the range type finishes the sentence, after
    // 'Measurement is BELOW ' for instance.
    const { icon, says } = VERDICTS[verdict];
    return { icon, says: verdict === 'inside' ? says : says + this.link.range_type };
  }

  async goToSubPage(key: string): Promise<void> {
    const entry = entryOf(key);
    // An unknown key does nothing. For 'list-pressures' the page receives `isPushed` and the type
    // 'Pressures'; for 'list-combustion' the spread of undefined adds nothing, and it receives
    // `isPushed` alone.
    if (entry) await this.navigation.push(entry.page, { isPushed: true, ...(entry.type && { type: entry.type }) });
  }

  async closeModal(): Promise<void> {
    // Awaited first, so the modal starts to close only after the keyboard call has finished.
    await this.keyboard.hide();
    await this.navigation.closeModal(this.engine);
  }

  async viewWebsite(address: string): Promise<void> {
    await this.browser.inside(address);
  }
}
