/*
 * Ties the places a Fieldpiece probe can be mapped to with the engine values they feed. A route
 * table is built for each circuit, joined with the routes that belong to no circuit, and handed to
 * the driver base class through one kind object. The other exported lists tell the driver which
 * slots take a clamp temperature, a pressure or an averaged air reading. Slot names are spelled
 * separately in the routes, the lists and the display order, so a renamed slot must change in all
 * of them.
 */
import { CIRCUITS, circuitKey, type CircuitNumber } from '../../../engine/state/keys';
import type { AdvertisingKind, Slot } from '../advertising-probe-driver';

/** Red is the high side and the return air, blue the low side and the supply air. */
const RETURN_AIR: Slot = {
  data: 'temperature_entering_dry_bulb',
  humidity: 'relative_humidity_entering',
  heating: 'temperature_return',
};
const SUPPLY_AIR: Slot = {
  data: 'temperature_leaving_dry_bulb',
  humidity: 'relative_humidity_leaving',
  heating: 'temperature_supply',
};

/**
 * The hygrometers of every circuit share one `Slot` object for their side, so they feed the same
 * air values and have to be averaged. Clamps and pressures get a key of their own for each
 * circuit.
 */
const circuitRoutes = (circuit: CircuitNumber): [string, Slot][] => [
  [`hygrometer_red${circuit}`, RETURN_AIR],
  [`hygrometer_blue${circuit}`, SUPPLY_AIR],
  [`clamp_red${circuit}`, { data: circuitKey('temperature_liquid_line', circuit) }],
  [`clamp_blue${circuit}`, { data: circuitKey('temperature_suction_line_condenser', circuit) }],
  [`clamp_discharge${circuit}`, { data: circuitKey('temperature_discharge_line', circuit) }],
  [`clamp_vapor${circuit}`, { data: circuitKey('temperature_vapor_line', circuit) }],
  [`pressure_red${circuit}`, { data: circuitKey('pressure_condenser', circuit) }],
  [`pressure_blue${circuit}`, { data: circuitKey('pressure_evaporator', circuit) }],
];

const OWN_ROUTES: [string, Slot][] = [
  ...CIRCUITS.flatMap(circuitRoutes),
  ['hygrometer_outdoor', { data: 'temperature_outdoor_dry_bulb', heating: 'temperature_outdoor_air' }],
  ['scale', { data: 'weight_refrigerant' }],
];

/** Slots that the duct test adds. */
const ADDED_ROUTES: [string, Slot][] = [
  ['temperature_attic_dry_bulb', { data: 'temperature_attic_dry_bulb' }],
  ['temperature_mixed_dry_bulb', { data: 'temperature_mixed_dry_bulb' }],
  ['temperature_mixed2_dry_bulb', { data: 'temperature_mixed2_dry_bulb' }],
];

/** The air slots whose readings are averaged. */
export const AVERAGED = {
  red: CIRCUITS.map((circuit) => `hygrometer_red${circuit}`),
  blue: CIRCUITS.map((circuit) => `hygrometer_blue${circuit}`),
};

/**
 * The outdoor slot belongs here because the third temperature of a manifold may be mapped to it,
 * and a temperature is fed only to slots in this list.
 */
export const CLAMP_SLOTS: readonly string[] = [
  ...CIRCUITS.flatMap((circuit) => ['red', 'blue', 'discharge', 'vapor'].map((place) => `clamp_${place}${circuit}`)),
  'hygrometer_outdoor',
];
export const PRESSURE_SLOTS: readonly string[] = CIRCUITS.flatMap((circuit) => [
  `pressure_red${circuit}`,
  `pressure_blue${circuit}`,
]);

/**
 * `slots` holds only the driver's own routes, while `routes` also knows the duct test's, so those
 * can be looked up without being listed.
 */
export const FIELDPIECE: AdvertisingKind = {
  label: 'Fieldpiece',
  prefix: 'fp',
  serialName: 'S/N',
  slots: OWN_ROUTES.map(([slot]) => slot),
  routes: Object.fromEntries([...OWN_ROUTES, ...ADDED_ROUTES]),
  order: [
    ...CIRCUITS.flatMap((circuit) =>
      ['pressure_blue', 'pressure_red', 'clamp_blue', 'clamp_red', 'clamp_discharge', 'clamp_vapor'].map(
        (slot) => `${slot}${circuit}`,
      ),
    ),
    ...AVERAGED.blue,
    ...AVERAGED.red,
    'hygrometer_outdoor',
    'scale',
  ],
  silence: 'Fieldpiece probes not detected. Please check probes.',
};
