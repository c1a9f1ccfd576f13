import type { jsPDF } from 'jspdf';
import { breathe } from '../../../platform/breathe';
import { bytesOf, fromDataUrl } from '../../../platform/file-store/blobs';
import type { Mark, Page, PictureMark, TextMark, TypeStyle } from './drawing';
import type { TextPictures } from './text-pictures';
import { textWidth, type Typeface } from './typeface';

export interface PdfNeeds {
  /** A file that ships with the app, or a data URL. */
  load(address: string): Promise<Uint8Array>;
  textPictures: TextPictures;
}

const FAMILY = 'Barlow';
const FONTS: Record<TypeStyle, string> = {
  normal: '500Medium/Barlow_500Medium.ttf',
  bold: '700Bold/Barlow_700Bold.ttf',
  bolditalic: '700Bold_Italic/Barlow_700Bold_Italic.ttf',
};
const PICTURES = 'assets/img/reports/';

/** What stands around the number of a photo where the photo itself belongs. No other character of a PDF is beyond a byte. */
const SIGN = '\ue000';

/** The pictures that jsPDF has taken in, in their order. */
interface Pictures {
  collections: { addImage_images: Record<number, { data: unknown }> };
}

/**
 * Stands for a photo in the document. jsPDF asks it for its length and its text, and must count the photo's own bytes
 * without ever holding them: years of photos do not fit into a phone's memory as one text.
 */
const standIn = (length: number, photo: number) => ({
  length,
  toString() {
    return this;
  },
  valueOf: () => SIGN + String(photo) + SIGN,
});

/** What jsPDF knows of an embedded font. */
interface FontFile {
  characterToGlyph(code: number): number;
  widthOfString(text: string, size: number, spacing: number): number;
}

/** Turns pages into a PDF. jsPDF and the fonts load with the first one. */
export class PdfWriter {
  static async open(needs: PdfNeeds): Promise<PdfWriter> {
    const styles = Object.keys(FONTS) as TypeStyle[];
    const [{ jsPDF }, ...files] = await Promise.all([
      import('jspdf'),
      ...styles.map((style) => needs.load(`assets/fonts/${FONTS[style]}`)),
    ]);
    const fonts = styles.map((style, at) => ({ style, content: binaryText(files[at]) }));
    return new PdfWriter(needs, () => {
      // Photos are compressed already, and would be once more.
      const document = new jsPDF({ unit: 'in', format: 'letter', compress: false, putOnlyUsedFonts: true });
      for (const { style, content } of fonts) {
        document.addFileToVFS(FONTS[style], content);
        document.addFont(FONTS[style], FAMILY, style);
      }
      return document;
    });
  }

  /** Measures texts as they will be printed. */
  readonly face: Typeface = { widthOf: (text, style) => this.widthOf(printable(text), style) };
  private readonly fonts: Record<TypeStyle, FontFile>;
  private readonly shipped = new Map<string, Uint8Array>();

  private constructor(
    private readonly needs: PdfNeeds,
    private readonly newDocument: () => jsPDF,
  ) {
    const document = newDocument();
    const font = (style: TypeStyle): FontFile => {
      document.setFont(FAMILY, style);
      return (document.getFont() as unknown as { metadata: FontFile }).metadata;
    };
    this.fonts = { normal: font('normal'), bold: font('bold'), bolditalic: font('bolditalic') };
  }

  /** Writes the pages as they come: later ones may still be in the making. */
  async write(pages: Iterable<Page> | AsyncIterable<Page>): Promise<Blob> {
    const document = this.newDocument();
    const photos: Blob[] = [];
    document.deletePage(1);
    for await (const { width, height, marks } of pages) {
      document.addPage([width, height], width > height ? 'landscape' : 'portrait');
      for (const mark of marks) await this.draw(document, mark, photos);
      // The screen goes on meanwhile.
      await breathe();
    }
    const parts = document.output().split(SIGN);
    return new Blob(
      parts.map((part, at) => (at % 2 ? photos[Number(part)] : bytesOf(part))),
      { type: 'application/pdf' },
    );
  }

