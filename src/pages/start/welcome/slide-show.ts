/*
 * Lays projected slides in a row that scrolls sideways and snaps to whole slides. Touch scrolling
 * is the browser's own; mouse dragging and the timed glide of next set scrollLeft themselves and
 * switch snapping off meanwhile. Whatever moves the track, its scroll event leads to follow, which
 * alone sets the current slide and so the lit dot.
 */
import { ChangeDetectionStrategy, Component, ElementRef, computed, input, signal, viewChild } from '@angular/core';

/** Slides side by side that follow the finger, with a dot for each. The slides are `<section>` elements. */
@Component({
  selector: 'zv-slide-show',
  template: `
    <div
      #track
      class="track"
      role="region"
      aria-label="Slides"
      tabindex="0"
      (scroll)="follow()"
      (pointerdown)="grab($event)"
      (pointermove)="drag($event)"
      (pointerup)="release()"
      (pointercancel)="release()"
    >
      <ng-content />
    </div>
    <div class="dots" role="img" [attr.aria-label]="'Slide ' + (current() + 1) + ' of ' + count()">
      @for (dot of dots(); track dot) {
        <span [class.on]="dot === current()"></span>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }
    /* The phone's clock and signs are white. */
    :host::before {
      content: '';
      flex: none;
      height: var(--ion-safe-area-top, 0px);
      background: var(--zv-bar);
    }
    .track {
      flex: 1;
      display: flex;
      min-height: 0;
      overflow-x: auto;
      overflow-y: hidden;
      overscroll-behavior-x: contain;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
      outline: none;
    }
    .track::-webkit-scrollbar {
      display: none;
    }
    .dots {
      flex: none;
      display: flex;
      justify-content: center;
      gap: 12px;
      padding: 14px 0 calc(18px + var(--ion-safe-area-bottom, 0px));
    }
    .dots span {
      width: 10px;
      height: 10px;
      border-radius: 50%;
      background: #c3ccd6;
    }
    .dots .on {
      background: var(--zv-ink);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SlideShow {
  /**
   * Given by the parent and not counted from the projected sections, so the two must agree: it
   * sets the number of dots and the last slide that next can reach.
   */
  readonly count = input.required<number>();

  protected readonly current = signal(0);
  /**
   * The indexes from 0, so a count of 3 gives 0, 1, 2, which the template compares with current.
   */
  protected readonly dots = computed(() => Array.from({ length: this.count() }, (_, at) => at));

  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  /**
   * Handle of the latest animation frame, kept so that a new glide or a pointer can stop the
   * running one.
   */
  private moving = 0;
  /**
   * Where a mouse drag began, as pointer x and scroll position; null while no mouse drag is under
   * way.
   */
  private held: { x: number; left: number } | null = null;

  /** Moves one slide forward within the given time. */
  next(milliseconds: number): void {
    const track = this.track().nativeElement;
    const from = track.scrollLeft;
    // On the last slide the target is that slide itself. With 7 slides of 390 px, slide 0 leads to
    // 390 and slide 6 stays at 2340.
    const to = Math.min(this.current() + 1, this.count() - 1) * track.clientWidth;
    const start = performance.now();
    const still = matchMedia('(prefers-reduced-motion: reduce)').matches;
    cancelAnimationFrame(this.moving);
    // Mandatory snapping would pull the positions between two slides back to a whole slide.
    track.style.scrollSnapType = 'none';
    const step = (now: number) => {
      // A frame's time can lie slightly before start, hence the lower bound of 0. With reduced
      // motion the first frame already jumps to the end.
      const part = still ? 1 : Math.min(Math.max(now - start, 0) / milliseconds, 1);
      // Speeds up, then slows down: a quarter of the time covers 0.125 of the way, half covers
      // 0.5, three quarters 0.875.
      track.scrollLeft = from + (to - from) * (part < 0.5 ? 2 * part * part : 1 - 2 * (1 - part) * (1 - part));
      if (part < 1) this.moving = requestAnimationFrame(step);
      else track.style.scrollSnapType = '';
    };
    this.moving = requestAnimationFrame(step);
  }

  protected follow(): void {
    const track = this.track().nativeElement;
    // A hidden track has no width, and dividing by it would give no usable index. At 390 px wide,
    // a position of 200 rounds to slide 1.
    if (track.clientWidth) this.current.set(Math.round(track.scrollLeft / track.clientWidth));
  }

  /** A finger scrolls by itself; a mouse drags. */
  protected grab(event: PointerEvent): void {
    // The pointer takes over from a running glide. As its last frame then never comes, snapping
    // has to be restored here.
    cancelAnimationFrame(this.moving);
    const track = this.track().nativeElement;
    track.style.scrollSnapType = '';
    if (event.pointerType === 'mouse') this.held = { x: event.clientX, left: track.scrollLeft };
  }

  protected drag(event: PointerEvent): void {
    if (!this.held) return;
    // The button was let go outside the track, where no pointerup arrived, so the drag ends now.
    if (!event.buttons) return this.release();
    const track = this.track().nativeElement;
    track.style.scrollSnapType = 'none';
    track.scrollLeft = this.held.left - (event.clientX - this.held.x);
  }

  protected release(): void {
    if (!this.held) return;
    const track = this.track().nativeElement;
    const moved = track.scrollLeft - this.held.left;
    // More than 50 px moves on by one slide, however far the drag went; less goes back. From slide
    // 1 at 390 px, a drag to 450 moves 60 and leads to slide 2, at 780.
    const slide = Math.round(this.held.left / track.clientWidth) + (Math.abs(moved) > 50 ? Math.sign(moved) : 0);
    this.held = null;
    track.scrollTo({ left: slide * track.clientWidth, behavior: 'smooth' });
    // Snapping returns after a delay, so that it does not cut the smooth scroll short.
    setTimeout(() => (track.style.scrollSnapType = ''), 400);
  }
}
