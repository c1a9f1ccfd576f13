import { Directive, DoCheck, Injectable, inject, input, signal } from '@angular/core';

/** Who knows which fields a project needs. Without a project's template, none is marked. */
@Injectable({ providedIn: 'root' })
export class FieldRules {
  /** Whether the field at any of the paths is required. */
  checkRequired(_paths: readonly string[]): boolean {
    return false;
  }
  /** Works out anew how far the active project is. */
  validateProject(): void {}

  /** Whether a required field has been submitted without a valid value. */
  checkMissing(_paths: readonly string[]): boolean {
    return false;
  }
}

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
