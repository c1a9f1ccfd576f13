import { marksOf, type Marks } from './marks';

/** Who may have a record besides this phone: the cloud, and the office that a program's project is submitted to. */
export const HOLDERS = ['cloud', 'office'] as const;
export type Holder = (typeof HOLDERS)[number];

/** What others have of a record. */
export interface Held {
  /** The number of the record's present content. */
  version: number;
  /** The version that others have. */
  held?: Partial<Record<Holder, number>>;
  /** What others have, while the record differs: if an edit is undone, the record counts as sent again. */
  left?: { version: number; content: string };
  /** What the cloud has of the record, where that is not the present version. */
  inCloud?: Marks;
  /** Gives the content that the cloud has, while a store compares it with the record. */
  before?: () => object;
}

/** Whether somebody has the record as it was last stored. */
export const isHeldBy = ({ held, version }: Held, holder: Holder): boolean =>
  held !== undefined && held[holder] === version;

/** `inCloud` as a text; undefined where the cloud has the record as it is. */
export const marksTextOf = (record: Held): string | undefined =>
  record.inCloud && !isHeldBy(record, 'cloud') ? JSON.stringify(record.inCloud) : undefined;

/** Numbers the contents of one map's records. */
export class Versions {
  private last = 0;

  note(record: Held, before: string, content: string): void {
    if (content === before) return;
    const { held = {}, version } = record;
    if (record.before) record.inCloud = marksOf(record.before());
    if (Object.values(held).includes(version)) record.left = { version, content: before };
    record.version = record.left?.content === content ? record.left.version : ++this.last;
  }
}
