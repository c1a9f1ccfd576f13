import type { Dialogs } from '../../providers/dialogs/dialogs';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import { isOfPastVisit, earlierSystemsAt } from '../../providers/global-vars/quick-tests/quick-tests';
import type { ProjectRecord, RecordMap } from '../../providers/global-vars/records';
import type { MapGlobalVars } from '../../providers/map-state/map-global-vars';
import { MARKERS, type MapPin } from '../../providers/map-state/map-pin';
import { nearestFirst, type Placed } from '../../providers/global-vars/positions';
import type { MapHost, MapPlace } from './map-host';

/** Where choosing a site and choosing a system differ. */
export interface SelectTable<T extends Placed> {
  title: string;
  records(vars: GlobalVars): RecordMap<T>;
  /** Records without a name are not offered. */
  name(record: T): string | undefined;
  line(record: T): string;
  pinText?(record: T): string;
  /** The key of the record that a project uses. */
  linked(project: ProjectRecord): string | undefined;
  inUse: { text: string; button: string };
  /** "List" and "Map" stand at the foot of the page. */
  tabsBelow?: boolean;
  /** Keys that are never offered. */
  hidden?: readonly string[];
  /** What becomes of the records once they have been put in order. */
  ordered?(records: T[]): void;
}

/**
 * Each project that is started with the cloud's data gets copies of its records. All copies of one have the same
 * `cloud_id`.
 */
type Copies = RecordMap<Placed & { cloud_id?: unknown }>;

const idOf = (records: Copies, key: string): string => String(records[key]?.cloud_id || key);

/**
 * Without further copies of the same record: the newest is offered, or the last of those that the project has or had
 * (`own`).
 */
export function withoutCopies(keys: readonly string[], records: Copies, own: readonly string[]): string[] {
  const all = new Set(keys);
  const inOrder = [...Object.keys(records), ...own].filter((key) => all.has(key));
  const offered = new Map(inOrder.map((key) => [idOf(records, key), key]));
  return keys.filter((key) => offered.get(idOf(records, key)) === key);
}

interface Services {
  vars: GlobalVars;
  dialogs: Dialogs;
  map: MapGlobalVars;
  host: MapHost;
}

/** Saved records to choose from, the nearest first, in a list and on the map. */
export class RecordSelection<T extends Placed> {
  view: 'list' | 'map' = 'list';
  /** Empty until the phone knows where it is, or that it does not. */
  keys: string[] = [];
  isSorting = false;
  private sorting = 0;
  private project = '';
  /** The keys of all records with a name, copies included. */
  private named: string[] = [];

  constructor(
    readonly table: SelectTable<T>,
    private readonly services: Services,
  ) {}

  get host(): MapHost {
    return this.services.host;
  }

  recordAt(key: string): T | undefined {
    return this.table.records(this.services.vars)[key];
  }

  /** `project`: the key of the one for which a record is chosen. */
  async begin(choose: (key: string) => void, project = ''): Promise<void> {
    const { host, map } = this.services;
    this.project = project;
    host.begin();
    map.view.subscribe(choose);
    map.delete.subscribe((key) => void this.deleteOne(key));
    this.view = 'list';
    await this.sort();
  }

  end(): void {
    this.viewList();
    this.services.host.end();
  }

  viewList(): void {
    this.view = 'list';
    this.services.host.removeMap();
  }

  async viewMap(): Promise<void> {
    this.view = 'map';
    await this.services.host.open(this.services.host.here, (place) => this.showPins(place));
  }

  async retryConnect(): Promise<void> {
    await this.services.host.retry(this.services.host.here, (place) => this.showPins(place));
  }

  async deleteOne(key: string): Promise<void> {
    const { named, services, table } = this;
    const records = table.records(services.vars);
    const copies = named.filter((other) => idOf(records, other) === idOf(records, key));
    if (!(await deleteUnlinked(table, services, ...copies))) return;
    this.viewList();
    await this.sort();
  }

  private async sort(): Promise<void> {
    const { host, vars } = this.services;
    const { hidden = [], name, ordered } = this.table;
    const turn = ++this.sorting;
    this.isSorting = true;
    const here = await host.locate();
    // A later call has taken over: the page was shown anew, or a record deleted.
    if (turn !== this.sorting) return;
    this.isSorting = false;
    const records = this.table.records(vars);
    const all = Object.keys(records).filter((key) => !isOfPastVisit(key));
    const sorted = here ? nearestFirst(all, (key) => records[key], here) : all;
    const offered = sorted.filter((key) => !hidden.includes(key));
    if (here) ordered?.(offered.map((key) => records[key]));
    this.named = offered.filter((key) => name(records[key]));
    this.keys = withoutCopies(this.named, records, this.ownKeys());
  }

  /**
   * The records that the project has or had. If one is chosen again, the project must get that very record, not a copy
   * of it.
   */
  private ownKeys(): string[] {
    const project = this.services.vars.projects[this.project] ?? {};
    const { earlier_systems = [], records_left = {} } = project;
    return [...earlier_systems, ...Object.values(records_left), this.table.linked(project) ?? ''];
  }

  private showPins(place: MapPlace): void {
    const { host, map } = this.services;
    map.clearAllData();
    Object.assign(map, { latitude: place.latitude, longitude: place.longitude, bottomBar: true, mapType: 'hybrid' });
    map.placePhone(place, place.found);
    map.mapDisplayType = 'projects';
    for (const key of this.keys) {
      const record = this.recordAt(key);
      if (record) map.addPin(this.pinOf(key, record, place));
    }
    host.createMap();
  }

  /** A record without a position gets its pin where the map was built. */
  private pinOf(key: string, record: T, place: MapPlace): MapPin {
    return {
      id: key,
      latitude: record.latitude || place.latitude,
      longitude: record.longitude || place.longitude,
      markerIcon: MARKERS.red,
      toolTipHeader: this.table.name(record),
      infoText: this.table.pinText?.(record),
      hasContinue: true,
      labelContinue: 'Select',
      hasDelete: true,
      labelDelete: 'Delete',
    };
  }
}

/** Asks, then deletes a record with its copies, unless a project names one of them; false when it stays. */
export async function deleteUnlinked<T extends Placed>(
  { inUse, linked, records }: SelectTable<T>,
  { dialogs, vars }: Pick<Services, 'dialogs' | 'vars'>,
  ...copies: string[]
): Promise<boolean> {
  const isLinked = (key: string) =>
    Object.values(vars.projects).some((project) => linked(project) === key || project.earlier_systems?.includes(key)) ||
    earlierSystemsAt(vars, key).length > 0;
  const refuse = async () => {
    await dialogs.tell('Cannot Delete', inUse.text, inUse.button, { in: 'message' });
    return false;
  };
  if (copies.some(isLinked)) return refuse();
  const question = 'Are you sure you want to delete this record?';
  if ((await dialogs.ask('Delete Record', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return false;
  if (copies.some(isLinked)) return refuse();
  for (const key of copies) delete records(vars)[key];
  void vars.storeProjectStructure();
  return true;
}
