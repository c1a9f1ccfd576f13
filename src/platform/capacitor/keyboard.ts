/*
 * Turns the keyboard plugin's events into a stream of true and false, and scrolls the focused
 * entry into view. The listeners are added on construction, and `shown` keeps no last value:
 * whoever subscribes later misses what came before.
 */
import { Keyboard as Plugin } from '@capacitor/keyboard';
import { map, merge } from 'rxjs';
import type { DeviceKind } from '../device-kind';
import type { Keyboard } from '../keyboard';
import { pluginEvents, type Enter } from './events';

export class DeviceKeyboard implements Keyboard {
  readonly shown;

  constructor(
    enter: Enter,
    private readonly device: DeviceKind,
  ) {
    this.shown = merge(
      pluginEvents(enter, (callback) => Plugin.addListener('keyboardWillShow', () => callback())).pipe(map(() => true)),
      pluginEvents(enter, (callback) => Plugin.addListener('keyboardWillHide', callback)).pipe(map(() => false)),
    );
    // Looks for the entry only once the keyboard is up. `nearest` leaves an entry alone that is
    // already in full view.
    pluginEvents(enter, (callback) => Plugin.addListener('keyboardDidShow', () => callback())).subscribe(() => {
      const { activeElement: entry } = document;
      // On an iPhone, Ionic does it for a page's entries.
      if (device.system === 'android' || entry?.closest('ion-alert')) entry?.scrollIntoView({ block: 'nearest' });
    });
  }

  /** Android's keyboard has no such bar. */
  async showAccessoryBar(): Promise<void> {
    if (this.device.system === 'ios') await Plugin.setAccessoryBarVisible({ isVisible: true });
  }

  hide(): Promise<void> {
    return Plugin.hide();
  }
}
