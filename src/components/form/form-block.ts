import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { FoldSection } from '../frame/fold-section';
import { SectionHead } from '../frame/section-head';
import { ask, type Answers, type FormBlock, type FormRow } from './form';
import { FormRowComponent } from './form-row';
import { injectFormServices } from './form-services';

/** A card with rows of a form. Pages that put markup of their own between the blocks place them by hand. */
@Component({
  selector: 'zv-form-block',
  imports: [IonIcon, FoldSection, FormRowComponent, SectionHead],
  template: `
    @if (block().fold; as fold) {
      <zv-fold-section
        [title]="title()"
        [colour]="block().pale ? 'pale' : 'bar'"
        [open]="folds[fold] === true"
        (openChange)="folds[fold] = $event"
      >
        @if (block().sign?.(answers()); as sign) {
          <ion-icon mark [name]="sign.icon" [style.color]="sign.colour" aria-hidden="true" />
        }
        @for (row of rows(); track key(row)) {
          <zv-form-row [row]="row" [answers]="answers()" [section]="section()" [viewing]="viewing()" />
        }
      </zv-fold-section>
    } @else {
      <section class="zv-card">
        @if (title(); as text) {
          <zv-section-head [title]="text">
            @if (block().remove && !viewing()) {
              <button type="button" class="zv-bar-button" [attr.aria-label]="'Remove ' + text" (click)="remove()">
                <ion-icon name="trash-outline" aria-hidden="true" />
              </button>
            }
          </zv-section-head>
        }
        @for (row of rows(); track key(row)) {
          <zv-form-row [row]="row" [answers]="answers()" [section]="section()" [viewing]="viewing()" />
        }
      </section>
    }
  `,
  styles: ':host { display: block; }',
})
export class FormBlockComponent<A extends Answers<string>> {
  private readonly services = injectFormServices();

  readonly block = input.required<FormBlock<A, string>>();
  readonly answers = input.required<A>();
  readonly section = input<string>();
  readonly viewing = input(false);

  protected readonly folds = this.services.engine.collapsibles;

  constructor() {
    addIcons({ trashOutline });
  }

  protected title(): string {
    return ask(this.block().title ?? '', this.answers());
  }

  protected rows(): readonly FormRow<A, string>[] {
    const answers = this.answers();
    return ask(this.block().rows, answers).filter(({ shown }) => shown?.(answers, this.services) ?? true);
  }

  /** Rows that are made anew at each refresh keep their place on the screen. */
  protected key({ field, label, photo }: FormRow<A, string>): unknown {
    return field ?? (typeof photo === 'object' ? photo.tag : photo) ?? label;
  }

  protected remove(): void {
    void this.block().remove?.(this.answers(), this.services);
  }
}
