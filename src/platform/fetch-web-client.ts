import { WebError, type WebClient, type WebReply, type WebRequest } from './web-client';

/** ms: some connections neither answer nor break. A large photo may take minutes. */
const LONGEST = 10 * 60_000;

/** On a device the native layer answers `fetch`, so that no other origin's leave is needed. */
export class FetchWebClient implements WebClient {
  async send(request: WebRequest): Promise<WebReply> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const silence = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new WebError(0, '')), LONGEST);
    });
    try {
      return await Promise.race([this.ask(request), silence]);
    } finally {
      clearTimeout(timer);
    }
  }

  private async ask(request: WebRequest): Promise<WebReply> {
    const { body, type } = bodyOf(request);
    const headers = new Headers(request.headers);
    // The boundary between the parts is known to the browser alone.
    if (request.parts) headers.delete('content-type');
    else if (type && !headers.has('content-type')) headers.set('content-type', type);

    let reply: Response;
    let text = '';
    let bytes: Blob | undefined;
    try {
      reply = await fetch(request.address, {
        method: request.method,
        headers,
        body,
        credentials: 'omit',
        redirect: request.refusesRedirects ? 'error' : 'follow',
      });
      if (reply.ok && request.want === 'bytes') bytes = await reply.blob();
      else text = await reply.text();
    } catch {
      throw new WebError(0, '');
    }
    if (!reply.ok) throw new WebError(reply.status, text);
    return { status: reply.status, text, bytes };
  }
}

function bodyOf(request: WebRequest): { body?: BodyInit; type?: string } {
  if (request.parts) {
    const form = new FormData();
    for (const [name, value] of request.parts) form.append(name, value);
    return { body: form };
  }
  if (request.form)
    return { body: new URLSearchParams(request.form).toString(), type: 'application/x-www-form-urlencoded' };
  if (request.json !== undefined) return { body: JSON.stringify(request.json), type: 'application/json' };
  return {};
}
