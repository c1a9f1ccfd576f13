/*
 * Turns the saved devices into the rows of the toolbox and, in the same pass, prepares the
 * drivers' entries for saved probes. The device's type picks the path: Testo probes and
 * first-generation Sporlan sensors share one row per kind and are seeded into their driver, while
 * other devices pass through unchanged. Mapping, zero, offset and label are read from the driver
 * just once, at seeding, so its stored settings must be in place by then.
 */
import type { ConnectingFamily, ProbeStatus } from './driver';
import type { SavedDevice } from './saved-device';

const TESTO_ROW: SavedDevice = {
  name: 'Testo Smart Probes',
  model: 'Bluetooth Tool Kit',
  type: 'Testo Smart Probes',
  src: 'assets/img/testo_logo.png',
};
const SPORLAN_LEGACY_ROW: SavedDevice = {
  name: 'Parker Sporlan (Gen 1)',
  model: 'SMART Service Tool Kit',
  type: 'SMART Service Tool Kit',
  src: 'assets/img/sporlan_legacy_logo.png',
};

/**
 * What a model fixes in its entry; `corrected` tells which stored correction the entry gets, if
 * any.
 */
interface ProbeModel {
  type: string;
  model: string;
  unit: string;
  dec: string;
  unit2?: string;
  corrected?: 'zero' | 'offset';
}

/**
 * Keyed by the saved model, whereas the Sporlan sensors below are keyed by the saved type.
 */
const TESTO_MODELS = new Map<string, ProbeModel>([
  ['905i', { type: 'Air Temperature', model: '905i', unit: 'F', dec: '1' }],
  ['510i', { type: 'Manometer', model: '510i', unit: 'inH2O', dec: '3', corrected: 'zero' }],
  ['605i', { type: 'Hygrometer', model: '605i', unit: 'F', dec: '1', unit2: 'RH%' }],
  ['115i', { type: 'Line Temperature', model: '115i', unit: 'F', dec: '1', corrected: 'offset' }],
  ['549i', { type: 'Pressure', model: '549i', unit: 'psig', dec: '1', corrected: 'zero' }],
]);

const SPORLAN_LEGACY_MODELS = new Map<string, ProbeModel>([
  ['Temp Sensor', { type: 'Temp Sensor', model: '953499', unit: 'F', dec: '1', corrected: 'offset' }],
  ['Low Pressure Sensor', { type: 'Low Pressure Sensor', model: '953501', unit: 'psig', dec: '1', corrected: 'zero' }],
  [
    'High Pressure Sensor',
    { type: 'High Pressure Sensor', model: '953502', unit: 'psig', dec: '1', corrected: 'zero' },
  ],
]);

/** Gives a driver an entry for a saved probe that it lacks. */
function seed(
  driver: ConnectingFamily,
  serial: string,
  device: SavedDevice,
  known: ProbeModel | undefined,
  others: Partial<ProbeStatus>,
): void {
  // An entry that exists may already hold readings, so folding again leaves it alone.
  if (Object.hasOwn(driver.probes_active, serial)) return;
  // Spreading `false` adds nothing: a model without a correction gets neither `zero` nor `offset`.
  // An unknown model keeps its saved name, with type, unit and digits null.
  driver.probes_active[serial] = {
    id: device.id,
    serial,
    type: known?.type ?? null,
    model: known?.model ?? device.model ?? null,
    mapping: driver.getMapping(serial),
    value: null,
    unit: known?.unit ?? null,
    dec: known?.dec ?? null,
    last_measured: Date.now(),
    activity: 3,
    ...(known?.corrected === 'zero' && { zero: driver.getZeroing(serial) }),
    ...(known?.corrected === 'offset' && { offset: driver.getOffset(serial) }),
    ...others,
  };
}

/**
 * The toolbox as shown: all Testo probes in one row, all first-generation Sporlan sensors in another, each where the
 * first of its kind stands. Gives the two drivers an entry for each of their saved probes that they lack.
 */
export function foldToolbox(
  saved: readonly SavedDevice[],
  { testo, sporlan_legacy }: { testo?: ConnectingFamily; sporlan_legacy?: ConnectingFamily },
): SavedDevice[] {
  const rows: SavedDevice[] = [];
  const addOnce = (row: SavedDevice): void => {
    // Compares by identity, which works because the rows are shared constants; a fresh object per
    // probe would add a row each time.
    if (!rows.includes(row)) rows.push(row);
  };
  for (const device of saved) {
    const sensor = SPORLAN_LEGACY_MODELS.get(device.type ?? '');
    if (device.type?.startsWith('Testo')) {
      addOnce(TESTO_ROW);
      // The serial is the part behind the colon, "123" in "SN:123". Without a colon the row still
      // shows, but no entry is made.
      const serial = device.serial?.split(':')[1];
      const known = TESTO_MODELS.get(device.model ?? '');
      if (testo && serial) seed(testo, serial, device, known, { value2: null, unit2: known?.unit2 ?? null });
    } else if (sensor) {
      addOnce(SPORLAN_LEGACY_ROW);
      const { id } = device;
      // These sensors go by their Bluetooth identifier, which serves as the serial too.
      if (sporlan_legacy && id) seed(sporlan_legacy, id, device, sensor, { label: sporlan_legacy.getLabel(id) });
    } else rows.push(device);
  }
  return rows;
}
