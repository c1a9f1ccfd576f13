import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonButtons, IonIcon, IonTitle, IonToolbar } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { checkmark, chevronBack, close } from 'ionicons/icons';
import { Navigation } from '../../providers/navigation/navigation';
import { finishEntry } from '../entries/finish-entry';

/**
 * The bar of a page, inside its `ion-header`. A pushed page gets its back button by itself, and may refuse to be left.
 * Further buttons of the page: `<button start class="zv-bar-button">`, or `end`.
 */
@Component({
  selector: 'zv-page-header',
  imports: [IonToolbar, IonTitle, IonButtons, IonIcon],
  template: `
    <ion-toolbar [color]="colour() === 'primary' ? 'blue' : undefined">
      <ion-buttons slot="start">
        @if (asModal()) {
          <button type="button" class="zv-bar-button zv-close" aria-label="Close" (click)="tapClose()">
            <ion-icon name="close" aria-hidden="true" />
          </button>
        } @else {
          <button type="button" class="zv-bar-button zv-back" aria-label="Back" (click)="tapBack()">
            <ion-icon name="chevron-back" aria-hidden="true" />
          </button>
        }
        <ng-content select="[start]" />
      </ion-buttons>
      <ion-title [class.long]="title().length >= LONG">{{ title() }}</ion-title>
      <ion-buttons slot="end">
        <ng-content select="[end]" />
        @if (canSubmit()) {
          <button type="button" class="zv-bar-button" aria-label="Submit" (click)="tapSubmit()">
            <ion-icon name="checkmark" aria-hidden="true" />
          </button>
        }
      </ion-buttons>
    </ion-toolbar>
  `,
  styles: `
    :host {
      display: block;
    }
    .long {
      font-size: clamp(15px, 4.3vw, 20px);
      padding-inline: 50px;
    }
  `,
  // A `title` left on the element would show as a tooltip.
  host: { '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PageHeader {
  private readonly navigation = inject(Navigation);

  readonly title = input('');
  /** So many characters do not fit between the buttons in full size. */
  protected readonly LONG = 24;
  /** Opened as a modal: a close cross in place of the way back. */
  readonly asModal = input(false);
  /** The check mark at the right. */
  readonly canSubmit = input(false);
  /** The bar's colour: the theme's, or the primary colour that stays the same in both themes. */
  readonly colour = input<'theme' | 'primary'>('theme');

  readonly closed = output<void>();
  readonly submitted = output<void>();

  constructor() {
    addIcons({ checkmark, chevronBack, close });
  }

  protected tapClose(): void {
    finishEntry();
    this.closed.emit();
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
