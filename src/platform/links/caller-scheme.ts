/** Schemes that lead to web pages, files or parts of the system and not to an app that sent a job. */
const FOREIGN = ['http', 'https', 'file', 'data', 'javascript', 'intent', 'content'];

/**
 * The scheme of the app that sent a job, to which the results go back; null for what cannot be one. It came in a link
 * that anybody can send. No standard allows the underscore, but phones open such schemes, and callers use them.
 */
export const callerScheme = (source: unknown): string | null =>
  typeof source === 'string' && /^[A-Za-z][A-Za-z0-9+._-]*$/.test(source) && !FOREIGN.includes(source.toLowerCase())
    ? source
    : null;
