import { fromDataUrl } from '../../../platform/file-store/blobs';
import { captionOf, PHOTOS } from '../../engine/saved-tests/photos';
import type { TestedRecords } from '../../global-vars/earlier-systems';
import { testsOf } from '../../global-vars/quick-tests/quick-tests';
import type { EquipmentRecord, Photo, PhotoSection } from '../../global-vars/records';
import { isRetaken } from '../../global-vars/system-photos';
import { COMPANY_LOGO, type PhotoManager } from '../../photos/photo-manager';
import type { ReportImage } from '../report-image';

/** More pictures at a time than these fill a phone's memory: `tools/measure-report.mjs` shows what a report takes. */
const AT_ONCE = 3;

/** A section for a report: each picture lies in a file of its own, and takes none of the page's memory. */
export interface SectionOfFiles extends PhotoSection {
  photos: (Photo & { file?: Blob })[];
}

/** What the quick tests of a visit say of their systems, the oldest first; `from`: the test with which they begin. */
export function testedAt(vars: Parameters<typeof testsOf>[0], systemKey: string, from?: string): EquipmentRecord[] {
  const tests = testsOf(vars, systemKey);
  const first = from ? tests.findIndex(({ test_id }) => test_id === from) : 0;
  return tests.slice(Math.max(0, first)).map(({ testInfo }) => (testInfo?.['equipment'] ?? {}) as EquipmentRecord);
}

/** What a report shows of a system's photos. */
export const shownSections = (
  system: EquipmentRecord = {},
  tested?: readonly EquipmentRecord[],
): Record<string, PhotoSection> =>
  Object.fromEntries(
    Object.entries(system.photos ?? {}).map(([key, section]) => [
      key,
      { ...section, photos: section.photos.filter((photo) => !isRetaken(system, photo, tested)) },
    ]),
  );

/**
 * The sections with their pictures, for a report. The records themselves get none, since they are stored, sent and
 * streamed. A photo that cannot be read gets an empty picture, so that no older copy is printed in its place.
 */
export const getImageBase64s = (
  manager: Pick<PhotoManager, 'getBase64'>,
  sections: Record<string, PhotoSection>,
): Promise<Record<string, PhotoSection>> => withPictures(manager, sections, (base64) => ({ base64 }));

/** `getImageBase64s` for any number of photos: the pictures are files, outside the page's memory. */
export const sectionsOfFiles = (
  manager: Pick<PhotoManager, 'getBase64'>,
  sections: Record<string, PhotoSection>,
  progress?: (done: number, all: number) => void,
): Promise<Record<string, SectionOfFiles>> =>
  withPictures(
    manager,
    sections,
    (base64) => (base64.startsWith('data:image/') ? { base64: '', file: fromDataUrl(base64) } : { base64 }),
    progress,
  );

async function withPictures(
  manager: Pick<PhotoManager, 'getBase64'>,
  sections: Record<string, PhotoSection>,
  keep: (base64: string) => Partial<SectionOfFiles['photos'][number]>,
  progress: (done: number, all: number) => void = () => undefined,
): Promise<Record<string, SectionOfFiles>> {
  const filled = Object.fromEntries(
    Object.entries(sections).map(([key, section]) => [
      key,
      { ...section, photos: section.photos.map((photo) => ({ ...photo })) },
    ]),
  );
  const photos = Object.entries(filled).flatMap(([key, section]) => section.photos.map((photo) => ({ key, photo })));
  let next = 0;
  let done = 0;
  const work = async (): Promise<void> => {
    while (next < photos.length) {
      const { key, photo } = photos[next++];
      const { aspect_ratio, base64 } = await manager.getBase64(photo.file_name ?? '', key);
      Object.assign(photo, { aspect_ratio, ...keep(base64) });
      progress(++done, photos.length);
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, work));
  return filled;
}

export async function companyLogo(
  manager: Pick<PhotoManager, 'reduceSizeAndGetBase64'>,
): Promise<ReportImage | undefined> {
  const logo = await manager.reduceSizeAndGetBase64(COMPANY_LOGO);
  return logo && { ...logo, description: 'Company Logo' };
}

/** The photos that stand in the Title 24 documents. */
const TAGGED = [
  'dozidaduzede_id',
  'condenser',
  'air_handler',
  'evaporator',
  'condenser_model_serial',
  'air_handler_model_serial',
  'evaporator_model_serial',
];

/** The photos that the records of a test name by their tags, one after another; those that are not there are left out. */
export async function taggedPhotos(
  manager: Pick<PhotoManager, 'reduceSizeAndGetBase64'>,
  projectKey: string,
  tested: TestedRecords,
): Promise<ReportImage[]> {
  const images: ReportImage[] = [];
  for (const photo of PHOTOS.filter(({ tag }) => TAGGED.includes(tag))) {
    const image = await manager.reduceSizeAndGetBase64(photo.tag, projectKey, undefined, tested).catch(() => undefined);
    if (image) images.push({ ...image, description: captionOf(photo, tested.equipment ?? {}) });
  }
  return images;
}
