/** Makes the bytes of a receipt printer. Each call returns the writer. */
export interface ReceiptWriter {
  start(): this;
  codePage(name: string): this;
  /** Texts come out without control characters, which would be commands to the printer. */
  text(value: string): this;
  /** Broken into lines of this width where it is longer. */
  line(value: string, width?: number): this;
  newLine(): this;
  bold(on: boolean): this;
  underline(on: boolean): this;
  align(side: 'left' | 'center' | 'right'): this;
  picture(image: HTMLImageElement, width: number, height: number, dither: 'atkinson'): this;
  qrCode(text: string): this;
  /** The bytes since the last take. */
  take(): Uint8Array;
}
