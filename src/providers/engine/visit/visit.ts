import { VISIT_LENGTH } from '../state/visit-length';
import { makeHeatingActive } from '../state/heating-stage';
import { leaveAnalyzer } from '../state/left-analyzer';
import { dropEnded, forgetSaved } from '../state/live-readings';
import { partUnit } from '../../global-vars/quick-tests/system-of-test';
import { savedSite } from '../../global-vars/quick-tests/sites';
import { renewSystem } from '../../global-vars/quick-tests/renewed-system';
import { timeOf } from '../../global-vars/quick-tests/visit-times';
import { nextUser } from '../../global-vars/quick-tests/next-user';
import type { ProjectType } from '../../global-vars/project-types';
import {
  DRIVE,
  earlierSystemsAt,
  heldByProject,
  NOTED_SITE,
  othersAtSite,
} from '../../global-vars/quick-tests/quick-tests';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { changeHands, giveTest, siteOfTest } from '../../global-vars/quick-tests/given-test';
import { isNamed } from '../../global-vars/names';
import { NAMEPLATES, STAGING, type EquipmentRecord, type StoredTest } from '../../global-vars/records';
import { beginSystem } from '../equipment/resets';
import { ownSystem, returnLent } from '../equipment/running-demo';
import { recalculateHeating } from '../pass/recalculate';
import { forgetMode } from '../pass/test-mode';
import type { RecordsState } from '../saved-tests/records-state';
import { Ages } from './ages';
import { ChargeAfterBreak } from './charge-after-break';
import { chooseCustomer, endVisit, handOver, noteCustomer, settleCustomer, turnToTested } from './customer';
import { freshReadings, heldValues } from './fresh-readings';
import { areSaved, heldReadings } from './gather-held';
import { OtherHouse } from './other-house';
import { systemFor } from './other-kind-of-system';
import { servedNow } from './served-now';
import { Whereabouts } from './whereabouts';

/** Follows whom the quick tests serve, and begins the next customer when the present one has been left. */
export class Visit {
  readonly ages = new Ages(() => this.engine.collaborators.clock.now());
  /** Whether the app's start has read the quick tests' records. */
  private isRead = false;
  private readonly whereabouts: Whereabouts;
  readonly otherHouse: OtherHouse;
  private readonly charge: ChargeAfterBreak;
  /** When it last checked whether the customer has been left, ms, and the list of his stays at that time. */
  private lookedAt = 0;
  private checkedStays?: object;
  /** The key of a project that is being created, and takes along what was entered for it in the quick tests. */
  begunProject?: string;
  /** Whether nothing has been entered or measured in the quick tests for four hours. */
  private hasEnded = false;
  /** The targets in the quick tests' system record. The engine writes them whenever a page is submitted. */
  private targets?: string;

  /** Whether a saved test is being corrected, which is no work at the present customer's. */
  private isCorrected = false;

  constructor(private readonly engine: RecordsState) {
    this.whereabouts = new Whereabouts(engine, this.ages);
    this.otherHouse = new OtherHouse(engine, this.ages);
    this.charge = new ChargeAfterBreak(engine, this.ages);
  }

  /**
   * Notes what has been entered, and begins the next customer if the present one has been left. Called each second
   * while the quick tests are active. True if the old readings are to leave the gauges: the first entry after a pause
   * of four hours has just been made, and saved tests hold all that is older.
   */
  follow(): boolean {
    const { ages, engine } = this;
    if (this.isCorrected) return false;
    const held = heldReadings(engine);
    const wasOver = this.hasEnded || ages.isOver;
    ages.note(heldValues(engine, held));
    // Changed targets show that somebody works with the system, even if only probes are read. After a pause of four
    // hours they don't count: the next customer must not get the previous one's system.
    const targets = JSON.stringify(ownSystem(engine).targets);
    if (!wasOver && targets !== (this.targets ?? targets)) ages.renew('system');
    this.targets = targets;
    if (this.isRead) {
      this.whereabouts.follow();
      this.charge.follow();
    }
    this.endIfLeft();
    // What an analyzer has left of a saved test waits for its correction, but not for the next customer.
    if (dropEnded(engine, engine.collaborators.clock.now() - DRIVE)) recalculateHeating(engine);
    // The four hours have just passed: the next customer's first reading is typed at the first circuit or stage.
    if (ages.isOver && !this.hasEnded) {
      engine.circuit_number = '';
      makeHeatingActive(engine, '');
    }
    this.hasEnded = ages.isOver;
    if (engine.demo || !wasOver || ages.isOver || !ages.hasOldReadings) return false;
    const isOld = (name: string): boolean => !ages.isFresh(name);
    return !held || areSaved(engine, freshReadings(held, isOld));
  }

