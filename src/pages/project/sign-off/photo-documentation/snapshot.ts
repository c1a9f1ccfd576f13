import { ofUnit } from '../../../../providers/engine/completion/required-readings';
import { isEntered, type Loose } from '../../../../providers/engine/formulas/presence';
import type { DataKey } from '../../../../providers/engine/state/keys';
import type { ProvenSection } from '../../../../providers/global-vars/fields/sign-off';
import type { ProjectRecord } from '../../../../providers/global-vars/records';

/** What the photo documentation reads of a saved test. */
export interface Snapshot {
  data?: { [K in DataKey]?: Loose } & { calculated?: Partial<Record<DataKey, boolean>> };
  source?: Partial<Record<DataKey, string | null>>;
  phase?: string;
  phase_ahu?: string;
  voltage_nominal?: Loose;
  voltage_nominal_ahu?: Loose;
  electrical_capture_type?: string;
  electrical_capture_type_ahu?: string;
}

/** The test that a contractor's unit is documented with; undefined where it has none. */
export function coolingSnapshot(project: ProjectRecord): Snapshot | undefined {
  const { cooling_snapshot_index: index, tests } = project;
  const test = ofUnit(project, typeof index === 'number' && index >= 0 ? tests?.[index] : undefined);
  return test && ((test.testInfo ?? {}) as Snapshot);
}

/** How a unit's wires were measured. */
type Wiring = 'three phases' | 'one to neutral' | 'two to ground' | 'across' | 'none';

export function wiringOf(snapshot: Snapshot, unit: '' | '_ahu'): Wiring {
  if (snapshot[`phase${unit}`] === 'Three') return 'three phases';
  if (snapshot[`phase${unit}`] !== 'Single') return 'none';
  if (Number(snapshot[`voltage_nominal${unit}`]) === 120) return 'one to neutral';
  const capture = snapshot[`electrical_capture_type${unit}`];
  if (capture === 'Phase to Ground') return 'two to ground';
  return capture === 'Phase to Phase' ? 'across' : 'none';
}

const TO_GROUND = ['voltage_l1_ph_to_gnd', 'amperage_l1_ph_to_gnd'] as const;
/** The readings of the condensing unit that prove its electrical state; the air handler's never count. */
const ELECTRICAL: Record<Wiring, readonly DataKey[]> = {
  'three phases': ['voltage_l1', 'voltage_l2', 'voltage_l3', 'amperage_l1', 'amperage_l2', 'amperage_l3'],
  'one to neutral': TO_GROUND,
  'two to ground': [...TO_GROUND, 'voltage_l2_ph_to_gnd', 'amperage_l2_ph_to_gnd'],
  across: ['voltage_l1', 'amperage_l1'],
  none: [],
};

const PROOFS: Record<Exclude<ProvenSection, 'photo_amp_draws'>, readonly DataKey[]> = {
  photo_bulbs: [
    'temperature_entering_dry_bulb',
    'relative_humidity_entering',
    'temperature_entering_wet_bulb',
    'temperature_leaving_dry_bulb',
    'relative_humidity_leaving',
    'temperature_leaving_wet_bulb',
  ],
  photo_static_pressure: [
    'pressure_static_return_external',
    'pressure_static_supply_external',
    'pressure_static_total_external',
  ],
  photo_temperature_split: ['temperature_split'],
  photo_subcool_superheat: ['superheat', 'subcooling'],
};

/** Whether the readings of a section are all there, so that it needs no photo. 0 is none. */
export function isProven(section: ProvenSection, snapshot: Snapshot): boolean {
  const keys = section === 'photo_amp_draws' ? ELECTRICAL[wiringOf(snapshot, '')] : PROOFS[section];
  return keys.length > 0 && keys.every((key) => isEntered(snapshot.data?.[key]));
}
