import { hasReading, isEntered, isSet } from '../../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { Grill } from '../../../../providers/engine/state/families';
import type { DataKey, Reading } from '../../../../providers/engine/state/keys';
import { readingOf } from '../../../../providers/engine/formulas/amounts';
import { measuresAirflow, type Manometer } from '../../shared/manometer';

/** The source label of an airflow that was captured from the manometer. */
const MANOMETER_SOURCE = 'dg-1000';
/** That of a hood's reading. */
const HOOD_SOURCE = 'Testo';
const HOOD_APP = 'testot420://start?bundleid=zv';

const UNIT_LABELS: Partial<Record<string, string>> = { 'm3/h': 'm³/h (S)', SCFM: 'SCFM' };
export const airflowUnit = (unit: string): string => UNIT_LABELS[unit] ?? `${unit} (S)`;

/** The measured airflow: the sum of the grills, or one capture from the manometer. */
export class Grills {
  typing?: Grill;

  constructor(
    private readonly engine: RAVAzedavo,
    private readonly vars: { readonly lumetra: boolean; projectIsT24(): boolean },
    private readonly manometer: Manometer | undefined,
    private readonly browser: { outside(address: string): Promise<void> },
  ) {}

  // What a grill's row shows

  get supplied(): boolean {
    return isSet(this.engine.source.airflow);
  }

  get live(): boolean {
    return measuresAirflow(this.manometer);
  }

  /** The grill in which the user is typing keeps its entry, also when a reading arrives. */
  readOnly(grill: Grill): boolean {
    return this.vars.lumetra || ((this.supplied || this.live) && grill !== this.typing);
  }

  /** The total that the manometer captured belongs to no grill: it stands in the first free row. */
  private holdsTotal(grill: Grill): boolean {
    const { grills, source, data } = this.engine;
    const free = grills.find(({ airflow }) => !hasReading(airflow));
    return source.airflow === MANOMETER_SOURCE && grill === free && hasReading(data.airflow);
  }

  /**
   * Whether the grill shows its own airflow. After "Clear" it doesn't, as long as a connected manometer is followed.
   */
  private holds({ airflow }: Grill): boolean {
    return hasReading(airflow) && !(this.live && !this.supplied && !hasReading(this.engine.data.airflow));
  }

  shown(grill: Grill): Reading {
    if (this.holds(grill)) return grill.airflow;
    if (this.holdsTotal(grill)) return this.engine.data.airflow;
    return this.live && !this.supplied && !this.vars.lumetra ? this.manometer?.channel_b_value : undefined;
  }

  /**
   * Saves the airflow that the manometer shows, if none was typed. The energy code's projects have "Capture" for that.
   */
  submit(): void {
    if (this.vars.projectIsT24()) return;
    const isShown = !this.engine.grills.some((grill) => this.holds(grill));
    if (isShown && this.live && !this.supplied && isEntered(this.manometer?.channel_b_value)) this.saveAirflow();
  }

  get showsManometer(): boolean {
    return this.live || (this.vars.projectIsT24() && this.engine.source.airflow === MANOMETER_SOURCE);
  }

  canCapture(grill: Grill): boolean {
    const free = this.live && !this.supplied && !this.holds(grill);
    return free && this.vars.projectIsT24() && !this.vars.lumetra && !this.engine.testoActive420;
  }

  get canMeasure(): boolean {
    return !this.vars.lumetra && this.engine.testoActive420;
  }

  canClear(grill: Grill): boolean {
    return !this.vars.lumetra && this.supplied && (hasReading(grill.airflow) || this.holdsTotal(grill));
  }

  // Typed

  saveGrill(grill: Grill, airflow: Reading): void {
    grill.airflow = airflow;
    delete grill.hood;
    this.calcAirflow();
    this.engine.visit.noteTyped('data', 'airflow');
  }

  /**
   * After "Clear" the grills still show their airflows. They count again as soon as the entry of one of them is left.
   */
  leaveGrill(grill: Grill): void {
    if (hasReading(grill.airflow) && !hasReading(this.engine.data.airflow)) this.calcAirflow();
  }

  /** A capture from the manometer is no sum of grills, and stays. */
  calcAirflow(): void {
    const { data, source, grills } = this.engine;
    if (source.airflow === MANOMETER_SOURCE) return;
    data.airflow = grills.reduce((sum, { airflow }) => sum + (readingOf(airflow) ?? 0), 0);
  }

  addGrill(): void {
    this.engine.grills.push({ airflow: null, grillToFill: false });
    this.calcAirflow();
  }

  removeGrill(index: number): void {
    const { data, grills, source } = this.engine;
    grills.splice(index, 1);
    // No grill has a reading of the hood any more, which would have to be cleared first: the others can be typed.
    if (source.airflow === HOOD_SOURCE && !grills.some(({ hood }) => hood)) source.airflow = '';
    // This velocity is no longer calculated: if it stayed, the next test would save it.
    delete data[`velocity_face_filter${grills.length + 1}` as DataKey];
    this.calcAirflow();
  }

  // From instruments

  /** Opens the hood's own app; its next reading comes back into this grill. */
  testTesto420(grill: Grill): void {
    for (const other of this.engine.grills) other.grillToFill = other === grill;
    void this.browser.outside(HOOD_APP);
  }

  saveAirflow(): void {
    const { manometer } = this;
    if (!measuresAirflow(manometer) || !isEntered(manometer.channel_b_value)) {
      this.resetAirflow();
      return;
    }
    this.engine.typedReadings.returnFromDemo();
    // The manometer measures the whole airflow. The grills keep their own.
    const { data, source } = this.engine;
    data.airflow = Math.round(Number(manometer.channel_b_value));
    const pressure = readingOf(manometer.nsop_value);
    if (pressure === undefined) delete data.nsop;
    else data.nsop = Math.round(pressure * 10) / 10;
    source.airflow = MANOMETER_SOURCE;
    source.airflow_flow_device = manometer.flow_device;
    source.airflow_flow_device_config = manometer.flow_device_config;
  }

  resetAirflow(): void {
    const { data, source } = this.engine;
    data.airflow = null;
    delete data.nsop;
    source.airflow = '';
  }
}
