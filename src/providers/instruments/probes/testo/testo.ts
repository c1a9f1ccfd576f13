/*
 * Describes the Testo probes to the app: how one is recognised by its Bluetooth name, what its
 * model measures, where it may be placed and how its panel looks. A name is first split into model
 * and serial, then turned into a saved probe through the model table. The driver that reads the
 * probe is created here as well.
 */
import type { ConnectingFamily } from '../../connection/driver';
import { LINE_SLOTS } from '../connected-probe-driver';
import { modelAndType, places, type ConnectingMaker, type MappingChoice, type SavedProbe } from '../probe-maker';
import { TestoConnect } from './testo-connect';
import { AIR_SLOTS, SERVICE } from './testo-slots';

/**
 * Keyed by the model without its leading T. The type chosen here later decides the places, the
 * correction offered and, in the driver, how frames are read.
 */
const MODELS = new Map<string, Omit<SavedProbe, 'serial' | 'others' | 'model'> & { unit2?: string }>([
  ['905i', { type: 'Air Temperature', unit: 'F', dec: '1' }],
  ['510i', { type: 'Manometer', unit: 'inH2O', dec: '3', corrected: 'zero' }],
  ['605i', { type: 'Hygrometer', unit: 'F', dec: '1', unit2: 'RH%' }],
  ['115i', { type: 'Line Temperature', unit: 'F', dec: '1', corrected: 'offset' }],
  ['549i', { type: 'Pressure', unit: 'psig', dec: '1', corrected: 'zero' }],
]);
const UNKNOWN = { type: null, unit: null, dec: null, unit2: undefined };

/**
 * A hygrometer's place names its humidity too: temperature_entering_dry_bulb gets the companion
 * humidity_entering.
 */
const PLACES = new Map<string, MappingChoice[]>([
  [
    'Hygrometer',
    AIR_SLOTS.map((slot) => ({
      slot,
      companion: slot.replace('temperature', 'humidity').replace('_dry_bulb', ''),
    })),
  ],
  ['Pressure', places('pressure_condenser', 'pressure_evaporator')],
  ['Air Temperature', places(...AIR_SLOTS)],
  ['Line Temperature', places(...LINE_SLOTS)],
  [
    'Manometer',
    places(
      'pressure_fuel',
      'pressure_manifold',
      'draft',
      'draft_induced',
      'pressure_caz',
      'pressure_static_total_external',
      'pressure_static_return_external',
      'pressure_static_supply_external',
    ),
  ],
]);

const NAME = 'Testo Smart Probes';
const PICTURE = 'assets/img/testo_logo.png';

export const TESTO_PROBES = {
  kind: SERVICE,
  isFind: ({ name = '' }) => name.startsWith('T'),
  look: { name: NAME, type: NAME, model: '', src: PICTURE },
  /** "T549i SN:12345678" */
  recognise({ name = '' }) {
    // The example gives model 549i and serial SN:12345678; the prefix stays on until saved() cuts
    // it off. A name without a space gives no serial.
    const [model, serial] = name.split(' ');
    const number = model.slice(1);
    return { name: `Testo ${number}`, model: number, ...(serial && { serial }) };
  },
  scanType: 'Testo',
  title: NAME,
  pictogram: 'zv-probe',
  help: NAME,
  row: 'Testo',
  folded: { name: NAME, model: 'Bluetooth Tool Kit', type: NAME, src: PICTURE },
  create: (needs) => new TestoConnect(needs),
  holds: (type) => type.startsWith('Testo'),
  saved({ serial: written, model = '' }) {
    const serial = written?.split(':')[1];
    // An unknown model is still saved, with a null type and units. Models without a second unit
    // get null for it.
    const { unit2 = null, ...known } = MODELS.get(model) ?? UNKNOWN;
    return serial ? { serial, model: model || null, ...known, others: { value2: null, unit2 } } : undefined;
  },
  heard({ probes_active }, { name = '' }) {
    // The mark must stand right before the last eight characters, so a serial of another length
    // matches no probe.
    if (name.slice(-11, -8) !== 'SN:') return [];
    const serial = name.split(':')[1];
    return Object.values(probes_active).filter((probe) => probe.serial === serial);
  },
  panel: {
    heading: modelAndType,
    serialName: 'S/N',
    // 12345678 is shown as 12345 and 678.
    serial: (serial) => [serial.slice(0, 5), serial.slice(-3)],
    blue: [],
    red: [],
    zeroed: ['Pressure', 'Manometer'],
    offset: ['Line Temperature'],
    canBeChosen: true,
  },
  places: ({ type }) => PLACES.get(type ?? ''),
} as const satisfies ConnectingMaker<ConnectingFamily>;
