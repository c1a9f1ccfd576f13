import { undoRenewal, type RenewedSystem } from '../../global-vars/quick-tests/renewed-system';
import { allFields, STAGING, type EquipmentRecord } from '../../global-vars/records';
import { ownSystem } from '../equipment/running-demo';
import { makeCircuitActive } from '../state/active-circuit';
import { keptCharge } from '../state/charge-progress';
import { VISIT_LENGTH } from '../state/visit-length';
import { initChargeAirflow } from '../state/charge-reset';
import { makeHeatingActive } from '../state/heating-stage';
import type { HeatingKey } from '../state/heating-keys';
import type { HeldReadings, Values } from '../state/held-readings';
import { forgetSaved, isHeard, returnResults, savedResults, type SavedResult } from '../state/live-readings';
import { dropSubmitted, followTakenOff } from '../state/taken-off';
import { recalculate, recalculateHeating } from '../pass/recalculate';
import { takePowers } from '../equipment/electrical-settings';
import { beginSystem, endDemo } from '../equipment/resets';
import { isNonInvasive } from '../state/mode-and-device';
import { loadSystem, setActiveDisplay } from '../equipment/active-system';
import { copyOfSystem, isOfPhotos } from '../../global-vars/copies';
import { heldReadings, NOTHING, placeOnScreen, waitingReadings, type WaitingReadings } from './gather-held';
import { restoreReadings, putAside } from './restore-readings';
import { dropDerived, dropTypedPressures, freshReadings } from './fresh-readings';
import { holdsOther } from './other-kind-of-system';
import { dropSaved } from './saved-readings';
import type { Visit } from './visit';
import type { RecordsState } from '../saved-tests/records-state';
import { TESTS } from '../completion/required-readings';
import { followSubmitted } from '../saved-tests/furnace-readings';
import { goesOnAlone, noteStage, returnToFurnace, turnToTest } from '../saved-tests/test-in-hand';

const STORED = 'typed_readings';

/** ms without an entry, after which the technician comes back to a project on another day. */
const NIGHT = 8 * 60 * 60_000;

interface Stored extends HeldReadings {
  project: string;
  /** When something was last entered, ms. */
  time: number;
  /** When each value in the quick tests was entered, ms. */
  ages?: Record<string, number>;
  /** The quick tests' system as it was before a demo changed its record. */
  system?: EquipmentRecord;
  waiting?: WaitingReadings;
  /** The furnace's readings that an instrument has left behind, and that nobody has typed since. */
  left?: string[];
  results?: SavedResult[];
}

/** Takes back what a demo had changed in the record when the app ended. Photos stay. */
function undoDemo(record: EquipmentRecord, own: EquipmentRecord): void {
  const [now, before] = [allFields(record), allFields(own)];
  for (const field of Object.keys(now)) if (!(field in before) && !isOfPhotos(field)) delete now[field];
  Object.assign(now, before);
}

/**
 * Stores what was typed or captured for the active project, since a phone may end the app whenever its camera opens.
 * The readings are stored apart from the records, which are sent to the cloud and compared.
 */
export class TypedReadings {
  /** What was stored last; undefined until the app's start has read it, and nothing may be stored before. */
  private stored?: string;
  /** When something was last entered, ms. */
  private entered = 0;
  /** The project for which `turnToProject` was last called. */
  private turnedTo?: string;

  constructor(
    private readonly engine: RecordsState,
    private readonly visit: Visit,
  ) {}