  /**
   * Begins the next customer if the present one has been left. Checks that once a minute, since it takes a moment among
   * thousands of tests, and whenever the phone has noted its place.
   */
  private endIfLeft(): void {
    const { collaborators, globalVars } = this.engine;
    const { stays } = globalVars.projects[STAGING] ?? {};
    const now = collaborators.clock.now();
    const isPlaced = !!stays?.length && stays !== this.checkedStays;
    if (!this.isRead || (!isPlaced && Math.abs(now - this.lookedAt) < 60_000)) return;
    [this.lookedAt, this.checkedStays] = [now, stays];
    endVisit(this.engine, this.ages);
  }

  /** Takes back the stored ages at the app's start. `goesOn`: the visit from before goes on. */
  restore(ages: Record<string, number> | undefined, goesOn: boolean): void {
    this.ages.restore(ages ?? {}, goesOn);
    this.hasEnded = this.ages.isOver;
  }

  /**
   * Catches up on what happened while the app was closed: it may have been ended hours ago, or while a form was open.
   * To be called at its start, once the readings are back.
   */
  async goOn(ages?: Record<string, number>): Promise<void> {
    const { globalVars } = this.engine;
    await this.renewLeft(ages);
    // The records tell whether a form was open, and whether anybody is served: the newest entry may have no age yet.
    const wasTyping = NOTED_SITE in globalVars.sites;
    const isServed = wasTyping || servedNow(this.engine) || heldByProject(globalVars).length;
    if (isServed || globalVars.activeProject === STAGING) {
      await this.readRecords();
      if (wasTyping) this.settleCustomer();
      endVisit(this.engine, this.ages);
    }
    this.isRead = true;
  }

  /**
   * Gives the quick tests a default system if the app starts with a project, unless something was entered there in the
   * last four hours.
   */
  private async renewLeft(ages: Record<string, number> = {}): Promise<void> {
    const { collaborators, globalVars } = this.engine;
    const isRecent = (time: number) => Math.abs(collaborators.clock.now() - time) < VISIT_LENGTH;
    if (globalVars.activeProject === STAGING || Object.values(ages).some(isRecent)) return;
    const needed = [globalVars.projects[STAGING], globalVars.equipmentOf(STAGING)];
    await Promise.all(needed.map((record) => globalVars.recordKeeper.records.readLongFields(record)));
    // The technician may have turned to the quick tests meanwhile.
    if (globalVars.activeProject !== STAGING) renewSystem(globalVars);
  }

  /** Reads from the store what `endVisit` needs: the customer's tests and photos, and the projects at his site. */
  private async readRecords(): Promise<void> {
    const { globalVars } = this.engine;
    const { records } = globalVars.recordKeeper;
    if (globalVars.activeProject !== STAGING || othersAtSite(globalVars).length) return records.complete;
    const systems = earlierSystemsAt(globalVars, STAGING).map((key) => globalVars.equipment[key]);
    await Promise.all(systems.map((system) => records.readLongFields(system)));
  }

  /** Notes what was entered within the last second: before a customer begins, that needs its age, too. */
  private noteAges(): void {
    if (this.isRead && this.engine.globalVars.activeProject === STAGING)
      this.ages.note(heldValues(this.engine, heldReadings(this.engine)));
  }

