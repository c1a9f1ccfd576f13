import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar, Style } from '@capacitor/status-bar';
import type { ScreenFrame } from '../screen-frame';

export class DeviceScreen implements ScreenFrame {
  /** Light text and icons, for a dark ground. */
  lightStatusBar(): Promise<void> {
    return StatusBar.setStyle({ style: Style.Dark });
  }

  hideSplash(): Promise<void> {
    return SplashScreen.hide();
  }
}
