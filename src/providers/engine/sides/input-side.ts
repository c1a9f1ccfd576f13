/*
 * Brings values into the engine and lets it start over: resets, choices about the system,
 * captures, imports, scans, weather and demo data. The methods are thin; the work is done by
 * functions of other modules, which mostly receive the engine itself and share its state. What the
 * class adds is order: a demo is left before calculations run or a document is imported, and
 * submitted readings are followed before the heating gauges are reset. Construction ends with the
 * resets, so they can rely on the fields that RecordsSide has set up by then.
 */
import type { LogTag } from '../state/engine-state';
import type { RefrigerantRecord, Side } from '../formulas/refrigerant-table';
import * as capture from '../state/capture';
import { initChargeAirflow, stopTimer } from '../state/charge-reset';
import type { Collaborators } from '../state/collaborators';
import { gasFurnaceDemoData, loadDemoSet } from '../demo/demo-sets';
import { returnRefrigerant } from '../equipment/running-demo';
import { kickOffDemo } from '../demo/playback';
import { functionForDidEnter } from './entering';
import { emptyHeatingTrendLog } from '../state/heating-defaults';
import type { FiringStage, HeatingKey, StageSuffix } from '../state/heating-keys';
import { checkForLowFire, getNextCell, makeHeatingActive } from '../state/heating-stage';
import { isHeard } from '../state/live-readings';
import { readAnalyzerCode, type AnalyzerTest } from '../import/analyzer-code';
import { readDocument } from '../import/document';
import { importData } from '../import/import-data';
import { checkCombustionValue } from '../import/flue-gas';
import { decodedDataController, isGasInputCustom, setSourceAndValue } from '../import/scanned-test';
import type { DataKey, Reading } from '../state/keys';
import { RecordsSide } from './records-side';
import * as refrigerantChoice from '../system/refrigerant-choice';
import { followSubmitted } from '../saved-tests/furnace-readings';
import * as resets from '../equipment/resets';
import * as choices from '../system/system-choices';
import * as inputs from '../system/system-inputs';
import * as weather from '../system/weather';

/** How values come into the engine, and how it starts over. */
export abstract class InputSide extends RecordsSide {
  /**
   * The read in progress, which simultaneous callers share. It is undefined while none is running,
   * and says nothing about whether the table is there: `refrigerants` tells that.
   */
  private loading?: Promise<RefrigerantRecord[]>;

  /**
   * The parent has to be built first, because its fields `visit` and `typedReadings` come into
   * being there. The three calls go through `this`, so an override in a subclass would run before
   * that subclass's own fields are initialised, and must not use them.
   */
  constructor(collaborators: Collaborators) {
    super(collaborators);
    this.initializeValues();
    this.initializeHeatingValues();
    this.initChargeAirflow();
  }

  /**
   * Both steps come before the calculation, so that it works on the state they leave. Moved behind
   * `super`, they would change the state under results already calculated.
   */
  override runCalculations(tag?: LogTag, settles?: boolean): void {
    this.giveWayToInstruments();
    returnRefrigerant(this);
    super.runCalculations(tag, settles);
  }

  /**
   * Leaves the demo first, as `runCalculations` does, but doesn't call `returnRefrigerant`.
   */
  override checkHeatingTargets(tag?: LogTag): void {
    this.giveWayToInstruments();
    super.checkHeatingTargets(tag);
  }

  /** Ends a demo as soon as an instrument sends: it is there for showing the app without any. */
  private giveWayToInstruments(): void {
    // Without a demo the instruments aren't even asked about, so the check costs next to nothing
    // in each calculation. The call passes no argument, whereas an import or a scan tells whether
    // flue gas readings are coming.
    if (this.demo && isHeard(this)) this.typedReadings.returnFromDemo();
  }

  // Starting over

  initializeValues(): void {
    resets.initializeValues(this);
  }

  initializeHeatingValues(): void {
    resets.initializeHeatingValues(this);
  }

  resetData(): void {
    resets.resetData(this);
  }

