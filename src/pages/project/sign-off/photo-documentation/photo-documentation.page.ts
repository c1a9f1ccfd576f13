/*
 * Lists a project's photo sections, each with its photos and the readings they belong to, and lets
 * the user take, view and delete photos and add sections. On opening, the page reads the saved
 * cooling test, marks the sections that its readings already prove, and builds keys and panels
 * from the stored sections. Those two are copies for display, so listSections must run again
 * whenever sections are added or arrive late. Changes are made directly in the records of
 * GlobalVars and stored from there.
 */
import {
  afterNextRender,
  Component,
  DestroyRef,
  inject,
  Injector,
  type OnDestroy,
  type OnInit,
  signal,
  viewChildren,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, camera } from 'ionicons/icons';
import { unitLabel } from '../../../../components/entries/unit-label';
import type { NumberKind } from '../../../../components/entries/unit-text';
import { PageHeader } from '../../../../components/frame/page-header';
import { SectionHead } from '../../../../components/frame/section-head';
import { SubmitFooter } from '../../../../components/frame/submit-footer';
import { SwitchRow } from '../../../../components/rows/switch-row';
import { ValueRow } from '../../../../components/rows/value-row';
import { Dialogs } from '../../../../providers/dialogs/dialogs';
import type { Loose } from '../../../../providers/engine/formulas/presence';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { PROVEN_SECTIONS } from '../../../../providers/global-vars/fields/sign-off';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import type { EquipmentRecord, PhotoSection, ProjectRecord } from '../../../../providers/global-vars/records';
import { noteGone } from '../../../../providers/global-vars/system-photos';
import { Navigation } from '../../../../providers/navigation/navigation';
import { listPhoto } from '../../../../providers/photos/list-photo';
import { PHOTO_MANAGER } from '../../../../providers/photos/photo-manager.provider';
import { PHOTO_UPLOAD } from '../../../../providers/photos/photo-upload';
import { PROJECT_TEMPLATE } from '../../../../providers/project-template/project-template.provider';
import { testedAt } from '../../../../providers/reports/photos/equipment-photos';
import { panelOf, type PanelRow } from './panels';
import { PhotoStrip } from './photo-strip';
import { coolingSnapshot, isProven, type Snapshot } from './snapshot';

/**
 * How many sections are let through before the first render is done.
 */
const FIRST_SIGHT = 2;

/** What a new section is kept under. A plain number would stand before all others in the record. */
export const tagFromName = (name: string): string => name.replaceAll(' ', '_').replace(/^\d+$/, '_$&');

/** A project's photos in named sections, with notes, and with the readings that they are to prove. */
@Component({
  selector: 'page-photo-documentation',
  imports: [
    IonButton,
    IonContent,
    IonHeader,
    IonIcon,
    PageHeader,
    PhotoStrip,
    SectionHead,
    SubmitFooter,
    SwitchRow,
    ValueRow,
  ],
  templateUrl: './photo-documentation.page.html',
  styleUrl: './photo-documentation.page.css',
})
export class PhotoDocumentationPage implements OnInit, OnDestroy {
  protected readonly vars = inject(GlobalVars);
  protected readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly photos = inject(PHOTO_MANAGER);
  private readonly upload = inject(PHOTO_UPLOAD);
  private readonly template = inject(PROJECT_TEMPLATE);
  private readonly injector = inject(Injector);
  private readonly life = inject(DestroyRef);
  private readonly strips = viewChildren(PhotoStrip);

  /** The project's key; the active one, unless given. */
  project = '';
  /**
   * Stays empty when the project has no such test; the panels then show their labels without
   * values.
   */
  cooling: Snapshot = {};
  keys: string[] = [];
  /** The systems as the quick tests have recorded them. */
  protected tested: EquipmentRecord[] = [];
  /** The sections in sight come first, so that the page opens at once. */
  protected readonly inSight = signal(FIRST_SIGHT);
  protected panels: Record<string, PanelRow[]> = {};

  constructor() {
    addIcons({ add, camera });
    // The timeout moves the rest into a later task, so the browser can paint the first sections
    // before the others are built. Infinity lifts the limit.
    afterNextRender(() => setTimeout(() => this.inSight.set(Infinity)));
  }

  ngOnInit(): void {
    this.project ||= this.vars.activeProject ?? '';
    this.tested = testedAt(this.vars, this.project);
    const snapshot = coolingSnapshot(this.record);
    if (snapshot) {
      this.cooling = snapshot;
      // Written as true or false on each opening, so a flag goes back to false when a reading is
      // missing again. Without a snapshot the flags stay as they are.
      for (const section of PROVEN_SECTIONS) this.record[`${section}_bypassed`] = isProven(section, snapshot);
    }
    // Has to come before listSections: without stored photos, the sections getter returns a
    // throwaway object, and a section added to it would be lost.
    if (!this.vars.equipmentOf(this.project)?.photos) this.vars.initializeEquipmentPhotos(this.project);
    this.listSections();
    // When the app starts, photos are read last.
    void this.vars.recordKeeper.records.complete.then(() => this.listSections());
    this.score();
    // The subscription is kept on the shared photo manager, not on this page. Ending the previous
    // one first keeps a second visit from scoring twice for each event.
    this.photos.photo_listener?.unsubscribe();
    this.photos.photo_listener = this.photos.brandvik_photo_observable.subscribe(() => this.score());
  }

