import { defaultEquipment } from '../../../providers/global-vars/record-defaults';
import { allFields, type EquipmentRecord, type ProjectRecord } from '../../../providers/global-vars/records';

const TESP = 0.5;
const OWN_TESTS = ['efficiency', 'nist-efficiency', 'nist-efficiency-hp'];

/** A system that is added by hand. It is offered to other projects once it has a name. */
export function newEquipment(): EquipmentRecord {
  const { targets, ...others } = defaultEquipment();
  return { ...others, tonnage_nominal: 2, targets: { ...targets, pressure_static_total_external: TESP } };
}

/** Fills in what a system's forms expect. */
export function completeEquipment(system: EquipmentRecord, { specialProjectType = '' }: ProjectRecord): void {
  const { calculated, refrigerant, targets, tonnage_nominal: _tonnage, ...others } = defaultEquipment();
  for (const [field, value] of Object.entries(others)) allFields(system)[field] ||= value;
  system.tonnage_nominal ||= '';
  system.calculated ??= calculated;
  system.refrigerant ??= refrigerant;
  system.targets ??= {
    ...targets,
    pressure_static_total_external: OWN_TESTS.includes(specialProjectType) ? '' : TESP,
  };
  (system.title24 ??= {}).system_information ??= {};
}
