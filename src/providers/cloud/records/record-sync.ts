import type { ProjectSubmission } from '../../engine/programs/submission';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { isWrittenOver } from '../../engine/visit/next-flat';
import { jsonCopy, withoutPictures } from '../../global-vars/copies';
import { writeDate } from '../../global-vars/dates';
import { earlierSystems, isPhotographed } from '../../global-vars/earlier-systems';
import { withLast, type CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import { forOthers } from '../../global-vars/owners';
import { copyPosition } from '../../global-vars/record-defaults';
import { forgetUnsent, isOfQuickTests, noteUnsent, NOTED_SITE } from '../../global-vars/quick-tests';
import {
  STAGING,
  TEMP,
  type CustomerRecord,
  type EquipmentRecord,
  type ProjectRecord,
  type SiteRecord,
} from '../../global-vars/records';
import { areSame, CUSTOMER, within, withUnderWay, type Marks } from '../../global-vars/storing/marks';
import type { ProjectFiles } from '../files/project-files';
import type { CloudTransport } from '../transport';
import { awaitsPhotos, hasPhotoNumbers, isOtherKind, missesOwner, olderRow, saysGone } from './cloud-record';
import type { CloudKind, Row } from './columns';
import { claim, reasonToKeep } from '../ownership';
import { JobUnit, ReadingsWait } from './job-unit';
import {
  customerBody,
  emptyEquipmentBody,
  equipmentBody,
  nameTests,
  projectBody,
  siteBody,
  testsBody,
} from './record-bodies';
import { CloudMarks } from './cloud-marks';
import { saveRow, systemAt, systemsAt, type Body } from './cloud-rows';
import { isUntold } from './colleagues-work';
import { customerMarks, TakingOver, TESTS } from './taking-over';

/** What the user hears of a sync: nothing, how it went, or only what went wrong. */
export type SyncAlert = boolean | 'failures';

/** One sync of one project. */
interface Job {
  project: string;
  report?: ProjectSubmission;
  alert: SyncAlert;
  /** It ends with the sign-in that began it. */
  signIn?: string | null;
}

/** Of work that nobody waits for any longer. */
interface Turn {
  isOver?: boolean;
}

type Served = readonly [SiteRecord | undefined, EquipmentRecord | undefined];

/** The sync of a project that has begun: another site or system chosen meanwhile goes with the next one. */
interface Work extends Job {
  site: string;
  equipment: string;
  /** Those that the project had before. */
  earlier: string[];
  /** The customer as he went. */
  customer?: Marks;
  /** Its photos and papers had arrived before, so that the records named them rightly. */
  hadFiles: boolean;
  /** What the cloud has of the site. */
  siteRow?: unknown;
  /** The quick tests may turn to another customer meanwhile, who has nothing to do with this one. */
  served?: Served;
  /** ms: when somebody else had left his quick tests here last. */
  left?: number;
  /** Something did not go, since the cloud has it. */
  hasLeftOut?: boolean;
  /** The cloud has got a new record: all that belong to it go as well. */
  hasNew?: boolean;
  /** Nothing is left out. */
  sendsAll?: boolean;
  turn?: Turn;
}

interface Owners {
  site: CloudId;
  equipment: CloudId;
}

/** The cloud has lost a record that was left out, and therefore refuses another one. */
class LostInCloud extends Error {}

function lookForLost({ hasLeftOut, sendsAll }: Partial<Work>, error: unknown): void {
  if (hasLeftOut && !sendsAll && missesOwner(error)) throw new LostInCloud();
}

function idOfTenant({ cloud_id }: { cloud_id?: CloudId | null } = {}): CloudId {
  if (!cloud_id) throw new Error('A neighbour is being entered');
  return cloud_id;
}

type Kind = Parameters<CloudTransport['alertCloudDataError']>[0];

/** Every phone has records of these two keys: to the cloud they would all be the same. */
const ownName = (key: string): string | undefined => (key === STAGING || key === TEMP ? undefined : key);

/** Of a customer taken from the cloud this phone may know no more than the number. */
const isOnlyNumber = (customer: object): boolean =>
  Object.entries(customer).every(([field, value]) => field === 'cloud_id' || (value ?? null) === null);

/** Nobody is asked in the middle of a sync: he may save them first. */
const WAITING = [
  'Equipment Replaced',
  'A colleague has chosen other equipment for this project. Your readings are of the equipment before, and in no saved test yet. Save them, or leave the project without them, and try again.',
] as const;

/** ms: some connections neither answer nor break. */
const LONGEST_SYNC = 5 * 60_000;
/** ms for which a submission waits for what others have changed. */
const PATIENCE = 10_000;

/** Waits for the earlier sync, but not for ever. */
const settled = (earlier: Promise<unknown>): Promise<void> =>
  new Promise((resolve) => {
    const timer = setTimeout(resolve, LONGEST_SYNC);
    void earlier.then(() => {
      clearTimeout(timer);
      resolve();
    });
  });

/**
 * Copies a project and the records that it links to into the cloud: customer, site, equipment, project, tests. Each is
 * created once and changed under its id from then on; the id is stored before the next one goes.
 *
 * A record goes only if it was changed on this phone since it was last sent or read, and then what was changed is laid
 * over what the cloud has: other phones and the company's office work on the same records.
 */
export class RecordSync {
  /** 1 once a project that the cloud had lost has been created anew; the next refusal then counts as a failure. */
  projectsSaveTries: 0 | 1 = 0;
  private latest: Promise<unknown> = Promise.resolve();
  private readonly marks: CloudMarks;
  private readonly takingOver: TakingOver;
  private readonly unit: JobUnit;

  constructor(
    private readonly cloud: CloudTransport,
    private readonly vars: GlobalVars,
    private readonly mode: () => string,
    private readonly files: () => ProjectFiles,
    corrected: (system: string, fields: string[]) => void,
    engine: () => RAVAzedavo,
  ) {
    this.marks = new CloudMarks(vars);
    this.takingOver = new TakingOver(vars, this.marks, corrected);
    this.unit = new JobUnit(vars, engine, this.takingOver, this.marks);
  }

  /** Rejects with false, "No Internet Connection" or the project step's error. One sync waits for the other. */
  save(report: ProjectSubmission | undefined, alert: SyncAlert, project: string): Promise<true> {
    return this.cloud.watched(async () => {
      const signIn = await this.cloud.signIn();
      const reason = await reasonToKeep(this.cloud, this.vars, project).catch((error: unknown) => {
        if (alert) this.cloud.alertCloudDataError('Project');
        throw error;
      });
      if (reason) {
        if (alert) this.cloud.alertOther(...reason);
        throw false;
      }
      if (this.isBeingNamed(project)) {
        noteUnsent(this.vars.projects[STAGING], project);
        throw false;
      }
      if (report && !this.companyMatchesOnUserAndEquipment(report)) throw false;
      const work = this.inTurn(() => this.saveAll({ project, report, alert, signIn }));
      void this.finish(await work);
      return true as const;
    }, alert !== false);
  }

  /** Somebody may be writing the next customer over the one whom the quick tests serve. */
  private isBeingNamed(project: string): boolean {
    const { vars } = this;
    return isOfQuickTests(project) && NOTED_SITE in vars.sites && vars.siteOf(project) === vars.siteOf(STAGING);
  }

  /** What the cloud still lacks of the quick tests' earlier customers. Silent: the next start tries again. */
  async sendEarlier(): Promise<void> {
    const { vars } = this;
    await vars.recordKeeper.records.complete;
    for (const visit of vars.projects[STAGING]?.quick_tests_unsent ?? [])
      if (vars.projectOf(visit)) await this.save(undefined, false, visit).catch(() => undefined);
      else forgetUnsent(vars, visit);
  }

  /**
   * Whoever is told of a project next hears what others have changed. Never rejects, and nobody waits long for it, nor does
   * the next sync, which takes over the rest.
   */
  async bringUpToDate(project: string): Promise<void> {
    const turn: Turn = {};
    let timer: ReturnType<typeof setTimeout>;
    const silence = new Promise<void>((resolve) => {
      timer = setTimeout(() => {
        turn.isOver = true;
        resolve();
      }, PATIENCE);
    });
    const work = this.takeOver(project, turn, silence).catch((error: unknown) =>
      console.warn('Taking over:', String(error)),
    );
    await Promise.race([work, silence]).finally(() => clearTimeout(timer));
  }

  private async takeOver(key: string, turn: Turn, silence: Promise<void>): Promise<void> {
    const { vars } = this;
    const { siteKey: site = '', equipmentKey: equipment = '' } = vars.projects[key] ?? {};
    if (!vars.sites[site]?.cloud_id || !vars.isConnected()) return;
    const signIn = await this.cloud.signIn();
    if (await reasonToKeep(this.cloud, vars, key)) return;
    const served = this.servedBy(site, equipment);
    const work: Work = {
      project: key,
      alert: false,
      signIn,
      site,
      equipment,
      earlier: [],
      hadFiles: true,
      served,
      turn,
    };
    await this.inTurn(() => Promise.race([this.takeAll(work), silence]));
    void vars.storeProjectStructure();
  }

  private async takeAll(work: Work): Promise<void> {
    const { vars } = this;
    const { project: key, equipment, turn } = work;
    await vars.recordKeeper.records.complete;
    if (turn?.isOver) return;
    if (await this.takeCustomer(work)) this.takingOver.record('sites', work.site, work.siteRow);
    const [id, cloud_id] = [vars.equipment[equipment]?.cloud_id, vars.projects[key]?.cloud_id];
    const system = id && (await this.rowOf(work, 'equipment', id));
    const project = cloud_id && (await this.rowOf(work, 'projects', cloud_id));
    await this.requireSameUserAndCustomer(work);
    if (vars.equipment[equipment]) this.takingOver.record('equipment', equipment, system);
    const ours = vars.projects[key];
    if (!ours || this.isOfOtherProgram(key, project)) return;
    // Its unit may have been replaced.
    const other = this.unit.otherThere(key, project);
    const next = other && (await this.unitRow(work, project as Row, other));
    await this.requireSameUserAndCustomer(work);
    this.takingOver.record('projects', key, next ? this.unit.settle(key, project as Row, next) : project);
  }

  /** A row that comes when others have had their turn may be older than what they have sent. */
  private async rowOf({ turn }: Work, kind: CloudKind, id: CloudId) {
    const row = await olderRow(this.cloud, kind, id);
    if (turn?.isOver) throw new Error('The answer came too late');
    return row;
  }

  private inTurn<T>(step: () => Promise<T>): Promise<T> {
    const work = settled(this.latest).then(step);
    this.latest = work.catch(() => undefined);
    return work;
  }

  private async saveAll(job: Job): Promise<Work> {
    // After a start, tests and photos are read back last.
    await this.vars.recordKeeper.records.complete;
    await claim(this.cloud, this.vars, job);
    const { siteKey = '', equipmentKey = '' } = this.vars.projectOf(job.project) ?? {};
    if (this.projectOf(job)) nameTests(this.projectOf(job));
    const work: Work = {
      ...job,
      site: siteKey,
      equipment: equipmentKey,
      earlier: earlierSystems(this.vars, this.projectOf(job)),
      hadFiles: this.files().haveArrived(job.project),
      served: this.servedBy(siteKey, equipmentKey),
      left: this.lastLeft(),
    };
    try {
      await this.saveChanged(work);
    } catch (error) {
      if (!(error instanceof LostInCloud)) throw error;
      await this.saveChanged(Object.assign(work, { sendsAll: true }));
    }
    // Otherwise the word that all has arrived is stored with it.
    if (!work.hadFiles) await this.vars.storeProjectStructure();
    return work;
  }

  private async saveChanged(work: Work): Promise<void> {
    const customer = await this.customersSave(work);
    const site = await this.sitesSave(work, customer);
    const { hasNew } = work;
    const equipment = await this.equipmentSave(work, site);
    // An earlier customer of the quick tests has none of his own.
    if (this.projectOf(work)) await this.saveProjectAndTests(work, { site, equipment });
    for (const system of this.earlierOf({ ...work, hasNew })) await this.equipmentSave(system, site);
  }

  /** The work with each of the systems that the project had before: they stand at the same site. */
  private earlierOf(work: Work): Work[] {
    const left = work.earlier.filter((key) => this.vars.equipment[key]);
    return left.map((equipment) => ({ ...work, equipment, served: this.servedBy(work.site, equipment) }));
  }

  /** Photos and papers may take minutes: nobody waits for them but the word that all is saved. */
  private async finish(work: Work): Promise<void> {
    const { alert, project } = work;
    try {
      if (!work.hadFiles) {
        await this.files().sendRest(project, work.signIn);
        this.followCustomerOrStop(work);
        // The system's record names its photos by the numbers that they have just got.
        const site = this.vars.sites[work.site]?.cloud_id;
        if (site)
          for (const system of [work, ...this.earlierOf(work)])
            await this.inTurn(() => this.equipmentSave({ ...system, sendsAll: true }, site));
      }
      const isKept = alert && (await this.files().offerToDismiss(project));
      if (this.files().haveArrived(project)) {
        await this.noteSynced(work);
        if (alert === true) this.cloud.alertCloudDataSaved();
      } else if (alert && !isKept) this.cloud.alertCloudDataError('Photo');
    } catch (error) {
      console.warn('Finishing a sync:', String(error));
    }
  }

  /** What has changed since it went has not arrived, nor has another site or system. */
  private async noteSynced(work: Work): Promise<void> {
    const { vars } = this;
    const project = this.projectOf(work);
    this.followCustomerOrStop(work);
    if (!project && !this.marks.hasArrived('equipment', work.equipment)) return;
    forgetUnsent(vars, work.project);
    if (!project) return void (await vars.storeProjectStructure());
    if (!isWrittenOver(vars, work.site)) this.marks.noteArrived('sites', work.site);
    for (const key of [work.equipment, ...work.earlier]) this.marks.noteArrived('equipment', key);
    if (project.siteKey === work.site && project.equipmentKey === work.equipment)
      this.marks.noteArrived('projects', work.project);
    project.synced = true;
    project.synced_at = writeDate(new Date());
    await vars.storeProjectStructure();
  }

  /** Whether the cloud has a record as it is here, so that it need not go. */
  private leavesOut(work: Work, { cloud_id }: { cloud_id?: CloudId | null }, now?: Marks, cloud?: Marks): boolean {
    if (!cloud_id || work.sendsAll || work.hasNew || !areSame(now, cloud)) return false;
    return (work.hasLeftOut = true);
  }

  /** Undefined while a neighbour is written over him: the cloud keeps whom it has. */
  private async takeCustomer(work: Work): Promise<{ row: unknown; merged: CustomerRecord } | undefined> {
    const site = this.vars.sites[work.site];
    work.siteRow = site.cloud_id && (await this.rowOf(work, 'sites', site.cloud_id));
    await this.takingOver.owner(work.site, work.siteRow, (id) => this.rowOf(work, 'customers', id));
    const id = (site.customer ??= {}).cloud_id;
    const row = id && (await this.rowOf(work, 'customers', id));
    await this.requireSameUserAndCustomer(work);
    if (isWrittenOver(this.vars, work.site)) return undefined;
    return { row, merged: jsonCopy(this.takingOver.customer(work.site, row)) };
  }

  /** The quick tests' records have one name wherever they move. */
  private nameOf(key: string, { record_key }: { record_key?: string }): string | undefined {
    return isOfQuickTests(key) ? (record_key ?? this.vars.newKey()) : ownName(key);
  }

  private customersSave(work: Work): Promise<CloudId> {
    return this.step('Customer', work, async () => {
      const site = this.vars.sites[work.site];
      const taken = await this.takeCustomer(work);
      if (!taken) return idOfTenant(site.customer);
      const { row, merged } = taken;
      const customer = (site.customer ??= {});
      const { cloud_id } = customer;
      const { now, cloud } = this.marks.known('sites', work.site);
      const marks = (work.customer = within(now, 'customer'));
      if (cloud_id && isOnlyNumber(customer)) return cloud_id;
      const known = customerMarks(cloud);
      if (cloud && row !== null && this.leavesOut(work, customer, marks, known)) return customer.cloud_id!;
      customer.record_key = this.nameOf(work.site, customer);
      merged.record_key ??= customer.record_key;
      const hasMoved = !areSame(within(now, 'location'), within(cloud, 'location'));
      const location = jsonCopy(site.location);
      const body = (isNew: boolean) => customerBody(merged, isNew || hasMoved ? location : undefined)(isNew);
      const underWay = withUnderWay(known, marks ?? {});
      this.marks.noteSent('sites', work.site, { ...(cloud as object), [CUSTOMER]: underWay });
      await this.vars.storeProjectStructure();
      const id = await this.createOrUpdate(work, '/api/dt/customers', customer, body);
      // The site's record repeats its customer, and goes as well.
      this.marks.noteSent('sites', work.site, { ...(cloud as object), [CUSTOMER]: marks ?? {} });
      return id;
    });
  }

  private sitesSave(work: Work, customer: CloudId): Promise<CloudId> {
    return this.step('Job Site', work, async () => {
      const site = this.vars.sites[work.site];
      if (isWrittenOver(this.vars, work.site)) return idOfTenant(site);
      const { merged, now, cloud } = this.takingOver.record('sites', work.site, work.siteRow);
      // It may have changed since its customer went; only a changed customer must wait for the next sync.
      const hasCustomer = areSame(within(now, 'customer'), work.customer);
      if (this.leavesOut(work, site, now, cloud)) return site.cloud_id!;
      site.record_key = this.nameOf(work.site, site);
      const body = siteBody(jsonCopy({ ...merged, record_key: merged.record_key ?? site.record_key }), customer);
      const sent = hasCustomer ? now : { ...(now as object), [CUSTOMER]: work.customer ?? {} };
      await this.marks.noteUnderWay('sites', work.site, cloud, now);
      const id = await this.createOrUpdate(work, '/api/dt/sites', site, body);
      this.marks.noteSent('sites', work.site, sent);
      return id;
    });
  }

  private equipmentSave(work: Work, site: CloudId): Promise<CloudId> {
    return this.step('Equipment', work, async () => {
      const equipment = this.vars.equipment[work.equipment];
      let path = systemsAt(site);
      const { cloud_id } = equipment;
      let here = cloud_id ? await systemAt(this.cloud, site, cloud_id) : undefined;
      // It may have stood at another site.
      const row = here ?? (cloud_id && (await olderRow(this.cloud, 'equipment', cloud_id)));
      this.followCustomerOrStop(work);
      const own = !here && row && this.isMistaken(work) && (row['zv_site_id'] as CloudId);
      if (own) [path, here] = [systemsAt(own), row];
      // One that nobody has placed on a map stands where its site does.
      const isPlaced = equipment.latitude || Number(row && row['lat']);
      if (!own && !isPlaced) copyPosition(this.vars.sites[work.site], equipment);
      const { merged, now, cloud } = this.takingOver.record('equipment', work.equipment, row);
      if (here && hasPhotoNumbers(here, equipment) && this.leavesOut(work, equipment, now, cloud))
        return equipment.cloud_id!;
      equipment.record_key = this.nameOf(work.equipment, equipment);
      const record_key = merged.record_key ?? equipment.record_key;
      const body = equipmentBody(jsonCopy({ ...merged, record_key }, withoutPictures));
      await this.marks.noteUnderWay('equipment', work.equipment, cloud, now);
      const id = await this.createOrUpdate(work, path, equipment, body);
      this.marks.noteSent('equipment', work.equipment, now);
      return id;
    });
  }

  /**
   * Another project's system, which this one had for a while, stays at its site; its photos go where this one is. The other
   * project may no longer be on this phone.
   */
  private isMistaken({ earlier, equipment, project }: Work): boolean {
    const { vars } = this;
    const system = vars.equipment[equipment];
    if (!earlier.includes(equipment) || awaitsPhotos(system)) return false;
    const { records } = vars.recordKeeper;
    return !isPhotographed(system, project) || records.find(vars, 'projects', 'equipmentKey', equipment).length > 0;
  }

  /** A project and its tests. */
  private async saveProjectAndTests(work: Work, owners: Owners): Promise<void> {
    const project = this.projectOf(work);
    const { cloud_id } = project;
    let row = cloud_id && (await this.step('Project', work, () => olderRow(this.cloud, 'projects', cloud_id)));
    await this.requireSameUserAndCustomer(work);
    if (this.isOfOtherProgram(work.project, row)) row = this.beginCloudProject(work.project);
    row = await this.settleUnit(work, owners, row);
    const { merged, now, cloud } = this.takingOver.record('projects', work.project, row);
    const mustGo = row === null || work.report || isUntold(project, row) || this.unit.otherThere(work.project, row);
    if (!mustGo && this.leavesOut(work, project, now, cloud)) return;
    const systems_seen = withLast(merged.systems_seen, owners.equipment);
    const sent = jsonCopy(forOthers({ ...merged, equipmentKey: work.equipment, systems_seen }));
    const withTests = { ...(now as object), [TESTS]: 'to follow' };
    await this.marks.noteUnderWay('projects', work.project, { ...(cloud as object), [TESTS]: 'to follow' }, withTests);
    const id = await this.projectsSave(work, owners, sent);
    project.systems_seen = systems_seen;
    this.marks.noteSent('projects', work.project, withTests);
    await this.testsSave(work, id, sent);
    this.marks.noteSent('projects', work.project, now);
  }

  /** It may stand at another site by now. */
  private async unitRow(work: Work, { zv_site_id: site }: Row, id: CloudId): Promise<Row | null | undefined> {
    const row = await systemAt(this.cloud, site as CloudId, id);
    return row ?? this.rowOf(work, 'equipment', id);
  }

  /** A job has the unit of whoever has changed it. Gives the project's row as it is to be read then. */
  private async settleUnit<R>(work: Work, owners: Owners, row: R): Promise<R | Row> {
    const { vars } = this;
    const { alert, project: key } = work;
    const turn = (): void => {
      const { equipmentKey = '' } = vars.projects[key];
      const [served] = work.served ?? [];
      Object.assign(work, {
        equipment: equipmentKey,
        earlier: earlierSystems(vars, vars.projects[key]),
        served: [served, this.servedBy('', equipmentKey)[1]],
      });
    };
    const isTurned = (): boolean => !isOfQuickTests(key) && vars.projects[key].equipmentKey !== work.equipment;
    while (isTurned()) {
      turn();
      owners.equipment = await this.equipmentSave(work, owners.site);
    }
    const id = this.unit.otherThere(key, row);
    const system = id && (await this.step('Equipment', work, () => this.unitRow(work, row as Row, id)));
    await this.requireSameUserAndCustomer(work);
    if (isTurned()) return this.settleUnit(work, owners, row);
    if (!system) return row;
    try {
      const settled = this.unit.settle(key, row as Row, system);
      if (isTurned()) owners.equipment = id;
      turn();
      return settled;
    } catch (error) {
      if (!(error instanceof ReadingsWait)) throw error;
      if (alert) this.cloud.alertOther(...WAITING);
      throw false;
    }
  }

  private isOfOtherProgram(key: string, row: unknown): boolean {
    return isOtherKind(row, this.vars.projects[key], this.marks.known('projects', key).cloud);
  }

  /** One program's tests say nothing to another's: this project gets one of its own in the cloud. */
  private beginCloudProject(key: string): undefined {
    const { vars } = this;
    const { records } = vars.recordKeeper;
    const project = vars.projects[key];
    project.job_project_id ??= project.cloud_id ?? undefined;
    project.cloud_id = project.cloud_id_tests = project.record_key = undefined;
    records.hold('projects', key, 'cloud', -1);
    records.noteInCloud(vars, 'projects', key, undefined);
  }

  private async projectsSave(job: Work, owners: Owners, merged: ProjectRecord): Promise<CloudId> {
    const project = this.projectOf(job);
    const known = !!project.cloud_id;
    project.record_key = ownName(job.project);
    const { cloud_id, record_key } = project;
    const body = projectBody({ ...merged, cloud_id, record_key }, owners, this.mode(), job.report);
    try {
      return await this.createOrUpdate(job, '/api/dt/projects', project, body, false);
    } catch (error) {
      console.warn('Saving a project:', String(error));
      if (known && saysGone(error) && this.projectsSaveTries === 0) {
        project.special_test_cloud_id = project.cloud_id;
        project.cloud_id = null;
        this.projectsSaveTries = 1;
        return this.projectsSave(job, owners, merged);
      }
      if (!(known && saysGone(error))) lookForLost(job, error);
      if (job.alert) this.cloud.alertCloudDataError('Project');
      if (!known) throw false;
      this.projectsSaveTries = 0;
      throw error;
    }
  }

  private testsSave(work: Work, cloudProject: CloudId, merged: ProjectRecord): Promise<void> {
    return this.step('Tests', work, async () => {
      const project = this.projectOf(work);
      const path = `/api/dt/projects/${cloudProject}/tests`;
      // They may have gone with a project that the cloud has lost.
      await this.cloud.requireSameSignIn(work.signIn);
      const id = await saveRow(this.cloud, path, project.cloud_id_tests, testsBody(merged), true);
      await this.requireSameOwner(project, work);
      if (id === project.cloud_id_tests) return;
      project.cloud_id_tests = id;
      await this.vars.storeProjectStructure();
    });
  }

  /** The quick tests' site and system, if these are theirs: they make room for the next customer's. */
  private servedBy(site: string, equipment: string): Served {
    const { equipment: systems, sites } = this.vars;
    return [site === STAGING ? sites[site] : undefined, equipment === STAGING ? systems[equipment] : undefined];
  }

  /**
   * The quick tests may turn to another customer during each wait, and move these records: then the sync ends. Where a project
   * has kept the site, `work` gets its new key, and goes on.
   */
  private followCustomerOrStop(work: Partial<Work>): void {
    const { equipment = '', project = '', served: [record, system] = [] } = work;
    const { siteKey } = this.vars.projects[project] ?? {};
    // A project that was begun at their site keeps it, under another key.
    if (siteKey && siteKey !== work.site && record && this.vars.sites[siteKey] === record)
      Object.assign(work, { site: siteKey, served: [undefined, system] });
    const { served, site = '' } = work;
    const hasMoved = isOfQuickTests(project) && this.vars.projectOf(project)?.siteKey !== site;
    if (hasMoved || this.servedBy(site, equipment).some((one, index) => one !== served?.[index]))
      throw new Error('Another customer is served');
  }

  private async requireSameUserAndCustomer(work: Partial<Work>): Promise<void> {
    await this.cloud.requireSameSignIn(work.signIn);
    this.followCustomerOrStop(work);
  }

  private lastLeft(): number | undefined {
    return this.vars.projects[STAGING]?.quick_tests_left?.at(-1)?.until;
  }

  /**
   * Each company has a project of its own for the quick tests: a late answer says nothing of the next one's. Whoever has
   * only logged out comes back to his.
   */
  private async requireSameOwner(record: object, { left, signIn }: Partial<Work>): Promise<void> {
    if (record === this.vars.projects[STAGING] && left !== this.lastLeft()) await this.cloud.requireSameSignIn(signIn);
  }

  private async step<T>(kind: Kind, job: Partial<Work> & Job, work: () => Promise<T>): Promise<T> {
    const { alert } = job;
    try {
      await this.requireSameUserAndCustomer(job);
      return await work();
    } catch (error) {
      console.warn(`Saving ${kind}:`, String(error));
      lookForLost(job, error);
      if (alert) this.cloud.alertCloudDataError(kind);
      throw false;
    }
  }

  /** Stores a new id before it gives it. */
  private async createOrUpdate(
    work: Work,
    path: string,
    record: ProjectRecord | SiteRecord | EquipmentRecord,
    body: Body,
    renews = true,
  ): Promise<CloudId> {
    await this.requireSameUserAndCustomer(work);
    const id = await saveRow(this.cloud, path, record.cloud_id, body, renews);
    await this.requireSameOwner(record, work);
    if (id !== record.cloud_id) {
      record.cloud_id = id;
      work.hasNew = true;
      await this.vars.storeProjectStructure();
    }
    this.followCustomerOrStop(work);
    return id;
  }

  private projectOf({ project }: Job): ProjectRecord {
    return this.vars.projects[project];
  }

  /** An empty system under one of the cloud's sites. */
  equipmentSaveStandalone(
    site: CloudId,
    latitude?: number | null,
    longitude?: number | null,
  ): Promise<{ cloud_id: CloudId }> {
    const job = { project: '', alert: true };
    return this.cloud.watched(() =>
      this.step('Equipment', job, async () => ({
        cloud_id: await saveRow(this.cloud, systemsAt(site), null, emptyEquipmentBody(latitude, longitude)),
      })),
    );
  }

  companyMatchesOnUserAndEquipment({ Object: { equipmentObj } }: ProjectSubmission): boolean {
    return !!equipmentObj && this.isOwn(equipmentObj);
  }

  /** Whether a system belongs to the user's company, or to none yet. */
  private isOwn({ company_id: owner }: EquipmentRecord = {}): boolean {
    const own = this.vars.profile.zv_company?.id;
    return !owner || String(owner) === String(own);
  }
}
