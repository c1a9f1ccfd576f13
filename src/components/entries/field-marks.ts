import { Directive, DoCheck, inject, input, signal } from '@angular/core';
import { FieldRules } from '../../providers/project-template/field-rules';

/**
 * Marks a label, or the row around it: bold when required, bold red with a triangle when missing.
 * Both are asked at every refresh, since the answer changes with records that no input names.
 */
@Directive({
  selector: '[fieldMarks]',
  host: { '[class.zv-required]': 'isRequired()', '[class.zv-missing]': 'isMissing()' },
})
export class FieldMarks implements DoCheck {
  private readonly rules = inject(FieldRules);

  readonly required = input<readonly string[]>();
  /** As `required`, unless given. */
  readonly missing = input<readonly string[]>();

  protected readonly isRequired = signal(false);
  protected readonly isMissing = signal(false);

  ngDoCheck(): void {
    const required = this.required();
    const missing = this.missing() ?? required;
    this.isRequired.set(!!required?.length && this.rules.checkRequired(required));
    this.isMissing.set(!!missing?.length && this.rules.checkMissing(missing));
  }
}
