import { anotherLike } from '../../global-vars/copies';
import { visitOf } from '../../global-vars/quick-tests/quick-tests';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { NAMEPLATES, STAGING, type EquipmentRecord, type StoredTest } from '../../global-vars/records';
import { systemTests } from '../completion/required-readings';
import { isOtherKind } from '../pass/test-mode';
import { factsOf } from '../saved-tests/test-info';
import { VISIT_LENGTH } from '../state/visit-length';
import type { EngineState } from '../state/engine-state';
import { textOf } from './ages';
import { changedSince } from './fresh-readings';

/* Keeps what the quick tests hold of a freezer out of an air conditioner's project, and the other way round. */

/**
 * The last quick test, if it was of another kind of system. The mode doesn't prove that: it may come from yesterday, or
 * from a project that was left.
 */
function testOfOther({ collaborators, globalVars }: EngineState, projectType?: string): StoredTest | undefined {
  const last = systemTests(globalVars.projects[STAGING] ?? {}).at(-1);
  const isOfVisit = Math.abs(collaborators.clock.now() - Number(last?.timestamp_created)) < VISIT_LENGTH;
  return isOfVisit && isOtherKind(last?.type, projectType) ? last : undefined;
}

/**
 * Whether the gauges still hold the readings of another kind of system. If the technician has chosen another mode since
 * that test, they are empty already.
 */
export const holdsOther = (engine: EngineState, projectType?: string): boolean =>
  isOtherKind(engine.globalVars.projects[STAGING]?.goes_on_in?.mode, projectType) && !!testOfOther(engine, projectType);

/**
 * The quick tests' system for a project that begins. If their last test was of another kind of system, that is only
 * what was entered since.
 */
export function systemFor(engine: EngineState, system: EquipmentRecord, projectType?: string): EquipmentRecord {
  const { testInfo } = testOfOther(engine, projectType) ?? {};
  if (!testInfo) return system;
  const { equipment, refrigerant: tested } = testInfo;
  const { tested: last } = engine.globalVars.projects[STAGING].goes_on_in ?? {};
  const isPresent = visitOf(testInfo) === STAGING;
  const before = last && isPresent ? factsOf(last as EquipmentRecord) : (equipment as object | undefined);
  const entered = changedSince(factsOf(system), before) as EquipmentRecord;
  const usual = defaultEquipment();
  const { refrigerant } = textOf(system.refrigerant) === textOf(tested) ? usual : system;
  // A nameplate that was entered since may still be that of the tested system.
  if (isPresent && holdsOther(engine, projectType)) return { ...usual, refrigerant };
  // With another nameplate, unchanged fields count, too: the next system may be of the same make and size.
  const { targets, ...facts } = entered;
  if (NAMEPLATES.some((field) => entered[field])) return { ...anotherLike(system), ...facts, refrigerant };
  return { ...usual, ...facts, refrigerant, targets: { ...usual.targets, ...targets } };
}
