import { isOfEarlierUnit, savedAt, systemTests, testsOfUnit } from '../../engine/completion/required-readings';
import { byPlace } from '../../engine/saved-tests/placement';
import { hasTwoTests, isPartnerType } from '../../global-vars/project-types';
import { isRecord, type ProjectRecord, type StoredTest } from '../../global-vars/records';
import { namedItems } from '../../global-vars/storing/marks';

type Tests = readonly StoredTest[];
type Project = Pick<
  ProjectRecord,
  'equipmentKey' | 'return_duct_leakage_test' | 'specialProjectType' | 'tests' | 'tests_deleted'
>;

const timeOf = ({ testInfo, timestamp_created }: StoredTest): number =>
  Number(timestamp_created ?? testInfo?.['timestamp_created']) || 0;

/**
 * The tests by time. One that doesn't say when it was taken stays behind the one before it; one that was completed
 * later counts as newer.
 */
function inOrder(tests: Tests): StoredTest[] {
  let last = 0;
  const timed = tests.map((test) => [(last = savedAt(test) || timeOf(test) || last), test] as const);
  return timed.sort(([a], [b]) => a - b).map(([, test]) => test);
}

/** The tests by their names, since each side has tests of its own. */
const named = (tests: unknown): Map<string, StoredTest> =>
  (namedItems(tests ?? []) ?? new Map<string, unknown>()) as Map<string, StoredTest>;

/**
 * Programs and the partner get a test from before the work and one from after it. Each has its place in the list of the
 * phone that has taken it, and the newest one counts there.
 */
class Places {
  private readonly sides: Map<string, StoredTest>[];
  private readonly names: Map<StoredTest, string>;

  constructor(
    private readonly project: Project,
    private readonly all: Map<string, StoredTest>,
    ...lists: Map<string, StoredTest>[]
  ) {
    this.sides = lists.map((list) => {
      const taking = new Set(this.takingPart([...list.values()]));
      return new Map([...list].filter(([, test]) => taking.has(test)));
    });
    this.names = new Map([...lists, all].flatMap((list) => [...list].map(([name, test]) => [test, name] as const)));
  }

  /**
   * The tests that can have one of the two places. The partner's tests of an earlier unit are left out; a program's are
   * replaced one by one.
   */
  private takingPart(tests: StoredTest[]): StoredTest[] {
    const { equipmentKey, specialProjectType: type } = this.project;
    if (isPartnerType(type)) return testsOfUnit({ equipmentKey, tests });
    return byPlace({ specialProjectType: type, tests: systemTests({ tests }) })[0];
  }

  private nameOf(test: StoredTest): string {
    return this.names.get(test) ?? '';
  }

  /** The smaller of its places in the two lists: if a test before it was deleted in one, it has moved up there. */
  private placeOf(test: StoredTest): number {
    const places = this.sides.map((side) => [...side.keys()].indexOf(this.nameOf(test)));
    return Math.min(...places.filter((place) => place >= 0));
  }

  private isOfUnit(test: StoredTest): boolean {
    return !isOfEarlierUnit(this.project, test);
  }

  private newest(tests: Tests, place: number): StoredTest | undefined {
    const there = inOrder(tests.filter((test) => this.placeOf(test) === place));
    return there.findLast((test) => this.isOfUnit(test)) ?? there.at(-1);
  }

  /**
   * The test from before the work. A technician without a network may have taken his after a colleague had done the
   * work: then an earlier test counts, also one that was replaced since. If one phone has both tests, their order is
   * what its user has chosen.
   */
  private first(first: StoredTest | undefined, second: StoredTest | undefined): StoredTest | undefined {
    if (!second) return first;
    const isChosen = this.sides.some((side) => [first, second].every((test) => test && side.has(this.nameOf(test))));
    const isLater = first && this.isOfUnit(first) === this.isOfUnit(second) && timeOf(first) > timeOf(second);
    if (isChosen || (first && !isLater)) return first;
    const all = new Map([...this.sides.flatMap((side) => [...side]), ...this.all]);
    const earlier = [...all.values()].filter((test) => test !== second && timeOf(test) <= timeOf(second));
    return this.newest(earlier, 0) ?? first;
  }

  /** Whether a test stays in the list behind the two, as it would if one phone had taken them all. */
  private isKept(test: StoredTest): boolean {
    const { specialProjectType: type } = this.project;
    const place = this.placeOf(test);
    return place > 1 || (isPartnerType(type) && place === 1);
  }

  /** The tests of ducts and wires keep their positions between the others. */
  list(): StoredTest[] {
    const tests = [...this.all.values()];
    const taking = this.takingPart(tests);
    const second = this.newest(taking, 1);
    const first = this.first(this.newest(taking, 0), second);
    const others = taking.filter((test) => test !== first && test !== second && this.isKept(test));
    const placed = [first, second, ...others].filter((test) => test !== undefined);
    const list = tests.flatMap((test) => (taking.includes(test) ? placed.splice(0, 1) : test));
    const [ofSystems, added] = byPlace({ ...this.project, tests: [...list, ...placed] });
    return [...ofSystems, ...inOrder(added)];
  }
}

/**
 * Puts a project's tests in order when a colleague has tested for it, too. `merged` has those of both sides, without
 * what either has deleted.
 */
export function arrangeTests(merged: Project, ours: Project, theirs: Project): void {
  const all = named(merged.tests);
  if (all.size) {
    const { equipmentKey, specialProjectType } = ours;
    const project = { equipmentKey, specialProjectType };
    merged.tests = hasTwoTests(project)
      ? new Places(project, all, named(ours.tests), named(theirs.tests)).list()
      : inOrder([...all.values()]);
  }
  const [here, there] = [ours, theirs].map(({ return_duct_leakage_test: test }) => test);
  if (isRecord(here) && isRecord(there) && here.test_id !== there.test_id)
    merged.return_duct_leakage_test = timeOf(there) > timeOf(here) ? there : here;
  const left = named(merged.tests);
  const lost = [...all.keys()].filter((name) => !left.has(name));
  const lists = [theirs, ours, merged].map(({ tests_deleted: deleted }) => (Array.isArray(deleted) ? deleted : []));
  // Otherwise a third phone would bring a deleted test back.
  const deleted = [...new Set([...lists.flat(), ...lost])].filter((name) => !left.has(name));
  if (deleted.length || merged.tests_deleted) merged.tests_deleted = deleted;
}
