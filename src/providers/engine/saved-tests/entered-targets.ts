import { jsonCopy } from '../../global-vars/copies';
import { benchmarkOf } from '../../global-vars/records';
import type { EngineGlobals } from '../state/collaborators';

/** Targets that are typed into a system's forms. */
const TYPED = [
  'superheat_non_fixed',
  'subcooling_non_fixed',
  'subcooling_fixed',
  'pressure_static_total_external',
] as const;
const RATING = ['efficiency_seasonal', 'efficiency_seasonal_custom'] as const;

export type EnteredTarget = (typeof TYPED)[number] | 'efficiency_seasonal';

const differs = (one: unknown, other: unknown): boolean => String(one ?? '') !== String(other ?? '');

/**
 * A form of a system calls this when it opens, and then the function that it gives, which tells what the technician has
 * changed since. Only that corrects saved tests: the record also changes by a benchmark, and by what a colleague has
 * found at another visit.
 */
export function noteTargets(vars: Pick<EngineGlobals, 'projectOf' | 'equipmentOf'>, project?: string) {
  const before = jsonCopy(vars.equipmentOf(project)) ?? {};
  const unit = vars.projectOf(project)?.equipmentKey;
  return (): EnteredTarget[] => {
    const now = vars.equipmentOf(project);
    // Whoever clears a benchmark gets the usual targets back, and has entered none.
    if (!now || benchmarkOf(before) || vars.projectOf(project)?.equipmentKey !== unit) return [];
    const typed = TYPED.filter((key) => differs(before.targets?.[key], now.targets?.[key]));
    return RATING.some((field) => differs(before[field], now[field])) ? ['efficiency_seasonal', ...typed] : typed;
  };
}