  resetDataHeating(): void {
    // Notes what was cleared on the gauges just now, or it would come back as submitted.
    followSubmitted(this);
    resets.resetDataHeating(this);
  }

  /**
   * Keeps the order of `resetDataHeating`: once the reset has run, `followSubmitted` could no
   * longer see what the gauges held.
   */
  startOver(): void {
    followSubmitted(this);
    resets.startOver(this);
  }

  /**
   * The reset is handed over as a function instead of being run here, so `outliveDemo` decides
   * when it happens and can act both before and after it.
   */
  endDemo(): void {
    this.typedReadings.outliveDemo(() => resets.endDemo(this));
  }

  restartTrend(): void {
    resets.restartTrend(this);
  }

  restartTrendHeating(): void {
    resets.restartTrendHeating(this);
  }

  /** The measuring screen calls it each time it comes to the front. */
  functionForDidEnter(): void {
    // The bare name means the imported function, not this method, which could be reached through
    // `this` alone. So it is no recursion; `initChargeAirflow`, `stopTimer`, `importData` and
    // others here work the same way.
    functionForDidEnter(this);
  }

  initChargeAirflow(): void {
    initChargeAirflow(this);
  }

  stopTimer(): void {
    stopTimer(this);
  }

  // The system under test

  /** The refrigerant table, read once; asking again after a failure reads it again. */
  async getRefrigerants(): Promise<RefrigerantRecord[]> {
    // An empty table counts as not yet read.
    if (this.refrigerants.length) return this.refrigerants;
    // If three pages ask at once, the first starts the read and the other two get the same
    // promise, so the file is read once. `finally` clears the field after success and failure
    // alike; a failure reaches all three, and the fourth call starts afresh. Its callback runs
    // later than the assignment even for a promise already settled, so it can't be overwritten by
    // it.
    this.loading ??= refrigerantChoice.loadRefrigerants(this).finally(() => (this.loading = undefined));
    return this.loading;
  }

  /** The table's file as it ships with the app. */
  refrigerantData(): Promise<unknown> {
    return this.collaborators.refrigerantData();
  }

  makeRefrigerantActive(name: string): void {
    refrigerantChoice.makeRefrigerantActive(this, name);
  }

  /**
   * Judges by the refrigerant active at the moment of the call. `lower` may be undefined, which
   * callers must tell apart from a bound of 0.
   */
  getRefrigerantTemperatureBounds(side: Side): { lower: number | undefined } {
    return refrigerantChoice.getRefrigerantTemperatureBounds(this.refrigerant, side);
  }

  makeAirflowActive(perTon: Reading, recalculates = false): void {
    choices.makeAirflowActive(this, perTon, recalculates);
  }

  makeSEERActive(band: Reading, recalculates = false, customDifference?: Reading): void {
    choices.makeSEERActive(this, band, recalculates, customDifference);
  }

  makeMeteringDeviceActive(device: string, recalculates = false): void {
    choices.makeMeteringDeviceActive(this, device, recalculates);
  }

  makeSystemInfoActive(info: inputs.SystemInfo): void {
    inputs.makeSystemInfoActive(this, info);
  }

  makeInputDataActive(input: inputs.InputData): void {
    inputs.makeInputDataActive(this, input);
  }

  /** The refrigerant says nothing about the metering device: the technician chooses that himself. */
  setMeteringDeviceType(_refrigerant: string, _tonnage: Reading): void {}

  changeUnits(kind: string): void {
    resets.changeUnits(this, kind);
  }

  // Firing stages and cells

  makeHeatingActive(stage?: StageSuffix | null): void {
    makeHeatingActive(this, stage);
  }

  /**
   * The empty suffix is a value of its own: `combustionCaptured` and `combustionScanned` then
   * build their keys with it.
   */
  resetActiveStageOrCell(): void {
    this.active_heating_stage_or_cell = '';
  }

  getNextCell(cell: number): StageSuffix {
    return getNextCell(this, cell);
  }

  /**
   * Goes by the suffix it is given, not by the active stage.
   */
  checkForLowFire(stage: StageSuffix): FiringStage {
    return checkForLowFire(stage);
  }

