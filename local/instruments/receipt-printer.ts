/*
 * Turns the bytes sent to a receipt printer back into lines, pictures and QR texts that a test can
 * compare. The simulated printer merely collects the writes; its paper is worked out from all of
 * them each time it is read. The reader goes through the bytes once, and its helpers share one
 * position, so each must consume exactly the bytes of its command.
 */
import type { Instrument } from './bluetooth-world';

export interface PrintedLine {
  text: string;
  bold: boolean;
  underline: boolean;
}

export interface PrintedPicture {
  width: number;
  /** One text per row of dots, "#" where the paper is black. */
  rows: string[];
}

export interface Printed {
  lines: PrintedLine[];
  pictures: PrintedPicture[];
  codes: string[];
}

/** What the paper shows after these ESC/POS bytes. An unknown command throws: a real printer would print rubbish. */
export function readReceipt(bytes: Uint8Array): Printed {
  const printed: Printed = { lines: [], pictures: [], codes: [] };
  const letters = new TextDecoder('windows-1252');
  // The style in force now, whereas line below is the copy taken at the first character of a line.
  // If bold is switched on between "A" and "B", the line "AB" counts as not bold.
  const style = { bold: false, underline: false };
  let at = 0;
  let text = '';
  let line = { ...style };
  const next = (): number => {
    if (at >= bytes.length) throw new Error('The receipt ends within a command');
    return bytes[at++];
  };
  // The low byte comes first: 0x2c, 0x01 gives 300.
  const next16 = (): number => next() + next() * 0x100;

  // Switches may come as numbers or as digits. For bold the lowest bit decides, so 1 and "1" (49)
  // turn it on; for underline the remainder by 48 does, so 0 and "0" (48) turn it off.
  const escape = (): void => {
    const command = String.fromCharCode(next());
    if (command === '@') Object.assign(style, { bold: false, underline: false });
    else if (command === 'E') style.bold = next() % 2 === 1;
    else if (command === '-') style.underline = next() % 48 > 0;
    else if ('atM3!'.includes(command)) next();
    else if (command !== '2') throw new Error(`Unknown command ESC ${command}`);
  };

  const group = (): void => {
    const command = String.fromCharCode(next());
    if (command === '!') next();
    else if (command === 'v') {
      at += 2;
      // The width is sent in bytes of eight dots, so 48 means 384 dots; the height is in rows.
      const width = next16() * 8;
      const height = next16();
      // Reads one row and moves the position on. The padding keeps eight dots for each byte: 0x01
      // gives seven spaces and "#".
      const row = (): string =>
        Array.from({ length: width / 8 }, () => next().toString(2).padStart(8, '0'))
          .join('')
          .replaceAll('0', ' ')
          .replaceAll('1', '#');
      printed.pictures.push({ width, rows: Array.from({ length: height }, row) });
    } else if (command === '(' && next() === 0x6b) {
      const length = next16();
      // The slice starts at the old position, and the same expression moves it past the content,
      // so functions that are not evaluated are skipped whole.
      const content = bytes.slice(at, (at += length));
      // Function 80 of symbol 49 stores the text of a QR code.
      if (content[0] === 49 && content[1] === 80) printed.codes.push(letters.decode(content.slice(3)));
    } else throw new Error(`Unknown command GS ${command}`);
  };

  while (at < bytes.length) {
    const byte = next();
    if (byte === 0x1b) escape();
    else if (byte === 0x1c) next();
    else if (byte === 0x1d) group();
    else if (byte === 0x0a) {
      // An empty line takes the current style, as line still holds that of an earlier one. Text
      // without a line feed after it does not appear among the lines.
      printed.lines.push({ text, ...(text ? line : style) });
      text = '';
    } else if (byte >= 0x20) {
      if (!text) line = { ...style };
      text += letters.decode(Uint8Array.of(byte));
    } else throw new Error(`Unknown control character ${byte}`);
  }
  return printed;
}

/** A receipt printer that keeps what it was sent. */
export class SimulatedPrinter implements Instrument {
  readonly id = 'PRINTER-1';
  readonly uuids = ['e7810a71-73ae-499d-8c15-faa9aef0c3f2'];
  readonly writes: Uint8Array[] = [];

  constructor(readonly name = 'ZV Printer') {}

  onWrite(_characteristic: string, value: Uint8Array): void {
    this.writes.push(value);
  }

  get bytes(): Uint8Array {
    // Joined before reading, because a command may be split between two writes.
    return Uint8Array.from(this.writes.flatMap((bytes) => [...bytes]));
  }

  get paper(): Printed {
    return readReceipt(this.bytes);
  }
}
