import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { byPlace, replacesFurnaceTests } from '../../../providers/engine/saved-tests/placement';
import { knownData } from '../../../providers/engine/state/known-reading';
import { isMeasured, ofUnit, TESTS } from '../../../providers/engine/completion/required-readings';
import { nonZero, readingOf } from '../../../providers/engine/formulas/amounts';
import type { TestHalf } from '../../../providers/global-vars/fields/program-tasks';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { type UtilityProgram } from '../../../providers/global-vars/programs';
import { isFurnaceTested, utilityProgram } from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';

interface Needs {
  vars: GlobalVars;
  engine: RAVAzedavo;
  dialogs: Dialogs;
}

/** CFM per ton. */
const AIRFLOW = { low: 340, high: 460 };

const GO_ON = 'Take Snapshot';
const UNSTABLE = 'System Is Unstable';
const SWITCHED = 'Make sure SL/LL probes are not switched.';

/** What must hold before a test is saved. Each gate tells or asks by itself, and says whether it lets the test pass. */
export class SnapshotGates {
  constructor(
    private readonly needs: Needs,
    private readonly section: TestHalf,
  ) {}

  async pass(): Promise<boolean> {
    const { isStrict = false } = this.program ?? {};
    if (!(await this.checkIfSnapshotWasAlreadyTaken())) return false;
    if (!(await this.checkMeasured())) return false;
    if (!(await this.checkSystemStability(isStrict))) return false;
    return isStrict ? this.checkThresholdValues() : this.checkTimePassed();
  }

  async checkIfSnapshotWasAlreadyTaken(): Promise<boolean> {
    this.project.snapshot_being_taken = this.section;
    const isAdded = this.testsFurnace && !replacesFurnaceTests(this.project);
    return !this.needs.vars.projectIsZUZ() || isAdded || this.mayTakePlace();
  }

  /** Utility programs keep one test before the work and one after it. */
  async mayTakePlace(): Promise<boolean> {
    const { project, section } = this;
    const { dialogs } = this.needs;
    const [tests] = byPlace(project);
    if (section === 'test_out' && !ofUnit(project, tests[0])) {
      const text = 'You cannot take a test out snapshot before taking a test in snapshot.';
      await dialogs.tell('Test Out Not Allowed', text, 'Ok');
      return false;
    }
    // Free only with neither a mark nor a test: an earlier unit's test has lost its mark, and a colleague's may have
    // none yet. Where a furnace's tests are only added, the mark may be theirs.
    const isMarked = project[`${section}_snapshot_taken`] && replacesFurnaceTests(project);
    if (!isMarked && !tests[TESTS.indexOf(section)]) return true;
    const name = section === 'test_in' ? 'Test In' : 'Test Out';
    const text = `You have already taken a ${name.toLowerCase()} snapshot. Would you like to overwrite it with new data?`;
    return this.ask(`${name} Snapshot Already Taken`, text);
  }

  /** Refuses a test without a single reading: it would pass for a measured system. */
  async checkMeasured(): Promise<boolean> {
    const { dialogs, engine } = this.needs;
    const isFurnace = this.testsFurnace;
    const readings = isFurnace ? engine.data_heating : knownData(engine);
    if (isMeasured(isFurnace ? 'furnace' : 'cooling', { data: readings, targets: {} })) return true;
    await dialogs.tell('Nothing Measured', 'Connect your instruments or enter the readings, then save them.', 'OK');
    return false;
  }

  /** Nobody judges how evenly a furnace runs: what the engine still says is about the air conditioner before it. */
  async checkSystemStability(strict: boolean): Promise<boolean> {
    const { dialogs, engine } = this.needs;
    if (this.testsFurnace || !engine.diagnostics.system_wide.stability) return true;
    if (strict) {
      await dialogs.tell(UNSTABLE, 'The system must be stable for a snapshot to be taken.', 'Okay');
      return false;
    }
    return this.ask(
      UNSTABLE,
      `Are you sure you would like to take a snapshot while the system is unstable? If you would like to stabilize the \
system before taking a snapshot, tap cancel.`,
    );
  }

