/*
 * Shows one picture and lets the user take a new one or view it. The photo's tag and the project's
 * key together identify the file, and both are read at each call, so the row keeps no copy. Taking
 * goes one of two ways: a listed photo is handed to a shared function with the upload service, any
 * other goes straight to the photo manager.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import { PHOTO_UPLOAD } from '../../providers/photos/photo-upload';
import { PHOTO_MANAGER } from '../../providers/photos/photo-manager.provider';
import { takeEquipmentPhoto } from '../../providers/photos/take-equipment-photo';
import { PhotoBlock } from '../rows/photo-block';
import type { FormPhoto } from './form';

/** A photo that belongs to a system: its file's name stands in the system's record. */
@Component({
  selector: 'zv-form-photo',
  imports: [PhotoBlock],
  template: `<zv-photo-block [picture]="picture()" (take)="take()" (view)="view()" />`,
  styles: ':host { display: block; }',
})
export class FormPhotoRow {
  private readonly vars = inject(GlobalVars);
  private readonly dialogs = inject(Dialogs);
  private readonly photos = inject(PHOTO_MANAGER);
  private readonly upload = inject(PHOTO_UPLOAD);

  readonly photo = input.required<string | FormPhoto>();
  readonly project = input.required<string>();

  /**
   * A bare string such as 'unit' becomes { tag: 'unit' }. With `listed` and `ask` undefined, it
   * opens the camera without a question and takes the unlisted way.
   */
  private readonly wanted = computed((): FormPhoto => {
    const photo = this.photo();
    return typeof photo === 'string' ? { tag: photo } : photo;
  });

  protected picture(): string {
    return this.photos.pathForImage(this.photos.fileOf(this.wanted().tag, this.project()));
  }

  protected view(): void {
    void this.photos.viewPhoto(this.wanted().tag, this.project());
  }

  protected async take(): Promise<void> {
    const { tag, listed, ask } = this.wanted();
    const source = ask
      ? await this.dialogs.choose('Choose a picture method', ['Camera', 'Gallery', 'Cancel'])
      : 'Camera';
    // 'Cancel', or any other result of the dialog, ends here, before a photo service is called.
    if (source !== 'Camera' && source !== 'Gallery') return;
    const fromLibrary = source === 'Gallery';
    if (listed)
      await takeEquipmentPhoto(
        { vars: this.vars, photos: this.photos, upload: this.upload },
        tag,
        this.project(),
        fromLibrary,
      );
    // A failure has been announced by the photo service.
    else await this.photos.takePictureOf(tag, this.project(), fromLibrary).catch(() => false);
  }
}
