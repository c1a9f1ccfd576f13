import { KeepAwake } from '@capacitor-community/keep-awake';
import type { Power } from '../power';

export class DevicePower implements Power {
  keepScreenOn(on: boolean): Promise<void> {
    return on ? KeepAwake.keepAwake() : KeepAwake.allowSleep();
  }
}
