// A valve that hunts opens and closes in turn. Its superheat never settles, but swings about the one that it holds.
import type { SystemFault } from '../state/keys';

/** What one pass of the engine reads, °F, and which faults it suspects. */
export interface Moment {
  superheat: number;
  subcooling: number;
  faults: readonly SystemFault[];
}

/** °F that the superheat comes back by when it has turned. */
const TURNED = 4;
/** No valve takes more passes than this, of a second each, from one turn to the next. */
const SLOWEST = 300;

const average = (values: readonly number[]): number => values.reduce((sum, value) => sum + value, 0) / values.length;

export class HuntingWatch {
  private rises = false;
  private furthest = Infinity;
  /** The moments between the last turns, and those since. */
  private swings: Moment[][] = [[]];
  private turns = 0;

  take(moment: Moment): void {
    const { superheat } = moment;
    if (Number.isNaN(superheat) || this.swings[this.swings.length - 1].length === SLOWEST) this.startOver();
    if (Number.isNaN(superheat)) return;
    if (this.rises ? superheat <= this.furthest - TURNED : superheat >= this.furthest + TURNED) {
      this.rises = !this.rises;
      this.furthest = superheat;
      this.swings = [...this.swings.slice(-2), []];
      this.turns++;
    } else this.furthest = this.rises ? Math.max(superheat, this.furthest) : Math.min(superheat, this.furthest);
    this.swings[this.swings.length - 1].push(moment);
  }

  private startOver(): void {
    this.furthest = this.rises ? -Infinity : Infinity;
    this.swings = [[]];
    this.turns = 0;
  }

  /** How the system runs on the average of the last swing up and down, with the faults that it showed all the time. */
  get average(): Moment | undefined {
    if (this.turns < 3) return undefined;
    const moments = this.swings.slice(0, 2).flat();
    return {
      superheat: average(moments.map(({ superheat }) => superheat)),
      subcooling: average(moments.map(({ subcooling }) => subcooling)),
      faults: moments[0].faults.filter((fault) => moments.every(({ faults }) => faults.includes(fault))),
    };
  }
}
