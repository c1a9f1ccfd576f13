import { WebError } from '../../../platform/web-client';
import { captionOfTag } from '../../engine/saved-tests/photos';
import { earlierSystems } from '../../global-vars/earlier-systems';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { FileSent } from '../../global-vars/fields/cloud';
import { isPartnerType } from '../../global-vars/project-types';
import { hasPhoto, isOfPastVisit, isOfQuickTests, noteUnsent } from '../../global-vars/quick-tests/quick-tests';
import { STAGING, type EquipmentRecord, type Photo, type ProjectRecord } from '../../global-vars/records';
import { isRetaken, listedIn, noteGone, noteMisfiled } from '../../global-vars/system-photos';
import { taggedFiles } from '../../global-vars/tagged-files';
import type { PhotoManager } from '../../photos/photo-manager';
import { noteUnsentProject } from '../completed-projects';
import { SignInExpired } from '../sign-in-expired';
import type { CloudTransport } from '../transport';
import type { FileUploads, Upload } from './file-uploads';

/** A photo of a project, and how far it is on its way. */
interface Picture {
  file: string;
  /** The key of the system whose record names it. */
  system: string;
  name: string;
  sent?: FileSent;
  send(): Promise<void>;
}

/** A photo's file is read only when it is sent. */
type Waiting = Pick<Upload, 'kind' | 'label'> & { data: string | (() => Promise<string>) };

/** Sends a project's photos and papers, each once. What can't be sent goes with the project's next sync. */
export class ProjectFiles {
  private readonly underWay = new Map<FileSent, Promise<void>>();
  /** Photos that could not be read when they were to go. */
  private readonly unreadable = new Set<string>();

  constructor(
    private readonly cloud: CloudTransport,
    private readonly uploads: FileUploads,
    private readonly vars: GlobalVars,
    private readonly photos: () => Pick<PhotoManager, 'getBase64'>,
  ) {}

  /** A photo that has just been taken. Rejects when it did not arrive; the photo then waits for the next sync. */
  sendPhoto(project: string, photo: Photo, picture: string): Promise<void> {
    // A sync of the quick tests sends only their present customer's records: earlier ones must be noted.
    if (isOfPastVisit(project)) noteUnsent(this.vars.projects[STAGING], project);
    if (this.vars.projects[project]?.completed) noteUnsentProject(this.vars, project);
    return this.cloud.watched(() => this.photo(project, photo, picture));
  }

  /** The vacuum gauge's report on a project. */
  sendEvacuationReport(project: string): Promise<void> {
    return this.cloud.watched(() => this.evacuationReport(project));
  }

  /** Whether the cloud has every photo and paper of a project, but for lost photos that the user goes without. */
  haveArrived(key: string): boolean {
    return !this.missing(key).length;
  }

  /** Whether photos or papers are still to be sent, other than photos that are gone from this phone. */
  areAwaited(key: string): boolean {
    return this.missing(key).some((file) => !this.unreadable.has(file));
  }

  /** The files that the cloud lacks; of the papers, what they are about. */
  missing(key: string): string[] {
    const project = this.recordOf(key);
    const papers = this.earlierReports(key).filter(({ system }) => !project?.evacuation_uploads?.[system]?.id);
    const pictures = this.picturesOf(key).filter(({ sent }) => !sent?.id && !sent?.dismissed);
    return [
      ...(project && reportOf(project) && !project.zephlon_evacuation_s3_id ? [key] : []),
      ...papers.map(({ system }) => system),
      ...pictures.map(({ file }) => file),
    ];
  }

  /** The systems that a project had before, and its present one. */
  private systemsOf(key: string): string[] {
    const project = this.vars.projectOf(key);
    return [...earlierSystems(this.vars, project), project?.equipmentKey ?? ''];
  }

  /** An earlier customer of the quick tests has no project: what was done for him is noted in his system's record. */
  private recordOf(key: string): ProjectRecord | undefined {
    return this.vars.projects[key] ?? this.vars.equipment[key]?.quick_tests;
  }

  private picturesOf(project: string): Picture[] {
    const known = new Set<string>();
    return this.systemsOf(project).flatMap((system) => {
      // An earlier system's record may name the same paper.
      const pictures = this.picturesIn(project, system).filter(({ file }) => !known.has(file));
      for (const { file } of pictures) known.add(file);
      return pictures;
    });
  }

  /** The photos that sections list, and those that only stand under their tags. */
  private picturesIn(project: string, system: string): Picture[] {
    const equipment = this.vars.equipment[system];
    const sections = Object.values(equipment?.photos ?? {});
    const listed = sections.flatMap(({ name, photos }) =>
      photos.flatMap((photo): Picture | [] => {
        const { file_name: file, tag, section } = photo;
        const send = () => this.photo(project, photo, undefined, equipment);
        return file ? { file, system, name: tag === section ? name : captionOfTag(tag), sent: photo, send } : [];
      }),
    );
    const files = new Set(listed.map(({ file }) => file));
    const record = this.vars.projects[project];
    const about =
      record && system !== record.equipmentKey ? { sarnell: record.work_on_systems?.[system]?.sarnell } : record;
    const single = taggedFiles(about, equipment).filter(({ file }) => !files.has(file));
    return [
      ...listed,
      ...single.map(({ tag, file }) => ({
        file,
        system,
        name: captionOfTag(tag),
        sent: equipment?.photos_sent?.[file],
        send: () => this.singlePhoto(project, tag, file, system),
      })),
    ];
  }

