import { DefaultWebViewOptions, InAppBrowser, ToolbarPosition } from '@capacitor/inappbrowser';
import type { Browser } from '../browser';

export class DeviceBrowser implements Browser {
  outside(address: string): Promise<void> {
    return InAppBrowser.openInExternalBrowser({ url: address });
  }

  inside(address: string): Promise<void> {
    return InAppBrowser.openInWebView({
      url: address,
      options: { ...DefaultWebViewOptions, showURL: false, showToolbar: true, toolbarPosition: ToolbarPosition.BOTTOM },
    });
  }
}
