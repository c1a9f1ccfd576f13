/*
 * Leads through three steps in one modal: a site, a system of that site, then the options with
 * which the project starts. The step is not stored but follows from the state: a chosen system
 * means the last step, loaded system rows the second, neither the first. Choosing a site sets
 * `site` and `siteSelected` together and empties the systems before new ones are asked for. Each
 * way out goes through `closeModal`, with a selection for the new project or with the cancel
 * result. Answers from the cloud or the phone may come after the user has moved on, so they are
 * checked against `site` or by `CloudRows`.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { arrowBack, close, construct, fileTrayOutline } from 'ionicons/icons';
import { InfoCard } from '../../../components/frame/info-card';
import { Note } from '../../../components/frame/note';
import { SectionHead } from '../../../components/frame/section-head';
import { Icon } from '../../../components/icons/icon';
import { SwitchRow } from '../../../components/rows/switch-row';
import { POSITION_LIMIT } from '../../../platform/position/position';
import { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { CloudEquipmentRow, CloudSiteRow, ThirdPartyJob } from '../../../providers/cloud/look-ups';
import { siteOfRow, systemOfRow, type ChosenSite } from '../../../providers/cloud/records/row-records';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import type { CloudId } from '../../../providers/global-vars/fields/cloud';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { LOCATION_PROVIDER } from '../../../providers/location/location.provider';
import type { Position } from '../../../providers/global-vars/positions';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import type { CloudSelection } from '../../../providers/project-template/start/cloud-selection';
import { selectionOf } from './chosen-records';
import { CloudRows } from './cloud-rows';
import { FIRST_OPTIONS, switchOption, type ProjectOptions } from './project-options';
import { addressLines, getDistance, systemLines } from './row-texts';

const CANCEL = 'cancel';

/** A new project's site and system, chosen from what the company has in the cloud. */
@Component({
  selector: 'page-sites-list',
  imports: [IonButton, IonContent, IonHeader, Icon, IonTitle, IonToolbar, InfoCard, Note, SectionHead, SwitchRow],
  templateUrl: './sites-list.page.html',
  styleUrl: './sites-list.page.css',
})
export class SitesListPage implements OnInit, PageHooks {
  protected readonly vars = inject(GlobalVars);
  private readonly cloud = inject(CloudDataCallsProvider);
  private readonly location = inject(LOCATION_PROVIDER);
  private readonly dialogs = inject(Dialogs);
  private readonly navigation = inject(Navigation);

  protected readonly getDistance = getDistance;
  protected readonly addressLines = addressLines;
  protected readonly systemLines = systemLines;
  protected readonly NO_ANSWER = 'The cloud gave no list. Please try again.';

  /** Navigation parameter: a job that the project belongs to. */
  project_data?: { third_party?: ThirdPartyJob };

  protected readonly sites = new CloudRows<CloudSiteRow>();
  protected readonly equipment = new CloudRows<CloudEquipmentRow>();
  /**
   * The row as it was listed. Its identity also serves as a token: work that had to wait compares
   * it with the row it began with.
   */
  protected site?: CloudSiteRow;
  /**
   * The same site as a record: made from the row at once, and again when the customer has been
   * fetched.
   */
  protected siteSelected?: ChosenSite;
  protected equipmentSelected?: EquipmentRecord;
  /**
   * Replaced at a switch, not changed in place: the starting value is a constant that
   * `switchOption` hands out again.
   */
  protected options: ProjectOptions = FIRST_OPTIONS;
  /**
   * Covers the wait for the phone's position, when neither list counts as loading yet.
   */
  private locating = false;
  private busy = false;
  private closed = false;

  constructor() {
    addIcons({ arrowBack, close, construct, fileTrayOutline });
  }

