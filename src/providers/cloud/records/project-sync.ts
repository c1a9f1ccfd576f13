import type { ProjectSubmission } from '../../engine/programs/submission';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { jsonCopy, withoutPictures } from '../../global-vars/copies';
import { writeDate } from '../../global-vars/dates';
import { earlierSystems, isPhotographed } from '../../global-vars/earlier-systems';
import { withLast, type CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import { isGuessed } from '../../global-vars/quick-tests/on-site';
import { forOthers } from '../../global-vars/owners';
import { forgetUnsent, isOfQuickTests } from '../../global-vars/quick-tests/quick-tests';
import { copyPosition } from '../../global-vars/record-defaults';
import type { CustomerRecord, ProjectRecord } from '../../global-vars/records';
import { areSame, CUSTOMER, marksOf, within, withUnderWay, type Marks } from '../../global-vars/storing/marks';
import { forgetUnsentProject } from '../completed-projects';
import type { ProjectFiles } from '../files/project-files';
import { NOT_SAVED } from '../not-saved';
import { reasonNotToSend } from '../ownership';
import type { CloudTransport } from '../transport';
import { CloudMarks } from './cloud-marks';
import { awaitsPhotos, hasPhotoNumbers, hasBecomeOtherKind, takePhotoNumbers } from './cloud-record';
import { missesOwner, saysGone, systemsPath, type Body, type CloudRow } from './cloud-rows';
import { isUntold } from './colleagues-work';
import type { Row } from './columns';
import { ForgottenRecords, ownName } from './forgotten-records';
import { JobUnit, ReadingsWait } from './job-unit';
import { customerBody, equipmentBody, livesAt, nameTests, projectBody, siteBody, testsBody } from './record-bodies';
import { MovedSystems } from './moved-systems';
import { SyncLine, type Begun } from './sync-line';
import { customerMarks, TakingOver, TESTS_ROW } from './taking-over';

/** What all syncs work with. */
export interface SyncServices {
  cloud: CloudTransport;
  vars: GlobalVars;
  files(): ProjectFiles;
  engine(): RAVAzedavo;
  /** Called with the fields of a system that others have corrected. */
  corrected(system: string, fields: string[]): void;
}

/** What all syncs of this run share. */
export interface Tries {
  /** 1 once a project that the cloud had lost has been created anew; the next refusal then counts as a failure. */
  projectsSaveTries: 0 | 1;
}

export interface SyncRequest extends Begun {
  report?: ProjectSubmission;
  /** Whether the user hears what went wrong. */
  alert: boolean;
}

/** Rejects for another company's project, site or system, and tells the user why. */
export async function requireOwn({ cloud, vars }: SyncServices, { project, alert }: SyncRequest): Promise<void> {
  const reason = await reasonNotToSend(cloud, vars, project).catch((error: unknown) => {
    if (alert) cloud.alertCloudDataError('Project');
    throw error;
  });
  if (!reason) return;
  if (alert) cloud.alertOther(...reason);
  throw NOT_SAVED;
}

interface Owners {
  site: CloudId;
  equipment: CloudId;
}

type Kind = Parameters<CloudTransport['alertCloudDataError']>[0];

/**
 * The cloud has refused a record, perhaps because it has lost another one, which was not sent since nothing had changed
 * in it.
 */
class LostInCloud extends Error {}

/** Of a customer taken from the cloud this phone may know no more than his number. */
const isOnlyNumber = (customer: object): boolean =>
  Object.entries(customer).every(([field, value]) => field === 'cloud_id' || (value ?? null) === null);

/** The sync ends with this message, not with a question: the technician can save his readings before the next one. */
const WAITING = [
  'Equipment Replaced',
  'A colleague has chosen other equipment for this project. Your readings are of the equipment before, and in no saved test yet. Save them, or leave the project without them, and try again.',
] as const;

/**
 * One sync of one project: customer, site, equipment, project, tests. Each is created once in the cloud and changed under its
 * id from then on; the id is stored before the next one goes.
 *
 * A record goes only if it was changed on this phone since it was last sent or read, and then what was changed is laid
 * over what the cloud has: other phones and the company's office work on the same records.
 */
export class ProjectSync {
  /** The project's photos and papers had arrived before the sync, so the records were sent with their numbers. */
  hadFiles = false;

  private readonly vars: GlobalVars;
  /** The project's key. */
  private readonly key: string;
  private readonly line: SyncLine;
  private readonly marks: CloudMarks;
  private readonly forgotten: ForgottenRecords;
  private readonly takingOver: TakingOver;
  private readonly unit: JobUnit;

  /** The keys of its system, and of those that it had before. */
  private system = '';
  private earlier: string[] = [];
  private siteRow: CloudRow;
  /** The customer as he was sent. */
  private customer?: Marks;
  /** The cloud has got a new record: all that belong to it are sent as well. */
  private hasNew = false;
  /** Another site was chosen here since the project was last sent. */
  private hasNewSite = true;
  /** The cloud's number of the unit that the project has there. */
  private unitThere?: CloudId;
  /**
   * Other sites where the project's earlier systems stand, with all systems there; undefined for one that was deleted.
   * Each is asked for once: there may be many such systems.
   */
  private readonly otherSites = new Map<CloudId, Row[] | undefined>();
  /** Also sends what the cloud has already. */
  private sendsAll = false;

  constructor(
    private readonly neighbours: SyncServices,
    private readonly tries: Tries,
    private readonly job: SyncRequest,
  ) {
    const { cloud, corrected, engine, vars } = neighbours;
    this.vars = vars;
    this.key = job.project;
    this.marks = new CloudMarks(vars);
    this.takingOver = new TakingOver(vars, this.marks, corrected);
    this.unit = new JobUnit(vars, engine, this.takingOver, this.marks);
    const { siteKey = '' } = vars.projectOf(this.key) ?? {};
    this.line = new SyncLine(cloud, vars, job, siteKey);
    this.forgotten = new ForgottenRecords(vars, this.line);
    this.takeSystems();
  }

  /** An earlier customer of the quick tests has no project of his own. */
  private get project(): ProjectRecord | undefined {
    return this.vars.projects[this.key];
  }

  private takeSystems(): void {
    const project = this.vars.projectOf(this.key);
    this.system = project?.equipmentKey ?? '';
    this.earlier = earlierSystems(this.vars, this.project);
    this.line.setSystems([this.system, ...this.earlier]);
  }

  async save(): Promise<void> {
    if (this.project) nameTests(this.project);
    this.noteNewSite();
    this.hadFiles = this.neighbours.files().haveArrived(this.key);
    try {
      await this.saveChanged();
    } catch (error) {
      if (!(error instanceof LostInCloud)) throw error;
      this.sendsAll = true;
      await this.saveChanged();
    }
    const { key, line, system, vars } = this;
    if (isOfQuickTests(key)) vars.equipment[system].site_seen = vars.sites[line.site]?.cloud_id;
    // If they had arrived, `noteSynced` follows at once, and stores the records.
    if (!this.hadFiles) await this.vars.storeProjectStructure();
  }

  private noteNewSite(): void {
    const { now, cloud } = this.marks.known('projects', this.key);
    this.hasNewSite = !areSame(within(now, 'siteKey'), within(cloud, 'siteKey'));
  }

  private async saveChanged(): Promise<void> {
    let customer = await this.customersSave();
    const isFound = await this.step('Job Site', () => this.forgotten.findSite(customer));
    if (isFound) customer = await this.customersSave();
    const site = await this.sitesSave(customer);
    const { hasNew } = this;
    await this.joinColleague();
    const equipment = await this.equipmentSave(site);
    if (this.project) await this.saveProjectAndTests(site, equipment);
    for (const system of this.earlierOnes()) {
      // That the project is new to the cloud is no reason to send its earlier systems again.
      this.hasNew = hasNew;
      await this.equipmentSave(site, system);
    }
  }

  /** If a colleague has begun the same job meanwhile, its unit gets no second record in the cloud. */
  private async joinColleague(): Promise<void> {
    const { key, project } = this;
    if (!project?.cloud_id || this.unit.knowsUnit(key)) return;
    const row = await this.step('Project', () => this.line.row('projects', project.cloud_id));
    const other = this.isOfOtherProgram(row) ? undefined : await this.step('Equipment', () => this.otherUnit(row));
    if (other && !this.hasTurned()) this.unit.join(key, row!, other);
  }

  /** The systems that the project had before. In the cloud, they belong to the same site. */
  private earlierOnes(): string[] {
    return this.earlier.filter((system) => this.vars.equipment[system]);
  }

  private customersSave(): Promise<CloudId> {
    return this.step('Customer', async () => {
      const { line, marks, vars } = this;
      const { row, merged } = await this.takeCustomer();
      const site = vars.sites[line.site];
      const customer = (site.customer ??= {});
      const { cloud_id } = customer;
      const { now, cloud } = marks.known('sites', line.site);
      const own = (this.customer = within(now, 'customer'));
      if (cloud_id && isOnlyNumber(customer)) return cloud_id;
      const known = customerMarks(cloud);
      const hasMoved = livesAt(row, this.siteRow) && !areSame(within(now, 'location'), within(cloud, 'location'));
      if (row !== null && !hasMoved && this.leavesOut(customer, own, known)) return customer.cloud_id!;
      customer.record_key = this.nameOf(line.site, customer);
      merged.record_key ??= customer.record_key;
      const location = jsonCopy(site.location);
      const body = (isNew: boolean) => customerBody(merged, isNew || hasMoved ? location : undefined)(isNew);
      const underWay = withUnderWay(known, own ?? {});
      marks.noteSent('sites', line.site, { ...(cloud as object), [CUSTOMER]: underWay });
      await vars.storeProjectStructure();
      const id = await this.createOrUpdate('/api/dt/customers', customer, body);
      // The site's record repeats its customer, and goes as well.
      marks.noteSent('sites', line.site, { ...(cloud as object), [CUSTOMER]: own ?? {} });
      return id;
    });
  }

  /** True if the project has followed the cloud to another site. */
  private async followToSite(): Promise<boolean> {
    const { key, line, marks, project, vars } = this;
    const before = line.site;
    const moved = new MovedSystems(vars, marks, line);
    if (this.siteRow === null) await moved.follow(before);
    else if (isOfQuickTests(key)) await moved.followSystem(key, before);
    else if (project && !this.hasNewSite) {
      const row = await line.row('projects', project.cloud_id);
      this.unitThere = row?.['zv_equipment_id'] as CloudId | undefined;
      await moved.followProject(key, before, row);
    }
    line.site = vars.projectOf(key)?.siteKey ?? before;
    return line.site !== before;
  }

  private async takeCustomer(): Promise<{ row: unknown; merged: CustomerRecord }> {
    const { line, takingOver, vars } = this;
    this.siteRow = await line.row('sites', vars.sites[line.site].cloud_id);
    if (await this.followToSite()) return this.takeCustomer();
    const site = vars.sites[line.site];
    const owner = takingOver.otherOwner(line.site, this.siteRow);
    const ownerRow = await line.row('customers', owner);
    if (owner) takingOver.takeOwner(line.site, this.siteRow, ownerRow);
    const row = await line.row('customers', (site.customer ??= {}).cloud_id);
    return { row, merged: jsonCopy(takingOver.takeCustomer(line.site, row)) };
  }

  private sitesSave(customer: CloudId): Promise<CloudId> {
    return this.step('Job Site', async () => {
      const { line, marks, vars } = this;
      const site = vars.sites[line.site];
      const { merged, now, cloud } = this.takingOver.takeRecord('sites', line.site, this.siteRow);
      // The customer may have changed since he was sent: then he alone waits for the next sync.
      const hasCustomer = areSame(within(now, 'customer'), this.customer);
      if (this.leavesOut(site, now, cloud)) return site.cloud_id!;
      site.record_key = this.nameOf(line.site, site);
      const body = siteBody(jsonCopy({ ...merged, record_key: merged.record_key ?? site.record_key }), customer);
      const sent = hasCustomer ? now : { ...(now as object), [CUSTOMER]: this.customer ?? {} };
      await marks.noteUnderWay('sites', line.site, cloud, now);
      const id = await this.createOrUpdate('/api/dt/sites', site, body);
      marks.noteSent('sites', line.site, sent);
      return id;
    });
  }

  private equipmentSave(site: CloudId, key = this.system): Promise<CloudId> {
    return this.step('Equipment', async () => {
      const { line, marks, vars } = this;
      const equipment = vars.equipment[key];
      const found = await this.forgotten.find('equipment', key, site);
      if (found) takePhotoNumbers(found, equipment);
      const listed = this.listedElsewhere(key);
      const there = listed ? null : await line.systemAt(site, equipment.cloud_id);
      // The system may have stood at another site.
      const row = there ?? listed ?? (await line.row('equipment', equipment.cloud_id));
      const hasOwnSite = !there && row && ((await this.isParted(key, row)) || this.isMistaken(key));
      const ownSite = hasOwnSite && (row['zv_site_id'] as CloudId);
      // A system that nobody has placed on a map stands where its site does, unless that is only guessed.
      const isPlaced = equipment.latitude || Number(row?.['lat']) || isGuessed(vars.sites[line.site]);
      if (!ownSite && !isPlaced) copyPosition(vars.sites[line.site], equipment);
      const { merged, now, cloud } = this.takingOver.takeRecord('equipment', key, row);
      if (row && (there || ownSite) && hasPhotoNumbers(row, equipment) && this.leavesOut(equipment, now, cloud))
        return equipment.cloud_id!;
      equipment.record_key = this.nameOf(key, equipment);
      const record_key = merged.record_key ?? equipment.record_key;
      // These notes are this phone's alone: whoever takes over the system must not delete photos for it.
      const own = { photos_misfiled: undefined, customer_given: undefined, parted: undefined, site_seen: undefined };
      const body = equipmentBody(jsonCopy({ ...merged, record_key, ...own }, withoutPictures));
      await marks.noteUnderWay('equipment', key, cloud, now);
      const id = await this.createOrUpdate(systemsPath(ownSite || site), equipment, body);
      marks.noteSent('equipment', key, now);
      return id;
    });
  }

  /**
   * Whether another project's system was chosen here for a while: it stays at its own site, unless photos of this
   * project are still to be sent with it. The other project may no longer be on this phone.
   */
  private isMistaken(key: string): boolean {
    const { vars } = this;
    const system = vars.equipment[key];
    if (!this.earlier.includes(key) || awaitsPhotos(system)) return false;
    const { records } = vars.recordKeeper;
    return !isPhotographed(system, this.key) || records.find(vars, 'projects', 'equipmentKey', key).length > 0;
  }

  /**
   * Whether an earlier system of the project has another site in the cloud, where it stays. So does the present one if a
   * colleague has replaced it.
   */
  private async isParted(key: string, row: Row): Promise<boolean> {
    const isLeft = this.earlier.includes(key) || this.isReplaced(key, row);
    if (this.hasNewSite || !isLeft || awaitsPhotos(this.vars.equipment[key])) return false;
    const id = row['zv_site_id'] as CloudId;
    const { line, otherSites } = this;
    if (!otherSites.has(id))
      otherSites.set(id, (await line.row('sites', id)) ? await line.rowsOf('equipment', id) : undefined);
    return !!otherSites.get(id);
  }

  /** The row of an earlier system that stands where another one does, if nothing is to be sent of it. */
  private listedElsewhere(key: string): Row | undefined {
    const { marks, otherSites, vars } = this;
    const { now, cloud } = marks.known('equipment', key);
    const { cloud_id } = vars.equipment[key];
    if (!otherSites.size || !this.leavesOut({ cloud_id }, now, cloud)) return undefined;
    return [...otherSites.values()]
      .flatMap((systems = []) => systems)
      .find(({ id }) => String(id) === String(cloud_id));
  }

  private isReplaced(key: string, { id }: Row): boolean {
    const isOther = !!this.unitThere && String(this.unitThere) !== String(id);
    return isOther && key === this.system && !this.unit.isChosenHere(this.key);
  }

  /** A project and its tests. */
  private async saveProjectAndTests(site: CloudId, system: CloudId): Promise<void> {
    const { key, marks, takingOver, unit, vars } = this;
    let there = await this.step('Project', async () => {
      await this.forgotten.findProject(key, site, system);
      return this.line.row('projects', this.project?.cloud_id);
    });
    if (this.isOfOtherProgram(there)) there = this.beginCloudProject();
    const { equipment, row } = await this.settleUnit(site, system, there);
    const project = vars.projects[key];
    const { merged, now, cloud } = takingOver.takeRecord('projects', key, row);
    const mustGo = row === null || this.job.report || isUntold(project, row) || unit.otherThere(key, row);
    if (!mustGo && this.leavesOut(project, now, cloud)) return;
    const systems_seen = withLast(merged.systems_seen, equipment);
    const sent = jsonCopy(forOthers({ ...merged, equipmentKey: this.system, systems_seen }));
    // Another site or system may have been chosen since these were sent.
    const went = { ...(now as object), siteKey: marksOf(this.line.site)!, equipmentKey: marksOf(this.system)! };
    const withTests = { ...went, [TESTS_ROW]: 'to follow' };
    project.record_key = this.nameOf(key, project);
    await marks.noteUnderWay('projects', key, { ...(cloud as object), [TESTS_ROW]: 'to follow' }, withTests);
    const id = await this.projectsSave({ site, equipment }, sent);
    project.systems_seen = systems_seen;
    marks.noteSent('projects', key, withTests);
    await this.testsSave(id, sent);
    marks.noteSent('projects', key, went);
    if (this.job.report) delete project.report_unsent;
  }

  private isOfOtherProgram(row: unknown): boolean {
    return hasBecomeOtherKind(row, this.vars.projects[this.key], this.marks.known('projects', this.key).cloud);
  }

  /**
   * Gives this project one of its own in the cloud: the present one there belongs to another program by now, which
   * can't use these tests.
   */
  private beginCloudProject(): undefined {
    const { key, vars } = this;
    const { records } = vars.recordKeeper;
    const project = vars.projects[key];
    project.job_project_id ??= project.cloud_id ?? undefined;
    project.cloud_id = project.cloud_id_tests = project.record_key = undefined;
    records.hold('projects', key, 'cloud', -1);
    records.noteInCloud(vars, 'projects', key, undefined);
  }

  /**
   * Settles which unit the job has. Gives the unit's number in the cloud, and the project's row as it is to be read
   * then.
   */
  private async settleUnit(
    site: CloudId,
    equipment: CloudId,
    row: CloudRow,
  ): Promise<{ equipment: CloudId; row: CloudRow }> {
    let other: CloudRow;
    do {
      while (this.hasTurned()) {
        this.takeSystems();
        await requireOwn(this.neighbours, this.job);
        equipment = await this.equipmentSave(site);
      }
      other = await this.step('Equipment', () => this.otherUnit(row));
    } while (this.hasTurned());
    if (!other) return { equipment, row };
    try {
      const settled = this.unit.settle(this.key, row!, other);
      const { cloud_id } = this.vars.equipmentOf(this.key)!;
      if (this.hasTurned()) equipment = other['id'] as CloudId;
      // Sends what was entered here to the colleague's record of the unit.
      else if (String(cloud_id) !== String(equipment)) equipment = await this.equipmentSave(site);
      this.takeSystems();
      return { equipment, row: settled };
    } catch (error) {
      if (!(error instanceof ReadingsWait)) throw error;
      if (this.job.alert) this.neighbours.cloud.alertOther(...WAITING);
      throw NOT_SAVED;
    }
  }

  /** Whether the project has got another system since its system was sent. */
  private hasTurned(): boolean {
    return !isOfQuickTests(this.key) && this.vars.projects[this.key].equipmentKey !== this.system;
  }

  /** The row of the unit that the cloud's project has, if that is another one than here. */
  private async otherUnit(row: CloudRow): Promise<CloudRow> {
    const id = this.unit.otherThere(this.key, row);
    if (!id) return undefined;
    // The unit may stand at another site by now.
    return (await this.line.systemAt(row!['zv_site_id'] as CloudId, id)) ?? this.line.row('equipment', id);
  }

  private async projectsSave(owners: Owners, sent: ProjectRecord): Promise<CloudId> {
    const { cloud, engine } = this.neighbours;
    const { alert, report } = this.job;
    const project = this.vars.projects[this.key];
    const known = !!project.cloud_id;
    const { cloud_id, record_key } = project;
    const body = projectBody({ ...sent, cloud_id, record_key }, owners, engine().mode, report);
    try {
      return await this.createOrUpdate('/api/dt/projects', project, body, false);
    } catch (error) {
      console.warn('Saving a project:', String(error));
      if (known && saysGone(error) && this.tries.projectsSaveTries === 0) {
        project.special_test_cloud_id = project.cloud_id;
        project.cloud_id = null;
        this.tries.projectsSaveTries = 1;
        return this.projectsSave(owners, sent);
      }
      if (!(known && saysGone(error))) this.lookForLost(error);
      if (alert) cloud.alertCloudDataError('Project');
      if (!known) throw NOT_SAVED;
      this.tries.projectsSaveTries = 0;
      throw error;
    }
  }

  private testsSave(cloudProject: CloudId, sent: ProjectRecord): Promise<CloudId> {
    return this.step('Tests', () => this.line.saveTests(cloudProject, this.vars.projects[this.key], testsBody(sent)));
  }

  /** Runs one of the steps. If it fails, the sync ends, and the user is told which one it was. */
  private async step<T>(kind: Kind, work: () => Promise<T>): Promise<T> {
    try {
      await this.line.requireSame();
      return await work();
    } catch (error) {
      console.warn(`Saving ${kind}:`, String(error));
      this.lookForLost(error);
      if (this.job.alert) this.neighbours.cloud.alertCloudDataError(kind);
      throw NOT_SAVED;
    }
  }

  private lookForLost(error: unknown): void {
    if (!this.sendsAll && missesOwner(error)) throw new LostInCloud();
  }

  /** Whether the cloud has a record as it is here, so that it need not go. */
  private leavesOut({ cloud_id }: { cloud_id?: CloudId | null }, now?: Marks, cloud?: Marks): boolean {
    return !!cloud_id && !this.sendsAll && !this.hasNew && areSame(now, cloud);
  }

  /** The quick tests' records have one name wherever they move. */
  private nameOf(key: string, { record_key }: { record_key?: string }): string | undefined {
    return isOfQuickTests(key) ? (record_key ?? this.vars.newKey()) : ownName(key);
  }

  private async createOrUpdate(
    path: string,
    record: { cloud_id?: CloudId | null },
    body: Body,
    renews = true,
  ): Promise<CloudId> {
    const { cloud_id } = record;
    const id = await this.line.save(path, record, body, renews);
    this.hasNew ||= id !== cloud_id;
    return id;
  }

  /** Sends the systems again, whose photos have just got their numbers. */
  async sendPhotoNumbers(): Promise<void> {
    this.line.requireSameCustomer();
    const site = this.vars.sites[this.line.site]?.cloud_id;
    if (!site) return;
    this.sendsAll = true;
    for (const system of [this.system, ...this.earlierOnes()]) await this.equipmentSave(site, system);
  }

  /** Marks as synced only what was sent: later changes, or another site or system, still wait. */
  async noteSynced(): Promise<void> {
    const { key, line, marks, project, system, vars } = this;
    line.requireSameCustomer();
    if (!project && !(marks.hasArrived('equipment', system) && marks.hasArrived('sites', line.site))) return;
    forgetUnsent(vars, key);
    if (!project) return void (await vars.storeProjectStructure());
    marks.noteArrived('sites', line.site);
    for (const one of [system, ...this.earlier]) marks.noteArrived('equipment', one);
    marks.noteArrived('projects', key);
    if (!project.report_unsent && !project.submission_unanswered) forgetUnsentProject(vars, key);
    project.synced = true;
    project.synced_at = writeDate(new Date());
    await vars.storeProjectStructure();
  }

  /** Only takes over what others have changed: nothing is sent. */
  async takeOver(): Promise<void> {
    const { key, line, system, takingOver, unit, vars } = this;
    await line.requireSame();
    this.noteNewSite();
    await this.takeCustomer();
    takingOver.takeRecord('sites', line.site, this.siteRow);
    const systemRow = await line.row('equipment', vars.equipment[system]?.cloud_id);
    if (vars.equipment[system]) takingOver.takeRecord('equipment', system, systemRow);
    const row = await line.row('projects', this.project?.cloud_id);
    if (!this.project || this.isOfOtherProgram(row)) return;
    // A colleague may have replaced the unit.
    const other = await this.otherUnit(row);
    takingOver.takeRecord('projects', key, other ? unit.settle(key, row!, other) : row);
  }
}
