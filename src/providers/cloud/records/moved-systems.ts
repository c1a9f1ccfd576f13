import { sendFilesAnew } from '../../global-vars/earlier-systems';
import type { CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import { earlierSystemsAt, isOfQuickTests, othersAtSite } from '../../global-vars/quick-tests/quick-tests';
import { beginRecord } from '../../global-vars/quick-tests/record-keys';
import { dropSite, moveSite } from '../../global-vars/quick-tests/sites';
import { defaultSite } from '../../global-vars/record-defaults';
import { STAGING, TEMP, type SiteRecord } from '../../global-vars/records';
import { areSame, CUSTOMER, marksOf, within } from '../../global-vars/storing/marks';
import { isOfProject, noteMisfiled, numbersOf, sendAnew } from '../../global-vars/system-photos';
import { keepSubmission, noteUnsentProject } from '../completed-projects';
import type { CloudSiteRow } from '../look-ups';
import type { CloudMarks } from './cloud-marks';
import type { CloudRow } from './cloud-rows';
import type { CloudKind, Row } from './columns';
import { layOver } from './lay-over';
import { siteOfRow } from './row-records';
import type { SyncLine } from './sync-line';
import { customerMarks, TESTS_ROW } from './taking-over';

/** Who names a site: a project, or the system of an earlier customer of the quick tests. */
type Resident = readonly [map: 'projects' | 'equipment', key: string];

/** Without this answer nothing may be sent, or a site would come back that the office has deleted. */
function answered(row: CloudRow): Row | null {
  if (row === undefined) throw new Error('The cloud gave no record');
  return row;
}

/**
 * A colleague or the office may give a project to another site. It follows on this phone, too, unless another site was
 * chosen here since its last sync.
 *
 * The office may also give a site's systems to other sites, and delete the first one. Projects that the cloud still has
 * at that site then follow their own systems. Where these were deleted, too, or are new to the cloud, the site comes
 * back.
 */
export class MovedSystems {
  private readonly rows = new Map<string, Promise<CloudRow>>();

  constructor(
    private readonly vars: GlobalVars,
    private readonly marks: CloudMarks,
    private readonly line: SyncLine,
  ) {}

  /**
   * To be called for a site that the cloud has no more. All projects leave it together: if it comes back for one of them,
   * the others can't tell any longer that it was deleted.
   */
  async follow(from: string): Promise<void> {
    const { vars } = this;
    const { records } = vars.recordKeeper;
    const residents: Resident[] = [
      ...records.find(vars, 'projects', 'siteKey', from).map((key) => ['projects', key] as const),
      ...earlierSystemsAt(vars, from).map((key) => ['equipment', key] as const),
    ];
    const moves: [Resident, SiteRecord][] = [];
    for (const resident of residents) {
      const site = await this.siteNow(resident, vars.sites[from].cloud_id!);
      if (site) moves.push([resident, site]);
    }
    if (!moves.length) return;
    const keys = moves.map(([, site]) => this.keyOf(site));
    if (new Set(keys).size === 1) this.takeAlong(from, keys[0]);
    for (const [at, [resident]] of moves.entries()) this.move(resident, from, keys[at]);
    this.leave(from);
  }

  /** To be called for a project whose site the cloud still has. `row`: the cloud's project. */
  async followProject(key: string, from: string, row: CloudRow): Promise<void> {
    const site = await this.otherSite(row, this.vars.sites[from].cloud_id);
    if (site) this.moveTo(['projects', key], from, site);
  }

  /**
   * To be called for a quick test whose site the cloud still has: it follows its system. If a project there has that, too,
   * it stays, since a colleague may have chosen the system by mistake.
   */
  async followSystem(key: string, from: string): Promise<void> {
    const { line, vars } = this;
    const system = vars.equipmentOf(key);
    const { cloud_id: before } = vars.sites[from];
    // Another customer was chosen for it here since.
    if (!system?.cloud_id || !before || String(system.site_seen) !== String(before)) return;
    const site = await this.otherSite(await this.row('equipment', system.cloud_id), before);
    const projects = site ? await line.rowsOf('projects', system.cloud_id) : [];
    if (!site || projects.some(({ id }) => String(id) !== String(vars.projects[STAGING].cloud_id))) return;
    if (key === STAGING) this.leaveUnits(from);
    const numbers = new Map(numbersOf(system));
    if (String(site.customer?.cloud_id) !== String(vars.sites[from].customer?.cloud_id)) {
      sendAnew(system, (file) => isOfProject(file, STAGING));
      noteMisfiled(system, numbers);
    }
    this.moveTo([key === STAGING ? 'projects' : 'equipment', key], from, site);
    this.leave(from);
  }

  /** The units that the quick tests' customer had before the present one stay with him. */
  private leaveUnits(from: string): void {
    const { vars } = this;
    const units = earlierSystemsAt(vars, STAGING);
    const siteKey = units.length && from === STAGING ? moveSite(vars) : from;
    for (const unit of units) vars.equipment[unit].siteKey = siteKey;
  }

  private moveTo(resident: Resident, from: string, site: SiteRecord): void {
    const siteKey = this.keyOf(site);
    this.takeCustomerAlong(from, siteKey);
    this.move(resident, from, siteKey, true);
  }

  /** Asked once: a site may have many projects of one system, or many systems that have gone to one site. */
  private row(kind: CloudKind, id: CloudId): Promise<CloudRow> {
    const name = `${kind} ${id}`;
    const row = this.rows.get(name) ?? this.line.row(kind, id);
    this.rows.set(name, row);
    return row;
  }

  /** Where a project stands in the cloud, or else its system, if that is another site. */
  private async siteNow([map, key]: Resident, before: CloudId): Promise<SiteRecord | undefined> {
    const { vars } = this;
    if (map === 'projects' && this.isChosen(key)) return undefined;
    const { cloud_id: id } = (!isOfQuickTests(key) && vars.projects[key]) || {};
    const own = id && (await this.otherSite(answered(await this.row('projects', id)), before));
    if (own) return own;
    const { cloud_id } = (map === 'equipment' ? vars.equipment[key] : vars.equipmentOf(key)) ?? {};
    return this.otherSite(cloud_id ? answered(await this.row('equipment', cloud_id)) : null, before);
  }

  /** Whether another site was chosen for a project since the cloud has got it. */
  private isChosen(key: string): boolean {
    const { now, cloud } = this.marks.known('projects', key);
    const sent = within(cloud, 'siteKey');
    return !!sent && !areSame(within(now, 'siteKey'), sent);
  }

  /** The site that a row of the cloud names, if that is another one and still there. */
  private async otherSite(owned: CloudRow, before: CloudId | null | undefined): Promise<SiteRecord | undefined> {
    const id = owned?.['zv_site_id'] as CloudId | undefined;
    if (!id || !before || String(id) === String(before)) return undefined;
    const row = answered(await this.row('sites', id));
    if (!row) return undefined;
    const zv_customer = await this.row('customers', row['zv_customer_id'] as CloudId);
    return siteOfRow({ ...row, zv_customer } as unknown as CloudSiteRow);
  }

  /** The phone may know the site already. */
  private keyOf(site: SiteRecord): string {
    const { vars } = this;
    const { records } = vars.recordKeeper;
    const known = records.find(vars, 'sites', 'cloud_id', site.cloud_id!);
    const saved = known.find((key) => key !== TEMP && !isOfQuickTests(key));
    if (saved) return saved;
    const key = vars.newKey();
    vars.sites[key] = site;
    records.noteInCloud(vars, 'sites', key, marksOf(site));
    return key;
  }

  /** What was entered here for the same customer, and not sent yet, goes along. */
  private takeAlong(from: string, siteKey: string): void {
    const [before, site] = [this.vars.sites[from], this.vars.sites[siteKey]];
    const [one, other] = [before, site].map(({ customer }) => customer?.cloud_id);
    if (!one || String(one) !== String(other)) return;
    const { now, cloud } = this.marks.known('sites', from);
    const { cloud_id, record_key } = site;
    if (cloud) Object.assign(site, layOver(site, before, cloud, now), { cloud_id, record_key });
  }

  /** What was entered here of the same customer goes along, and is not sent from the previous site as well. */
  private takeCustomerAlong(from: string, siteKey: string): void {
    const { marks, vars } = this;
    const [before, next] = [from, siteKey].map((key) => vars.sites[key].customer ?? {});
    const { now, cloud } = marks.known('sites', from);
    const [here, there] = [within(now, 'customer'), customerMarks(cloud)];
    if (!before.cloud_id || String(before.cloud_id) !== String(next.cloud_id) || areSame(here, there)) return;
    vars.sites[siteKey].customer = layOver(next, before, there, here);
    marks.noteSent('sites', from, { ...(cloud as object), [CUSTOMER]: here ?? {} });
  }

  /** `isThere`: in the cloud, the project stands at that site already. */
  private move([map, key]: Resident, from: string, siteKey: string, isThere = false): void {
    const { marks, vars } = this;
    const { records } = vars.recordKeeper;
    const record = vars[map][key];
    // Another site may have been chosen meanwhile.
    if (record?.siteKey !== from) return;
    const turn = () => records.changeQuietly(vars, map, key, () => (record.siteKey = siteKey));
    if (map === 'equipment') return turn();
    keepSubmission(vars, key, () => {
      if (key !== STAGING) sendFilesAnew(vars, key, siteKey, false);
      turn();
    });
    const project = vars.projects[key];
    const { now, cloud } = marks.known('projects', key);
    // An office that has accepted the project needs nothing new.
    if (records.isHeld('sites', from, 'office'))
      records.hold('sites', siteKey, 'office', records.versionOf(vars, 'sites', siteKey));
    // In the cloud, the project still names the deleted site.
    if (cloud && !isThere)
      marks.noteRead('projects', key, { now, cloud: { ...(cloud as object), [TESTS_ROW]: 'to follow' } }, cloud);
    if (project.completed) noteUnsentProject(vars, key);
  }

  /** Deletes the site here, too, unless somebody still needs it. */
  private leave(from: string): void {
    const { marks, vars } = this;
    const { records } = vars.recordKeeper;
    if (from === STAGING) {
      if (vars.projects[STAGING].siteKey === STAGING) return;
      if (othersAtSite(vars).length) moveSite(vars);
      return beginRecord(vars, 'sites', defaultSite());
    }
    const isNamed = (['projects', 'equipment'] as const).some((map) => records.find(vars, map, 'siteKey', from).length);
    if (isOfQuickTests(from)) dropSite(vars, from);
    else if (!isNamed && vars.activeSite !== from && marks.hasArrived('sites', from)) delete vars.sites[from];
  }
}
