import { KeepAwake } from '@capacitor-community/keep-awake';
import { ForegroundService, Importance } from '@capawesome-team/capacitor-android-foreground-service';
import type { DeviceKind } from '../device-kind';
import type { Power } from '../power';

/** A notice that makes no sound. Android asks for one as long as an app works behind another. */
const CHANNEL = { id: 'measuring', name: 'Measuring', importance: Importance.Low };
const NOTICE = {
  id: 1,
  title: 'Zelvora is measuring',
  body: '',
  smallIcon: 'measuring',
  silent: true,
  notificationChannelId: CHANNEL.id,
};

export class DevicePower implements Power {
  private running?: Promise<void>;

  constructor(private readonly device: DeviceKind) {}

  keepScreenOn(on: boolean): Promise<void> {
    return on ? KeepAwake.keepAwake() : KeepAwake.allowSleep();
  }

  /** Only Android needs a service for this. An iPhone goes by the background modes in Info.plist. */
  async keepRunning(): Promise<void> {
    if (this.device.system !== 'android') return;
    // Android ends an app that starts its service anew before the first one has come up.
    this.running ??= this.start();
    await this.running;
  }

  private async start(): Promise<void> {
    try {
      await ForegroundService.createNotificationChannel(CHANNEL);
      await ForegroundService.startForegroundService(NOTICE);
    } catch (error) {
      this.running = undefined;
      // Gives back what the service had taken before the refusal, such as the processor's lock.
      await ForegroundService.stopForegroundService().catch(() => undefined);
      throw error;
    }
  }
}
