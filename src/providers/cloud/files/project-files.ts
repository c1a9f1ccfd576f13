import { WebError } from '../../../platform/web-client';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { FileSent } from '../../global-vars/fields/cloud';
import { isPartnerType } from '../../global-vars/project-types';
import type { Photo, ProjectRecord } from '../../global-vars/records';
import type { PhotoManager } from '../../photos/photo-manager';
import type { CloudTransport } from '../transport';
import type { FileUploads, Upload } from './file-uploads';
import { mimeTypeOf } from './storage-form';

/** Sends a project's photos and papers, each once. What found no network goes with the project's next sync. */
export class ProjectFiles {
  private readonly underWay = new Map<FileSent, Promise<void>>();

  constructor(
    private readonly cloud: CloudTransport,
    private readonly uploads: FileUploads,
    private readonly vars: GlobalVars,
    private readonly photos: () => Pick<PhotoManager, 'getBase64'>,
  ) {}

  /** A photo that has just been taken. Rejects when it did not arrive; the photo then waits for the next sync. */
  sendPhoto(project: string, photo: Photo, picture: string): Promise<void> {
    return this.cloud.watched(() => this.photo(project, photo, picture));
  }

  /** The vacuum gauge's report on a project. */
  sendEvacuationReport(project: string): Promise<void> {
    return this.cloud.watched(() => this.evacuationReport(project));
  }

  /** Whether the cloud has every photo and paper of a project. */
  haveArrived(key: string): boolean {
    const project = this.vars.projects[key];
    if (project && reportOf(project) && !project.zephlon_evacuation_s3_id) return false;
    return this.photosOf(key).every(({ file_name, id }) => id || !file_name);
  }

  private photosOf(project: string): Photo[] {
    return Object.values(this.vars.equipmentOf(project)?.photos ?? {}).flatMap(({ photos }) => photos);
  }

  /** What has not arrived yet. Silent: `haveArrived` tells how it went. */
  async sendRest(project: string): Promise<void> {
    const work = [
      () => this.evacuationReport(project),
      ...this.photosOf(project).map((photo) => () => this.photo(project, photo)),
    ];
    for (const send of work)
      try {
        await send();
      } catch (error) {
        console.warn('Sending a file:', String(error));
        if (error instanceof WebError && error.status === 0) return;
      }
  }

  private async photo(project: string, photo: Photo, picture?: string): Promise<void> {
    const { file_name, section, tag } = photo;
    if (photo.id || !file_name) return;
    await this.once(photo, async () => {
      const data = picture || (await this.photos().getBase64(file_name, section)).base64;
      if (!data) return;
      // A section's own photos bear its tag; those of machines say what they show.
      const ofMachine = tag !== section;
      await this.send(photo, { kind: 'images', data, label: ofMachine ? tag : undefined }, (upload) =>
        ofMachine ? this.uploads.toEquipment(project, upload) : this.uploads.toCustomer(project, upload),
      );
    });
  }

  private async evacuationReport(key: string): Promise<void> {
    const project = this.vars.projects[key];
    const data = project && reportOf(project);
    if (!data || project.zephlon_evacuation_s3_id) return;
    const sent = (project.evacuation_upload ??= {});
    await this.once(sent, async () => {
      await this.send(sent, { kind: 'zv_files', data }, (upload) => this.uploads.toCustomer(key, upload));
      // A newer report has taken its place meanwhile.
      if (project.evacuation_upload !== sent) return;
      project.zephlon_evacuation_s3_id = sent.id;
      await this.vars.storeProjectStructure();
    });
  }

  /** Whoever asks for a file that is on its way waits for the same attempt. */
  private once(sent: FileSent, work: () => Promise<void>): Promise<void> {
    const before = this.underWay.get(sent);
    if (before) return before;
    const going = work().finally(() => this.underWay.delete(sent));
    this.underWay.set(sent, going);
    return going;
  }

  private async send(sent: FileSent, upload: Upload, start: (upload: Upload) => Promise<number>): Promise<void> {
    const stored = (id?: number): Promise<boolean> => {
      sent.stored_id = id;
      return this.vars.storeProjectStructure();
    };
    if (sent.stored_id) sent.id = await this.finish(sent.stored_id, upload);
    sent.id ??= await start({ ...upload, stored: (id) => void stored(id) });
    await stored(undefined);
  }

  /** The file arrived earlier, but not the word of it. Undefined when the cloud does not know the file any more. */
  private async finish(id: number, { kind, data, label }: Upload): Promise<number | undefined> {
    try {
      return await this.uploads.setUploaded(kind, mimeTypeOf(data), id, label);
    } catch (error) {
      if (typeof error === 'string') return undefined;
      throw error;
    }
  }
}

const reportOf = ({ specialProjectType, sarnell, evacuation_pdf }: ProjectRecord): string | undefined =>
  isPartnerType(specialProjectType) ? sarnell?.evacuation_pdf : evacuation_pdf;
