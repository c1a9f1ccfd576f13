/**
 * A sync, or the save of a single record, rejects with this when it was refused or has failed. It has told the user why,
 * as far as he is to hear of it: where this is caught, nothing more is told. Scripts from outside know the value.
 */
export const NOT_SAVED = false;
