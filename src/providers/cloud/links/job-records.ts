import type { EquipmentRecord, ProjectRecord, SiteRecord } from '../../global-vars/records';

/** What a job that came by a link becomes. The project's links are set when the records get their keys. */
export interface JobRecords {
  project: ProjectRecord;
  site: SiteRecord;
  equipment: EquipmentRecord;
}

/** What the records say of the moment and the phone. */
export interface Arrival {
  /** When the link came. */
  time: Date;
  /** The calling app's scheme. */
  source?: string;
  /** How many records there will be, these included. */
  sites: number;
  systems: number;
  /** The refrigerant by the name that the calling app gives it. */
  refrigerant(written: string | undefined, staysAsWritten?: boolean): { name: string; hex?: string };
}

export const jobName = (title: string, { time }: Arrival): string =>
  `${title} ${time.toLocaleDateString()} ${time.toLocaleTimeString()}`;
