/*
 * Decides what a tap on the measuring screen opens and takes over what the opened page returns.
 * `routeOf` turns a position, a hint and the situation into a `Route` without side effects;
 * `MeasuringRoutes` reads the situation from the engine and the global state, opens the page and
 * waits until it closes. Results of the list and the pickers go into the shared engine and from
 * there into the project, if there is one. Subpages are instead followed by `functionForDidEnter`,
 * which a subclass supplies. The guided charge reuses two of the pickers and leaves its other
 * steps to `ChargeEntries`.
 */
import { STEP } from '../../../providers/engine/state/charge-procedure';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { Navigation, PageParams } from '../../../providers/navigation/navigation';
import type { PageName } from '../../../providers/navigation/page-names';
import type { Browser } from '../../../platform/browser';
import type { CodeScanner } from '../../../platform/code-scanner/code-scanner';
import type { KeyValueStore } from '../../../platform/key-value-store';
import { ChargeEntries } from './charge-entries';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { applyResult } from './picked-values';
import type { EntryPrompt } from '../../../providers/engine/sides/charge-side';
import { stopDemo } from '../../../providers/engine/equipment/running-demo';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import type { FPConnect } from '../../../providers/instruments/probes/fieldpiece/fp-connect';

type Picker = 'refrigerant' | 'airflow' | 'metering_device' | 'efficiency';

/** What a tap opens. */
export type Route =
  | { kind: 'list' | 'card' | 'project required' | 'nothing' }
  | { kind: 'picker'; picker: Picker }
  | { kind: 'subpage'; page: PageName; withProject?: boolean; type?: string };

/**
 * Plain values, so that `routeOf` can be called without an engine or a screen.
 */
interface Situation {
  activeBottomView: string;
  furnace: boolean;
  projectActive: boolean;
  /** Watching another user's stream. */
  lumetra: boolean;
}

const CELLS = ['bottom1', 'bottom2', 'bottom3', 'bottom4'];
/**
 * Holds for the views 'info' and 'info_heating'; in other views these cells lead to a card, apart
 * from `bottom1` with the hint 'info'.
 */
const INFORMATION_CELLS: Partial<Record<string, Picker>> = {
  bottom1: 'refrigerant',
  bottom2: 'airflow',
  bottom3: 'efficiency',
  bottom4: 'metering_device',
};

const subpage = (page: PageName, type?: string): Route => ({ kind: 'subpage', page, type });
/**
 * Four of the entries share one page, which tells them apart by `type`.
 */
const SUBPAGES = new Map<string, Route>([
  ['list-outdoor', subpage('VozModalSubpageOutdoorMeasurementsPage')],
  ['list-indoor', subpage('VozModalSubpageIndoorMeasurementsPage')],
  ['list-environment', subpage('VozModalSubpageWeatherConditionsPage')],
  ['list-electrical', subpage('VozModalSubpageElectricalMeasurementsPage')],
  ['performance', subpage('VozModalSubpagePerformanceCalculationsPage')],
  ['diagnostics', subpage('VozModalSubpageDiagnosticsPage')],
  ['list-combustion', subpage('VozModalSubpageCombustionPage')],
  ['list-input', subpage('VozModalSubpageClockMeterPage')],
  ['list-ambient-co', subpage('VozModalSubpageTemperaturePressurePage', 'Ambient CO')],
  ['list-temperatures', subpage('VozModalSubpageTemperaturePressurePage', 'Temperatures')],
  ['list-pressures', subpage('VozModalSubpageTemperaturePressurePage', 'Pressures')],
  ['list-electrical-gas', subpage('VozModalSubpageTemperaturePressurePage', 'Electrical')],
]);

/** A project has its own forms for these; without one they are the engine's. */
const SYSTEM_PAGES = new Map<string, [ofProject: PageName, ofEngine: PageName]>([
  ['system_info', ['EquipmentSystemProfileModal', 'VozModalSubpageSystemInformationPage']],
  ['system_information', ['EquipmentModelsSerialsPage', 'VozModalSubpageModelAndSerialsPage']],
]);

