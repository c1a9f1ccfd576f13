import type { GuidedCharge } from '../../global-vars/fields/system-profile';
import { isFar, type Position } from '../../global-vars/positions';
import { noteStay } from '../../global-vars/quick-tests/on-site';
import { DRIVE } from '../../global-vars/quick-tests/quick-tests';
import { STAGING, type Stay } from '../../global-vars/records';
import { recalculate } from '../pass/recalculate';
import type { RecordsState } from '../saved-tests/records-state';
import { resumeCharge } from '../state/charge-progress';
import { initChargeAirflow } from '../state/charge-reset';
import { isHeard } from '../state/live-readings';
import { VISIT_LENGTH } from '../state/visit-length';
import type { Ages } from './ages';
import { beginOtherSystem, endVisit } from './customer';
import { POSITION_ERROR } from './drive';
import type { Whereabouts } from './whereabouts';

/*
 * Whether the quick tests go on with a guided charge that was left half done: the technician may be at another system
 * by now.
 *
 *     where the phone is                 the charge
 *     at the house where it was left     goes on
 *     at another house                   begins anew
 *     it doesn't know, and nobody has    is asked about as soon as somebody works again
 *     worked at the charge for 20
 *     minutes
 *
 * The charge that was left stays in the project, and goes on if the technician comes back to that house. Once another
 * one is begun, it stays with its own customer and system.
 */

const QUESTION = 'The guided charge was left for a while. Is this another system? If so, a new charge begins.';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

export class ChargeAfterBreak {
  /** When somebody last worked at the charge, or instruments measured, ms. */
  private workedAt?: number;
  /** When the phone noticed a long break, ms, until it is known how the charge goes on. */
  private noticed?: number;
  /** When that was known last, ms. */
  private decided = 0;
  private isAsking = false;
  /** The last tap on the charge, which waits until then. */
  private tapped?: () => void;
  /** Since when the technician has been at another system, ms, and at which house, if that is another one. */
  private other?: { since: number; house?: Position };

  constructor(
    private readonly engine: RecordsState,
    private readonly ages: Ages,
    private readonly whereabouts: Whereabouts,
  ) {}

  private get now(): number {
    return this.engine.collaborators.clock.now();
  }

  private get kept(): GuidedCharge | undefined {
    const { demo, globalVars } = this.engine;
    const isOwn = globalVars.activeProject === STAGING && !demo && !globalVars.lumetra;
    return (isOwn && globalVars.projects[STAGING]?.guided_charge) || undefined;
  }

  /** Since when it isn't known whether the readings are of the system that was charged, ms. */
  get openSince(): number | undefined {
    const { kept, noticed, now, workedAt = now } = this;
    // The phone may have begun to look for its place within this second.
    return kept && (noticed ?? (now - workedAt >= DRIVE ? now - SECOND : undefined));
  }

  /** Called each second while the quick tests are active. */
  follow(): void {
    const { ages, engine, kept, now, whereabouts } = this;
    if (this.isAsking) return;
    if (!kept) {
      this.workedAt = this.noticed = this.other = this.tapped = undefined;
      return;
    }
    this.workedAt ??= kept.time;
    const since = (this.noticed = this.openSince);
    const here = since ? whereabouts.placeSince(since) : whereabouts.sendingSince(Math.max(kept.time, this.decided));
    const isElsewhere = this.isElsewhere(kept, here);
    const isOther = now - this.workedAt >= VISIT_LENGTH || this.isOther(kept, isElsewhere);
    if (isOther !== undefined && here !== undefined) this.decide(kept, isOther, (isElsewhere && here) || undefined);
    else if (since && here !== undefined && this.isTakenUp(since)) void this.ask();
    if (!since && (isHeard(engine, ['cooling']) || ages.isReadSince(this.workedAt))) this.workedAt = now;
  }

  /** Whether the phone is at another house than that of the charge; undefined if it can't tell. */
  private isElsewhere({ time }: GuidedCharge, here?: Position | null): boolean | undefined {
    const { stays = [] } = this.engine.globalVars.projects[STAGING];
    // The phone finds its place a moment after the tap.
    const isThere = ({ from, to }: Stay): boolean => from - MINUTE <= time && time - to < DRIVE;
    const house = stays.findLast(isThere);
    if (!house || !here) return undefined;
    return isFar(house, here, POSITION_ERROR) || (isFar(house, here) ? undefined : false);
  }

  /** Whether another system is charged than the one that was left; undefined if only the technician knows. */
  private isOther(kept: GuidedCharge, isElsewhere?: boolean): boolean | undefined {
    // The house may have two systems, so that only a technician who was elsewhere comes back to this one.
    if (this.isLeft(kept)) return isElsewhere !== false || !this.other?.house;
    return isElsewhere;
  }

  /** Whether somebody works again, and would go on with the charge. */
  private isTakenUp(since: number): boolean {
    const { ages, engine } = this;
    // A test would save what has been weighed, also in another mode.
    const isInHand = engine.showChargeAirflow || !!engine.data.refrigerant_charge_log?.length;
    return !!this.tapped || (isInHand && (isHeard(engine, ['cooling']) || ages.isReadSince(since)));
  }

  private async ask(): Promise<void> {
    this.isAsking = true;
    const buttons = ['Another System', 'Same System'] as const;
    const { dialogs } = this.engine.collaborators;
    const answer = await dialogs.ask('Another System?', QUESTION, buttons, { stays: true });
    this.isAsking = false;
    // The next customer may have begun meanwhile.
    if (this.kept) this.decide(this.kept, answer === 'Another System');
  }

  private isLeft({ time }: GuidedCharge): boolean {
    return this.engine.charge_left === time;
  }

  /** Goes on with the charge, or lets another one begin at its start. */
  private decide(kept: GuidedCharge, isOther: boolean, house?: Position): void {
    const { engine, noticed, now, tapped } = this;
    const isChanged = isOther !== this.isLeft(kept);
    if (!isOther) this.other = undefined;
    else if (!this.other?.house) this.other = { since: this.other?.since ?? noticed ?? now, house };
    if (isChanged) {
      engine.charge_left = isOther ? kept.time : undefined;
      if (isOther) initChargeAirflow(engine);
      else resumeCharge(engine);
    }
    if (!noticed) return;
    this.workedAt = this.decided = now;
    this.noticed = this.tapped = undefined;
    // Otherwise the step that was tapped is no longer on the screen.
    if (!isChanged && tapped) this.take(tapped);
    // Typed readings bring no further pass.
    if (engine.charge_airflow_precheck) recalculate(engine);
  }

  /** Does what was tapped, as soon as it is known which system is charged. */
  take(tapped: () => void): void {
    this.follow();
    if (this.openSince !== undefined) {
      this.tapped = tapped;
      return;
    }
    this.beginOther();
    tapped();
    this.workedAt = this.now;
  }

  /**
   * Leaves the earlier charge with its customer and system. To be called before another one is begun, or refrigerant is
   * weighed for it.
   */
  beginOther(): void {
    const { ages, engine, kept, now, other } = this;
    if (!kept || !this.isLeft(kept)) return;
    if (other?.house) {
      noteStay(engine.globalVars.projects[STAGING], other.house, now, [now]);
      endVisit(engine, ages, now);
    }
    // The same customer may have two systems.
    if (this.kept?.time === kept.time) beginOtherSystem(engine, ages, other?.since ?? now);
    engine.charge_left = this.other = undefined;
  }
}
