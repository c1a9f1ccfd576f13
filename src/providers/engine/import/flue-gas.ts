import { readingOf } from '../targets/amounts';
import type { EngineState } from '../state/engine-state';
import { stageKey, type CombustionQuantity, type FurnaceQuantity, type HeatingKey } from '../state/heating-keys';
import { captureMark, type Reading } from '../state/keys';
import type { Channel } from './document';

interface Target {
  key: 'co_ambient' | CombustionQuantity | FurnaceQuantity;
  /** What keeps the present value: that it was captured, or that it has a source already. */
  keeps: 'captured' | 'sourced';
}

const TARGETS = new Map<string, Target>([
  ['FT', { key: 'temperature_stack', keeps: 'captured' }],
  ['O2', { key: 'o2', keeps: 'captured' }],
  ['O₂', { key: 'o2', keeps: 'captured' }],
  ['CO', { key: 'coaf', keeps: 'sourced' }],
  ['uCO', { key: 'co', keeps: 'sourced' }],
  ['Δp', { key: 'pressure_static_total_external', keeps: 'sourced' }],
  ['Effg', { key: 'efficiency_gcv', keeps: 'sourced' }],
  ['ExAir', { key: 'excess_air', keeps: 'sourced' }],
  ['CO2', { key: 'co2', keeps: 'sourced' }],
  ['CO₂', { key: 'co2', keeps: 'sourced' }],
  ['AmbCO', { key: 'co_ambient', keeps: 'captured' }],
  ['AT', { key: 'temperature_air', keeps: 'captured' }],
  ['Draught', { key: 'draft', keeps: 'captured' }],
]);

/** A flue gas reading as it is stored: a number, 0 included, or nothing. */
export function checkCombustionValue(value: Reading): number | undefined {
  const number = readingOf(value);
  return Number.isFinite(number) ? number : undefined;
}

/** Writes a flue gas reading under the stage or cell on the screen. */
export function takeFlueGas(engine: EngineState, { description, value }: Channel): void {
  const target = TARGETS.get(description ?? '');
  if (!target) return;
  const { data_heating, source_heating, active_heating_stage_or_cell: stage } = engine;
  const key: HeatingKey = target.key === 'co_ambient' ? target.key : stageKey(target.key, stage);
  if (target.keeps === 'captured' ? data_heating[captureMark(key)] : source_heating[key]) return;
  data_heating[key] = checkCombustionValue(value);
  source_heating[key] = 'Testo';
}
