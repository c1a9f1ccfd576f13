import type { TextType, TypeStyle } from './drawing';

/** A text as a picture; its measures are in type sizes, from the left end of the baseline. */
export interface TextPicture {
  /** PNG. */
  picture: Uint8Array;
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Texts in scripts that the embedded typeface lacks, drawn with the device's own fonts. */
export interface TextPictures {
  /** In type sizes. */
  widthOf(text: string, style: TypeStyle): number;
  draw(text: string, type: TextType): Promise<TextPicture>;
}
