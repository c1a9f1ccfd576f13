import { inject, InjectionToken } from '@angular/core';
import { isEntered, type Loose } from '../../../providers/engine/formulas/presence';
import { TECConnect } from '../../../providers/instruments/meters/manometer/dg1000-connect';

/** The latest values of the wireless manometer, which its driver keeps up to date. */
export interface Manometer {
  readonly connected: boolean;
  /** CFM in the airflow modes. */
  readonly channel_b_value?: number | null;
  readonly channel_b_mode?: number | string | null;
  readonly nsop_value?: number | null;
  readonly flow_device?: string | null;
  readonly flow_device_config?: string | null;
}

/** Nothing while the app knows no manometer. */
export const MANOMETER = new InjectionToken<Manometer | undefined>('Manometer', {
  providedIn: 'root',
  factory: () => inject(TECConnect, { optional: true }) ?? undefined,
});

const AIRFLOW_MODES: readonly Loose[] = [1, 12];

export const measuresAirflow = (manometer?: Manometer): manometer is Manometer =>
  Boolean(manometer?.connected) &&
  isEntered(manometer?.channel_b_mode) &&
  AIRFLOW_MODES.includes(Number(manometer?.channel_b_mode));
