import { writeAt } from './answer-paths';

/**
 * Records in which each of these answers is its own name, such as "site.customer.phone": wherever one ends up, it says
 * where it comes from. `answers` are those that must be of another kind.
 */
export function filledIn<T extends object>(
  places: readonly string[] | Record<string, string>,
  answers: Record<string, unknown> = {},
): T {
  const records = {};
  for (const place of Object.values(places)) writeAt(records, place, place);
  for (const [place, answer] of Object.entries(answers)) writeAt(records, place, answer);
  return records as T;
}