  async checkThresholdValues(): Promise<boolean> {
    const problems = [...readingProblems(this.needs.engine), ...this.timeProblem()];
    if (!problems.length) return true;
    const lines = ['Please fix the following issues:', ...problems];
    await this.needs.dialogs.tell('Invalid Data', lines.join('<br>'), 'Ok', { in: 'message' });
    return false;
  }

  async checkTimePassed(): Promise<boolean> {
    if (this.hasRunLongEnough()) return true;
    const text = `At least ${this.program?.runningTime} minutes must elapse between test in and test out`;
    await this.needs.dialogs.tell('Not Enough Time Passed', text, 'Ok', { in: 'message' });
    return false;
  }

  private timeProblem(): string[] {
    if (this.hasRunLongEnough()) return [];
    return [`At least ${this.program?.runningTime} minutes must elapse between beginning and submitting the project.`];
  }

  /** Counts from the test before the work; that test itself may be saved at any time. */
  private hasRunLongEnough(): boolean {
    const minutes = this.program?.runningTime;
    if (!minutes || this.section === 'test_in') return true;
    const { project } = this;
    const { testInfo, timestamp_created } = project.tests?.[0] ?? {};
    const start = Number(testInfo?.['timestamp_created'] ?? timestamp_created);
    const elapsed = (Date.now() - start) / 60_000;
    // If the phone's clock was set back since, nobody knows how long ago that test was: the technician need not wait.
    project.time_elapsed = elapsed < 0 ? minutes : elapsed;
    return project.time_elapsed >= minutes;
  }

  private async ask(title: string, text: string): Promise<boolean> {
    return (await this.needs.dialogs.ask(title, text, ['Cancel', GO_ON])) === GO_ON;
  }

  private get testsFurnace(): boolean {
    return this.needs.vars.mode === 'Gas Furnace' || isFurnaceTested(this.project);
  }

  private get program(): UtilityProgram | undefined {
    return utilityProgram(this.project.specialProjectType);
  }

  private get project(): ProjectRecord {
    return this.needs.vars.projectOf() ?? {};
  }
}

/** What the strict program refuses. A temperature that was not measured is no problem; a missing power is one. */
export function readingProblems(engine: RAVAzedavo): string[] {
  const { diagnostics, tonnage_nominal } = engine;
  const data = knownData(engine);
  const tons = nonZero(tonnage_nominal);
  const airflow = nonZero(data.airflow) ?? nonZero(data.airflow_estimated);
  const perTon = tons === undefined || airflow === undefined ? 0 : airflow / tons;
  const returnAir = readingOf(data.temperature_entering_dry_bulb);
  const suctionLine = readingOf(data.temperature_suction_line_condenser);
  const liquidLine = readingOf(data.temperature_liquid_line);
  const outdoor = readingOf(data.temperature_outdoor_dry_bulb);
  const efficiency = readingOf(data.efficiency);
  const powers = [data.power_ahu, data.power_condenser].map((power) => readingOf(power) ?? 0);
  const { suction_line_temp_high, check_liquid_line_probe_placement } = diagnostics.system_wide;
  const advice = suction_line_temp_high || check_liquid_line_probe_placement ? ` ${SWITCHED}` : '';

  const checks: [boolean, string][] = [
    [perTon < AIRFLOW.low || perTon > AIRFLOW.high, 'Airflow must be between 340 and 460 SCFM/ton.'],
    [returnAir !== undefined && returnAir <= 70, 'Return temperature must be greater than 70 degrees Fahrenheit.'],
    [powers.some((power) => power <= 0), 'AHU power and condenser power must both be greater than 0.'],
    [
      suctionLine !== undefined && outdoor !== undefined && suctionLine >= outdoor,
      `Suction line temperature must be below outdoor air temperature.${advice}`,
    ],
    [
      liquidLine !== undefined && outdoor !== undefined && liquidLine <= outdoor,
      `Liquid line temperature must be above outdoor air temperature.${advice}`,
    ],
    [efficiency !== undefined && efficiency < 0, 'EER is negative. Make sure RA/SA probes are not switched.'],
  ];
  return checks.filter(([trips]) => trips).map(([, text]) => text);
}
