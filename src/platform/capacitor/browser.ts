import { registerPlugin } from '@capacitor/core';
import { DefaultWebViewOptions, InAppBrowser, ToolbarPosition } from '@capacitor/inappbrowser';
import type { Browser } from '../browser';
import type { DeviceKind } from '../device-kind';

/** Characters. Android ends an app that hands over a longer address. */
const LONGEST_ON_ANDROID = 500_000;
/** What the web view would run or show itself, in place of the app. */
const ITS_OWN = ['javascript:', 'data:', 'blob:', 'about:', 'file:'];

/** The app's own, on Android alone. */
const OtherApps = registerPlugin<{ open(options: { address: string }): Promise<void> }>('OtherApps');
/**
 * What the app's own plugin opens on Android: the web view takes a scheme with an underscore for a page of the app, and
 * does not tell if the phone has no app for a mail or a call.
 */
const BY_PLUGIN = /^(mailto|sms|tel|[a-z][a-z\d+.-]*_[\w+.-]*):/i;
/** What any phone should have an app for: if it has none, the user is told. For a partner's app, the caller decides. */
const USUAL = /^(https?|mailto|sms|tel):/i;

export class DeviceBrowser implements Browser {
  constructor(
    private readonly device: DeviceKind,
    /** Tells the user that nothing opens it. */
    private readonly cannotOpen: () => void,
  ) {}

  outside(address: string): Promise<void> {
    const opened = this.handOver(address);
    return USUAL.test(address) ? opened.catch(() => this.cannotOpen()) : opened;
  }

  private async handOver(address: string): Promise<void> {
    // The plugin opens web pages alone.
    if (/^https?:/i.test(address)) return InAppBrowser.openInExternalBrowser({ url: address });
    if (this.device.system === 'android' && address.length > LONGEST_ON_ANDROID) throw new Error('Too long an address');
    if (this.device.system === 'android' && BY_PLUGIN.test(address)) return OtherApps.open({ address });
    // The web view leaves any other address to the system. One that is invalid it would take for a page of the app.
    const { href, protocol } = new URL(address);
    if (ITS_OWN.includes(protocol)) throw new Error('No address of another app');
    location.assign(href);
  }

  inside(address: string): Promise<void> {
    const { android, iOS } = DefaultWebViewOptions;
    return InAppBrowser.openInWebView({
      url: address,
      options: {
        ...DefaultWebViewOptions,
        showURL: false,
        showToolbar: true,
        toolbarPosition: ToolbarPosition.BOTTOM,
        android: { ...android, allowZoom: true },
        iOS: { ...iOS, enableViewportScale: true },
      },
    });
  }
}
