/*
 * Shows the probes of the tool family that was tapped in the toolbox. On initialisation the saved
 * device is resolved to its family, and from that come the title, the panel, the driver and a
 * ProbeActions object, bundled in one field that the template reads. Taps on probes and buttons
 * are meant for those actions, while the page itself handles the hiding of probes without a place.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { build, search } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { KEY_VALUE_STORE } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import { DRIVERS } from '../../../providers/instruments/instruments.provider';
import type { ProbeStatus } from '../../../providers/instruments/connection/driver';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolFamily } from '../../../providers/instruments/toolbox/tool-families';
import type { ProbeDriver } from '../../../providers/instruments/probes/probe-driver';
import type { ProbePanel } from '../../../providers/instruments/probes/probe-maker';
import { Navigation } from '../../../providers/navigation/navigation';
import { ProbeActions } from './probe-actions';
import { ProbeRow } from './probe-row';

/**
 * The four belong to the same family and are set together, so the template never sees a driver
 * with another family's panel.
 */
interface Shown {
  title: string;
  panel: ProbePanel;
  driver: ProbeDriver;
  actions: ProbeActions;
}

/** The probes of one family: what they read, what they measure, and their corrections. */
@Component({
  selector: 'page-probe-manager',
  imports: [IonHeader, IonContent, IonButton, Icon, Note, PageHeader, ProbeRow],
  templateUrl: './probe-manager.page.html',
  styles: `
    ion-content {
      /* As wide as a form, and clear of a notch. */
      --padding-start: max(var(--ion-safe-area-left, 0px), (100% - 720px) / 2);
      --padding-end: max(var(--ion-safe-area-right, 0px), (100% - 720px) / 2);
      --padding-top: 0;
    }
    .title {
      display: flex;
      align-items: center;
      gap: 10px;
      min-height: 54px;
      padding: 6px 16px;
      background: var(--ion-color-light);
      font-size: 18px;
      font-weight: 600;
    }
    .title zv-icon {
      flex: none;
      font-size: 22px;
      color: var(--zv-ink-2);
    }
    .title b {
      margin-inline-start: auto;
      font-size: min(18px, 22px / var(--zv-text-scale, 1));
      white-space: nowrap;
    }
    .buttons {
      padding: 16px var(--zv-margin);
    }
  `,
})
export class ProbeManagerPage implements OnInit {
  private readonly store = inject(KEY_VALUE_STORE);
  /**
   * What ProbeActions needs apart from the driver, which is not known until the device has been
   * resolved. Collected in a field because inject works only during construction.
   */
  private readonly needs = {
    bluetooth: inject(BluetoothConnect),
    dialogs: inject(Dialogs),
    navigation: inject(Navigation),
    globalVars: inject(GlobalVars),
    engine: inject(RAVAzedavo),
  };
  private readonly drivers = inject(DRIVERS);
  /**
   * Kept separately since hiding applies to this one driver, both in the comparison below and in
   * the stored setting.
   */
  protected readonly fp = this.drivers.fp;

  /** Navigation parameters: the row of the toolbox, and the probe that a partner's workflow asks for. */
  device: SavedDevice = {};
  /**
   * Left undefined when the page is opened in the ordinary way; a tap then remaps a probe instead
   * of handing it over.
   */
  sarnellConfig?: string;

  /** Nothing for a tool that has no probes. */
  protected shown?: Shown;

  constructor() {
    addIcons({ build, search });
  }

  /**
   * The navigation parameters are not yet set while the constructor runs, so the family is
   * resolved here.
   */
  ngOnInit(): void {
    const family = toolFamily(this.device);
    // Leaves shown undefined, which is the template's sign that there is nothing to list.
    if (!family) return;
    const driver = this.drivers[family.driver];
    // The family's driver key is passed along with the driver, because the actions look up places
    // and texts by it.
    const actions = new ProbeActions({ ...this.needs, driver }, family.driver, this.sarnellConfig);
    this.shown = { title: family.title, panel: family.panel, driver, actions };
  }

  /**
   * Needs all three: the page shows this driver, hiding is switched on, and the probe has no
   * place. As soon as the probe is mapped it appears again; in other families nothing is hidden.
   */
  protected isHidden({ mapping }: ProbeStatus): boolean {
    return this.shown?.driver === this.fp && this.fp.hideUnusedProbes && !mapping;
  }

  async showHideUnusedProbes(): Promise<void> {
    // Switched in the driver first, so the list follows at once, and stored afterwards. If storing
    // fails, the new setting still applies until the app is closed.
    this.fp.hideUnusedProbes = !this.fp.hideUnusedProbes;
    await this.store.set('fp_hide_unused_probes', this.fp.hideUnusedProbes);
  }
}
