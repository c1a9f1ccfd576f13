import { Subject, type Subscription } from 'rxjs';
import type { Camera, PictureSource } from '../../platform/camera/camera';
import type { DeviceKind } from '../../platform/device-kind';
import type { FileStore } from '../../platform/file-store/file-store';
import type { PictureTools } from '../../platform/picture-tools/picture-tools';
import type { Dialogs } from '../dialogs/dialogs';
import { explainRefusal } from '../dialogs/explain-refusal';
import type { TestedRecords } from '../global-vars/earlier-systems';
import { photographedFor } from '../global-vars/quick-tests/given-test';
import type { GlobalVars } from '../global-vars/global-vars';
import { inFileName, isVisitPhoto, noteVisitPhoto, visitPhotoOf } from '../global-vars/visit-photos';
import { isPartnerType } from '../global-vars/project-types';
import { DRIVE, isOfQuickTests } from '../global-vars/quick-tests/quick-tests';
import { STAGING, type ProjectRecord } from '../global-vars/records';
import { listedIn, takenAt } from '../global-vars/system-photos';
import { reducedSize } from './reduced-size';

/** What a photo is for, and the section in which it is listed then. It outlives the end of the app. */
export interface PhotoPurpose {
  tag: string;
  projectKey?: string;
  apart?: boolean;
  section?: string;
}

/** A copy for reports and uploads. `fileName` is the one that the caller gave. */
export interface ReducedPhoto {
  tag: string;
  aspect_ratio: number;
  fileName?: string;
  /** A JPEG data URL. */
  base64: string;
}

export interface ReportPhoto {
  file_name: string;
  photo_section: string;
  /** 0 when the file cannot be read. */
  aspect_ratio: number;
  base64: string;
}

export interface PhotoNeeds {
  vars: GlobalVars;
  camera: Camera;
  files: FileStore;
  pictures: PictureTools;
  dialogs: Dialogs;
  device: DeviceKind;
}

export const COMPANY_LOGO = 'company_logo';
/** Photos that the contractor firm's projects keep on the system record; all others belong to a section. */
const NAMEPLATES = ['condenser_model_serial', 'air_handler_model_serial', 'evaporator_model_serial'];

/** Takes photos, keeps them in the app's own files, and notes them in the records that they belong to. */
export class PhotoManager {
  /** The key of a section whose photos have changed. */
  readonly brandvik_photo_observable = new Subject<string>();
  /** The one page that follows the sections. */
  photo_listener?: Subscription;
  private lastTime = 0;

  constructor(private readonly needs: PhotoNeeds) {}

  /** Asks where the photo comes from. False when nothing was taken. */
  async displayPhotoOptions(tag: string, projectKey?: string, apart = false): Promise<ReducedPhoto | false> {
    const question = 'Where would you like to take the photo from?';
    const source = await this.needs.dialogs.ask('Photo Options', question, ['Camera', 'Library'], {
      in: 'message',
      main: 'Camera',
    });
    return source !== null && this.takePictureOf(tag, projectKey, source === 'Library', apart);
  }

  takePictureOf(
    tag: string,
    projectKey?: string,
    fromLibrary = false,
    apart = false,
    section?: string,
  ): Promise<ReducedPhoto | false> {
    return this.takePicture(fromLibrary ? 'library' : 'camera', tag, projectKey, apart, section);
  }

  /** `apart`: the photo stands in a section alone. `section`: the one in which the caller lists it. */
  async takePicture(
    source: PictureSource,
    tag: string,
    projectKey?: string,
    apart = false,
    section = apart ? tag : undefined,
  ): Promise<ReducedPhoto | false> {
    const { camera, device, dialogs } = this.needs;
    let address: string;
    try {
      address = await camera.take(source, { tag, projectKey, apart, section } satisfies PhotoPurpose);
    } catch (error) {
      if (!(await explainRefusal(dialogs, error)))
        this.presentToast('Cancel was pressed or Error occurred while selecting image.');
      return false;
    }
    // Android's library adds a query to the file's name.
    if (device.system === 'android' && source === 'library') address = address.split('?')[0];
    return this.keep(address, tag, projectKey, apart);
  }

