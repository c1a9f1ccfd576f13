/*
 * Shows a project's system with its name, its place on a map and the forms about it. At the start
 * it makes sure that the project has an equipment record; after that the record is looked up by
 * the project's key each time it is needed. The position comes in through saveGeolocation, which
 * may fill in the record and then sets up the map, and through takeMove when the pin is dragged.
 * The list of forms is worked out from the project's type and template.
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
import { completeSystem } from '../../../providers/global-vars/complete-system';
import { ON_SITE, sinceTested } from '../../../providers/global-vars/quick-tests/on-site';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { MARKERS, type PinDragEvent } from '../../../providers/map-state/map-pin';
import type { PageName } from '../../../providers/navigation/page-names';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { markOf } from '../../../components/rows/mark-of';
import { equipmentForms, type EquipmentForm } from './equipment-forms';

/** A project's system: its name, where it stands, and the forms about it. */
@Component({
  selector: 'page-equipment',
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
  templateUrl: './equipment.page.html',
  styleUrl: '../../../components/map/map-with-form.css',
})
export class EquipmentPage extends PlacedPage implements OnInit {
  private readonly fallback = inject(APP_SETTINGS).mapFallback;

  ngOnInit(): void {
    const { vars } = this;
    const project = vars.projects[this.project];
    // A project that is gone gets no key and no record; the page then works with the empty system
    // of the getter.
    if (!project) return;
    // Covers two gaps at once: a project without a key gets a new one, and a key without a record
    // gets an empty record. What exists is kept. This has to come before completeSystem, so that
    // there is a record to complete.
    vars.equipment[(project.equipmentKey ||= vars.newKey())] ??= {};
    completeSystem(vars, this.project);
  }

  /** Looked up anew, since another system may have been chosen; an empty one when the project is gone. */
  protected get system(): EquipmentRecord {
    return this.vars.equipmentOf(this.project) ?? {};
  }

  /**
   * One lookup serves twice: it decides whether the optional forms appear, and it supplies the
   * section that the mark is read from. A form that is listed without a section in the template
   * gets null for its mark.
   */
  protected get forms(): (EquipmentForm & { mark: StatusMark | null })[] {
    const type = this.vars.projects[this.project]?.specialProjectType;
    const sectionOf = (name: string) => this.entry(`equipment_information.${name}`);
    return equipmentForms(type, (name) => !!sectionOf(name)).map((form) => {
      const section = sectionOf(form.section);
      return { ...form, mark: section ? markOf(section) : null };
    });
  }

  // The map

  protected pinName(): string | undefined {
    return this.system.name;
  }

  /**
   * The id is the equipment key that the pin was given in saveGeolocation. If it no longer leads
   * to a record, the move is dropped.
   */
  protected takeMove({ id, lat, lng }: PinDragEvent): void {
    const system = this.vars.equipment[id];
    if (system) Object.assign(system, { latitude: lat, longitude: lng });
  }

  /**
   * Decides first whether the record may take a position, then draws the map in either case.
   */
  protected saveGeolocation(here: MapPlace): void {
    const { mapState, system } = this;
    // A system without a position gets the phone's only within some time of a test, when the technician is still there.
    const isThere = here.found && sinceTested(this.vars, this.project) < ON_SITE;
    // On a device, without a position found or a recent test, there is nothing to store. Elsewhere
    // the fallback from the settings is used.
    const own = isThere ? here : this.onDevice ? undefined : this.fallback;
    // A completed or synced project keeps its record unchanged, even when a position would be at
    // hand.
    const isDone = this.vars.projects[this.project]?.completed || this.vars.isSynced(this.project);
    if (own && !isDone) {
      // Fills in only what is missing, so a position that was stored or dragged earlier stays.
      system.latitude ||= own.latitude;
      system.longitude ||= own.longitude;
    }
    // A system still without a position is drawn at the current place, but this value goes only to
    // the map, not into the record.
    const place = { latitude: system.latitude || here.latitude, longitude: system.longitude || here.longitude };
    mapState.clearAllData();
    Object.assign(mapState, place);
    mapState.mapType = 'hybrid';
    mapState.mapDisplayType = 'projects';
    mapState.zoomWithLocation = true;
    mapState.placePhone(here, here.found);
    mapState.addPin({
      id: this.vars.projects[this.project]?.equipmentKey ?? '',
      ...place,
      markerIcon: MARKERS.blue,
      draggable: true,
      infoPinOpen: true,
      closeInfoBoxOnDragEnd: true,
      toolTipHeader: system.name || 'Equipment',
      infoText: 'Drag to equipment location',
      hasMakePinLocationCurrent: true,
      labelMakePinLocationCurrent: 'Actions',
    });
    // Comes last, when the place, the kind of map and the pin have been set.
    this.map.createMap();
  }

  // Ways on

  protected async goToPage(page: PageName): Promise<void> {
    await this.navigation.push(page, { project: this.project, lastPage: 'equipment' });
  }
}
