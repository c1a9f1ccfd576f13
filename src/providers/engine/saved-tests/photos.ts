import type { TestedRecords } from '../../global-vars/earlier-systems';
import type { EquipmentRecord } from '../../global-vars/records';

/** A photo made small enough to send; `base64` is a JPEG. */
export interface ReducedPhoto {
  tag: string;
  /** Width by height. */
  aspect_ratio: number;
  base64: string;
}

/** Reads the photos that a project's system, or the one that was tested, names by their tags. */
export interface PhotoSource {
  reduceSizeAndGetBase64(
    tag: string,
    projectKey: string,
    fileName?: string,
    tested?: TestedRecords,
  ): Promise<ReducedPhoto | null | undefined>;
}

export type PhotoBlock = Record<string, ReducedPhoto & { description: string }>;

/** Captions by tag; with a unit, its make, model and serial number follow. */
export const PHOTOS: readonly { tag: string; caption: string; unit?: 'condenser' | 'ah' | 'evaporator' }[] = [
  { tag: 'meter', caption: 'Meter' },
  { tag: 'thermostat', caption: 'Thermostat' },
  { tag: 'invoice', caption: 'Invoice' },
  { tag: 'proof_low_income', caption: 'Proof of Low Income' },
  { tag: 'terms_and_conditions', caption: 'Signed Terms and Conditions' },
  { tag: 'dozidaduzede_id', caption: 'Zevar Predict ID' },
  { tag: 'condenser', caption: 'Condenser' },
  { tag: 'air_handler', caption: 'Air Handler' },
  { tag: 'evaporator', caption: 'Evaporator' },
  // How the system was found.
  { tag: 'pre_condenser', caption: 'Condenser (Current Condition)' },
  { tag: 'pre_evaporator', caption: 'Evaporator (Current Condition)' },
  { tag: 'pre_filter', caption: 'Filter (Current Condition)' },
  { tag: 'pre_blower', caption: 'Blower (Current Condition)' },
  { tag: 'condenser_model_serial', caption: 'Condenser', unit: 'condenser' },
  { tag: 'air_handler_model_serial', caption: 'AHU/Furnace', unit: 'ah' },
  { tag: 'evaporator_model_serial', caption: 'Evaporator', unit: 'evaporator' },
  // Of the partner firm's retrofit.
  { tag: 'dryer', caption: 'Driers & Seals' },
  { tag: 'evacuation', caption: 'Evacuation' },
  { tag: 'label', caption: 'Label' },
];

/** What a photo shows, also one of a tag that no table knows. */
export const captionOfTag = (tag: string): string =>
  PHOTOS.find((photo) => photo.tag === tag)?.caption ?? tag.replaceAll('_', ' ');

export function captionOf({ caption, unit }: (typeof PHOTOS)[number], equipment: EquipmentRecord): string {
  if (!unit) return caption;
  const [make, model, serial] = (['make', 'model', 'serial'] as const).map((part) => equipment[`${unit}_${part}`]);
  const details = [make && `${make} `, model && `${model} `, serial && `S/N: ${serial}`].filter(Boolean).join('');
  return details ? `${caption}: ${details}` : caption;
}

/** All photos of a project with their captions, one after another to spare memory; null when they cannot be read. */
export async function processImages(
  photoManager: PhotoSource,
  projectKey: string,
  tested: TestedRecords,
): Promise<PhotoBlock | null> {
  const photos: PhotoBlock = {};
  try {
    for (const photo of PHOTOS) {
      const reduced = await photoManager.reduceSizeAndGetBase64(photo.tag, projectKey, undefined, tested);
      if (!reduced) continue;
      const { tag, aspect_ratio, base64 } = reduced;
      photos[photo.tag] = { tag, aspect_ratio, base64, description: captionOf(photo, tested.equipment ?? {}) };
    }
    return photos;
  } catch {
    return null;
  }
}
