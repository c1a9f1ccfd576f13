/*
 * Connects the readings of a trend to a drawing that follows the size of its place and the
 * pointer. On init a Chart is made and loaded by the trend; a change that it reports raises a
 * counter, on which drawTrend runs again for the measured size and the current zoom. Tooltip,
 * zooming and panning work from that latest drawing, so they do nothing until there is one.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
  type OnInit,
} from '@angular/core';
import { Chart } from '../../providers/engine/display/chart';
import type { TrendChart } from '../../providers/engine/display/trend-chart';
import { drawTrend, LABEL_SIZE, pointNear, widened, type Range, type Size } from './trend-drawing';

/**
 * Shared by the styles and the tooltip's placing, which must agree on it.
 */
const TOOLTIP_WIDTH = 150;

/**
 * The live trend of two quantities. It fills the place that it is given and draws nothing while that is hidden. A finger
 * shows the readings beneath it; two fingers, or the wheel, widen the values, and a double tap shows all again.
 */
@Component({
  selector: 'zv-trend-chart',
  templateUrl: './trend-chart.html',
  styleUrl: './trend-chart.css',
  styles: `
    text {
      font-size: ${LABEL_SIZE}px;
    }
    .tooltip {
      width: ${TOOLTIP_WIDTH}px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrendChartComponent implements OnInit {
  readonly trend = input.required<TrendChart>();
  /** What both quantities read now. */
  readonly current = input<readonly (number | null)[]>();

  protected readonly disc = 'M-6.5 0A6.5 6.5 0 1 1 6.5 0A6.5 6.5 0 1 1-6.5 0Z';
  protected readonly square = 'M-6-6H6V6H-6Z';
  /**
   * Undefined lets the value axis follow the readings; a range holds it fixed.
   */
  protected readonly zoom = signal<Range | undefined>(undefined);

  private readonly plot = viewChild.required<ElementRef<HTMLElement>>('plot');
  private readonly size = signal<Size>({ width: 0, height: 0 });
  /** The chart is no signal: what is worked out from it reads this count of its changes as well. */
  private readonly changes = signal(0);
  private readonly finger = signal<number | undefined>(undefined);
  /**
   * The latest event of each pressed pointer, by its id; a move is measured against it.
   */
  private readonly fingers = new Map<number, PointerEvent>();
  private chart?: Chart;

  protected readonly drawing = computed(() => {
    // Read first, as the chart may still be missing: this is what makes the drawing come about
    // once it is there.
    this.changes();
    const size = this.size();
    return this.chart && size.width && size.height ? drawTrend(this.trend(), this.chart, size, this.zoom()) : undefined;
  });

  /**
   * False while there is no drawing, so that a hidden chart is not called empty.
   */
  protected readonly isEmpty = computed(() => this.drawing()?.lines.every(({ path }) => !path) ?? false);

  /** What the tooltip shows: the readings nearest to the finger. */
  protected readonly reading = computed(() => {
    const [at, drawn, trend] = [this.finger(), this.drawing(), this.trend()];
    if (at === undefined || !drawn || !this.chart) return undefined;
    const { left, right, times } = drawn;
    // Turns px back into time: with the plot from 50 to 350 and times from 0 to 60000, a finger at
    // 200 gives 30000.
    const time = times[0] + ((at - left) / (right - left)) * (times[1] - times[0]);
    const points = this.chart.series.map(({ data }) => pointNear(data, time));
    const nearest = points.find(Boolean);
    if (!nearest) return undefined;
    // The tooltip snaps to the time of the reading itself, taken from the first series that has
    // one.
    const x = left + ((nearest.time - times[0]) / (times[1] - times[0])) * (right - left);
    return {
      x,
      left: x > (left + right) / 2 ? x - TOOLTIP_WIDTH - 12 : x + 12,
      time: trend.timeLabel(nearest.time),
      values: this.chart.series.map(({ name, color }, index) => ({
        color,
        text: `${name} ${trend.prettifyData(points[index]?.value, index ? trend.units2 : trend.units)}`,
      })),
    };
  });

  protected readonly says = computed(() => {
    this.changes();
    const trend = this.trend();
    // Read from the chart and not from the drawing, so the words are there at size 0 as well.
    const newest = (this.chart?.series ?? []).map(({ name, data }, index) => {
      const value = trend.prettifyData(data.at(-1)?.value, index ? trend.units2 : trend.units);
      return `${name} ${value}`;
    });
    return `Trend: ${newest.join(', ')}`;
  });

  constructor() {
    const destroyed = inject(DestroyRef);
    afterNextRender(() => {
      const observer = new ResizeObserver(([{ contentRect: box }]) =>
        this.size.set({ width: Math.round(box.width), height: Math.round(box.height) }),
      );
      observer.observe(this.plot().nativeElement);
      destroyed.onDestroy(() => observer.disconnect());
    });
    destroyed.onDestroy(() => {
      if (this.chart) this.chart.onChange = undefined;
    });
  }

  /**
   * Required inputs cannot be read in the constructor yet, so the chart is made here. The callback
   * is set before loading, and the last update wakes what was computed without a chart.
   */
  ngOnInit(): void {
    const chart = new Chart(this.trend().options);
    chart.onChange = () => this.changes.update((count) => count + 1);
    this.chart = chart;
    this.trend().load(chart);
    this.changes.update((count) => count + 1);
  }

  /** The first line lies above the second. */
  protected backToFront<Line>(lines: readonly Line[]): (Line & { index: number })[] {
    // The index is taken before the reversal, so it still gives the line's place among the series.
    return lines.map((line, index) => ({ ...line, index })).reverse();
  }

  protected press(event: PointerEvent): void {
    this.fingers.set(event.pointerId, event);
    this.finger.set(this.fingers.size === 1 ? this.within(event).x : undefined);
  }

  protected move(event: PointerEvent): void {
    const before = this.fingers.get(event.pointerId);
    if (!before) {
      if (event.pointerType === 'mouse') this.finger.set(this.within(event).x);
      return;
    }
    const other = [...this.fingers.values()].find(({ pointerId }) => pointerId !== event.pointerId);
    // Stored only after the earlier event was read, or the distance moved would be 0.
    this.fingers.set(event.pointerId, event);
    if (other) {
      // At least 20 px, which keeps the factor finite when the fingers are level. Spreading them
      // from 100 to 125 px gives 0.8, a narrower range.
      const spread = (finger: PointerEvent): number => Math.max(20, Math.abs(finger.clientY - other.clientY));
      this.widen(spread(before) / spread(event), (this.within(event).y + this.within(other).y) / 2);
      return;
    }
    this.finger.set(this.within(event).x);
    if (this.zoom()) this.pan(event.clientY - before.clientY);
  }

  protected release(event: PointerEvent): void {
    this.fingers.delete(event.pointerId);
    // The finger left over from a pinch shows its readings again at its next move.
    this.finger.set(undefined);
  }

  protected turn(event: WheelEvent): void {
    event.preventDefault();
    this.widen(event.deltaY < 0 ? 0.9 : 1 / 0.9, this.within(event).y);
  }

  private within({ clientX, clientY }: MouseEvent): { x: number; y: number } {
    const { left, top } = this.plot().nativeElement.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  }

  private widen(factor: number, y: number): void {
    const drawn = this.drawing();
    if (drawn) this.zoom.set(widened(drawn, factor, y));
  }

  private pan(distance: number): void {
    const drawn = this.drawing();
    if (!drawn) return;
    const [from, to] = drawn.values;
    // Dragging 20 px down a plot 200 px high with values from 0 to 50 gives 5 to 55, so the lines
    // follow the finger.
    const shift = (distance / (drawn.bottom - drawn.top)) * (to - from);
    this.zoom.set([from + shift, to + shift]);
  }
}
