/*
 * Carries out what the measuring screen's buttons ask for, working on the shared engine and the
 * global variables. Taps on the panel are sent to their method by one switch, while the action
 * sheet builds its list from the present state. Most methods change the engine first and then
 * recalculate, redraw or store, and that order matters where a later step reads what an earlier
 * one wrote. Saving goes through checks that may refuse it or ask the user. Capturing a manifold
 * pressure, stepping back and resetting share the furnace readings and their "captured" flags,
 * which tell how far the clocking has come.
 */
import type { PanelTap } from '../../../components/measuring/panels';
import { isEntered } from '../../../providers/engine/formulas/presence';
import { emptyStabilityWindows } from '../../../providers/engine/state/cooling-defaults';
import { recalculate, recalculateHeating } from '../../../providers/engine/pass/recalculate';
import { keepCharge, showGuidedCharge } from '../../../providers/engine/state/charge-progress';
import { chargeOtherCircuit } from '../../../providers/engine/state/charge-reset';
import { STEP } from '../../../providers/engine/state/charge-procedure';
import { isReturned } from '../../../providers/engine/state/submitted-readings';
import { replacesFurnaceTests } from '../../../providers/engine/saved-tests/placement';
import { halfInHand } from '../../../providers/engine/saved-tests/test-in-hand';
import { hasStage } from '../../../providers/engine/state/heating-stage';
import { isTitle24Type } from '../../../providers/global-vars/project-types';
import { STAGING, wasBenchmarked, type ProjectRecord } from '../../../providers/global-vars/records';
import { aimLowFire, rescaleGasInput } from '../../../providers/instruments/manifold-sequence';
import { clearBenchmark } from '../../pickers/efficiency/clear-benchmark';
import { turnToNextStage } from '../../measure/furnace/stage';
import { SnapshotGates } from '../../project/tune-up/snapshot-gates';
import { MeasuringRoutes } from './routing';

/**
 * Compared with the engine's mode when a benchmark is set, and with the topic when help is asked
 * for.
 */
const HEAT_PUMP_MODES = ['Heat Pump', 'nist-efficiency-hp'];

const HEAT_PUMP_HELP =
  'The active Zelvora UI is intended for use with Heat Pumps in heating mode. To change, go to the Project tab > Measurements and tap "Active Mode" to switch the active testing mode.';
const TESTO_SHARING =
  'To use measurements from the Testo 550 or 557, use the Testo Refrigeration app and tap the "Share" button.';

const SAVED_ELSEWHERE = 'The measurements of this project are saved on the Project tab.';
const NO_SNAPSHOTS =
  'This test mode saves no snapshots. To save one, tap the title, then Project Info, and choose a system test as the test mode.';

/** What the measuring screen's buttons do without opening a page of measurements. */
export abstract class MeasuringActions extends MeasuringRoutes {
  /**
   * Looked up on each read, so it follows a change of project. Code that waits for an answer has
   * to keep the earlier record to notice such a change.
   */
  private get project(): ProjectRecord | undefined {
    const { globalVars } = this.needs;
    return globalVars.projectOf();
  }

  /**
   * Goes by the mode in the global variables, while the trend button and the benchmark check read
   * the engine's own mode.
   */
  private get showsFurnace(): boolean {
    return this.needs.globalVars.mode === 'Gas Furnace';
  }

  /** A button of the panel under the cells. */
  async perform(tap: PanelTap): Promise<void> {
    const { engine } = this.needs;
    switch (tap.do) {
      case 'open':
        return this.showModal(tap.position);
      case 'testo':
        return this.testTesto(tap.application);
      case 'capture':
        return this.captureManifoldPressure(tap.stage);
      case 'weather':
        return engine.getWeatherData(true);
      case 'scan':
        return this.barcodeClick();
      case 'units':
        return engine.changeUnits('weight');
      case 'clear log':
        return this.clearRefrigerantChargeLog();
      case 'tare':
        return this.zeroScale();
      case 'log and tare':
        return this.zeroScale('log_tare');
      case 'clock back':
        return this.clockMeterBack();
      case 'clock reset':
        return this.resetClockMeter();
    }
  }

