import { isGuessed } from '../../global-vars/on-site';
import { positionOf, type Position } from '../../global-vars/positions';
import { countRecords } from '../../global-vars/quick-tests';
import { allFields, NAMEPLATES, STAGING, type EquipmentRecord, type ProjectRecord } from '../../global-vars/records';
import { takeEntries } from '../equipment/active-system';
import type { RecordsState } from '../saved-tests/records-state';
import { exactPosition } from '../state/exact-position';
import type { Values } from '../state/held-readings';
import { captureMark, legs } from '../state/keys';
import { textOf, type Ages } from './ages';
import { sinceElsewhere, type Work } from './drive';
import { dropHeld } from './fresh-readings';
import { heldReadings } from './gather-held';
import { workDone } from './work-done';

/*
 * A project begins with what the quick tests hold. Where the phone then finds itself at another house than theirs, what had been
 * read and entered before the drive was the last customer's, and goes. How the gauges are set up stays.
 */

const MINUTE = 60_000;
/** ms. Whoever has worked for longer has seen what stands there. */
const ARRIVING = 4 * MINUTE;

/** What a system's record says of one system alone. */
const OF_ONE_SYSTEM = [...NAMEPLATES, 'name', 'system_barcode', 'ahri_certificate', ...legs('_strip')] as const;

const plateOf = (system: object = {}): string => textOf(NAMEPLATES.map((field) => allFields(system)[field] || ''));

const testsOf = (project?: ProjectRecord): number => project?.tests?.length ?? 0;

interface Brought {
  project: string;
  /** What was done in the quick tests, when the project began. */
  work: Work;
  readings: Record<'data' | 'data_heating', Values>;
  /** Since when the quick tests had held each of them, and the nameplate, ms. */
  ages: Record<string, number>;
  /** The record that was set up as their system. */
  system?: EquipmentRecord;
  /** Theirs: a system may have been chosen in the list. */
  plate: string;
  /** How many it had. */
  tests: number;
}

export class OtherHouse {
  /** A new project's system has just been set up as that of the quick tests. */
  isSetUp = false;
  private brought?: Brought;
  /** ms: when the phone was asked last. */
  private askedAt = -Infinity;

  constructor(
    private readonly engine: RecordsState,
    private readonly ages: Ages,
  ) {}

  /** A project takes over from the quick tests. */
  begin(project: string): void {
    const { ages, engine, isSetUp } = this;
    const { globalVars } = engine;
    this.isSetUp = false;
    this.brought = undefined;
    if (!globalVars.projects[STAGING]?.stays?.length) return;
    const { data = {}, data_heating = {} } = heldReadings(engine) ?? {};
    const system = isSetUp ? globalVars.equipmentOf(project) : undefined;
    this.askedAt = -Infinity;
    this.brought = {
      project,
      work: workDone(engine, ages),
      ages: ages.times,
      readings: { data, data_heating },
      system,
      plate: plateOf(globalVars.equipmentOf(STAGING)),
      tests: testsOf(globalVars.projects[project]),
    };
  }

  /** Run it often, until the phone knows where it is. */
  follow(): void {
    const { brought, engine } = this;
    if (!brought) return;
    const { collaborators, globalVars } = engine;
    const { project, tests, work } = brought;
    const now = collaborators.clock.now();
    const isTested = testsOf(globalVars.projects[project]) > tests;
    if (globalVars.activeProject !== project || isTested || engine.demo || now - work.now > ARRIVING)
      this.brought = undefined;
    else if (now - this.askedAt >= MINUTE) {
      this.askedAt = now;
      void exactPosition(collaborators).then((here) => {
        if (!here || this.brought !== brought) return;
        this.follow();
        if (this.brought) this.settle(brought, here);
        this.brought = undefined;
      });
    }
  }

  private settle(brought: Brought, here: Position): void {
    const { project, work } = brought;
    // One of the saved sites may be chosen at the office.
    const site = this.engine.globalVars.siteOf(project) ?? {};
    const house = isGuessed(site) ? here : (positionOf(site) ?? here);
    const since = sinceElsewhere(work, house);
    // What was only entered before the drive was entered ahead.
    if (since && [...work.tests, ...work.read].some((time) => time < since)) this.drop(brought, since);
  }

  /** What was changed since the project began is its own. */
  private drop({ ages, plate, readings, system, work }: Brought, since: number): void {
    const { engine } = this;
    const { globalVars } = engine;
    // What was typed last may have no age yet.
    const isLasts = (name: string): boolean => (ages[name] ?? work.now) < since;
    const isSame = (family: keyof typeof readings, key: string): boolean => {
      const [now, before]: Values[] = [engine[family], readings[family]];
      return now[key] === before[key] && now[captureMark(key)] === before[captureMark(key)];
    };
    dropHeld(engine, readings, (family, key) => isLasts(`${family}.${key}`) && isSame(family, key));
    if (system && isLasts('nameplate') && plateOf(system) === plate) {
      // The cloud keeps what a record doesn't name.
      for (const field of OF_ONE_SYSTEM) if (system[field]) Object.assign(system, { [field]: '' });
      system.name = `System ${countRecords(globalVars.equipment)}`;
    }
    takeEntries(engine);
    void globalVars.storeProjectStructure();
  }
}
