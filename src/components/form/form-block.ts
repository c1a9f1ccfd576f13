import { Component, ElementRef, inject, input } from '@angular/core';
import { FoldSection } from '../frame/fold-section';
import { SectionHead } from '../frame/section-head';
import { Icon } from '../icons/icon';
import { ask, type Answers, type FormBlock, type FormRow } from './form';
import { FormRowComponent } from './form-row';
import { injectFormServices } from './form-services';

/** Rows that fill the upper half of a screen. */
const UPPER_HALF = 5;

/** A card with rows of a form. Pages that put markup of their own between the blocks place them by hand. */
@Component({
  selector: 'zv-form-block',
  imports: [Icon, FoldSection, FormRowComponent, SectionHead],
  template: `
    @if (block().fold) {
      <zv-fold-section
        [title]="title()"
        [colour]="block().pale ? 'pale' : 'bar'"
        [open]="open()"
        (openChange)="toggle()"
      >
        @if (block().sign?.(answers()); as sign) {
          <zv-icon mark [name]="sign.icon" [style.color]="sign.colour" aria-hidden="true" />
        }
        @for (row of standing(); track key(row)) {
          <zv-form-row [row]="row" [answers]="answers()" [section]="section()" [viewing]="viewing()" />
        }
      </zv-fold-section>
    } @else {
      <section class="zv-card">
        @if (title(); as text) {
          <zv-section-head [title]="text" />
        }
        @for (row of standing(); track key(row)) {
          <zv-form-row [row]="row" [answers]="answers()" [section]="section()" [viewing]="viewing()" />
        }
      </section>
    }
  `,
  styles: ':host { display: block; }',
})
export class FormBlockComponent<A extends Answers<string>> {
  private readonly services = injectFormServices();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private last: readonly FormRow<A, string>[] = [];

  readonly block = input.required<FormBlock<A, string>>();
  readonly answers = input.required<A>();
  readonly section = input<string>();
  readonly viewing = input(false);
  /** False while the page opens: only the rows of the screen's upper half are drawn then. */
  readonly whole = input(true);

  protected title(): string {
    return ask(this.block().title ?? '', this.answers());
  }

  protected rows(): readonly FormRow<A, string>[] {
    const answers = this.answers();
    const rows = ask(this.block().rows, answers).filter(({ shown }) => shown?.(answers, this.services) ?? true);
    const typedIn = this.typedIn();
    const at = typedIn ? rows.findIndex((row) => this.key(row) === this.key(typedIn)) : -1;
    return (this.last = at < 0 ? rows : [...this.last.slice(0, this.last.indexOf(typedIn!)), ...rows.slice(at)]);
  }

  /** The row in which the user is typing. It stays where it is: rows above it come and go only when he leaves it. */
  private typedIn(): FormRow<A, string> | undefined {
    const { activeElement } = document;
    if (!activeElement?.matches('input, textarea') || !this.element.contains(activeElement)) return undefined;
    const places = [...this.element.querySelectorAll('zv-form-row')];
    return this.last[places.indexOf(activeElement.closest('zv-form-row')!)];
  }

  protected standing(): readonly FormRow<A, string>[] {
    return this.whole() ? this.rows() : this.rows().slice(0, UPPER_HALF);
  }

  /** Rows that are made anew at each refresh keep their place on the screen. */
  protected key({ field, label, photo }: FormRow<A, string>): unknown {
    return field ?? (typeof photo === 'object' ? photo.tag : photo) ?? ask(label, this.answers());
  }

  protected open(): boolean {
    const { fold } = this.block();
    return typeof fold === 'object' ? fold.open() : this.services.engine.collapsibles[fold ?? ''] === true;
  }

  protected toggle(): void {
    const { fold } = this.block();
    if (typeof fold === 'object') fold.toggle();
    else if (fold) this.services.engine.collapsibles[fold] = !this.open();
  }
}
