/** What a technician puts on a system and takes off again, and its time constant in seconds. */
const SETTLING = {
  /** A hose is vented when it comes off. */
  Gauges: 0.3,
  'Pipe clamps': 10,
  'Air probes': 15,
  'Outdoor probe': 15,
  Manometer: 0.3,
  'Analyzer probe': 10,
  'Analyzer hose': 0.3,
  'Clamp meter': 0.3,
};
export type Attached = keyof typeof SETTLING;
export const ATTACHED = Object.keys(SETTLING) as Attached[];

/** "in place" is where the reading belongs. An analyzer's probe can also be in the flue while the room is tested. */
export type Place = 'in place' | 'taken off' | 'in the flue';
export const placesOf = (what: Attached): Place[] => [
  'in place',
  'taken off',
  ...(what === 'Analyzer probe' ? (['in the flue'] as const) : []),
];

/** Time constants after which nothing is left of where an instrument was before. */
const SETTLED = 6;

/** Where the instruments are. One that has been moved approaches its new readings, as real ones do. */
export class Places {
  /** How many times faster than real ones they settle; with `Infinity`, at once. */
  pace = 1;
  private readonly moves = new Map<Attached, { place: Place; since: number }[]>();

  /** Without a time, it is put there now. */
  readonly put = (what: Attached, place: Place, since = Date.now()): void => {
    this.moves.set(what, [...(this.moves.get(what) ?? []), { place, since }]);
  };

  /** What an instrument shows, by what it would show at each place; undefined stands for no value. */
  shown<T extends number | undefined>(what: Attached, at: (place: Place) => T): T {
    const moves = this.moves.get(what) ?? [];
    return moves.reduce((before, { place, since }, turn) => {
      const until = moves[turn + 1]?.since ?? Date.now();
      const passed = (Math.max(0, until - since) / 1000 / SETTLING[what]) * this.pace;
      const after = at(place);
      // Without any time, an infinite pace gives no number.
      if (!(passed < SETTLED)) return after;
      if (before === undefined || after === undefined) return before ?? after;
      return (after + (before - after) * Math.exp(-passed)) as T;
    }, at('in place'));
  }
}
