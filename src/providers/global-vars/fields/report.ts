/** What a project's reports show. */
export interface ReportFields {
  /** The report ends with the photos of the system. */
  show_photo_documentation?: boolean;
}