  // Snapshots

  async showActionSheet(): Promise<void> {
    const { dialogs } = this.needs;
    const actions = this.offeredActions();
    const chosen = await dialogs.choose('Actions', [...actions.keys(), 'Cancel']);
    // The labels are the keys of the map. "Cancel" is not among them, so cancelling or closing the
    // sheet without a choice finds no action and does nothing.
    actions.get(chosen ?? 'Cancel')?.();
  }

  /**
   * The order of insertion is the order of the buttons. The map is built for each opening, because
   * recording, benchmarks and trends change in between.
   */
  private offeredActions(): Map<string, () => void> {
    const { engine, globalVars } = this.needs;
    const benchmarked = wasBenchmarked(globalVars.equipmentOf());
    const actions = new Map<string, () => void>();
    // A furnace is asked about first and can be saved in a program's project too; other modes
    // offer saving only outside the programs.
    if (this.showsFurnace) actions.set('Save Snapshot', () => void this.saveRecordHeating());
    else if (!globalVars.projectIsZUZ() && !globalVars.projectIsT24())
      actions.set('Save Snapshot', () => this.saveRecord());
    if (this.offersBenchmark())
      actions.set(benchmarked ? 'Set New Benchmark' : 'Set Benchmark', () => void this.setBenchmark());
    if (benchmarked) actions.set('Clear Benchmark', () => this.clearBenchmark());
    if (this.showsFurnace) {
      if (engine.datalog_heating.time_elapsed.length) actions.set('Restart Trends', () => engine.restartTrendHeating());
    } else if (engine.datalog.time_elapsed.length) actions.set('Restart Trends', () => engine.restartTrend());
    actions.set('Connect Instruments', () => void this.goToGaugeSelection());
    return actions;
  }

  /**
   * Decides only whether the button appears. Staging and the heat pump modes are not excluded
   * here; the user learns the reason from setBenchmark after tapping.
   */
  private offersBenchmark(): boolean {
    const { engine, globalVars } = this.needs;
    return (
      !engine.recording &&
      Boolean(globalVars.activeProject) &&
      !isTitle24Type(this.project?.specialProjectType) &&
      !this.showsFurnace
    );
  }

  async record(): Promise<void> {
    const { engine, dialogs } = this.needs;
    if (this.showsFurnace) return this.saveRecordHeating();
    // With an empty trend there is nothing to restart, so the snapshot is saved without a
    // question.
    if (!engine.datalog.time_elapsed.length) return this.saveRecord();
    const chosen = await dialogs.choose('Save Options', ['Save Snapshot', 'Restart Trends', 'Cancel']);
    if (chosen === 'Save Snapshot') this.saveRecord();
    else if (chosen === 'Restart Trends') engine.restartTrend();
  }

  saveRecord(): void {
    // A false result from the engine means that no snapshot was begun, and the user is told why.
    if (!this.needs.engine.startSnapshot()) this.tellOfNoSnapshot();
  }

  /** "Finish" of the guided charge. */
  finishCharge(): void {
    if (!this.needs.engine.finishChargeAirflow()) this.tellOfNoSnapshot();
  }

  private tellOfNoSnapshot(): void {
    const { dialogs, globalVars } = this.needs;
    const isProgram = globalVars.projectIsZUZ() || globalVars.projectIsT24();
    void dialogs.tell('Snapshot Not Saved', isProgram ? SAVED_ELSEWHERE : NO_SNAPSHOTS, 'OK');
  }

  async saveRecordHeating(): Promise<void> {
    // The check may wait for the user, so the readings saved are those in the engine after the
    // answer, not those at the tap.
    if (await this.mayReplace()) this.needs.engine.saveTemporaryTestHeating('Gas Furnace Data', 'Gas Furnace Test');
  }