  /** Notes that a reading was typed: it is the present customer's, even if the previous one's was the same. */
  noteTyped(family: 'data' | 'data_heating', key: string): void {
    this.ages.renew(`${family}.${key}`);
  }

  /**
   * Begins the next customer if the technician has only switched on his instruments since the drive, and takes the
   * readings that were typed for the previous one off the gauges. To be called before a test is copied from them.
   */
  beforeTest(): void {
    const { demo, globalVars } = this.engine;
    if (!this.isRead || demo || globalVars.activeProject !== STAGING) return;
    this.noteAges();
    const tested = this.whereabouts.noteTestedPlace();
    if (tested) endVisit(this.engine, this.ages, tested);
  }

  /** Whether nobody has worked at the quick tests' guided charge for as long as a drive takes. */
  get isChargeLeft(): boolean {
    return this.charge.isAfterBreak;
  }

  /** To be called before the guided charge is tapped, or refrigerant is weighed: it may be another system's. */
  beforeCharging(): void {
    if (this.isRead) this.charge.beforeCharging();
  }

  /** Keeps a copy of the quick tests' customer. To be called when a form about him opens. */
  noteCustomer(): void {
    this.noteAges();
    endVisit(this.engine, this.ages);
    noteCustomer(this.engine);
  }

  /** Begins the next customer, if one was named on that form. To be called when it is left. */
  settleCustomer(): void {
    if (NOTED_SITE in this.engine.globalVars.sites) this.noteAges();
    settleCustomer(this.engine, this.ages, this.whereabouts.here);
  }

  /**
   * Turns to the quick tests for another user of the phone, and begins a customer of his there. The previous user's
   * project stays as he has left it, but for the readings on the gauges. The caller loads the system.
   */
  beginUser(): void {
    const { ages, engine } = this;
    const { collaborators, globalVars } = engine;
    this.settleCustomer();
    globalVars.activeProject = STAGING;
    if (!globalVars.projects[STAGING]) globalVars.setDefaultProject();
    engine.enteredHalf = engine.inHand = undefined;
    // Also takes out of the records what a demo has lent them, before they move.
    beginSystem(engine);
    leaveAnalyzer(engine);
    forgetSaved(engine);
    nextUser(globalVars, collaborators.clock.now());
    forgetMode(engine);
    ages.beginNextCustomer(false);
  }

  /** Gives the quick tests the customer of a saved site that the technician has chosen, or added (`isAdded`). */
  chooseSite(siteKey: string, isAdded = false): void {
    const { ages, engine } = this;
    this.noteAges();
    this.settleCustomer();
    endVisit(engine, ages);
    if (engine.globalVars.projects[STAGING]?.siteKey !== siteKey) {
      chooseCustomer(engine, ages, siteKey, isAdded, this.whereabouts.here);
    }
  }

  /**
   * Keeps corrections of a quick test from counting as entered just now: whom the technician serves stays as it is. To
   * be called when a form about the test opens. `taken`: when it was taken, ms. The returned function is to be called
   * when the form is left.
   */
  beginCorrection(taken: number): () => void {
    this.noteAges();
    this.isCorrected = true;
    const end = this.ages.beginCorrection();
    return () => {
      this.isCorrected = false;
      const { engine } = this;
      const isActive = engine.globalVars.activeProject === STAGING;
      // A first name is given after the test: by that, `drive.ts` tells when the next customer began.
      end(taken + 1, isActive ? heldValues(engine, heldReadings(engine)) : undefined);
    };
  }

  /**
   * Whether the quick tests serve whoever gets this test: it is the latest of all, and the present customer's, who may
   * have been left meanwhile.
   */
  isServedWith(test: StoredTest): boolean {
    const { ages, engine } = this;
    this.noteAges();
    endVisit(engine, ages);
    const { siteKey, tests = [] } = engine.globalVars.projects[STAGING];
    return siteOfTest(engine.globalVars, test) === siteKey && tests.every((one) => timeOf(one) <= timeOf(test));
  }

