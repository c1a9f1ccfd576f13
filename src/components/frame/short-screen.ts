import { DestroyRef, Directive, effect, ElementRef, inject, input, signal, type Signal } from '@angular/core';
import { largeTexts } from '../../platform/text-size';

function screenBelow(height: number): Signal<boolean> {
  const media = matchMedia(`(max-height: ${height}px)`);
  const below = signal(media.matches);
  media.addEventListener('change', () => below.set(media.matches));
  return below.asReadonly();
}

/** A phone on its side, or one whose keyboard is up: what else stands in a footer then scrolls with the page. */
export const shortScreen = screenBelow(500);
/** An old small phone, too. */
const smallScreen = screenBelow(700);

/**
 * Puts a footer at the end of its page's content on a short screen. `early`, for pages with a long text or a map: also
 * on a small screen, and beside large texts. `never`: under a map that fills the page, where a finger scrolls nothing.
 */
@Directive({ selector: 'ion-footer[givesWay]' })
export class GivesWay {
  readonly givesWay = input<'' | 'early' | 'never'>('');

  constructor() {
    const footer = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const place = document.createComment('footer');
    inject(DestroyRef).onDestroy(() => place.remove());
    effect(() => {
      if (!place.isConnected) footer.before(place);
      const content = place.parentElement?.querySelector(':scope > ion-content');
      const when = this.givesWay();
      const isInside = when !== 'never' && (shortScreen() || (when === 'early' && (smallScreen() || largeTexts())));
      if (isInside) content?.append(footer);
      else if (place.nextSibling !== footer) place.after(footer);
      // A screen reader expects a page's footer beside its content.
      footer.setAttribute('role', isInside ? 'group' : 'contentinfo');
    });
  }
}