/**
 * The header's refrigerant and the positions named after a picker work from any view; the bottom
 * cells depend on it. So `bottom4` gives 'metering_device' in 'info' but undefined in 'outdoor'.
 */
function pickerFor(position: string, hint: string | undefined, view: string): Picker | undefined {
  if (position === 'bottom1' && hint === 'info') return 'refrigerant';
  if (position === 'airflow' || position === 'metering_device') return position;
  return view === 'info' || view === 'info_heating' ? INFORMATION_CELLS[position] : undefined;
}

/** A furnace has no such pickers: its values stand in the project's system profile. */
function pickerRoute(picker: Picker, { furnace, projectActive, lumetra }: Situation): Route {
  // Comes before the check for a watched stream, so a furnace with a project opens its profile
  // even then.
  if (furnace && projectActive) return { kind: 'subpage', page: 'EquipmentSystemProfileModal', withProject: true };
  // While a stream is watched, only the refrigerant still asks for a project; the other pickers go
  // on to the next line and end in 'nothing'.
  if (furnace && (picker === 'refrigerant' || !lumetra)) return { kind: 'project required' };
  return lumetra ? { kind: 'nothing' } : { kind: 'picker', picker };
}

/**
 * The order matters: the bottom cells are also in `CELLS`, so the pickers must be tried before the
 * cards. A position that no step knows, such as 'list-power', ends in 'nothing'.
 */
export function routeOf(position: string, hint: string | undefined, situation: Situation): Route {
  if (position === 'list') return { kind: 'list' };
  const picker = pickerFor(position, hint, situation.activeBottomView);
  if (picker) return pickerRoute(picker, situation);
  if (CELLS.includes(position) || position === 'top1' || position === 'top2') return { kind: 'card' };
  const system = SYSTEM_PAGES.get(position);
  if (system)
    return { kind: 'subpage', page: system[situation.projectActive ? 0 : 1], withProject: situation.projectActive };
  return SUBPAGES.get(position) ?? { kind: 'nothing' };
}

/**
 * A mode without a label here is shown under its own name.
 */
const MODE_LABELS: Partial<Record<string, string>> = {
  efficiency: 'A/C or Heat Pump: Cooling',
  'nist-efficiency': 'Non-invasive A/C or Heat Pump: Cooling',
  'Heat Pump': 'Heat Pump: Heating',
  Refrigeration: 'Refrigeration',
  'Gas Furnace': 'Gas Furnace or Boiler',
  'nist-efficiency-hp': 'Non-invasiv Heat Pump: Heating',
};

/**
 * Keeps a tap beside the page from closing it.
 */
const STAYS_OPEN = { tapOutsideCloses: false };

/** What the measuring screen works with. */
interface ScreenNeeds {
  engine: RAVAzedavo;
  globalVars: GlobalVars;
  navigation: Navigation;
  dialogs: Dialogs;
  prompt: EntryPrompt;
  store: KeyValueStore;
  browser: Browser;
  scanner: CodeScanner;
  /** The driver of the refrigerant scale, which also tells which probes are silent. */
  fp: FPConnect | null;
}

/** Every tap of the measuring screen that leads to another page, and what comes back from there. */
export abstract class MeasuringRoutes {
  /** The toolbox's list, as it was when the toolbox was last closed from here. */
  devices: unknown[] = [];
  private readonly chargeEntries: ChargeEntries;

  constructor(protected readonly needs: ScreenNeeds) {
    this.chargeEntries = new ChargeEntries(needs);
  }

  /** Brings the engine up to date when the screen is entered, or a page above it has closed. */
  abstract functionForDidEnter(): void;