  private async draw(document: jsPDF, mark: Mark, photos: Blob[]): Promise<void> {
    if (mark.what === 'text') return this.drawText(document, { ...mark, text: printable(mark.text) });
    if (mark.what === 'picture') return this.drawPicture(document, mark, photos);
    document.setFillColor(mark.colour);
    document.rect(mark.x, mark.y, mark.width, mark.height, 'F');
  }

  private async drawText(document: jsPDF, mark: TextMark): Promise<void> {
    const { text, x, y, size, style = 'normal', colour = '#000000' } = mark;
    document.setFont(FAMILY, style).setFontSize(size).setTextColor(colour);
    if (this.canPrint(text, style)) document.text(text, x, y);
    else await this.drawForeign(document, mark);
  }

  /** A picture of the text, over which lies an invisible one that can be selected and searched. */
  private async drawForeign(document: jsPDF, mark: TextMark): Promise<void> {
    const { text, x, y, size } = mark;
    const { picture, left, top, width, height } = await this.needs.textPictures.draw(text, mark);
    const em = size / 72;
    const page = document.internal as unknown as { write(line: string): void };
    // The stretched text must not stretch what follows.
    page.write(`q /Span <</ActualText <FEFF${utf16(text)}>>> BDC`);
    document.addImage(picture, 'PNG', x + left * em, y + top * em, width * em, height * em, undefined, 'FAST');
    const stretch = textWidth(this.face, text, mark) / textWidth(this.face, 'n', mark);
    document.text('n', x, y, { renderingMode: 'invisible', horizontalScale: stretch });
    page.write('EMC Q');
  }

  private async drawPicture(document: jsPDF, mark: PictureMark, photos: Blob[]): Promise<void> {
    const { picture, file, x, y, width, height } = mark;
    if (file || picture.startsWith('data:')) return this.drawPhoto(document, mark, photos);
    const content = this.shipped.get(picture) ?? (await this.needs.load(PICTURES + picture));
    this.shipped.set(picture, content);
    const format = picture.endsWith('.png') ? 'PNG' : 'JPEG';
    // Under its name a picture that stands in several places is stored once.
    document.addImage(content, format, x, y, width, height, picture, 'FAST');
  }

  /** A photo that cannot be read leaves its place empty. */
  private async drawPhoto(document: jsPDF, mark: PictureMark, photos: Blob[]): Promise<void> {
    const { picture, x, y, width, height } = mark;
    try {
      const file = mark.file ?? fromDataUrl(picture);
      const content = new Uint8Array(await file.arrayBuffer());
      // An empty canvas gives a data URL without a picture.
      if (content[0] !== 0xff || content[1] !== 0xd8) throw new Error('No JPEG');
      document.addImage(content, 'JPEG', x, y, width, height, `photo ${photos.length}`, 'FAST');
      const { addImage_images: taken } = (document.internal as unknown as Pictures).collections;
      taken[Object.keys(taken).length - 1].data = standIn(file.size, photos.length);
      photos.push(file);
    } catch {
      console.warn('A photo was left out of the report');
    }
  }

  private canPrint(text: string, style: TypeStyle): boolean {
    const font = this.fonts[style];
    return [...text].every((character) => {
      const code = character.codePointAt(0) ?? 0;
      return code <= 0xffff && font.characterToGlyph(code) > 0;
    });
  }

  private widthOf(text: string, style: TypeStyle): number {
    return this.canPrint(text, style)
      ? this.fonts[style].widthOfString(text, 1, 0)
      : this.needs.textPictures.widthOf(text, style);
  }
}

/** Control characters and most kinds of blanks have no glyph; an accent belongs to its letter. */
const printable = (text: string): string => text.normalize('NFC').replace(/\p{Cc}+|\p{Zs}/gu, ' ');

const utf16 = (text: string): string =>
  Array.from({ length: text.length }, (_, at) => text.charCodeAt(at).toString(16).padStart(4, '0')).join('');

function binaryText(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192));
  return text;
}
