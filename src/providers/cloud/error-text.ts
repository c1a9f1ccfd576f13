import { WebError } from '../../platform/web-client';

/** Characters that an alert can show: some servers answer with a whole page. */
const LONGEST = 300;

/** What went wrong, as JSON: a failed request's status and answer, or the service's own words. */
export function errorText(error: unknown): string {
  const json = JSON.stringify(plain(error)) ?? '';
  return json.length > LONGEST ? `${json.slice(0, LONGEST)}…` : json;
}

function plain(error: unknown): unknown {
  if (error instanceof WebError) return { status: error.status, text: error.text };
  return error instanceof Error ? error.message : error;
}
