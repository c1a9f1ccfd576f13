import type { BleCentral, Peripheral } from '../../../platform/ble-central';
import type { DeviceKind } from '../../../platform/device-kind';
import type { ReceiptWriter } from '../../../platform/receipt-writer/receipt-writer';
import { CODE_PAGE, printLogo, receiptBytes, type ReceiptLine } from './receipt';

export interface PrinterNeeds {
  ble: BleCentral;
  device: DeviceKind;
  /** The product's, for the code at the end of a receipt. */
  webAddress: string;
  /** Keeps the probes' scan from cutting off the search for the printer, and brings it back. */
  inPlaceOfScans: <T>(work: () => Promise<T>) => Promise<T>;
  loadReceiptWriter: () => Promise<ReceiptWriter>;
  loadPicture: (address: string) => Promise<HTMLImageElement>;
}

const SERVICE = 'e7810a71-73ae-499d-8c15-faa9aef0c3f2';
const CHARACTERISTIC = 'bef8d6c9-9c21-4c9e-b632-bd58c1009f9f';
const NAME = 'ZV Printer';
const LOGO = 'assets/img/zv-receipt.png';
/** Bytes that Android writes at once. */
const LARGEST_WRITE = 500;
/** Elsewhere the printer takes nothing right after the link has come up, ms. */
const SETTLING = 1_000;
const SEARCH_LIMIT = 15_000;

const after = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Prints receipts on a Bluetooth printer. Failures reach the log alone. */
export class PrintConnect {
  /** Receipts come out one after another. */
  private last = Promise.resolve();

  constructor(private readonly needs: PrinterNeeds) {}

  sendToPrinter(lines: readonly ReceiptLine[], picture?: string | null): void {
    this.make(async (writer, logo) => {
      const [first, second] = await Promise.all([logo, picture ? this.needs.loadPicture(picture) : undefined]);
      return receiptBytes(writer, lines, { logo: first, picture: second }, this.needs.webAddress);
    });
  }

  /** Prints a short receipt, to see whether the printer works. */
  connectPrinter(): void {
    this.make(async (writer, logo) =>
      printLogo(writer.start().codePage(CODE_PAGE), await logo)
        .text('Test Results')
        .newLine()
        .qrCode(this.needs.webAddress)
        .newLine()
        .take(),
    );
  }

  print(bytes: Uint8Array): void {
    this.last = this.last
      .then(() => this.deliver(bytes))
      .catch((error: unknown) => console.warn('Connection closed on printer', error));
  }

  /** Writes one piece, counted from 1, and then the next. */
  async multiWrite(device: Peripheral, bytes: Uint8Array, index: number, count: number): Promise<void> {
    const end = index === count ? bytes.length : index * LARGEST_WRITE;
    const isWritten = await this.write(device, bytes.slice((index - 1) * LARGEST_WRITE, end));
    if (isWritten && index < count) return this.multiWrite(device, bytes, index + 1, count);
    return this.needs.ble.disconnect(device.id);
  }

  private make(receipt: (writer: ReceiptWriter, logo: Promise<HTMLImageElement>) => Promise<Uint8Array>): void {
    const { loadPicture, loadReceiptWriter } = this.needs;
    loadReceiptWriter()
      .then((writer) => receipt(writer, loadPicture(LOGO)))
      .then((bytes) => this.print(bytes))
      .catch((error: unknown) => console.warn('The receipt could not be made', error));
  }

  private async deliver(bytes: Uint8Array): Promise<void> {
    const { ble, device, inPlaceOfScans } = this.needs;
    const printer = await inPlaceOfScans(async () =>
      ble.connect(await this.search(), (error) => console.info('The printer left', error)),
    );
    if (device.system === 'android') return this.multiWrite(printer, bytes, 1, Math.ceil(bytes.length / LARGEST_WRITE));
    await after(SETTLING);
    await this.write(printer, bytes);
    return ble.disconnect(printer.id);
  }

  /** The printer's identifier. The scan ends with the search, whatever its outcome. */
  private search(): Promise<string> {
    return new Promise<string>((resolve, reject) => {
      const end = (): void => {
        clearTimeout(timer);
        void scan.stop();
      };
      const timer = setTimeout(() => {
        end();
        reject(new Error('There is no printer in reach'));
      }, SEARCH_LIMIT);
      const scan = this.needs.ble.startScan(
        { services: [SERVICE], duplicates: false },
        ({ id, name }) => {
          if (name !== NAME) return;
          end();
          resolve(id);
        },
        (error) => {
          end();
          reject(error);
        },
      );
    });
  }

  private async write({ id }: Peripheral, bytes: Uint8Array): Promise<boolean> {
    try {
      await this.needs.ble.write(id, SERVICE, CHARACTERISTIC, bytes);
      return true;
    } catch (error) {
      console.warn('The printer did not take the receipt', error);
      return false;
    }
  }
}
