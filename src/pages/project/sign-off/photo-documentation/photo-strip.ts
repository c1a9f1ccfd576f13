/*
 * Shows a section's photos in a row that scrolls sideways and reports the file of the one tapped.
 * The inner box is as wide as all thumbnails together, while only those near the visible part are
 * rendered, each placed by its index. Scrolling updates from, which moves that window.
 */
import { Component, type ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import type { EquipmentRecord, Photo } from '../../../../providers/global-vars/records';
import { isRetaken } from '../../../../providers/global-vars/system-photos';
import { PHOTO_MANAGER } from '../../../../providers/photos/photo-manager.provider';

/** px from one thumbnail to the next. */
const STEP = 108;

/** The photos of a section side by side. Only those in sight are loaded, however many there are. */
@Component({
  selector: 'zv-photo-strip',
  template: `
    <div #strip class="strip" (scroll)="from.set(strip.scrollLeft)">
      <div class="all" [style.width.px]="readable().length * step">
        @for (item of shown(); track item.file) {
          <button type="button" aria-label="Photo Options" [style.left.px]="item.left" (click)="pick.emit(item.file)">
            @if (manager.pathForImage(item.file); as address) {
              <img alt="" [src]="address" (error)="unreadable.add(item.file)" />
            }
          </button>
        }
      </div>
    </div>
  `,
  styles: `
    .strip {
      padding: 12px;
      overflow-x: auto;
      overscroll-behavior-x: contain;
    }
    .all {
      position: relative;
      height: 100px;
    }
    button {
      position: absolute;
      width: 100px;
      height: 100px;
      padding: 0;
      border: 0;
      border-radius: 8px;
      background: var(--zv-chip);
      overflow: hidden;
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class PhotoStrip {
  protected readonly manager = inject(PHOTO_MANAGER);
  private readonly strip = viewChild.required<ElementRef<HTMLElement>>('strip');

  /** The section's own list, which others change. */
  readonly photos = input.required<readonly Photo[]>();
  /** The system that the photos belong to. */
  readonly system = input<EquipmentRecord>();
  readonly tested = input<readonly EquipmentRecord[]>();
  /** Gives the photo's file. */
  readonly pick = output<string>();

  protected readonly step = STEP;
  protected readonly from = signal(0);
  /** A photo whose file is gone has no thumbnail. */
  protected readonly unreadable = new Set<string>();

  /**
   * A method rather than a computed: the list may be changed in place and unreadable is a plain
   * Set, and neither would notify a signal.
   */
  protected readable(): string[] {
    return this.photos().flatMap((photo) => {
      const { file_name: file } = photo;
      return file && !this.unreadable.has(file) && !isRetaken(this.system(), photo, this.tested()) ? [file] : [];
    });
  }

  protected shown(): { file: string; left: number }[] {
    // One spare thumbnail is kept to the left and at least one to the right. Scrolled to 540 on a
    // screen 390 wide, first is 5 - 1 = 4 and last is 4 + 4 + 2 = 10, so indexes 4 to 9 are
    // rendered, beginning at 432 px.
    const first = Math.max(0, Math.floor(this.from() / STEP) - 1);
    const last = first + Math.ceil(window.innerWidth / STEP) + 2;
    const files = this.readable().slice(first, last);
    return files.map((file, index) => ({ file, left: (first + index) * STEP }));
  }

  showNewest(): void {
    const strip = this.strip().nativeElement;
    // The browser cuts this down to the furthest possible position, so the end of the row comes
    // into view. The scroll event then updates from.
    strip.scrollLeft = strip.scrollWidth;
  }
}
