import type { TestHalf } from '../../global-vars/fields/program-tasks';
import { hasTwoTests, isPartnerType, isTitle24Type } from '../../global-vars/project-types';
import { isRecord, type ProjectRecord, type StoredTest, type TestMode } from '../../global-vars/records';
import { hasReading, isEntered, type Loose } from '../formulas/presence';
import { FIRING_STAGES, FURNACE_WIRES, isFlueGas, SCANNED_COMBUSTION, STAGE_SUFFIXES } from '../state/heating-keys';
import { legs, type DataKey } from '../state/keys';
import { isHeatPumpHeating } from '../state/mode-and-device';

type Readings = Partial<Record<string, unknown>>;
/** What a test holds, or would hold if it were saved now. */
export interface Measured {
  data: Readings;
  targets: Readings;
  mode?: string;
}

export const TESTS: readonly TestHalf[] = ['test_in', 'test_out'];

/** What the system does during a test. Each has readings of its own. */
export type Operation = 'cooling' | 'heating' | 'furnace';

export const above0 = (readings: Readings, ...keys: string[]): boolean =>
  keys.every((key) => Number(readings[key]) > 0);

/**
 * Whether all are there. 0 counts: a freezer's air and a winter's day may be as cold, and a system that has failed has no
 * capacity.
 */
const hasReadings = (readings: Readings, keys: readonly string[]): boolean =>
  keys.every((key) => hasReading(readings[key] as Loose));

/** The low side may be at 0 psig or in a vacuum. Gauges that nobody has connected read 0 on both sides. */
export const hasPressures = (readings: Readings): boolean =>
  hasReading(readings['pressure_evaporator'] as Loose) && above0(readings, 'pressure_condenser');

const holdsAny = (readings: Readings, keys: readonly string[]): boolean =>
  keys.some((key) => readings[key] === true || hasReading(readings[key] as Loose));

const inStages = (stages: readonly string[], ...quantities: string[]): string[] =>
  quantities.flatMap((quantity) => stages.map((stage) => quantity + stage));

const LINES = ['temperature_suction_line_condenser', 'temperature_liquid_line', 'temperature_outdoor_dry_bulb'];
const AIR = ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb'];
const HUMIDITIES = ['relative_humidity_entering', 'relative_humidity_leaving'];
const POWERS = ['power_ahu', 'power_condenser'];

/** What else can be measured of a system that cools or heats. */
const OTHERS = [
  'pressure_evaporator',
  'pressure_condenser',
  'temperature_discharge_line',
  'temperature_vapor_line',
  'temperature_entering_wet_bulb',
  'temperature_leaving_wet_bulb',
  'airflow',
  'pressure_static_total_external',
  'pressure_static_return_external',
  'pressure_static_supply_external',
  ...legs(''),
  ...legs('_ph_to_gnd'),
  ...legs('_ahu'),
  ...legs('_ahu_ph_to_gnd'),
] as const satisfies readonly DataKey[];

const isAirMeasured = (data: Readings): boolean => hasReadings(data, AIR) && above0(data, ...HUMIDITIES);

/** When a group of a cooling or heat pump test is complete. */
export const COOLING_GROUPS = {
  outdoor_measurements: ({ data }: Measured) => hasReadings(data, LINES),
  indoor_measurements: ({ data }: Measured) => isAirMeasured(data),
  electrical_measurements: ({ data }: Measured) => above0(data, ...POWERS),
  performance_calculations({ data, targets, mode }: Measured) {
    if (!above0(data, ...POWERS)) return false;
    // What the coil of a cold box does to the air has no target, and hardly anybody measures how much air that is.
    if (mode === 'Refrigeration') return isAirMeasured(data);
    // A heat pump's capacity may bear the other sign.
    if (hasReadings(data, ['cop'])) return hasReadings(data, ['capacity_total']) && Boolean(targets['capacity_total']);
    return hasReadings(data, ['capacity_total', 'efficiency']) && above0(targets, 'capacity_total');
  },
};

/** The readings of a furnace, of which each group needs some. */
const FURNACE_READINGS = {
  ambient_measurements: ['co_ambient', 'gas_leak_test_completed', 'visual_inspection_completed'],
  pressure_measurements: [
    'pressure_fuel',
    ...inStages(
      FIRING_STAGES,
      'pressure_manifold',
      'draft',
      'draft_induced',
      'pressure_caz',
      'pressure_static_total_external',
    ),
    ...inStages(FIRING_STAGES, 'pressure_static_return_external', 'pressure_static_supply_external'),
  ],
  gas_measurements: ['gas_input', 'gas_input_before', 'gas_input_low_fire'],
  combustion_measurements: inStages(STAGE_SUFFIXES, ...SCANNED_COMBUSTION),
  temperature_measurements: inStages(FIRING_STAGES, 'temperature_supply', 'temperature_return', 'temperature_rise'),
  electrical_gas_measurements: FURNACE_WIRES,
};

export type CoolingGroup = keyof typeof COOLING_GROUPS;
export type FurnaceGroup = keyof typeof FURNACE_READINGS;
export const COOLING_NAMES = Object.keys(COOLING_GROUPS) as CoolingGroup[];
export const FURNACE_NAMES = Object.keys(FURNACE_READINGS) as FurnaceGroup[];
/** Not every program asks for the gas input. */
const FURNACE_REQUIRED = FURNACE_NAMES.filter((group) => group !== 'gas_measurements');

export const holdsFurnaceGroup = (group: FurnaceGroup, data: Readings): boolean =>
  holdsAny(data, FURNACE_READINGS[group]);

