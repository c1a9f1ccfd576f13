import { inject, Injectable } from '@angular/core';
import { PROJECT_TEMPLATE } from './project-template.provider';

/** What a form asks about its fields. The template of the active project answers. */
@Injectable({ providedIn: 'root', useFactory: () => inject(PROJECT_TEMPLATE) })
export abstract class FieldRules {
  /** Whether the field at any of the paths is required. */
  abstract checkRequired(paths: readonly string[]): boolean;
  /** Whether a required field has been submitted without a valid value. */
  abstract checkMissing(paths: readonly string[]): boolean;
  /** Works out anew how far the active project is. */
  abstract validateProject(): void;
  /** One program asks for a proof of income by the type that is chosen. Gives whether it does now. */
  abstract checkIncomeQualified(): boolean | undefined;
}
