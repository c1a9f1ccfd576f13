import type { EquipmentRecord } from '../../global-vars/records';
import { isEntered, isSet } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import { CHOICES, copyUnderOlderNames } from './older-names';

const CAPTURE_TYPES = [
  'electrical_capture_type',
  'electrical_capture_type_ahu',
  'electrical_capture_type_strip',
] as const;

/** The type of the system is kept when the page is submitted or closed. */
const WIRING = [...CHOICES.filter((field) => field !== 'system_type'), 'phase_strip', 'voltage_nominal_strip'] as const;

/** Keeps how the active project's system is wired and measured, at once: the next load brings it back. */
export function storeElectricalSettings(engine: EngineState): void {
  const { globalVars } = engine;
  const project = globalVars.projectOf();
  if (project) globalVars.activeEquipment = project.equipmentKey;
  const record = globalVars.equipment[globalVars.activeEquipment ?? ''];
  if (!record) return;
  copyUnderOlderNames(engine, record, WIRING);
  for (const field of CAPTURE_TYPES) if (isSet(engine[field])) record[field] = engine[field];
  void globalVars.storeProjectStructure();
}

export const LOADS = {
  power_condenser: 'electrical_capture_type',
  power_ahu: 'electrical_capture_type_ahu',
} as const;
export type Load = keyof typeof LOADS;

/**
 * Notes in the record that a load's power was measured as such. Otherwise, at the next load of the system, volts and
 * amperes that nobody has measured would take its place.
 */
export function keepPower({ data }: EngineState, load: Load, record: EquipmentRecord | undefined): void {
  if (record && isEntered(data[load])) record[LOADS[load]] = 'Power';
}

/** Notes in the record of another system, to which the present readings go along, which of them are powers. */
export function takePowers(engine: EngineState, record: EquipmentRecord | undefined): void {
  for (const load of Object.keys(LOADS) as Load[]) if (engine[LOADS[load]] === 'Power') keepPower(engine, load, record);
}
