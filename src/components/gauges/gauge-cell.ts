/*
 * Draws a small dial in three layers: the ring with value and label, the turning needle, and on
 * top the hub, an optional leaf and the unit, so that the needle passes beneath the unit's
 * letters. Everything shown comes from one view object. Computed signals estimate how wide its
 * texts are and derive type sizes from that. For unit and label, both size and width go on to the
 * style sheet, which may enlarge small type as far as there is room.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { NO_VALUE } from '../../providers/engine/units/prettify-data';
import { Needle } from './needle';
import { ringPath } from './polar';
import type { GaugeCellView } from './view-model/bottom-cells';
import { fittingSize, lineWidth, shifted, textWidth } from './view-model/text-size';

/**
 * Three bands of about 63.3 degrees each, from -185 to 5, 190 degrees in all. Each starts where
 * the one before ends, so an inner border has to be changed in two places. Their order matters:
 * the template colours them by index from `cell().bands`.
 */
const BANDS = [
  ringPath(43.125, 53.125, -185, -121.73),
  ringPath(43.125, 53.125, -121.73, -58.46),
  ringPath(43.125, 53.125, -58.46, 5),
];

/** Columns are narrower than the drawing; long numbers keep clear of their neighbours. */
const [COLUMN, NUMBER, INSIDE] = [116, 110, 76];

/** A small dial under the two large ones; its drawing is 150 units wide and high. */
@Component({
  selector: 'zv-gauge-cell',
  imports: [Needle],
  template: `
    <svg viewBox="0 0 150 150" aria-hidden="true">
      <g transform="translate(75 72.5)">
        @for (band of bands; track band) {
          <path class="band" [attr.d]="band" [style.fill]="cell().bands[$index]" />
        }
      </g>
      <text class="value" x="75" y="121" [class.none]="cell().value === none" [style.font-size.px]="valueSize()">
        {{ cell().value }}
      </text>
      @for (line of cell().label; track $index) {
        <text
          class="label"
          x="75"
          [attr.y]="(cell().label.length > 1 ? 136 : 143.5) + $index * 14.5"
          [style.--size]="labelSize()"
          [style.--ems]="labelWidth()"
          [style.--below]="cell().label.length > 1 ? 0.7 + $index : 0"
        >
          @for (run of shifted(line); track $index) {
            <tspan [attr.class]="run.place" [attr.dy]="run.dy" [textContent]="run.text"></tspan>
          }
        </text>
      }
    </svg>
    <svg viewBox="-4 -5 62 10" aria-hidden="true" [zvNeedle]="cell().needle">
      <path class="halo" d="M0-1.5H10.6L53.1-.5V.5L10.6 1.5H0Z" />
      <path class="needle" d="M0-1.5H10.6L53.1-.5V.5L10.6 1.5H0Z" />
    </svg>
    <svg class="over" viewBox="0 0 150 150" aria-hidden="true">
      <circle cx="75" cy="72.5" r="5" [class.silent]="cell().silent" />
      @if (cell().leaf) {
        <g class="leaf" transform="translate(65 38)">
          <path d="M17.9 2.1c.7 7.9-2.1 13.7-8.3 13.7-1.8 0-3.3-.6-4.2-1.5C1.5 7.9 7.1 2.2 17.9 2.1Z" />
          <path class="vein" d="M2.5 17.9 5.4 14.3C7.3 11.2 9.9 9 12.9 7.3" />
        </g>
      }
      <!-- The white edges of all pieces lie under all letters. -->
      @for (layer of ['unit edge', 'unit']; track layer) {
        @for (line of cell().unit; track $index) {
          <text [class]="layer" x="75" y="57" [style.--size]="unitSize()" [style.--ems]="unitWidth()">
            @for (run of shifted(line); track $index) {
              <tspan [attr.class]="run.place" [attr.dy]="run.dy" [textContent]="run.text"></tspan>
            }
          </text>
        }
      }
    </svg>
  `,
  styleUrl: './dial.css',
  styles: `
    :host {
      display: block;
      position: relative;
      aspect-ratio: 1;
      container-type: inline-size;
      --unit: calc(100cqw / 150);
      --pivot-x: 75;
      --pivot-y: 72.5;
      --from: -4;
      --long: 62;
      --wide: 10;
    }
    .over {
      position: absolute;
      inset: 0;
    }
    .band {
      stroke: #fff;
      stroke-width: 3;
    }
    .halo {
      stroke: #fff;
      stroke-width: 5;
    }
    .needle {
      stroke: #888;
      stroke-width: 2;
    }
    circle {
      fill: #888;
    }
    .silent {
      fill: red;
      stroke: red;
      stroke-width: 4;
    }
    .edge {
      stroke: #fff;
      stroke-width: 5;
      stroke-linejoin: round;
    }
    .sub,
    .sup,
    .small {
      font-size: 0.7em;
    }
    /* In a small cell these grow to 12 px, as far as their room goes. */
    .unit,
    .label {
      --type: max(var(--size) * 1px, min(12px / var(--scale, 1), var(--room) / var(--ems)));
      font-size: var(--type);
    }
    .unit {
      --room: 84px;
    }
    .label {
      --room: 153px;
      /* Two lines then move apart. */
      transform: translateY(calc((var(--type) - var(--size) * 1px) * var(--below)));
      text-transform: uppercase;
    }
    .leaf path {
      fill: #3c7a0a;
      stroke: #fff;
      stroke-width: 5;
      paint-order: stroke;
    }
    .leaf .vein {
      fill: none;
      stroke-width: 1.6;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GaugeCell {
  /**
   * Expects a new object for each change, as the computed signals below do not notice a view
   * altered in place.
   */
  readonly cell = input.required<GaugeCellView>();

  protected readonly none = NO_VALUE;
  protected readonly bands = BANDS;
  /**
   * Splits a line into runs with their vertical shifts. In SVG a `dy` also moves the text that
   * follows it, so the runs have to be drawn in the order given.
   */
  protected readonly shifted = shifted;
  /**
   * Measured in ems and used twice: for the size below, and as `--ems` in the style sheet. With
   * size 17, width 4 and a `--scale` of 0.6, the type becomes max(17, min(12 / 0.6, 84 / 4)) = 20.
   */
  protected readonly unitWidth = computed(() => widest(this.cell().unit));
  /**
   * Fitted to 76 units, while the style sheet allows 84 when it enlarges small type.
   */
  protected readonly unitSize = computed(() => fittingSize(this.unitWidth(), 17, INSIDE));
  /**
   * Aims for 50; a long number gets smaller type to stay within 110 units.
   */
  protected readonly valueSize = computed(() => fittingSize(textWidth(this.cell().value), 50, NUMBER));
  /**
   * The style sheet shows labels in capitals, which are mostly wider, so capitals are what must be
   * measured. The runs are copied, and the view keeps its own spelling.
   */
  protected readonly labelWidth = computed(() =>
    widest(this.cell().label.map((line) => line.map((run) => ({ ...run, text: run.text.toUpperCase() })))),
  );
  /**
   * One size for all lines of a label, set by the widest. Two lines aim for 15 and stand at 136
   * and 150.5; a single line aims for 18 and stands between them, at 143.5.
   */
  protected readonly labelSize = computed(() =>
    fittingSize(this.labelWidth(), this.cell().label.length > 1 ? 15 : 18, COLUMN),
  );
}

/**
 * The 0 keeps an empty list from giving minus infinity. `map` also hands over the index, so a
 * second parameter added to `lineWidth` would receive it here.
 */
const widest = (lines: GaugeCellView['label']): number => Math.max(0, ...lines.map(lineWidth));