  /** Sends what has not arrived yet. Silent: `haveArrived` tells how it went. */
  async sendRest(project: string, signIn?: string | null): Promise<void> {
    for (const send of [
      () => this.evacuationReport(project),
      ...this.earlierReports(project).map(({ send }) => send),
      ...this.picturesOf(project).map((picture) => picture.send),
    ])
      try {
        await this.cloud.requireSameSignIn(signIn);
        await send();
      } catch (error) {
        console.warn('Sending a file:', String(error));
        if (error instanceof SignInExpired || (error instanceof WebError && error.status === 0)) return;
      }
  }

  /**
   * Deletes photos that the cloud has also filed with another customer, to whom their test had been ascribed. False if
   * one of them is still there.
   */
  async removeMisfiled(project: string, signIn?: string | null): Promise<boolean> {
    const system = this.vars.equipmentOf(project);
    const photos = listedIn(system).filter((photo) => photo.id || !isRetaken(system, photo));
    // A photo that was moved while it was being sent may still be the customer's only one. If the file of one is lost,
    // it may be the last one at all, unless it was taken again.
    const isUsed = (misfiled: number): boolean =>
      [...photos, ...Object.values(system?.photos_sent ?? {})].some(
        ({ dismissed, id }) => id === misfiled || (dismissed && !id),
      );
    for (const id of system?.photos_misfiled ?? []) {
      try {
        await this.cloud.requireSameSignIn(signIn);
        if (!isUsed(id)) await this.uploads.deleteImage(id);
      } catch (error) {
        // With 404, the cloud doesn't know it any more.
        if (!(error instanceof WebError && error.status === 404)) return false;
      }
      system!.photos_misfiled = system!.photos_misfiled?.filter((other) => other !== id);
    }
    if (system && !system.photos_misfiled?.length) delete system.photos_misfiled;
    return true;
  }

  /**
   * Photos whose files are gone from this phone can never be sent: the user hears which, and may give them up. True as
   * long as he doesn't.
   */
  async offerToDismiss(project: string): Promise<boolean> {
    const lost = this.picturesOf(project).filter(
      ({ file, sent }) => !sent?.id && !sent?.dismissed && this.unreadable.has(file),
    );
    if (!lost.length || !(await this.cloud.askToDismiss(lost.map(({ name }) => name)))) return lost.length > 0;
    for (const { file, system } of lost) this.noteOf(system, file).dismissed = true;
    await this.vars.storeProjectStructure();
    return false;
  }

  /**
   * `holder`: the system that listed the photo when it was to be sent. The project may have turned to another one
   * since.
   */
  private async photo(project: string, photo: Photo, picture?: string, holder?: EquipmentRecord): Promise<void> {
    const { file_name, section, tag } = photo;
    if (photo.id || !file_name) return;
    const systems = this.systemsOf(project).map((key) => this.vars.equipment[key]);
    const record = systems.find((one) => listedIn(one).some((listed) => listed.file_name === file_name)) ?? holder;
    const data = async (): Promise<string> => picture || this.read(file_name, section);
    // A section's own photos bear its tag; those of machines say what they show.
    const ofMachine = tag !== section;
    await this.once(photo, () =>
      this.send(photo, { kind: 'images', data, label: ofMachine ? tag : undefined }, (upload) => {
        const owner = this.ownerOf(project, file_name);
        if (!ofMachine) return this.uploads.toCustomer(owner, upload);
        return this.uploads.toEquipment(owner, upload, owner === project ? record : undefined);
      }).finally(() => record && this.noteIfGone(project, record, photo)),
    );
  }

  /** The photo may have been deleted, retaken or given to another system while it was on its way. */
  private noteIfGone(project: string, system: EquipmentRecord, photo: Photo): void {
    const systems = [system, ...this.systemsOf(project).map((key) => this.vars.equipment[key])];
    if (systems.some((one) => listedIn(one).includes(photo))) return;
    noteGone(system, photo);
    if (isOfQuickTests(project)) this.noteMoved(photo);
    void this.vars.storeProjectStructure();
  }

  /** If another customer or a new project has the photo by now, it is sent there anew, and deleted here. */
  private noteMoved({ file_name = '', id }: Photo): void {
    const { activeProject = '', projects } = this.vars;
    const isOwner = (key: string): boolean => hasPhoto(this.vars.equipmentOf(key), file_name);
    const owner = [this.findOwner(STAGING, isOwner), activeProject].find(isOwner);
    if (!owner) return;
    noteMisfiled(this.vars.equipmentOf(owner)!, new Map([[file_name, id]]));
    if (isOfQuickTests(owner)) noteUnsent(projects[STAGING], owner);
  }

