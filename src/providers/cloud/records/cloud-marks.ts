import type { GlobalVars } from '../../global-vars/global-vars';
import { areSame, marksOf, withUnderWay, type Marks } from '../../global-vars/storing/marks';
import type { MapName } from '../../global-vars/storing/stored-records';
import type { Known } from './cloud-record';

/*
 * The marks of what the cloud has bear the names of the record's fields, but for these:
 *
 *     under_way      what was sent since, as long as no answer has come
 *     customer_row   of a site: the customer's own row, where the site's record repeats another version of it
 *     tests_row      of a project: its tests have not followed yet
 *     notes_lines    each line of the notes that stand beside it
 */

/** What the cloud has of each record, as far as this phone knows: what was sent, is still under way, and has arrived. */
export class CloudMarks {
  constructor(private readonly vars: GlobalVars) {}

  private get records() {
    return this.vars.recordKeeper.records;
  }

  known(map: MapName, key: string): Known {
    const { records, vars } = this;
    records.versionOf(vars, map, key);
    const now = marksOf(vars[map][key]) ?? {};
    return { now, cloud: records.isHeld(map, key, 'cloud') ? now : records.inCloud(vars, map, key) };
  }

  /** Notes what was read from the cloud, unless that has been noted before. */
  noteRead(map: MapName, key: string, { now, cloud }: Known, before: Marks | undefined): void {
    const isHeld = this.records.isHeld(map, key, 'cloud');
    if (areSame(cloud, isHeld ? now : before)) return;
    if (isHeld) this.records.hold(map, key, 'cloud', -1);
    this.records.noteInCloud(this.vars, map, key, cloud);
  }

  /** Stored before the request goes: it may arrive although its answer doesn't, or although the app ends meanwhile. */
  async noteUnderWay(map: MapName, key: string, before: Marks | undefined, sent: Marks): Promise<void> {
    this.noteSent(map, key, withUnderWay(before, sent));
    await this.vars.storeProjectStructure();
  }

  noteSent(map: MapName, key: string, marks: Marks): void {
    this.records.noteInCloud(this.vars, map, key, marks);
  }

  /**
   * Notes that the cloud has the record as it is here, if it does. While photos were being sent, the record may have
   * changed.
   */
  noteArrived(map: MapName, key: string): void {
    if (this.hasArrived(map, key)) this.records.hold(map, key, 'cloud', this.records.versionOf(this.vars, map, key));
  }

  hasArrived(map: MapName, key: string): boolean {
    const { now, cloud } = this.known(map, key);
    return !!this.vars[map][key]?.cloud_id && areSame(now, cloud);
  }
}
