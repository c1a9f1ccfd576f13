import { readAt, writeAt } from './answer-paths';
import type { GlobalVars } from './global-vars';
import { knownTonnage } from './record-defaults';
import type { EquipmentRecord, ProjectRecord, SiteRecord } from './records';

interface Records {
  project: ProjectRecord;
  site: SiteRecord;
  equipment: EquipmentRecord;
}

/** The fields that an interface names, without those that an index signature lets through. */
type Named<T> = keyof { [K in keyof T as string extends K ? never : number extends K ? never : K]: true } & string;

type Leaf = string | number | boolean | null | undefined;

/** The ways to the answers below a record. Lists are entered by number: "filters.0.filterSize1". */
type Within<T> = {
  [K in Named<T>]: K extends 'tests' | 'benchmarks' | 'photos'
    ? never
    : [NonNullable<T[K]>] extends [Leaf]
      ? K
      : NonNullable<T[K]> extends readonly (infer Item)[]
        ? `${K}.${number}.${Within<Item>}`
        : NonNullable<T[K]> extends object
          ? `${K}.${Within<NonNullable<T[K]>>}`
          : K;
}[Named<T>];

/** Where an answer is kept, such as "site.customer.first_name". A misspelt one does not compile. */
export type FieldPath = { [K in keyof Records]: `${K}.${Within<Records[K]>}` }[keyof Records];

/** The records of one project, looked up anew each time, since others replace them. */
export class ProjectRecords {
  constructor(
    readonly vars: GlobalVars,
    private readonly named: string,
  ) {}

  /** The project's key. */
  get key(): string {
    return this.named;
  }

  /** An empty record that nobody keeps, where there is none. */
  get project(): ProjectRecord {
    return this.vars.projects[this.key] ?? {};
  }

  get site(): SiteRecord {
    return this.vars.siteOf(this.key) ?? {};
  }

  get equipment(): EquipmentRecord {
    return this.vars.equipmentOf(this.key) ?? {};
  }

  /** The kind of project; empty for an ordinary one. */
  get type(): string {
    return this.project.specialProjectType ?? '';
  }

  /** The engine measures for the active project alone, and only its template is loaded. */
  get active(): boolean {
    return this.key === this.vars.activeProject;
  }

  /** An assumed tonnage is no answer: if the form showed it as chosen, nobody could choose it. */
  read(path: FieldPath): unknown {
    const answer = readAt(this, path);
    return path === 'equipment.tonnage_nominal' ? knownTonnage(answer) : answer;
  }

  write(path: FieldPath, value: unknown): void {
    writeAt(this, path, value);
  }

  /** Notes that a section of the project's forms has been submitted; from then on its missing fields are marked. */
  submit(section: string): void {
    (this.project as Record<string, unknown>)[`${section}_submitted`] = true;
  }
}
