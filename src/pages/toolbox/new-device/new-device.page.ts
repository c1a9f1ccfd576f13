/*
 * Lists the kinds of tools that can be searched for and opens the Bluetooth scan page for the one
 * tapped. The rows come from the shared TOOLS table, and a row hands its scanType on as the
 * navigation parameter. The button below them opens the same page without that parameter.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronForward, search } from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { addOwnIcons } from '../../../components/icons/own-icons';
import { TOOLS } from '../../../providers/instruments/toolbox/recognition';
import { Navigation } from '../../../providers/navigation/navigation';

/** Looks for one kind of tool, which is faster than looking for all of them. */
@Component({
  selector: 'page-new-device',
  imports: [IonHeader, IonContent, IonButton, Icon, IonIcon, PageHeader],
  template: `
    <ion-header><zv-page-header title="Add to Toolbox" (closed)="closeModal()" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <div class="zv-card">
          @for (kind of kinds; track kind.scanType) {
            <button type="button" class="zv-row" (click)="scan(kind.scanType)">
              <zv-icon [name]="kind.pictogram" aria-hidden="true" />
              <span class="zv-row-label">{{ kind.title }}</span>
              <zv-icon class="zv-row-end" name="chevron-forward" aria-hidden="true" />
            </button>
          }
        </div>
        <ion-button expand="block" (click)="addTool()">
          <ion-icon slot="start" name="search" aria-hidden="true" />Scan for All Tools
        </ion-button>
      </div>
    </ion-content>
  `,
})
export class NewDevicePage {
  private readonly navigation = inject(Navigation);

  /** Navigation parameter. */
  modal = false;

  /**
   * Entries without a scanType are left out, since a row has nothing else to narrow the scan with
   * and the template also tracks its rows by this value.
   */
  protected readonly kinds = TOOLS.filter(({ scanType }) => scanType);

  constructor() {
    // Icons are looked up by name in the template, so both sets are registered before the first
    // rendering.
    addOwnIcons();
    addIcons({ chevronForward, search });
  }

  async scan(scanType?: string): Promise<void> {
    await this.navigation.push('BtScanModalPage', { scanType });
  }

  /**
   * Passes no parameters at all, which is what distinguishes a scan for all tools from one for a
   * single kind.
   */
  async addTool(): Promise<void> {
    await this.navigation.push('BtScanModalPage');
  }

  async closeModal(): Promise<void> {
    await this.navigation.closeModal();
  }
}
