import type { Purpose } from '../../platform/camera/camera';
import { listPhoto, type ListingNeeds } from './list-photo';
import { COMPANY_LOGO, type PhotoPurpose, type ReducedPhoto } from './photo-manager';

interface Needs extends ListingNeeds {
  /** Brings the company's logo to the cloud. */
  replaceLogo(logo: ReducedPhoto): Promise<void>;
}

/** Puts a photo that came after the app had been ended where it was meant to go, as if nothing had come between. */
export async function takeLatePhoto(needs: Needs, address: string, purpose: Purpose): Promise<void> {
  const { tag, projectKey, apart, section } = purpose as Partial<PhotoPurpose>;
  // After a start, photos are read back last.
  await needs.vars.recordKeeper.records.complete;
  const taken = address && tag && (await needs.photos.keep(address, tag, projectKey, apart));
  if (!taken) return;
  needs.photos.presentToast('Your last photo has been saved.');
  if (tag === COMPANY_LOGO) await needs.replaceLogo(taken);
  else if (projectKey && section) await listPhoto(needs, section, projectKey, taken);
}