  /** What is to be stored. Of the quick tests' customer, it says only when he was entered: he himself is in `sites`. */
  private storedText(held: HeldReadings | undefined): string {
    const { activeProject: project } = this.engine.globalVars;
    const isLent = project === STAGING && !!this.engine.demo?.undo.length;
    const system = isLent ? copyOfSystem(ownSystem(this.engine)) : undefined;
    const waiting = waitingReadings(this.engine);
    const entered = this.visit.ages.ofRecords;
    const place = placeOnScreen(this.engine);
    const isFirst = !place.circuit && !place.stage;
    const results = savedResults(this.engine);
    const hasOthers = !!results.length || !!Object.keys({ ...entered, ...waiting?.others }).length;
    if (!held && !system && isFirst && !hasOthers) return '';
    const { outlasting, senders } = this.engine;
    const { data_heating: furnace, source_heating: source } = held ?? NOTHING;
    // A reading of the stage that isn't shown, whose instrument is still on.
    const isSent = (key: string): boolean => {
      const { isResult, label, outlasts } = senders.heating.get(key as HeatingKey) ?? {};
      return !!outlasts && !isResult && label === source[key];
    };
    const left = Object.keys(furnace).filter((key) => outlasting.get(key) === furnace[key] || isSent(key));
    const { renewals } = this.visit.ages;
    const others = { project, system, entered, waiting, left, results, renewals };
    return JSON.stringify({ ...(held ?? { ...NOTHING, ...place }), ...others });
  }

  /** Lets submitted readings count in place of instruments that have been taken off. */
  followInstruments(isSaving = false): void {
    const { cooling, heating } = followTakenOff(this.engine, isSaving);
    if (heating) recalculateHeating(this.engine);
    if (cooling) recalculate(this.engine);
  }

  /**
   * Notes what has been entered, begins the quick tests' next customer if the present one has been left, and stores the
   * readings if something was typed. Called each second, after an entry in a form, when the app leaves the screen or
   * comes back, and before a project begins.
   */
  keep(): void {
    const { collaborators, globalVars } = this.engine;
    if (globalVars.activeProject === STAGING && this.visit.follow()) this.dropOld();
    this.visit.otherHouse.follow();
    if (this.stored === undefined) return;
    this.beginDay();
    noteStage(this.engine);
    followSubmitted(this.engine);
    this.followInstruments();
    const held = heldReadings(this.engine);
    const text = this.storedText(held);
    if (text === this.stored) return;
    this.stored = text;
    const { store, clock } = collaborators;
    this.entered = clock.now();
    const { newest, times: ages } = this.visit.ages;
    // The time of the last entry: automatic notes must not make yesterday's readings look fresh.
    const time = globalVars.activeProject === STAGING && newest > 0 ? newest : clock.now();
    const kept = () => ({ ...JSON.parse(text), time, ages });
    const written = text ? store.set(STORED, kept()) : store.remove(STORED);
    // If that fails, the next call tries again.
    written.catch(() => (this.stored = 'not stored'));
  }

  /** Takes a project's saved readings off the gauges after a night, as a start of the app does. */
  private beginDay(): void {
    const { collaborators, demo, globalVars } = this.engine;
    const [now, last] = [collaborators.clock.now(), this.entered];
    if (demo || Math.abs(now - last) < NIGHT) return;
    this.entered = now;
    // Tests of earlier days hold equal values only by chance.
    if (globalVars.activeProject !== STAGING) dropSaved(this.engine, last - 2 * NIGHT);
  }

  /** Takes readings that are older than four hours off the gauges. */
  private dropOld(system = this.engine.globalVars.equipment[STAGING]): void {
    const { engine, visit } = this;
    const held = heldReadings(engine);
    beginSystem(engine);
    loadSystem(engine, system);
    if (held) this.take(freshReadings(held, visit.ages.isFresh));
    dropDerived(engine);
  }

