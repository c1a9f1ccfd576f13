/*
 * Sets the look of the status bar and hides the splash screen through Capacitor.
 */
import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core';
import { SplashScreen } from '@capacitor/splash-screen';
import type { ScreenFrame } from '../screen-frame';

export class DeviceScreen implements ScreenFrame {
  /** Light text and icons, for a dark ground. */
  lightStatusBar(): Promise<void> {
    // The style names the ground: `Dark` gives light text.
    return SystemBars.setStyle({ style: SystemBarsStyle.Dark, bar: SystemBarType.StatusBar });
  }

  hideSplash(): Promise<void> {
    return SplashScreen.hide();
  }
}
