import { USUAL_STATIC_PRESSURE } from '../../../providers/global-vars/complete-system';
import { defaultEquipment } from '../../../providers/global-vars/record-defaults';
import type { EquipmentRecord, ProjectRecord } from '../../../providers/global-vars/records';

/** A system that is added by hand. It is offered to other projects once it has a name or a nameplate. */
export function newEquipment({ multi_circuit_mode }: ProjectRecord = {}): EquipmentRecord {
  const { targets, ...others } = defaultEquipment();
  const pressure_static_total_external = USUAL_STATIC_PRESSURE;
  const circuits = multi_circuit_mode && { multi_circuit: true, num_of_circuits: 2 };
  return { ...others, ...circuits, tonnage_nominal: 2, targets: { ...targets, pressure_static_total_external } };
}
