import {
  doneWith,
  hasName,
  hasSameSerial,
  heirOf,
  isIdentified,
  keepTestedUnit,
  keepTests,
  nameOthers,
  takePhotosAlong,
  type Unit,
} from '../../engine/equipment/earlier-unit';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { hasUnsavedReadings } from '../../engine/visit/gather-held';
import { completeEquipment, completeSystem } from '../../global-vars/complete-system';
import { copyOfSystem } from '../../global-vars/copies';
import { noteSystem, turnWork, workOf } from '../../global-vars/earlier-systems';
import { withLast, type CloudId } from '../../global-vars/fields/cloud';
import type { WorkOnSystem } from '../../global-vars/fields/project';
import type { GlobalVars } from '../../global-vars/global-vars';
import { isOfQuickTests } from '../../global-vars/quick-tests/quick-tests';
import {
  allFields,
  isRecord,
  STAGING,
  TEMP,
  type EquipmentRecord,
  type ProjectRecord,
} from '../../global-vars/records';
import { mended } from '../../global-vars/storing/kinds';
import { areSame, marksOf, settled, within, type Marks } from '../../global-vars/storing/marks';
import { sendMachinesAnew } from '../../global-vars/system-photos';
import { isEntered, nameLeft } from '../../project-template/start/unit-of-job';
import type { CloudEquipmentRow } from '../look-ups';
import { AS_READ } from './cloud-record';
import type { CloudMarks } from './cloud-marks';
import type { Row } from './columns';
import { parseRecord } from './job-document';
import { systemOfRow } from './row-records';
import type { TakingOver } from './taking-over';

const areAlike = (one: unknown, other: unknown): boolean => !!one && String(one) === String(other);

/** Whether a job has left one of its units for another. */
const hasGoneOn = ({ equipmentKey, records_left: heirs = {} }: ProjectRecord): boolean =>
  Object.values(heirs).some((heir) => heir !== equipmentKey);

/** Readings of the previous unit are in no saved test yet, and would be saved as the next unit's. */
export class ReadingsWait extends Error {}

/**
 * Decides which unit a job has when several phones work on it: if one of them has chosen another unit, the others
 * follow. Tests of a unit, and work done to it, stay with that unit.
 */
export class JobUnit {
  constructor(
    private readonly vars: GlobalVars,
    private readonly engine: () => RAVAzedavo,
    private readonly takingOver: TakingOver,
    private readonly marks: CloudMarks,
  ) {}

  /** The cloud's number of the unit that the job has there; undefined if it has the same one here. */
  otherThere(key: string, row: unknown): CloudId | undefined {
    const there = isRecord(row) && !isOfQuickTests(key) && (row['zv_equipment_id'] as CloudId | undefined);
    if (!there) return undefined;
    if (!areAlike(there, this.vars.equipmentOf(key)?.cloud_id)) return there;
    this.noteSeen(key, there);
    return undefined;
  }

  noteSeen(key: string, id: CloudId): void {
    const project = this.vars.projects[key];
    project.systems_seen = withLast(project.systems_seen, id);
  }

  /** Whether this phone has heard of a unit that the job has in the cloud. */
  knowsUnit(key: string): boolean {
    const { synced_at, systems_seen } = this.vars.projects[key];
    return !!synced_at || !!systems_seen?.length;
  }

  /**
   * Two phones may have begun the job at once, each with a record of its own for the same unit. That is assumed unless
   * this phone has seen a unit of the job in the cloud, one of them has chosen another unit, or the records name
   * different ones. If it is one unit, this phone's record becomes the cloud's, to which what was entered here is still
   * to be sent.
   *
   * `row` and `system`: the cloud's rows of the project and of its unit. False if there are two units.
   */
  join(key: string, row: Row, system: Row): boolean {
    const { vars } = this;
    const { records } = vars.recordKeeper;
    const project = vars.projects[key];
    const [here, ours] = this.unitOf(key);
    const theirs = systemOfRow(system as unknown as CloudEquipmentRow);
    const hasChosen =
      [project, parseRecord(row['o_json'] as string | undefined) ?? {}].some(hasGoneOn) ||
      // A saved system was chosen here.
      (!!records.inCloud(vars, 'equipment', here) && isIdentified(ours) && !hasSameSerial(ours, theirs));
    const isPassed = project.systems_passed?.some((id) => areAlike(id, theirs.cloud_id));
    if (this.knowsUnit(key) || hasChosen || isPassed || nameOthers(ours, theirs)) return false;
    const unsaid: EquipmentRecord = hasName(ours) ? {} : { name: ours.name };
    completeEquipment(unsaid, project);
    if (ours.cloud_id) sendMachinesAnew(ours);
    ours.cloud_id = theirs.cloud_id;
    records.hold('equipment', here, 'cloud', -1);
    records.noteInCloud(vars, 'equipment', here, marksOf(unsaid));
    this.takingOver.takeRecord('equipment', here, system);
    this.noteSeen(key, theirs.cloud_id!);
    return true;
  }

