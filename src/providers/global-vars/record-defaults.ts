import { writeDate } from './dates';
import {
  benchmarkOf,
  STAGING,
  TEMP,
  type EquipmentRecord,
  type PhotoSection,
  type ProjectRecord,
  type RecordMap,
  type SiteRecord,
} from './records';

export function defaultProject(): ProjectRecord {
  const now = writeDate(new Date());
  return {
    title24: { project_information: {} },
    name: 'Quick Tests',
    created_timestamp: now,
    updated_timestamp: now,
    tests: [],
    notes: '',
    equipmentKey: STAGING,
    siteKey: STAGING,
  };
}

/** Tons until the technician chooses them. This is a number, while a single ton that was chosen is a text. */
export const ASSUMED_TONNAGE = 1;

/** What a record keeps of a tonnage that somebody has given. */
export const givenTonnage = <T>(tons: T): T | string => (tons === ASSUMED_TONNAGE ? String(tons) : tons);

/** The tonnage of a record or a saved test, once somebody has given one. */
export const knownTonnage = <T>(tons: T): T | undefined => (tons === ASSUMED_TONNAGE ? undefined : tons);

export const defaultEquipment = (): EquipmentRecord => ({
  targets: {
    superheat: 10,
    superheat_non_fixed: 10,
    subcooling: 10,
    subcooling_non_fixed: 10,
    subcooling_fixed: 10,
    pressure_static_total_external: '',
  },
  calculated: {},
  refrigerant: { hex: '#d68ca1', name: 'R410A' },
  system_type: 'Split',
  efficiency_seasonal: '13-16',
  tonnage_nominal: ASSUMED_TONNAGE,
  metering_device: 'TXV',
  airflow_nominal: '400',
  airflow_rated: null,
  evaporator_high_efficiency: false,
});

export const defaultSite = (): SiteRecord => ({
  location: {},
  customer: { name: '', phone: '', email: '' },
  title24_project_information: {},
  title24: { project_information: {} },
});

export const equipmentPhotoSection = (): PhotoSection => ({
  name: 'Equipment Photos',
  hasNotes: false,
  notes: null,
  photos: [],
});

/** Defaults of the fields that a benchmark overwrites. */
export const UNBENCHMARKED = {
  targets: {
    superheat_non_fixed: 10,
    subcooling_non_fixed: 10,
    subcooling_fixed: 10,
    pressure_static_total_external: 0.5,
  },
  system: {
    efficiency_seasonal: '13-16',
    efficiency_seasonal_benchmark: null,
    efficiency_seasonal_ctoa: null,
    airflow_nominal: '400',
    airflow_rated: null,
  },
} as const;

/** Ends a benchmark and undoes its effect on a system; its list of benchmarks stays. */
export function restoreDefaultTargets(equipment: EquipmentRecord): void {
  const benchmark = benchmarkOf(equipment);
  if (benchmark) benchmark.cleared = true;
  equipment.targets = { ...equipment.targets, ...UNBENCHMARKED.targets };
  Object.assign(equipment, UNBENCHMARKED.system);
}

export interface LinkedRecords {
  projects: RecordMap<ProjectRecord>;
  sites: RecordMap<SiteRecord>;
  equipment: RecordMap<EquipmentRecord>;
  activeSite?: string;
}

/** Fills missing site positions from the older layout, where a system named its site, and drops a leftover "temp" site. */
export function fillSitePositions({ projects, sites, equipment, activeSite }: LinkedRecords): void {
  const named = (key: string) => Object.values(projects).some((project) => project.siteKey === key);
  for (const [key, site] of Object.entries(sites)) {
    if (site.latitude && site.longitude) {
      if (key === TEMP && activeSite !== TEMP && !named(TEMP)) delete sites[key];
      continue;
    }
    const system = Object.values(equipment).find((record) => record.siteKey === key);
    if (system) copyPosition(system, site);
  }
}

type Placed = Pick<SiteRecord, 'latitude' | 'longitude'>;

/** Copies a position only where there is one, so that a good one is never cleared. */
export function copyPosition(from: Placed, to: Placed): void {
  if (from.longitude) to.longitude = from.longitude;
  if (from.latitude) to.latitude = from.latitude;
}

/**
 * Gives projects an empty system or site where theirs is missing. Older versions stored the maps one after the other,
 * and a damaged row can't be read.
 */
export function mendLinks({ projects, sites, equipment }: LinkedRecords): void {
  for (const { equipmentKey, siteKey } of Object.values(projects)) {
    if (equipmentKey) equipment[equipmentKey] ??= defaultEquipment();
    if (siteKey) sites[siteKey] ??= defaultSite();
  }
}