  /**
   * Whether the test may be saved. A program keeps one furnace test from before the work and one from after it, and the
   * first can't be measured again.
   */
  private async mayReplace(): Promise<boolean> {
    const { project } = this;
    // Without a project, or where tests are not replaced, nothing can be lost and no question is
    // needed.
    if (!project || !replacesFurnaceTests(project)) return true;
    const { dialogs, engine, globalVars: vars } = this.needs;
    const half = halfInHand(engine);
    // The gates are tied to the half found here. If the first one refuses, the second is not run,
    // so the user gets no further message.
    const gates = new SnapshotGates({ dialogs, engine, vars }, half);
    if (!(await gates.mayTakePlace()) || !(await gates.checkMeasured())) return false;
    // A link may have opened another project while the question stood, or a colleague's test has come.
    return this.project === project && halfInHand(engine) === half;
  }

  // Dials, trend and guided charge

  showTrending(): void {
    const { engine } = this.needs;
    if (!engine.showTrend && !engine.showChargeAirflow) {
      engine.showTrend = engine.showTrendPressed = true;
      engine.custom_title = 'Trending';
      engine.changeChart(engine.activeBottomView);
    } else if (engine.showTrend && !engine.showChargeAirflow && engine.mode === 'efficiency') this.showGuidedCharge();
    else this.hideGuidedCharge();
  }

  /** Back to the dials, from the trend as well. */
  hideGuidedCharge(): void {
    const { engine } = this.needs;
    engine.showTrend = engine.showTrendPressed = engine.showChargeAirflow = false;
    engine.custom_title = '';
    this.showView(this.showsFurnace ? 'info_heating' : 'info');
  }

  showGuidedCharge(): void {
    const { engine } = this.needs;
    // The imported function of the same name, not this method, so nothing calls itself here.
    showGuidedCharge(engine);
    this.showView(engine.activeBottomView);
  }

  private showView(view: string): void {
    const { engine } = this.needs;
    engine.activeBottomView = view;
    // The view changes at once, but its factors and points follow in a later task, after the
    // calling code has finished. Whoever reads them right after the call still finds the old ones.
    setTimeout(() => {
      engine.getActiveDisplayFactors(view);
      engine.updatePoints();
    });
  }

  // Benchmarks

  async setBenchmark(): Promise<void> {
    const { engine, globalVars, dialogs } = this.needs;
    // Staging counts as an active project elsewhere, so it needs this check of its own. It comes
    // before the mode, and only one reason is given when both apply.
    if (globalVars.activeProject === STAGING)
      return dialogs.tell('Cannot Set Benchmark', 'You must be in a project to set a benchmark.', 'Dismiss');
    if (HEAT_PUMP_MODES.includes(engine.mode))
      return dialogs.tell('Cannot Set Benchmark', 'Benchmarks can be set in cooling mode only.', 'Dismiss');
    engine.benchmarkData();
  }

  clearBenchmark(): void {
    const { engine, globalVars } = this.needs;
    // Calls the imported function, not this method. Without a benchmark nothing is touched.
    if (wasBenchmarked(globalVars.equipmentOf())) clearBenchmark(engine, globalVars, 'Standard');
  }

  // Refrigerant and circuits

  async clearRefrigerantChargeLog(): Promise<void> {
    const { engine, dialogs } = this.needs;
    const answer = await dialogs.ask(
      'Confirm Clear',
      'Please confirm that you would like to clear your refrigerant adjustment value.',
      ['Confirm', 'Cancel'],
      { in: 'message' },
    );
    // Closing the dialog counts as a refusal; only the explicit "Confirm" clears anything.
    if (answer !== 'Confirm') return;
    // Total and log are emptied together, since the total would otherwise stand for entries that
    // are gone. Storing comes last, to keep the emptied state.
    engine.data.refrigerant_charge_log_total = 0;
    engine.data.refrigerant_charge_log = [];
    keepCharge(engine);
  }

