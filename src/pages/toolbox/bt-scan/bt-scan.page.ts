/*
 * Starts a scan as soon as the page opens and offers what BluetoothConnect finds. The list of
 * devices belongs to that service; this page keeps only its own status and heading. A tap saves a
 * device, and the page closes itself when a save leaves nothing more to do here. The leaving flag
 * joins all ways out, so that the page is popped at most once.
 */
import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { bluetooth, search } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { Navigation } from '../../../providers/navigation/navigation';
import { ToolPictogram, toolPictogram } from '../tool-pictogram';

/** Looks for instruments nearby and puts the tapped ones into the toolbox. */
@Component({
  selector: 'page-bt-scan',
  imports: [IonHeader, IonContent, Icon, IonButton, IonSpinner, Note, PageHeader, ToolPictogram],
  templateUrl: './bt-scan.page.html',
  styles: `
    .zv-row {
      min-height: 68px;
    }
    b {
      font-weight: 600;
    }
    small {
      display: block;
      min-height: 20px;
      font-size: 15px;
      color: var(--zv-ink-3);
    }
    .save {
      display: flex;
      flex: none;
      align-items: center;
      gap: 6px;
      font-weight: 600;
      color: var(--ion-color-primary);
    }
    ion-spinner {
      width: 24px;
      height: 24px;
      margin: 10px;
      color: #ffffff;
    }
  `,
})
export class BtScanModalPage implements OnInit, OnDestroy {
  private readonly navigation = inject(Navigation);
  protected readonly bluetooth = inject(BluetoothConnect);

  /** Navigation parameter; without it every kind is looked for. */
  scanType?: string;

  /**
   * Goes from initializing to scanning in ngOnInit, then to idle when the scan ends, and back to
   * scanning if scan runs again.
   */
  status: 'initializing' | 'scanning' | 'idle' = 'initializing';
  header_text = 'Scanning';

  private leaving = false;
  protected readonly pictogram = toolPictogram;

  constructor() {
    addIcons({ bluetooth, search });
  }

  ngOnInit(): void {
    // Set before the scan begins; DevicesPage.pageShown clears it when the toolbox is in sight
    // again.
    this.bluetooth.onScanPage = true;
    void this.scan();
  }

  ngOnDestroy(): void {
    // A save may still be waiting when the page goes away. Its later call of leave then finds the
    // flag set and does not pop the page below.
    this.leaving = true;
  }

  protected get devices(): SavedDevice[] {
    // Read from the service at each access, so save sees the list as it stands after saving.
    return this.bluetooth.devices_found_in_scan;
  }

  /** Few fonts have the sign in the Fieldpiece kit's name. */
  protected nameOf({ name }: SavedDevice): string | undefined {
    // A device without a name stays undefined.
    return name?.replace('Ⓡ', '®');
  }

  protected async scan(): Promise<void> {
    this.status = 'scanning';
    this.header_text = 'Scanning';
    try {
      await this.bluetooth.scanForType(this.scanType);
    } catch (error) {
      // The error ends here, so ngOnInit can start the scan without awaiting it, and the status
      // still reaches idle.
      console.error('ERROR scanning for devices.', error);
    }
    this.status = 'idle';
    this.header_text = 'Devices Found';
  }

  protected async save(device: SavedDevice): Promise<void> {
    const { saved, fromMemory } = await this.bluetooth.saveDevice(device);
    // Stays open while other devices are left to tap, unless the device came from memory. A save
    // that did not succeed leaves the page open too.
    if (saved && (fromMemory || this.devices.length === 0)) await this.leave();
  }

  /** Closes the page once: two quick taps save two tools, but must not close the page below as well. */
  private async leave(): Promise<void> {
    if (this.leaving) return;
    // Set before the await; a second call during the pop would otherwise get past the check.
    this.leaving = true;
    await this.navigation.pop();
  }
}