  /**
   * A job that brings its site skips the first step. That site is still put into the rows, so that
   * the way back from the systems finds a list. `choose` has to come first, since
   * `getEquipmentByLocation` does nothing without a site.
   */
  ngOnInit(): void {
    const site = this.job?.zv_site;
    if (!site?.id) return void this.findSites();
    this.sites.rows = [site];
    this.choose(site);
    void this.getEquipmentByLocation();
  }

  /** A modal that is closed by the way back, or by a tap beside it, starts no project. */
  canLeave(): boolean {
    void this.closeModal(CANCEL);
    return false;
  }

  protected get job(): ThirdPartyJob | undefined {
    return this.project_data?.third_party;
  }

  /**
   * The chosen system is looked at first, because the rows of systems stay loaded behind it.
   */
  protected get title(): string {
    if (this.equipmentSelected) return 'Start Project';
    return this.equipment.rows ? 'Equipment Select' : 'Site Select';
  }

  /**
   * `failed` keeps its value until the next answer, so a search under way has to hide the message.
   * Without a connection it is not shown either.
   */
  protected noAnswer(list: { failed: boolean }): boolean {
    return list.failed && !this.searching && this.vars.isConnected();
  }

  protected get searching(): boolean {
    return this.locating || this.sites.loading || this.equipment.loading;
  }

  // Sites

  private async findSites(): Promise<void> {
    await this.searchHere(this.sites, ({ latitude, longitude }) => this.getSitesList(latitude, longitude));
  }

  /**
   * Takes the list itself and not its rows: `load` puts a new array in place, and the distances
   * have to be removed from the rows that the search brought.
   */
  private async searchHere(
    list: { rows?: { d_km_dist?: number | null }[] },
    search: (place: Position) => Promise<void>,
  ): Promise<void> {
    this.locating = true;
    const place = await this.location.getCurrentLocation(POSITION_LIMIT);
    this.locating = false;
    await search(place);
    // Without the phone's position, the distances are those from a fixed place: they are left out.
    if (!place.found) for (const row of list.rows ?? []) delete row.d_km_dist;
  }

  /**
   * The page number is used twice: the cloud is asked for it, and `load` appends the answer
   * because of it. Without one, the answer replaces the rows.
   */
  protected async getSitesList(latitude?: number, longitude?: number, page?: number): Promise<void> {
    await this.sites.load(() => this.cloud.sitesList(latitude, longitude, page), page);
  }

  /**
   * Two quick taps on page 1 both ask for page 2. Once the first answer has set `currentPage` to
   * 2, `load` drops the second, as 2 is not beyond 2.
   */
  protected async sitesGetNextPage(): Promise<void> {
    await this.getSitesList(undefined, undefined, this.sites.currentPage + 1);
  }

  /**
   * Dropping the systems also voids an answer still on its way, so that those of the former site
   * can't appear under this one.
   */
  private choose(site: CloudSiteRow): void {
    this.equipment.drop();
    this.site = site;
    this.siteSelected = siteOfRow(site);
  }

  // Systems

  protected async chooseSite(site: CloudSiteRow): Promise<void> {
    this.choose(site);
    // Neither waits for the other: `choose` has already made a site record that will do until the
    // customer arrives.
    await Promise.all([this.getEquipmentList(site.id), this.takeCustomer(site)]);
  }

  private async takeCustomer(site: CloudSiteRow): Promise<void> {
    const row = await this.cloud.withCustomer(site);
    // Another site may have been chosen meanwhile, or none: its record must not be overwritten.
    if (site === this.site) this.siteSelected = siteOfRow(row);
  }

  private async getEquipmentList(site: CloudId, latitude?: number, longitude?: number, page?: number): Promise<void> {
    await this.equipment.load(() => this.cloud.equipmentList(site, latitude, longitude, page), page);
  }

  protected async getEquipmentByLocation(): Promise<void> {
    const { site } = this;
    if (!site) return;
    await this.searchHere(this.equipment, async ({ latitude, longitude }) => {
      // The position can take a while. If the site was left in that time, its systems are no
      // longer asked for.
      if (site === this.site) await this.getEquipmentList(site.id, latitude, longitude);
    });
  }

