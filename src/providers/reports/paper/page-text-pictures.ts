import type { TextType, TypeStyle } from './drawing';
import type { TextPicture, TextPictures } from './text-pictures';

const FONTS: Record<TypeStyle, string> = { normal: '500', bold: '700', bolditalic: 'italic 700' };
/** Pixels to a type size: 8 pt are printed at 540 to the inch. */
const SCALE = 60;
/** Accents and long tails leave the line. */
const ABOVE = 1.2;
const BELOW = 0.5;
const BESIDE = 0.15;

/** Draws texts on a canvas of the web view. */
export class PageTextPictures implements TextPictures {
  private readonly measuring = document.createElement('canvas').getContext('2d');

  widthOf(text: string, style: TypeStyle): number {
    if (!this.measuring) return text.length;
    this.measuring.font = fontOf(style);
    return this.measuring.measureText(text).width / SCALE;
  }

  async draw(text: string, { style = 'normal', colour = '#000000' }: TextType): Promise<TextPicture> {
    const width = this.widthOf(text, style) + 2 * BESIDE;
    const height = ABOVE + BELOW;
    const canvas = document.createElement('canvas');
    canvas.width = Math.ceil(width * SCALE);
    canvas.height = Math.ceil(height * SCALE);
    const context = canvas.getContext('2d');
    if (!context) throw new Error('Nothing can be drawn');
    context.font = fontOf(style);
    context.fillStyle = colour;
    // In a text from right to left the line still begins at its left end.
    context.textAlign = 'left';
    context.fillText(text, BESIDE * SCALE, ABOVE * SCALE);
    const png = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
    if (!png) throw new Error('Nothing was drawn');
    return { picture: new Uint8Array(await png.arrayBuffer()), left: -BESIDE, top: -ABOVE, width, height };
  }
}

const fontOf = (style: TypeStyle): string => `${FONTS[style]} ${SCALE}px Barlow, system-ui, Arial, sans-serif`;
