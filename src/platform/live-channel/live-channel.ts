/** A topic of a server that speaks the Phoenix protocol over a websocket. */
export interface LiveChannelRequest {
  /** A "wss:" address that ends in "/socket". */
  address: string;
  topic: string;
  /** Sent when joining. */
  params: Record<string, string>;
  /** The name of the event that `heard` gets. */
  event: string;
  heard(payload: unknown): void;
  /** How joining went, and what became of the channel later: for the log. */
  noted(what: 'joined' | 'refused' | 'late' | 'closed' | 'failed'): void;
}

export interface LiveChannel {
  /** Leaves the topic; settles once the connection is closed. */
  leave(): Promise<void>;
}

export interface LiveChannels {
  join(request: LiveChannelRequest): Promise<LiveChannel>;
}
