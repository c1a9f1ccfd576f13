import type { Position } from '../../global-vars/positions';
import type { Collaborators } from './collaborators';

/** m. Some phones tell only the part of the town. Two rough places may be one house. */
const ACCURACY = 250;

/** Where the phone is now, if it knows the house. Nobody is asked for leave. */
export async function exactPosition({ position }: Pick<Collaborators, 'position'>): Promise<Position | undefined> {
  const here = await position(true).catch(() => undefined);
  return here && (here.accuracy ?? 0) <= ACCURACY ? here : undefined;
}
