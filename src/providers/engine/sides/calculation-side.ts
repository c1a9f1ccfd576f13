/*
 * Gives the engine its calculating methods: passes over the readings, refrigerant and air
 * conversions, target comparisons, fault diagnosis and program checks. Most methods hand the
 * engine itself to a function from another module, and those that return nothing leave their
 * outcome on the engine. The conversions instead pick single readings, turn them into numbers and
 * return the result without storing it. A subclass has to supply the guided charge's next
 * instruction.
 */
import { compareTargets, compareTargetsHeating } from '../diagnostics/compare-targets';
import { replaceDoubtfulEstimate } from '../diagnostics/doubtful-estimate';
import { rankFaults } from '../diagnostics/rank-faults';
import { resetSystemWideDiagnostics, runDiagnostics } from '../diagnostics/run-diagnostics';
import {
  getDiagnosticsTitle,
  getSingleAdditionalDiagnosticsTitle,
  getSingleDiagnosticsTitle,
} from '../diagnostics/titles';
import { USUAL_POWER_FACTOR } from '../state/cooling-defaults';
import { ofCircuit } from '../pass/circuit';
import { updateElectricalSelections, updatePowerFactorAHU } from '../system/electrical-selections';
import type { LogTag } from '../state/engine-state';
import { RecordsState } from '../saved-tests/records-state';
import type { DiagnosticEntry } from '../state/families';
import type { Reading } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { runStability } from '../pass/stability';
import { testPoint } from '../pass/trend-log';
import { airForGoods } from '../targets/air-targets';
import { setEstimatedAirflow, setFilterFaceVelocities } from '../targets/airflow-targets';
import { readingOf } from '../formulas/amounts';
import { calculateTargets } from '../targets/calculate-targets';
import { getTargetSaturationTemperature } from '../targets/pressure-targets';
import { getRelativeHumidity, getWetBulb } from '../formulas/air-state';
import { sensibleHeatRatioTarget } from '../formulas/estimated-airflow';
import { hasReading } from '../formulas/presence';
import type { Side } from '../formulas/refrigerant-table';
import { saturationForSHSC, saturationPressure, saturationTemperature } from '../formulas/saturation';
import { superheatCheck, type PassFail } from '../formulas/title24-superheat';
import type { AirStream } from '../pass/air-streams';
import { checkHeatingTargets } from '../pass/heating-pass';
import { logData, logDataHeating } from '../pass/log-point';
import { runCalculations, settle } from '../pass/run-calculations';
import * as tuneUp from '../completion/completion-marks';

/** What the engine makes of its readings. */
export abstract class CalculationSide extends RecordsState {
  /** The next instruction of the guided charge; each pass asks for it once the charge runs. */
  abstract chargeAirflowAnalysis(): void;

  // Passes. Callers refresh the gauges afterwards.

  runCalculations(tag?: LogTag, settles = false): void {
    // Settling comes before the pass and inside the same ofCircuit call, so both work on the same
    // circuit and the pass starts from what settling left behind.
    ofCircuit(this, () => {
      if (settles) settle(this);
      runCalculations(this, tag);
    });
  }

  checkHeatingTargets(tag?: LogTag): void {
    // The bare name means the imported function, not this method, so nothing calls itself here;
    // putting "this." in front would make it recurse without end. The same holds for the other
    // wrappers that share a name with their import.
    checkHeatingTargets(this, tag);
  }

  runStability(): void {
    runStability(this);
  }

  logData(): void {
    logData(this);
  }

  logDataHeating(): void {
    logDataHeating(this);
  }

  /**
   * Depends on the reading alone and uses no engine state, unlike its neighbours.
   */
  testPoint(reading: Reading): number | null {
    return testPoint(reading);
  }

  // Refrigerant: gauge pressures in psig, temperatures in °F

  calculationSaturationTemperature(pressure: Reading, side?: Side): number | undefined {
    // Number() makes 0 of null but NaN of undefined, so a caller that must tell a missing reading
    // from 0 psig has to check before it calls.
    return saturationTemperature(this.refrigerant, Number(pressure), side, this.atmosphere);
  }

  /**
   * The way back from temperature to pressure, with the same refrigerant and atmosphere, so that
   * the two conversions match.
   */
  calculationPressure(temperature: Reading, side?: Side): number {
    return saturationPressure(this.refrigerant, Number(temperature), side, this.atmosphere);
  }

  /** The needle angles of the edges of a side's target pressure band; none when one has no place on its gauge. */
  getTargetSaturationTemperature(side: Side): { low: number; high: number } | undefined {
    return getTargetSaturationTemperature(this, side);
  }

  /**
   * Read afresh at each conversion, so a changed atmospheric pressure counts from the next call
   * on. Without a reading it is undefined, and the formulas get no pressure from here.
   */
  private get atmosphere(): number | undefined {
    return readingOf(this.data.pressure_atmospheric);
  }

  // Air

  getEstimatedAirflow(split: Reading, fromDesign?: boolean): void {
    // Returns nothing in spite of its name: the estimate has to be read from the engine
    // afterwards.
    setEstimatedAirflow(this, split, fromDesign);
  }

  // Electrical

  updatePowerFactorAHU(previousPhase: string | null | undefined): void {
    updatePowerFactorAHU(this, previousPhase);
  }

