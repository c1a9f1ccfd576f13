import type { EngineState } from './engine-state';
import { COMBUSTION_QUANTITIES, stageKey, stageOf, type HeatingKey } from './heating-keys';
import type { Values } from './held-readings';

/*
 * An analyzer's probe that is pulled out of the flue measures a mixture with air for up to a minute. But its oxygen also
 * rises when the burner gets more air. Until it is clear which of the two it is, the gauges follow the analyzer, and
 * `analyzing.flue` keeps what they showed before. That counts if a test is saved meanwhile, or once the probe is out.
 */

/** Whether the technician has left the readings on the gauges since they were written. */
const isShown = ({ active_heating_stage_or_cell: stage, source_heating }: EngineState): boolean =>
  !!source_heating[stageKey('o2', stage)];

/**
 * To be called before an analyzer's next readings of a flue are written. False if the gauges are to stay as they are
 * until the oxygen no longer rises: the last flue gas is back, or was cleared.
 */
export function followRise(engine: EngineState, label: string, isRising: boolean): boolean {
  const { active_heating_stage_or_cell: stage, analyzing, data_heating, senders, source_heating } = engine;
  if (!analyzing) return true;
  if (!isRising) analyzing.flue = undefined;
  else if (!analyzing.flue) {
    const sent = [...senders.heating].filter(([key, sender]) => sender.label === label && stageOf(key) === stage);
    analyzing.flue = new Map(sent.map(([key]) => [key, [data_heating[key], source_heating[key]]]));
  } else if (!isShown(engine)) analyzing.flue.clear();
  return analyzing.flue?.size !== 0;
}

/**
 * To be called when an analyzer begins in the air, perhaps to be purged. The flue gas that its earlier test has left
 * counts until it measures another one. False if there is none.
 */
export function keepFlueGas(engine: EngineState, label: string): boolean {
  const { active_heating_stage_or_cell: stage, analyzing, data_heating, results, source_heating } = engine;
  const oxygen = stageKey('o2', stage);
  if (!analyzing || source_heating[oxygen] !== label || !results.heating.has(oxygen)) return false;
  const keys = [...COMBUSTION_QUANTITIES, 'draft' as const].map((quantity): HeatingKey => stageKey(quantity, stage));
  analyzing.flue = new Map(keys.map((key) => [key, [data_heating[key], source_heating[key]]]));
  return true;
}

/** Puts the last flue gas back on the gauges, if its oxygen has been rising since. True if there was any. */
export function returnFlueGas(engine: EngineState): boolean {
  const { analyzing, data_heating, source_heating } = engine;
  if (!analyzing?.flue?.size) return false;
  const [data, source]: Values[] = [data_heating, source_heating];
  if (isShown(engine)) for (const [key, [value, label]] of analyzing.flue) [data[key], source[key]] = [value, label];
  analyzing.flue.clear();
  return true;
}
