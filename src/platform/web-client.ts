/** One request; the kind of body travels with it. */
export interface WebRequest {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  address: string;
  headers?: Record<string, string>;
  json?: unknown;
  /** Form-encoded; the order is kept. */
  form?: [string, string][];
  /** Multipart; the order is kept. */
  parts?: [string, string | Blob][];
  want?: 'text' | 'bytes';
  /** What it carries is for this address alone: a redirect fails. For JSON bodies. */
  refusesRedirects?: boolean;
}

export interface WebReply {
  status: number;
  text: string;
  bytes?: Blob;
}

/** What a failed request rejects with: never the request's headers or body. */
export class WebError extends Error {
  constructor(
    /** 0 when no connection came about. */
    readonly status: number,
    readonly text: string,
  ) {
    super(`Request failed (${status})`);
    this.name = 'WebError';
  }
}

export interface WebClient {
  /** Rejects with a WebError for failing statuses and without a connection. */
  send(request: WebRequest): Promise<WebReply>;
}