/** The group whose page shows a reading that instruments send. */
export function furnaceGroupOf(key: string): FurnaceGroup {
  if (isFlueGas(key) || key === 'temperature_outdoor_air') return 'combustion_measurements';
  return FURNACE_NAMES.find((group) => FURNACE_READINGS[group].some((one) => one === key)) ?? 'pressure_measurements';
}

/** Whether a group is done: it has a reading, or the technician has submitted it without one. */
export const isFurnaceGroupDone = (group: FurnaceGroup, data: Readings): boolean =>
  holdsFurnaceGroup(group, data) || data[`${group}_submitted`] === true;

/** The groups of which enough has been measured. */
export const groupsOf = (operation: Operation, measured: Measured | undefined): (CoolingGroup | FurnaceGroup)[] => {
  if (!measured) return [];
  return operation === 'furnace'
    ? FURNACE_NAMES.filter((group) => holdsFurnaceGroup(group, measured.data))
    : COOLING_NAMES.filter((group) => COOLING_GROUPS[group](measured));
};

export function isComplete(operation: Operation, measured: Measured | undefined, needed = COOLING_NAMES): boolean {
  const groups = groupsOf(operation, measured);
  return (operation === 'furnace' ? FURNACE_REQUIRED : needed).every((group) => groups.includes(group));
}

/**
 * What a project's cooling or heat pump test must hold. The energy code asks for power only to judge the blower, which
 * not every job needs.
 */
export const neededIn = ({ specialProjectType, title24 }: ProjectRecord): CoolingGroup[] =>
  isTitle24Type(specialProjectType) && !title24?.project_information?.fan_watt
    ? ['outdoor_measurements', 'indoor_measurements']
    : COOLING_NAMES;

/** Whether a saved test is complete. For some of a furnace's groups the technician may have had no instrument. */
export const isFinished = (operation: Operation, measured: Measured | undefined, needed?: CoolingGroup[]): boolean =>
  operation === 'furnace' && measured
    ? isMeasured(operation, measured) && FURNACE_REQUIRED.every((group) => isFurnaceGroupDone(group, measured.data))
    : isComplete(operation, measured, needed);

/** Whether anything has been measured, if only one reading. */
export const isMeasured = (operation: Operation, { data }: Measured): boolean =>
  operation === 'furnace'
    ? groupsOf(operation, { data, targets: {} }).length > 0
    : holdsAny(data, [...LINES, ...AIR]) ||
      // An instrument that measures nothing sends 0 for these.
      [...HUMIDITIES, ...POWERS, ...OTHERS].some((key) => isEntered(data[key] as Loose));

// Saved tests

const OTHER_TYPES: readonly (string | undefined)[] = ['Return Duct Leakage Test', 'Duct Test', 'Electrical'];

/** Whether the test was taken of a unit that its project no longer has. */
export const isOfEarlierUnit = ({ equipmentKey }: ProjectRecord, { testInfo }: StoredTest): boolean =>
  isRecord(testInfo) && 'equipmentKey' in testInfo && testInfo['equipmentKey'] !== equipmentKey;

/** The tests of the system itself: its ducts and wires are tested apart. */
export const systemTests = ({ tests }: ProjectRecord): StoredTest[] =>
  (tests ?? []).filter(({ type }) => !OTHER_TYPES.includes(type));

export const operationOf = ({ type = '', specialTestType }: StoredTest): Operation =>
  type === 'Gas Furnace Data' || specialTestType === 'Gas Furnace Test'
    ? 'furnace'
    : type.includes(': Heating')
      ? 'heating'
      : 'cooling';

export const operationIn = (mode: TestMode): Operation =>
  mode === 'Gas Furnace' ? 'furnace' : isHeatPumpHeating(mode) ? 'heating' : 'cooling';

/** What a saved test holds; its readings may still be on their way from the store. */
export function contentOf(test: StoredTest | undefined): Measured | undefined {
  const { data, targets } = test?.testInfo ?? {};
  return isRecord(data) ? { data, targets: isRecord(targets) ? targets : {}, mode: test?.type } : undefined;
}

/** The tests that say something about the unit that the project has now. */
export const testsOfUnit = (project: ProjectRecord): StoredTest[] =>
  systemTests(project).filter((test) => !isOfEarlierUnit(project, test));

/** The test, unless it was taken of an earlier unit. */
export const ofUnit = (project: ProjectRecord, test: StoredTest | undefined): StoredTest | undefined =>
  test && isOfEarlierUnit(project, test) ? undefined : test;

/** When a test was saved last, ms. */
export const savedAt = ({ timestamp_completed, timestamp_created }: StoredTest = {}): number =>
  Number(timestamp_completed ?? timestamp_created);

/** The saved test that stands for a half of the work. Where there are no halves the newest of its kind counts. */
export function savedTestOf(project: ProjectRecord, half: TestHalf, operation: Operation): StoredTest | undefined {
  const tests = testsOfUnit(project);
  // The two tests of a utility program keep their places, in which another unit's replace them one by one. A partner's
  // are the first two of the present unit.
  if (isPartnerType(project.specialProjectType)) return tests[TESTS.indexOf(half)];
  if (hasTwoTests(project)) return ofUnit(project, systemTests(project)[TESTS.indexOf(half)]);
  if (half === 'test_out') return undefined;
  return isTitle24Type(project.specialProjectType)
    ? tests.at(-1)
    : tests.findLast((test) => operationOf(test) === operation);
}
