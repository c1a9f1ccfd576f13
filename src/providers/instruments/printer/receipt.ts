import type { ReceiptWriter } from '../../../platform/receipt-writer/receipt-writer';

/** A heading, an empty line, a value after its label, or a plain line. */
export interface ReceiptLine {
  type?: string;
  label?: string;
  value?: string;
}

export const CODE_PAGE = 'windows1252';
/** Letters on a line. */
const WIDTH = 32;
const RULE = '-'.repeat(WIDTH);

export const printLogo = (writer: ReceiptWriter, logo: HTMLImageElement): ReceiptWriter =>
  writer.picture(logo, 320, 64, 'atkinson');

function printLine(writer: ReceiptWriter, { type, label, value = '' }: ReceiptLine): void {
  if (type === 'header') writer.bold(true).underline(true).line(value, WIDTH).bold(false).underline(false);
  else if (type === 'newline') writer.newLine();
  else if (label) writer.line(`${label}${label.includes(':') ? '' : ':'} ${value}`, WIDTH);
  else if (value) writer.line(value, WIDTH);
}

interface ReceiptPictures {
  logo: HTMLImageElement;
  /** Stands above the lines, which then have more space between them. */
  picture?: HTMLImageElement;
}

/** The whole receipt as the printer takes it. */
export function receiptBytes(
  writer: ReceiptWriter,
  lines: readonly ReceiptLine[],
  { logo, picture }: ReceiptPictures,
  webAddress: string,
): Uint8Array {
  writer.start().codePage(CODE_PAGE).newLine();
  printLogo(writer, logo).newLine().line(RULE);
  if (picture) writer.picture(picture, 400, 200, 'atkinson');
  writer.newLine();
  for (const line of lines) {
    printLine(writer, line);
    if (picture) writer.newLine();
  }
  writer.align('center').qrCode(webAddress).line('Powered by Zelvora').line(RULE);
  for (let blank = 0; blank < 3; blank++) writer.line(' ');
  return writer.newLine().newLine().newLine().take();
}
