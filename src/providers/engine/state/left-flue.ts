import type { EngineState } from './engine-state';
import { stageOf } from './heating-keys';

/*
 * A combustion analyzer may go on measuring while the technician leaves a furnace. What it has read last belongs to that
 * furnace, and is gone when the analyzer stops. But he may also carry it along, and measure the next one. That is so
 *
 *  - once its probe was in the air, and is in a flue again;
 *  - once he opens the page of the flue gas, or submits it;
 *  - if he returns to the furnace that he has left.
 */

/** Notes that the probe of that analyzer is in another flue since then, ms. No test holds anything of it yet. */
export function beginFlue(engine: EngineState, analyzer: string, since: number): void {
  engine.flue = { since };
  for (const [key, sender] of engine.senders.heating)
    if (sender.label === analyzer && stageOf(key) === engine.active_heating_stage_or_cell) sender.isSaved = undefined;
}

/** Notes that the technician goes on to another furnace. `system`: the key of the one that he leaves. */
export function leaveFlue({ flue }: Pick<EngineState, 'flue'>, system?: string): void {
  if (flue) flue.left ??= { system };
}

/** Notes that the technician measures the flue gas of the present furnace. */
export function measureFlue({ flue }: Pick<EngineState, 'flue'>): void {
  delete flue?.left;
}

/** The same, if he has returned to the furnace that he had left. */
export function returnToFlue(engine: Pick<EngineState, 'flue'>, system?: string): void {
  if (system && engine.flue?.left?.system === system) measureFlue(engine);
}
