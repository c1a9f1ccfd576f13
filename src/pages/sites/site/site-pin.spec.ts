import { expect, it } from 'vitest';
import type { SiteRecord } from '../../../providers/global-vars/records';
import { PinMoves } from './site-pin';

it('takes the address at the pin, unless one was typed before it came', () => {
  const found = { hasValue: true, address: '7 Lake Road', city: 'Jackson', state: 'MS', zip: '39201' } as const;
  const move = { id: 's', lat: 32, lng: -90 };
  const site: SiteRecord = { location: { address: '' } };
  const moves = new PinMoves();
  moves.take(site, { ...move, address: '' });
  moves.take(site, { ...move, address: found });
  expect(site).toMatchObject({ latitude: 32, location: { address: '7 Lake Road', zip: '39201', country: 'USA' } });
  moves.take(site, { ...move, lat: 33, address: '' });
  site.location!.address = '12 Elm Street';
  moves.take(site, { ...move, lat: 33, address: found });
  expect(site).toMatchObject({ latitude: 33, location: { address: '12 Elm Street' } });
});
