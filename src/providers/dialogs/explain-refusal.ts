import { Refusal } from '../../platform/refusal';
import type { Dialogs } from './dialogs';

/** Tells the user what to change in the phone's settings, and leads there. False for a failure of another kind. */
export async function explainRefusal(dialogs: Pick<Dialogs, 'ask'>, failure: unknown): Promise<boolean> {
  if (!(failure instanceof Refusal)) return false;
  const answer = await dialogs.ask(failure.title, failure.message, ['Dismiss', 'Open Settings'], { in: 'message' });
  if (answer === 'Open Settings')
    await failure.openSettings().catch((error: unknown) => console.warn('The settings did not open', error));
  return true;
}
