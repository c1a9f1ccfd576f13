/** A photo that the report knows by its tag. */
export interface ReportImage {
  tag: string;
  /** Width by height. */
  aspect_ratio: number;
  fileName?: string;
  /** A JPEG data URL. */
  base64: string;
  description: string;
}
