import { VISIT } from '../state/charge-progress';
import { makeHeatingActive } from '../state/heating-stage';
import { renewSystem } from '../../global-vars/next-customer';
import type { ProjectType } from '../../global-vars/project-types';
import { earlierSystemsAt, heldByProject, NOTED_SITE, othersAtSite } from '../../global-vars/quick-tests';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { STAGING, type EquipmentRecord } from '../../global-vars/records';
import { ownSystem } from '../equipment/running-demo';
import type { RecordsState } from '../saved-tests/records-state';
import { Ages } from './ages';
import { chooseCustomer, endVisit, handOver, noteCustomer, settleCustomer } from './customer';
import { freshReadings, heldValues } from './fresh-readings';
import { areSaved, heldReadings } from './gather-held';
import { OtherHouse } from './other-house';
import { systemFor } from './quick-use';
import { servedNow } from './served-now';
import { Whereabouts } from './whereabouts';

/** Whom the quick tests serve, and since when they hold what they hold. */
export class Visit {
  readonly ages = new Ages(() => this.engine.collaborators.clock.now());
  /** The start has read the quick tests back. */
  private isRead = false;
  private readonly whereabouts: Whereabouts;
  readonly otherHouse: OtherHouse;
  /** ms: when it last asked whether the customer has been left, and where he had been served by then. */
  private lookedAt = 0;
  private stays?: object;
  /** The project that is just being begun. */
  begun?: string;
  /** Nobody has read anything in the quick tests for the length of a visit. */
  private hasEnded = false;
  /** The targets in the quick tests' record, which the engine writes there whenever somebody submits a page. */
  private targets?: string;

  constructor(private readonly engine: RecordsState) {
    this.whereabouts = new Whereabouts(engine, this.ages);
    this.otherHouse = new OtherHouse(engine, this.ages);
  }

  /** Run it often. Tells whether another visit has just begun, and the last one's readings are to leave the gauges. */
  follow(): boolean {
    const { ages, engine } = this;
    const held = heldReadings(engine);
    const wasOver = this.hasEnded || ages.isOver;
    ages.note(heldValues(engine, held));
    // Where only probes are read, this shows that the system is still worked with. Nobody gets an earlier visit's by it.
    const targets = JSON.stringify(ownSystem(engine).targets);
    if (!wasOver && targets !== (this.targets ?? targets)) ages.renew('system');
    this.targets = targets;
    if (this.isRead) this.whereabouts.follow();
    this.lookAfterVisit();
    // Whoever comes next begins at the first circuit, or stage, before he types anything.
    if (ages.isOver && !this.hasEnded) {
      engine.circuit_number = '';
      makeHeatingActive(engine, '');
    }
    this.hasEnded = ages.isOver;
    if (engine.demo || !wasOver || ages.isOver || !ages.hasOldReadings) return false;
    const isOld = (name: string): boolean => !ages.isFresh(name);
    return !held || areSaved(engine, freshReadings(held, isOld));
  }

  /** Among thousands of tests this takes a moment, and nobody drives to the next customer in less than a minute. */
  private lookAfterVisit(): void {
    const { collaborators, globalVars } = this.engine;
    const { stays } = globalVars.projects[STAGING] ?? {};
    const now = collaborators.clock.now();
    if (!this.isRead || (stays === this.stays && Math.abs(now - this.lookedAt) < 60_000)) return;
    [this.lookedAt, this.stays] = [now, stays];
    endVisit(this.engine, this.ages);
  }

  /** At the start, with what the phone had noted; `goesOn` when the same visit does. */
  restore(ages: Record<string, number> | undefined, goesOn: boolean): void {
    this.ages.restore(ages ?? {}, goesOn);
    this.hasEnded = this.ages.isOver;
  }

  /** The start has brought back the readings. The app may have ended while a form was open, or hours ago. */
  async goOn(ages?: Record<string, number>): Promise<void> {
    const { globalVars } = this.engine;
    await this.renewLeft(ages);
    // What was typed last may have no age yet.
    const wasTyping = NOTED_SITE in globalVars.sites;
    const isServed = wasTyping || servedNow(this.engine) || heldByProject(globalVars).length;
    if (isServed || globalVars.activeProject === STAGING) {
      await this.readRecords();
      if (wasTyping) this.settleCustomer();
      endVisit(this.engine, this.ages);
    }
    this.isRead = true;
  }

  /** Whoever leaves a project finds the usual system in the quick tests, unless he has just worked with theirs. */
  private async renewLeft(ages: Record<string, number> = {}): Promise<void> {
    const { collaborators, globalVars } = this.engine;
    const isRecent = (time: number) => Math.abs(collaborators.clock.now() - time) < VISIT;
    if (globalVars.activeProject === STAGING || Object.values(ages).some(isRecent)) return;
    const needed = [globalVars.projects[STAGING], globalVars.equipmentOf(STAGING)];
    await Promise.all(needed.map((record) => globalVars.recordKeeper.records.readLongFields(record)));
    // He may be there by now.
    if (globalVars.activeProject !== STAGING) renewSystem(globalVars);
  }

  /** The tests and photos of the quick tests' customer, and the projects at his site, which may still lie in the store. */
  private async readRecords(): Promise<void> {
    const { globalVars } = this.engine;
    const { records } = globalVars.recordKeeper;
    if (globalVars.activeProject !== STAGING || othersAtSite(globalVars).length) return records.complete;
    const systems = earlierSystemsAt(globalVars, STAGING).map((key) => globalVars.equipment[key]);
    await Promise.all(systems.map((system) => records.readLongFields(system)));
  }

  /** What was typed last has no age yet. */
  private noteAges(): void {
    if (this.isRead && this.engine.globalVars.activeProject === STAGING)
      this.ages.note(heldValues(this.engine, heldReadings(this.engine)));
  }

  /** A form about the quick tests' customer opens. */
  noteCustomer(): void {
    this.noteAges();
    endVisit(this.engine, this.ages);
    noteCustomer(this.engine);
  }

  /** The form has been left. */
  settleCustomer(): void {
    if (NOTED_SITE in this.engine.globalVars.sites) this.noteAges();
    settleCustomer(this.engine, this.ages, this.whereabouts.here);
  }

  /** The quick tests turn to one of the saved sites, or to one that has just been added. */
  chooseSite(siteKey: string, isNew = false): void {
    const { ages, engine } = this;
    this.noteAges();
    this.settleCustomer();
    endVisit(engine, ages);
    if (engine.globalVars.projects[STAGING]?.siteKey !== siteKey) {
      chooseCustomer(engine, ages, siteKey, isNew, this.whereabouts.here);
    }
  }

  /** The quick tests make room for that project. */
  handOver(project: string): void {
    if (this.begun === project) handOver(this.engine, this.ages, project);
    this.begun = undefined;
  }

  /** The quick tests' system for a project that begins with them: the usual one again, unless somebody works with it. */
  systemFor(system: EquipmentRecord, type?: ProjectType): EquipmentRecord {
    this.otherHouse.isSetUp = !!type;
    return this.ages.isOver ? defaultEquipment() : systemFor(this.engine, system, type);
  }
}
