import type { Position } from '../../global-vars/positions';
import type { Collaborators } from './collaborators';

/** m. Less accurate positions don't tell one house from another: some phones give only the part of the town. */
const ACCURACY = 250;

/** Where the phone is now, if it knows that well enough to tell the house. Never asks the user for permission. */
export async function exactPosition({ position }: Pick<Collaborators, 'position'>): Promise<Position | undefined> {
  const here = await position(true).catch(() => undefined);
  return here && (here.accuracy ?? 0) <= ACCURACY ? here : undefined;
}
