import type { Position } from '../../global-vars/positions';
import type { Collaborators } from './collaborators';

/** ms in which nobody packs up and drives away. Whoever sleeps for longer may wake elsewhere. */
export const STILL_HERE = 3 * 60_000;

/** m. Some phones tell only the part of the town. Two rough places may be one house. */
const ACCURACY = 250;

/** Where the phone is now, if it knows the house. Nobody is asked for leave. */
export async function exactPosition({
  clock,
  position,
}: Pick<Collaborators, 'clock' | 'position'>): Promise<Position | undefined> {
  const asked = clock.now();
  const here = await position(true).catch(() => undefined);
  return here && (here.accuracy ?? 0) <= ACCURACY && clock.now() - asked <= STILL_HERE ? here : undefined;
}
