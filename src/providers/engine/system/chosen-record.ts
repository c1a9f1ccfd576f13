import { TEMP, type EquipmentRecord } from '../../global-vars/records';
import type { EngineGlobals } from '../state/collaborators';

/*
 * In the older layout, pages choose the record that they write to by themselves. It may not belong to the project under
 * test.
 */

/** The chosen record, unless it is another project's system. */
export function ownEquipment(globals: EngineGlobals): EquipmentRecord | undefined {
  const { activeEquipment: key = '', equipment, projects } = globals;
  const chosen = equipment[key] as EquipmentRecord | undefined;
  if (!chosen || globals.projectOf()?.equipmentKey === key) return chosen;
  // A project is read when it is looked at, so the likeliest ones come first.
  const newestFirst = Object.keys(projects).reverse();
  return newestFirst.some((project) => projects[project].equipmentKey === key) ? undefined : chosen;
}

/** Once a project has turned to its system, that is the chosen one. Work on a scratch record goes on. */
export function chooseOwnEquipment(globals: EngineGlobals): void {
  const { activeEquipment: key } = globals;
  const { equipmentKey } = globals.projectOf() ?? {};
  if (key && key !== TEMP && equipmentKey) globals.activeEquipment = equipmentKey;
}

/** Copies what the gauges go by into the chosen record. That counts as no change, since nobody has entered it there. */
export function copyToChosen(
  globals: EngineGlobals,
  field: 'active_refrigerant' | 'active_airflow_nominal',
  value: unknown,
) {
  const record = ownEquipment(globals);
  if (!record || !globals.recordsReady) return;
  const { records } = globals.recordKeeper;
  records.changeQuietly(globals, 'equipment', globals.activeEquipment ?? '', () => void (record[field] = value));
  void globals.storeProjectStructure();
}
