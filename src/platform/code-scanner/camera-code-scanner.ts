/*
 * Scans through a plugin that is loaded on demand, and turns a failed scan into an empty,
 * cancelled result. A refused camera is also reported through `tell`.
 */
import { cameraRefused } from '../capacitor/refusals';
import type { Refusal } from '../refusal';
import type { CodeScanner, ScannedCode } from './code-scanner';

/** Reads codes with the camera, on a phone and in a browser alike. */
export class CameraCodeScanner implements CodeScanner {
  constructor(private readonly tell: (refusal: Refusal) => void) {}

  async scan(): Promise<ScannedCode> {
    const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint: Format } =
      await import('@capacitor/barcode-scanner');
    try {
      const { ScanResult: text, format } = await CapacitorBarcodeScanner.scanBarcode({ hint: Format.ALL });
      // The enum maps a number back to its name; an unknown number gives an empty format.
      return { text, format: Format[format] ?? '', cancelled: !text };
    } catch (error) {
      // Other failures look like a cancelled scan.
      if ((error as { code?: string }).code === 'OS-PLUG-BARC-0007') this.tell(cameraRefused());
      return { text: '', format: '', cancelled: true };
    }
  }
}