  /**
   * Makes the project have the same unit here and in the cloud. `system`: the row of the cloud's unit. Gives the
   * project's row, in which tests and work are filed under the unit that they belong to.
   */
  settle(key: string, row: Row, system: Row): Row {
    if (this.join(key, row, system)) return row;
    const { vars } = this;
    const id = system['id'] as CloudId;
    const written: ProjectRecord = mended('projects', parseRecord(row['o_json'] as string | undefined) ?? {});
    const found = vars.recordKeeper.records.find(vars, 'equipment', 'cloud_id', id).at(-1);
    if (found) this.takingOver.takeRecord('equipment', found, system);
    const theirs = found ? vars.equipment[found] : copyOfSystem(systemOfRow(system as unknown as CloudEquipmentRow));
    const { cloud } = this.marks.known('projects', key);
    // This phone has sent that unit itself, though no answer came.
    if (found && areSame(marksOf(found), within(settled(cloud, marksOf(written)), 'equipmentKey')))
      this.noteSeen(key, id);
    const seen = Array.isArray(written.systems_seen) ? written.systems_seen : undefined;
    const isNamed = !seen || areAlike(seen.at(-1), id);
    const there: Unit = [found ?? this.nameOf(isNamed ? written : {}), theirs];
    const here = this.unitOf(key);
    const placeOf = (unit: unknown): number => seen?.findIndex((one) => areAlike(one, unit)) ?? -1;
    const last = vars.projects[key].systems_seen?.at(-1);
    // Two phones have sent at once: the other one had not heard of this phone's unit.
    const isMissed = !!seen && isNamed && !!last && placeOf(last) < 0;
    // This phone's unit had arrived, though no answer came, and was replaced since.
    const isLeft = placeOf(here[1].cloud_id) > placeOf(last);
    if (isMissed || (!isLeft && this.isChosenHere(key))) {
      const unit = heirOf(vars.projects[key], there);
      // Only a better record of the same unit was chosen here.
      if (unit === here[0]) return row;
      return asOfUnitBefore(row, written, unit in vars.equipment ? [unit, vars.equipment[unit]] : there, here);
    }
    // If the office has replaced the unit, it has changed only the number: tests and work in the record are the
    // previous unit's.
    const { equipmentKey: next } = written;
    const isNext = isNamed && next ? heirOf(written, here) !== next : isIdentified(here[1]);
    this.follow(key, there, isNext, isNamed ? written : undefined);
    return isNamed || !isNext ? row : asOfUnitBefore(row, written, here, there);
  }

  private unitOf(key: string): Unit {
    const { equipmentKey = '' } = this.vars.projects[key];
    return [equipmentKey, this.vars.equipment[equipmentKey]];
  }

  /** Tests and work name their unit by its key, which should be the same on all phones. */
  private nameOf({ equipmentKey: name }: ProjectRecord): string {
    const { equipment, newKey } = this.vars;
    return name && name !== STAGING && name !== TEMP && !(name in equipment) ? name : newKey();
  }

  /** Whether the unit was chosen on this phone, not just received with the job. */
  isChosenHere(key: string): boolean {
    const { vars } = this;
    const known = vars.projects[key].systems_seen?.at(-1);
    const system = vars.equipmentOf(key);
    return known ? !areAlike(known, system?.cloud_id) : isIdentified(system);
  }

