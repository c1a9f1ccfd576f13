/*
 * Lists the refrigeration applications twice, the user's favourites above and the full list below,
 * and emits the name of the one chosen. The favourites live in an array owned by GlobalVars and
 * are mirrored in a signal that drives both lists. Adding, removing and reordering each work out a
 * new list and hand it to `keep`, which updates the array, has it saved and then refreshes the
 * signal.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { addIcons } from 'ionicons';
import { ChoiceList, type ListedChoice, type Move } from '../../../components/rows/choice-list';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { moveFavourite } from '../shared/favourites';
import {
  APPLICATION_ICONS,
  applicationRow,
  APPLICATIONS,
  getApplication,
  isApplication,
  type RefrigerationApplication,
} from './applications';

/** What refrigerated spaces are for, with the user's favourites above. */
@Component({
  selector: 'zv-application-list',
  imports: [ChoiceList],
  template: `
    <zv-choice-list
      heading="Favorite Applications"
      [hidden]="!favApplications().length"
      [sortable]="true"
      [options]="favourites()"
      [value]="value()"
      (choose)="choose.emit($event)"
      (starTap)="removeFavorite($event)"
      (moved)="reorderFavorites($event)"
    />
    <zv-choice-list
      heading="All Applications"
      [options]="all()"
      [value]="value()"
      (choose)="choose.emit($event)"
      (starTap)="isFavorite($event) ? removeFavorite($event) : addFavorite($event)"
    />
  `,
})
export class ApplicationList {
  private readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);

  readonly value = input<string>();
  readonly choose = output<string>();

  /** The app's own list, which is changed in place. */
  private readonly stored: unknown[] = this.vars.favApplications;
  /**
   * Stored entries that isApplication rejects are left out here, and the next change drops them
   * from the stored array as well, since `keep` replaces its whole content.
   */
  protected readonly favApplications = signal(this.stored.filter(isApplication));
  protected readonly favourites = computed(() => this.rows(this.favApplications()));
  /**
   * The applications are constant, but `rows` asks isFavorite, which reads the signal, so the
   * stars here also follow a change of the favourites.
   */
  protected readonly all = computed(() => this.rows(APPLICATIONS));

  constructor() {
    addIcons(APPLICATION_ICONS);
  }

  private rows(applications: readonly RefrigerationApplication[]): ListedChoice[] {
    const { temperature } = this.vars.units;
    // prettifyData is handed over apart from its engine, so it is bound to keep its `this`.
    const units = { temperature, prettifyData: this.engine.prettifyData.bind(this.engine) };
    return applications.map((application) => ({
      ...applicationRow(application, units),
      favourite: this.isFavorite(application.name),
    }));
  }

  protected isFavorite(name: string): boolean {
    return this.favApplications().some((favourite) => favourite.name === name);
  }

  /**
   * Puts the new favourite last and does not look for duplicates; the template calls it only for a
   * name that is not yet a favourite.
   */
  protected addFavorite(name: string): void {
    this.keep([...this.favApplications(), getApplication(name)]);
  }

  protected removeFavorite(name: string): void {
    this.keep(this.favApplications().filter((favourite) => favourite.name !== name));
  }

  protected reorderFavorites(move: Move): void {
    this.keep(moveFavourite(this.favApplications(), this.favApplications(), move));
  }

  private keep(favourites: RefrigerationApplication[]): void {
    // Emptied and refilled in place, because GlobalVars holds this same array: assigning a new one
    // here would leave its list unchanged. The save comes afterwards so that it finds the new
    // content.
    this.stored.splice(0, this.stored.length, ...favourites);
    this.vars.saveFavApplications();
    // The signal gets the new array and not `stored`: a signal compares by identity, so setting
    // the same array again would not refresh the lists.
    this.favApplications.set(favourites);
  }
}
