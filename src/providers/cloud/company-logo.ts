import { COMPANY_LOGO, type PhotoManager, type ReducedPhoto } from '../photos/photo-manager';
import type { FileUploads } from './files/file-uploads';
import type { CloudServices, CloudTransport } from './transport';

/** The store's key of a logo's file that was chosen here and has not reached the cloud. */
export const UNSENT_LOGO = 'company_logo_unsent';

/** Sends the company's logo to the cloud. Until a new one has arrived there, the cloud's old one isn't shown. */
export class CompanyLogo {
  private latest: Promise<void> = Promise.resolve();
  /** Whether the cloud's logo was lost on its way here. */
  isLost = false;

  constructor(
    private readonly cloud: CloudTransport,
    private readonly uploads: FileUploads,
    private readonly services: Pick<CloudServices, 'store' | 'vars'>,
    private readonly photos: () => Pick<PhotoManager, 'getBase64'>,
  ) {}

  /** Puts the logo that has just been chosen in the place of the old one. Without one, the cloud keeps what it has. */
  async replace(chosen: Pick<ReducedPhoto, 'fileName'> | undefined | false): Promise<void> {
    if (!chosen) return;
    await this.services.store.set(UNSENT_LOGO, chosen.fileName).catch(warn);
    await this.inTurn(() => this.cloud.watched(() => this.send()));
  }

  /** Sends a logo that couldn't be sent before. Silent: nobody waits for it. */
  sendRest(): Promise<void> {
    return this.inTurn(() => this.send());
  }

  unsent(): Promise<string | null> {
    return this.services.store.get<string>(UNSENT_LOGO).catch(() => null);
  }

  private async send(): Promise<void> {
    const { store, vars } = this.services;
    const signIn = await this.cloud.currentSignIn();
    const fileName = await this.unsent();
    if (!fileName) return;
    const { base64: data } = await this.photos().getBase64(fileName, COMPANY_LOGO);
    if (data) {
      const old = new Set([await this.idInCloud(), vars.photo_company_logo_id]);
      await this.cloud.requireSameSignIn(signIn);
      const user = vars.username;
      for (const id of old) if (id) this.uploads.deleteImage(id).catch(() => undefined);
      const id = await this.uploads.toCompany({ kind: 'images', data }, signIn);
      // The next user may work for another company.
      if (user !== vars.username) return;
      vars.photo_company_logo_id = id;
    }
    // Another logo may have been chosen meanwhile.
    if ((await this.unsent()) === fileName) await store.remove(UNSENT_LOGO);
  }

  /**
   * The logo that the cloud has. The app may not have heard of it: it was started without a network, or a colleague has
   * sent one since. Beside an older logo, a new one is never shown.
   */
  private async idInCloud(): Promise<number | undefined> {
    const { zv_company } = await this.cloud.askWhoAmI('?s_profile_image=true');
    return zv_company?.images?.[0]?.id;
  }

  /** Sends one logo after another, or the older of two could stay in the cloud. */
  private inTurn(work: () => Promise<void>): Promise<void> {
    return (this.latest = this.latest.then(work).catch(warn));
  }
}

const warn = (error: unknown): void => console.warn('Company logo:', String(error));
