import { allFields, isRecord, NAMEPLATES, STAGING, type EquipmentRecord } from '../../global-vars/records';
import { hasReadings } from '../state/capture';
import type { EngineGlobals } from '../state/collaborators';
import type { EngineState } from '../state/engine-state';
import { copyOfSystem } from './copies';

const nameplateOf = (system: EquipmentRecord): string =>
  NAMEPLATES.map((field) => allFields(system)[field] ?? '')
    .join('\n')
    .trim();

/** Whose nameplate is known: what the engine holds is this unit's, and belongs into no other record. */
export const hasNameplate = (system: EquipmentRecord = {}): boolean => nameplateOf(system) !== '';

/**
 * Whether a project that turns to another record has another unit, and has measured the one before. Of one without a
 * nameplate the record may just have been found, or is about to be written.
 */
export function isOtherUnit(engine: EngineState, projectKey: string, next: EquipmentRecord): boolean {
  const { globalVars } = engine;
  const before = globalVars.equipmentOf(projectKey);
  const isTested = projectKey !== STAGING && !!globalVars.projects[projectKey]?.tests?.length;
  const isMeasured = isTested || (projectKey === globalVars.activeProject && hasReadings(engine));
  if (!before || before === next || !isMeasured) return false;
  const [known, found] = [before, next].map(nameplateOf);
  return known ? known !== found : isTested && !found;
}

/** The test was taken of a unit that its project no longer has. */
export const isOfEarlierUnit = (testInfo: object): boolean => 'equipmentKey' in testInfo;

/** Each test that a project has by now keeps the unit that it was taken of; one that comes back has its tests again. */
export function keepTestedUnit(
  { equipment, projects }: Pick<EngineGlobals, 'equipment' | 'projects'>,
  projectKey: string,
  nextKey: string,
): void {
  // The quick tests keep theirs anyway.
  if (projectKey === STAGING) return;
  const { equipmentKey = '', tests = [] } = projects[projectKey] ?? {};
  const { benchmarks: _benchmarks, ...unit } = copyOfSystem(equipment[equipmentKey] ?? {});
  for (const { testInfo } of tests) {
    if (!isRecord(testInfo)) continue;
    if (testInfo['equipmentKey'] === nextKey) {
      delete testInfo['equipmentKey'];
      delete testInfo['equipment'];
    } else if (!isOfEarlierUnit(testInfo)) Object.assign(testInfo, { equipmentKey, equipment: unit });
  }
}
