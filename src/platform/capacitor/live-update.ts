import {
  LiveUpdate as Plugin,
  type DownloadBundleProgressEvent,
  type FetchLatestBundleResult,
} from '@capawesome/capacitor-live-update';
import type { LiveUpdate } from '../live-update';
import { pluginEvents, type Enter } from './events';

/**
 * The device checks a bundle's signature against the public key of its own configuration, and goes back to the shipped
 * version when a new one does not confirm its start in time.
 */
export class DeviceUpdate implements LiveUpdate {
  private channel = '';
  private latest: FetchLatestBundleResult | null = null;
  private readonly progress;

  constructor(enter: Enter) {
    this.progress = pluginEvents<DownloadBundleProgressEvent>(enter, (callback) =>
      Plugin.addListener('downloadBundleProgress', callback),
    );
  }

  async configure(appId: string, channel: string): Promise<void> {
    this.channel = channel;
    await Plugin.setConfig({ appId });
  }

  async available(): Promise<boolean> {
    this.latest = await Plugin.fetchLatestBundle({ channel: this.channel });
    if (!this.latest.bundleId) return false;
    const current = await Plugin.getCurrentBundle();
    return current.bundleId !== this.latest.bundleId;
  }

  async download(progress: (percent: number) => void): Promise<void> {
    const { bundleId, downloadUrl, signature, checksum } = this.latest ?? {};
    if (!bundleId || !downloadUrl) throw new Error('No update has been found');
    if (!downloadUrl.startsWith('https:') || !signature) throw new Error('The update is not signed');
    const { bundleIds } = await Plugin.getDownloadedBundles();
    if (bundleIds.includes(bundleId)) return;
    const reports = this.progress.subscribe((event) => progress(Math.round(event.progress * 100)));
    try {
      // Whole bundles only: a list of single files would not be covered by the signature.
      await Plugin.downloadBundle({ bundleId, url: downloadUrl, signature, checksum, artifactType: 'zip' });
    } finally {
      reports.unsubscribe();
    }
  }

  async install(progress: (percent: number) => void): Promise<void> {
    if (!this.latest?.bundleId) throw new Error('No update has been found');
    progress(0);
    await Plugin.setNextBundle({ bundleId: this.latest.bundleId });
    progress(100);
  }

  reload(): Promise<void> {
    return Plugin.reload();
  }

  async confirmStart(): Promise<void> {
    await Plugin.ready();
  }
}
