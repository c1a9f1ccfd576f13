import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { DataKey } from '../../../providers/engine/state/keys';
import { isAwaited, stopAwaiting, type LiveState } from '../../../providers/engine/state/live-readings';

/** ms within which a probe in reach is heard, even if its link must be made anew. */
const PATIENCE = 10_000;
const PACE = 100;

/**
 * Whether a probe had time to be heard since the phone was unlocked, but was not: its reading is gone, and can be
 * typed.
 */
export const isPutAway = ({ senders, unlocked }: LiveState, key: DataKey): boolean =>
  !senders.cooling.has(key) && Math.abs(Date.now() - unlocked) > PATIENCE;

/**
 * Right after the phone was unlocked, the readings are those from before: waits until the probes send these again.
 * False if one of them stays silent, which the user is told.
 */
export async function heardAgain(
  engine: LiveState,
  dialogs: Pick<Dialogs, 'brief'>,
  keys: readonly DataKey[],
): Promise<boolean> {
  const awaited = () => keys.filter((key) => isAwaited(engine, key));
  for (let waited = 0; awaited().length && waited < PATIENCE; waited += PACE)
    await new Promise((resolve) => setTimeout(resolve, PACE));
  const silent = awaited();
  for (const key of silent) stopAwaiting(engine, key);
  if (silent.length) void dialogs.brief('The instrument is silent: make sure that it is on and in range');
  return !silent.length;
}
