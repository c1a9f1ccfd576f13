import { ChangeDetectionStrategy, Component, EventEmitter, inject, input, output, Output } from '@angular/core';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { checkmark, chevronBack, close } from 'ionicons/icons';
import { Navigation } from '../../providers/navigation/navigation';
import { finishEntry } from '../entries/finish-entry';
import { Icon } from '../icons/icon';
import { FittedTitle } from './fitted-title';

/**
 * The bar of a page, inside its `ion-header`. The way out stands at its left by itself: an arrow on a page that lies on
 * another one, a cross on a modal's first page. Further buttons of the page: `<button start class="zv-bar-button">`, or
 * `end`.
 */
@Component({
  selector: 'zv-page-header',
  imports: [IonToolbar, IonTitle, Icon, FittedTitle],
  template: `
    <ion-toolbar [color]="colour() === 'primary' ? 'blue' : undefined">
      <div slot="start" class="zv-bar-side">
        @if (canClose()) {
          <button type="button" class="zv-bar-button zv-close" aria-label="Close" (click)="tapClose()">
            <zv-icon name="close" aria-hidden="true" />
          </button>
        }
        <button type="button" class="zv-bar-button zv-back" aria-label="Back" (click)="tapBack()">
          <zv-icon name="chevron-back" aria-hidden="true" />
        </button>
        <ng-content select="[start]" />
      </div>
      <ion-title [attr.role]="title() ? 'heading' : null" [attr.aria-level]="level()"
        ><span [fittedTitle]="title()"></span
      ></ion-title>
      <div slot="end" class="zv-bar-side">
        <ng-content select="[end]" />
        @if (canSubmit()) {
          <button type="button" class="zv-bar-button" aria-label="Submit" (click)="tapSubmit()">
            <zv-icon name="checkmark" aria-hidden="true" />
          </button>
        }
      </div>
    </ion-toolbar>
  `,
  styles: `
    :host {
      display: block;
    }
    span {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
      line-height: 1.15;
      text-overflow: ellipsis;
      text-wrap: balance;
    }
  `,
  // A `title` left on the element would show as a tooltip.
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PageHeader {
  private readonly navigation = inject(Navigation);

  readonly title = input('');
  /** The title's level as a heading: 2 where the page's own text begins with the main heading. */
  readonly level = input(1);
  /** Whether a modal may be closed now. */
  readonly canClose = input(true);
  /** The check mark at the right. */
  readonly canSubmit = input(false);
  /** The bar's colour: the theme's, or the primary colour that stays the same in both themes. */
  readonly colour = input<'theme' | 'primary'>('theme');

  /** A tap on the cross. A page that listens must close the modal; without a listener it closes by itself. */
  @Output() readonly closed = new EventEmitter<void>();
  readonly submitted = output<void>();

  constructor() {
    addIcons({ checkmark, chevronBack, close });
  }

  protected tapClose(): void {
    finishEntry();
    if (this.closed.observed) this.closed.emit();
    else void this.navigation.leave();
  }

  protected async tapBack(): Promise<void> {
    finishEntry();
    await this.navigation.pop();
  }

  protected tapSubmit(): void {
    finishEntry();
    this.submitted.emit();
  }
}
