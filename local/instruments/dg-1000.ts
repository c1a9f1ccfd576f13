/*
 * Simulates a manometer that can be read and that also sends its values by itself. The keys change
 * either the leakage or the mode kept in settings. Reading and notifying both draw on that one
 * record, so a pressed key shows in whichever the app uses next.
 */
import type { Uuid } from '../../src/platform/ble-central';
import type { AirConditioner } from './air-conditioner';
import type { Instrument } from './bluetooth-world';

const MEASUREMENT = '91cc1160-4074-4808-b8f9-8b536c81cb7d';
const CHANNEL_B_MODE = 'a3d42a7f-187e-47bf-b98f-82f62e4f0321';
const FLOW_DEVICE = 'd8996d2f-0046-4263-98c4-fa2d311dc3df';
const FLOW_DEVICE_CONFIG = '6dbe3b2c-e3a3-4fc7-a222-9ede78e079d7';
const NSOP = 'f8e09cf6-571d-4887-ab4f-468cabeeb0b1';

/** Numbers, each behind one byte that says nothing to the app. */
function numbers(...values: number[]): Uint8Array {
  // Five bytes for each value: for 25 and 412 the little-endian floats start at bytes 1 and 6, and
  // bytes 0 and 5 stay zero.
  const bytes = new Uint8Array(5 * values.length);
  values.forEach((value, place) => new DataView(bytes.buffer).setFloat32(5 * place + 1, value, true));
  return bytes;
}

/** A manometer that measures the airflow at 25 Pa of a leaking duct, until the ducts are sealed. */
export function dg1000({ places }: AirConditioner): Instrument {
  let leakage = 412;
  const mode = (code: number) => (): void => void (settings[CHANNEL_B_MODE] = Uint8Array.of(code));
  const nsop = numbers(42.5);
  nsop[0] = 1;
  const settings: Record<Uuid, Uint8Array> = {
    [CHANNEL_B_MODE]: Uint8Array.of(2),
    [FLOW_DEVICE]: Uint8Array.of(3),
    [FLOW_DEVICE_CONFIG]: Uint8Array.of(1),
    [NSOP]: nsop,
  };
  return {
    id: 'DG-1000',
    name: 'TEC DG-1000',
    uuids: ['3c24a00d-8bf2-4792-bbba-6871185f02a5'],
    keys: {
      'Leaking ducts': () => void (leakage = 412),
      'Sealed ducts': () => void (leakage = 118),
      'Flow@25': mode(2),
      Flow: mode(1),
    },
    onRead: (characteristic) => settings[characteristic] ?? new Uint8Array(),
    notify: (send) => {
      // Pressure and flow both sink to 0 once the manometer is taken off. With its time constant
      // of 0.3 s and a pace of 1, a flow of 412 still shows as about 152 after 0.3 s.
      const values = [25, leakage].map((value) =>
        places.shown('Manometer', (place) => (place === 'in place' ? value : 0)),
      );
      send(MEASUREMENT, numbers(...values));
      for (const [characteristic, value] of Object.entries(settings)) send(characteristic, value);
    },
  };
}
