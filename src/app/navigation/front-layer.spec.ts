// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { readFrontLayer } from './front-layer';

/**
 * Maps each element's tag to the middle of its Ionic event name, so an ion-alert sends
 * ionAlertWillPresent.
 */
const EVENTS: Record<string, string> = { 'ion-modal': 'Modal', 'ion-alert': 'Alert', 'ion-loading': 'Loading' };

it('lets only what lies in front be read, in whatever order things open and close', () => {
  const page = document.implementation.createHTMLDocument();
  const add = (name: string) => page.body.appendChild(page.createElement(name));
  // The events must bubble, since readFrontLayer listens on the document and not on the overlays.
  const tell = (overlay: Element, what: string) =>
    overlay.dispatchEvent(new Event(`ion${EVENTS[overlay.localName]}Will${what}`, { bubbles: true }));
  const readable = () => [...page.body.children].filter((layer) => !layer.hasAttribute('aria-hidden'));

  const pages = add('ion-nav');
  readFrontLayer(pages);
  const [lower, upper, question, busy] = ['ion-modal', 'ion-modal', 'ion-alert', 'ion-loading'].map((name) => {
    const overlay = add(name);
    tell(overlay, 'Present');
    return overlay;
  });
  // The alert wins although the loading overlay was presented after it, because questions come
  // before the order of opening.
  expect(readable()).toEqual([question]);
  const close = (overlay: Element) => {
    tell(overlay, 'Dismiss');
    overlay.remove();
    return readable();
  };
  expect(close(question)).toEqual([busy]);
  expect(close(lower)).toEqual([busy]);
  expect(close(busy)).toEqual([upper]);
  expect(close(upper)).toEqual([pages]);
  // The app uses closed modals again.
  page.body.append(lower);
  // It was hidden behind the loading overlay when it closed, so it still carries aria-hidden.
  // Presenting it adds it as the last layer again, which takes the attribute off.
  tell(lower, 'Present');
  expect(readable()).toEqual([lower]);
});
