import type { WebRequest } from '../../../platform/web-client';

/** The cloud's collections of files. */
export type FileKind = 'images' | 'zv_files';

/** Leave to send one file straight to the storage service. */
export interface UploadForm {
  upload_form_data: {
    attributes: { action: string };
    inputs: Record<(typeof SIGNED_FIELDS)[number], string>;
  };
  /** The record of the new file, named after its kind. */
  image?: { id: number };
  zv_file?: { id: number };
}

const SIGNED_FIELDS = [
  'key',
  'X-Amz-Credential',
  'X-Amz-Algorithm',
  'X-Amz-Date',
  'Policy',
  'X-Amz-Signature',
] as const;

/** The type that a data URL names; plain Base64 is a PDF. */
export const mimeTypeOf = (data: string): string =>
  ['image/jpeg', 'image/png'].find((type) => data.includes(`${type};base64`)) ?? 'application/pdf';

/** The post to the storage service. It reads the fields in order, the file last. */
export function storageRequest(data: string, { upload_form_data: form }: UploadForm): WebRequest {
  const bytes = Uint8Array.from(atob(data.slice(data.indexOf(',') + 1)), (character) => character.charCodeAt(0));
  return {
    method: 'POST',
    address: form.attributes.action,
    parts: [
      ...SIGNED_FIELDS.map((name): [string, string] => [name, form.inputs[name]]),
      ['file', new Blob([bytes], { type: mimeTypeOf(data) })],
    ],
  };
}
