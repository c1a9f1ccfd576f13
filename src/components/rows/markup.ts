import { Directive, ElementRef, inject, input, type OnChanges, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';

/** Shows a value that may hold markup, such as "inH<sub>2</sub>O". Few do, and only those are read as markup. */
@Directive({ selector: '[zvMarkup]' })
export class Markup implements OnChanges {
  private readonly element: HTMLElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly sanitizer = inject(DomSanitizer);

  readonly zvMarkup = input.required<string>();

  ngOnChanges(): void {
    const text = this.zvMarkup();
    if (/[<&]/.test(text)) this.element.innerHTML = this.sanitizer.sanitize(SecurityContext.HTML, text) ?? '';
    else this.element.textContent = text;
  }
}
