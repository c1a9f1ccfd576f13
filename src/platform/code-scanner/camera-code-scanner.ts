import type { CodeScanner, ScannedCode } from './code-scanner';

/** Reads codes with the camera, on a phone and in a browser alike. */
export class CameraCodeScanner implements CodeScanner {
  async scan(): Promise<ScannedCode> {
    const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint: Format } =
      await import('@capacitor/barcode-scanner');
    try {
      const { ScanResult: text, format } = await CapacitorBarcodeScanner.scanBarcode({ hint: Format.ALL });
      return { text, format: Format[format] ?? '', cancelled: !text };
    } catch {
      return { text: '', format: '', cancelled: true };
    }
  }
}
