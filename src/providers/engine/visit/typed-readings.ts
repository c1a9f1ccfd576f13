import { undoRenewal, type RenewedSystem } from '../../global-vars/next-customer';
import { allFields, STAGING, type EquipmentRecord } from '../../global-vars/records';
import { ownSystem } from '../equipment/running-demo';
import { makeCircuitActive } from '../state/active-circuit';
import { keptCharge, VISIT } from '../state/charge-progress';
import { initChargeAirflow } from '../state/charge-reset';
import { makeHeatingActive } from '../state/heating-stage';
import type { HeatingKey } from '../state/heating-keys';
import type { HeldReadings, Values } from '../state/held-readings';
import { isHeard } from '../state/live-readings';
import { recalculate, recalculateHeating } from '../pass/recalculate';
import { takePowers } from '../equipment/electrical-settings';
import { beginSystem, endDemo } from '../equipment/resets';
import { isNonInvasive } from '../state/mode-and-device';
import { loadSystem, setActiveDisplay } from '../equipment/active-system';
import { copyOfSystem } from '../../global-vars/copies';
import { heldReadings, NOTHING, placeOnScreen, waitingReadings, type WaitingReadings } from './gather-held';
import { layBack, putAside } from './lay-back';
import { dropDerived, dropTypedPressures, freshReadings } from './fresh-readings';
import { holdsOther } from './quick-use';
import type { Visit } from './visit';
import type { RecordsState } from '../saved-tests/records-state';
import { TESTS } from '../completion/required-readings';
import { followSubmitted } from '../saved-tests/furnace-readings';
import { goesOnAlone, noteStage, returnToFurnace, turnToTest } from '../saved-tests/test-in-hand';

const STORED = 'typed_readings';

interface Stored extends HeldReadings {
  project: string;
  /** ms */
  time: number;
  /** Since when the quick tests hold each of them, ms. */
  ages?: Record<string, number>;
  /** The quick tests' own system, while a demo has changed its record. */
  system?: EquipmentRecord;
  waiting?: WaitingReadings;
  /** Those of a furnace that an instrument has left behind, and nobody has typed since. */
  left?: string[];
}

/** The record gets back what a demo had changed when the app ended. Its photos stay. */
function undoDemo(record: EquipmentRecord, own: EquipmentRecord): void {
  const [now, before] = [allFields(record), allFields(own)];
  for (const field of Object.keys(now)) if (!(field in before) && !/^photo(s$|_)/.test(field)) delete now[field];
  Object.assign(now, before);
}

/**
 * Keeps what was typed for the active project: a phone may end the app whenever its camera opens. It stands apart from
 * the records, which are sent and compared.
 */
export class TypedReadings {
  /** As it was stored last. Nothing is stored before the start has read it. */
  private stored?: string;
  /** The project that has taken over from the quick tests. */
  private next?: string;

  constructor(
    private readonly engine: RecordsState,
    private readonly visit: Visit,
  ) {}

  /** Of the quick tests' customer only the time is kept here: the rest lies with the sites. */
  private textOf(held: HeldReadings | undefined): string {
    const { activeProject: project } = this.engine.globalVars;
    const isLent = project === STAGING && !!this.engine.demo?.undo.length;
    const system = isLent ? copyOfSystem(ownSystem(this.engine)) : undefined;
    const waiting = waitingReadings(this.engine);
    const entered = this.visit.ages.ofRecords;
    const place = placeOnScreen(this.engine);
    const isFirst = !place.circuit && !place.stage;
    if (!held && !system && isFirst && !Object.keys({ ...entered, ...waiting?.others }).length) return '';
    const { outlasting, senders } = this.engine;
    const { data_heating: furnace, source_heating: source } = held ?? NOTHING;
    // Of the other stage, while the instrument is still on.
    const isSent = (key: string): boolean => {
      const { label, outlasts } = senders.heating.get(key as HeatingKey) ?? {};
      return !!outlasts && label === source[key];
    };
    const left = Object.keys(furnace).filter((key) => outlasting.get(key) === furnace[key] || isSent(key));
    return JSON.stringify({ ...(held ?? { ...NOTHING, ...place }), project, system, entered, waiting, left });
  }

  /** Run it often: it stores only what has changed, and what instruments send changes nothing. */
  keep(): void {
    const { collaborators, globalVars } = this.engine;
    if (globalVars.activeProject === STAGING && this.visit.follow()) this.dropOld();
    this.visit.otherHouse.follow();
    if (this.stored === undefined) return;
    noteStage(this.engine);
    followSubmitted(this.engine);
    const held = heldReadings(this.engine);
    const text = this.textOf(held);
    if (text === this.stored) return;
    this.stored = text;
    const { store, clock } = collaborators;
    const { newest, times: ages } = this.visit.ages;
    // What the app notes by itself makes no reading of yesterday's new.
    const time = globalVars.activeProject === STAGING && newest > 0 ? newest : clock.now();
    const kept = () => ({ ...JSON.parse(text), time, ages });
    const written = text ? store.set(STORED, kept()) : store.remove(STORED);
    // The next run tries again.
    written.catch(() => (this.stored = 'not stored'));
  }

  /** What a test of the last visit holds is gone from the gauges. */
  private dropOld(system = this.engine.globalVars.equipment[STAGING]): void {
    const { engine, visit } = this;
    const held = heldReadings(engine);
    beginSystem(engine);
    loadSystem(engine, system);
    if (held) this.take(freshReadings(held, visit.ages.isFresh));
    dropDerived(engine);
  }

