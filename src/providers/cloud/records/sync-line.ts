import type { CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import { isOfQuickTests } from '../../global-vars/quick-tests/quick-tests';
import { STAGING, type EquipmentRecord, type SiteRecord } from '../../global-vars/records';
import type { CloudTransport } from '../transport';
import { olderRow, rowsOf, saveRow, systemAt, type Body, type CloudRow } from './cloud-rows';
import type { CloudKind, Row } from './columns';

/** The time of one sync: it is over once nobody waits for it any longer. */
export class SyncTime {
  isOver = false;
  end!: () => void;
  readonly over = new Promise<void>((resolve) => {
    this.end = () => {
      this.isOver = true;
      resolve();
    };
  });
}

/** The project and the sign-in for which a sync has begun. */
export interface Begun {
  /** The project's key. */
  project: string;
  signIn: string | null;
  time: SyncTime;
}

type Numbered<Id extends string> = { [name in Id]?: CloudId | null };

/**
 * All requests of one sync go through here. Only this line knows for whom they may go on: another user or customer ends the
 * sync, and no late answer counts.
 */
export class SyncLine {
  /**
   * The quick tests' site and system when the sync began: if these are replaced meanwhile, the next customer is served.
   */
  private readonly servedSite?: SiteRecord;
  private servedSystem?: EquipmentRecord;
  private systems: readonly string[] = [];
  /** ms: when a user last left his quick tests here, before the sync began. */
  private readonly left?: number;

  constructor(
    private readonly cloud: CloudTransport,
    private readonly vars: GlobalVars,
    private readonly begun: Begun,
    /** The key of the site; another one that is chosen meanwhile goes with the next sync. */
    public site: string,
  ) {
    if (site === STAGING) this.servedSite = vars.sites[STAGING];
    this.left = this.lastLeft();
  }

  /** Notes which systems are sent, by their keys. */
  setSystems(systems: readonly string[]): void {
    this.systems = systems;
    this.servedSystem = this.vars.equipment[STAGING];
  }

  /** Undefined for a record that the cloud has never had. */
  async row(kind: CloudKind, id: CloudId | null | undefined): Promise<CloudRow> {
    return id ? this.inTime(olderRow(this.cloud, kind, id)) : undefined;
  }

  /** All records of a customer, a site or a system. */
  rowsOf(kind: Exclude<CloudKind, 'customers'>, owner: CloudId): Promise<Row[]> {
    return this.inTime(rowsOf(this.cloud, kind, owner));
  }

  /** Null when the site has no such system any more. */
  async systemAt(site: CloudId, id: CloudId | null | undefined): Promise<CloudRow> {
    return id ? this.inTime(systemAt(this.cloud, site, id)) : undefined;
  }

  /** Rejects once the sync has ended: others may have sent something newer than this row since. */
  private async inTime<T>(answer: Promise<T>): Promise<T> {
    const row = await answer;
    await this.requireSame();
    return row;
  }

  /** Creates a record in the cloud, or changes it. Stores a new id before it gives it. */
  async save(path: string, record: Numbered<'cloud_id'>, body: Body, renews = true): Promise<CloudId> {
    const id = await this.send(path, 'cloud_id', record, body, renews);
    this.requireSameCustomer();
    return id;
  }

  async saveTests(project: CloudId, record: Numbered<'cloud_id_tests'>, body: Body): Promise<CloudId> {
    const id = await this.send(`/api/dt/projects/${project}/tests`, 'cloud_id_tests', record, body, true);
    this.requireInTime();
    return id;
  }

  private async send<Id extends string>(
    path: string,
    name: Id,
    record: Numbered<Id>,
    body: Body,
    renews: boolean,
  ): Promise<CloudId> {
    await this.requireSame();
    const id = await saveRow(this.cloud, path, record[name], body, renews);
    // Each company has a project of its own for the quick tests. If another user has signed in meanwhile, this number
    // is not that of his project; after a mere log-out it is still right.
    if (record === this.vars.projects[STAGING] && this.left !== this.lastLeft())
      await this.cloud.requireSameSignIn(this.begun.signIn);
    if (id !== record[name]) {
      record[name] = id;
      await this.vars.storeProjectStructure();
    }
    return id;
  }

  private lastLeft(): number | undefined {
    return this.vars.projects[STAGING]?.quick_tests_left?.at(-1)?.until;
  }

  /** Ends the sync when it is no longer for the user and the customer for whom it has begun. */
  async requireSame(): Promise<void> {
    await this.cloud.requireSameSignIn(this.begun.signIn);
    this.requireSameCustomer();
  }

  /**
   * The quick tests may turn to another customer during each wait, and move these records: then the sync ends. A project that
   * was begun at their site keeps it, under another key.
   */
  requireSameCustomer(): void {
    const { vars, begun, servedSite, systems } = this;
    this.requireInTime();
    const { siteKey } = vars.projects[begun.project] ?? {};
    if (siteKey && siteKey !== this.site && servedSite && vars.sites[siteKey] === servedSite) this.site = siteKey;
    const hasMoved = isOfQuickTests(begun.project) && vars.projectOf(begun.project)?.siteKey !== this.site;
    const isNextSite = this.site === STAGING && vars.sites[STAGING] !== servedSite;
    const isNextSystem = systems.includes(STAGING) && vars.equipment[STAGING] !== this.servedSystem;
    if (hasMoved || isNextSite || isNextSystem) throw new Error('Another customer is served');
  }

  private requireInTime(): void {
    if (this.begun.time.isOver) throw new Error('The answer came too late');
  }
}