  /** Takes a photo in that the phone has taken. */
  async keep(address: string, tag: string, projectKey?: string, apart = false): Promise<ReducedPhoto | false> {
    const { vars } = this.needs;
    const nameAt = address.lastIndexOf('/') + 1;
    const picture = [address.slice(0, nameAt), address.slice(nameAt)] as const;
    const name = this.createFileName(tag, projectKey);
    const ofContractor = tag !== COMPANY_LOGO && vars.projectIsBrandvik(projectKey);
    const storeApart = ofContractor ? !NAMEPLATES.includes(tag) : apart;
    return storeApart
      ? this.saveBrandvikPhoto(...picture, name, tag)
      : this.copyFileToLocalDir(...picture, name, tag, projectKey);
  }

  /** Stores a photo in place of the one that its record names. */
  async copyFileToLocalDir(
    directory: string,
    fileName: string,
    newName: string,
    tag: string,
    projectKey?: string,
  ): Promise<ReducedPhoto | false> {
    const { vars, files } = this.needs;
    const record = this.recorderOf(tag, projectKey);
    if (!record) this.presentToast('Error while storing file.');
    const photo = record && (await this.copyIn(directory + fileName, newName, tag));
    if (!photo) return false;
    const before = record(newName);
    // In the quick tests, an older photo may be the previous customer's, since nobody may have named the next one yet,
    // or that of the house's other unit: it stays.
    const isListed = listedIn(vars.equipmentOf(projectKey)).some(({ file_name }) => file_name === before);
    const isOfTest = !!photographedFor(vars.projects[STAGING]?.tests ?? [], before);
    const isLeft = isOfQuickTests(projectKey ?? '') && isListed && (isOfTest || Date.now() - takenAt(before) >= DRIVE);
    const replaced = isLeft ? undefined : before;
    if (replaced) this.dropUnsent(replaced, projectKey);
    // The old file goes once the stored records name the new one, for the app may end at any moment.
    void vars.storeProjectStructure().then((stored) => {
      const isShared = !!replaced && vars.recordKeeper.records.find(vars, 'equipment', `photo_${tag}`, replaced).length;
      if (stored && replaced && replaced !== newName && !isShared)
        files.remove('data', replaced).catch(() => undefined);
    });
    return photo;
  }

  /**
   * A replaced photo that has not reached the cloud never will, since its file goes. Another one stays, but can't be sent
   * once more, to the next customer for example.
   */
  private dropUnsent(file: string, projectKey?: string): void {
    const { photos, photos_sent: sent } = this.needs.vars.equipmentOf(projectKey) ?? {};
    delete sent?.[file];
    for (const section of Object.values(photos ?? {})) {
      section.photos = section.photos.filter(({ file_name, id, stored_id }) => file_name !== file || id || stored_id);
      for (const photo of section.photos) if (photo.file_name === file && photo.id) photo.dismissed = true;
    }
  }

  /** Stores a photo that the caller notes in a section. */
  saveBrandvikPhoto(directory: string, fileName: string, newName: string, tag: string): Promise<ReducedPhoto | false> {
    return this.copyIn(directory + fileName, newName, tag);
  }

  /** Removes the file alone; the caller takes the photo out of its section. */
  async delete(section: string, fileName: string): Promise<boolean> {
    try {
      await this.needs.files.remove('data', fileName);
    } catch {
      return false;
    }
    this.brandvik_photo_observable.next(section);
    return true;
  }

  /** No two names are the same. Tags may be a user's own words, of which not all can stand in a file's name. */
  createFileName(tag: string, projectKey?: string): string {
    this.lastTime = Math.max(Date.now(), this.lastTime + 1);
    return inFileName(`${projectKey || 'logo'}_${tag}_${this.lastTime}.jpg`);
  }

  presentToast(message: string): void {
    void this.needs.dialogs.brief(message);
  }

  /** The name of the file that stands under a tag. */
  fileOf(tag: string, projectKey?: string, tested?: TestedRecords): string | undefined {
    const { vars } = this.needs;
    if (tag === COMPANY_LOGO) return vars.photo_company_logo;
    const partner = this.partnerProject(projectKey, tested);
    if (!partner) return this.equipmentFile(tag, projectKey, tested);
    return textOrNone((partner.sarnell as Record<string, unknown> | undefined)?.[`${tag}_photo`]);
  }

  /** What an `<img>` loads. */
  pathForImage(fileName: string | undefined): string {
    return this.needs.files.pictureAddress(fileName);
  }