  /**
   * At the start, once the engine has the project's system. The quick tests begin with a usual one and without a customer
   * each time; what was read during the same visit comes back with the system and the customer that it belongs to, and so
   * does a charge that goes on.
   */
  async restoreAtStart(quickTests?: RenewedSystem): Promise<void> {
    const { collaborators, globalVars } = this.engine;
    const kept = await collaborators.store.get<Stored>(STORED).catch(() => null);
    const isOfVisit = kept && Math.abs(collaborators.clock.now() - kept.time) < VISIT;
    const comesBack = isOfVisit && kept.project === globalVars.activeProject;
    if (quickTests && globalVars.activeProject === STAGING && (comesBack || keptCharge(this.engine))) {
      undoRenewal(globalVars, quickTests);
      if (comesBack && kept.system) undoDemo(globalVars.equipment[STAGING], kept.system);
      // The usual system lacks the circuit that is charged.
      initChargeAirflow(this.engine);
      setActiveDisplay(this.engine);
    }
    // A contractor's test follows the mode, whose readings are here already.
    const half = comesBack && TESTS.find((test) => test === kept.waiting?.inHand);
    if (half) turnToTest(this.engine, half);
    if (comesBack) this.take(kept);
    const readings: Values = this.engine.data_heating;
    for (const key of (comesBack && kept.left) || []) this.engine.outlasting.set(key, readings[key]);
    if (comesBack && kept.waiting) putAside(this.engine, kept.waiting);
    this.visit.restore(kept?.ages, !!comesBack);
    this.stored = this.textOf(heldReadings(this.engine));
    await this.visit.goOn(kept?.ages);
  }

  /** While a demo shows: what the project held before. What the quick tests held goes along into the next one as well. */
  heldBesideDemo(): HeldReadings | undefined {
    const { demo, globalVars } = this.engine;
    const isOwn = demo?.project === STAGING || demo?.project === globalVars.activeProject;
    return demo && isOwn ? heldReadings(this.engine) : undefined;
  }

  /** It is the project's own again. */
  outliveDemo(end: () => void): void {
    const held = this.heldBesideDemo();
    const { submitted } = this.engine;
    end();
    if (!held) return returnToFurnace(this.engine);
    this.take(held);
    if (submitted && submitted.project === this.engine.globalVars.activeProject)
      this.engine.submitted = { ...submitted, of: this.engine.data_heating };
  }

  /** The technician is back at his own test, as he left it for the demo. */
  returnFromDemo(isFlueGas = isHeard(this.engine, ['heating']) && !isHeard(this.engine, ['cooling'])): void {
    const { engine } = this;
    const { datalog, datalog_heating, demo, energystar, title24, user_supplied_targets } = engine;
    if (!demo) return;
    // Whoever measures flue gas by now has a furnace before him.
    if (engine.mode !== 'Gas Furnace' || !isFlueGas) engine.globalVars.mode = engine.mode = demo.mode;
    this.outliveDemo(() => endDemo(engine));
    Object.assign(engine, { datalog, datalog_heating, energystar, title24, user_supplied_targets });
    initChargeAirflow(engine);
    setActiveDisplay(engine);
  }

  /**
   * A project begins with what the quick tests have read during this visit, unless that was another kind of machine; what
   * is older was another customer's. A program's saved test goes on without any of it.
   */
  turnToProject(): void {
    const { engine, visit } = this;
    followSubmitted(engine);
    const { globalVars, loadedProject } = engine;
    const { activeProject: next } = globalVars;
    const isTold = this.next === next;
    this.next = next;
    if (isTold || next === STAGING) return;
    const project = globalVars.projectOf() ?? {};
    // No test of the project holds what instruments go on sending.
    for (const sender of engine.senders.heating.values()) sender.isSaved = undefined;
    if (loadedProject && next && goesOnAlone(engine, next)) return beginSystem(engine);
    if ((loadedProject ?? STAGING) !== STAGING) return;
    if (holdsOther(engine, project.specialProjectType)) beginSystem(engine);
    else if (visit.ages.hasOldReadings) this.dropOld(visit.systemFor(globalVars.equipment[STAGING]));
    if (isNonInvasive(engine.mode)) dropTypedPressures(engine);
    const { equipmentKey: key = '' } = project;
    const record = globalVars.equipment[key];
    const take = () => takePowers(engine, record);
    if (record) globalVars.recordKeeper.records.changeQuietly(globalVars, 'equipment', key, take);
    if (!loadedProject || !next) return;
    visit.otherHouse.begin(next);
    visit.handOver(next);
  }

  take(held: HeldReadings): void {
    const { engine } = this;
    const { circuit, forms, stage } = held;
    Object.assign(engine.title24.project_information, forms?.title24);
    Object.assign(engine.energystar.project_information, forms?.energystar);
    // What instruments have sent since the start was of that stage, too.
    if (stage !== undefined) engine.active_heating_stage_or_cell = stage;
    makeHeatingActive(engine);
    layBack(engine, held);
    makeCircuitActive(engine, circuit);
    if (engine.globalVars.mode === 'Gas Furnace') recalculateHeating(engine);
    else recalculate(engine);
  }
}
