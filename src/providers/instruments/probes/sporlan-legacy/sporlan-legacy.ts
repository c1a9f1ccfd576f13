/*
 * Describes the first-generation sensors to the toolbox, the scan and the probe list. The
 * advertised name serves as the sensor's type and the device identifier as its serial, so the same
 * names key the model data, the possible slots and the panel's lists. A saved device is turned
 * back into a probe through that type, and later advertisements are matched to known probes by
 * identifier.
 */
import type { ConnectingFamily } from '../../connection/driver';
import { LINE_SLOTS } from '../connected-probe-driver';
import { places, type ConnectingMaker, type SavedProbe } from '../probe-maker';
import { SporlanLegacyConnect } from './sporlan-legacy-connect';

/** By the name under which a sensor advertises, which is also its type. */
const SENSORS = new Map<string, Omit<SavedProbe, 'serial' | 'others' | 'type'>>([
  ['Temp Sensor', { model: '953499', unit: 'F', dec: '1', corrected: 'offset' }],
  ['Low Pressure Sensor', { model: '953501', unit: 'psig', dec: '1', corrected: 'zero' }],
  ['High Pressure Sensor', { model: '953502', unit: 'psig', dec: '1', corrected: 'zero' }],
]);

/**
 * The keys must stay equal to those of SENSORS, since a probe's type is looked up in both. A
 * pressure sensor has a single place, while a temperature sensor can take each of the line slots.
 */
const PLACES = new Map([
  ['High Pressure Sensor', places('pressure_condenser')],
  ['Low Pressure Sensor', places('pressure_evaporator')],
  ['Temp Sensor', places(...LINE_SLOTS)],
]);

const KIT = 'SMART Service Tool Kit';
const PICTURE = 'assets/img/sporlan_legacy_logo.png';

export const SPORLAN_LEGACY_PROBES = {
  kind: 'sporlan_legacy',
  hasNoService: true,
  isFind: ({ name = '' }) => SENSORS.has(name),
  look: { name: 'Temp Sensor', type: 'Temp Sensor', model: KIT, src: PICTURE },
  recognise: ({ id, name }) => ({ name, type: name, serial: id }),
  scanType: 'Sporlan Legacy',
  title: KIT,
  pictogram: 'zv-probe',
  help: KIT,
  row: KIT,
  folded: { name: 'Parker Sporlan (Gen 1)', model: KIT, type: KIT, src: PICTURE },
  create: (needs) => new SporlanLegacyConnect(needs),
  holds: (type) => SENSORS.has(type),
  // An entry with an unknown type or without an identifier yields undefined. The label is not part
  // of the saved device but is asked of the family by serial.
  saved({ id, type = '' }, family) {
    const sensor = SENSORS.get(type);
    return sensor && id ? { serial: id, type, ...sensor, others: { label: family.getLabel(id) } } : undefined;
  },
  /** The sensors that are not known by their identifier could be any of the saved ones. */
  heard({ probes_active }, { id, name = '' }) {
    // Names outside SENSORS are ruled out first, because the fallback below would otherwise offer
    // the saved probes for a foreign device. With A and B saved, a sensor advertising as A gives
    // only A, and one advertising as C gives both.
    if (!SENSORS.has(name)) return [];
    const known = Object.values(probes_active);
    const own = known.filter((probe) => probe.id === id);
    return own.length > 0 ? own : known;
  },
  panel: {
    heading: ({ type }) => type ?? '',
    serialName: 'ID',
    // A serial of eight characters or fewer is shown whole.
    serial: (serial) => [serial.slice(-8), ''],
    blue: ['temperature_suction_line_condenser', 'pressure_evaporator'],
    red: ['temperature_liquid_line', 'pressure_condenser'],
    zeroed: ['Low Pressure Sensor', 'High Pressure Sensor'],
    offset: ['Temp Sensor'],
    label: 'always',
    canBeChosen: true,
  },
  places: ({ type }) => PLACES.get(type ?? ''),
} as const satisfies ConnectingMaker<ConnectingFamily>;
