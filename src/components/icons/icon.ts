/*
 * Fills its host element with an inline SVG looked up by icon name. A change of name leads to a
 * lookup in a module-wide cache, then in the map on `window.Ionicons`, whose text is parsed once
 * and kept for later icons. Icons must be registered before the name is set, since a later
 * registration redraws nothing by itself.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  type OnChanges,
  ViewEncapsulation,
} from '@angular/core';

declare global {
  interface Window {
    /** Where `addIcons` keeps the icons, each as an address that holds its drawing. */
    Ionicons?: { map?: Map<string, string> };
  }
}

const DRAWINGS = new Map<string, SVGElement | null>();

/** An icon that was made known with `addIcons`. It costs an eighth of an `ion-icon`, which Ionic's own buttons expect. */
@Component({
  selector: 'zv-icon',
  template: '',
  styles: `
    zv-icon {
      display: inline-block;
      box-sizing: content-box;
      width: 1em;
      height: 1em;
      fill: currentColor;
      contain: layout style;
    }
    zv-icon > svg {
      display: block;
      width: 100%;
      height: 100%;
    }
    zv-icon > .ionicon {
      stroke: currentColor;
    }
    zv-icon .ionicon-fill-none {
      fill: none;
    }
    zv-icon .ionicon-stroke-width {
      stroke-width: var(--ionicon-stroke-width, 32px);
    }
  `,
  encapsulation: ViewEncapsulation.None,
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { role: 'img' },
})
export class Icon implements OnChanges {
  private readonly element: HTMLElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly name = input.required<string | undefined>();

  ngOnChanges(): void {
    const drawing = drawingOf(this.name() ?? '');
    // A node has only one parent, so without the clone a second icon of the same name would take
    // the drawing out of the first. An unknown name empties the element.
    this.element.replaceChildren(...(drawing ? [drawing.cloneNode(true)] : []));
  }
}

function drawingOf(name: string): SVGElement | null {
  let drawing = DRAWINGS.get(name) ?? null;
  const address = window.Ionicons?.map?.get(name);
  if (drawing || !address) return drawing;
  const page = document.createElement('template');
  // Cuts at the first comma only: `data:image/svg+xml;utf8,<svg…>` leaves `<svg…>`, and commas
  // within the drawing stay.
  page.innerHTML = address.slice(address.indexOf(',') + 1);
  drawing = page.content.querySelector('svg');
  DRAWINGS.set(name, drawing);
  return drawing;
}
