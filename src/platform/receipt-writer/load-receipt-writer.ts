import type { ReceiptWriter } from './receipt-writer';

/** Letters on a line of the narrowest paper. */
const COLUMNS = 32;

/** Line ends and tabs keep words apart; every other control character goes. */
const printable = (text: string): string => text.replace(/[\t-\r\u0085\u2028\u2029]+/g, ' ').replace(/\p{Cc}/gu, '');

function broken(text: string, width: number): string[] {
  const lines: string[] = [];
  let rest = text;
  while (rest.length > width) {
    const blank = rest.lastIndexOf(' ', width);
    const end = blank > 0 ? blank : width;
    lines.push(rest.slice(0, end));
    rest = rest.slice(blank > 0 ? end + 1 : end);
  }
  return [...lines, rest];
}

/** Loads the encoder when the first receipt is about to be printed. Each receipt takes a writer of its own. */
export async function loadReceiptWriter(): Promise<ReceiptWriter> {
  const { default: Encoder } = await import('@point-of-sale/receipt-printer-encoder');
  const encoder = new Encoder({ language: 'esc-pos', columns: COLUMNS, imageMode: 'raster', newline: '\n' });
  const writer: ReceiptWriter = {
    start: () => (encoder.initialize(), writer),
    codePage: (name) => (encoder.codepage(name as Parameters<typeof encoder.codepage>[0]), writer),
    text: (value) => (encoder.text(printable(value)), writer),
    line(value, width = COLUMNS) {
      for (const part of broken(printable(value), width)) encoder.line(part);
      return writer;
    },
    newLine: () => (encoder.newline(), writer),
    bold: (on) => (encoder.bold(on), writer),
    underline: (on) => (encoder.underline(on), writer),
    align: (side) => (encoder.align(side), writer),
    picture: (image, width, height, dither) => (encoder.image(image, width, height, dither), writer),
    qrCode: (text) => (encoder.qrcode(text), writer),
    take: () => encoder.encode(),
  };
  return writer;
}
