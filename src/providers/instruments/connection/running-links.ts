import type { BleCentral } from '../../../platform/ble-central';
import type { Power } from '../../../platform/power';
import { forwarded } from './noticed-links';

/** The links of those instruments with which the app goes on measuring while another app shows. */
export const runningLinks = (ble: BleCentral, power: Pick<Power, 'keepRunning'>): BleCentral => ({
  ...forwarded(ble),
  connect: async (id, onLost) => {
    const instrument = await ble.connect(id, onLost);
    power.keepRunning().catch((error: unknown) => console.info('The app rests while another one shows', error));
    return instrument;
  },
});
