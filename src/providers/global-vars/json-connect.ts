import type { WebClient } from '../../platform/web-client';

/** Reads JSON files: those shipped with the app, and those behind an address. */
export class JSONConnect {
  constructor(private readonly web: WebClient) {}

  /** The file `assets/json/<name>.json`; the web view serves it under this path on every device. */
  async getLocalJSON<T>(name: string): Promise<T> {
    const reply = await fetch(`assets/json/${name}.json`);
    if (!reply.ok) throw new Error(`No file ${name}.json (${reply.status})`);
    return (await reply.json()) as T;
  }

  async getPosts<T>(address: string): Promise<T> {
    return JSON.parse((await this.web.send({ method: 'GET', address })).text) as T;
  }
}
