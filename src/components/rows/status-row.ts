/*
 * Draws a button row with a title, an optional second line and an optional progress mark, and
 * emits `pick` when it is tapped. The mark is looked up in a table for its icon and its spoken
 * text, while its own name becomes the class that colours the icon and sets the weight of the
 * title. The parent decides on the mark; the row derives nothing from the task itself.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { checkmarkCircle, chevronForward, closeCircle, ellipseOutline } from 'ionicons/icons';
import { Icon } from '../icons/icon';

/**
 * These names are also the class names in the styles below, so a renamed mark needs its rules
 * renamed too.
 */
export type StatusMark = 'missing' | 'open' | 'done';

/**
 * The record type demands an entry for each mark. An icon named here must also be registered in
 * the constructor.
 */
const MARKS: Record<StatusMark, { icon: string; says: string }> = {
  missing: { icon: 'close-circle', says: 'Missing' },
  open: { icon: 'ellipse-outline', says: 'Open' },
  done: { icon: 'checkmark-circle', says: 'Complete' },
};

/** A task or a record that opens a page, with a mark that tells how far it is. */
@Component({
  selector: 'zv-status-row',
  imports: [Icon],
  template: `
    <button type="button" class="zv-row" [disabled]="disabled()" (click)="pick.emit()">
      @if (shown(); as sign) {
        <zv-icon class="mark" [class]="mark()" [name]="sign.icon" role="img" [attr.aria-label]="sign.says" />
      }
      <span class="zv-row-label" [class]="mark()">
        {{ title() }}
        @if (line(); as text) {
          <small>{{ text }}</small>
        }
      </span>
      <ng-content />
      @if (endIcon(); as name) {
        <zv-icon class="zv-row-end" [name]="name" aria-hidden="true" />
      }
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    .zv-row {
      gap: 10px;
      min-height: 62px;
      /* Room for the longest line of a project's hub. */
      padding-right: 8px;
    }
    /* Titles may be names that somebody typed. */
    .zv-row-label {
      min-width: 0;
      overflow-wrap: anywhere;
    }
    .zv-row .mark {
      font-size: 28px;
    }
    .mark.missing {
      color: var(--ion-color-danger);
    }
    .mark.open {
      color: var(--zv-field);
    }
    .mark.done {
      color: var(--ion-color-secondary);
    }
    /* What is done steps back. */
    .zv-row-label.missing,
    .zv-row-label.open {
      font-weight: 700;
    }
    .zv-row-label.done {
      color: var(--zv-ink-2);
    }
    small {
      display: block;
      font-weight: 500;
      line-height: 1.3;
      text-wrap: balance;
    }
    .zv-row:disabled {
      opacity: 0.5;
    }
  `,
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StatusRow {
  /**
   * An input called `title` may also end up as the HTML attribute, which browsers show as a
   * tooltip; the host binding to null removes it.
   */
  readonly title = input.required<string>();
  readonly line = input<string | null>();
  readonly mark = input<StatusMark | null>();
  /**
   * Null leaves the end of the row without an icon.
   */
  readonly endIcon = input<string | null>('chevron-forward');
  readonly disabled = input(false);

  readonly pick = output<void>();

  /**
   * Without a mark this is null, and the template leaves the icon out instead of looking up a
   * missing entry.
   */
  protected readonly shown = computed(() => {
    const mark = this.mark();
    return mark ? MARKS[mark] : null;
  });

  constructor() {
    addIcons({ checkmarkCircle, chevronForward, closeCircle, ellipseOutline });
  }
}
