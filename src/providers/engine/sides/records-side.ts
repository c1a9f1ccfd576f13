/*
 * Connects the engine's live state with a project's stored records: snapshots and tests, furnace
 * readings, customers and equipment, program copies and submissions. Two objects made with the
 * engine, `visit` and `typedReadings`, accompany it, and the methods that change project, user or
 * unit tell them in a fixed order before or after the records are touched. The remaining methods
 * mostly pass the engine on to functions that read and write its shared state. Several return a
 * promise or a success flag, which the caller has to heed.
 */
import type { PassFail } from '../formulas/title24-superheat';
import { processImages, type PhotoBlock } from '../saved-tests/photos';
import { gatherProjectData, type ProjectSubmission } from '../programs/submission';
import type { Data } from '../state/families';
import type { HeatingKey } from '../state/heating-keys';
import type { HeldReadings } from '../state/held-readings';
import * as benchmarks from '../equipment/benchmarks';
import * as clearing from '../state/clearing';
import { extend } from '../../global-vars/copies';
import type { TestHalf } from '../../global-vars/fields/program-tasks';
import { aboutTest } from '../../global-vars/earlier-systems';
import { followCorrectedSystem } from '../saved-tests/corrected-system';
import * as equipmentCopy from '../equipment/active-system';
import * as olderRecords from '../saved-tests/older-records';
import * as programs from '../saved-tests/program-copies';
import { CalculationSide } from './calculation-side';
import { beginUnit } from '../equipment/begin-unit';
import * as snapshots from '../saved-tests/snapshots';
import { enterTestHalf, type MeasurementGroup } from '../saved-tests/test-half';
import { makeID, type TestKind } from '../saved-tests/test-record';
import * as checks from '../saved-tests/title24-checks';
import type { FurnaceGroup } from '../completion/required-readings';
import * as furnace from '../saved-tests/furnace-readings';
import * as unsaved from '../saved-tests/test-in-hand';
import { heldReadings } from '../visit/gather-held';
import { TypedReadings } from '../visit/typed-readings';
import { Visit } from '../visit/visit';

/** How the engine's state becomes part of a project's records, and comes back from them. */
export abstract class RecordsSide extends CalculationSide {
  /**
   * Must stand above `typedReadings`, which takes it as an argument: fields are initialised from
   * top to bottom. Both get the engine while it is still under construction, after
   * CalculationSide's constructor and before the fields of subclasses, so their constructors may
   * keep the reference but shouldn't count on a finished engine.
   */
  readonly visit = new Visit(this);
  readonly typedReadings = new TypedReadings(this, this.visit);

  /**
   * Inside the method the bare name is the imported function, so this doesn't call itself. The
   * same holds for `extend`, `heldReadings`, `beginUnit` and others below.
   */
  makeID(): string {
    return makeID();
  }

  extend<T extends object>(target: T, source: object): T {
    return extend(target, source);
  }

  // Tests

  override beforeTest(): void {
    // The visit is told first, and the typed readings follow the instruments after that. Nothing
    // inherited is called, so a step added to the parent's `beforeTest` wouldn't run here.
    this.visit.beforeTest();
    this.typedReadings.followInstruments(true);
  }

  startSnapshot(action?: string): boolean {
    return snapshots.startSnapshot(this, action);
  }

  saveTemporaryTest(type: string, kind?: TestKind): boolean {
    return snapshots.saveTemporaryTest(this, type, kind);
  }

  saveTemporaryTestHeating(type: string, kind?: TestKind): boolean {
    return snapshots.saveTemporaryTestHeating(this, type, kind);
  }

  takeSnapshot(type: string, kind?: TestKind): boolean {
    return snapshots.takeSnapshot(this, type, kind);
  }

  takeSnapshotHeating(type: string, kind?: TestKind): boolean {
    return snapshots.takeSnapshotHeating(this, type, kind);
  }

  fileDuctTest(): void {
    snapshots.fileDuctTest(this);
  }

  takeDuctTest(type: string, kind: string): void {
    snapshots.takeDuctTest(this, type, kind);
  }

  turnToTest(test: unsaved.ProjectTest): void {
    unsaved.turnToTest(this, test);
  }

  beginReadings(): void {
    unsaved.beginReadings(this);
  }

  /** Without a `half`, keeps the readings of the test in hand. */
  keepFurnaceReadings(half: TestHalf = unsaved.halfInHand(this), group?: FurnaceGroup): void {
    // The default for `half` is worked out anew at each call, so it names the test in hand at that
    // moment, not the one at start-up. Passing undefined has the same effect, which lets a caller
    // give a `group` alone.
    furnace.keepFurnaceReadings(this, half, group);
  }

  /**
   * Goes by way of the test in hand, while its two neighbours speak to the furnace readings
   * directly.
   */
  takeFurnaceReadings(): void {
    unsaved.returnToFurnace(this);
  }

  openFurnaceTest(half: TestHalf): void {
    furnace.openFurnaceTest(this, half);
  }

  /** Pages of a utility program's test call this when they open; see the function. */
  enterTestHalf(section: string | null | undefined, group?: MeasurementGroup): Data | undefined {
    // The section may be missing and is passed on unchecked. The result may be undefined, so a
    // page can't take its data for granted.
    return enterTestHalf(this, section, group);
  }