  /**
   * Turns the project to the unit that it has in the cloud. `written`: the project's record by the colleague who has
   * chosen that unit; without it, the office has.
   */
  private follow(key: string, [next, theirs]: Unit, isNext: boolean, written?: ProjectRecord): void {
    const { vars } = this;
    const { records } = vars.recordKeeper;
    const project = vars.projects[key];
    const engine = key === vars.activeProject ? this.engine() : undefined;
    if (isNext && engine && hasUnsavedReadings(engine)) throw new ReadingsWait();
    const [here, ours] = this.unitOf(key);
    if (!(next in vars.equipment)) {
      vars.equipment[next] = theirs;
      records.noteInCloud(vars, 'equipment', next, marksOf(theirs));
    }
    if (isEntered(ours, project) || doneWith(vars, key, here)) nameLeft(vars, ours);
    const before = this.unitBefore(key, written);
    const left = isNext ? this.takeOut(key) : {};
    if (written) this.turn(key, [next, theirs], isNext, written, before);
    else keepTestedUnit(vars, key, next, isNext, theirs);
    if (Object.keys(left).length) {
      const { work_on_systems: work } = project;
      project.work_on_systems = { ...work, [before[0]]: { ...work?.[before[0]], ...left } };
    }
    records.changeQuietly(vars, 'projects', key, () => void (project.equipmentKey = next));
    this.noteSeen(key, theirs.cloud_id!);
    completeSystem(vars, key);
    if (isNext) engine?.beginUnit();
    engine?.setActiveDisplay();
    engine?.validateTuneUpData();
    engine?.takeFurnaceReadings();
  }

  /** The unit that is replaced. The colleague may have found a better record of it before he replaced it. */
  private unitBefore(key: string, written: ProjectRecord = {}): Unit {
    const { equipment } = this.vars;
    const here = this.unitOf(key);
    const better = heirOf(written, here);
    const { testInfo } = written.tests?.find((test) => test.testInfo?.['equipmentKey'] === better) ?? {};
    return [better, equipment[better] ?? testInfo?.['equipment'] ?? here[1]];
  }

  /** Whether a part of the project was changed here since it was sent. */
  private unsentIn(key: string): (...path: string[]) => boolean {
    const { now, cloud } = this.marks.known('projects', key);
    return (...path) => {
      const [here, there] = [now, cloud].map((marks) => path.reduce<Marks | undefined>(within, marks));
      return !areSame(here, there);
    };
  }

  /** Takes unsent work on the previous unit out of the project, where it would count as the next unit's. */
  private takeOut(key: string): WorkOnSystem {
    const { vars } = this;
    const project = vars.projects[key];
    const isUnsent = this.unsentIn(key);
    const left = Object.entries(workOf(project)).filter(([field, value]) => value && isUnsent(field));
    vars.recordKeeper.records.changeQuietly(vars, 'projects', key, () => {
      for (const [field] of left) delete allFields(project)[field];
    });
    return Object.fromEntries(left);
  }

  /** Takes over from the colleague's record to which unit the tests belong, but for those that were changed here. */
  private turn(key: string, [next, theirs]: Unit, isNext: boolean, { tests = [] }: ProjectRecord, before: Unit): void {
    const { vars } = this;
    const { records } = vars.recordKeeper;
    const project = vars.projects[key];
    const infos = new Map(tests.map(({ test_id, testInfo }) => [test_id, testInfo]));
    const isUnsent = this.unsentIn(key);
    const unchanged = (project.tests ?? []).filter(({ test_id = '' }) => !isUnsent('tests', test_id));
    records.changeQuietly(vars, 'projects', key, () => {
      for (const { test_id, testInfo } of unchanged) {
        const { equipment, equipmentKey } = infos.get(test_id) ?? {};
        if (testInfo && equipmentKey) Object.assign(testInfo, { equipmentKey, equipment });
      }
      if (isNext) turnWork(project, next);
    });
    if (!isNext) takePhotosAlong(vars, key, theirs, true);
    keepTests(vars, key, next, isNext, before);
    noteSystem(vars, key);
  }
}

/** The project's row, with all its tests and work filed under the unit that it had before. */
function asOfUnitBefore(row: Row, written: ProjectRecord, [before, unit]: Unit, [next, record]: Unit): Row {
  const job = { ...written, equipmentKey: before };
  const records = { projects: { job }, equipment: { [next]: record, [before]: { ...unit } } };
  keepTestedUnit(records, 'job', next);
  return { ...row, o_json: JSON.stringify(job), [AS_READ]: row['o_json'] };
}
