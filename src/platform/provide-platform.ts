import { inject, NgZone, type Provider } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { BrowserCamera } from './camera/browser-camera';
import type { Camera } from './camera/camera';
import { DeviceCamera } from './camera/device-camera';
import { absentBleCentral, absentSerialLink } from './bluetooth/absent';
import { PhoneBleCentral } from './bluetooth/phone-ble-central';
import { PhoneSerialLink } from './bluetooth/phone-serial-link';
import { DeviceLifecycle } from './capacitor/app-lifecycle';
import { DeviceBrowser } from './capacitor/browser';
import type { Enter } from './capacitor/events';
import { DeviceKeyboard } from './capacitor/keyboard';
import { DeviceUpdate } from './capacitor/live-update';
import { DeviceNetwork } from './capacitor/network-status';
import { DevicePower } from './capacitor/power';
import { DeviceScreen } from './capacitor/screen-frame';
import { deviceSounds } from './capacitor/device-sounds';
import { deviceClipboard } from './clipboard/clipboard';
import { CameraCodeScanner } from './code-scanner/camera-code-scanner';
import type { DeviceKind } from './device-kind';
import { DeviceWebClient } from './capacitor/device-web-client';
import { FetchWebClient } from './fetch-web-client';
import { BrowserFileOpener } from './file-opener/browser-file-opener';
import { DeviceFileOpener } from './file-opener/device-file-opener';
import type { FileOpener } from './file-opener/file-opener';
import { openPicture } from './file-opener/open-picture';
import { openShippedPdf } from './file-opener/open-shipped-pdf';
import { BrowserFileStore } from './file-store/browser-file-store';
import { DeviceFileStore } from './file-store/device-file-store';
import type { FileStore } from './file-store/file-store';
import { DeviceLinks, noLinks, type AppLinks } from './links/app-links';
import { PhoenixChannels } from './live-channel/phoenix-channels';
import { onlyApp, type OnlyWindow } from './only-window';
import { OpensslCipher } from './openssl-cipher';
import { PagePictureTools } from './picture-tools/page-picture-tools';
import { DevicePosition } from './position/device-position';
import type { Refusal } from './refusal';
import { createKeyValueStore } from './storage';
import {
  APP_LIFECYCLE,
  APP_LINKS,
  BLE_CENTRAL,
  BROWSER,
  CAMERA,
  CLIPBOARD,
  CODE_SCANNER,
  DEVICE_KIND,
  FILE_OPENER,
  FILE_STORE,
  KEY_VALUE_STORE,
  KEYBOARD,
  LIVE_CHANNELS,
  LIVE_UPDATE,
  NETWORK_STATUS,
  ONLY_WINDOW,
  PICTURE_TOOLS,
  POSITION,
  POWER,
  SCREEN_FRAME,
  SERIAL_LINK,
  SHIPPED_PDF,
  SOUND_PLAYER,
  TEXT_CIPHER,
  TOUCH_INDICATORS,
  WEB_CLIENT,
} from './tokens';
import { TouchDots } from './touch-dots';
import { PageLifecycle } from './web/app-lifecycle';
import { PageBrowser } from './web/browser';
import { PageKeyboard } from './web/keyboard';
import { PageNetwork } from './web/network-status';
import { pagePower, pageScreen, pageUpdate } from './web/nothing';
import { pageSounds } from './web/sounds';
import { BrowserWindow } from './web/only-window';

const platform = Capacitor.getPlatform();
const device: DeviceKind = {
  onDevice: Capacitor.isNativePlatform(),
  system: platform === 'android' || platform === 'ios' ? platform : 'browser',
};

const channels = (enter: Enter) => new PhoenixChannels(enter);
const position = (enter: Enter) => new DevicePosition(enter);

/**
 * What stands behind each capability: the device's own, or what a browser does in its place. `explain` gives what tells
 * the user of a refusal where nobody waits for one, and `cannotOpen` that no other app takes a file or an address.
 */
