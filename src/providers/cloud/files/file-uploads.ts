import type { CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { CustomerRecord, EquipmentRecord, SiteRecord } from '../../global-vars/records';
import { reasonNotToSend } from '../ownership';
import type { CloudServices, CloudTransport } from '../transport';
import { mimeTypeOf, storageRequest, type FileKind, type UploadForm } from './storage-form';

/** One file on its way up. */
export interface Upload {
  kind: FileKind;
  /** A data URL, or plain Base64 of a PDF. */
  data: string;
  label?: string;
  /** Hears the file's number once the storage has it: from then on only `setUploaded` is missing. */
  stored?(id: number): void;
}

/** ms */
const BEFORE_UPLOAD = 1000;

/** Sends files in three moves: a form from the cloud, the file to where the form says, and the word that it is there. */
export class FileUploads {
  constructor(
    private readonly cloud: CloudTransport,
    private readonly services: CloudServices,
    /** Syncs a project, by which its records get their numbers in the cloud. */
    private readonly sync: (project: string) => Promise<unknown>,
  ) {}

  private get vars(): GlobalVars {
    return this.services.vars;
  }

  async toCustomer(project: string, upload: Upload): Promise<number> {
    const signIn = await this.cloud.currentSignIn();
    const site = this.vars.siteOf(project);
    const [customer] = await this.idsOf(project, () => [site?.customer]);
    return this.upload(`customers/${customer}/${upload.kind}`, upload, signIn);
  }

  /** `system`: the present one of the project, unless given. */
  async toEquipment(project: string, upload: Upload, system?: EquipmentRecord): Promise<number> {
    const signIn = await this.cloud.currentSignIn();
    // The quick tests may turn to another customer before the cloud knows this one.
    const owners = [this.vars.siteOf(project), system ?? this.vars.equipmentOf(project)];
    const [site, equipment] = await this.idsOf(project, () => owners);
    return this.upload(`sites/${site}/equipment/${equipment}/images`, upload, signIn);
  }

  /** `signIn`: whose logo it is, since the next user may work for another company. */
  async toCompany(upload: Upload, signIn?: string | null): Promise<number> {
    const company = this.vars.profile.zv_company?.id;
    if (!company) throw new Error('The user belongs to no company');
    return this.upload(`companies/${company}/images`, upload, signIn ?? (await this.cloud.currentSignIn()));
  }

  /** The cloud's numbers of a project's records. Where one is missing, the project is synced first. */
  private async idsOf(project: string, records: () => Owner[]): Promise<CloudId[]> {
    const reason = await reasonNotToSend(this.cloud, this.vars, project);
    if (reason) throw new Error(reason[0]);
    if (!records().every((record) => record?.cloud_id)) await this.sync(project);
    return records().map(idOf);
  }

  private async upload(path: string, { kind, data, label, stored }: Upload, signIn: string | null): Promise<number> {
    await this.cloud.requireSameSignIn(signIn);
    const { data: form } = await this.cloud.apiCallPOST<UploadForm>(`/api/dt/${path}`, {});
    const record = kind === 'images' ? form?.image : form?.zv_file;
    if (!form || !record) throw new Error('The cloud made no record for the file');
    // The storage service does not know a new form at once.
    await new Promise((resolve) => setTimeout(resolve, BEFORE_UPLOAD));
    const { text } = await this.services.web.send(storageRequest(data, form));
    // The log-in page of a Wi-Fi network, which lets nothing through.
    if (/^\s*<(!doctype|html)/i.test(text)) throw new Error('The storage service did not answer');
    stored?.(record.id);
    await this.cloud.requireSameSignIn(signIn);
    return this.setUploaded(kind, mimeTypeOf(data), record.id, label);
  }

  async setUploaded(kind: FileKind, mimeType: string, id: number, label = ''): Promise<number> {
    const { data } = await this.cloud.apiCallPOST<{ id?: number }>(`/api/dt/${kind}/${id}/set_uploaded`, {
      s_mime_type: mimeType,
      s_label: label,
    });
    if (!data?.id) throw new Error('The cloud gave no id');
    return data.id;
  }

  async deleteImage(id: number): Promise<true> {
    await this.cloud.send('DELETE', `/api/dt/images/${id}`);
    return true;
  }
}

type Owner = CustomerRecord | SiteRecord | EquipmentRecord | undefined;

function idOf(record: Owner): CloudId {
  if (!record?.cloud_id) throw new Error('The cloud does not know the record');
  return record.cloud_id;
}