  protected async equipmentGetNextPage(): Promise<void> {
    if (this.site) await this.getEquipmentList(this.site.id, undefined, undefined, this.equipment.currentPage + 1);
  }

  protected chooseEquipment(row: CloudEquipmentRow): void {
    this.equipmentSelected = systemOfRow(row);
  }

  private get listed(): EquipmentRecord[] | undefined {
    return this.equipment.rows?.map(systemOfRow);
  }

  // Ways back

  /** For the button in the bar, and for the phone's own. */
  protected goBack(): void {
    // One step back at a time, the latest first: from the start to the systems, from there to the
    // sites, and from the sites out of the modal.
    if (this.equipmentSelected) this.equipmentSelected = undefined;
    else if (this.equipment.rows) this.leaveSite();
    else void this.closeModal(CANCEL);
  }

  /**
   * The rows of sites stay, so the list is there again without a search.
   */
  private leaveSite(): void {
    this.equipment.drop();
    this.site = this.siteSelected = undefined;
  }

  protected async closeModal(result: CloudSelection | typeof CANCEL): Promise<void> {
    if (this.closed) return;
    // Set before the wait, so that a second call during the closing finds it and returns.
    this.closed = true;
    await this.navigation.closeModal(result);
  }

  // The start

  protected switch(option: keyof ProjectOptions): void {
    this.options = switchOption(this.options, option);
  }

  /**
   * Ends in one of three ways. If the selected system is serviced, the modal closes at once with
   * the selection. If something is new and there is a job, the cloud makes the new system, with
   * the selected one as its profile. If something is new without a job, the cloud saves first and
   * the selection is then handed on.
   */
  protected async startProject(): Promise<void> {
    const { cloud, equipmentSelected, job, options, siteSelected } = this;
    const selection = selectionOf(siteSelected, equipmentSelected, options);
    if (job) {
      Object.assign(selection, { project: {}, third_party: job, listed: this.listed });
      if (!options.serviceSelectedEquipment) return this.startThirdPartyProject(selection.equipment);
    }
    if (options.serviceSelectedEquipment) return this.closeModal(selection);
    await this.sync(async () => {
      await cloud.saveCustomerSiteEquipment(undefined, false);
      return selection;
    });
  }

  /**
   * Clearing the choice sends no profile along: the new system has only what the cloud returns for
   * it.
   */
  protected async createNewSystem(): Promise<void> {
    this.equipmentSelected = undefined;
    await this.startThirdPartyProject();
  }

  /**
   * Starts a project with a new system, which the cloud adds to the chosen site, perhaps with the data of another one.
   */
  private async startThirdPartyProject(profile?: EquipmentRecord): Promise<void> {
    const site = this.siteSelected;
    if (!site?.cloud_id) return;
    const { cloud_id, customer, lat, lng } = site;
    await this.sync(async () => {
      // Coordinates that are missing, empty or not a number become null, and so does 0: "35.5" is
      // sent as 35.5, "" as null.
      const made = await this.cloud.equipmentSaveStandalone(cloud_id, Number(lat) || null, Number(lng) || null);
      // What the cloud returned comes last and so wins over the same fields of the profile.
      const equipment = { ...profile, ...made };
      return { customer, site, equipment, isNewSystem: true, project: {}, third_party: this.job, listed: this.listed };
    });
  }

  /** A failure leaves the page as it is, for another try. */
  private async sync(work: () => Promise<CloudSelection>): Promise<void> {
    if (this.busy) return;
    this.busy = true;
    const overlay = (this.cloud.loading = this.dialogs.busy('Syncing Data...'));
    // A failure becomes undefined, which skips the closing below. `busy` is freed in both cases,
    // so that another try is possible.
    const selection = await work().catch(() => undefined);
    this.busy = false;
    await overlay.close();
    if (selection) await this.closeModal(selection);
  }
}
