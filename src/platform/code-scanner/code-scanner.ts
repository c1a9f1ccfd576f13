/** What the camera has read. */
export interface ScannedCode {
  /** Empty when nothing was read. */
  text: string;
  /** Such as "QR_CODE" or "DATA_MATRIX". */
  format: string;
  cancelled: boolean;
}

export interface CodeScanner {
  /** Shows the camera until a code is read. Never rejects: without a camera or a code the text is empty. */
  scan(): Promise<ScannedCode>;
}
