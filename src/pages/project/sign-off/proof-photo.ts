/*
 * Shows one proof photo of the active project in a card, with its title and required mark, and
 * passes taking and viewing on to the photo manager. The proof input alone decides the title, the
 * path of the mark and the file.
 */
import { Component, computed, inject, input } from '@angular/core';
import { FieldMarks } from '../../../components/entries/field-marks';
import { PhotoBlock } from '../../../components/rows/photo-block';
import type { Proof } from '../../../providers/global-vars/fields/sign-off';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { PHOTO_MANAGER } from '../../../providers/photos/photo-manager.provider';
import { PROOF_TITLES } from './proofs';

/** The photo of a paper that belongs to the active project. What stands inside the element goes above its button. */
@Component({
  selector: 'zv-proof-photo',
  imports: [FieldMarks, PhotoBlock],
  template: `
    <section class="zv-card">
      <div class="zv-row" fieldMarks [required]="paths()">
        <span class="zv-row-label">{{ title() }}</span>
      </div>
      <zv-photo-block [picture]="picture()" (take)="take()" (view)="view()"><ng-content /></zv-photo-block>
    </section>
  `,
})
export class ProofPhoto {
  private readonly vars = inject(GlobalVars);
  private readonly photos = inject(PHOTO_MANAGER);

  readonly proof = input.required<Proof>();

  protected readonly title = computed(() => PROOF_TITLES[this.proof()]);
  protected readonly paths = computed(() => [`data.review.photo_${this.proof()}`]);

  /**
   * Evaluated at each change detection, unlike the computed fields above, because the active
   * project is looked up outside the inputs. A computed would keep its old result when a plain
   * field changes.
   */
  protected picture(): string {
    return this.photos.pathForImage(this.photos.fileOf(this.proof(), this.vars.activeProject));
  }

  /** A failure has been announced by the photo service. */
  protected async take(): Promise<void> {
    await this.photos.displayPhotoOptions(this.proof(), this.vars.activeProject);
  }

  protected view(): void {
    // Not awaited, so nothing here depends on when the viewer closes.
    void this.photos.viewPhoto(this.proof(), this.vars.activeProject);
  }
}
