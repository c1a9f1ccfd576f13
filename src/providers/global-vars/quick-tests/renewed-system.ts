import { beginRecord, move } from './record-keys';
import { forgetUnsent, nameSystem, newEarlierKey, noteUnsent, testsOf, type Records } from './quick-tests';
import { defaultEquipment } from '../record-defaults';
import { STAGING, type EquipmentRecord, type StoredTest } from '../records';
import { hasPhotos } from '../system-photos';
import { hasNameplate } from './system-nameplate';

/* The quick tests go on with another system: the present one makes room, and keeps its tests and photos. */

/** A copy for the visit: a system that was chosen from the list stays there. */
function copyOfChosen(system: EquipmentRecord): EquipmentRecord {
  const { cloud_id: _id, record_key: _key, ...copy } = structuredClone(system);
  return copy;
}

/** Moves the present system to a key of its own, if anything still needs it, and returns the key. */
export function moveSystem(
  vars: Records,
  tests: readonly StoredTest[],
  siteKey: string,
  isAwaited = false,
): string | undefined {
  const project = vars.projects[STAGING];
  const { equipmentKey: from = STAGING } = project;
  const system = vars.equipment[from];
  // A nameplate alone counts, too: the system may have been evacuated, for example.
  const isOfPrevious = from === STAGING && siteKey !== STAGING && !!system && hasNameplate(system);
  if (!system || !(tests.length || hasPhotos(system) || isOfPrevious || isAwaited)) return undefined;
  const key = newEarlierKey(vars);
  const isKnown = !!vars.recordKeeper.records.inCloud(vars, 'equipment', from);
  if (from === STAGING) move(vars, 'equipment', from, key);
  else {
    vars.equipment[key] = copyOfChosen(system);
    delete system.parted;
  }
  vars.equipment[key].siteKey = siteKey;
  nameSystem(tests, key);
  if (hasPhotos(system) || isAwaited || isKnown) noteUnsent(project, key);
  return key;
}

/** The quick tests' system before it was replaced by a new one, and the key to which it has moved, if any. */
export interface RenewedSystem {
  system?: EquipmentRecord;
  key?: string;
}

/**
 * Gives the quick tests another system of the same customer: `next`, or a default one. `isCharged`: work was done at the
 * present one, so that its nameplate is kept without a test, too.
 */
export function renewSystem(vars: Records, next = defaultEquipment(), isCharged = false): RenewedSystem {
  const project = vars.projects[STAGING];
  if (!project) return {};
  const { equipmentKey: from = STAGING } = project;
  const chosen = from !== STAGING && vars.equipment[from];
  const system = chosen ? copyOfChosen(chosen) : vars.equipment[STAGING];
  const isAwaited = isCharged && !!system && hasNameplate(system);
  const key = moveSystem(vars, testsOf(vars, STAGING), STAGING, isAwaited);
  project.equipmentKey = STAGING;
  beginRecord(vars, 'equipment', next);
  return { system, key };
}

/** Takes back what `renewSystem` did: the work with the previous system goes on. */
export function undoRenewal(vars: Records, { system, key }: RenewedSystem): void {
  if (!system) return;
  if (!key) vars.equipment[STAGING] = system;
  else {
    for (const { testInfo } of testsOf(vars, key)) delete testInfo?.['equipmentKey'];
    move(vars, 'equipment', key, STAGING);
    delete vars.equipment[key];
    delete vars.equipment[STAGING].siteKey;
    forgetUnsent(vars, key);
  }
}
