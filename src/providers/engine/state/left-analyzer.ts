import type { EngineState } from './engine-state';
import { stageOf } from './heating-keys';
import { renewSaved } from './live-readings';

/*
 * A combustion analyzer may go on measuring while the technician leaves a furnace. What it has read last belongs to that
 * furnace, and is gone when its test ends. But he may also carry it along, and measure the next one. That is so
 *
 *  - once its probe was in the air, and is in a flue again;
 *  - once he opens the page of what it measures, or submits that;
 *  - if he returns to the furnace that he has left.
 */

/** Notes that the analyzer of that label measures something new since then, ms. No test holds anything of it yet. */
export function beginAnalyzing(engine: EngineState, label: string, since: number): void {
  engine.analyzing = { since };
  for (const [key, sender] of engine.senders.heating)
    if (sender.label === label && !sender.hasEnded && stageOf(key) === engine.active_heating_stage_or_cell)
      renewSaved(sender);
}

/**
 * Notes that the technician goes on to another furnace. `system`: the key of the one that he leaves, for which all was
 * submitted so far.
 */
export function leaveAnalyzer({ analyzing, senders }: EngineState, system?: string): void {
  if (!analyzing) return;
  analyzing.left ??= { system };
  for (const sender of senders.heating.values()) sender.isResult = undefined;
}

/** To which group the readings of each test belong; those of all other tests are pressures. */
const GROUPS: Partial<Record<string, string>> = {
  combustion: 'combustion_measurements',
  co: 'ambient_measurements',
  delta_t: 'temperature_measurements',
};

/** Whether the analyzer's test, if any, measures readings of that group. */
export const isOfTest = ({ active_heating_mode = '' }: EngineState, group: string): boolean =>
  group === (GROUPS[active_heating_mode] ?? 'pressure_measurements');

/** Notes that the technician works with a group of the present furnace's readings. */
export function measureHere(engine: EngineState, group: string): void {
  if (isOfTest(engine, group)) delete engine.analyzing?.left;
}

/** Notes that the technician goes on with this system. Perhaps it is the one that he had left. */
export function returnToAnalyzer({ analyzing }: EngineState, system?: string): void {
  if (system && analyzing?.left?.system === system) delete analyzing.left;
}
