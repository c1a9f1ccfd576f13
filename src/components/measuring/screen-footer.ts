/*
 * Draws the lowest row of buttons and tells swipes across it from taps on it. A pointerdown on the
 * row stores the starting point, the pointerup measures the move and may emit a swipe, and the
 * click that the browser sends afterwards is dropped if the move was a swipe. The code relies on
 * that order of events, with from and wasSwipe carrying the state between them. What is streaming,
 * recording or shown next comes in through inputs, and the parent has to act on the outputs.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { add, analytics, pulse, radioOutline, square, timer } from 'ionicons/icons';
import { Icon } from '../icons/icon';

/** Where the last button leads. */
export type NextDisplay = 'trend' | 'guided charge' | 'dials';

/**
 * Keyed by the values of NextDisplay, so a new display needs an entry here. The icons named must
 * also be among those registered in the constructor.
 */
const NEXT = {
  trend: { icon: 'analytics', says: 'Show the trend' },
  'guided charge': { icon: 'timer', says: 'Show the guided charge' },
  dials: { icon: 'pulse', says: 'Show the dials' },
} as const;

/** Shorter moves are taps, px. */
const SWIPE = 40;

/** The lowest row of the measuring screen. It is also the place for swipes from view to view. */
@Component({
  selector: 'zv-screen-footer',
  imports: [Icon],
  template: `
    <div id="checklistRecord" [class.small]="small()" (pointerdown)="begin($event)">
      <div id="iconsBotRecord">
        <button
          type="button"
          [class.streaming]="streaming()"
          [attr.aria-label]="streaming() ? 'Live stream, running' : 'Live stream'"
          (click)="tap(streamTapped)"
        >
          <zv-icon class="stream" name="radio-outline" aria-hidden="true" />
        </button>
        @if (!recording()) {
          <button type="button" aria-label="Actions" (click)="tap(actionsTapped)">
            <zv-icon name="add" aria-hidden="true" />
          </button>
        } @else {
          <button type="button" class="stop" (click)="tap(stopTapped)">
            <zv-icon name="square" aria-hidden="true" />
            Stop
          </button>
        }
        @if (nextLook(); as look) {
          <button type="button" [attr.aria-label]="look.says" (click)="tap(nextTapped)">
            <zv-icon [name]="look.icon" aria-hidden="true" />
          </button>
        }
      </div>
    </div>
  `,
  styles: `
    #checklistRecord {
      padding: 8px 0;
      border-top: 1px solid var(--zv-line);
      touch-action: none;
      user-select: none;
    }
    #iconsBotRecord {
      display: flex;
      justify-content: center;
      gap: 5px;
    }
    button {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      width: 54px;
      height: 54px;
      padding: 0;
      border: 1px solid #a9b5c2;
      border-radius: 50%;
      background: #f2f5f8;
      color: var(--zv-ink);
      font: 600 calc(13px / var(--zv-text-scale, 1)) / 1 var(--ion-font-family);
    }
    button:focus-visible {
      outline: 3px solid var(--ion-color-primary);
    }
    zv-icon {
      font-size: 26px;
    }
    .stream {
      font-size: 33px;
    }
    .stop {
      gap: 2px;
      color: var(--ion-color-danger);
    }
    .stop zv-icon {
      font-size: 20px;
    }
    @media (max-height: 700px) {
      #checklistRecord {
        padding: 1px 0;
      }
    }
    #checklistRecord.small {
      padding: 1px 0;
    }
    .small button {
      width: 44px;
      height: 44px;
      font-size: calc(12px / var(--zv-text-scale, 1));
    }
    .streaming {
      color: #3c7a0a;
    }
    .streaming zv-icon {
      color: #69a81a;
      animation: flicker 2s infinite;
    }
    @keyframes flicker {
      0%,
      50%,
      100% {
        opacity: 1;
      }
      75% {
        opacity: 0.2;
      }
    }
  `,
  // A swipe may end beside the row.
  host: { '(document:pointerup)': 'end($event)', '(document:pointercancel)': 'from = undefined' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScreenFooter {
  readonly streaming = input(false);
  readonly recording = input(false);
  /**
   * Left undefined, the row has no third button.
   */
  readonly next = input<NextDisplay>();
  readonly small = input(false);

  readonly streamTapped = output<void>();
  readonly actionsTapped = output<void>();
  readonly stopTapped = output<void>();
  readonly nextTapped = output<void>();
  /**
   * There is no value for a downward move: it counts as a swipe, so it suppresses the click, but
   * nothing is emitted.
   */
  readonly swiped = output<'left' | 'right' | 'up'>();

  protected readonly nextLook = computed(() => {
    const next = this.next();
    return next && NEXT[next];
  });

  /**
   * Set only while a press that began on the row is going on. A cancelled pointer clears it, so
   * that press yields no swipe.
   */
  protected from?: { x: number; y: number };
  /** A swipe that begins on a button ends as a click on it. */
  private wasSwipe = false;

  constructor() {
    addIcons({ add, analytics, pulse, radioOutline, square, timer });
  }

  protected begin({ clientX: x, clientY: y }: PointerEvent): void {
    this.from = { x, y };
    // A swipe that ended away from its button may bring no click to use up the flag. Without this
    // reset the next real tap would be swallowed.
    this.wasSwipe = false;
  }

  protected end({ clientX, clientY }: PointerEvent): void {
    // The listener hears releases in the whole document, including those of presses that began
    // outside the row; they have no starting point and are ignored.
    if (!this.from) return;
    const [x, y] = [clientX - this.from.x, clientY - this.from.y];
    this.from = undefined;
    // The axes are compared separately, not as a combined distance: 30 px across and 30 px down
    // stays a tap, while 40 px along one axis is already a swipe.
    this.wasSwipe = Math.max(Math.abs(x), Math.abs(y)) >= SWIPE;
    if (!this.wasSwipe) return;
    // The longer axis wins. A move of -60 across and -20 down emits left; at equal lengths the
    // vertical branch is taken, so 50 and -50 emits up.
    if (Math.abs(x) > Math.abs(y)) this.swiped.emit(x < 0 ? 'left' : 'right');
    else if (y < 0) this.swiped.emit('up');
  }

  protected tap(output: { emit(): void }): void {
    if (!this.wasSwipe) output.emit();
    // The flag blocks one click only. A later click without a pointerdown, such as one from the
    // keyboard, then gets through.
    this.wasSwipe = false;
  }
}
