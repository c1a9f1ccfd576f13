/** A value as it may stand in a family of the engine or arrive from an entry. */
export type Loose = number | string | boolean | null | undefined;

/** In the engine 0 is a reading; only an empty or cleared key is none. */
export const hasReading = (value: Loose): boolean =>
  value !== null && value !== undefined && value !== '' && !Number.isNaN(Number(value));

/** In most calculations 0 counts as absent. */
export const isEntered = (value: Loose): boolean => hasReading(value) && Number(value) !== 0;

/** In stored records 0, false and the empty text are unset. */
export const isSet = (value: unknown): boolean => Boolean(value);
