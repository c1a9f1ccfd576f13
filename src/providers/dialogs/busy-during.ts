import type { Dialogs } from './dialogs';

/** ms: some connections neither answer nor break. */
const LONGEST = 60_000;

/** Shows an overlay during the work. After a minute the screen is free again, and the work goes on. */
export async function busyDuring<T>(dialogs: Pick<Dialogs, 'busy'>, text: string, work: Promise<T>): Promise<T> {
  const busy = dialogs.busy(text);
  const timer = setTimeout(() => void busy.close(), LONGEST);
  try {
    return await work;
  } finally {
    clearTimeout(timer);
    await busy.close();
  }
}
