import { Injectable } from '@angular/core';

/** Who knows which fields a project needs. Without a project's template, none is marked. */
@Injectable({ providedIn: 'root' })
export class FieldRules {
  /** Whether the field at any of the paths is required. */
  checkRequired(_paths: readonly string[]): boolean {
    return false;
  }

  /** Whether a required field has been submitted without a valid value. */
  checkMissing(_paths: readonly string[]): boolean {
    return false;
  }

  /** Works out anew how far the active project is. */
  validateProject(): void {}
}