  /** Shows a photo full screen: by its tag, or by its file's name. */
  async viewPhoto(tagOrFile: string, projectKey?: string, isFileName = false): Promise<void> {
    const { files, pictures } = this.needs;
    const file = isFileName ? tagOrFile : this.fileOf(tagOrFile, projectKey);
    if (!file) return;
    try {
      await pictures.show(files.pictureAddress(file) || (await files.readDataUrl('data', file)), 'Photo');
    } catch {
      this.presentToast('The photo cannot be shown.');
    }
  }

  /** Undefined when there is no such photo, or it cannot be read. `tested`: of a saved test, not of the present system. */
  async reduceSizeAndGetBase64(
    tag: string,
    projectKey?: string,
    fileName?: string,
    tested?: TestedRecords,
  ): Promise<ReducedPhoto | undefined> {
    const ofRecords = (): string | undefined =>
      this.fileOf(tag, projectKey, tested) ?? this.equipmentFile(tag, projectKey, tested);
    const file = (tag !== COMPANY_LOGO && fileName) || ofRecords();
    const copy = file ? await this.reduce(file).catch(() => undefined) : undefined;
    return copy && { tag, ...copy, ...(fileName && { fileName }) };
  }

  async getBase64(fileName: string, section: string): Promise<ReportPhoto> {
    const copy = await this.reduce(fileName).catch(() => ({ aspect_ratio: 0, base64: '' }));
    return { file_name: fileName, photo_section: section, ...copy };
  }

  private async reduce(file: string): Promise<Pick<ReducedPhoto, 'aspect_ratio' | 'base64'>> {
    const { files, pictures, vars } = this.needs;
    const { jpeg, full } = await pictures.reduce(await files.read('data', file), (size) =>
      reducedSize(size, vars.betterQualityImages),
    );
    return { aspect_ratio: full.width / full.height, base64: jpeg };
  }

  /** A file that can't be read is no photo: it would never reach a report, nor the office. */
  private async copyIn(address: string, fileName: string, tag: string): Promise<ReducedPhoto | false> {
    const { files } = this.needs;
    try {
      await files.copyIn(address, 'data', fileName);
    } catch {
      this.presentToast('Error while storing file.');
      return false;
    }
    try {
      return { tag, ...(await this.reduce(fileName)), fileName };
    } catch {
      files.remove('data', fileName).catch(() => undefined);
      this.presentToast('The photo cannot be read. Please take another one.');
      return false;
    }
  }

  /** Notes a new file under its tag and gives the name of the file that it replaces. */
  private recorderOf(tag: string, projectKey?: string): ((file: string) => string | undefined) | undefined {
    const { vars } = this.needs;
    if (tag === COMPANY_LOGO)
      return (file) => {
        const before = vars.photo_company_logo;
        vars.photo_company_logo = file;
        return before;
      };
    const partner = this.partnerProject(projectKey);
    if (partner)
      return (file) => {
        // The firm keeps every photo that was taken for it.
        partner.sarnell = { ...(partner.sarnell as object | undefined), [`${tag}_photo`]: file };
        return undefined;
      };
    const equipment = vars.equipmentOf(projectKey);
    if (equipment && isVisitPhoto(tag))
      return (file) => noteVisitPhoto(vars, tag, projectKey ?? vars.activeProject ?? '', file);
    return (
      equipment &&
      ((file) => {
        const before = textOrNone(equipment[`photo_${tag}`]);
        equipment[`photo_${tag}`] = file;
        return before;
      })
    );
  }

  private equipmentFile(
    tag: string,
    projectKey = this.needs.vars.activeProject,
    tested?: TestedRecords,
  ): string | undefined {
    if (isVisitPhoto(tag)) return visitPhotoOf(this.needs.vars, tag, projectKey);
    const equipment = tested ? tested.equipment : this.needs.vars.equipmentOf(projectKey);
    return textOrNone(equipment?.[`photo_${tag}`]);
  }

  /** The project that the photo belongs to, if it is the partner firm's. */
  private partnerProject(projectKey?: string, tested?: TestedRecords): ProjectRecord | undefined {
    const project = tested ? tested.project : this.needs.vars.projectOf(projectKey);
    return isPartnerType(project?.specialProjectType) ? project : undefined;
  }
}

const textOrNone = (value: unknown): string | undefined => (typeof value === 'string' && value ? value : undefined);
