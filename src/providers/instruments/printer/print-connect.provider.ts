/*
 * Wires the receipt printing service to the platform: Bluetooth, the device kind, the web address
 * from the settings, and the loaders for the receipt writer and the pictures.
 */
import { inject, InjectionToken } from '@angular/core';
import { loadReceiptWriter } from '../../../platform/receipt-writer/load-receipt-writer';
import { BLE_CENTRAL, DEVICE_KIND } from '../../../platform/tokens';
import { APP_SETTINGS } from '../../settings/app-settings.provider';
import { BluetoothConnect } from '../toolbox/bluetooth-connect';
import { PrintConnect } from './print-connect';

async function loadPicture(address: string): Promise<HTMLImageElement> {
  const picture = new Image();
  picture.src = address;
  await picture.decode();
  return picture;
}

/** Made with the first page that prints. */
export const PRINT_CONNECT = new InjectionToken<PrintConnect>('PrintConnect', {
  providedIn: 'root',
  factory: () => {
    const bluetooth = inject(BluetoothConnect);
    return new PrintConnect({
      ble: inject(BLE_CENTRAL),
      device: inject(DEVICE_KIND),
      webAddress: inject(APP_SETTINGS).productURL,
      // The arrow keeps the method bound to its service, since PrintConnect takes it out of its
      // needs and calls it bare.
      inPlaceOfScans: (work) => bluetooth.inPlaceOfScans(work),
      loadReceiptWriter,
      loadPicture,
    });
  },
});
