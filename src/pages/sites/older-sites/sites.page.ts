/*
 * Lists the stored sites by their distance from the phone, and lets the user take one, delete one
 * or add one. The list holds keys only; the records stay in `vars.sites`, which other pages share,
 * so a change here is a change for them too. Taking and adding both tie the site to the current
 * work, make it the active one, store the structure and leave the page. Deleting stays on the page
 * and builds the list anew.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { add, fileTrayOutline } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { RecordList } from '../../../components/map/record-list';
import { withoutCopies } from '../../../components/map/record-selection';
import { POSITION_LIMIT } from '../../../platform/position/position';
import { POSITION } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { newSite } from '../../../providers/global-vars/new-records';
import { isOfPastVisit } from '../../../providers/global-vars/quick-tests/quick-tests';
import { STAGING } from '../../../providers/global-vars/records';
import { isOnEarth, nearestFirst, positionOf, type Position } from '../../../providers/global-vars/positions';
import { Navigation } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { customerAndStreet } from '../customer-and-street';
import { turnToSite } from '../turn-to-site';

const QUESTION = 'Are you sure you want to delete this record?';
const HAS_SYSTEM = 'You cannot delete a record that is connected to a piece of equipment.';
const HAS_PROJECT = 'This site is linked to a project and cannot be deleted';

/** The sites nearby, for the older layout, in which a system names its site. */
@Component({
  selector: 'page-sites',
  imports: [IonContent, IonHeader, Icon, Note, PageHeader, RecordList],
  template: `
    <ion-header>
      <zv-page-header title="Sites">
        <button end type="button" class="zv-bar-button" aria-label="Add" (click)="addNewSite()">
          <zv-icon name="add" aria-hidden="true" />
        </button>
      </zv-page-header>
    </ion-header>
    <ion-content>
      @if (sitesArray.length) {
        <zv-record-list
          class="zv-card zv-form"
          [records]="sitesArray"
          (pick)="newSiteSelect($event)"
          (act)="deleteOne($event)"
        >
          <ng-template let-key
            ><span class="zv-row-label"
              >{{ vars.sites[key]?.site_name }}<small>{{ customerAndStreet(vars.sites[key]) }}</small></span
            ></ng-template
          >
        </zv-record-list>
      } @else if (isSorting) {
        <zv-note [waiting]="true" text="Finding what is near..." />
      } @else {
        <zv-note icon="file-tray-outline" [text]="here ? 'No site has a place yet' : 'Your location is not known'" />
      }
    </ion-content>
  `,
  styles: 'small { display: block; }',
})
export class SitesPage implements OnInit {
  readonly vars = inject(GlobalVars);
  /**
   * Not private, like `template` below: the page hands itself to `turnToSite`, and nothing else
   * here uses these two.
   */
  readonly engine = inject(RAVAzedavo);
  readonly template = inject(PROJECT_TEMPLATE);
  private readonly position = inject(POSITION);
  private readonly dialogs = inject(Dialogs);
  private readonly navigation = inject(Navigation);

  protected readonly customerAndStreet = customerAndStreet;
  sitesArray: string[] = [];
  /**
   * Also tells the two notes for an empty list apart: with a position no site has a place, without
   * one the phone's own is unknown.
   */
  protected here?: Position;
  /**
   * True from the start, so that the first thing shown is the search and not the note that nothing
   * was found.
   */
  protected isSorting = true;
  private isLeaving = false;

  constructor() {
    addIcons({ add, fileTrayOutline });
  }

  async ngOnInit(): Promise<void> {
    // A position that comes later still brings the list.
    setTimeout(() => (this.isSorting = false), POSITION_LIMIT);
    // A refused or failed position becomes undefined; `initArray` then leaves the list empty.
    this.here = await this.position.once().catch(() => undefined);
    this.isSorting = false;
    this.initArray();
  }

  /** Sites without a place of their own are left out. */
  private initArray(): void {
    // Builds the list from the records each time, with the position found at the start, so it can
    // run again after a deletion without a new search.
    const { sites } = this.vars;
    if (!this.here) return;
    // A site without a position is tested as an empty place, which doesn't count as one on earth.
    const placed = Object.keys(sites).filter((key) => !isOfPastVisit(key) && isOnEarth(positionOf(sites[key]) ?? {}));
    const offered = withoutCopies(placed, sites, [this.vars.projectOf()?.siteKey ?? '']);
    this.sitesArray = nearestFirst(offered, (key) => sites[key], this.here);
    // Writes to the records themselves, and to each site with a place, even one left out as a
    // copy. A name that is there already stays.
    for (const key of placed) sites[key].site_name ||= 'Site';
  }

  /** Takes an existing site, despite the name: `addNewSite` adds one. */
  protected async newSiteSelect(key: string): Promise<void> {
    const { vars } = this;
    // Waited for before the site becomes the active one. Without an active project, the site goes
    // to the staging one.
    await turnToSite(this, vars.activeProject ?? STAGING, key);
    vars.makeNewActiveSite(key);
    // Not waited for: the page closes while the structure is being stored.
    void vars.storeProjectStructure();
    await this.navigation.pop();
  }

  protected async deleteOne(key: string): Promise<void> {
    const { dialogs, vars } = this;
    // Anything but "Yes" keeps the record, also a dialog that ends without an answer.
    if ((await dialogs.ask('Delete Record', QUESTION, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    // Systems and projects refer to a site by its key. Deleting one in use would leave them with a
    // key that leads nowhere, so both are searched first.
    if (Object.values(vars.equipment).some(({ siteKey }) => siteKey === key))
      return dialogs.tell('Cannot Delete', HAS_SYSTEM, 'OK', { in: 'message' });
    if (Object.values(vars.projects).some(({ siteKey }) => siteKey === key))
      return dialogs.tell('Cannot Delete', HAS_PROJECT, 'ok', { in: 'message' });
    delete vars.sites[key];
    void vars.storeProjectStructure();
    this.initArray();
  }

  protected async addNewSite(): Promise<void> {
    const { vars } = this;
    // The new site is tied to the active system, so without one there is nothing to add it to.
    const system = vars.equipment[vars.activeEquipment ?? ''];
    // A second tap would leave the first new site behind.
    if (!system || this.isLeaving) return;
    // Set before the first wait and not reset, as the page is left at the end.
    this.isLeaving = true;
    // With a name, since the row that leads back to this list shows it.
    const key = newSite(vars);
    // In staging the whole visit turns to the new site; in any other project only the system's
    // reference changes.
    if (vars.activeProject === STAGING) await turnToSite(this, STAGING, key, true);
    // A project that is being worked on keeps its customer.
    else system.siteKey = key;
    vars.activeSite = key;
    void vars.storeProjectStructure();
    await this.navigation.pop();
  }
}
