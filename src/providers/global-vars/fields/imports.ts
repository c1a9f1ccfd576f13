type Reference = string | number | null;

/** What a project knows of its job, if another app has handed that over by a link. */
export interface ImportedJob {
  /** The calling app's scheme, for the way back. */
  source?: string;
  /** ms */
  timestamp_import?: number;
  newInstall?: boolean;
  /** 1 keeps the caller's notes as they are. */
  lockLevel?: number;
  project_id?: Reference;
  project_reference_id?: Reference;
  site_id?: Reference;
  site_reference_id?: Reference;
  customer_id?: Reference;
  customer_reference_id?: Reference;
  equipment_id?: Reference;
  equipment_reference_id?: Reference;
  /** What the job's document said when it last came, as sums. */
  job_document?: unknown;
  /** The key of the system that it is about. The project may have turned to another unit since. */
  job_system?: string;
  /** The job's number in the job-management service. */
  service_titan_job_id?: Reference;
  /** The cloud's project of the job, where that is one of another kind. */
  job_project_id?: Reference;
  /** The caller's own data about the ducts. */
  title24_duct_test?: object;
  title24_system_information?: object;
  title24_test_results?: object;
}

export interface ImportedSystem {
  equipment_id?: Reference;
  equipment_reference_id?: Reference;
}
