/*
 * Runs the toolbox page, on its own tab or as a modal. Connecting and the handling of newly added
 * devices come from ToolActions, which gets its services through the constructor; this class adds
 * navigation, sharing, folding and the upgrade screen. That screen follows the first successful
 * connection of a Velnor hub, and a stored mark keeps it from coming again. Each time the page is
 * shown, it takes over the announcements of new devices.
 */
import { Component, inject, viewChild, type OnDestroy } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, bluetooth, checkmark, construct, globeOutline, phonePortrait, qrCode, search } from 'ionicons/icons';
import type { Subscription } from 'rxjs';
import { FoldSection } from '../../../components/frame/fold-section';
import { Note } from '../../../components/frame/note';
import { InfoCard } from '../../../components/frame/info-card';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { BLE_CENTRAL, KEY_VALUE_STORE } from '../../../platform/tokens';
import { THERMOSTAT_LIVE } from '../../../providers/cloud/thermostat/thermostat-live.provider';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolKind } from '../../../providers/instruments/toolbox/tool-kinds';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { ToolPictogram } from '../tool-pictogram';
import { SHARING_TOOLS, switchSharing, type SharingTool } from './data-sharing';
import { SHOP_ENTRIES, shopNote } from './shop';
import { ToolActions } from './tool-actions';
import { toolInformation } from './tool-information';
import { ToolRow } from './tool-row';
import { UPGRADE_STEPS, VelnorUpgrade } from './velnor-upgrade';

/**
 * Storage key of the mark that the upgrade screen has run to its end.
 */
const UPGRADED = 'upgraded_velnor';
/**
 * Even pause(0) ends the current turn, which gives the view time to update.
 */
const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** The toolbox: the saved tools, those that share their data through another app, and those that can be bought. */
@Component({
  selector: 'page-devices',
  imports: [
    IonHeader,
    IonContent,
    IonFooter,
    Note,
    IonButton,
    Icon,
    IonIcon,
    FoldSection,
    InfoCard,
    PageHeader,
    ToolPictogram,
    ToolRow,
    VelnorUpgrade,
  ],
  templateUrl: './devices.page.html',
  styleUrl: './devices.page.css',
})
export class DevicesPage extends ToolActions implements PageHooks, OnDestroy {
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly store = inject(KEY_VALUE_STORE);
  protected readonly globalVars = inject(GlobalVars);
  private readonly settings = inject(APP_SETTINGS);
  protected readonly active = inject(RAVAzedavo);
  protected readonly bluetooth = inject(BluetoothConnect);
  private readonly thermostat = inject(THERMOSTAT_LIVE);
  /**
   * Not required: scrollTo does nothing while there is no content element.
   */
  private readonly content = viewChild(IonContent);

  /** Navigation parameters. */
  modal?: boolean;
  /** A partner's workflow wants a probe to be chosen. */
  sarnellConfig?: string;

  /**
   * Turned off by the upgrade screen and on again by closeModal.
   */
  showToolbox = true;
  /** Progress of the upgrade screen, %. */
  upgrade = 0;
  /**
   * Copy of the stored mark for this page. False can also mean that the store has not been asked
   * yet, so connect looks there before it trusts it.
   */
  upgradedVelnor = false;

  protected readonly sharingTools = SHARING_TOOLS;
  protected readonly shopEntries = SHOP_ENTRIES;
  protected readonly shop = this.settings.toolShopURL;
  protected readonly shopNote = shopNote(this.settings.marketingEmail);
  protected isFading = false;
  private announcements?: Subscription;

  constructor() {
    // Fields cannot be read before super has run, so the services that ToolActions needs are
    // injected here directly.
    const ble = inject(BLE_CENTRAL);
    super({
      bluetooth: inject(BluetoothConnect),
      dialogs: inject(Dialogs),
      // Asked anew at each call, as Bluetooth can be switched on or off while the page is open.
      isBluetoothOn: () => ble.isEnabled(),
    });
    addIcons({ add, bluetooth, checkmark, construct, globeOutline, phonePortrait, qrCode, search });
  }