  /** Gives a quick test to another customer, as the technician wishes: the one who lives at this site. */
  async giveTest(test: StoredTest, siteKey: string): Promise<void> {
    const { globalVars } = this.engine;
    await globalVars.recordKeeper.records.complete;
    if (!globalVars.sites[siteKey]) return;
    // The records of a system may be parted and joined: a demo wouldn't find again what it has lent them.
    returnLent(this.engine);
    if (siteOfTest(globalVars, test) !== siteKey && this.isServedWith(test)) {
      let end: (() => void) | undefined;
      changeHands(globalVars, test, () => {
        siteKey = this.turnTo(test, siteKey);
        end = this.beginCorrection(timeOf(test));
      });
      end?.();
    }
    this.giveAlone(test, siteKey);
    void globalVars.storeProjectStructure();
  }

  /** Lets the quick tests serve the customer to whom their latest test is given. Returns the key of his site. */
  private turnTo(test: StoredTest, siteKey: string): string {
    const { ages, engine } = this;
    const { globalVars } = engine;
    const key = savedSite(globalVars, siteKey);
    const wasNamed = isNamed(globalVars.siteOf(STAGING));
    if (wasNamed) turnToTested(engine, ages, key);
    else chooseCustomer(engine, ages, key, false);
    // Otherwise another name within minutes would pass as a correction of this one.
    ages.noteNamed(timeOf(test) + (wasNamed ? 0 : 1));
    return key;
  }

  /**
   * Notes who was named on a form as the customer of the latest test. It is his, even if the form tells more of the next
   * customer.
   */
  nameByTest(test: StoredTest): void {
    const { globalVars } = this.engine;
    // Another customer may have been named meanwhile, elsewhere: then the form has shown him.
    const wasNamed = isNamed(globalVars.sites[NOTED_SITE]);
    this.settleCustomer();
    const { siteKey = STAGING } = globalVars.projects[STAGING];
    if (wasNamed || !isNamed(globalVars.sites[siteKey])) return;
    this.noteAges();
    const ofTest = siteOfTest(globalVars, test);
    if (ofTest === siteKey) this.ages.noteNamed(timeOf(test) + 1);
    // Its customer may have been named on this form before, to which the technician has come back at the next house.
    else if (!isNamed(globalVars.sites[ofTest])) this.giveAlone(test, siteKey);
    void globalVars.storeProjectStructure();
  }

  private giveAlone(test: StoredTest, siteKey: string): void {
    this.correct(test, () => giveTest(this.engine.globalVars, test, siteKey));
  }

  /** Notes that a quick test is of another unit than the other tests of its system, as the technician says. */
  partUnit(test: StoredTest): void {
    returnLent(this.engine);
    this.correct(test, () => partUnit(this.engine.globalVars, test));
    void this.engine.globalVars.storeProjectStructure();
  }

  /** Changes to which records a quick test belongs. */
  private correct(test: StoredTest, change: () => void): void {
    const { engine } = this;
    const { globalVars } = engine;
    const end = this.beginCorrection(timeOf(test));
    try {
      change();
      // The nameplate of the system under test may have gone along.
      if (globalVars.activeProject === STAGING)
        for (const field of NAMEPLATES) Object.assign(engine, { [field]: globalVars.equipmentOf()?.[field] ?? null });
    } finally {
      end();
    }
  }

  /**
   * To be called when a project takes over from the quick tests. If it has just been created (`isNew`), it takes along
   * what was entered for it there.
   */
  leaveFor(project: string, isNew: boolean): void {
    this.otherHouse.begin(project, isNew);
    if (isNew) this.otherHouse.noteTakenSince(handOver(this.engine, this.ages, project));
  }

  /**
   * The quick tests' system for a project that begins: a default one, if nothing has been entered there for four hours.
   */
  systemFor(system: EquipmentRecord, type?: ProjectType): EquipmentRecord {
    return this.ages.isOver ? defaultEquipment() : systemFor(this.engine, system, type);
  }
}
