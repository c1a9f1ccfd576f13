import { Subject } from 'rxjs';
import type { Enter } from '../capacitor/events';
import type { OnlyWindow } from '../only-window';

const NAME = 'zelvora';
/** What the tabs say to each other. */
type Word = 'is anybody there' | 'here' | 'take over';
/** ms without an answer, after which the other tab is taken to be asleep, or just being closed. */
const SILENCE = 1500;
/** ms for the other tab to store its records. */
const PATIENCE = 5000;
const PAUSE = 50;

/** The tabs of a browser agree by a lock, which ends with its tab however that ends. */
export class BrowserWindow implements OnlyWindow {
  readonly wanted = new Subject<void>();
  private readonly others = new BroadcastChannel(NAME);
  private holds = false;
  private answered: () => void = () => undefined;

  constructor(enter: Enter) {
    this.others.onmessage = ({ data }: MessageEvent<Word>) => {
      if (data === 'here') this.answered();
      else if (!this.holds) return;
      else if (data === 'take over') enter(() => this.wanted.next());
      else this.say('here');
    };
  }

  async claim(): Promise<boolean> {
    let isOpenElsewhere = false;
    this.answered = () => (isOpenElsewhere = true);
    this.say('is anybody there');
    return (
      (await this.holdOnceFree(SILENCE, () => isOpenElsewhere)) || (!isOpenElsewhere && this.hold({ steal: true }))
    );
  }

  async takeOver(): Promise<void> {
    this.say('take over');
    if (!(await this.holdOnceFree(PATIENCE))) await this.hold({ steal: true });
  }

  leave(): void {
    location.reload();
  }

  private say(word: Word): void {
    this.others.postMessage(word);
  }

  /** Asks again and again: on a busy machine browsers lose the order to stop waiting for a lock. */
  private async holdOnceFree(patience: number, isInVain = () => false): Promise<boolean> {
    const end = Date.now() + patience;
    while (!(await this.hold({ ifAvailable: true }))) {
      if (isInVain() || Date.now() > end) return false;
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
    }
    return true;
  }

  private hold(options: LockOptions): Promise<boolean> {
    // Only pages from a secure address have locks.
    if (!navigator.locks) return Promise.resolve(true);
    return new Promise((resolve) => {
      const held = navigator.locks.request(NAME, options, (lock) => {
        this.holds = lock !== null;
        resolve(this.holds);
        return lock && new Promise<never>(() => undefined);
      });
      held.catch(() => {
        resolve(false);
        // Taken while this tab was asleep: what it remembers is out of date.
        if (this.holds) this.leave();
      });
    });
  }
}
