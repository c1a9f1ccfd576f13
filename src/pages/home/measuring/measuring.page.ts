/*
 * Runs the live measuring screen: it hands its services to `MeasuringActions`, follows the size of
 * the window and derives what the template shows from the engine's state. The constructor prepares
 * the engine, `ngOnInit` loads data once the platform is ready, and `pageShown` brings the mode
 * and the trend up to date on each entry. The getters compute their views on every read, so a
 * change in the engine needs no copying. Size changes pass through `resizeContent`, which picks a
 * class at once and corrects it after a short delay. Delayed work is registered so that it ends
 * with the page.
 */
import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { chevronBack, chevronDown, chevronForward, flame, personCircleOutline, settings, snow } from 'ionicons/icons';
import { fromEvent, Subscription } from 'rxjs';
import { FittedTitle } from '../../../components/frame/fitted-title';
import { FixedCell } from '../../../components/gauges/fixed-cell';
import { GaugeCell } from '../../../components/gauges/gauge-cell';
import { PagerDots } from '../../../components/gauges/pager-dots';
import { StatusMark } from '../../../components/gauges/status-mark';
import { TopDial } from '../../../components/gauges/top-dial';
import { TrendChartComponent } from '../../../components/gauges/trend-chart';
import {
  bottomCellsView,
  statusMarkView,
  topDialsView,
  type BottomCellsView,
  type StatusMarkName,
} from '../../../components/gauges/view-model';
import { Icon } from '../../../components/icons/icon';
import { addOwnIcons } from '../../../components/icons/own-icons';
import type { SilentReadings, TopDialsView } from '../../../components/gauges/view-model/top-dials';
import { ActionPanel } from '../../../components/measuring/action-panel';
import { HeaderLineComponent } from '../../../components/measuring/header-line';
import { headerLineOf, modeIconOf, type HeaderLine, type ModeIcon } from '../../../components/measuring/header-view';
import { MessageCentre } from '../../../components/measuring/message-centre/message-centre';
import { messageOf, type Message, type MessageTap } from '../../../components/measuring/message-centre/message';
import { panelOf, type Panel } from '../../../components/measuring/panels';
import { ScreenFooter, type NextDisplay } from '../../../components/measuring/screen-footer';
import {
  COOLING_VIEWS,
  FURNACE_VIEWS,
  REFRIGERATION_VIEWS,
  type ViewButton,
} from '../../../components/measuring/view-buttons';
import { ViewSelector } from '../../../components/measuring/view-selector';
import { APP_LIFECYCLE, BROWSER, CODE_SCANNER, KEY_VALUE_STORE } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { hasReading } from '../../../providers/engine/formulas/presence';
import { trendReadings } from '../../../providers/engine/display/trend-pairs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { DRIVERS } from '../../../providers/instruments/instruments.provider';
import { AdvertisingProbeDriver } from '../../../providers/instruments/probes/advertising-probe-driver';
import { FPConnect } from '../../../providers/instruments/probes/fieldpiece/fp-connect';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { MeasuringActions } from './actions';
import {
  isLandscape,
  layoutOf,
  showsOnlyTrend,
  sizeClass,
  type DeviceSize,
  type Layout,
  type WindowSize,
} from './layout';
import { MEASURING_NEIGHBOURS } from './neighbours';
import { AlertNumberPrompt } from './number-prompt';
import { answerSaves } from '../../../providers/reports/saved-notice';

/** How long the dials stay transparent while the page is built, and how long a new size takes to settle, ms. */
const FADE_IN = 1000;
const SETTLE = 250;

function availableSize(): WindowSize {
  const { documentElement, body } = document;
  // With `||` a size of 0 counts as not yet known and falls through to the body, then to the
  // window.
  return {
    width: documentElement.clientWidth || body.clientWidth || window.innerWidth,
    height: documentElement.clientHeight || body.clientHeight || window.innerHeight,
  };
}

