import type { GlobalVars } from '../global-vars/global-vars';
import type { CloudDataCallsProvider } from './cloud-data-calls';

/** Puts a new company logo in the place of the old one. Without a picture the cloud keeps what it has. */
export async function replaceCompanyLogo(
  cloud: Pick<CloudDataCallsProvider, 'deleteImage' | 'createTmpForCompanyLogo'>,
  vars: Pick<GlobalVars, 'photo_company_logo_id'>,
  picture: { base64: string } | undefined | false,
): Promise<void> {
  if (!picture) return;
  if (vars.photo_company_logo_id) cloud.deleteImage(vars.photo_company_logo_id).catch(() => undefined);
  try {
    vars.photo_company_logo_id = await cloud.createTmpForCompanyLogo(picture.base64);
  } catch (error) {
    console.warn('Company logo:', String(error));
  }
}
