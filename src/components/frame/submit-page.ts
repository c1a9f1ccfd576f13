import { Component, computed, EventEmitter, inject, input, Output, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { Navigation } from '../../providers/navigation/navigation';
import { InfoCard } from './info-card';
import { PageHeader } from './page-header';
import { shortScreen } from './short-screen';
import { SubmitFooter } from './submit-footer';

/** A page that ends with "Submit": its head, its content in the width of a form, and what it is about. */
@Component({
  selector: 'zv-submit-page',
  imports: [IonContent, IonFooter, IonHeader, InfoCard, PageHeader, SubmitFooter],
  template: `
    <ion-header>
      <zv-page-header
        [title]="title()"
        [colour]="primary() ? 'primary' : 'theme'"
        [canSubmit]="!viewing()"
        (closed)="close()"
        (submitted)="submitted.emit()"
      />
    </ion-header>
    <ion-content>
      <div class="zv-form">
        <ng-content />
        @if (!stays()) {
          <zv-submit-footer [hidden]="viewing()" (submitted)="submitted.emit()" />
        }
        <zv-info-card [html]="about()" />
      </div>
    </ion-content>
    @if (stays() && !viewing()) {
      <ion-footer><zv-submit-footer [inFooter]="true" (submitted)="submitted.emit()" /></ion-footer>
    }
  `,
  styles: ':host { display: contents; }',
  host: { '[attr.title]': 'null' },
})
export class SubmitPage {
  private readonly navigation = inject(Navigation);

  readonly title = input.required<string>();
  /** Somebody else's measurements are watched: nothing is submitted. */
  readonly viewing = input(false);
  /** "Submit" stays in sight, if there is room. */
  readonly inFooter = input(false);
  /** The bar keeps the primary colour in every theme. */
  readonly primary = input(false);
  /** Formatted. */
  readonly about = input('');

  readonly submitted = output<void>();
  /** As `closed` of the page's header. */
  @Output() readonly closed = new EventEmitter<void>();

  protected readonly stays = computed(() => this.inFooter() && !shortScreen());

  protected close(): void {
    if (this.closed.observed) this.closed.emit();
    else void this.navigation.leave();
  }
}
