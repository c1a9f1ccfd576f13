import type { Observable } from 'rxjs';

export interface NetworkStatus {
  /** 'none' when offline, else 'wifi', '4g' and so on. */
  type(): string;
  readonly changes: Observable<'lost' | 'back'>;
}
