import { Component, EventEmitter, inject, input, output, Output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { Navigation } from '../../providers/navigation/navigation';
import { ChoiceList, type ListedChoice } from './choice-list';
import { PageHeader } from '../frame/page-header';

/** A page's whole content for one choice out of a list: a tap chooses, and the page closes itself. */
@Component({
  selector: 'zv-picker-page',
  imports: [IonHeader, IonContent, ChoiceList, PageHeader],
  template: `
    <ion-header><zv-page-header [title]="title()" (closed)="close()" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <ng-content />
        @if (options().length) {
          <zv-choice-list
            [options]="options()"
            [value]="value()"
            (choose)="choose.emit($event)"
            (explain)="explain.emit($event)"
          />
        }
        <ng-content select="[after]" />
      </div>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
  host: { '[attr.title]': 'null' },
})
export class PickerPage {
  readonly title = input.required<string>();
  /** None on a page with lists of its own. */
  readonly options = input<readonly ListedChoice[]>([]);
  readonly value = input<string>();

  readonly choose = output<string>();
  readonly explain = output<string>();
  /** As `closed` of the page's header. */
  @Output() readonly closed = new EventEmitter<void>();

  private readonly navigation = inject(Navigation);

  protected close(): void {
    if (this.closed.observed) this.closed.emit();
    else void this.navigation.leave();
  }
}
