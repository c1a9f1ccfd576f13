/*
 * Shows the refrigerants to choose from and keeps the user's favourites. A project under the
 * utility's programs gets one plain list of the permitted names; otherwise a sortable list of
 * favourites stands above the searchable table. The displayed rows are computed from the table,
 * the favourite names and the search text, so a change of one of these redraws what depends on it.
 * Changes to the favourites all go through one method, which updates the global list, its saved
 * copy and the signal together.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { addIcons } from 'ionicons';
import { search } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { ChoiceList, type Move } from '../../../components/rows/choice-list';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import type { RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { moveFavourite } from '../shared/favourites';
import { HIGH_GLIDE } from './high-glide';
import { getRefrigerant, programRows, recordsOf, refrigerantRow, searchRefrigerants } from './refrigerant-rows';

/**
 * The message in addFavorite() spells this number out as well, so the two have to change together.
 */
const MOST_FAVOURITES = 10;

/** The refrigerant table with the user's favourites above it. */
@Component({
  selector: 'zv-refrigerant-list',
  imports: [ChoiceList, IonSearchbar, Note],
  template: `
    @if (inProgram) {
      <zv-choice-list [options]="allowed()" [value]="value()" (choose)="choose.emit($event)" />
    } @else {
      <zv-choice-list
        heading="Favorite Refrigerants"
        [hidden]="!favRefList().length"
        [sortable]="true"
        [options]="favourites()"
        [value]="value()"
        (choose)="choose.emit($event)"
        (explain)="showAlert($event)"
        (starTap)="removeFavorite($event)"
        (moved)="reorderFavorites($event)"
      />
      <zv-choice-list
        heading="All Refrigerants"
        [options]="searchArray()"
        [value]="value()"
        (choose)="choose.emit($event)"
        (explain)="showAlert($event)"
        (starTap)="names().includes($event) ? removeFavorite($event) : addFavorite($event)"
      >
        <ion-searchbar placeholder="Search" aria-label="Search" (ionInput)="getItems($event.detail.value)" />
        @if (!searchArray().length) {
          <zv-note icon="search" text="Nothing Found" />
        }
      </zv-choice-list>
    }
  `,
  styles: `
    ion-searchbar {
      padding: 8px 10px !important;
    }
  `,
})
export class RefrigerantList {
  private readonly vars = inject(GlobalVars);
  private readonly dialogs = inject(Dialogs);
  private readonly highGlide = inject(HIGH_GLIDE);

  readonly table = input.required<readonly RefrigerantRecord[]>();
  readonly value = input<string>();
  readonly choose = output<string>();

  /**
   * Read once as the component is built: a list that is already open does not switch between its
   * two forms.
   */
  protected readonly inProgram = this.vars.projectIsArkansas();
  /**
   * Starts from the global list and is afterwards set by keep() alone; a favourite changed
   * elsewhere does not show up in an open list.
   */
  protected readonly names = signal<readonly string[]>(this.vars.favRefrigerants);
  private readonly searchQuery = signal('');

  protected readonly allowed = computed(() => programRows(this.table()));
  /**
   * Names without a record in the table drop out here, but stay in names() and so in what is
   * saved.
   */
  protected readonly favRefList = computed(() => recordsOf(this.table(), this.names()));
  protected readonly favourites = computed(() => this.rows(this.favRefList()));
  protected readonly searchArray = computed(() => this.rows(searchRefrigerants(this.table(), this.searchQuery())));

  constructor() {
    addIcons({ search });
  }

  private rows(records: readonly RefrigerantRecord[]) {
    // Reading names() here makes both lists depend on it, so a star changes in the full table as
    // soon as a favourite is added or removed.
    return records.map((record) => refrigerantRow(record, this.names()));
  }

  protected getItems(text: string | null | undefined): void {
    // A cleared search bar may report null or undefined; either brings back the whole table.
    this.searchQuery.set(text ?? '');
  }

  protected showAlert(name: string): void {
    const record = getRefrigerant(this.table(), name);
    if (record) void this.highGlide.explain(record);
  }

  protected addFavorite(name: string): void {
    // Only favourites with a record count towards the limit: with 11 saved names of which 2 have
    // no record, 9 are shown and one more may be added.
    if (this.favRefList().length < MOST_FAVOURITES) this.keep([...this.names(), name]);
    else
      void this.dialogs.tell('Maximum Favorites Reached', 'You can only have 10 favorite refrigerants.', 'Dismiss', {
        in: 'message',
      });
  }

  protected removeFavorite(name: string): void {
    this.keep(this.names().filter((favourite) => favourite !== name));
  }

  protected reorderFavorites(move: Move): void {
    // A move counts the rows on screen, not the saved names. With 'gone', 'R410A', 'R22' saved and
    // 'gone' not shown, a move from 0 to 1 takes R410A below R22 and gives 'gone', 'R22', 'R410A'.
    const shown = this.favRefList().map(({ name }) => name);
    this.keep(moveFavourite(this.names(), shown, move));
  }

  private keep(names: string[]): void {
    // The save call takes no list, so the global one is replaced before it. The array must be a
    // new one, as each caller provides: a signal that is set to the same array again tells nobody.
    this.vars.favRefrigerants = names;
    this.vars.saveFavRefrigerants();
    this.names.set(names);
  }
}