  /**
   * Resolves after the opened page has closed and its result has been dealt with, so callers can
   * await the whole round trip.
   */
  async showModal(position: string, hint?: string): Promise<void> {
    const { engine, globalVars, dialogs } = this.needs;
    const route = routeOf(position, hint, {
      activeBottomView: engine.activeBottomView,
      furnace: globalVars.mode === 'Gas Furnace',
      projectActive: Boolean(globalVars.activeProject),
      lumetra: globalVars.lumetra,
    });
    // 'nothing' has no case and simply ends the method.
    switch (route.kind) {
      case 'list':
        return this.modalDismiss(await this.open('VOZModal', position));
      case 'card':
        // What a card closes with is dropped, unlike the result of the list.
        await this.open('VOZModal', position);
        return;
      case 'picker':
        return this.pick(route.picker, position);
      case 'subpage':
        return this.pushSubPage(route.page, route.withProject, route.type);
      case 'project required':
        return dialogs.tell(
          'Project Required',
          'Please start a new project from the Project tab to utilize this feature.',
        );
    }
  }

  /**
   * The page's result is not read; `functionForDidEnter` runs once it has closed. `project` is the
   * key of the active project, or an empty text when the page is opened without one.
   */
  async pushSubPage(page: PageName, withProject = false, type?: string): Promise<void> {
    const project = withProject ? (this.needs.globalVars.activeProject ?? '') : '';
    await this.needs.navigation.modal(page, { isPushed: false, type, isModal: true, project, fromHomeScreen: true });
    this.functionForDidEnter();
  }

  modalDismiss(result: unknown): void {
    applyResult(this.needs.engine, result, () => this.saveProject());
  }

  /**
   * `more` is spread last, so a picker's `currentValue` and `incomingData` replace the undefined
   * defaults.
   */
  private async open(page: PageName, position: string, more?: PageParams): Promise<unknown> {
    const { activeBottomView, testoActive } = this.needs.engine;
    const params = { position, activeBottomView, testoActive, incomingData: undefined, currentValue: undefined };
    return this.needs.navigation.modal(page, { ...params, ...more }, STAYS_OPEN);
  }

  private async pick(picker: Picker, position: string): Promise<void> {
    const { engine } = this.needs;
    const open = (page: PageName, currentValue: unknown, incomingData?: unknown): Promise<unknown> =>
      this.open(page, position, { incomingData, currentValue, isPushed: false });
    switch (picker) {
      case 'refrigerant': {
        const { refrigerant, refrigerants } = engine;
        const chosen = await open('VozModalSubpageRefrigerantsPage', refrigerant.name, refrigerants);
        const name = (chosen as { name?: unknown } | null | undefined)?.name;
        // A page closed without a choice returns here, before the engine changes and before the
        // save at the end.
        if (typeof name !== 'string') return;
        engine.makeRefrigerantActive(name);
        // Must follow the change of refrigerant, so that the results are worked out with the new
        // one.
        recalculate(engine);
        break;
      }
      case 'airflow': {
        const { airflow_rated, tonnage_nominal, airflow_nominal } = engine;
        const rated = { airflow_rated, tonnage_nominal };
        this.modalDismiss(await open('VozModalSubpageNominalAirflowPage', airflow_nominal, rated));
        break;
      }
      case 'metering_device':
        this.modalDismiss(await open('VozModalSubpageMeteringDevicePage', engine.metering_device));
        break;
      case 'efficiency':
        this.modalDismiss(await open('VozModalSubpageEfficiencyPage', engine.efficiency_seasonal));
        break;
    }
    // The three pickers that go through `modalDismiss` get here even when nothing was picked.
    this.saveProject();
  }

  private saveProject(): void {
    const { engine, globalVars } = this.needs;
    // Without a project the values stay in the engine alone.
    if (globalVars.projectOf()) engine.setProjectFromActive();
  }

  // Pages of the header and the footer

  async goToGaugeSelection(): Promise<void> {
    const { engine, navigation, store } = this.needs;
    const result = await navigation.modal<{ demoRunning?: boolean; demoData?: string }>('DevicesPage', { modal: true });
    // A failed read counts as an empty toolbox, so the steps below still run.
    const devices = await store.get('devices').catch(() => undefined);
    this.devices = deviceList(devices);
    // Has to come before the check of the result: afterwards it would stop the demo that was just
    // started.
    stopDemo(engine);
    if (result?.demoRunning) {
      // Both flags are set before the trend restarts. The refrigerants are fetched without
      // waiting, so the start time does not depend on how long that takes.
      engine.demoRunning = engine.recording = true;
      engine.restartTrend();
      void engine.getRefrigerants();
      engine.timestampStart = Date.now();
    } else if (result?.demoData) {
      // Stored first, so that the data is in place when `functionForDidEnter` runs.
      this.needs.globalVars.toolboxData = result.demoData;
      this.functionForDidEnter();
    }
    engine.activated = true;
  }

