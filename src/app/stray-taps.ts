const CONTROLS = 'button, a, label, ion-button, ion-item, ion-segment-button';
/** How far apart the two taps of a double tap may fall, px. */
const SAME_PLACE = 30;

/**
 * The second tap of a hasty double tap often falls on what the first one has opened: it would answer a question
 * unread, or press a button of the next page. Such a tap does nothing; another one on the same control counts.
 */
export function dropStrayTaps(page: Document): void {
  let last: { control: Element; x: number; y: number } | undefined;
  const look = (event: MouseEvent): void => {
    if (!(event.target instanceof Element)) return;
    const { detail, clientX: x, clientY: y } = event;
    const control = event.target.closest(CONTROLS) ?? event.target;
    if (detail > 1 && last && last.control !== control && Math.hypot(x - last.x, y - last.y) < SAME_PLACE) {
      event.stopImmediatePropagation();
      event.preventDefault();
    } else {
      last = { control, x, y };
    }
  };
  page.addEventListener('click', look, { capture: true });
}