  async zeroScale(action?: 'log_tare'): Promise<void> {
    const { engine, fp } = this.needs;
    // Has to run before the scale is zeroed, and the charge is kept only after the zeroing has
    // been awaited. A plain tare does neither.
    if (action === 'log_tare') engine.visit.beforeCharging();
    await fp?.zeroPressure({ serial: fp.probes_mapped['scale'] ?? '', type: 'Refrigerant Scale' }, action);
    if (action === 'log_tare') keepCharge(engine);
  }

  switchCircuit(): void {
    const { engine, globalVars } = this.needs;
    // May be stored as text. Without equipment this is NaN, every comparison with it is false, and
    // the screen stays on circuit 1.
    const circuits = Number(globalVars.equipmentOf()?.num_of_circuits);
    const current = engine.circuit_number || 1;
    // Circuit 1 is stored as an empty string and counted as 1. Of three circuits, 1 leads to 2, 2
    // to 3, and 3 back to 1; a number above four still turns back after 4.
    if (current < circuits && current < 4) engine.circuit_number = (current + 1) as 2 | 3 | 4;
    else engine.circuit_number = '';
    // Nothing that was seen of the other circuit says how steady this one is.
    engine.datalog_stability = emptyStabilityWindows();
    // With a single circuit the tap ends where it began, and the guided charge must not be reset
    // for that.
    if ((engine.circuit_number || 1) !== current) {
      chargeOtherCircuit(engine);
      // A guided charge that stands at its beginning has no progress worth storing.
      if (engine.charge_airflow_current_step !== STEP.begin) keepCharge(engine);
    }
    // Happens for a single circuit as well. The trend starts afresh before the recalculation for
    // the circuit now shown.
    engine.restartTrend();
    recalculate(engine);
  }

  // Clocking the gas meter

  async captureManifoldPressure(stage: 'before' | 'after' | 'low_fire'): Promise<void> {
    const { engine, globalVars } = this.needs;
    const { data_heating: data } = engine;
    const key = stage === 'low_fire' ? 'pressure_manifold_low_fire' : 'pressure_manifold';
    const pressure = data[key];
    // One that was submitted earlier, or is captured as that before, says nothing about how the valve stands now.
    const isOld = stage === 'after' && engine.results.heating.has(key) && pressure === data.pressure_manifold_before;
    // A missing, old or handed-back reading opens the pressure page instead. Nothing has been
    // written up to here, so the stage stays open and can be captured later.
    if (!isEntered(pressure) || isOld || isReturned(engine, key)) return this.showModal('list-pressures');
    const slot = `pressure_manifold_${stage}` as const;
    data[slot] = pressure;
    data[`${slot}_captured`] = true;
    // The input follows the root of the pressure: 80000 clocked at 3 becomes about 86410 once 3.5
    // is captured after the adjustment. The pressure has to be in its slot before this call.
    rescaleGasInput(data, slot);
    if (stage === 'after') {
      // Follows the correction above, so that the low fire is aimed with the corrected input. A
      // rated low fire of 0.65 of that input gives 3.5 × 0.65², about 1.479.
      aimLowFire(engine, globalVars.equipmentOf());
      // A single fire has one pressure for both. A low fire of its own may have been measured before.
      if (!hasStage(engine, '_low_fire')) data.pressure_manifold_low_fire = pressure;
      // Runs after the line above, which may just have filled in the low-fire pressure.
      rescaleGasInput(data, 'pressure_manifold_low_fire');
    }
    // Recalculated first, then kept in the project's record, then stored, so that what is stored
    // includes the new results.
    recalculateHeating(engine);
    engine.keepFurnaceReadings();
    await globalVars.storeProjectStructure();
  }

  /**
   * The engine can be handed in; without an argument the screen's own is used.
   */
  switchStage(engine = this.needs.engine): void {
    turnToNextStage(engine);
  }

