import { App } from '@capacitor/app';
import { NEVER, type Observable } from 'rxjs';
import { pluginEvents, type Enter } from '../capacitor/events';

/** Addresses with which others open the app: links of its scheme, and files. */
export interface AppLinks {
  /** The one that started the app waits for the first listener. */
  readonly opened: Observable<string>;
}

export class DeviceLinks implements AppLinks {
  readonly opened: Observable<string>;

  constructor(enter: Enter) {
    this.opened = pluginEvents<string>(enter, (callback) => App.addListener('appUrlOpen', ({ url }) => callback(url)));
  }
}

/** Nobody opens a page in a browser by a link of the app's scheme. */
export const noLinks: AppLinks = { opened: NEVER };
