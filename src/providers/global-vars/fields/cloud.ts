/** What the cloud knows a record by: stored and sent back as it came. */
export type CloudId = number | string;

/** The list with that one at its end, and nowhere else. */
export const withLast = (ids: readonly CloudId[] | undefined, id: CloudId): CloudId[] => [
  ...(ids ?? []).filter((one) => String(one) !== String(id)),
  id,
];

/** What a customer's columns in the cloud say if he has no name and no phone number. */
export const NAMELESS = { s_first_name: 'First Name', s_last_name: 'Last Name', s_phone_number: '0' } as const;

/** Where a partner, whose app started a project by a link, wants its report. */
export interface PartnerCallback {
  /** The partner's bearer token. */
  token?: string;
  onShare?: string;
  onCreate?: string;
}

/** A file's way to the cloud. */
export interface FileSent {
  /** The cloud's number, once it has said that the file is there. */
  id?: number;
  /** The number of a file that has arrived, until the cloud has said so. */
  stored_id?: number;
  /** Its file is gone from this phone, and the user goes without it. */
  dismissed?: boolean;
}

/** The company that owns a record, or the user who has left it on this phone, as long as his company is unknown. */
export interface Owner {
  company_id?: CloudId | null;
  made_by?: string;
}

/** Quick tests that a user has left here when somebody else signed in, and what his cloud has of their project. */
export interface LeftQuickTests extends Owner {
  /** ms: when that was. */
  until: number;
  /** The names of his tests. */
  tests: string[];
  cloud_id?: CloudId | null;
  cloud_id_tests?: CloudId | null;
  record_key?: string;
  in_cloud?: object;
}

interface QuickTest {
  test_id?: string;
  timestamp_created?: number;
}

/** The name by which `tests` lists a quick test. */
export const nameOfTest = ({ test_id, timestamp_created }: QuickTest): string => String(test_id ?? timestamp_created);

/** The tests without those that other users have left on this phone. */
export function ownTests<Test extends QuickTest>(tests: readonly Test[], left: readonly LeftQuickTests[] = []): Test[] {
  const others = new Set(left.flatMap((one) => one.tests));
  return tests.filter((test) => !others.has(nameOfTest(test)));
}

interface CloudFields {
  /** Null once the cloud no longer knows the record. */
  cloud_id?: CloudId | null;
  /**
   * The record's own name, alike in every attempt to create it: when the answer to an attempt is lost, the cloud can
   * tell that the next one means the same record.
   */
  record_key?: string;
  /** Sums of its columns in the cloud as they were written with it. */
  columns_written?: string;
  /** The user who has left the record on this phone, as long as his company is unknown. It is never sent. */
  made_by?: string;
}

/** Sums of texts, by which the phones of a team merge their notes. */
interface NotesOfTeam {
  /** The newest versions that the notes have had. */
  notes_seen?: string[];
  /** Lines that were deleted from them. */
  notes_deleted?: string[];
}

export interface CloudProjectFields extends CloudFields, NotesOfTeam {
  cloud_id_tests?: CloudId | null;
  /** The project as its program opened it, or an earlier `cloud_id`. */
  special_test_cloud_id?: CloudId | null;
  /** The last sync has brought everything to the cloud. Whether that still holds, `isSynced` of the shared state tells. */
  synced?: boolean;
  /** The device's own date text. */
  synced_at?: string;
  /** The company that the project was made for, as far as that was known. */
  company_id?: CloudId | null;
  /** The quick tests that are not the present user's. */
  quick_tests_left?: LeftQuickTests[];
  /** Earlier customers of the quick tests whose records or photos are still to be sent: the keys of their systems. */
  quick_tests_unsent?: string[];
  /** In the quick tests' project: completed projects of which the cloud or an office still lacks something. */
  projects_unsent?: string[];
  /** The project is complete, and its report has not reached the cloud. */
  report_unsent?: boolean;
  /** The marks of what was submitted, as long as the project's office has not answered. */
  submission_unanswered?: object;
  /** The program or the partner has accepted the project, whoever of the team has submitted it. */
  submitted?: boolean;
  /** The cloud's numbers of the systems that its project has had, the present one last, as this phone last heard of them. */
  systems_seen?: CloudId[];
  /** Systems of the site that were offered when the project began: the technician added a new one instead. */
  systems_passed?: CloudId[];
  job_number?: string;
  created_timestamp_iso?: string;
  callback?: PartnerCallback;
  /** The cloud's number of the vacuum gauge's report. */
  zephlon_evacuation_s3_id?: number;
  evacuation_upload?: FileSent;
  /** How far the gauge's reports on the project's earlier systems are, by the keys of these systems. */
  evacuation_uploads?: Record<string, FileSent>;
  /** The names of tests that were deleted or repeated, so that they do not come back from another phone. */
  tests_deleted?: string[];
}

export interface CloudSiteFields extends CloudFields {
  /** The company whose customer lives there. */
  company_id?: CloudId | null;
  /** The job-management service's number of the place. */
  service_titan_location_id?: CloudId | null;
}

export type CloudCustomerFields = CloudFields;

export interface CloudEquipmentFields extends CloudFields, NotesOfTeam {
  /** The company that owns the system. */
  company_id?: CloudId | null;
  /** Of a quick test: the cloud's number of the site with which it was last synced. */
  site_seen?: CloudId | null;
  /** The thermostat's device id. */
  dozidaduzede_id?: string | null;
  /** By file, how far a photo's upload is, if no section lists the photo and only a tag's field names it. */
  photos_sent?: Record<string, FileSent>;
  /** The cloud's numbers of photos that were deleted here, so that they do not come back. */
  photos_deleted?: number[];
  /** The cloud's numbers of photos that are still filed with another customer there, whose they were thought to be. */
  photos_misfiled?: number[];
}