  // Demo data: callers set the test mode

  gasFurnaceDemoData(): void {
    gasFurnaceDemoData(this);
  }

  kickOffDemo(): void {
    kickOffDemo(this);
  }

  // Readings that are captured, imported, scanned or looked up

  captureMeasurements(group: capture.CaptureGroup): void {
    // Stamps the present time on readings of the group that have a source label, for the circuit
    // on the screen. A reading without a label is passed over and stays unmarked.
    capture.captureMeasurements(this, group);
  }

  /**
   * Takes the marks off and frees readings no longer sent. A total static pressure labelled as
   * calculated goes too when one of its two ends is emptied: without the return, a sum of return
   * and supply means nothing.
   */
  clearCapturedMeasurements(group: capture.CaptureGroup): void {
    capture.clearCapturedMeasurements(this, group);
  }

  /**
   * Marks the key whether or not it has a source, unlike the capture of a group. `heating` picks
   * the family of values; left out, it means cooling.
   */
  captureMeasurement(key: DataKey | HeatingKey, heating?: boolean): void {
    capture.captureMeasurement(this, key, heating);
  }

  clearMeasurement(key: DataKey | HeatingKey, heating?: boolean): void {
    capture.clearMeasurement(this, key, heating);
  }

  combustionCaptured(): boolean {
    return capture.combustionCaptured(this);
  }

  combustionScanned(): boolean {
    return capture.combustionScanned(this);
  }

  importData(document: unknown): void {
    // Leaving the demo comes first, so that it can't undo what the import writes. A document that
    // can't be read gives undefined here, and `importData` still receives it as it came.
    this.typedReadings.returnFromDemo(readDocument(document)?.isFlueGas);
    importData(this, document);
  }

  checkCombustionValue(value: Reading): number | undefined {
    return checkCombustionValue(value);
  }

  /** A combustion analyzer's QR code; null when the text is another one, of which `decodedDataController` tells. */
  qrDecoder(text: string): AnalyzerTest | null {
    return readAnalyzerCode(text);
  }

  /**
   * A null test leaves a running demo alone, yet goes on to the function, which has to deal with
   * it.
   */
  decodedDataController(test: AnalyzerTest | null): void {
    if (test) this.typedReadings.returnFromDemo(true);
    decodedDataController(this, test);
  }

  setSourceAndValue(key: HeatingKey, value: Reading): void {
    setSourceAndValue(this, key, value);
  }

  isGasInputCustom(): boolean {
    return isGasInputCustom(this);
  }

  getWeatherData(withFeedback: boolean): Promise<void> {
    return weather.getWeatherData(this, withFeedback);
  }

  renewWeather(): Promise<void> {
    return weather.renewWeather(this);
  }

  runDevWeather(): Promise<void> {
    return weather.runDevWeather(this);
  }

  setOutdoorAirTemp(label: string): void {
    weather.setOutdoorAirTemp(this, label);
  }

  // The app itself calls none of the following.

  initializeDatalogHeating(): void {
    this.datalog_heating = emptyHeatingTrendLog();
  }

  /**
   * The loaders from here on differ just in the name of their set, which `loadDemoSet` must know.
   */
  defaultData(): void {
    loadDemoSet(this, 'normal');
  }

  defaultDataR22(): void {
    loadDemoSet(this, 'normalR22');
  }

  defaultHeatPumpData(): void {
    loadDemoSet(this, 'heatPump');
  }

  defaultNISTDataHP(): void {
    loadDemoSet(this, 'nonInvasiveHeatPump');
  }

  defaultNISTData(): void {
    loadDemoSet(this, 'nonInvasive');
  }

  fixedLowAirflowData(): void {
    loadDemoSet(this, 'lowAirflow');
  }

  refrigerantOverchargeData(): void {
    loadDemoSet(this, 'overcharged');
  }

  refrigerationDemoData(): void {
    loadDemoSet(this, 'refrigeration');
  }

  emulatorData(): void {
    loadDemoSet(this, 'emulator');
  }
}