  /**
   * Brings the readings back at the app's start, once the engine has the project's system. The quick tests have got a
   * default system by then (`quickTests`: what they had before). If the visit goes on, they get their own one back, and
   * their charge.
   */
  async restoreAtStart(quickTests?: RenewedSystem): Promise<void> {
    const { collaborators, globalVars } = this.engine;
    const kept = await collaborators.store.get<Stored>(STORED).catch(() => null);
    const isOfVisit = kept && Math.abs(collaborators.clock.now() - kept.time) < VISIT_LENGTH;
    const comesBack = isOfVisit && kept.project === globalVars.activeProject;
    if (quickTests && globalVars.activeProject === STAGING && (comesBack || keptCharge(this.engine))) {
      undoRenewal(globalVars, quickTests);
      if (comesBack && kept.system) undoDemo(globalVars.equipment[STAGING], kept.system);
      // Anew, since the default system lacked the circuit that is charged.
      initChargeAirflow(this.engine);
      setActiveDisplay(this.engine);
    }
    // Which half of a program's test the gauges showed. A contractor's test follows the mode, whose readings are here.
    const half = comesBack && TESTS.find((test) => test === kept.waiting?.inHand);
    if (half) turnToTest(this.engine, half);
    if (comesBack) {
      returnResults(this.engine, kept.results ?? []);
      this.take(kept);
    }
    const readings: Values = this.engine.data_heating;
    for (const key of (comesBack && kept.left) || []) this.engine.outlasting.set(key, readings[key]);
    if (comesBack && kept.waiting) putAside(this.engine, kept.waiting);
    this.visit.restore(kept?.ages, !!comesBack);
    this.stored = this.storedText(heldReadings(this.engine));
    this.entered = comesBack ? kept.time : collaborators.clock.now();
    await this.visit.goOn(kept?.ages);
  }

  /**
   * The technician's own readings during a demo: those from before it, and those typed since. Those of the quick tests
   * also count for a project that was begun meanwhile.
   */
  heldBesideDemo(): HeldReadings | undefined {
    const { demo, globalVars } = this.engine;
    const isOwn = demo?.project === STAGING || demo?.project === globalVars.activeProject;
    return demo && isOwn ? heldReadings(this.engine) : undefined;
  }

  /** Ends a demo by calling `end`, and puts the technician's own readings back on the gauges. */
  outliveDemo(end: () => void): void {
    const held = this.heldBesideDemo();
    const { submitted } = this.engine;
    end();
    if (!held) return returnToFurnace(this.engine);
    this.take(held);
    if (submitted && submitted.project === this.engine.globalVars.activeProject)
      this.engine.submitted = { ...submitted, of: this.engine.data_heating };
  }

  /** Ends a demo: the technician finds his own test as he left it, with its mode, trend and answers. */
  returnFromDemo(isFlueGas = isHeard(this.engine, ['heating']) && !isHeard(this.engine, ['cooling'])): void {
    const { engine } = this;
    const { datalog, datalog_heating, demo, energystar, title24, user_supplied_targets } = engine;
    if (!demo) return;
    // If flue gas is measured by now, the technician stands before a furnace, and that mode stays.
    if (engine.mode !== 'Gas Furnace' || !isFlueGas) engine.globalVars.mode = engine.mode = demo.mode;
    this.outliveDemo(() => endDemo(engine));
    Object.assign(engine, { datalog, datalog_heating, energystar, title24, user_supplied_targets });
    initChargeAirflow(engine);
    setActiveDisplay(engine);
  }

  /**
   * Lets a project that takes over from the quick tests go on with the readings of the present visit. Older ones were
   * another customer's, and those of another kind of system don't fit. A program's saved test goes on without any.
   */
  turnToProject(): void {
    const { engine, visit } = this;
    followSubmitted(engine);
    const { globalVars, loadedProject } = engine;
    const { activeProject: next } = globalVars;
    if (this.turnedTo === next) return;
    this.turnedTo = next;
    const isNew = visit.begunProject === next;
    visit.begunProject = undefined;
    if (next === STAGING) return;
    const project = globalVars.projectOf() ?? {};
    // The project has no test yet that could hold what instruments go on sending.
    forgetSaved(engine);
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
    // What a quick test holds may be another customer's.
    dropSubmitted(engine);
    visit.leaveFor(next, isNew);
  }

  take(held: HeldReadings): void {
    const { engine } = this;
    const { circuit, forms, stage } = held;
    Object.assign(engine.title24.project_information, forms?.title24);
    Object.assign(engine.energystar.project_information, forms?.energystar);
    // To be set first: what instruments have sent since the app's start was of that stage, too.
    if (stage !== undefined) engine.active_heating_stage_or_cell = stage;
    makeHeatingActive(engine);
    restoreReadings(engine, held);
    makeCircuitActive(engine, circuit);
    if (engine.globalVars.mode === 'Gas Furnace') recalculateHeating(engine);
    else recalculate(engine);
  }
}
