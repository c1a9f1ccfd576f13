/*
 * Works out what one row of the probe list shows from three inputs: the probe's status, the
 * maker's panel and the driver. The getters store nothing and read the inputs anew, so a new
 * status is enough to refresh them. The activity worked out here also decides whether the probe
 * can be zeroed, offset or, for some panels, labelled.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { addIcons } from 'ionicons';
import { bluetooth, trash } from 'ionicons/icons';
import { Icon } from '../../../components/icons/icon';
import type { ProbeStatus } from '../../../providers/instruments/connection/driver';
import { readingText } from '../../../providers/instruments/reading-text';
import { ConnectedProbeDriver } from '../../../providers/instruments/probes/connected-probe-driver';
import type { ProbeDriver } from '../../../providers/instruments/probes/probe-driver';
import type { BatteryQuarters, ProbePanel } from '../../../providers/instruments/probes/probe-maker';
import { ToolPictogram } from '../tool-pictogram';
import { formatFloat, labelColour, signalBars } from './panels';
import { getMappingText } from './slot-names';

/** A probe with its live reading; a tap maps it. */
@Component({
  selector: 'zv-probe-row',
  imports: [IonButton, Icon, IonIcon, IonItem, IonItemOption, IonItemOptions, IonItemSliding, ToolPictogram],
  templateUrl: './probe-row.html',
  styleUrl: './probe-row.css',
})
export class ProbeRow {
  readonly probe = input.required<ProbeStatus>();
  readonly panel = input.required<ProbePanel>();
  readonly driver = input.required<ProbeDriver>();

  readonly picked = output<void>();
  readonly deleted = output<void>();

  protected readonly serial = computed(() => this.panel().serial(this.probe().serial));
  /**
   * Templates reach only members of their class, so the imported functions are put on it as
   * fields.
   */
  protected readonly getMappingText = getMappingText;
  protected readonly labelColour = labelColour;
  protected readonly formatFloat = formatFloat;
  protected readonly bars = [1, 2, 3, 4, 5];

  constructor() {
    addIcons({ bluetooth, trash });
  }

  /**
   * Tells the kind of driver, not whether a link stands at the moment; `activity` looks that up.
   */
  protected get connects(): boolean {
    return this.driver() instanceof ConnectedProbeDriver;
  }

  /** 3 (lively) to 0 (silent); a probe with a connection is one or the other. */
  protected get activity(): number {
    const driver = this.driver();
    const { activity, serial } = this.probe();
    // With a connecting driver the status's own activity is ignored. The link is looked up by the
    // serial in the status, not by the panel's form of it.
    return driver instanceof ConnectedProbeDriver ? (driver.connected[serial] ? 3 : 0) : activity;
  }

  protected get readings() {
    const { type, value, unit, value2, unit2, decimals, dec } = this.probe();
    // `decimals` goes before `dec`, and '1' serves when both are null or undefined: with only
    // `dec` at '2', '2' is passed.
    const first = { value: readingText(value, decimals ?? dec ?? '1'), unit };
    // The second value takes '1' whatever the status says of decimals.
    return type === 'Hygrometer' ? [first, { value: readingText(value2, '1'), unit: unit2 }] : [first];
  }

  /**
   * Blue is tested first, so a slot in both lists counts as blue. An unmapped probe, or a slot in
   * neither list, has no side.
   */
  protected get side(): 'blue' | 'red' | '' {
    const { mapping } = this.probe();
    if (!mapping) return '';
    if (this.panel().blue.includes(mapping)) return 'blue';
    return this.panel().red.includes(mapping) ? 'red' : '';
  }

  /**
   * Null when the status holds no number, the panel has no battery function, or that function
   * gives nothing. A level of 0 is still a number and reaches the panel.
   */
  protected get battery(): BatteryQuarters {
    const { battery } = this.probe();
    return typeof battery === 'number' ? (this.panel().battery?.(battery) ?? null) : null;
  }

  protected get signal(): number {
    return signalBars(this.probe().rssi);
  }

  /**
   * A silent probe cannot be zeroed, even if its type is listed. The same holds for `canOffset`.
   */
  protected get canZero(): boolean {
    return this.activity > 0 && this.panel().zeroed.includes(this.probe().type ?? '');
  }

  protected get canOffset(): boolean {
    return this.activity > 0 && this.panel().offset.includes(this.probe().type ?? '');
  }

  /**
   * A panel with 'always' lets even a silent probe be labelled; any value other than these two
   * forbids it.
   */
  protected get canLabel(): boolean {
    const { label } = this.panel();
    return label === 'always' || (label === 'while heard' && this.activity > 0);
  }
}
