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
 * changed since the last call. Only that corrects saved tests: the record also changes by a benchmark, and by what a
 * colleague has found at another visit.
 */
export function noteTargets(vars: Pick<EngineGlobals, 'projectOf' | 'equipmentOf'>, project?: string) {
  const look = () => ({
    unit: vars.projectOf(project)?.equipmentKey,
    record: jsonCopy(vars.equipmentOf(project)) ?? {},
  });
  let now = look();
  return (): EnteredTarget[] => {
    const before = now;
    now = look();
    const [one, other] = [before.record, now.record];
    // Whoever clears a benchmark gets the usual targets back, and has entered none.
    if (benchmarkOf(one) || benchmarkOf(other) || before.unit !== now.unit) return [];
    const typed = TYPED.filter((key) => differs(one.targets?.[key], other.targets?.[key]));
    return RATING.some((field) => differs(one[field], other[field])) ? ['efficiency_seasonal', ...typed] : typed;
  };
}
