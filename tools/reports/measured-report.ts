/*
 * Makes a system report with photos inside a browser page, one step at a time, so that the cost of
 * a step can be measured from outside. `prepare` draws the photos and runs the steps once;
 * `report` then runs a named step and gives its longest pause and the size of the file. The steps
 * pass their results on through `state`, so they have to run in the order photos, fonts, pages,
 * file.
 */
import { PagePictureTools } from '../../src/platform/picture-tools/page-picture-tools';
import type { FileStore } from '../../src/platform/file-store/file-store';
import type { PhotoSection } from '../../src/providers/global-vars/records';
import { PhotoManager, type PhotoNeeds } from '../../src/providers/photos/photo-manager';
import type { Page } from '../../src/providers/reports/paper/drawing';
import { PageTextPictures } from '../../src/providers/reports/paper/page-text-pictures';
import { PdfWriter } from '../../src/providers/reports/paper/write-pdf';
import { getImageBase64s } from '../../src/providers/reports/photos/equipment-photos';
import { photoPages } from '../../src/providers/reports/photos/photo-pages';
import { SAVED_TESTS, templateFor, usersUnits } from '../../src/providers/reports/saved-tests.fixture';
import { systemReport } from '../../src/providers/reports/system-test/system-report';

/** As a phone's camera gives them with the app's settings. */
const CAMERA = { width: 3024, height: 4032, quality: 0.4 };
const files = new Map<string, Blob>();
/** What ships with the app is near on a phone; here it would come from another process. */
const shipped = new Map<string, Promise<Uint8Array>>();
/**
 * Keeps the promise and not the bytes, so that a second request made while the first is under way
 * shares its fetch.
 */
function load(address: string): Promise<Uint8Array> {
  const known = shipped.get(address);
  if (known) return known;
  const content = fetch(address).then(async (reply) => new Uint8Array(await reply.arrayBuffer()));
  shipped.set(address, content);
  return content;
}

/** A picture with as much detail as a photo has, in its file. */
async function photo(at: number): Promise<Blob> {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, CAMERA);
  const context = canvas.getContext('2d')!;
  // Hue and lightness depend on the place and on `at`, so that the photos differ from one another.
  // The square at 24, 24 of photo 1 has hue 616 % 360 = 256 and lightness 30 + 48 % 40 = 38.
  for (let y = 0; y < CAMERA.height; y += 24)
    for (let x = 0; x < CAMERA.width; x += 24) {
      context.fillStyle = `hsl(${(x * y + at * 40) % 360} 30% ${30 + ((x + y * at) % 40)}%)`;
      context.fillRect(x, y, 24, 24);
    }
  return new Promise((resolve) => canvas.toBlob((file) => resolve(file!), 'image/jpeg', CAMERA.quality));
}

export async function prepare(count: number): Promise<void> {
  for (let at = 0; at < count; at++) files.set(`${at}.jpg`, await photo(at));
  // A first run that is not reported: it fills `shipped`, so that the measured runs don't wait for
  // the same files again.
  for (const step of Object.keys(STEPS)) await STEPS[step]();
}

/** The longest time during which nothing else had its turn, ms; what took less than 50 ms is not noted. */
let longest = 0;
new PerformanceObserver((list) => {
  for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
}).observe({ type: 'longtask' });

const state: { section?: PhotoSection; writer?: PdfWriter; pages?: Page[] } = {};

const STEPS: Record<string, () => Promise<number | void>> = {
  photos: async () => {
    // The casts hide from the compiler that only these members exist; a further one that this step
    // came to use would be undefined.
    const photos = new PhotoManager({
      vars: { betterQualityImages: false },
      files: { read: async (_place: string, name: string) => files.get(name)! } as unknown as FileStore,
      pictures: new PagePictureTools(),
    } as unknown as PhotoNeeds);
    const section = (state.section = {
      name: 'Photos',
      hasNotes: false,
      notes: null,
      photos: [...files.keys()].map((file_name) => ({ tag: '', section: 'all', file_name, aspect_ratio: 1 })),
    });
    await getImageBase64s(photos, { all: section });
  },
  fonts: async () => {
    state.writer = await PdfWriter.open({ load, textPictures: new PageTextPictures() });
  },
  pages: async () => {
    const { face } = state.writer!;
    const settings = usersUnits();
    const { page } = systemReport({ ...SAVED_TESTS.cooling(), template: templateFor(undefined), settings, face });
    state.pages = [page, ...photoPages(face, [state.section!]).pages];
  },
  file: async () => (await state.writer!.write(state.pages!)).size,
};

/** Makes one step of a report. */
export async function report(step: string): Promise<{ longest: number; size: number }> {
  longest = 0;
  // Only the step `file` gives a number; the others count as 0, for which measure.mjs prints no
  // size.
  const size = (await STEPS[step]()) ?? 0;
  // The observer is told of long tasks later, in a turn of its own; without this wait the step's
  // last pause could be missed.
  await new Promise((resolve) => setTimeout(resolve, 50));
  return { longest, size };
}
