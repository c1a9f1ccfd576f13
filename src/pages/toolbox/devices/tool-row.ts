/*
 * Shows one saved tool and reports what the user does with it. The row comes in from the parent,
 * and the getters derive name, state and readings from it together with the injected connection
 * services. Nothing is changed here: taps and swipes leave as outputs, and the parent carries them
 * out.
 */
import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { addIcons } from 'ionicons';
import { bluetooth, createOutline, trash, warningOutline } from 'ionicons/icons';
import { Icon } from '../../../components/icons/icon';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import { DezoradConnect } from '../../../providers/instruments/meters/clamp-meter/dezorad-connect';
import { TECConnect } from '../../../providers/instruments/meters/manometer/dg1000-connect';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolFamily } from '../../../providers/instruments/toolbox/tool-families';
import { ToolPictogram, toolPictogram } from '../tool-pictogram';
import { toolReadings } from './tool-reading';

/** A saved tool: a tap connects it, a swipe to the left offers to delete it, and what it can do then stands below. */
@Component({
  selector: 'zv-tool-row',
  imports: [IonButton, Icon, IonIcon, IonItem, IonItemOption, IonItemOptions, IonItemSliding, ToolPictogram],
  templateUrl: './tool-row.html',
  styleUrl: './tool-row.css',
})
export class ToolRow {
  private readonly manager = inject(BluetoothConnect);
  private readonly vars = inject(GlobalVars);
  private readonly meters = { dezorad: inject(DezoradConnect), tec: inject(TECConnect) };

  /**
   * Required, so it can't be read in the constructor, before the parent has bound it.
   */
  readonly row = input.required<SavedDevice>();

  /**
   * The outputs carry no value; the parent knows which row it bound them to.
   */
  readonly picked = output<void>();
  readonly renamed = output<void>();
  readonly deleted = output<void>();
  readonly disconnected = output<void>();
  readonly deactivated = output<void>();
  readonly managed = output<void>();
  readonly asked = output<void>();
  readonly cautioned = output<void>();

  protected readonly pictogram = toolPictogram;

  constructor() {
    addIcons({ bluetooth, createOutline, trash, warningOutline });
  }

  /**
   * Changes the display only: "Fieldpiece Job LinkⓇ Probes", with or without the sign, reads
   * "Fieldpiece Products", while the saved name stays. A missing name gives an empty string.
   */
  protected get name(): string {
    const { name = '' } = this.row();
    return /^Fieldpiece Job LinkⓇ? Probes$/.test(name) ? 'Fieldpiece Products' : name;
  }

  protected get isFamily(): boolean {
    return !!toolFamily(this.row());
  }

  /**
   * Goes by type, since the user can change the name.
   */
  protected get isClampMeter(): boolean {
    return !!this.row().type?.startsWith('Dezorad');
  }

  protected get engaged(): boolean {
    return this.manager.isEngaged(this.row());
  }

  /**
   * Compares with the iDVM510's slot, so a connected iDVM550 doesn't qualify. The check for
   * `engaged` comes first because two missing ids would compare as equal.
   */
  protected get canRename(): boolean {
    return this.engaged && this.manager.active_dezorad_device.id === this.row().id;
  }

  /**
   * Worked out anew at each access, so the values are as fresh as the last change detection. A
   * tool that isn't engaged shows none.
   */
  protected get readings() {
    return this.engaged ? toolReadings(this.meters, this.row(), this.vars.units) : [];
  }
}
