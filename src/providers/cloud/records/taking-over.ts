import type { CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import { isRecord, type CustomerRecord, type ProjectRecord } from '../../global-vars/records';
import { HOLDERS } from '../../global-vars/storing/holders';
import { isNote } from '../../global-vars/storing/content';
import { mended } from '../../global-vars/storing/kinds';
import { areSame, CUSTOMER, marksOf, movedOn, within, type Marks } from '../../global-vars/storing/marks';
import type { MapName, RecordMaps } from '../../global-vars/storing/stored-records';
import { customerOfRow } from './row-records';
import type { CloudMarks } from './cloud-marks';
import { compare, type Compared, type Known } from './cloud-record';
import type { Row } from './columns';
import { namesIn, stepsTo } from './lay-over';
import { followColleagues } from './colleagues-work';

/** A field among a project's marks, as long as its tests have not followed. */
export const TESTS_ROW = 'tests_row';

/** The links to this phone's own records, and a system's photos, which belong to the phone and the project that took them. */
const OWN = /^(siteKey|equipmentKey|unreadable|photos?|photo_.*)$/;
const isOwn = (field: string): boolean => isNote(field) || OWN.test(field);

const specials = (marks: Marks | undefined): object =>
  Object.fromEntries(
    [CUSTOMER, TESTS_ROW].flatMap((name) => (within(marks, name) ? [[name, within(marks, name)]] : [])),
  );

export const customerMarks = (cloud: Marks | undefined): Marks | undefined =>
  within(cloud, CUSTOMER) ?? within(cloud, 'customer');

/**
 * Lets the phone take over what others have changed in the cloud, but for what was changed here. That is no change of
 * this phone's, so nothing counts as unsent by it.
 *
 * Each field by itself; "was": in the cloud, when this phone last sent or read it.
 *
 *     was    here   there   result
 *     old    old    old     old: nothing to do
 *     old    old    new     new: taken over, and not sent
 *     old    mine   old     mine: still to be sent
 *     old    mine   new     mine: still to be sent, over the new one
 *     -      mine   new     mine: neither sent nor read before
 *
 * What was sent without an answer is "was" as soon as "there" is no longer the old one.
 */
export class TakingOver {
  constructor(
    private readonly vars: GlobalVars,
    private readonly marks: CloudMarks,
    /** Called with the fields of a system that others have corrected. */
    private readonly tellCorrected: (system: string, fields: string[]) => void,
  ) {}

  /** Gives the record as it is to be sent; `row`: what the cloud has of it, if that could be read. */
  takeRecord<Map extends MapName>(map: Map, key: string, row: unknown): Known & { merged: RecordMaps[Map][string] } {
    const ours = this.vars[map][key] as RecordMaps[Map][string];
    const { now, cloud } = this.marks.known(map, key);
    if (!isRecord(row)) return { merged: ours, now, cloud };
    const { merged, known, now: own, differs } = compare(map, row, ours, { now, cloud });
    const next = mended(map, { ...merged });
    const project = map === 'projects' && (ours as ProjectRecord);
    const tests = project && namesIn(project.tests);
    const after = this.take(map, key, stepsTo(next, ours, now, isOwn), now);
    const { notes_deleted, notes_seen } = next;
    if (notes_seen) Object.assign(ours, { notes_deleted, notes_seen });
    const marks = { ...(marksInCloud(known, own, after, differs) as object), ...specials(cloud) };
    this.marks.noteRead(map, key, { now: after, cloud: known || !areSame(now, after) ? marks : undefined }, cloud);
    if (map === 'equipment' && after !== now) this.tell(key, now, after);
    if (project) followColleagues(project, merged as ProjectRecord, row, tests !== namesIn(project.tests));
    return { merged, ...this.marks.known(map, key) };
  }

  /** `takeRecord` for a site's customer, who has a row of his own. */
  takeCustomer(key: string, row: unknown): CustomerRecord {
    const { customer = {} } = this.vars.sites[key];
    const { now, cloud } = this.marks.known('sites', key);
    if (!isRecord(row)) return customer;
    const before = within(now, 'customer');
    const there = customerMarks(cloud);
    const compared = compare('customers', row, customer, { now: before, cloud: there });
    const { merged, known, differs } = compared;
    const after = this.take('sites', key, stepsTo(merged, customer, before, isNote), now);
    const next = within(after, 'customer');
    const marks = marksInCloud(known, compared.now, next, differs);
    if (after === now && areSame(marks, there)) return merged;
    // That the office has corrected its customer is no reason to send the site.
    const repeated = movedOn(within(cloud, 'customer'), before, next);
    const others = Object.entries(cloud ?? {}).filter(([name]) => name !== CUSTOMER && name !== 'customer');
    const has = {
      ...Object.fromEntries(others),
      ...(repeated && { customer: repeated }),
      ...(!areSame(marks, repeated) && { [CUSTOMER]: marks ?? {} }),
    } as Marks;
    this.marks.noteRead('sites', key, { now: after, cloud: has }, cloud);
    return merged;
  }

  /** The number of the customer to whom the office has given the site since. */
  otherOwner(key: string, siteRow: unknown): CloudId | undefined {
    const owner = isRecord(siteRow) && (siteRow['zv_customer_id'] as CloudId | undefined);
    const { cloud_id: id } = this.vars.sites[key].customer ?? {};
    return owner && id && String(id) !== String(owner) ? owner : undefined;
  }

  /** Puts that customer in the place of the previous one, unless the previous one was changed here. `row`: his own. */
  takeOwner(key: string, siteRow: unknown, row: Row | null | undefined): void {
    const id = this.otherOwner(key, siteRow);
    const { now, cloud } = this.marks.known('sites', key);
    if (!id || !row || !areSame(within(now, 'customer'), customerMarks(cloud))) return;
    const site = this.vars.sites[key];
    const after = this.take('sites', key, [() => (site.customer = customerOfRow({ ...row, id }))], now);
    const customer = within(after, 'customer') ?? {};
    this.marks.noteRead('sites', key, { now: after, cloud: { ...(cloud as object), [CUSTOMER]: customer } }, cloud);
  }

  private take(map: MapName, key: string, steps: (() => void)[], now: Marks): Marks {
    if (!steps.length) return now;
    const { records } = this.vars.recordKeeper;
    const holders = HOLDERS.filter((holder) => records.isHeld(map, key, holder));
    for (const step of steps) step();
    const version = records.versionOf(this.vars, map, key);
    for (const holder of holders) records.hold(map, key, holder, version);
    return marksOf(this.vars[map][key]) ?? {};
  }

  private tell(key: string, before: Marks, after: Marks): void {
    const fields = Object.keys({ ...(before as object), ...(after as object) });
    const isNew = (field: string): boolean => !areSame(within(before, field), within(after, field));
    try {
      this.tellCorrected(key, fields.filter(isNew));
    } catch (error) {
      console.error('A corrected system:', error);
    }
  }
}

/**
 * The marks of what the cloud has once the phone has taken over. If nothing tells which of record and column is newer,
 * both are sent again: the older one still counts as the cloud's.
 */
function marksInCloud(
  known: Marks | undefined,
  before: Marks | undefined,
  after: Marks | undefined,
  differs: Compared<object>['differs'],
): Marks | undefined {
  const marks = movedOn(known, before, after);
  return differs ? movedOn(marks, differs.newer, differs.older) : marks;
}
