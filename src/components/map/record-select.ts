/*
 * Lays out the page on which a saved record is picked, from a list or from pins on a map. What is
 * shown lives in the RecordSelection that the page passes in: the template reads its view, keys
 * and sorting state and calls its methods for tabs, retry and delete. A tapped row leaves through
 * choose as the record's key and the plus button through add. The page makes the selection with
 * recordSelection and must call its begin and end itself, as nothing here does.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { add, fileTrayOutline } from 'ionicons/icons';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import { MAP_STATE } from '../../providers/map-state/map-state.provider';
import type { Placed } from '../../providers/global-vars/positions';
import { Note } from '../frame/note';
import { PageHeader } from '../frame/page-header';
import { Icon } from '../icons/icon';
import { MapArea } from './map-area';
import { mapHost } from './map-host';
import { RecordList } from './record-list';
import { RecordSelection, type SelectTable } from './record-selection';

/** A page's whole content for choosing a saved record: a list and a map. */
@Component({
  selector: 'zv-record-select',
  imports: [
    IonContent,
    IonFooter,
    IonHeader,
    Icon,
    IonSegment,
    IonSegmentButton,
    IonToolbar,
    MapArea,
    NgTemplateOutlet,
    Note,
    PageHeader,
    RecordList,
  ],
  template: `
    <ion-header>
      <zv-page-header [title]="selection().table.title">
        <button end type="button" class="zv-bar-button" aria-label="Add" (click)="add.emit()">
          <zv-icon name="add" aria-hidden="true" />
        </button>
      </zv-page-header>
      @if (!selection().table.tabsBelow) {
        <ion-toolbar><ng-container [ngTemplateOutlet]="tabs" /></ion-toolbar>
      }
    </ion-header>
    <ion-content [scrollY]="selection().view === 'list'">
      @if (selection().view === 'map') {
        <zv-map-area slot="fixed" [host]="selection().host" (retry)="selection().retryConnect()" />
      } @else if (selection().isSorting) {
        <zv-note [waiting]="true" text="Finding what is near..." />
      } @else if (selection().keys.length) {
        <zv-record-list
          class="zv-card zv-form"
          [records]="selection().keys"
          [current]="isChosen"
          (pick)="choose.emit($event)"
          (act)="selection().deleteOne($event)"
        >
          <ng-template let-key>
            @if (selection().recordAt(key); as record) {
              <span class="zv-row-label"
                >{{ selection().table.name(record) }}<small>{{ selection().table.line(record) }}</small></span
              >
            }
          </ng-template>
        </zv-record-list>
      } @else {
        <zv-note icon="file-tray-outline" text="Nothing has been saved yet" />
      }
    </ion-content>
    @if (selection().table.tabsBelow) {
      <ion-footer><ng-container [ngTemplateOutlet]="tabs" /></ion-footer>
    }
    <ng-template #tabs>
      <ion-segment [swipeGesture]="false" [value]="selection().view">
        <ion-segment-button value="list" (click)="selection().viewList()">List</ion-segment-button>
        <ion-segment-button value="map" (click)="selection().viewMap()">Map</ion-segment-button>
      </ion-segment>
    </ng-template>
  `,
  styles: `
    :host {
      display: contents;
    }
    zv-map-area {
      position: absolute;
      inset: 0;
      background: var(--ion-background-color);
    }
    .zv-row-label {
      padding-block: 8px;
      text-wrap: wrap;
    }
    small {
      display: block;
    }
  `,
})
export class RecordSelect<T extends Placed> {
  /**
   * Its fields are plain, not signals, so the input notices another RecordSelection but not new
   * keys inside the same one; those appear when the template is next checked. The map is tested
   * first, then isSorting, then the keys. So a waiting note replaces the old list during sorting,
   * and the note about nothing saved needs an empty list with no sorting under way.
   */
  readonly selection = input.required<RecordSelection<T>>();
  /** The key of the record that is in use. */
  readonly chosen = input<string>();
  /**
   * An arrow function in a field, because the list receives it as a value and calls it without
   * this component; a method would lose its this. It reads chosen at each call, so the marked row
   * follows the input. While nothing is chosen, no key equals undefined and no row is marked.
   */
  protected readonly isChosen = (key: string): boolean => key === this.chosen();
  /**
   * Emitted for a tap in the list. A choice on the map goes to the callback that was given to the
   * selection's begin, so a page has to connect both.
   */
  readonly choose = output<string>();
  readonly add = output<void>();

  constructor() {
    // The template asks for fileTrayOutline by its kebab-case name, 'file-tray-outline'.
    addIcons({ add, fileTrayOutline });
  }
}

/** For a field of a page. */
export const recordSelection = <T extends Placed>(table: SelectTable<T>): RecordSelection<T> =>
  new RecordSelection(table, {
    vars: inject(GlobalVars),
    dialogs: inject(Dialogs),
    map: inject(MAP_STATE),
    host: mapHost(),
  });
