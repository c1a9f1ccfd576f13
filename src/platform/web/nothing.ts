import type { LiveUpdate } from '../live-update';
import type { Power } from '../power';
import type { ScreenFrame } from '../screen-frame';

const done = () => Promise.resolve();

/** What a browser sees to itself. */
export const pagePower: Power = { keepScreenOn: done, keepRunning: done };
export const pageScreen: ScreenFrame = { lightStatusBar: done, hideSplash: done };

/** A page is as new as its last reload. */
export const pageUpdate: LiveUpdate = {
  configure: done,
  available: () => Promise.resolve(false),
  download: done,
  install: done,
  reload: () => Promise.resolve(location.reload()),
  confirmStart: done,
};
