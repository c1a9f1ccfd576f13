/*
 * Turns a scan result into the toolbox entry that is saved for it. The kind of the scan step, not
 * the advertised name, selects the entry: two kinds build theirs from the name, the others take a
 * fixed look from a table, with a fallback for kinds that it lacks. The resulting type matters
 * later, because drivers are chosen by it.
 */
import type { SavedDevice } from './saved-device';

/** What a scan step looks for: a service, or a family's tag. */
export const KIND = {
  dezorad550: 'ffb0',
  testo: 'fff0',
  dezorad510: '1000eee0-0a12-8b1d-4acc-e552a12edf15',
  dg1000: '3c24a00d-8bf2-4792-bbba-6871185f02a5',
  caldrix: '7c8208b2-94de-11e5-8994-feff819cdc9f',
  zephlon: '4fb69667-eb9c-4739-92e2-6908642b1cd0',
  fieldpiece: 'fieldpiece',
  uei: 'uei',
  sporlanPro: 'sporlan_pro',
  sporlanLegacy: 'sporlan_legacy',
  velnor: 'velnor',
} as const;

/** The names under which first-generation Sporlan sensors advertise. */
export const SPORLAN_LEGACY_NAMES = ['Temp Sensor', 'Low Pressure Sensor', 'High Pressure Sensor'];

/** Parts of the names of paired manifold hubs and receivers. */
export const HUB_NAME = /vN|Vn|tK|Tn/;

/** What a find tells of itself. */
export interface Find {
  id: string;
  name?: string;
  rssi?: number;
  address?: string;
}

interface Look {
  /** The fixed name, or the one of a device without a name. */
  name: string;
  /**
   * An advertised name replaces the fixed one when this is set.
   */
  keepsName?: boolean;
  type: string;
  model: string;
  src: string;
}

const gauge = (name: string): Look => ({
  name,
  keepsName: true,
  type: name,
  model: name,
  src: 'assets/img/zephlon+pro.jpg',
});

/**
 * Keyed by the kind of the scan step; three gauges appear by service alone. The two kinds that
 * `recognise` handles before the lookup have no entry. Each `type` must agree with what `toolKind`
 * or `toolFamily` matches, or a saved tool finds no driver.
 */
const LOOKS = new Map<string, Look>([
  [
    KIND.fieldpiece,
    {
      name: 'Fieldpiece Job LinkⓇ Probes',
      type: 'Fieldpiece Job Link Probes',
      model: 'Bluetooth Tool Kit',
      src: 'assets/img/fp.png',
    },
  ],
  [KIND.uei, { name: 'UEi HUB', type: 'UEi HUB', model: 'Bluetooth Tool Kit', src: 'assets/img/uei-hub.png' }],
  [
    KIND.sporlanPro,
    {
      name: 'Parker Sporlan Pro/R Probes',
      type: 'SMART Pro/R Service Tools',
      model: 'SMART Pro/R Service Tools',
      src: 'assets/img/sporlan_pro_logo.png',
    },
  ],
  [
    KIND.dezorad510,
    {
      name: 'Dezorad iDVM510',
      keepsName: true,
      type: 'Dezorad iDVM510',
      model: 'iDVM510',
      src: 'assets/img/idvm-510.png',
    },
  ],
  [
    KIND.dezorad550,
    {
      name: 'Dezorad iDVM550',
      keepsName: true,
      type: 'Dezorad iDVM550',
      model: 'iDVM550',
      src: 'assets/img/idvm-550.png',
    },
  ],
  [
    KIND.caldrix,
    { name: 'Caldrix', type: 'Caldrix Combustion Analyzer', model: 'Caldrix', src: 'assets/img/caldrix.png' },
  ],
  [KIND.zephlon, gauge('Zephlon+ Professional')],
  ['3b8db1dc-0d7d-4957-9a9c-9c0539e5ce1b', gauge('Zephlon+ Pro')],
  ['4528c06c-7ff2-4e67-beb4-9b6372ca5b22', gauge('Zephlon+ LTE')],
  ['18b72106-90ee-47d4-b00b-2a654f6f7d6a', gauge('Zephlon+ Micro')],
  [
    KIND.dg1000,
    { name: 'TEC DG-1000', keepsName: true, type: 'DG-1000', model: 'DG-1000', src: 'assets/img/dg-1000.png' },
  ],
  [
    KIND.velnor,
    { name: 'Velnor', keepsName: true, type: 'Velnor', model: 'Velnor', src: 'assets/img/velnor_logo.png' },
  ],
]);

const UNKNOWN: Look = {
  name: 'Bluetooth Device',
  keepsName: true,
  type: 'Unknown',
  model: 'X',
  src: 'assets/img/velnor_logo.png',
};

/** The toolbox entry that a find becomes when the user saves it. */
export function recognise({ id, name, rssi, address }: Find, kind: string): SavedDevice {
  // Absent values leave no key at all instead of an undefined one, while an rssi of 0 is kept.
  const found: SavedDevice = { id, ...(rssi !== undefined && { rssi }), ...(address !== undefined && { address }) };
  if (kind === KIND.testo) {
    // "T549i SN:12345678"
    const [model = '', serial] = (name ?? '').split(' ');
    // Drops the leading letter: "T549i" gives "549i", and the second word, "SN:12345678", becomes
    // the serial as it stands.
    const number = model.slice(1);
    return {
      ...found,
      name: `Testo ${number}`,
      type: 'Testo Smart Probes',
      model: number,
      src: 'assets/img/testo_logo.png',
      ...(serial && { serial }),
    };
  }
  // The advertised name becomes the type too, which is how the folded row recognises the sensors
  // it holds.
  if (kind === KIND.sporlanLegacy)
    return {
      ...found,
      name,
      type: name,
      model: 'SMART Service Tool Kit',
      src: 'assets/img/sporlan_legacy_logo.png',
      serial: id,
    };
  // Taking `keepsName` out here keeps it from being stored with the device.
  const { keepsName, ...look } = LOOKS.get(kind) ?? UNKNOWN;
  // The analyzer keeps its name only if that contains the maker's, in upper or lower case.
  const own = keepsName || (kind === KIND.caldrix && /caldrix/i.test(name ?? ''));
  // `name` comes last to override the one in `look`; a missing or empty name falls back to the
  // fixed one.
  return { ...found, ...look, name: (own && name) || look.name };
}
