import type { GuidedCharge } from '../../global-vars/fields/system-profile';
import { isFar, type Position } from '../../global-vars/positions';
import { noteStay } from '../../global-vars/quick-tests/on-site';
import { DRIVE, NOTED_SITE } from '../../global-vars/quick-tests/quick-tests';
import { STAGING } from '../../global-vars/records';
import type { RecordsState } from '../saved-tests/records-state';
import { keepCharge, resumeCharge } from '../state/charge-progress';
import { initChargeAirflow } from '../state/charge-reset';
import { exactPosition } from '../state/exact-position';
import { isOwnLabel, type Sender } from '../state/live-readings';
import { VISIT_LENGTH } from '../state/visit-length';
import type { Ages } from './ages';
import { beginOtherSystem, endVisit } from './customer';
import { POSITION_ERROR } from './drive';

/*
 * Whether the quick tests go on with a guided charge that was left half done: the technician may be at another system by
 * now. So the phone looks for its place when he works again after a break, or has unlocked it:
 *
 *     where the phone is                   the charge
 *     at the house where it was left       goes on
 *     at another house                     begins anew
 *     it doesn't know, and nobody has      is asked about
 *     worked at it for 20 minutes
 *
 * The earlier charge is kept until another one is begun, and goes on if the technician comes back before that.
 */

const QUESTION = 'The guided charge was left for a while. Is this another system? If so, a new charge begins.';

const MINUTE = 60_000;
/** ms after which the phone may no longer be where it was found. */
const STILL_THERE = 5 * MINUTE;

export class ChargeAfterBreak {
  /** When somebody last worked at the charge, ms. */
  private workedAt = 0;
  /** When the phone had been unlocked by then, ms. */
  private unlocked?: number;
  /** What instruments had sent when that was last looked up. */
  private heard: readonly Sender[] = [];
  /** At which other house the technician is. */
  private house?: Position;
  /** After a break, until it is known whether the charge goes on. */
  private isOpen = false;

  constructor(
    private readonly engine: RecordsState,
    private readonly ages: Ages,
  ) {}

  private get now(): number {
    return this.engine.collaborators.clock.now();
  }

  private get kept(): GuidedCharge | undefined {
    const { activeProject, lumetra, projects, sites } = this.engine.globalVars;
    // While a form about the customer is open, the next one may be entered there.
    if (activeProject !== STAGING || this.engine.demo || lumetra || NOTED_SITE in sites) return undefined;
    const kept = projects[STAGING]?.guided_charge;
    return kept && this.now - kept.time < VISIT_LENGTH ? kept : undefined;
  }

  /** Whether the technician is at another system than that of the charge. */
  private get isLeft(): boolean {
    return !this.isOpen && !!this.kept && this.kept.time === this.engine.charge_left;
  }

  /** Whether nobody has worked at the charge for as long as a drive takes. */
  get isAfterBreak(): boolean {
    const { kept, now, workedAt } = this;
    return !!kept && now - Math.max(workedAt, kept.time) >= DRIVE;
  }

  /** Whether instruments have sent anything since the last call: right after a break, the readings are from before it. */
  private isHeard(): boolean {
    const before = this.heard;
    this.heard = [...this.engine.senders.cooling.values()].filter(({ label }) => !isOwnLabel(label));
    return this.heard.some((sender) => !before.includes(sender));
  }

  /** Called each second while the quick tests are active, and when the charge is tapped. */
  follow(isTapped = false): void {
    const { ages, engine, isLeft, kept, now } = this;
    if (!kept || this.isOpen) return;
    const since = Math.max(this.workedAt, kept.time);
    // A test would save what has been weighed, also if the charge isn't on the screen.
    const isInHand = engine.showChargeAirflow || !!engine.data.refrigerant_charge_log?.length;
    const isMeasured = this.isHeard() || ages.isReadSince(since);
    if (!isTapped && !(isInHand && isMeasured)) return;
    const isAfterBreak = this.isAfterBreak && !isLeft;
    const isBack = engine.unlocked !== this.unlocked && now - kept.time > MINUTE;
    this.unlocked = engine.unlocked;
    if (!isLeft) this.workedAt = now;
    if (isBack || isAfterBreak) void this.findOut(kept, since, isAfterBreak);
  }

