/*
 * Shows the state of a live stream and offers to start it, stop it or share its link. All stream
 * data stays in the stream object of the cloud provider, and the page works out its rows, status
 * text and link anew from it on each read. Start and stop share one wrapper that shows progress
 * and reports failures. Sharing builds the link first, then hands it to another app or to the
 * clipboard.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chatbubbleOutline, checkmark, close, copyOutline, mailOutline } from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { SectionHead } from '../../../components/frame/section-head';
import { SwitchRow } from '../../../components/rows/switch-row';
import { BROWSER, CLIPBOARD, DEVICE_KIND } from '../../../platform/tokens';
import { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import { SignInExpired } from '../../../providers/cloud/sign-in-expired';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { GlobalVars } from '../../../providers/global-vars/global-vars';

/**
 * Compared exactly with the stream's status, so another spelling would reach the user
 * untranslated.
 */
const WAITING = 'Ready to Start';

/** Starts and ends the live stream, and passes its link on. The stream itself goes on without this page. */
@Component({
  selector: 'page-lumetra-stream',
  imports: [IonButton, IonContent, IonHeader, IonIcon, PageHeader, SectionHead, SwitchRow],
  templateUrl: './lumetra-stream.page.html',
  styleUrl: './lumetra-stream.page.css',
})
export class LumetraStreamPage {
  private readonly cloud = inject(CloudDataCallsProvider);
  private readonly vars = inject(GlobalVars);
  private readonly dialogs = inject(Dialogs);
  private readonly browser = inject(BROWSER);
  private readonly clipboard = inject(CLIPBOARD);
  private readonly device = inject(DEVICE_KIND);
  /**
   * Must stand below the cloud field, because field initialisers run from top to bottom.
   */
  protected readonly stream = this.cloud.stream;

  constructor() {
    addIcons({ chatbubbleOutline, checkmark, close, copyOutline, mailOutline });
  }

  /**
   * Rows without a value drop out. With an ID and the status "Ready to Start" but no sharing, two
   * rows remain, the status reading "Waiting for viewer"; without stream details the list is
   * empty.
   */
  protected get details(): readonly [label: string, value: string][] {
    const { id, s_status } = this.stream.stream_o_stream_details ?? {};
    const rows: [string, unknown][] = [
      ['Share Key', this.stream.stream_b_share && this.getStreamKey()],
      ['Stream ID', id],
      ['Status', s_status && this.getStatusMessage()],
    ];
    return rows.filter(([, value]) => value).map(([label, value]) => [label, String(value)]);
  }

  getStatusMessage(): string {
    const status = this.stream.stream_o_stream_details?.s_status;
    return status === WAITING ? 'Waiting for viewer' : status || 'Please restart stream';
  }

  /**
   * An empty key becomes undefined too, so callers test for one kind of absence.
   */
  getStreamKey(): string | undefined {
    return this.stream.stream_o_stream_details?.s_share_key || undefined;
  }

  /** Where others watch the stream; empty without a key. */
  getLink(): string {
    const key = this.getStreamKey();
    return key ? `${this.vars.lumetraURL}/?stream_id=${key}` : '';
  }

  streamStart(): Promise<void> {
    return this.under('Starting Stream...', 'Error starting stream', () => this.stream.streamStart());
  }

  streamStop(): Promise<void> {
    return this.under('Stopping Stream...', 'Error stopping stream', () => this.stream.streamStop());
  }

  /**
   * Errors from the work end here, so the returned promise also resolves after a failure.
   */
  private async under(text: string, failure: string, work: () => Promise<unknown>): Promise<void> {
    const busy = this.dialogs.busy(text);
    this.cloud.loading = busy;
    try {
      await work();
    } catch (error) {
      console.warn(failure, String(error));
      // An expired sign-in is only logged. The dialog isn't awaited; otherwise the busy notice
      // would stay until somebody answered it.
      if (!(error instanceof SignInExpired)) void this.dialogs.tell(failure, '', 'OK');
    }
    await busy.close();
  }

  async sendShareLink(way: 'sms' | 'email' | 'copy'): Promise<void> {
    const link = this.getLink();
    // An empty link still goes to the copy, which tells the user about it; the other two ways then
    // do nothing.
    if (way === 'copy') await this.copy(link);
    else if (link) {
      const sms = this.device.system === 'ios' ? 'sms:&body=' : 'sms:?body=';
      await this.launchExternalApp((way === 'sms' ? sms : 'mailto:?body=') + link);
    }
  }

  launchExternalApp(address: string): Promise<void> {
    return this.browser.outside(address);
  }

  private async copy(link: string): Promise<void> {
    try {
      // Thrown to land in the catch below, so a missing link and a failed clipboard give the same
      // message.
      if (!link) throw new Error('There is no link');
      await this.clipboard.write(link);
      await this.dialogs.brief('Share link copied!');
    } catch {
      await this.dialogs.brief('Share link not copied, please restart stream.');
    }
  }
}