  updateElectricalSelections(side: string): void {
    updateElectricalSelections(this, side);
  }

  /** The condensing unit's power factor, where none has been measured. */
  updatePowerFactor(): void {
    // The usual value goes into the same field as a measured one, so code that reads it later
    // can't tell the two apart.
    if (!hasReading(this.data.power_factor)) this.data.power_factor = USUAL_POWER_FACTOR;
  }

  // Verdicts and faults

  compareTargets(value: unknown, quantity: string): DiagnosticEntry {
    return compareTargets(this, value, quantity);
  }

  compareTargetsHeating(value: unknown, quantity: string): DiagnosticEntry {
    return compareTargetsHeating(this, value, quantity);
  }

  runDiagnostics(tag?: LogTag): void {
    runDiagnostics(this);
    // The tag only decides whether a point is logged; its value is not passed on. Logging comes
    // last, so that the point is taken after the diagnosis has run.
    if (tag) logData(this);
  }

  resetSystemWideDiagnostics(): void {
    resetSystemWideDiagnostics(this);
  }

  /**
   * These three are the imported functions themselves, with no engine added, so callers pass all
   * arguments. As fields they sit on each instance and not on the prototype, where a subclass
   * could reach them through super.
   */
  readonly getDiagnosticsTitle = getDiagnosticsTitle;
  readonly getSingleDiagnosticsTitle = getSingleDiagnosticsTitle;
  readonly getSingleAdditionalDiagnosticsTitle = getSingleAdditionalDiagnosticsTitle;

  t24SuperheatTest(): PassFail {
    // The same three arguments give the superheat verdict that is saved with a test, so a change
    // here has to be made there too, or the screen and the saved test may differ.
    return superheatCheck(this.metering_device, knownReading(this, 'superheat'), this.targets);
  }

  // Completion marks of program projects

  validateTuneUpData(): void {
    tuneUp.validateTuneUpData(this);
  }

  validateOutdoorMeasurements(test: tuneUp.TestIndex): boolean {
    return tuneUp.validateOutdoorMeasurements(this, test);
  }

  validateIndoorMeasurements(test: tuneUp.TestIndex): boolean {
    return tuneUp.validateIndoorMeasurements(this, test);
  }

  validateElectricalMeasurements(test: tuneUp.TestIndex): boolean {
    return tuneUp.validateElectricalMeasurements(this, test);
  }

  validatePerformanceCalculations(test: tuneUp.TestIndex): boolean {
    return tuneUp.validatePerformanceCalculations(this, test);
  }

  // The app itself calls none of the following.

  runTargetCalculations(density?: number): void {
    calculateTargets(this, density);
  }

  calculationSaturationForSHSC(pressure: Reading, side?: Side): number | undefined {
    return saturationForSHSC(this.refrigerant, Number(pressure), side, this.atmosphere);
  }

  /**
   * The stream's name completes the field names: "entering" reads temperature_entering_dry_bulb
   * and relative_humidity_entering. An undefined reading goes into the formula as NaN.
   */
  calculateWetBulb(stream: AirStream): number | undefined {
    const { data } = this;
    return getWetBulb(
      Number(data.pressure_atmospheric),
      Number(data[`temperature_${stream}_dry_bulb`]),
      Number(data[`relative_humidity_${stream}`]),
    );
  }

  /**
   * The counterpart of calculateWetBulb: it starts from the wet bulb and finds the humidity.
   * Neither writes its result into the data, so calling one doesn't change what the other reads.
   */
  calculateRelativeHumidity(stream: AirStream): number | undefined {
    const { data } = this;
    return getRelativeHumidity(
      Number(data.pressure_atmospheric),
      Number(data[`temperature_${stream}_dry_bulb`]),
      Number(data[`temperature_${stream}_wet_bulb`]),
    );
  }

  calcFilterFaceVelocity(): void {
    setFilterFaceVelocities(this);
  }

  calculationSensibleHeatRatioTarget(): number {
    return sensibleHeatRatioTarget(this);
  }

  // The air that refrigerated goods need, and how far it may lie from that to either side; none for a freezer

  getRelativeHumidityTarget(): number | undefined {
    // The goods' air is looked up anew on each call, and where there is none the optional chaining
    // returns undefined, not 0. A limit is half the width of its band: a target of 85 with a limit
    // of 5 would allow 80 to 90.
    return airForGoods(this)?.relativeHumidity.target;
  }

  getRelativeHumidityLimit(): number | undefined {
    return airForGoods(this)?.relativeHumidity.limit;
  }

  getDewPointTarget(): number | undefined {
    return airForGoods(this)?.dewPoint.target;
  }

  getDewPointLimit(): number | undefined {
    return airForGoods(this)?.dewPoint.limit;
  }

  getWetBulbTarget(): number | undefined {
    return airForGoods(this)?.wetBulb.target;
  }

  getWetBulbLimit(): number | undefined {
    return airForGoods(this)?.wetBulb.limit;
  }

  analyzeDiagnostics(): void {
    // The estimate is replaced first, so that the ranking works with what the replacement leaves
    // on the engine; the other way round, the faults would be ranked by the doubtful value.
    replaceDoubtfulEstimate(this);
    rankFaults(this);
  }
}
