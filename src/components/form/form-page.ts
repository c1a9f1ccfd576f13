import { Component, computed, input, type OnDestroy, type OnInit } from '@angular/core';
import { isSet } from '../../providers/engine/formulas/presence';
import { ProjectRecords, type FieldPath } from '../../providers/global-vars/project-records';
import { begun } from '../frame/begun';
import { SubmitPage } from '../frame/submit-page';
import { ask, templatePath, type Answers, type Form, type FormBlock } from './form';
import { FormBlockComponent } from './form-block';
import { injectFormServices } from './form-services';
import { submitForm } from './submit-form';

/**
 * A whole page from a form's table: head, blocks of rows, marks and "Submit". Markup inside the element stands below the
 * blocks, with the attribute `before` above them.
 */
@Component({
  selector: 'zv-form-page',
  imports: [FormBlockComponent, SubmitPage],
  template: `
    <zv-submit-page
      [title]="title()"
      [primary]="!!form().primary"
      [viewing]="viewing()"
      [inFooter]="!!form().submitIn"
      [about]="form().about ?? ''"
      (submitted)="submit()"
    >
      <ng-content select="[before]" />
      @for (block of begun() ? blocks() : blocks().slice(0, 1); track key(block, $index)) {
        <zv-form-block
          [block]="block"
          [answers]="records()"
          [section]="form().section"
          [viewing]="viewing()"
          [whole]="begun()"
        />
      }
      <ng-content />
    </zv-submit-page>
  `,
  styles: ':host { display: contents; }',
})
export class FormPage<A extends Answers<string> = ProjectRecords> implements OnDestroy, OnInit {
  private readonly services = injectFormServices();

  readonly form = input.required<Form<A, string>>();
  /** The project whose records the form edits; the active one, unless given. */
  readonly project = input('');
  /** In place of a project's records, such as the engine. */
  readonly answers = input<A>();

  protected readonly records = computed(
    () =>
      this.answers() ??
      (new ProjectRecords(
        this.services.vars,
        this.project() || (this.services.vars.activeProject ?? ''),
      ) as unknown as A),
  );
  private submitting = false;
  private undo?: () => void;
  protected readonly begun = begun();

  ngOnInit(): void {
    this.undo = this.form().begin?.(this.records(), this.services);
    for (const block of this.blocks())
      if (typeof block.fold === 'string' && this.lacksAnswer(block))
        this.services.engine.collapsibles[block.fold] = true;
  }

  /** A required answer that is missing must be in sight. */
  private lacksAnswer({ rows }: FormBlock<A, string>): boolean {
    const answers = this.records();
    if (!(answers instanceof ProjectRecords && answers.active)) return false;
    return ask(rows, answers).some(({ field, mark, shown }) => {
      const path = templatePath(this.form().section, mark ?? field?.split('.').at(-1));
      return (
        field !== undefined &&
        path !== undefined &&
        !isSet(answers.read(field as FieldPath)) &&
        this.services.rules.checkRequired([path]) &&
        (shown?.(answers, this.services) ?? true)
      );
    });
  }

  ngOnDestroy(): void {
    this.undo?.();
  }

  protected title(): string {
    return ask(this.form().title, this.records());
  }

  protected blocks(): readonly FormBlock<A, string>[] {
    const answers = this.records();
    return ask(this.form().blocks, answers).filter(({ shown }) => shown?.(answers, this.services) ?? true);
  }

  /**
   * Blocks that are made anew at each refresh keep their place on the screen, also while somebody types what their head
   * shows.
   */
  protected key(block: FormBlock<A, string>, place: number): unknown {
    return typeof this.form().blocks === 'function' ? place : block;
  }

  protected viewing(): boolean {
    return !!this.form().viewing && this.services.vars.lumetra;
  }

  async submit(): Promise<void> {
    if (this.submitting) return;
    this.submitting = true;
    try {
      if (!(await submitForm(this.form(), this.records(), this.services))) return;
      this.undo = undefined;
      await this.services.navigation.leave();
    } finally {
      this.submitting = false;
    }
  }
}
