import { readingOf } from '../formulas/amounts';
import { keepNewerFurnaceReadings } from '../saved-tests/test-in-hand';
import type { RecordsState } from '../saved-tests/records-state';
import type { EngineState } from '../state/engine-state';
import { combustionCaptured } from '../state/capture';
import {
  COMBUSTION_QUANTITIES,
  stageKey,
  type CombustionQuantity,
  type FurnaceQuantity,
  type HeatingKey,
  type StageSuffix,
} from '../state/heating-keys';
import { firingKey } from '../state/heating-stage';
import { captureMark, type Reading } from '../state/keys';
import { isFree, takeResult } from '../state/live-readings';
import type { EntryKind } from '../units/convert-data';
import type { Channel } from './document';
import { ownValue } from './metric-reading';

interface Target {
  key: 'co_ambient' | CombustionQuantity | FurnaceQuantity;
  /** What keeps the present value: that it was captured, or also that an instrument sends it at the moment. */
  keeps: 'captured' | 'sent';
  /** What it is converted as. */
  kind?: EntryKind;
}

const ofFlue = (key: Target['key']): key is CombustionQuantity =>
  (COMBUSTION_QUANTITIES as readonly string[]).includes(key);

/** Flue gas is kept for each cell, the pressures beside it once for all of them. */
function keyOf({ key }: Target, stage: StageSuffix): HeatingKey {
  if (key === 'co_ambient') return key;
  return ofFlue(key) ? stageKey(key, stage) : firingKey(key, stage);
}

const TARGETS = new Map<string, Target>([
  ['FT', { key: 'temperature_stack', keeps: 'captured', kind: 'temperature' }],
  ['O2', { key: 'o2', keeps: 'captured' }],
  ['O₂', { key: 'o2', keeps: 'captured' }],
  ['CO', { key: 'coaf', keeps: 'sent' }],
  ['uCO', { key: 'co', keeps: 'sent' }],
  ['Δp', { key: 'pressure_static_total_external', keeps: 'sent', kind: 'pressurestatic' }],
  ['Effg', { key: 'efficiency_gcv', keeps: 'sent' }],
  ['ExAir', { key: 'excess_air', keeps: 'sent' }],
  ['CO2', { key: 'co2', keeps: 'sent' }],
  ['CO₂', { key: 'co2', keeps: 'sent' }],
  ['AmbCO', { key: 'co_ambient', keeps: 'captured' }],
  ['AT', { key: 'temperature_air', keeps: 'captured', kind: 'temperature' }],
  ['Draught', { key: 'draft', keeps: 'captured', kind: 'pressurestatic' }],
]);

/** A flue gas reading as it is stored: a number, 0 included, or nothing. */
export function checkCombustionValue(value: Reading): number | undefined {
  const number = readingOf(value);
  return Number.isFinite(number) ? number : undefined;
}

/**
 * A test of the flue gas takes the place of the one before it under the stage or cell on the screen, also where it
 * tells less: an efficiency says nothing of another flame. What was typed stays.
 */
export function forgetFlueGas(engine: EngineState, mayGo: (key: HeatingKey) => boolean = () => true): void {
  const { data_heating, source_heating, active_heating_stage_or_cell: stage } = engine;
  for (const key of COMBUSTION_QUANTITIES.map((quantity) => stageKey(quantity, stage)))
    if (source_heating[key] && mayGo(key)) data_heating[key] = source_heating[key] = undefined;
}

/** A document may also hold nothing but a draft. */
const GAS: readonly string[] = ['O2', 'O₂', 'CO2', 'CO₂', 'CO', 'uCO'];

/** Writes a flue gas test under the stage or cell on the screen. */
export function takeFlueGas(engine: RecordsState, channels: readonly Channel[]): void {
  const { data_heating, active_heating_stage_or_cell: stage, collaborators } = engine;
  // CO is captured with the rest, but has no mark.
  const mayTake = (key: HeatingKey): boolean =>
    isFree(engine, 'heating', key) &&
    !(key === stageKey('co', stage) && data_heating[captureMark(stageKey('coaf', stage))]);
  const hasGas = channels.some(({ description = '' }) => GAS.includes(description));
  if (hasGas) forgetFlueGas(engine, mayTake);
  for (const channel of channels) {
    const target = TARGETS.get(channel.description ?? '');
    if (!target) continue;
    const key = keyOf(target, stage);
    if (target.keeps === 'captured' ? data_heating[captureMark(key)] : !mayTake(key)) continue;
    takeResult(engine, 'heating', key, 'Testo', checkCombustionValue(ownValue(channel, target.kind)));
  }
  keepNewerFurnaceReadings(engine);
  if (!hasGas || !combustionCaptured(engine)) return;
  const text = 'The captured readings stay. Clear them in "Combustion Testing" before you take this test again.';
  void collaborators.dialogs.tell('Flue Gas Captured', text, 'OK');
}
