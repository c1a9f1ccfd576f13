import { isAtWork } from '../../../providers/engine/charge/instructions';
import type { GaugeEngine } from './gauge-engine';

export type StatusMarkName = 'faults' | 'caution' | 'minor' | 'good' | 'settling';

/** The mark in the corner of the measuring screen: how the worst finding stands, once the system runs steadily. */
export function statusMarkView(engine: GaugeEngine): StatusMarkName | undefined {
  const { diagnostics, canRunStability, globalVars } = engine;
  // The findings are about the refrigerant's circuit and its coils.
  if (globalVars.mode === 'Gas Furnace') return undefined;
  const unsettled = Number(diagnostics.system_wide.stability);
  if (canRunStability && unsettled !== 0) return unsettled > 0 ? 'settling' : undefined;
  const findings = diagnostics.multi_point_analysis;
  if (!findings) return undefined;
  // No "good" while the guided charge wants something done.
  if (!findings.length) return isAtWork(engine) ? undefined : 'good';
  const [{ score, format }] = findings;
  if (!score) return undefined;
  if (score >= 15) return 'faults';
  if (score >= 10) return format ? 'caution' : undefined;
  if (score > 1) return format ? undefined : 'minor';
  return 'good';
}
