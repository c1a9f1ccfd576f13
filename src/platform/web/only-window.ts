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
    const waiting = new AbortController();
    let isOpenElsewhere = false;
    this.answered = () => {
      isOpenElsewhere = true;
      waiting.abort();
    };
    this.say('is anybody there');
    const silence = setTimeout(() => waiting.abort(), SILENCE);
    const isFree = await this.hold({ signal: waiting.signal });
    clearTimeout(silence);
    return isFree || (!isOpenElsewhere && this.hold({ steal: true }));
  }

  async takeOver(): Promise<void> {
    this.say('take over');
    if (!(await this.hold({ signal: AbortSignal.timeout(PATIENCE) }))) await this.hold({ steal: true });
  }

  leave(): void {
    location.reload();
  }

  private say(word: Word): void {
    this.others.postMessage(word);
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
