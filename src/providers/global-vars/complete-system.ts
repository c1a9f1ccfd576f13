import type { GlobalVars } from './global-vars';
import { defaultEquipment } from './record-defaults';
import { allFields, type EquipmentRecord, type ProjectRecord } from './records';

/** Total external static pressure, inH2O. */
export const USUAL_STATIC_PRESSURE = 0.5;
const OWN_TESTS = ['efficiency', 'nist-efficiency', 'nist-efficiency-hp'];

/** Fills in what a system's forms expect. */
export function completeEquipment(
  system: EquipmentRecord,
  { multi_circuit_mode, specialProjectType = '' }: ProjectRecord,
): void {
  const { calculated, refrigerant, targets, tonnage_nominal: _tonnage, ...others } = defaultEquipment();
  for (const [field, value] of Object.entries(others)) allFields(system)[field] ||= value;
  system.tonnage_nominal ||= '';
  system.calculated ??= calculated;
  system.refrigerant ??= refrigerant;
  system.targets ??= {
    ...targets,
    pressure_static_total_external: OWN_TESTS.includes(specialProjectType) ? '' : USUAL_STATIC_PRESSURE,
  };
  (system.title24 ??= {}).system_information ??= {};
  // Only such a project tests each circuit: for others, the number stays as it is.
  if (multi_circuit_mode) system.num_of_circuits ||= 2;
}

/**
 * Completes a project's system before it is shown or measured: where a record has no value, the engine would keep the
 * previous system's. Nobody has entered what is filled in here, so it isn't sent.
 */
export function completeSystem(
  vars: Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'recordKeeper'>,
  projectKey = '',
): void {
  const project = vars.projects[projectKey];
  const key = project?.equipmentKey ?? '';
  const system = vars.equipment[key];
  if (system) vars.recordKeeper.records.changeQuietly(vars, 'equipment', key, () => completeEquipment(system, project));
}