  /** Finds out whose the charge is. `since`: when somebody had last worked at it, ms. */
  private async findOut(kept: GuidedCharge, since: number, isAfterBreak: boolean): Promise<void> {
    const { engine, isLeft: wasLeft } = this;
    this.isOpen = isAfterBreak;
    // What is tapped or weighed meanwhile may be another system's: the kept charge stays as it is.
    if (isAfterBreak) engine.charge_left = kept.time;
    const here = await exactPosition(engine.collaborators);
    const isElsewhere = this.isElsewhere(kept, here);
    const isOther = isElsewhere ?? (isAfterBreak ? await this.ask() : wasLeft);
    if (isAfterBreak) engine.charge_left = undefined;
    this.isOpen = false;
    // A demo or the next customer may have begun meanwhile. If the charge comes back, this is to be found out again.
    if (isOther === undefined || this.kept?.time !== kept.time) [this.workedAt, this.unlocked] = [since, undefined];
    else if (!isOther) this.goOn(isAfterBreak);
    else if (!wasLeft) this.leave(kept, since, isElsewhere ? here : undefined);
  }

  /** Whether the phone is at another house than that of the charge; undefined if it can't tell. */
  private isElsewhere({ time }: GuidedCharge, here?: Position): boolean | undefined {
    const { stays = [] } = this.engine.globalVars.projects[STAGING] ?? {};
    const house = stays.findLast(({ from, to }) => from - MINUTE <= time && time - to < STILL_THERE);
    if (!house || !here) return undefined;
    return isFar(house, here, POSITION_ERROR) || (isFar(house, here) ? undefined : false);
  }

  private async ask(): Promise<boolean | undefined> {
    const { dialogs } = this.engine.collaborators;
    if (!this.kept || dialogs.isAsking?.()) return undefined;
    const buttons = ['Another System', 'Same System'] as const;
    return (await dialogs.ask('Another System?', QUESTION, buttons, { stays: true })) === 'Another System';
  }

  private goOn(isAfterBreak: boolean): void {
    this.engine.charge_left = this.house = undefined;
    resumeCharge(this.engine);
    if (isAfterBreak) keepCharge(this.engine);
  }

  /**
   * Lets another charge begin, with what has been weighed since the break. `house`: where the phone is; otherwise the
   * technician says that it is another system's.
   */
  private leave(kept: GuidedCharge, since: number, house?: Position): void {
    const { engine } = this;
    const weighed = (engine.data.refrigerant_charge_log ?? []).slice(kept.log.length);
    engine.charge_left = kept.time;
    [this.workedAt, this.house] = [since, house];
    initChargeAirflow(engine);
    if (house && !weighed.length) return;
    this.beforeCharging();
    engine.data.refrigerant_charge_log = weighed;
    engine.data.refrigerant_charge_log_total = weighed.reduce((total, { value }) => total + Number(value), 0);
    keepCharge(engine);
  }

  /**
   * To be called before the charge is tapped or refrigerant is weighed. If another one begins with that, the earlier one
   * stays with its own customer and system.
   */
  beforeCharging(): void {
    const { ages, engine, house, now } = this;
    if (!this.isLeft) return this.follow(true);
    if (house) {
      noteStay(engine.globalVars.projects[STAGING], house, now, [now]);
      endVisit(engine, ages, now);
      this.house = undefined;
    }
    // The same customer may have two systems.
    if (this.kept) beginOtherSystem(engine, ages, Math.max(this.workedAt, this.kept.time));
  }
}