  /** Stores what was written on the page, which is only in memory until then. */
  ngOnDestroy(): void {
    void this.vars.storeProjectStructure();
  }

  protected get record(): ProjectRecord {
    return this.vars.projectOf(this.project) ?? {};
  }

  protected get sections(): Record<string, PhotoSection> {
    return this.vars.equipmentOf(this.project)?.photos ?? {};
  }

  protected get isBrandvik(): boolean {
    return this.vars.projectIsBrandvik(this.project);
  }

  private listSections(): void {
    this.keys = Object.keys(this.sections);
    // Uses cooling, so ngOnInit has to set the snapshot before it lists the sections.
    this.panels = Object.fromEntries(this.keys.map((key) => [key, panelOf(key, this.cooling)]));
  }

  /** Only the active project's template is loaded. */
  private score(): void {
    if (this.vars.projectIsBrandvik()) this.template.validatePhotoDocumentation();
  }

  /** Kinds that end in no number bring their own. */
  protected unit({ kind }: PanelRow): string | undefined {
    // 'temperature1' ends in a digit and gets a label in the user's units; 'ratio' and
    // 'temperature_differential' get none.
    return kind && /\d$/.test(kind) ? unitLabel(kind as NumberKind, this.vars.units) : undefined;
  }

  protected value({ key }: PanelRow): Loose {
    return key && this.cooling.data?.[key];
  }

  async takePhoto(tag: string): Promise<void> {
    // Read before the first await, so the photo is listed under the project it was taken for.
    const { project } = this;
    const taken = await this.photos.displayPhotoOptions(tag, project, true);
    if (!taken) return;
    const { photos, upload, vars } = this;
    // Not awaited yet, so the strip can scroll to the photo while the promise is still pending.
    const sent = listPhoto({ photos, upload, vars }, tag, project, taken);
    // The page may have been left by now.
    if (!this.life.destroyed)
      afterNextRender(() => this.strips()[this.keys.indexOf(tag)]?.showNewest(), { injector: this.injector });
    // A failure ends here as a warning; the caller of takePhoto does not see it.
    await sent.catch((error: unknown) => console.warn('error: ' + JSON.stringify(error)));
  }

  async displayPhotoOptions(tag: string, file: string): Promise<void> {
    const choice = await this.dialogs.choose('Photo Options', ['View Photo', 'Delete Photo', 'Cancel'], 'Delete Photo');
    if (choice === 'View Photo') await this.photos.viewPhoto(file, this.project, true);
    if (choice === 'Delete Photo') await this.delete(tag, file);
  }

  private async delete(tag: string, file: string): Promise<void> {
    const section = this.sections[tag];
    const equipment = this.vars.equipmentOf(this.project);
    if (!section || !equipment) return;
    // Picked out before the list is replaced, as noteGone needs each removed entry.
    const gone = section.photos.filter(({ file_name }) => file_name === file);
    // Assigns a new array instead of changing the old one, which gives the strip's photos input a
    // new value.
    section.photos = section.photos.filter((photo) => !gone.includes(photo));
    for (const photo of gone) noteGone(equipment, photo);
    // The form with the nameplates may show the same photo.
    for (const [field, value] of Object.entries(equipment))
      if (field.startsWith('photo_') && value === file) delete equipment[field as 'photo_'];
    // The file goes last, and only if the project was stored without it. If storing fails, the
    // saved project may still refer to the file, so it is kept.
    if (await this.vars.storeProjectStructure()) await this.photos.delete(tag, file);
  }

  async addSection(): Promise<void> {
    const name = (await this.dialogs.askText('Add New Section', 'New Section Name', 'Create')) ?? '';
    const tag = tagFromName(name);
    // Spaces and underscores make the same tag, so 'Roof Unit' is refused without a message when
    // 'Roof_Unit' exists. Likewise '12' is kept as '_12' and collides with a section of that name.
    if (!name || tag in this.sections) return;
    this.sections[tag] = { name, hasNotes: false, notes: null, photos: [] };
    this.listSections();
    void this.vars.storeProjectStructure();
  }

  async submit(): Promise<void> {
    // Set first, so that the store and the judgement that follow both include it.
    this.record.photo_documentation_submitted = true;
    void this.vars.storeProjectStructure();
    this.template.validateProject();
    await this.navigation.pop();
  }
}
