import type { CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import { isOfQuickTests } from '../../global-vars/quick-tests/quick-tests';
import { STAGING, TEMP } from '../../global-vars/records';
import type { MapName } from '../../global-vars/storing/stored-records';
import type { CloudSiteRow } from '../look-ups';
import { rowOfName } from './cloud-rows';
import type { Row } from './columns';
import { siteOfRow } from './row-records';
import type { SyncLine } from './sync-line';

/** Every phone has records of these two keys: to the cloud they would all be the same. */
export const ownName = (key: string): string | undefined => (key === STAGING || key === TEMP ? undefined : key);

/**
 * A full phone can't store the numbers that the cloud gives to its records, and forgets them when the app ends. This finds
 * such records in the cloud, where they may hold more than the phone has kept, such as the latest tests: creating them
 * anew would write over that.
 */
export class ForgottenRecords {
  private hasFound = false;

  constructor(
    private readonly vars: GlobalVars,
    private readonly line: SyncLine,
  ) {}

  async find(map: MapName, key: string, owner: CloudId): Promise<Row | undefined> {
    const record = this.vars[map][key];
    if (record.cloud_id || !this.vars.recordKeeper.records.isOfEarlierRun(map, key)) return undefined;
    const name = isOfQuickTests(key) ? record.record_key : ownName(key);
    const row = name ? rowOfName(await this.line.rowsOf(map, owner), name) : undefined;
    if (!row) return undefined;
    this.hasFound = true;
    record.cloud_id = row['id'] as CloudId;
    return row;
  }

  /** True if the site was found. It repeats what its customer's own row has just lost. */
  async findSite(owner: CloudId): Promise<boolean> {
    const { site: key } = this.line;
    const row = await this.find('sites', key, owner);
    if (!row) return false;
    const { customer } = this.vars.sites[key];
    Object.assign(customer!, { ...siteOfRow(row as unknown as CloudSiteRow).customer, ...customer });
    return true;
  }

  /** The phone may also have forgotten that the project has turned to another unit. */
  async findProject(key: string, site: CloudId, system: CloudId): Promise<void> {
    if ((await this.find('projects', key, system)) || !this.hasFound) return;
    for (const { id } of await this.line.rowsOf('equipment', site))
      if (await this.find('projects', key, id as CloudId)) return;
  }
}