  async showModesModal(viewClicked = false): Promise<void> {
    const { engine, globalVars, navigation } = this.needs;
    // Remembered before the page opens, since the comparison below needs the mode from before the
    // choice.
    const { mode: before } = engine;
    // Spreading false adds nothing, so the parameter is absent unless the view was clicked.
    const mode = await navigation.modal('ModesPage', { modal: true, voz: true, ...(viewClicked && { viewClicked }) });
    // All other modes go on with this screen; `ModesPage` may have chosen another one.
    if (globalVars.mode === 'evacuation') await navigation.setRoot('HomePage');
    else if (globalVars.mode !== 'electrical') engine.mode = globalVars.mode;
    engine.testsComplete = false;
    // A mode returned by the page wins over the one in `globalVars`, because it is assigned later.
    // If `globalVars` says 'title24' and the page returns nothing, 'title24' stays.
    if (typeof mode === 'string' && mode) engine.mode = mode;
    // Choosing the same mode again keeps the display as it is, but the results are still
    // recalculated.
    if (engine.mode !== before) engine.resetUI();
    recalculate(engine);
  }

  async showSwitcher(): Promise<void> {
    const { engine, globalVars, navigation, dialogs } = this.needs;
    // While watching a stream, the user is told the mode and cannot switch it here.
    if (globalVars.lumetra)
      return dialogs.tell(`Active Mode: ${MODE_LABELS[engine.mode] ?? engine.mode}`, '', 'Dismiss');
    await navigation.modal('ActiveModePage', { isModal: true }, STAYS_OPEN);
    engine.resetUI();
  }

  async openModal(): Promise<void> {
    await this.needs.navigation.modal('AboutPage', { modal: true });
  }

  async goToSettings(): Promise<void> {
    const { globalVars, navigation } = this.needs;
    // These are the values at the time of opening; the engine catches up with changes after the
    // page has closed.
    await navigation.modal('VOZSettingsPage', {
      touchIndicators: globalVars.getTouchIndicators(),
      screenAwake: globalVars.getScreenAwake(),
      seaLevel: globalVars.getSeaLevel(),
    });
    this.functionForDidEnter();
  }

  async showStreamModal(): Promise<void> {
    await this.needs.navigation.modal('LumetraStreamPage');
  }

  async swipeDisplay(direction: 'left' | 'right' | 'up'): Promise<void> {
    if (direction === 'left') this.needs.engine.stepForward();
    else if (direction === 'right') this.needs.engine.stepBackward();
    else await this.showModal('list');
  }

  // Guided charge

  /** The edit button of the step on show. */
  async routeEditButton(): Promise<void> {
    const step = this.needs.engine.charge_airflow_current_step;
    // The hint is needed because the guided charge is not an information view: without it,
    // `bottom1` would open a card. 'airflow' below needs none, as it names its picker.
    if (step === STEP.refrigerant) await this.showModal('bottom1', 'info');
    else if (step === STEP.nominalAirflow) await this.showModal('airflow');
    else await this.chargeEntries.ask(step);
  }
}

/**
 * Accepts an array or its JSON text and gives an empty list for everything else. The call to
 * itself checks the parsed value by the same rule: '[1,2]' gives two items, '{"a":1}' gives none,
 * and a text that was encoded twice is unpacked twice. Broken JSON also ends as an empty list, so
 * `devices` is an array in every case.
 */
function deviceList(stored: unknown): unknown[] {
  if (typeof stored !== 'string') return Array.isArray(stored) ? stored : [];
  try {
    return deviceList(JSON.parse(stored));
  } catch {
    return [];
  }
}
