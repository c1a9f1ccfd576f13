import type { EquipmentRecord } from '../../global-vars/records';
import type { EngineState } from './engine-state';
import type { CircuitNumber } from './keys';

/** Shows a circuit, or keeps the one on the screen; the first, when the system lacks it. */
export function makeCircuitActive(
  engine: EngineState,
  wanted: CircuitNumber = engine.circuit_number,
  system: EquipmentRecord | undefined = engine.globalVars.equipmentOf(),
): void {
  const circuits = engine.multi_circuit_mode ? Number(system?.num_of_circuits) : 1;
  engine.circuit_number = Number(wanted) <= circuits ? wanted : '';
}
