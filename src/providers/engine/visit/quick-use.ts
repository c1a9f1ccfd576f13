import { anotherLike } from '../../global-vars/copies';
import { visitOf } from '../../global-vars/quick-tests';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { NAMEPLATES, STAGING, type EquipmentRecord, type StoredTest } from '../../global-vars/records';
import { systemTests } from '../completion/required-readings';
import { isOtherMachine } from '../pass/test-mode';
import { factsOf } from '../saved-tests/test-info';
import { VISIT } from '../state/charge-progress';
import type { EngineState } from '../state/engine-state';
import { textOf } from './ages';
import { changedSince } from './fresh-readings';

/* What the quick tests have of a freezer stays out of an air conditioner's project, and the other way round. */

/** Only a saved test proves which of them was there: the mode may be that of a project that was left, or of yesterday. */
function testOfOther({ collaborators, globalVars }: EngineState, projectType?: string): StoredTest | undefined {
  const last = systemTests(globalVars.projects[STAGING] ?? {}).at(-1);
  const isOfVisit = Math.abs(collaborators.clock.now() - Number(last?.timestamp_created)) < VISIT;
  return isOfVisit && isOtherMachine(last?.type, projectType) ? last : undefined;
}

/** Whoever has chosen another mode since that test begins with new readings. */
export const holdsOther = (engine: EngineState, projectType?: string): boolean =>
  isOtherMachine(engine.globalVars.projects[STAGING]?.goes_on_in?.mode, projectType) &&
  !!testOfOther(engine, projectType);

/** The quick tests' system for such a project. Of another machine's, that is only what was entered since its test. */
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
  // Its nameplate may be entered after its test.
  if (isPresent && holdsOther(engine, projectType)) return { ...usual, refrigerant };
  // The next machine may be of the same make and size.
  const { targets, ...facts } = entered;
  if (NAMEPLATES.some((field) => entered[field])) return { ...anotherLike(system), ...facts, refrigerant };
  return { ...usual, ...facts, refrigerant, targets: { ...usual.targets, ...targets } };
}
