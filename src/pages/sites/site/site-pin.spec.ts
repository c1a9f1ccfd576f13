/*
 * Tests how a moved pin changes its site, and what pin a site is given. The first test depends on
 * the order of its calls, since `PinMoves` remembers the address between them; the second only
 * compares results.
 */
import { expect, it } from 'vitest';
import type { SiteRecord } from '../../../providers/global-vars/records';
import { PinMoves, sitePin } from './site-pin';

it('takes the address at the pin, unless one was typed before it came', () => {
  const found = { hasValue: true, address: '7 Lake Road', city: 'Jackson', state: 'MS', zip: '39201' } as const;
  const move = { id: 's', lat: 32, lng: -90 };
  const site: SiteRecord = { location: { address: '' } };
  const moves = new PinMoves();
  // The half without an address notes the site's address text. The next call finds it unchanged
  // and so takes 7 Lake Road.
  moves.take(site, { ...move, address: '' });
  moves.take(site, { ...move, address: found });
  expect(site).toMatchObject({ latitude: 32, location: { address: '7 Lake Road', zip: '39201', country: 'USA' } });
  // A second move, to latitude 33. The address changes between its two halves, so the new latitude
  // is kept but the found address is not taken.
  moves.take(site, { ...move, lat: 33, address: '' });
  site.location!.address = '12 Elm Street';
  moves.take(site, { ...move, lat: 33, address: found });
  expect(site).toMatchObject({ latitude: 33, location: { address: '12 Elm Street' } });
});

it('the pin stands where the site is, else where the phone is, and says what is known', () => {
  const location = { address: '7 Lake Road', city: 'Jackson', state: 'MS', zip: '39201' };
  const here = { latitude: 1, longitude: 2 };
  const placed = { site_name: 'Okafor', location, latitude: 32, longitude: -90 };
  expect(sitePin('s', placed, here, false)).toMatchObject({
    id: 's',
    latitude: 32,
    longitude: -90,
    toolTipHeader: 'Okafor',
    infoText: '7 Lake Road,\n Jackson, MS 39201',
    collectAddressOnLoad: true,
  });
  // With neither coordinates nor `known`, the pin falls back to `here` and no address is looked
  // up.
  expect(sitePin('s', { site_name: 'Okafor' }, here, false)).toMatchObject({
    latitude: 1,
    longitude: 2,
    toolTipHeader: 'Drag to site location',
    infoText: '',
    collectAddressOnLoad: false,
  });
});
