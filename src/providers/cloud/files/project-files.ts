import { WebError } from '../../../platform/web-client';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { FileSent } from '../../global-vars/fields/cloud';
import type { Photo, ProjectRecord } from '../../global-vars/records';
import type { PhotoManager } from '../../photos/photo-manager';
import type { CloudTransport } from '../transport';
import type { FileUploads, Upload } from './file-uploads';
import { mimeTypeOf } from './storage-form';

/** Sends a project's photos and papers, each once. What found no network goes with the project's next sync. */
export class ProjectFiles {
  private readonly underWay = new Set<FileSent>();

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

  /** What has not arrived yet. Silent: nobody waits for it. */
  async sendRest(project: string): Promise<void> {
    const sections = Object.values(this.vars.equipmentOf(project)?.photos ?? {});
    const work = [
      () => this.evacuationReport(project),
      ...sections.flatMap(({ photos }) => photos.map((photo) => () => this.photo(project, photo))),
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
    if (photo.id || !photo.file_name || this.underWay.has(photo)) return;
    this.underWay.add(photo);
    try {
      const data = picture || (await this.photos().getBase64(photo.file_name, photo.section)).base64;
      if (!data) return;
      // A section's own photos bear its tag; those of machines say what they show.
      const ofMachine = photo.tag !== photo.section;
      await this.send(photo, { kind: 'images', data, label: ofMachine ? photo.tag : undefined }, (upload) =>
        ofMachine ? this.uploads.toEquipment(project, upload) : this.uploads.toCustomer(project, upload),
      );
    } finally {
      this.underWay.delete(photo);
    }
  }

  private async evacuationReport(key: string): Promise<void> {
    const project = this.vars.projects[key];
    const data = project && reportOf(project);
    if (!data || project.zephlon_evacuation_s3_id) return;
    const sent = (project.evacuation_upload ??= {});
    if (this.underWay.has(sent)) return;
    this.underWay.add(sent);
    try {
      await this.send(sent, { kind: 'zv_files', data }, (upload) => this.uploads.toCustomer(key, upload));
      // A newer report has taken its place meanwhile.
      if (project.evacuation_upload !== sent) return;
      project.zephlon_evacuation_s3_id = sent.id;
      await this.vars.storeProjectStructure();
    } finally {
      this.underWay.delete(sent);
    }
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
  specialProjectType === 'Sarnell' ? sarnell?.evacuation_pdf : evacuation_pdf;
