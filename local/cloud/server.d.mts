/**
 * Types startCloud for TypeScript callers, who may leave out any option.
 */
export interface LocalCloud {
  address: string;
  close(): Promise<void>;
}

export function startCloud(options?: {
  port?: number;
  clientId?: number;
  clientSecret?: string;
  reusesConnections?: boolean;
}): Promise<LocalCloud>;
