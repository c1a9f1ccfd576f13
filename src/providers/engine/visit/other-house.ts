import { isGuessed } from '../../global-vars/quick-tests/on-site';
import { IDENTITY } from '../../global-vars/quick-tests/system-nameplate';
import { isFar, positionOf, type Position } from '../../global-vars/positions';
import { countRecords } from '../../global-vars/quick-tests/quick-tests';
import {
  allFields,
  NAMEPLATES,
  STAGING,
  type EquipmentRecord,
  type ProjectRecord,
  type SiteRecord,
  type Stay,
} from '../../global-vars/records';
import { takeEntries } from '../equipment/active-system';
import type { RecordsState } from '../saved-tests/records-state';
import { exactPosition } from '../state/exact-position';
import type { Values } from '../state/held-readings';
import { captureMark, legs } from '../state/keys';
import { textOf, type Ages } from './ages';
import { handOver } from './customer';
import { arrivalAtNewHouse, POSITION_ERROR, type VisitFacts } from './drive';
import { dropHeld } from './fresh-readings';
import { heldReadings } from './gather-held';
import { gatherFacts } from './visit-facts';

/*
 * A project that takes over from the quick tests goes on with their readings, a new one also with a copy of their
 * system. Until something is typed at its house, these may be the previous customer's. So the phone looks for its
 * place: if that is another house, what was read and entered before the drive is dropped. How the gauges are set up
 * stays.
 */

const MINUTE = 60_000;
/** ms after which nothing is dropped any more: the technician has seen the readings by then, and works with them. */
const ARRIVING = 4 * MINUTE;

/** km by which an office may misplace a site at most. */
const MISPLACED = 2;

/** Fields that identify a single system. */
const OF_SYSTEM = [...IDENTITY, ...legs('_strip')] as const;

const plateOf = (system: object = {}): string => textOf(NAMEPLATES.map((field) => allFields(system)[field] || ''));

const countTests = (project?: ProjectRecord): number => project?.tests?.length ?? 0;

interface Brought {
  project: string;
  /** What had been done in the quick tests when the project took over. */
  facts: VisitFacts;
  readings: Record<'data' | 'data_heating', Values>;
  /** When each of these readings was entered, and the nameplate, ms. */
  ages: Record<string, number>;
  /** When the phone noticed that the quick tests' present customer began, ms. */
  began: number;
  /** Where their previous customer was served last, if the present one hasn't been served yet. */
  previous?: Stay;
  /** The site that the quick tests served. */
  served?: SiteRecord;
  /** The project's system, if it was copied from the quick tests'. */
  system?: EquipmentRecord;
  /** The nameplate of the quick tests' system: a copy of it has the same one. */
  plate: string;
  /** How many tests the project had when it was opened. */
  tests: number;
  /** What was entered in the quick tests since then has gone along with a new project, ms. */
  takenSince?: number;
}

export class OtherHouse {
  private brought?: Brought;
  /** When the phone was last asked for its place, ms. */
  private askedAt = -Infinity;

  constructor(
    private readonly engine: RecordsState,
    private readonly ages: Ages,
  ) {}

  /** Notes what a project takes over from the quick tests; `isNew`, if it has just been created. */
  begin(project: string, isNew: boolean): void {
    const { ages, engine } = this;
    const { globalVars } = engine;
    this.brought = undefined;
    const { previous_stay: previous, stays } = globalVars.projects[STAGING] ?? {};
    if (!previous && !stays?.length) return;
    const { data = {}, data_heating = {} } = heldReadings(engine) ?? {};
    const system = isNew ? globalVars.equipmentOf(project) : undefined;
    this.askedAt = -Infinity;
    this.brought = {
      project,
      facts: gatherFacts(engine, ages),
      ages: ages.times,
      began: ages.began,
      readings: { data, data_heating },
      previous,
      served: globalVars.siteOf(STAGING),
      system,
      plate: plateOf(globalVars.equipmentOf(STAGING)),
      tests: countTests(globalVars.projects[project]),
    };
  }

  /** Notes since when the project has taken along what was entered, as `handOver` returns it. */
  noteTakenSince(since?: number): void {
    if (this.brought) this.brought.takenSince = since;
  }

  /** Asks for the phone's place until it is known. Called each second. */
  follow(): void {
    const { brought, engine } = this;
    if (!brought) return;
    const { collaborators, globalVars } = engine;
    const { project, tests, facts } = brought;
    const now = collaborators.clock.now();
    const isTested = countTests(globalVars.projects[project]) > tests;
    if (globalVars.activeProject !== project || isTested || engine.demo || now - facts.now > ARRIVING)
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

  /** Drops what is the previous customer's, now that the phone has found out where it is. */
  private settle(brought: Brought, here: Position): void {
    const { began, facts, previous, project } = brought;
    if (previous && isFar(previous, here, POSITION_ERROR)) this.drop(brought, previous.to);
    if (!facts.stays.length) return;
    // The project may be begun at the office, for a saved site that is elsewhere.
    const site = this.engine.globalVars.siteOf(project) ?? {};
    const house = isGuessed(site) ? here : (positionOf(site) ?? here);
    const since = arrivalAtNewHouse(facts, house);
    if (since === undefined && brought.system) handOver(this.engine, this.ages, project, true);
    // The office may have placed the site a little off. Then the phone's own place tells, or what `handOver` has found.
    const isOther = site !== brought.served && isFar(house, here, MISPLACED);
    const takenSince = isOther ? undefined : brought.takenSince;
    const arrival = since && (arrivalAtNewHouse(facts, here) ?? takenSince ?? since);
    // If nothing was tested or read before the drive, the rest was entered in advance for this project.
    const arrived = arrival ?? began;
    if ([...facts.tests, ...facts.read].some((time) => time < arrived)) this.drop(brought, arrived);
  }

  /** Drops what was entered before `since`, unless it was changed in the project. */
  private drop({ ages, plate, readings, system, facts }: Brought, since: number): void {
    const { engine } = this;
    const { globalVars } = engine;
    // Readings get their age once a second: the newest may lack one.
    const isOfPrevious = (name: string): boolean => (ages[name] ?? facts.now) < since;
    const isSame = (family: keyof typeof readings, key: string): boolean => {
      const [now, before]: Values[] = [engine[family], readings[family]];
      const isTypedAgain = this.ages.times[`${family}.${key}`] > facts.now;
      return !isTypedAgain && now[key] === before[key] && now[captureMark(key)] === before[captureMark(key)];
    };
    dropHeld(engine, readings, (family, key) => isOfPrevious(`${family}.${key}`) && isSame(family, key));
    if (system && isOfPrevious('nameplate') && plateOf(system) === plate) {
      // Emptied, not deleted: the cloud would keep a field that the record doesn't name.
      for (const field of OF_SYSTEM) if (system[field]) Object.assign(system, { [field]: '' });
      system.name = `System ${countRecords(globalVars.equipment)}`;
    }
    takeEntries(engine);
    void globalVars.storeProjectStructure();
  }
}
