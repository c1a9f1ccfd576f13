import { doneWith, hasSameSerial, isIdentified, keepTestedUnit, sizeOf } from '../../engine/equipment/earlier-unit';
import { copyOfSystem } from '../../global-vars/copies';
import type { CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { NewRecords } from '../../global-vars/new-records';
import { isArkansasType, isPartnerType } from '../../global-vars/project-types';
import { countRecords } from '../../global-vars/quick-tests/quick-tests';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { STAGING, TEMP, type EquipmentRecord, type ProjectRecord } from '../../global-vars/records';
import { marksOf } from '../../global-vars/storing/marks';
import { filesOf } from '../../global-vars/system-photos';
import { R22 } from './new-project';

type Vars = Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'newKey' | 'recordKeeper'>;

/** Whether somebody has said anything of a system that tells it from others. */
export function isEntered(system: EquipmentRecord, { specialProjectType: type }: ProjectRecord): boolean {
  const usual = isArkansasType(type) || isPartnerType(type) ? R22 : defaultEquipment().refrigerant;
  const { name = usual?.name } = system.refrigerant ?? {};
  return isIdentified(system) || !!sizeOf(system) || name !== usual?.name || filesOf(system).length > 0;
}

/** Lists pass over one without a name or a nameplate. It was there before the one that takes its place. */
export function nameLeft(vars: Vars, unit: EquipmentRecord): void {
  if (unit.name) return;
  const isTaken = (name: string): boolean => vars.recordKeeper.records.find(vars, 'equipment', 'name', name).length > 0;
  // A colleague's phone counts its own.
  let number = countRecords(vars.equipment) - 1;
  while (isTaken(`System ${number}`)) number++;
  unit.name = `System ${number}`;
}

const isFree = ({ equipment }: Vars, key: string): boolean =>
  !!key && key !== STAGING && key !== TEMP && !(key in equipment);

/** Tests and work name a unit by its key: one that comes back should have the same one here. */
function takeKeyOf(vars: Vars, { project, equipment }: NewRecords): void {
  const { equipmentKey: own = '', tests = [] } = project;
  const infos = tests.map(({ testInfo }) => testInfo as { equipmentKey?: string; equipment?: EquipmentRecord });
  const { cloud_id: id } = equipment;
  const known = infos.find((info) => id && String(info?.equipment?.cloud_id) === String(id))?.equipmentKey ?? '';
  if (!isFree(vars, known)) return;
  const { records } = vars.recordKeeper;
  const marks = records.inCloud(vars, 'equipment', own);
  vars.equipment[known] = equipment;
  records.noteInCloud(vars, 'equipment', known, marks);
  delete vars.equipment[own];
  project.equipmentKey = known;
}

/** A unit as a job has had it. */
interface UnitOfJob {
  /** The cloud's number. */
  id: CloudId;
  /** Its key on the phone that has written the job. */
  name?: string;
  /** As the cloud has it, where that is known. */
  record?: EquipmentRecord;
}

/**
 * Whoever takes up a job may have chosen another system than it had: what was tested and done so far stays with that one. As
 * long as nobody has tested it or entered anything, both are the same unit.
 */
export function leaveUnitOfJob(vars: Vars, chosen: NewRecords, had: UnitOfJob, isNewSystem = false): void {
  const { equipment, key, project } = chosen;
  const { id, name = '', record } = had;
  const { records } = vars.recordKeeper;
  takeKeyOf(vars, chosen);
  const { equipmentKey: next = '' } = project;
  const found = records.find(vars, 'equipment', 'cloud_id', id).at(-1);
  const before = (project.equipmentKey = found ?? (isFree(vars, name) ? name : vars.newKey()));
  const unit = (vars.equipment[before] ??= { ...copyOfSystem(record ?? {}), cloud_id: id });
  const marks = marksOf(unit);
  const isBegun = isEntered(record ?? unit, project) || !!doneWith(vars, key, before);
  if (isBegun) nameLeft(vars, unit);
  // Of one that this phone has only heard of, the next sync brings the name.
  if (!found) records.noteInCloud(vars, 'equipment', before, record ? marks : marksOf(unit));
  // The first sync makes one of both, with what either phone has entered by then.
  if (!isBegun && isNewSystem && !project.records_left) project.systems_seen = undefined;
  else keepTestedUnit(vars, key, next, isBegun && !hasSameSerial(unit, equipment));
  project.equipmentKey = next;
  if (!isBegun && !found) delete vars.equipment[before];
}