  /**
   * Undoes one step per call, the latest first. With everything captured, four calls release the
   * low fire, then "after", then the clocked input, then "before". When no case fits, only the
   * display and the results are refreshed.
   */
  clockMeterBack(): void {
    const { engine } = this.needs;
    const { data_heating: data, targets_heating: targets } = engine;
    const clocked = isEntered(data.gas_input);
    const { pressure_manifold_before_captured: before, pressure_manifold_after_captured: after } = data;
    // The clocked input and its uncorrected twin go together; a leftover twin would be the base of
    // the next correction.
    if (clocked && before && !after) {
      data.gas_input = data.gas_input_before = undefined;
      targets.pressure_manifold_after = undefined;
      // With the input gone the valve is not being adjusted yet, so the target moves from "after"
      // back to "before".
      targets.pressure_manifold_before = 3.5;
    } else if (!clocked && before) data.pressure_manifold_before_captured = false;
    else if (data.pressure_manifold_low_fire_captured) data.pressure_manifold_low_fire_captured = false;
    else if (clocked && after) data.pressure_manifold_after_captured = false;
    engine.getActiveDisplayFactors(engine.activeBottomView);
    recalculateHeating(engine);
  }

  /**
   * Starts over in one go, whatever has been captured. The present manifold pressure is filled in
   * as "before" but not marked as captured, so it still has to be confirmed.
   */
  resetClockMeter(): void {
    const { engine } = this.needs;
    Object.assign(engine.data_heating, {
      gas_input: undefined,
      gas_input_before: undefined,
      pressure_manifold_before: engine.data_heating.pressure_manifold,
      pressure_manifold_before_captured: false,
      pressure_manifold_after: undefined,
      pressure_manifold_after_captured: false,
      pressure_manifold_low_fire_captured: false,
    });
    // The targets go back together with the readings: "before" has its aim again and "after" has
    // none until the meter is clocked anew.
    Object.assign(engine.targets_heating, {
      pressure_manifold: 3.5,
      pressure_manifold_ideal_low: 0.3,
      pressure_manifold_ideal_high: 0.3,
      pressure_manifold_before: 3.5,
      pressure_manifold_before_ideal_low: 0.3,
      pressure_manifold_before_ideal_high: 0.3,
      pressure_manifold_after: undefined,
      pressure_manifold_after_ideal_low: undefined,
      pressure_manifold_after_ideal_high: undefined,
    });
    recalculateHeating(engine);
  }

  // Other apps and instruments

  async testTesto(application: 'pressuretemperature' | 'btuh'): Promise<void> {
    const { engine, dialogs } = this.needs;
    // With this instrument active, pressures and temperatures come from its own app, so the user
    // gets instructions and no app is opened. The other application is started in either case.
    if (application === 'pressuretemperature' && engine.testoActive557)
      return dialogs.tell('Share from Testo Refrigeration App', TESTO_SHARING, 'Dismiss');
    await this.launchExternalApp(
      `testosmartprobes://start?userinfo=targetapplication=${application},language=en_EN,tutorial=false,targetapplicationlocked=true,zvdata=test123&bundleid=zv`,
    );
  }

  async launchExternalApp(address: string): Promise<void> {
    await this.needs.browser.outside(address);
  }

  /** Reads the flue-gas test that an analyzer shows as a code. */
  async barcodeClick(): Promise<void> {
    const { engine, scanner } = this.needs;
    const code = await scanner.scan();
    // A cancelled scan, an empty text or another kind of code leaves the readings as they are.
    if (!code.text || code.cancelled || code.format !== 'QR_CODE') return;
    engine.decodedDataController(engine.qrDecoder(code.text));
  }

  // Help

  async goToHelpSection(topic: string): Promise<void> {
    const { navigation, dialogs } = this.needs;
    if (topic === 'nist') await navigation.modal('HelpSubPage', { modal: true, type: 'nist' });
    else if (HEAT_PUMP_MODES.includes(topic)) await dialogs.tell('Heat Pump Mode', HEAT_PUMP_HELP, 'Dismiss');
  }
}
