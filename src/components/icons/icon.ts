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
    /** Where `addIcons` keeps the icons. */
    Ionicons?: { map?: Map<string, string> };
  }
}

/** By name, once drawn; while one is still being loaded, its promise. */
const DRAWINGS = new Map<string, SVGElement | Promise<SVGElement | undefined>>();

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
      stroke-width: 32px;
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
    const name = this.name();
    const drawing = drawingOf(name);
    if (drawing instanceof Promise) void drawing.then((drawn) => name === this.name() && this.show(drawn));
    else this.show(drawing);
  }

  private show(drawing: SVGElement | undefined): void {
    this.element.replaceChildren(...(drawing ? [drawing.cloneNode(true)] : []));
  }
}

function drawingOf(name = ''): SVGElement | Promise<SVGElement | undefined> | undefined {
  const known = DRAWINGS.get(name);
  if (known) return known;
  const address = window.Ionicons?.map?.get(name);
  if (!address) return undefined;
  const drawing = address.startsWith('data:') ? draw(address.slice(address.indexOf(',') + 1)) : load(name, address);
  if (drawing) DRAWINGS.set(name, drawing);
  return drawing;
}

async function load(name: string, address: string): Promise<SVGElement | undefined> {
  const drawing = await fetch(address)
    .then((file) => (file.ok ? file.text() : ''))
    .then(draw, () => undefined);
  // What could not be loaded is asked for again next time.
  if (drawing) DRAWINGS.set(name, drawing);
  else DRAWINGS.delete(name);
  return drawing;
}

function draw(markup: string): SVGElement | undefined {
  const page = document.createElement('template');
  page.innerHTML = markup;
  return page.content.querySelector('svg') ?? undefined;
}
