import type { SiteLocation } from '../global-vars/records';

/** A site's address in one line; a part that is not set leaves its place between the commas empty. */
export function addressText(location: SiteLocation | null | undefined): string {
  const { address, address2, city, state, zip } = location ?? {};
  if (![address, address2, city, state, zip].some(Boolean)) return 'No Address';
  const street = address2 ? `${address || ''} ${address2}` : address;
  return [street, city, state, zip].map((part) => part || '').join(', ');
}
