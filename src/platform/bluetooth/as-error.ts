/** Plugins reject with texts as well. */
export const asError = (error: unknown): Error => (error instanceof Error ? error : new Error(String(error)));
