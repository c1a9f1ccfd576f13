import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { location } from 'ionicons/icons';
import { FieldRules } from '../../../providers/project-template/field-rules';
import { BlockTitle } from '../../../components/frame/block-title';
import { PageHeader } from '../../../components/frame/page-header';
import { SubmitFooter } from '../../../components/frame/submit-footer';
import { ChoiceRow } from '../../../components/rows/choice-row';
import { PhotoBlock } from '../../../components/rows/photo-block';
import { TextRow } from '../../../components/rows/text-row';
import { ValueRow } from '../../../components/rows/value-row';
import { CODE_SCANNER } from '../../../platform/tokens';
import { isEntered } from '../../../providers/engine/calculations/presence';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { MINI_SPLIT_AIRFLOW } from '../../../providers/engine/state/mini-split';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { EquipmentRecord, Photo } from '../../../providers/global-vars/records';
import { Navigation } from '../../../providers/navigation/navigation';
import { PHOTO_MANAGER } from '../../../providers/photos/photo-manager.provider';
import { EQUIPMENT_PHOTO_UPLOAD } from './photo-upload';
import { takeScannedCode } from './scanned-plate';
import { systemTypes } from './system-types';
import { tellEngine } from './tell-engine';
import { asksForAge, SYSTEM_TYPES, templatePath, unitGroups } from './unit-groups';

/** Which machines a project's system is made of, with photos of their nameplates. */
@Component({
  selector: 'page-equipment-models-serials',
  imports: [
    IonHeader,
    IonContent,
    IonIcon,
    PageHeader,
    BlockTitle,
    ChoiceRow,
    PhotoBlock,
    TextRow,
    ValueRow,
    SubmitFooter,
  ],
  templateUrl: './models-serials.page.html',
  styles: '.pin { flex: none; font-size: 22px; color: var(--ion-color-primary); }',
})
export class EquipmentModelsSerialsPage implements OnDestroy, OnInit {
  protected readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly photos = inject(PHOTO_MANAGER);
  private readonly upload = inject(EQUIPMENT_PHOTO_UPLOAD);
  private readonly scanner = inject(CODE_SCANNER);
  private readonly rules = inject(FieldRules);

  project = '';
  isModal = false;
  projectSelected = '';

  protected readonly unitGroups = unitGroups;
  protected readonly certificatePaths = [templatePath('ahri_certificate')];
  protected readonly systemTypePaths = [templatePath('system_type')];

  constructor() {
    addIcons({ location });
  }

  ngOnInit(): void {
    this.projectSelected = this.project;
    this.vars.initializeEquipmentPhotos(this.projectSelected);
  }

  ngOnDestroy(): void {
    const record = this.vars.equipmentOf(this.projectSelected);
    if (record && this.projectSelected === this.vars.activeProject) tellEngine(this.engine, record);
  }

  protected get record(): EquipmentRecord {
    return this.vars.equipmentOf(this.projectSelected) ?? {};
  }

  private get projectType(): string | undefined {
    return this.vars.projects[this.projectSelected]?.specialProjectType;
  }

  protected get asksForAge(): boolean {
    return asksForAge(this.projectType);
  }

  protected get systemTypes(): readonly string[] {
    return systemTypes(this.projectType, SYSTEM_TYPES);
  }

  protected get coordinates(): string {
    const { latitude, longitude } = this.record;
    if (!isEntered(latitude)) return '--';
    return [latitude, longitude].map((degrees) => this.engine.prettifyData(degrees, '4')).join(',');
  }

  /** A field of the record as an entry shows it. */
  protected text(field: string): string {
    const value = this.record[field];
    return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
  }

  protected picture(tag: string): string {
    const file = this.text(`photo_${tag}`);
    return file && this.photos.pathForImage(file);
  }

  protected view(tag: string): void {
    void this.photos.viewPhoto(tag, this.projectSelected);
  }

  async takePhoto(tag: string): Promise<void> {
    const { projectSelected } = this;
    let failure: unknown;
    const taken = await this.photos
      .takePictureOf(tag, projectSelected, false)
      .catch((error: unknown) => void (failure = error));
    const equipment = this.vars.equipmentOf(projectSelected);
    if (!taken || !equipment) {
      console.error('error taking picture: ' + JSON.stringify(failure));
      return;
    }
    const photo: Photo = {
      tag,
      section: 'equipment',
      file_name: taken.fileName,
      aspect_ratio: taken.aspect_ratio,
    };
    this.vars.initializeEquipmentPhotos(projectSelected);
    console.log('photos: ' + JSON.stringify(equipment.photos));
    equipment.photos?.['equipment'].photos.push(photo);
    // The photo must be known after a restart, whether it reaches the cloud or not.
    void this.vars.storeProjectStructure();
    try {
      photo.id = await this.send(taken.base64, tag, projectSelected);
      console.log('uploaded');
      void this.vars.storeProjectStructure();
    } catch (error) {
      console.error('error uploading equipment photo: ' + JSON.stringify(error));
    }
  }

  private send(base64: string, tag: string, project: string): Promise<number> {
    return project === this.vars.activeProject
      ? this.upload.createTmpForEquipmentPhotos(base64, tag)
      : this.upload.createTmpForEquipmentPhotos(base64, tag, project);
  }

  async barcodeClick(field: string): Promise<void> {
    const { record } = this;
    takeScannedCode(record, field, await this.scanner.scan());
  }

  changeSystemType(): void {
    if (this.record.system_type === 'Mini-split') this.record.airflow_nominal = MINI_SPLIT_AIRFLOW;
  }

  async submit(): Promise<void> {
    const project = this.vars.projects[this.projectSelected];
    if (project) project['system_information_submitted'] = true;
    this.rules.validateProject();
    void this.vars.storeProjectStructure();
    if (this.isModal) await this.closeModal();
    else await this.navigation.pop();
  }

  async closeModal(): Promise<void> {
    await this.navigation.closeModal();
  }
}