  pageShown(): void {
    this.bluetooth.consolidateTesto();
    // Ends what BtScanModalPage set when it opened.
    this.bluetooth.onScanPage = false;
    // Subscribed anew, since only the newest subscriber hears of a device: that must be the page in sight.
    this.announcements?.unsubscribe();
    this.announcements = this.bluetooth.observable.subscribe((device) => void this.deviceAdded(device));
  }

  ngOnDestroy(): void {
    // A page that is gone must not go on handling new devices.
    this.announcements?.unsubscribe();
  }

  /**
   * Resolves only after the upgrade screen has run, if it is due, so a caller waits for that as
   * well. A failed connection, or another kind of tool, returns at once with the result of
   * ToolActions.
   */
  override async connect(row: SavedDevice): Promise<boolean> {
    const isConnected = await super.connect(row);
    if (isConnected && toolKind(row)?.active === 'active_velnor_device') {
      // The upgrade may have been shown in the other toolbox, which opens over the measuring screen.
      this.upgradedVelnor ||= (await this.store.get(UPGRADED)) === true;
      if (!this.upgradedVelnor) await this.showVelnorUpgrade();
    }
    return isConnected;
  }

  async help(row: SavedDevice): Promise<void> {
    const information = toolInformation(this.bluetooth, row);
    // Tools without information open no dialog.
    if (information) await this.dialogs.tell(information.title, information.text, 'Dismiss', { in: 'markup' });
  }

  async probeManager(device: SavedDevice): Promise<void> {
    const { sarnellConfig } = this;
    // The parameter is added only if it is set; otherwise the page receives just the device.
    await this.navigation.push('ProbeManagerPage', { device, ...(sarnellConfig && { sarnellConfig }) });
  }

  async showSafety(): Promise<void> {
    await this.navigation.modal('DezoradDisclaimerPage');
  }

  async addTool(): Promise<void> {
    await this.navigation.push('NewDevicePage');
  }

  async scanForAll(): Promise<void> {
    await this.navigation.push('BtScanModalPage');
  }

  /**
   * Also the way back from the upgrade screen, so the toolbox is restored in either case. On the
   * tab, where modal is not set, the page itself stays and the result is dropped.
   */
  async closeModal(result?: unknown): Promise<void> {
    this.showToolbox = true;
    this.isFading = false;
    if (this.modal) await this.navigation.closeModal(result);
  }

  /** Ends the thermostat's live data, which must run for the row to be there. */
  protected async activateZevarPredict(): Promise<void> {
    await this.thermostat.zevarLeaveAndDisconnect();
  }

  protected async share(tool: SharingTool): Promise<void> {
    await switchSharing(this.active, this.store, tool);
  }

  protected async fold(name: string, card: HTMLElement): Promise<void> {
    this.globalVars.collapseExpand(name);
    // The card's position has to be measured after the section has opened or closed, not before.
    await pause(0);
    await this.scrollTo(card);
  }

  /** Brings a card to the top. */
  private async scrollTo(card: HTMLElement): Promise<void> {
    const scroller = await this.content()?.getScrollElement();
    if (!scroller) return;
    // Turns the distance on the screen into a scroll position: a card at 500 in a scroller that
    // begins at 100 and is scrolled by 300 gives 700.
    const top = card.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop;
    await this.content()?.scrollToPoint(0, top, 500);
  }

  /**
   * Fades the toolbox out for a second, removes it, and then lets the progress rise step by step.
   * The fading and the hidden toolbox last until closeModal resets them.
   */
  private async showVelnorUpgrade(): Promise<void> {
    // A second hub that connects meanwhile does not start it again.
    this.upgradedVelnor = true;
    this.isFading = true;
    await pause(1000);
    this.showToolbox = false;
    await pause(250);
    for (const wait of UPGRADE_STEPS) {
      await pause(wait);
      // Each step counts 20 points, whatever its wait, so the third one brings the progress to 60.
      this.upgrade += 20;
    }
    // Written last: if the app ends halfway, the mark is missing and the screen comes again with a
    // later connection.
    await this.store.set(UPGRADED, true);
  }
}