/** The live measuring screen, the first page of the "Home" tab. It only shows what the engine holds. */
@Component({
  selector: 'page-measuring',
  imports: [
    ActionPanel,
    FittedTitle,
    FixedCell,
    GaugeCell,
    HeaderLineComponent,
    IonContent,
    IonFooter,
    IonHeader,
    Icon,
    IonTitle,
    IonToolbar,
    MessageCentre,
    PagerDots,
    ScreenFooter,
    StatusMark,
    TopDial,
    TrendChartComponent,
    ViewSelector,
  ],
  templateUrl: './measuring.page.html',
  styleUrls: ['./measuring.page.css', './size-classes.css'],
  providers: [AlertNumberPrompt],
})
export class VOZPage extends MeasuringActions implements OnInit, OnDestroy, PageHooks {
  /**
   * These fields are initialised after `super()` returns and before the rest of the constructor
   * runs. They rely on `needs` from the base class, and `profile` further down relies on
   * `globalVars`, so the order matters.
   */
  readonly active = this.needs.engine;
  readonly globalVars = this.needs.globalVars;
  readonly fp = this.needs.fp;
  /**
   * Only drivers of this class are asked for silent readings. Without any registered drivers the
   * list is empty.
   */
  private readonly probes = Object.values(inject(DRIVERS, { optional: true }) ?? {}).filter(
    (driver) => driver instanceof AdvertisingProbeDriver,
  );
  readonly neighbours = inject(MEASURING_NEIGHBOURS);
  private readonly lifecycle = inject(APP_LIFECYCLE);

  readonly pageLoaded = true;
  /** The system with which the screen was opened. */
  readonly profile: EquipmentRecord = this.globalVars.equipmentOf() ?? {};
  /**
   * A provisional class, used until `load` has measured the window.
   */
  deviceSize: DeviceSize = 'medium';
  widthAvailable = 0;
  heightAvailable = 0;
  landscape = false;
  /** The dials are opaque once their places are settled. */
  settled = false;

  /** Read before the page adds anything that the browser would have to lay out for the answer. */
  private firstSize? = availableSize();
  private readonly subscriptions = new Subscription();
  private answering?: Subscription;
  /**
   * Holds only pending timers, since each one removes itself as it fires.
   */
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();
  private resizing?: ReturnType<typeof setTimeout>;

  constructor() {
    // `inject` works only while Angular is constructing the page, so every service is fetched here
    // and not when first needed.
    super({
      engine: inject(RAVAzedavo),
      globalVars: inject(GlobalVars),
      navigation: inject(Navigation),
      dialogs: inject(Dialogs),
      prompt: inject(AlertNumberPrompt),
      store: inject(KEY_VALUE_STORE),
      browser: inject(BROWSER),
      scanner: inject(CODE_SCANNER),
      fp: inject(FPConnect, { optional: true }),
    });
    addOwnIcons();
    addIcons({ chevronBack, chevronDown, chevronForward, flame, personCircleOutline, settings, snow });
    const { active, globalVars } = this;
    // Lets the engine ask for numbers through this page's own prompt.
    active.entryPrompt = this.needs.prompt;
    active.activeBottomView = 'info';
    active.custom_title = '';
    globalVars.homePage = 'VOZPage';
    // Cleared before the check below, so that the screen opens with the guided charge only when
    // the default is set and the mode is 'efficiency'.
    active.showChargeAirflow = false;
    if (globalVars.systemPulsaroDefault === true && globalVars.mode === 'efficiency') this.showGuidedCharge();
    this.later(FADE_IN, () => (this.settled = true));
  }

  ngOnInit(): void {
    this.subscriptions.add(fromEvent(window, 'resize').subscribe(() => this.resizeSoon()));
    void this.lifecycle.ready().then(() => this.load());
  }

