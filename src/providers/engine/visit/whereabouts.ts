import { photoTimesOf } from '../../global-vars/quick-tests/visit-times';
import { noteStay } from '../../global-vars/quick-tests/on-site';
import { isFar, type Position } from '../../global-vars/positions';
import { STAGING } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';
import { exactPosition } from '../state/exact-position';
import { isHeard } from '../state/live-readings';
import { isEntry, type Ages } from './ages';
import { STILL_HERE } from './drive';
import { begunSince, readingTimes } from './visit-facts';

const MINUTE = 60_000;

/**
 * What is entered in the quick tests belongs to the customer at whose house the phone is. So the phone looks for its
 * place right after each entry: a moment later it may be in a pocket, asleep.
 */
export class Whereabouts {
  /**
   * When `follow` was last called, when the phone was last asked for its place, and when the newest entry was made, ms.
   */
  private lookedAt?: number;
  private askedAt = -Infinity;
  private newest = 0;
  /** Entries up to this time need no place any more: it is known, or it can't be found out, ms. */
  private settled = 0;
  private found?: Position & { time: number };
  /** The present place, and the time of the first entry there. */
  private arrived?: Position & { time: number };
  /**
   * When instruments were last heard, and when they had been switched on, ms. `unlocked`: when the phone had been
   * unlocked by then.
   */
  private heardAt?: number;
  private switchedOn?: number;
  private unlocked?: number;
  /** Where the phone was found last since they were switched on. */
  private sendingAt?: Position & { time: number };

  constructor(
    private readonly engine: EngineState,
    private readonly ages: Ages,
  ) {}

  /** Looks for the phone's place after each entry. Called each second while the quick tests are active. */
  follow(): void {
    const now = this.engine.collaborators.clock.now();
    this.newest = Math.max(this.newest, this.newestEntry());
    const wasAsleep = !(now - this.lookedAt! <= STILL_HERE);
    this.lookedAt = now;
    this.noteArrival();
    if (wasAsleep || now - this.newest > STILL_HERE) this.settled = Math.max(this.settled, this.newest);
    this.followInstruments(now, wasAsleep);
    // A demo may be shown anywhere: what is entered meanwhile tells no customer's place.
    if (this.engine.demo) this.settled = now;
    const isNeeded = this.newest > this.settled || this.mayBeOnTheWay(now);
    if (isNeeded && Math.abs(now - this.askedAt) >= MINUTE) void this.ask(now);
  }

  /**
   * Lets the phone look for its place when instruments are switched on, as after an entry. If they have been on since
   * before the phone was unlocked, they may be elsewhere by now, and it looks again.
   */
  private followInstruments(now: number, wasAsleep: boolean): void {
    const { unlocked } = this.engine;
    if (!isHeard(this.engine)) return;
    const wereOff = !wasAsleep && !this.areOn;
    if (wereOff) this.sendingAt = undefined;
    if (wereOff || wasAsleep || unlocked !== this.unlocked) this.newest = this.switchedOn = now;
    [this.heardAt, this.unlocked] = [now, unlocked];
  }

  /**
   * Where instruments sent last may be a shop, or the road: as long as nothing was done there, the phone looks for its
   * place each minute.
   */
  private mayBeOnTheWay(now: number): boolean {
    const { areOn, sendingAt } = this;
    const last = this.engine.globalVars.projects[STAGING]?.stays?.at(-1);
    return areOn && !!last && !!sendingAt && isFar(last, sendingAt) && now - sendingAt.time >= MINUTE;
  }

  /** Whether instruments are sending, or were silent only for a moment. */
  private get areOn(): boolean {
    return this.engine.collaborators.clock.now() - this.heardAt! <= STILL_HERE;
  }

  private newestEntry(): number {
    const { evacuating } = this.engine.globalVars;
    const entries = Object.entries(this.ages.times).filter(([name]) => isEntry(name));
    return Math.max(
      this.unplacedTest,
      evacuating.find(({ project }) => project === STAGING)?.time ?? 0,
      ...entries.map(([, time]) => time),
      ...readingTimes(this.engine, this.ages),
      ...photoTimesOf(this.engine.globalVars, STAGING),
    );
  }

  /** The time of the last test, if its own search for the place has found none within a minute. */
  private get unplacedTest(): number {
    const { stays = [], tests = [] } = this.engine.globalVars.projects[STAGING] ?? {};
    const time = Number(tests.at(-1)?.timestamp_created) || 0;
    const isSearching = this.engine.collaborators.clock.now() - time < MINUTE;
    const isPlaced = stays.some(({ to }) => to >= time);
    return isSearching || isPlaced ? 0 : time;
  }

  private async ask(now: number): Promise<void> {
    const { collaborators, globalVars } = this.engine;
    const { newest, settled } = this;
    this.askedAt = now;
    const here = await exactPosition(collaborators);
    this.found = here && { ...here, time: now };
    // Without a place, `follow` asks again in a minute.
    if (!this.found || !globalVars.projects[STAGING]) return;
    if (this.areOn) this.sendingAt = this.found;
    // What is entered next needs its own search: the phone may be in a pocket within a minute.
    if (newest === this.switchedOn) this.askedAt = -Infinity;
    if (!this.arrived || isFar(this.arrived, this.found)) this.arrived = { ...this.found, time: newest };
    this.settled = Math.max(this.settled, newest);
    noteStay(globalVars.projects[STAGING], this.found, now, begunSince(this.engine, this.ages, settled));
    void globalVars.storeProjectStructure();
  }

  /**
   * Notes when the technician arrived, if he wrote a note there before he began to work. A note alone begins no stay,
   * since it may be written at home.
   */
  private noteArrival(): void {
    const { arrived } = this;
    const [left, stay] = this.engine.globalVars.projects[STAGING]?.stays?.slice(-2) ?? [];
    if (!arrived || !stay || isFar(stay, arrived)) return;
    if (left.to < arrived.time && arrived.time < stay.from) stay.arrived = arrived.time;
  }

  /**
   * Notes where the instruments have been sending, and returns when the phone was there, ms; undefined if that isn't
   * known. To be called before a test is saved: only that shows that they were used there, and didn't lie in the truck.
   */
  noteTestedPlace(): number | undefined {
    const { areOn, sendingAt } = this;
    if (!areOn || !sendingAt) return undefined;
    noteStay(this.engine.globalVars.projects[STAGING], sendingAt, sendingAt.time, [sendingAt.time]);
    return sendingAt.time;
  }

  /** Where the phone was while the next customer was entered, if it has found its place. */
  get here(): Position | undefined {
    const { entering = this.engine.collaborators.clock.now() } = this.ages.times;
    return this.found && this.found.time > entering - MINUTE ? this.found : undefined;
  }
}
