import { readFileSync } from 'node:fs';
import { PdfWriter } from './write-pdf';

const FONTS = 'assets/fonts/';
const root = new URL('../../../../', import.meta.url);

/** A writer outside the app: it reads the shipped files from the project, and draws no text pictures. */
export const writerForTests = (): Promise<PdfWriter> =>
  PdfWriter.open({
    load: async (address) =>
      address.startsWith('data:')
        ? new Uint8Array(await (await fetch(address)).arrayBuffer())
        : readFileSync(
            address.startsWith(FONTS)
              ? new URL(`node_modules/@expo-google-fonts/barlow/${address.slice(FONTS.length)}`, root)
              : new URL(`src/${address}`, root),
          ),
    textPictures: {
      widthOf: (text) => text.length,
      draw: async () => ({
        picture: readFileSync(new URL('src/assets/img/reports/calculated.png', root)),
        left: 0,
        top: -1,
        width: 1,
        height: 1,
      }),
    },
  });