export function providePlatform(explain: () => (refusal: Refusal) => void, cannotOpen: () => () => void): Provider[] {
  const either = <T>(token: unknown, onDevice: (enter: Enter) => T, inBrowser: (enter: Enter) => T): Provider => ({
    provide: token,
    useFactory: () => {
      const zone = inject(NgZone);
      return (device.onDevice ? onDevice : inBrowser)((work) => zone.run(work));
    },
  });
  return [
    { provide: DEVICE_KIND, useValue: device },
    { provide: KEY_VALUE_STORE, useFactory: () => createKeyValueStore(device) },
    { provide: TEXT_CIPHER, useFactory: () => new OpensslCipher() },
    { provide: WEB_CLIENT, useFactory: () => (device.onDevice ? new DeviceWebClient() : new FetchWebClient()) },
    { provide: CODE_SCANNER, useFactory: () => new CameraCodeScanner(explain()) },
    { provide: SOUND_PLAYER, useValue: device.onDevice ? deviceSounds : pageSounds },
    { provide: CLIPBOARD, useValue: deviceClipboard },
    { provide: TOUCH_INDICATORS, useFactory: () => new TouchDots() },
    either(
      APP_LIFECYCLE,
      (enter) => new DeviceLifecycle(enter),
      (enter) => new PageLifecycle(enter),
    ),
    either(
      NETWORK_STATUS,
      (enter) => new DeviceNetwork(enter),
      () => new PageNetwork(),
    ),
    either<OnlyWindow>(
      ONLY_WINDOW,
      () => onlyApp,
      (enter) => new BrowserWindow(enter),
    ),
    either(
      KEYBOARD,
      (enter) => new DeviceKeyboard(enter, device),
      () => new PageKeyboard(),
    ),
    either(
      LIVE_UPDATE,
      (enter) => new DeviceUpdate(enter),
      () => pageUpdate,
    ),
    either(
      BROWSER,
      () => new DeviceBrowser(device, cannotOpen()),
      () => new PageBrowser(),
    ),
    either(
      SCREEN_FRAME,
      () => new DeviceScreen(),
      () => pageScreen,
    ),
    either(
      POWER,
      () => new DevicePower(device),
      () => pagePower,
    ),
    either<FileStore>(
      FILE_STORE,
      (enter) => new DeviceFileStore(device, enter),
      (enter) => new BrowserFileStore(enter),
    ),
    either<FileOpener>(
      FILE_OPENER,
      () => new DeviceFileOpener(device),
      () => new BrowserFileOpener(inject(FILE_STORE)),
    ),
    {
      provide: SHIPPED_PDF,
      useFactory: () => {
        const needs = { device, files: inject(FILE_STORE), opener: inject(FILE_OPENER), browser: inject(BROWSER) };
        const tell = cannotOpen();
        return (name: string) =>
          openShippedPdf(needs, name).catch((error: unknown) => {
            console.warn('File open error', String(error));
            tell();
          });
      },
    },
    either<Camera>(
      CAMERA,
      (enter) => new DeviceCamera(device, inject(KEY_VALUE_STORE), enter),
      () => new BrowserCamera(),
    ),
    either(
      PICTURE_TOOLS,
      () => new PagePictureTools(openPicture, cannotOpen()),
      () => new PagePictureTools(),
    ),
    either(POSITION, position, position),
    either<AppLinks>(
      APP_LINKS,
      (enter) => new DeviceLinks(enter),
      () => noLinks,
    ),
    either(LIVE_CHANNELS, channels, channels),
    either(
      BLE_CENTRAL,
      (enter) => new PhoneBleCentral(enter, device),
      () => absentBleCentral,
    ),
    either(
      SERIAL_LINK,
      (enter) => new PhoneSerialLink(enter, device),
      () => absentSerialLink,
    ),
  ];
}