  /**
   * `answering` is ended separately because `pageShown` replaces it on each entry and it never
   * joins `subscriptions`. Clearing the timers keeps delayed work from running on a destroyed
   * page.
   */
  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
    this.answering?.unsubscribe();
    this.timers.forEach(clearTimeout);
    clearTimeout(this.resizing);
  }

  private async load(): Promise<void> {
    const { active } = this;
    this.resizeContent();
    // The import source is optional, and `add` accepts undefined. If the page was destroyed before
    // the platform became ready, the closed `subscriptions` ends the new subscription at once.
    // `document` is the imported data here, not the DOM.
    this.subscriptions.add(this.neighbours.importConnect?.import.subscribe((document) => active.importData(document)));
    active.trendChart.setRange(undefined, undefined, 50);
    // Later, since the dials are to be drawn first.
    this.later(SETTLE, () => {
      if (!hasReading(active.weather.currently?.temperature)) void active.getWeatherData(false);
    });
    // The list is fetched only when it is empty. The current refrigerant is then activated again
    // by its name, and the calculations follow that choice. The points are updated in either case.
    if (!active.refrigerants.length) {
      await active.getRefrigerants();
      active.makeRefrigerantActive(active.refrigerant.name);
      active.runCalculations();
    }
    active.updatePoints();
  }

  // What the screen shows

  get nonInvasive(): boolean {
    return this.active.mode === 'nist-efficiency' || this.active.mode === 'nist-efficiency-hp';
  }

  get layout(): Layout {
    return layoutOf(this.deviceSize, this.heightAvailable, this.landscape);
  }

  get modeIcon(): ModeIcon | undefined {
    return modeIconOf(this.active.mode);
  }

  get statusMark(): StatusMarkName | undefined {
    return statusMarkView(this.active);
  }

  get headerLine(): HeaderLine | undefined {
    return headerLineOf(this.active, this.globalVars, this.profile);
  }

  get panel(): Panel | undefined {
    return panelOf(this.active, this.globalVars.lumetra);
  }

  get message(): Message | undefined {
    return messageOf(this.active);
  }

  /** The buttons that lead to the views. The guided charge takes their place, except with a furnace. */
  get views(): readonly ViewButton[] | undefined {
    if (this.globalVars.mode === 'Gas Furnace') return FURNACE_VIEWS;
    if (this.active.showChargeAirflow) return undefined;
    return this.active.mode === 'Refrigeration' ? REFRIGERATION_VIEWS : COOLING_VIEWS;
  }

  /**
   * Names the display that comes next. In 'efficiency' mode the round is dials, trend, guided
   * charge and back to the dials; in other modes it alternates between dials and trend. There is
   * no next display while the trend is shown during a guided charge.
   */
  get nextDisplay(): NextDisplay | undefined {
    const { showTrend, showChargeAirflow, mode } = this.active;
    if (showTrend && showChargeAirflow) return undefined;
    if (showChargeAirflow) return 'dials';
    if (!showTrend) return 'trend';
    return mode === 'efficiency' ? 'guided charge' : 'dials';
  }

  /**
   * Joins the lists of all advertising probe drivers into one, which the dials and the cells
   * share.
   */
  private get silentReadings(): SilentReadings {
    return this.probes.flatMap((driver) => driver.silentReadings);
  }

  get dials(): TopDialsView {
    return topDialsView(this.active, this.silentReadings);
  }

  get cells(): BottomCellsView {
    return bottomCellsView(this.active, this.silentReadings);
  }

  /**
   * Undefined while the trend is hidden, so its readings are not gathered for nothing.
   */
  get trendReadings(): readonly (number | null)[] | undefined {
    return this.active.showTrend ? trendReadings(this.active, this.active.activeBottomView) : undefined;
  }

  protected tapHeaderLine(names: NonNullable<HeaderLine['tap']>): void {
    if (names === 'refrigerant') void this.showModal('bottom1', 'info');
    else if (names === 'circuit') this.switchCircuit();
    else this.switchStage(this.active);
  }

  /**
   * Two answers are handled by the page itself; the rest go to the engine unchanged as the reply
   * to the current step.
   */
  protected answerCharge(answer: MessageTap): void {
    if (answer === 'finish') this.finishCharge();
    else if (answer === 'open editor') void this.routeEditButton();
    else this.active.calculateChargeAirflowStep(answer);
  }

  // Entering

  pageShown(): void {
    const { active, globalVars } = this;
    // Subscribed anew, since the newest subscriber answers: another page may have become that.
    this.answering?.unsubscribe();
    this.answering = answerSaves(this.needs, 'home');
    // The contractor's own names for a furnace test.
    if (globalVars.mode.includes('Brandvik') && globalVars.mode.includes('Gas')) globalVars.mode = 'Gas Furnace';
    this.functionForDidEnter();
    active.mode = globalVars.mode;
    // Has to read `showTrendPressed` before the next statement clears it.
    if (active.showTrendPressed) active.custom_title = '';
    // Cleared before `followOrientation`, which returns early when a trend is already showing. A
    // phone held sideways thus gets its trend back as a forced one, with a chart for the current
    // view.
    active.showTrend = active.showTrendPressed = active.showTrendForced = false;
    this.followOrientation();
    active.showGauges();
    if (globalVars.homePageRefresh) {
      // Reset before the root changes, so that the next entry does not trigger the same change
      // again.
      globalVars.homePageRefresh = false;
      void this.needs.navigation.setAppRoot('TabsPage');
    }
  }

  functionForDidEnter(): void {
    this.active.functionForDidEnter();
    this.active.resetUI();
    void this.active.renewWeather();
  }

  // Size

  private resizeSoon(): void {
    // Every resize event restarts the 100 ms wait, so a burst of events leads to one measurement
    // after the last.
    clearTimeout(this.resizing);
    this.resizing = setTimeout(() => {
      // The keyboard takes height from the window, but the screen behind the entry stays as it is.
      const typing = document.activeElement?.matches('input, textarea');
      // A changed width is not the keyboard's doing. At 375 px and still 375 px while typing
      // nothing is measured, but a turn to 667 px is followed even with a field in focus.
      if (!typing || document.documentElement.clientWidth !== this.widthAvailable) this.resizeContent();
    }, 100);
  }

  /**
   * Works in three stages: a first class at once, the settled class after 250 ms, and opaque dials
   * with a resized chart after 500 ms. A window of 980 × 920 is thus large at first and medium
   * from the second stage. The size read during construction serves the first call only. The
   * timers read the size when they fire, so those of an earlier call also use the newest one.
   */
  resizeContent(): void {
    const { width, height } = this.firstSize ?? availableSize();
    this.firstSize = undefined;
    this.widthAvailable = width;
    this.heightAvailable = height;
    this.deviceSize = sizeClass(this.windowSize);
    // Needs the width, height and class assigned above, since together they decide whether there
    // is room for the trend only.
    this.followOrientation();
    this.settled = false;
    this.later(SETTLE, () => (this.deviceSize = sizeClass(this.windowSize, true)));
    // Comes after the settled class, since that may still change the positions and scales around
    // the chart.
    this.later(2 * SETTLE, () => {
      this.settled = true;
      this.active.trendChart.resize();
    });
  }

  private get windowSize(): WindowSize {
    return { width: this.widthAvailable, height: this.heightAvailable };
  }

  /** A phone held sideways shows the trend, and upright again what it showed before. */
  private followOrientation(): void {
    const { active } = this;
    this.landscape = isLandscape(this.windowSize);
    if (showsOnlyTrend(this.deviceSize, this.heightAvailable, this.landscape)) {
      // A trend that the user opened is not marked as forced, so it stays when the phone is turned
      // upright. Repeated calls while the trend is forced also end here.
      if (active.showTrend) return;
      // The forced mark is what lets the upright position close this trend again.
      active.showTrend = active.showTrendForced = true;
      active.changeChart(active.activeBottomView);
    } else if (active.showTrendForced) active.showTrend = active.showTrendForced = false;
  }

  /**
   * Runs work after a delay and keeps the timer in `timers` until then, so that `ngOnDestroy` can
   * cancel it.
   */
  private later(delay: number, work: () => void): void {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      work();
    }, delay);
    this.timers.add(timer);
  }
}
