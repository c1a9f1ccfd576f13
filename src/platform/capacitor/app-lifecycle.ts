import { App } from '@capacitor/app';
import type { AppLifecycle } from '../app-lifecycle';
import { backPresses } from '../back-presses';
import { pluginEvents, type Enter } from './events';

export class DeviceLifecycle implements AppLifecycle {
  readonly paused;
  readonly resumed;
  readonly backPressed;

  constructor(enter: Enter) {
    this.paused = pluginEvents(enter, (callback) => App.addListener('pause', callback));
    this.resumed = pluginEvents(enter, (callback) => App.addListener('resume', callback));
    // While somebody listens, the system hands the button to the page instead of going back in the web view.
    pluginEvents(enter, (callback) => App.addListener('backButton', () => callback()));
    this.backPressed = backPresses(enter);
  }

  ready(): Promise<void> {
    return Promise.resolve();
  }

  exit(): Promise<void> {
    return App.exitApp();
  }
}
