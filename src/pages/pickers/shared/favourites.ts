import type { Move } from '../../../components/rows/choice-list';

/**
 * The list after a drag among its shown entries. Those that are not shown keep their place: the moved one goes before
 * the entry whose row now follows it, or to the end.
 */
export function moveFavourite<T>(list: readonly T[], shown: readonly T[], { from, to }: Move): T[] {
  const rows = [...shown];
  const moved = rows.splice(from, 1);
  rows.splice(to, 0, ...moved);
  const others = list.filter((entry) => !moved.includes(entry));
  const following = to + 1 < rows.length ? others.indexOf(rows[to + 1]) : others.length;
  others.splice(following, 0, ...moved);
  return others;
}
