/*
 * Holds the table of places that each family's probes can be mapped to, and picks the sheet that
 * fits one probe. The lookup goes by driver first and by the probe's type second, and the order
 * within a sheet is the order of the choices. Fieldpiece probes with a switch need a valid switch
 * position, and their hygrometers get a sheet built from the current mapping instead of a fixed
 * one.
 */
import type { ProbeStatus } from '../../../providers/instruments/connection/driver';
import type { FamilyDriver } from '../../../providers/instruments/connection/tool-families';
import { LINE_SLOTS } from '../../../providers/instruments/probes/connected-probe-driver';
import type { ProbeMapping } from '../../../providers/instruments/probes/probe-driver';

/** A place that a probe can be mapped to. */
export interface MappingChoice {
  slot: string;
  /** A second key under which a Testo hygrometer stands. */
  companion?: string;
  /** The probe does not bear the heat of a furnace's supply air. */
  isTooHotInFurnace?: boolean;
}

type Sheet = readonly MappingChoice[];
/**
 * Turns bare slot names into choices without a companion or a heat limit; places that need either
 * are written out as objects.
 */
const slots = (...names: string[]): Sheet => names.map((slot) => ({ slot }));

const LINES = slots(...LINE_SLOTS);
/**
 * Same kind of places as LINES, but in an order of its own with the liquid line first, for the
 * families whose sheets use it.
 */
const LIQUID_FIRST = slots(
  'temperature_liquid_line',
  'temperature_suction_line_condenser',
  'temperature_discharge_line',
  'temperature_vapor_line',
);
const PRESSURES = slots('pressure_condenser', 'pressure_evaporator');
/**
 * The Testo hygrometer derives its companions from these names: temperature_entering_dry_bulb
 * becomes humidity_entering. A slot added here must therefore keep the pattern of "temperature" in
 * front and "_dry_bulb" at the end.
 */
const AIR = ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb', 'temperature_outdoor_dry_bulb'] as const;

/**
 * The inner keys are the type texts that the drivers report, so they must match to the letter. A
 * type that is absent, null included, yields undefined and thus no choices.
 */
const SHEETS: Record<FamilyDriver, ReadonlyMap<string | null, Sheet>> = {
  fp: new Map([
    ['Line Temperature', slots('clamp_red', 'clamp_blue', 'clamp_discharge', 'clamp_vapor')],
    ['Pressure', slots('pressure_red', 'pressure_blue')],
    ['Low Pressure', slots('pressure_blue')],
    ['High Pressure', slots('pressure_red')],
    ['Suction Temperature', slots('clamp_blue')],
    ['Liquid Temperature', slots('clamp_red')],
    ['Temperature', slots('hygrometer_outdoor', 'clamp_discharge', 'clamp_vapor')],
    ['Refrigerant Scale', slots('scale')],
  ]),
  uei: new Map([
    [
      'Hygrometer',
      [
        { slot: 'relative_humidity_return' },
        { slot: 'relative_humidity_supply', isTooHotInFurnace: true },
        { slot: 'relative_humidity_outdoor' },
      ],
    ],
    ['Line Temperature', LIQUID_FIRST],
    ['Pressure', PRESSURES],
  ]),
  sporlan_pro: new Map([
    ['Temperature', [...LIQUID_FIRST, ...slots('temperature_outdoor_dry_bulb', 'temperature_entering_dry_bulb')]],
    ['Low Pressure', slots('pressure_evaporator')],
    ['High Pressure', slots('pressure_condenser')],
  ]),
  testo: new Map([
    [
      'Hygrometer',
      AIR.map((slot) => ({
        slot,
        companion: slot.replace('temperature', 'humidity').replace('_dry_bulb', ''),
      })),
    ],
    ['Pressure', PRESSURES],
    ['Air Temperature', slots(...AIR)],
    ['Line Temperature', LINES],
    [
      'Manometer',
      slots(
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
  ]),
  sporlan_legacy: new Map([
    ['High Pressure Sensor', slots('pressure_condenser')],
    ['Low Pressure Sensor', slots('pressure_evaporator')],
    ['Temp Sensor', LINES],
  ]),
};

/** Further probes of a side are offered once its first slot is taken; their readings are averaged. */
const fieldpieceAir = (mapped: ProbeMapping): Sheet => [
  { slot: 'hygrometer_red' },
  { slot: 'hygrometer_blue', isTooHotInFurnace: true },
  ...['hygrometer_red', 'hygrometer_blue']
    .filter((side) => mapped[side])
    .flatMap((side) => slots(`${side}2`, `${side}3`, `${side}4`)),
  { slot: 'hygrometer_outdoor' },
];

/** Fieldpiece probes with a switch, which says red or blue. */
const SWITCHED = ['Hygrometer', 'Line Temperature', 'Pressure'];

/** Where a probe can be mapped to; undefined when it cannot be mapped. */
export function mappingChoices(
  driver: FamilyDriver,
  { type, switch_position }: Pick<ProbeStatus, 'type' | 'switch_position'>,
  mapped: ProbeMapping,
): Sheet | undefined {
  if (driver === 'fp') {
    // Position 0 or 1 is required here, so a missing position or a 2 yields no choices. A missing
    // type becomes an empty text, which is not among the switched types, and falls through to the
    // table.
    if (SWITCHED.includes(type ?? '') && switch_position !== 0 && switch_position !== 1) return undefined;
    // With nothing mapped this gives three places. Once hygrometer_red is taken, hygrometer_red2
    // to hygrometer_red4 join them, which makes six, and with both sides taken there are nine.
    if (type === 'Hygrometer') return fieldpieceAir(mapped);
  }
  return SHEETS[driver].get(type);
}
