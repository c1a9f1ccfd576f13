import { inject, InjectionToken } from '@angular/core';
import { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import { DezoradConnect } from '../../../providers/instruments/meters/clamp-meter/dezorad-connect';

/** The clamp meter, as far as it decides which electrical units are offered. */
export interface MeterMode {
  /** Of the latest reading: 1 voltage, 2 current, 3 frequency, 5 capacitance, 6 resistance. */
  readonly mode?: number | string | null;
}

export const CLAMP_METER = new InjectionToken<MeterMode>('ClampMeter', {
  providedIn: 'root',
  factory: () => {
    const [dezorad, bluetooth] = [inject(DezoradConnect), inject(BluetoothConnect)];
    return {
      get mode() {
        return bluetooth.active_dezorad550_device.id ? dezorad.idvm550.mode : dezorad.mode;
      },
    };
  },
});