  /**
   * Sends a photo to the customer. It belongs to this visit alone, while a system's photos are shown at every later
   * visit.
   */
  private async singlePhoto(project: string, tag: string, file: string, system: string): Promise<void> {
    const sent = this.noteOf(system, file);
    if (sent.id) return;
    const waiting: Waiting = { kind: 'images', data: () => this.read(file, tag), label: tag };
    await this.once(sent, () =>
      this.send(sent, waiting, (upload) => this.uploads.toCustomer(this.ownerOf(project, file), upload)),
    );
  }

  /** The customer whose photo it is: the quick tests may have turned to the next one since it was taken. */
  private ownerOf(project: string, file: string): string {
    return this.findOwner(project, (key) => hasPhoto(this.vars.equipmentOf(key), file));
  }

  private findOwner(project: string, isOwner: (key: string) => boolean): string {
    const unsent = project === STAGING ? this.vars.projects[STAGING].quick_tests_unsent : [];
    return unsent?.find(isOwner) ?? project;
  }

  /** The note of how far a photo has been sent. */
  private noteOf(system: string, file: string): FileSent {
    const equipment = this.vars.equipment[system] ?? {};
    return (
      listedIn(equipment).find((photo) => photo.file_name === file) ?? ((equipment.photos_sent ??= {})[file] ??= {})
    );
  }

  private async read(file: string, section: string): Promise<string> {
    const { base64 } = await this.photos().getBase64(file, section);
    if (base64) this.unreadable.delete(file);
    else this.unreadable.add(file);
    return base64;
  }

  private async evacuationReport(key: string): Promise<void> {
    const before = this.recordOf(key);
    const data = before && reportOf(before);
    if (!data || before.zephlon_evacuation_s3_id) return;
    const sent = (before.evacuation_upload ??= {});
    const isHolder = (one: string) => this.recordOf(one)?.evacuation_upload === sent;
    const holder = () => this.findOwner(key, isHolder);
    await this.once(sent, async () => {
      await this.send(sent, { kind: 'zv_files', data }, (upload) => this.uploads.toCustomer(holder(), upload));
      const project = this.recordOf(holder());
      // A newer report has taken its place meanwhile.
      if (project?.evacuation_upload !== sent) return;
      project.zephlon_evacuation_s3_id = sent.id;
      await this.vars.storeProjectStructure();
    });
  }

  /** The vacuum gauge's reports on the systems that the project had before. */
  private earlierReports(key: string): { system: string; send: () => Promise<void> }[] {
    const project = this.vars.projects[key];
    return earlierSystems(this.vars, project).flatMap((system) => {
      const data = reportOf({ ...project.work_on_systems?.[system], specialProjectType: project.specialProjectType });
      const send = async (): Promise<void> => {
        const sent = ((project.evacuation_uploads ??= {})[system] ??= {});
        if (sent.id || !data) return;
        await this.once(sent, () =>
          this.send(sent, { kind: 'zv_files', data }, (upload) => this.uploads.toCustomer(key, upload)),
        );
      };
      return data ? { system, send } : [];
    });
  }

  /** If the file is on its way already, waits for that attempt. */
  private once(sent: FileSent, work: () => Promise<void>): Promise<void> {
    const before = this.underWay.get(sent);
    if (before) return before;
    const going = work().finally(() => this.underWay.delete(sent));
    this.underWay.set(sent, going);
    return going;
  }

  private async send(sent: FileSent, waiting: Waiting, start: (upload: Upload) => Promise<number>): Promise<void> {
    const stored = (id?: number): Promise<boolean> => {
      sent.stored_id = id;
      return this.vars.storeProjectStructure();
    };
    if (sent.stored_id) sent.id = await this.finish(sent.stored_id, waiting);
    if (!sent.id) {
      const data = typeof waiting.data === 'string' ? waiting.data : await waiting.data();
      if (!data) return;
      sent.id = await start({ ...waiting, data, stored: (id) => void stored(id) });
    }
    await stored(undefined);
  }

  /**
   * The storage has the file, but the cloud wasn't told: this tells it, without the file, since on the phone another
   * photo may have taken its place. Undefined when the cloud does not know the file any more.
   */
  private async finish(id: number, { kind, label }: Waiting): Promise<number | undefined> {
    try {
      return await this.uploads.setUploaded(kind, kind === 'images' ? 'image/jpeg' : 'application/pdf', id, label);
    } catch (error) {
      if (typeof error === 'string') return undefined;
      throw error;
    }
  }
}

const reportOf = ({ specialProjectType, sarnell, evacuation_pdf }: ProjectRecord): string | undefined =>
  isPartnerType(specialProjectType) ? sarnell?.evacuation_pdf : evacuation_pdf;
