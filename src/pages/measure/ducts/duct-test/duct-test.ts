import { isEntered, isSet } from '../../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { setDuctLimit, setDuctVerdict, STANDARD_RATE } from '../../../../providers/engine/saved-tests/corrected-system';
import { DUCT_TEST_FIELDS, partOf, type Fields } from '../../../../providers/engine/saved-tests/program-copies';
import { followDuctTest } from '../../../../providers/engine/saved-tests/snapshots';
import type { Title24 } from '../../../../providers/engine/state/title24';
import type { GlobalVars } from '../../../../providers/global-vars/global-vars';
import type { TECConnect } from '../../../../providers/instruments/meters/manometer/dg1000-connect';
import type { ProjectTemplate } from '../../../../providers/project-template/project-template';

type Manometer = Pick<TECConnect, 'connected' | 'channel_a_value' | 'channel_b_value' | 'channel_b_mode'>;
interface DuctTestNeeds {
  engine: RAVAzedavo;
  vars: GlobalVars;
  manometer: Manometer;
  template: Pick<ProjectTemplate, 'entry'>;
}

const FIELDS = [...DUCT_TEST_FIELDS, 'source', 'tested_pressure_differential'] as const;
const MANOMETER = 'dg-1000';
/** Channel B tells the flow at 25 Pa. */
const FLOW_AT_25 = 2;
const NO_VERDICT = '--';

/** The energy code's test of how much a system's ducts leak. */
export class DuctTest {
  private isTyped = false;
  /** Gives a saved test its own furnace output back, as long as it is only looked at. */
  private undo?: () => void;

  constructor(private readonly needs: DuctTestNeeds) {}

  get record(): Title24['duct_test'] {
    return this.needs.engine.title24.duct_test;
  }

  /** Goes on with what the project holds, and with what the system's form says of the furnace by now. */
  open(): void {
    this.loadDuctTest();
    const { btu_per_hour, duct_test_type: type, target_airflow, tested_cfm } = this.record;
    const output = this.needs.vars.equipmentOf()?.title24?.system_information?.furnace_output;
    const isCorrected = isSet(output) && isEntered(btu_per_hour) && Number(output) !== Number(btu_per_hour);
    if (isCorrected) {
      const [record, saved] = [this.record, { ...this.record }];
      this.undo = () => Object.assign(record, saved);
    }
    if (isSet(output)) this.record.btu_per_hour = Number(output);
    const isOfAirflow = type === 'airflow' && isEntered(this.needs.engine.data.airflow);
    const isOfOutput = type === 'heating' && isCorrected;
    // What has been tested keeps its limit and its verdict, whatever airflow was measured since.
    if (isEntered(target_airflow) && (isEntered(tested_cfm) || !isOfAirflow) && !isOfOutput) return;
    setDuctLimit(this.needs.engine, this.record);
    if (isEntered(this.record.target_airflow)) setDuctVerdict(this.record);
  }

  close(): void {
    this.undo?.();
  }

  private loadDuctTest(): void {
    const project = this.needs.vars.projectOf();
    if (!project) return;
    partOf(project, 'title24_system_information');
    const stored = partOf(project, 'title24_duct_test');
    for (const field of FIELDS) if (isSet(stored[field])) Object.assign(this.record, { [field]: stored[field] });
  }

  /** Also writes the test into the saved ones: whoever goes back without "Save Data" has read the same verdict. */
  saveDuctTest(): void {
    const { engine, vars } = this.needs;
    this.undo = undefined;
    const [project, equipment] = [vars.projectOf(), vars.equipmentOf()];
    const { record } = this;
    if (project)
      for (const field of FIELDS) (partOf(project, 'title24_duct_test') as Partial<Fields>)[field] = record[field];
    if (equipment) partOf(partOf(equipment, 'title24'), 'system_information')['furnace_output'] = record.btu_per_hour;
    followDuctTest(engine);
    void vars.storeProjectStructure();
  }

  // The target

  changeDuctTestType(): void {
    setDuctLimit(this.needs.engine, this.record);
    this.calculateDuctTest();
  }

  /** Puts a typed total in the place of what was measured grill by grill. */
  typeAirflow(airflow: number | null): void {
    const { engine } = this.needs;
    this.isTyped = true;
    engine.data.airflow = airflow;
    engine.source.airflow = null;
    engine.grills = [{ airflow, grillToFill: false }];
  }

  typeOutput(output: number | null): void {
    this.isTyped = true;
    this.record.btu_per_hour = output;
  }

  /** An entry that was left without typing leaves the test as it was saved. */
  leaveEntry(): void {
    if (this.isTyped) this.changeDuctTestType();
    this.isTyped = false;
  }

  /** Returns to the standard rate when the user's own one is switched off. */
  resetLeakageRate(): void {
    if (this.record.manual_override) return;
    this.record.leakage_rate = STANDARD_RATE;
    this.changeDuctTestType();
  }

  // The leakage

  /** Whether the manometer measures the flow at 25 Pa. */
  get isMeasuring(): boolean {
    const { connected, channel_b_mode: mode } = this.needs.manometer;
    return connected && mode !== null && Number(mode) === FLOW_AT_25;
  }

  get isCaptured(): boolean {
    return this.record.source === MANOMETER;
  }

  /** The button to offer. A manometer that is gone has nothing to capture, though its last values are still there. */
  get action(): 'capture' | 'reset' | null {
    if (isEntered(this.record.tested_cfm)) return 'reset';
    if (this.isMeasuring) return 'capture';
    return isSet(this.record.source) ? 'reset' : null;
  }

  saveAndCalculateDuctTest(): void {
    const { channel_a_value, channel_b_value } = this.needs.manometer;
    Object.assign(this.record, {
      tested_cfm: channel_b_value,
      tested_pressure_differential: channel_a_value,
      source: MANOMETER,
    });
    this.calculateDuctTest();
  }

  resetAndCalculateDuctTest(): void {
    Object.assign(this.record, { tested_cfm: null, tested_pressure_differential: null, source: null });
    this.calculateDuctTest();
  }

  // The verdict

  calculateDuctTest(): void {
    setDuctVerdict(this.record);
    this.saveDuctTest();
  }

  get offersSmoke(): boolean {
    return ['Fail', 'Pass by Smoke'].includes(String(this.record.pass_non_compliant));
  }

  get hasVerdict(): boolean {
    return isSet(this.record.pass_non_compliant) && this.record.pass_non_compliant !== NO_VERDICT;
  }

  /** A failed test is done as well. */
  takeSnapshot(): void {
    this.saveDuctTest();
    const task = this.needs.template.entry('tasks.duct_test');
    if (task && this.hasVerdict) task.complete = true;
    if (this.hasVerdict) this.needs.engine.fileDuctTest();
  }
}
