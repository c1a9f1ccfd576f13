const OVERLAYS = ['Modal', 'Alert', 'ActionSheet', 'Loading', 'Popover'];
/** Questions lie over everything else, also over what is opened later. */
const QUESTIONS = 'ion-alert, ion-action-sheet';

/**
 * Lets screen readers read only what lies in front: the app's pages, or the modal or question that covers them. Ionic
 * would hide an element with the id "ion-view-container-root" by itself, but never shows it again when a message closes
 * while a modal still slides away.
 */
export function readFrontLayer(pages: Element): void {
  const page = pages.ownerDocument;
  const layers = new Set([pages]);
  const show = (): void => {
    const all = [...layers];
    const front = all.findLast((layer) => layer.matches(QUESTIONS)) ?? all.at(-1);
    for (const layer of all)
      if (layer === front) layer.removeAttribute('aria-hidden');
      else layer.setAttribute('aria-hidden', 'true');
  };
  for (const overlay of OVERLAYS) {
    page.addEventListener(`ion${overlay}WillPresent`, ({ target }) => {
      layers.add(target as Element);
      show();
    });
    page.addEventListener(`ion${overlay}WillDismiss`, ({ target }) => {
      layers.delete(target as Element);
      show();
    });
  }
}