  // Records of the first releases

  /** Name, email, address, address2, city, state, zip and phone. */
  saveTemoraryCustomer(...texts: olderRecords.CustomerTexts): void {
    // The visit settles its customer before the new texts are stored, so that it still finds the
    // earlier ones.
    this.visit.settleCustomer();
    // The texts arrive as one tuple and are known by position alone: leaving out an empty
    // `address2` would move the city into its place.
    olderRecords.saveTemporaryCustomer(this, texts);
  }

  /** Certificate, system type, then make, model and serial of condenser, air handler and evaporator. */
  saveTemoraryEquip(...texts: olderRecords.EquipmentTexts): void {
    olderRecords.saveTemporaryEquipment(this, texts);
  }

  saveData(): Promise<void> {
    return olderRecords.saveData(this);
  }

  // The system under test and its project

  override heldReadings(): HeldReadings | undefined {
    return heldReadings(this);
  }

  activateProject(projectKey: string): void {
    // Has to come first: `turnToProject` is given no key, so the new project must already stand in
    // the global state. The equipment follows last, when the typed readings have turned.
    this.globalVars.activeProject = projectKey;
    this.typedReadings.turnToProject();
    equipmentCopy.activateProject(this, projectKey);
  }

  /** Lets another user of the phone begin in the quick tests, with empty gauges. All records must have been read. */
  beginUser(): void {
    // Runs twice on purpose. This call still sees the state of the former user; the one at the end
    // sees what `setActiveDisplay` has put on the screen for the next. Without the first, readings
    // not yet kept could be lost in the change.
    this.typedReadings.keep();
    this.visit.beginUser();
    this.setActiveDisplay();
    this.typedReadings.keep();
  }

  /**
   * Shows the project that is already active, without choosing one; `activateProject` is the way
   * to change it. The typed readings turn before the equipment is taken over, in the same order as
   * there.
   */
  setActiveDisplay(): void {
    this.typedReadings.turnToProject();
    equipmentCopy.takeActiveProject(this);
  }

  /**
   * The reverse direction of `setActiveDisplay`. The corrected system is followed after the
   * project has been written, so that it can go by the new values.
   */
  setProjectFromActive(): void {
    equipmentCopy.setProjectFromActive(this);
    followCorrectedSystem(this);
  }

  /**
   * Leaves the demo first, so that the new unit doesn't begin in the middle of it.
   */
  beginUnit(): void {
    this.typedReadings.returnFromDemo();
    beginUnit(this);
  }

  benchmarkData(): void {
    benchmarks.benchmarkData(this);
  }

  saveBenchmarkHistory(): void {
    benchmarks.saveBenchmarkHistory(this);
  }

  // Program projects

  /** With `testInfo` only that test goes along. The caller stores the records afterwards. */
  gatherProjectData(
    projectKey: string,
    testInfo?: Record<string, unknown>,
    isRepeated?: boolean,
  ): Promise<ProjectSubmission> {
    return gatherProjectData(this, projectKey, testInfo, isRepeated);
  }

  /**
   * Gets the photo access and a description of the test instead of the whole engine. Null is a
   * regular answer that callers must expect.
   */
  processImages(projectKey: string): Promise<PhotoBlock | null> {
    return processImages(this.photo, projectKey, aboutTest(this.globalVars, projectKey));
  }

  copyTitle24(projectKey: string): void {
    programs.copyTitle24(this, projectKey);
  }

  copyEnergyStar(projectKey: string): void {
    programs.copyEnergyStar(this, projectKey);
  }

  copyDuctTest(): void {
    programs.copyDuctTest(this);
  }

  saveDuctTest(): void {
    programs.saveDuctTest(this);
  }

  resetDuctTest(): void {
    programs.resetDuctTest(this);
  }

  /**
   * This verdict and the four below are worked out at each call and not kept here, so they follow
   * the engine's values as they change.
   */
  calculateDuctTestResults(): PassFail {
    return checks.ductTestResult(this);
  }

  t24AirflowTest(): PassFail {
    return checks.airflowResult(this);
  }

  t24SplitTest(): PassFail {
    return checks.splitResult(this);
  }

  t24SubcoolTest(): PassFail {
    return checks.subcoolResult(this);
  }

  t24FanWattDrawTest(): PassFail {
    return checks.fanWattResult(this);
  }

  // Captured values

  clearAllCapturedValues(): void {
    clearing.clearAllCapturedValues(this);
  }

  clearCondenserMeasurements(): void {
    clearing.clearCondenserMeasurements(this);
  }

  clearAHUMeasurements(): void {
    clearing.clearAHUMeasurements(this);
  }

  clearAllCombustion(): void {
    clearing.clearAllCombustion(this);
  }

  clearAllCombustionTesto(): void {
    clearing.clearAllCombustionTesto(this);
  }

  unsetSourceAndValue(key: HeatingKey): void {
    clearing.unsetSourceAndValue(this, key);
  }

  unsetSourceAndValueAndCaptured(key: HeatingKey): void {
    clearing.unsetSourceAndValueAndCaptured(this, key);
  }
}
