import type { Dialogs } from '../../../../providers/dialogs/dialogs';
import { airflowLoss, capacityLoss, ductTempDrop } from '../../../../providers/engine/formulas/duct-leakage';
import { hasReading, isEntered, isSet } from '../../../../providers/engine/formulas/presence';
import { heatContentOf } from '../../../../providers/engine/formulas/gas-clock';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { followCorrectedSystem } from '../../../../providers/engine/saved-tests/corrected-system';
import { makeTonnageActive } from '../../../../providers/engine/system/system-choices';
import { VISIT_LENGTH } from '../../../../providers/engine/state/visit-length';
import { captureMark } from '../../../../providers/engine/state/keys';
import { fromNonZero, nonZero, readingOf } from '../../../../providers/engine/formulas/amounts';
import {
  RETURN_DUCT_READINGS as MEASURED,
  type ReturnLeakageFields,
} from '../../../../providers/global-vars/fields/furnace';
import type { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { knownTonnage } from '../../../../providers/global-vars/record-defaults';
import { STAGING, type EquipmentRecord } from '../../../../providers/global-vars/records';
import type { ProjectTemplate } from '../../../../providers/project-template/project-template';

interface ReturnLeakageNeeds {
  engine: RAVAzedavo;
  vars: GlobalVars;
  dialogs: Pick<Dialogs, 'tell'>;
  template: Pick<ProjectTemplate, 'entry' | 'validateProject'>;
}

export const [RETURN_AIR, MIXED_AIR, MIXED_AIR_2, ATTIC_AIR, RETURN_PRESSURE] = MEASURED;
export type LeakageKey = (typeof MEASURED)[number];

/** What is emptied by "Clear Data"; a rectangular duct stays one. */
const CLEARED = [
  'capacity_loss',
  'airflow_loss',
  'leakage_at_25_pa',
  'duct_attic_run_length',
  'duct_attic_outside_perimeter',
  'duct_attic_r_value',
  'duct_attic_outside_height',
  'duct_attic_outside_width',
  'duct_attic_outside_diameter',
] as const;
const KEPT = [...CLEARED, 'duct_attic_rectangular'] as const;
type DuctFields = Pick<ReturnLeakageFields, (typeof KEPT)[number]>;

/** °F; with less between attic and return the result says nothing. */
const LEAST_DIFFERENCE = 10;

/** Estimates from temperatures what a return duct in a hot attic costs, and how much of its air leaks in. */
export class ReturnLeakage {
  /**
   * The entries of the page. Those of a saved test are fields of the project; those of the next test wait beside them,
   * in `return_duct_entries`.
   */
  readonly duct: DuctFields = {};
  private counted = '';

  constructor(private readonly needs: ReturnLeakageNeeds) {}

  /** Goes on with what the project holds, and completes what its system says about the gas. */
  open(onlyResults = false): void {
    const { profile } = this;
    const { vars } = this.needs;
    const project = vars.projectOf();
    // Written quietly: what is filled in here is no change that must be sent.
    if (!project?.completed)
      vars.recordKeeper.records.changeQuietly(vars, 'equipment', project?.equipmentKey ?? '', () => {
        profile.dial ||= '0.5x2';
        profile.fuel_type ||= 'Natural Gas';
        if (!isEntered(profile.gas_heat_content)) profile.gas_heat_content = heatContentOf(profile.fuel_type);
      });
    const { return_duct_entries: entries } = project ?? {};
    // Entries that are older than `VISIT_LENGTH` belong to a previous customer of the quick tests.
    const isOver = vars.activeProject === STAGING && Date.now() - Number(entries?.time) > VISIT_LENGTH;
    const isBegun = !!entries && !onlyResults && !isOver;
    const shown = isBegun ? entries : project;
    for (const field of KEPT) Object.assign(this.duct, { [field]: shown?.[field] });
    if (!onlyResults) this.renewResults(isBegun);
    this.counted = this.measured;
  }

  private get measured(): string {
    return JSON.stringify(MEASURED.map((key) => this.needs.engine.data[key]));
  }

  /** Asked at every refresh: calculates anew if an instrument has changed a temperature. */
  follow(): void {
    if (this.measured === this.counted) return;
    this.counted = this.measured;
    this.calculateLosses();
  }

  /**
   * A result belongs to the temperatures beside it. Only that of a saved test stays: as long as the test is the project's,
   * and after "Clear Data" until something else is measured or entered.
   */
  private renewResults(isBegun: boolean): void {
    const { vars, engine } = this.needs;
    const { capacity_loss, airflow_loss } = vars.projectOf() ?? {};
    if (this.isCompleted) Object.assign(this.duct, { capacity_loss, airflow_loss });
    else if (isBegun || MEASURED.some((key) => isSet(engine.data[key]))) {
      this.duct.capacity_loss = this.duct.airflow_loss = null;
      this.calculateLosses();
    }
  }

  /** What is entered stays with the project, however the page is left. */
  edit(entries: DuctFields): void {
    Object.assign(this.duct, entries);
    this.calculateLosses();
    this.keep();
  }

  /** Takes a typed reading, unless a probe has supplied one since the user began to type. */
  type(key: LeakageKey, reading: number | null): void {
    const { data, source } = this.needs.engine;
    if (isSet(source[key])) return;
    data[key] = reading;
    this.calculateLosses();
  }

  private keep(): void {
    const project = this.needs.vars.projectOf();
    if (project) project.return_duct_entries = { ...this.duct, time: Date.now() };
  }

  get profile(): EquipmentRecord {
    return this.needs.vars.equipmentOf() ?? {};
  }

  /** The tonnage, once somebody has chosen it. */
  get tonnage(): EquipmentRecord['tonnage_nominal'] {
    return knownTonnage(this.profile.tonnage_nominal);
  }

  chooseTonnage(tons: string): void {
    makeTonnageActive(this.needs.engine, tons, true);
    followCorrectedSystem(this.needs.engine);
    this.calculateLosses();
  }

  get isCompleted(): boolean {
    return isSet(this.needs.vars.projectOf()?.duct_test_return_leakage_completed);
  }

  /** A tight duct loses 0 %. */
  get hasResults(): boolean {
    return hasReading(this.duct.capacity_loss) && hasReading(this.duct.airflow_loss);
  }

  /** A return static pressure refers the leakage to 25 Pa. */
  get isAt25Pa(): boolean {
    return isEntered(this.needs.engine.data[RETURN_PRESSURE]);
  }

  calculateLosses(): void {
    const { data } = this.needs.engine;
    const gain = this.ductTempDrop();
    const [back, attic, mixed] = ([RETURN_AIR, ATTIC_AIR, MIXED_AIR] as const).map((key) => readingOf(data[key]));
    if (back === undefined || attic === undefined || mixed === undefined) return;
    if (!(attic - back > LEAST_DIFFERENCE)) {
      // The last result belongs to other temperatures. Only that of a saved test stays.
      if (!this.isCompleted) this.duct.capacity_loss = this.duct.airflow_loss = null;
      return;
    }
    const second = readingOf(data[MIXED_AIR_2]) ?? mixed;
    const air = (mixed + second) / 2;
    // Both losses are shares: an assumed tonnage changes neither.
    const tonnage = Number(this.profile.tonnage_nominal || NaN);
    // No more heat can have come through the wall than has arrived.
    const letIn = Math.min(gain, Math.max(air - back, 0));
    this.duct.capacity_loss = finite(capacityLoss(tonnage, air, back, letIn));
    this.duct.airflow_loss = finite(airflowLoss(tonnage, air, back, attic, nonZero(data[RETURN_PRESSURE])));
  }

  /** °F */
  private ductTempDrop(): number {
    const { duct } = this;
    const { data } = this.needs.engine;
    const size = duct.duct_attic_rectangular
      ? fromNonZero([duct.duct_attic_outside_height, duct.duct_attic_outside_width], (h, w) => 2 * h + 2 * w)
      : fromNonZero([duct.duct_attic_outside_diameter], (diameter) => diameter * Math.PI);
    const rValue = readingOf(duct.duct_attic_r_value);
    if (size === undefined || rValue === undefined) return 0;
    const gain = fromNonZero(
      [this.tonnage, data[RETURN_AIR], data[ATTIC_AIR], duct.duct_attic_run_length],
      (tonnage, returnAir, attic, runLength) => {
        duct.duct_attic_outside_perimeter = size;
        return ductTempDrop({ tonnage, returnAir, attic, runLength, perimeter: size, rValue });
      },
    );
    return gain ?? 0;
  }

  /** Also skips the test: it is then saved with what stands there. False when there is one already. */
  async takeSnapshot(): Promise<boolean> {
    const { engine, vars, dialogs, template } = this.needs;
    if (this.isCompleted) {
      await dialogs.tell('Cannot Save', 'You have already captured a duct leakage test', 'Dismiss');
      return false;
    }
    const { data } = engine;
    this.duct.leakage_at_25_pa = this.isAt25Pa;
    const project = vars.projectOf();
    if (project) {
      Object.assign(project, this.duct, Object.fromEntries(MEASURED.map((key) => [key, data[key]])));
      delete project.return_duct_entries;
      project.duct_test_return_leakage_completed = true;
      // The program's office and the review ask for it.
      if (this.hasResults) project.performDuctTest = 'Yes';
    }
    for (const page of ['precheck_tasks', 'tasks']) {
      const task = template.entry(`${page}.duct_test_return_leakage`);
      if (task) task.complete = true;
    }
    data.duct_test_capacity_loss = this.duct.capacity_loss;
    data.duct_test_duct_leakage = this.duct.airflow_loss;
    data.duct_test_duct_leakage_at_25_pa = this.isAt25Pa;
    engine.saveTemporaryTest('Return Duct Leakage Test', 'Duct Test');
    void vars.storeProjectStructure();
    template.validateProject();
    return true;
  }

  /** Makes room for another test. What was saved stays, and shows again until something else is entered. */
  clearData(): void {
    const { engine, vars } = this.needs;
    const project = vars.projectOf();
    if (project) {
      project.duct_test_return_leakage_completed = false;
      delete project.return_duct_entries;
    }
    for (const field of CLEARED) this.duct[field] = null;
    for (const key of MEASURED) {
      engine.data[key] = null;
      engine.data[captureMark(key)] = null;
    }
  }
}

/** What is no number is saved empty. */
const finite = (value: number): number | null => (Number.isFinite(value) ? value : null);
