import { signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Beyond this, texts no longer fit into their places. The app's own size is the least that can be read in the sun. */
const LARGEST = 1.5;
const LARGE = 1.2;
/** What stands side by side, or in sight for good, may need another place then. */
export const largeTexts = signal(false);
/** Body text of an iPhone whose user has changed nothing, px. */
const IPHONE_BODY = 17;

/** A text in a style of its own, measured and taken out again. */
function measure<T>(style: string, read: (text: HTMLElement) => T): T {
  const text = document.createElement('span');
  text.textContent = '0';
  text.style.cssText = `position: absolute; visibility: hidden; ${style}`;
  document.body.append(text);
  const result = read(text);
  text.remove();
  return result;
}

/**
 * Texts follow the size that the user has set for the whole phone. Android's web view enlarges them by itself, up to what
 * the activity allows; an iPhone's only tells how large its own texts are. What must stay within a drawing divides by
 * `--zv-text-scale`, and what needs another place goes by the class `zv-large-texts`.
 */
export function followTextSize(): void {
  const isIphone = Capacitor.getPlatform() === 'ios';
  const follow = (): void => {
    if (document.hidden) return;
    if (isIphone) {
      const own = 'font: -apple-system-body; -webkit-text-size-adjust: 100%';
      const body = measure(own, (text) => parseFloat(getComputedStyle(text).fontSize));
      const size = Math.min(Math.max(1, body / IPHONE_BODY || 1), LARGEST);
      document.body.style.setProperty('-webkit-text-size-adjust', `${Math.round(size * 100)}%`);
    }
    const height = measure('font-size: 100px; line-height: 1', (text) => text.getBoundingClientRect().height);
    const { classList, style } = document.documentElement;
    style.setProperty('--zv-text-scale', String(Math.round(height) / 100 || 1));
    largeTexts.set(height / 100 >= LARGE);
    classList.toggle('zv-large-texts', largeTexts());
  };
  follow();
  // It is changed in the phone's settings, while the app waits.
  document.addEventListener('visibilitychange', follow);
}
