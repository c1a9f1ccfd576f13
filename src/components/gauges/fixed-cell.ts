/*
 * Draws an icon with lines of text and captions below it, all from one view object. Computed
 * signals give each line a type size that suits its estimated width, and the template passes that
 * size to the style sheet as `--size`. Sizes count in units of which the cell's width has 150, so
 * the drawing scales with the cell. A cell 120 px wide has units of 0.8 px, and size 36 becomes
 * 28.8 px before the text scale is divided out.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { addIcons } from 'ionicons';
import {
  airplane,
  build,
  cube,
  flame,
  flash,
  partlySunny,
  rainy,
  snow,
  speedometer,
  thermometer,
  water,
  waterOutline,
} from 'ionicons/icons';
import { NO_VALUE } from '../../providers/engine/units/prettify-data';
import { Icon } from '../icons/icon';
import type { FixedCellView } from './view-model/fixed-cells';
import { plainText, type TextLine } from './view-model/rich-text';
import { fittingSize, lineWidth, onTwoLines, textWidth } from './view-model/text-size';

/** The width between the neighbouring cells, and the smallest type of a word that stands without a caption. */
const [COLUMN, LEAST] = [112, 26];

/** An icon over a value or a word, where a view has no dial. It has the frame of a small dial. */
@Component({
  selector: 'zv-fixed-cell',
  imports: [Icon],
  template: `
    <zv-icon
      [name]="cell().icon"
      [style.color]="cell().color"
      [style.--zv-refrigerant]="cell().filling"
      aria-hidden="true"
    />
    @for (line of lines(); track $index) {
      <span class="value" [style.--size]="line.size">
        @for (run of line.runs; track $index) {
          <span [class]="run.place" [class.none]="run.text === none" [textContent]="run.text"></span>
        }
      </span>
    }
    @for (line of captions(); track $index) {
      <span class="caption" [class.strong]="cell().strong" [style.--size]="line.size">
        @if (cell().target) {
          <zv-icon class="target" name="zv-target" aria-hidden="true" />
        }
        @for (run of line.runs; track $index) {
          <span [class]="run.place" [class.none]="run.text === none" [textContent]="run.text"></span>
        }
      </span>
    }
  `,
  styles: `
    :host {
      display: block;
      aspect-ratio: 1;
      container-type: inline-size;
      --unit: calc(100cqw / 150);
      font-family: var(--zv-number-font);
      font-variant-numeric: tabular-nums;
      text-align: center;
      white-space: nowrap;
      user-select: none;
    }
    zv-icon {
      display: block;
      margin: calc(15 * var(--unit)) auto calc(5 * var(--unit));
      font-size: calc(52 * var(--unit));
    }
    .value,
    .caption {
      display: flex;
      justify-content: center;
      align-items: baseline;
      /* Text may be a little wider than estimated: it then grows to both sides alike. */
      margin: 0 -20%;
      font-size: calc(max(12px, var(--size) * var(--unit)) / var(--zv-text-scale, 1));
      line-height: 1.15;
      white-space: pre;
    }
    .value {
      color: var(--zv-ink);
      font-weight: 700;
    }
    .caption {
      color: var(--zv-ink-2);
      font-weight: 600;
    }
    .strong {
      text-transform: uppercase;
      font-weight: 700;
    }
    .target {
      margin: 0 0.2em 0 0;
      font-size: 1em;
      align-self: center;
    }
    /* Two dashes, not one. */
    .none {
      letter-spacing: 0.14em;
    }
    .sup,
    .sub,
    .small {
      font-size: 0.7em;
    }
    .sup {
      align-self: flex-start;
    }
    .small {
      color: var(--zv-ink-2);
      font-weight: 600;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FixedCell {
  /**
   * Pass a new object for each change: a view altered in place would not make the computed sizes
   * run again.
   */
  readonly cell = input.required<FixedCellView>();

  /**
   * Templates reach only members of the class, hence this copy. A run with exactly this text gets
   * wider letter spacing.
   */
  protected readonly none = NO_VALUE;
  protected readonly lines = computed(() => {
    const { lines, caption } = this.cell();
    // Only a single line without a caption may be split. In the other cases the name stays empty
    // and the lines are shown as they came.
    const name = lines.length === 1 && !caption.length ? plainText(lines) : '';
    // If the word's fitted size is 24, that is below 26 and it goes on two lines; at 30 it stays
    // on one.
    const small = fittingSize(textWidth(name), 36, COLUMN) < LEAST;
    // Splitting works on plain text, so each piece becomes a line of one run, without the raised,
    // lowered or small places of the original runs.
    const shown = small ? onTwoLines(name).map((text) => [{ text }]) : lines;
    // Goes by the lines after the split: a word now on two lines aims for 28, one still on a
    // single line for 36.
    return sized(shown, shown.length > 1 ? 28 : 36);
  });
  /**
   * An empty caption gives an empty list and draws nothing. The style sheet keeps at least 12 px
   * before the text scale: in a cell 90 px wide, size 15 would be 9 px and is raised to 12.
   */
  protected readonly captions = computed(() => sized(this.cell().caption, this.cell().caption.length > 1 ? 15 : 18));

  constructor() {
    // Registers icons that a view may name; the template's `zv-target` is not among them and has
    // to be registered elsewhere.
    addIcons({
      airplane,
      build,
      cube,
      flame,
      flash,
      partlySunny,
      rainy,
      snow,
      speedometer,
      thermometer,
      water,
      waterOutline,
    });
  }
}

/**
 * Fits each line by itself, so two lines of one cell can differ in size. It may stand below the
 * class because the computed signals call it only once a cell exists, after the module has loaded.
 */
const sized = (lines: readonly TextLine[], wished: number) =>
  lines.map((runs) => ({ runs, size: fittingSize(lineWidth(runs), wished, COLUMN) }));
