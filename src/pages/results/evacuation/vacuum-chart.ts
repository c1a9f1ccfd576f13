/*
 * Paints the vacuum curve of a test on a canvas and turns pointer events into a zoom or a reading.
 * Options, measured size and zoom are signals that feed one computed drawing; an effect repaints
 * when it changes, and the tooltip and the gestures convert between px and time with that same
 * drawing. Pointer positions are kept in a plain map, which triggers nothing by itself.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { ChartOptions } from './chart-options';
import { paintVacuum } from './paint-vacuum';
import { drawVacuum, type Range } from './vacuum-drawing';
import { describe, stageOf } from './vacuum-points';

/**
 * Goes into the stylesheet and into the placing of the tooltip, which must agree.
 */
const TOOLTIP_WIDTH = 240;
/** Shortest time span of the zoom, ms: below it, single samples stand far apart. */
const SHORTEST = 5000;

/**
 * The course of an evacuation. It fills the place that it is given. A finger shows the sample beneath it; two fingers
 * widen the time, and a double tap shows all again.
 */
@Component({
  selector: 'zv-vacuum-chart',
  templateUrl: './vacuum-chart.html',
  styleUrl: './vacuum-chart.css',
  styles: `
    .tooltip {
      width: ${TOOLTIP_WIDTH}px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VacuumChart {
  readonly options = input.required<ChartOptions>();

  /** Stages, each at its height. */
  protected readonly stages = [
    { name: 'roughing', top: () => 20 },
    { name: 'dehydrating', top: (height: number) => height / 2 - 40 },
    { name: 'finishing', top: (height: number) => height - 80 },
  ];
  /**
   * CSS px of the canvas, zero until the observer first reports; nothing is painted before.
   */
  protected readonly size = signal({ width: 0, height: 0 });
  /**
   * Undefined shows the whole test, from 0 to the end in the options.
   */
  protected readonly zoom = signal<Range | undefined>(undefined);
  private readonly finger = signal<number | undefined>(undefined);
  /**
   * Last x of each pressed pointer by its id. A hovering mouse isn't in it.
   */
  private readonly fingers = new Map<number, number>();
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');

  /**
   * Doesn't read the finger, so moving the tooltip causes no new drawing.
   */
  protected readonly drawing = computed(() => drawVacuum(this.options(), this.size(), { times: this.zoom() }));

  /** The sample nearest to the finger. */
  protected readonly reading = computed(() => {
    const [finger, { left, right, times }, { points }] = [this.finger(), this.drawing(), this.options()];
    // Without this check, `reduce` would throw on an empty list, as it has no initial value.
    if (finger === undefined || !points.length) return undefined;
    const time = this.timeAt(finger);
    const nearest = points.reduce((one, other) => (Math.abs(other.x - time) < Math.abs(one.x - time) ? other : one));
    const x = left + ((nearest.x - times[0]) / (times[1] - times[0])) * (right - left);
    // On a chart 390 px wide with an axis from 46 to 380, a sample at 300 puts the tooltip at 48.
    // One at 200 asks for 212, which the limit below pulls back to 146.
    const beside = x > (left + right) / 2 ? x - TOOLTIP_WIDTH - 12 : x + 12;
    return {
      x,
      left: Math.max(4, Math.min(beside, this.size().width - TOOLTIP_WIDTH - 4)),
      stage: stageOf(nearest.y),
      lines: describe(nearest),
    };
  });

  constructor() {
    const destroyed = inject(DestroyRef);
    // The canvas exists only once the view is rendered. Observing it also reports its first size.
    afterNextRender(() => {
      const observer = new ResizeObserver(([{ contentRect: box }]) =>
        this.size.set({ width: Math.round(box.width), height: Math.round(box.height) }),
      );
      observer.observe(this.canvas().nativeElement);
      destroyed.onDestroy(() => observer.disconnect());
    });
    effect(() => this.paint());
  }

  private paint(): void {
    const { width, height } = this.size();
    const canvas = this.canvas().nativeElement;
    // Setting the width clears the canvas and resets its transform, so the scale below doesn't add
    // up from one painting to the next.
    canvas.width = width * devicePixelRatio;
    canvas.height = height * devicePixelRatio;
    const context = canvas.getContext('2d');
    if (!context || !width || !height) return;
    context.scale(devicePixelRatio, devicePixelRatio);
    paintVacuum(context, this.drawing(), width - 58);
  }

  /**
   * The inverse of the drawing's time axis, not limited to it: an x left of the axis gives a time
   * before the first one shown.
   */
  private timeAt(x: number): number {
    const { left, right, times } = this.drawing();
    return times[0] + ((x - left) / (right - left)) * (times[1] - times[0]);
  }

  protected press(event: PointerEvent): void {
    this.fingers.set(event.pointerId, event.offsetX);
    // A second finger hides the reading, since the two now zoom.
    this.finger.set(this.fingers.size === 1 ? event.offsetX : undefined);
  }

  protected move(event: PointerEvent): void {
    const before = this.fingers.get(event.pointerId);
    if (before === undefined) {
      if (event.pointerType === 'mouse') this.finger.set(event.offsetX);
      return;
    }
    this.fingers.set(event.pointerId, event.offsetX);
    // Once one of two fingers is lifted, none is found here, and the next move of the remaining
    // one shows a reading again.
    const other = [...this.fingers].find(([id]) => id !== event.pointerId)?.[1];
    if (other === undefined) this.finger.set(event.offsetX);
    else this.widen(before, event.offsetX, other);
  }

  protected release(event: PointerEvent): void {
    this.fingers.delete(event.pointerId);
    this.finger.set(undefined);
  }

  /**
   * Zooms with two fingers: the time beneath the resting one stays there, the moving one widens or narrows the rest.
   */
  private widen(from: number, to: number, resting: number): void {
    // At least 20 px, so that fingers close together can't make the factor huge or divide by zero.
    const spread = (finger: number): number => Math.max(20, Math.abs(finger - resting));
    const { times } = this.drawing();
    const fixed = this.timeAt(resting);
    // Measured from the previous event, so a gesture adds up in small steps. From 100 px to 200 px
    // apart gives 0.5: around 60 s, a view of 0 to 120 s becomes 30 to 90 s.
    const factor = spread(from) / spread(to);
    const { end } = this.options();
    const begin = Math.max(0, fixed - (fixed - times[0]) * factor);
    const until = Math.min(end, fixed + (times[1] - fixed) * factor);
    // A step that would show less than the shortest span is dropped, and the zoom stays as it was.
    if (until - begin >= SHORTEST) this.zoom.set([begin, until]);
  }
}
