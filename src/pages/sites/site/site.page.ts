/*
 * Shows a project's site as a draggable pin on a map, together with its name and the forms about
 * it. The site's record is completed at the start and at each showing, before anything reads it.
 * `saveGeolocation` then fills the map state and gives the pin the site's key as its id. By that
 * id `takeMove` finds the site again when the pin has moved, and `PinMoves` writes the new place
 * and address into it.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';
import { SectionHead } from '../../../components/frame/section-head';
import { SubmitFooter } from '../../../components/frame/submit-footer';
import { GivesWay } from '../../../components/frame/short-screen';
import { MapArea } from '../../../components/map/map-area';
import type { MapPlace } from '../../../components/map/map-host';
import { PlacedPage } from '../../../components/map/placed-page';
import { StatusRow, type StatusMark } from '../../../components/rows/status-row';
import { TextRow } from '../../../components/rows/text-row';
import { POSITION_LIMIT } from '../../../platform/position/position';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { hasLeft, isGuessed } from '../../../providers/global-vars/quick-tests/on-site';
import { STAGING, type SiteRecord } from '../../../providers/global-vars/records';
import type { PinDragEvent } from '../../../providers/map-state/map-pin';
import { addedSite } from '../added-site';
import { PinMoves, sitePin } from './site-pin';

/**
 * `section` decides whether a form is listed and how it is marked, and `page` is where it leads.
 * `as const` limits `goToPage` to these page names.
 */
const FORMS = [
  {
    section: 'customer_information',
    title: 'Customer Information',
    line: 'Address and contact details',
    page: 'SiteCustomerModal',
  },
  {
    section: 'building_information',
    title: 'Building Information',
    line: 'Information about the dwelling',
    page: 'SiteBuildModal',
  },
  {
    section: 'utility_information',
    title: 'Utility Information',
    line: 'Account and meter numbers',
    page: 'SiteUtilityModal',
  },
] as const;

/** Where a project's site is, what it is called, and the forms about it. */
@Component({
  selector: 'page-customer',
  imports: [
    GivesWay,
    IonContent,
    IonFooter,
    IonHeader,
    MapArea,
    PageHeader,
    SectionHead,
    StatusRow,
    SubmitFooter,
    TextRow,
  ],
  templateUrl: './site.page.html',
  styleUrl: '../../../components/map/map-with-form.css',
})
export class CustomerPage extends PlacedPage implements OnInit {
  private readonly engine = inject(RAVAzedavo);
  private readonly moves = new PinMoves();

  ngOnInit(): void {
    // Runs before the template is first checked, so that its bindings find a completed record.
    this.completeSite();
  }

  override pageShown(): void {
    // Repeated at each showing, since the site select page opened from here may have linked
    // another site, which can lack these fields.
    this.completeSite();
    if (this.project === STAGING) this.engine.visit.noteCustomer();
    super.pageShown();
  }

  override pageHidden(): void {
    this.engine.visit.settleCustomer();
    super.pageHidden();
  }

  /** An empty record, which isn't stored, if the project is gone. */
  protected get site(): SiteRecord {
    return this.vars.siteOf(this.project) ?? {};
  }

  protected get hasDetails(): boolean {
    return !!this.entry('job_site.site_name');
  }

  protected get forms() {
    // Customer information is offered even without a record of its section, and then has no mark.
    // The other forms need their section to be there.
    return FORMS.filter(({ section }) => section === 'customer_information' || this.sectionOf(section)).map((form) => ({
      ...form,
      mark: this.markOf(form.section),
    }));
  }

  private sectionOf(name: string) {
    return this.entry(`job_site.${name}`);
  }

  /**
   * Null, for no mark, differs from 'missing', which says that the section exists but isn't
   * complete.
   */
  private markOf(name: string): StatusMark | null {
    const section = this.sectionOf(name);
    if (!section) return null;
    return section.complete ? 'done' : 'missing';
  }

  /**
   * Adds what the forms expect, or the whole site if the project names none that is there. Of a site that the cloud
   * has, unknown fields stay missing: an empty text would be sent over what the cloud knows.
   */
  private completeSite(): void {
    const { projects, sites } = this.vars;
    const project = projects[this.project];
    if (!project) return;
    // `||=` makes a key only for a project without one, and `??=` a site only where none is
    // stored. A project whose key 'k7' leads to no site keeps 'k7' and gets a new site under it.
    const site = (sites[(project.siteKey ||= this.vars.newKey())] ??= addedSite(this.vars));
    site.zuz ??= {};
    const title24 = (site.title24 ??= {}) as { system_information?: object };
    title24.system_information ??= {};
    const customer = (site.customer ??= {});
    // Judged by the customer's own cloud id, since a site that is new to the cloud can belong to a
    // customer who is known there.
    if (!customer.cloud_id) for (const field of ['name', 'email', 'phone'] as const) customer[field] ||= '';
    const location = (site.location ??= {});
    // Up to here a site from the cloud gains only empty objects. The empty texts below are for
    // sites without a cloud id.
    if (site.cloud_id) return;
    site.site_name ||= '';
    for (const field of ['address', 'address2', 'city', 'state', 'zip'] as const) location[field] ||= '';
  }

  // The map

  protected pinName(): string | undefined {
    return this.site.site_name;
  }

  protected takeMove(move: PinDragEvent): void {
    const site = this.vars.sites[move.id];
    // A pin that isn't marked as moved counts as not placed by hand: its place, if it differs from
    // the site's, is then stored as a guess.
    const isByHand = this.mapState.pins.some(({ id, isMoved }) => id === move.id && isMoved);
    if (site) this.moves.take(site, move, isByHand);
  }

  protected override findPhone(): Promise<MapPlace> {
    return this.onDevice ? this.location.getCurrentLocation(POSITION_LIMIT) : this.map.here();
  }

  protected saveGeolocation(here: MapPlace): void {
    const { mapState } = this;
    // Passed to `sitePin` as `known`: it lets the address be looked up at the phone's place even
    // while the site has no coordinates.
    const isThere = here.found && !hasLeft(this.vars, this.project);
    // A guessed place without an address is guessed anew from where the phone is now.
    const isOpen = isThere && isGuessed(this.site) && !this.site.location?.address;
    // Zeroes make `sitePin` fall back to `here`. A site guessed at 32, -90 gets its pin at 33, -91
    // if the phone is there now. They are set in a copy, so the stored guess stays until a move
    // replaces it.
    const site = isOpen ? { ...this.site, latitude: 0, longitude: 0 } : this.site;
    const pin = sitePin(this.vars.projects[this.project]?.siteKey ?? '', site, here, isThere);
    mapState.clearAllData();
    Object.assign(mapState, { latitude: Number(pin.latitude), longitude: Number(pin.longitude) });
    mapState.getTheAddress = true;
    mapState.mapType = 'hybrid';
    mapState.zoomWithLocation = true;
    mapState.placePhone(here, here.found);
    mapState.addPin(pin);
    // Comes last, as it is given nothing: place, phone and pin must already be in the map state.
    this.map.createMap();
  }

  // Ways on

  protected async goToPage(page: (typeof FORMS)[number]['page']): Promise<void> {
    await this.navigation.push(page, { project: this.project });
  }

  protected async siteSelect(): Promise<void> {
    // With 'customer', adding a site there goes back to this page instead of opening another one
    // on top.
    await this.navigation.push('SiteSelectPage', { project: this.project, lastPage: 'customer' });
  }
}
