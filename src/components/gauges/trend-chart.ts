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
import { drawTrend, LABEL_SIZE, pointNear, type Range, type Size } from './trend-drawing';

const TOOLTIP_WIDTH = 150;

/**
 * The live trend of two quantities. It fills the place that it is given and draws nothing while that is hidden. A finger
 * shows the readings beneath it; two fingers, or the wheel, widen the values, and a double tap shows all again.
 */
@Component({
  selector: 'zv-trend-chart',
  template: `
    <div
      #plot
      class="plot"
      (pointerdown)="press($event)"
      (pointermove)="move($event)"
      (pointerup)="release($event)"
      (pointercancel)="release($event)"
      (pointerleave)="release($event)"
      (wheel)="turn($event)"
      (dblclick)="zoom.set(undefined)"
    >
      @if (drawing(); as drawn) {
        <svg role="img" [attr.aria-label]="says()">
          <rect
            class="ground"
            [attr.x]="drawn.left"
            y="6"
            [attr.width]="drawn.right - drawn.left"
            [attr.height]="drawn.bottom - 6"
          />
          @for (band of drawn.bands; track band.id) {
            <rect
              [attr.x]="drawn.left"
              [attr.y]="band.y"
              [attr.width]="drawn.right - drawn.left"
              [attr.height]="band.height"
              [style.fill]="band.color"
            />
          }
          @for (row of drawn.rows; track row.text + $index) {
            <path class="grid" [attr.d]="'M' + drawn.left + ' ' + row.at + 'H' + drawn.right" />
            <text class="row" [attr.x]="drawn.left - 8" [attr.y]="row.at + 5.5">{{ row.text }}</text>
          }
          <path class="axis" [attr.d]="'M' + drawn.left + ' ' + drawn.bottom + 'H' + drawn.right" />
          @for (column of drawn.columns; track column.text + $index) {
            <path class="axis" [attr.d]="'M' + column.at + ' ' + drawn.bottom + 'v6'" />
            <text [attr.x]="column.textAt" [attr.y]="drawn.bottom + 23">{{ column.text }}</text>
          }
          @for (mark of drawn.marks; track mark.id) {
            <path
              [attr.d]="'M' + drawn.left + ' ' + mark.y + 'H' + drawn.right"
              [style.stroke]="mark.color"
              [style.stroke-width]="mark.width"
            />
          }
          <!-- Cut off at the plot's edges, but for the ends of the lines. -->
          <svg
            class="inside"
            [attr.x]="drawn.left - 2"
            y="0"
            [attr.width]="drawn.right - drawn.left + 14"
            [attr.height]="drawn.bottom + 10"
            [attr.viewBox]="drawn.left - 2 + ' 0 ' + (drawn.right - drawn.left + 14) + ' ' + (drawn.bottom + 10)"
          >
            @for (line of backToFront(drawn.lines); track line.index) {
              <path class="edge" [attr.d]="line.path" />
              <path class="line" [attr.d]="line.path" [style.stroke]="line.color" />
            }
            @for (line of backToFront(drawn.lines); track line.index) {
              @if (line.end; as end) {
                <path
                  class="end"
                  [attr.transform]="'translate(' + end.x + ' ' + end.y + ')'"
                  [attr.d]="line.index ? square : disc"
                  [style.fill]="line.color"
                />
              }
            }
          </svg>
          @if (reading(); as shown) {
            <path class="pointer" [attr.d]="'M' + shown.x + ' 6V' + drawn.bottom" />
          }
        </svg>
      }
      @if (reading(); as shown) {
        <div class="tooltip" [style.left.px]="shown.left" [style.background]="trend().options.tooltipBackground">
          {{ shown.time }}
          @for (value of shown.values; track $index) {
            <b [style.color]="value.color">{{ value.text }}</b>
          }
        </div>
      }
    </div>
    @if (trend().options.legend) {
      <div class="legend">
        @for (line of drawing()?.lines; track $index) {
          <span>
            <svg viewBox="-15 -8 30 16" aria-hidden="true">
              <path class="line" d="M-12.5 0H12.5" [style.stroke]="line.color" />
              <path [attr.d]="$index ? square : disc" [style.fill]="line.color" />
            </svg>
            {{ line.name }}
          </span>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      width: 100%;
      height: 100%;
      font-family: var(--zv-number-font);
      font-variant-numeric: tabular-nums;
      font-weight: 600;
      color: var(--zv-ink);
    }
    .plot {
      position: relative;
      flex: 1;
      min-height: 0;
      overflow: hidden;
      touch-action: none;
      user-select: none;
    }
    .plot > svg {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
    }
    .ground {
      fill: #fff;
    }
    .grid {
      stroke: var(--zv-line);
    }
    .axis {
      stroke: var(--zv-field);
      stroke-width: 1.5;
    }
    text {
      font-size: ${LABEL_SIZE}px;
      fill: var(--zv-ink-2);
      text-anchor: middle;
    }
    .row {
      text-anchor: end;
    }
    .line,
    .edge {
      fill: none;
      stroke-width: 5;
      stroke-linecap: round;
      stroke-linejoin: round;
    }
    .edge {
      stroke: #fff;
      stroke-width: 8;
    }
    .end {
      stroke: #fff;
      stroke-width: 2;
    }
    .pointer {
      stroke: var(--zv-ink-3);
      stroke-dasharray: 3 3;
    }
    .tooltip {
      position: absolute;
      top: 12px;
      width: ${TOOLTIP_WIDTH}px;
      padding: 6px 10px;
      border: 1px solid var(--zv-line);
      border-radius: 10px;
      font-size: 15px;
      pointer-events: none;
    }
    .tooltip b {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .legend {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-evenly;
      gap: 4px 16px;
      padding: 6px 10px 10px;
      font-size: 18px;
    }
    .legend span {
      display: flex;
      align-items: center;
      gap: 7px;
    }
    .legend svg {
      width: 30px;
      height: 16px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrendChartComponent implements OnInit {
  readonly trend = input.required<TrendChart>();

  protected readonly disc = 'M-6.5 0A6.5 6.5 0 1 1 6.5 0A6.5 6.5 0 1 1-6.5 0Z';
  protected readonly square = 'M-6-6H6V6H-6Z';
  protected readonly zoom = signal<Range | undefined>(undefined);

  private readonly plot = viewChild.required<ElementRef<HTMLElement>>('plot');
  private readonly size = signal<Size>({ width: 0, height: 0 });
  private readonly changes = signal(0);
  private readonly finger = signal<number | undefined>(undefined);
  private readonly fingers = new Map<number, PointerEvent>();
  private chart?: Chart;

  protected readonly drawing = computed(() => {
    const [size] = [this.size(), this.changes()];
    return this.chart && size.width && size.height ? drawTrend(this.trend(), this.chart, size, this.zoom()) : undefined;
  });

  /** What the tooltip shows: the readings nearest to the finger. */
  protected readonly reading = computed(() => {
    const [at, drawn, trend] = [this.finger(), this.drawing(), this.trend()];
    if (at === undefined || !drawn || !this.chart) return undefined;
    const { left, right, times } = drawn;
    const time = times[0] + ((at - left) / (right - left)) * (times[1] - times[0]);
    const points = this.chart.series.map(({ data }) => pointNear(data, time));
    const nearest = points.find(Boolean);
    if (!nearest) return undefined;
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

  ngOnInit(): void {
    const chart = new Chart(this.trend().options);
    chart.onChange = () => this.changes.update((count) => count + 1);
    this.chart = chart;
    this.trend().load(chart);
    this.changes.update((count) => count + 1);
  }

  /** The first line lies above the second. */
  protected backToFront<Line>(lines: readonly Line[]): (Line & { index: number })[] {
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
    this.fingers.set(event.pointerId, event);
    if (other) {
      const spread = (finger: PointerEvent): number => Math.max(20, Math.abs(finger.clientY - other.clientY));
      this.widen(spread(before) / spread(event), (this.within(event).y + this.within(other).y) / 2);
      return;
    }
    this.finger.set(this.within(event).x);
    if (this.zoom()) this.pan(event.clientY - before.clientY);
  }

  protected release(event: PointerEvent): void {
    this.fingers.delete(event.pointerId);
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

  /** Shows that many times the present span of values; the value at a height stays where it is. */
  private widen(factor: number, y: number): void {
    const drawn = this.drawing();
    if (!drawn) return;
    const [from, to] = drawn.values;
    const fixed = from + ((drawn.bottom - y) / (drawn.bottom - drawn.top)) * (to - from);
    this.zoom.set([fixed - (fixed - from) * factor, fixed + (to - fixed) * factor]);
  }

  private pan(distance: number): void {
    const drawn = this.drawing();
    if (!drawn) return;
    const [from, to] = drawn.values;
    const shift = (distance / (drawn.bottom - drawn.top)) * (to - from);
    this.zoom.set([from + shift, to + shift]);
  }
}
