import { DRIVE, testsOf } from '../../global-vars/quick-tests/quick-tests';
import {
  isRecord,
  NAMEPLATES,
  STAGING,
  type EquipmentRecord,
  type ProjectRecord,
  type StoredTest,
  type TestMode,
} from '../../global-vars/records';
import { AIRFLOW_PER_KBTU, allowedLeakage } from '../formulas/duct-leakage';
import { thinAirFactor } from '../formulas/airflow';
import { hasReading, isEntered } from '../formulas/presence';
import { AIRFLOW_PER_TON } from '../formulas/target-tables';
import type { EngineState } from '../state/engine-state';
import type { Data, Weather } from '../state/families';
import type { Reading } from '../state/keys';
import { ASSUMED_TONNAGE, isTonnageAssumed, isUsualTonnage } from '../state/assumed-tonnage';
import { isSplit } from '../state/system-type';
import type { TargetKey } from '../state/target-keys';
import type { Title24 } from '../state/title24';
import { fromNonZero, fromReadings, nonZero } from '../formulas/amounts';
import { jsonCopy } from '../../global-vars/copies';
import { followSize, judgeAnew, type TestResults } from './corrected-results';
import type { EnteredTarget } from './entered-targets';
import { visitedSince, type VisitedSince } from './later-visit';
import { isSplitOfHeating } from '../pass/air-side';
import { takeCodeAirflow } from '../targets/code-airflow';
import { calculateTargets } from '../targets/calculate-targets';
import { isJudged, targetsToSave } from '../targets/judged';
import { superheatCheck } from '../formulas/title24-superheat';
import { knownReading } from '../state/known-reading';
import { isOfEarlierUnit } from '../completion/required-readings';
import { airflowResult, ductTestResult, fanWattResult, subcoolResult } from './title24-checks';

type Ducts = Partial<Title24['duct_test']>;

/**
 * The airflow of which the leakage is a share, CFM: 0 or NaN while it isn't known, undefined while none has been
 * chosen.
 */
function basisOf(engine: EngineState, { duct_test_type: type, btu_per_hour }: Ducts) {
  if (type === 'airflow') return Number(engine.data.airflow);
  if (type === 'cooling') return isTonnageAssumed(engine) ? 0 : AIRFLOW_PER_TON * Number(engine.tonnage_nominal);
  return type === 'heating' ? (AIRFLOW_PER_KBTU * Number(btu_per_hour)) / 1000 : undefined;
}

/** Percent */
export const STANDARD_RATE = 15;

export function setDuctLimit(engine: EngineState, ducts: Ducts): void {
  const basis = basisOf(engine, ducts);
  const { leakage_rate: rate = STANDARD_RATE } = ducts;
  if (basis !== undefined) ducts.target_airflow = allowedLeakage(basis, Number(rate ?? 0));
}

/** Ducts that leak too much still pass if smoke shows no leak. */
export function setDuctVerdict(ducts: Ducts): void {
  const { tested_cfm: tested, target_airflow: allowed, pass_by_smoke } = ducts;
  if (!isEntered(tested) || !isEntered(allowed)) ducts.pass_non_compliant = '--';
  else if (Number(allowed) > Number(tested)) ducts.pass_non_compliant = 'Pass';
  else ducts.pass_non_compliant = pass_by_smoke ? 'Pass by Smoke' : 'Fail';
}

/**
 * Corrects a duct test whose limit goes by the tonnage. Without a tonnage the limit stays as it was, and so does that
 * of a finished test that is older than the latest visit. Limits that go by a measured airflow never change afterwards.
 */
function followDucts(engine: EngineState, ducts: Ducts | undefined, isOlder: () => boolean): boolean {
  if (ducts?.duct_test_type !== 'cooling' || !basisOf(engine, ducts)) return false;
  const isDone = isEntered(ducts.tested_cfm) && isEntered(ducts.target_airflow);
  if (isDone && isOlder()) return false;
  setDuctLimit(engine, ducts);
  setDuctVerdict(ducts);
  return true;
}

interface SavedSystemTest extends TestResults {
  specialTestType?: string;
  /** ms */
  timestamp_created?: number;
  tonnage_nominal?: Reading;
  /**
   * Nobody had chosen the tonnage when the test was saved. Each later choice corrects it: the first may be a slip, too.
   */
  tonnage_assumed?: boolean;
  capacity_nominal?: Reading;
  system_type?: string | null;
  metering_device?: string;
  efficiency_seasonal?: Reading;
  refrigerant?: EngineState['refrigerant'];
  weather?: Partial<Weather>;
  title24?: Pick<Title24, 'duct_test' | 'test_results'> | false;
  energystar?: unknown;
  /** Of a quick test: what the system's record said. */
  equipment?: EquipmentRecord;
}

/** Whether a form of the energy code or a checklist is filled in from the test. */
const isOfProgram = ({ title24, energystar }: SavedSystemTest): boolean => Boolean(title24 || energystar);

/** Only a test without gauges has saturation temperatures without pressures. */
const isWithoutGauges = ({ pressure_evaporator, pressure_condenser, ...data }: Data): boolean =>
  ![pressure_evaporator, pressure_condenser].some(hasReading) &&
  [data.temperature_saturation_evaporator, data.temperature_saturation_condenser].some(hasReading);

const HEATING_TESTS: Partial<Record<string, TestMode>> = {
  'Heat Pump: Heating Snapshot': 'Heat Pump',
  'Non-Invasive Heat Pump: Heating Snapshot': 'nist-efficiency-hp',
};

/** Does something with the readings of a saved test, judged by the system as it is known now. */
function withTest<T>(engine: EngineState, test: SavedSystemTest, work: () => T): T {
  const { data, targets, specialTestType = '' } = test;
  const cooling = data && isWithoutGauges(data) ? 'nist-efficiency' : 'efficiency';
  const heating = cooling === 'efficiency' ? 'Heat Pump' : 'nist-efficiency-hp';
  const ofTest = {
    ...jsonCopy({ data, targets }),
    // A program files each system test as one that cools.
    mode: HEATING_TESTS[specialTestType] ?? (isSplitOfHeating(data) ? heating : cooling),
    circuit_number: '',
    // A split system is what each one is taken for until somebody says otherwise, perhaps only after the test.
    system_type: isSplit(test.system_type) ? engine.system_type : (test.system_type ?? engine.system_type),
    efficiency_seasonal: test.efficiency_seasonal ?? engine.efficiency_seasonal,
    refrigerant: test.refrigerant ?? engine.refrigerant,
    weather: { currently: {}, ...test.weather },
  };
  const fields = Object.keys(ofTest) as (keyof typeof ofTest)[];
  const present = Object.fromEntries(fields.map((field) => [field, engine[field]]));
  Object.assign(engine, ofTest);
  // As a pass counts it: the capacity goes by standard air.
  const density = fromReadings(
    [data?.density_entering],
    (own) => own * thinAirFactor(nonZero(data?.pressure_atmospheric)),
  );
  try {
    calculateTargets(engine, density);
    return work();
  } finally {
    Object.assign(engine, present);
  }
}

const OF_TONNAGE = /^(airflow|capacity|power_total|sensible_heat_ratio)/;
const OF_DEVICE = /^(approach|subcooling|superheat|temperature_(liquid|suction))/;
/** They differ in a mini-split, whose valve is outdoors. */
const OF_VALVE_OUTDOORS = /^(approach|subcooling|temperature_(leaving|liquid|split))/;
/** None of these depends on the airflow. */
const OF_RATING =
  /^(approach|compression|efficiency|power_total|pressure|subcooling|superheat|temperature_(difference_cond|liquid|saturation))/;

function takeTargets(engine: EngineState, { targets = {} }: SavedSystemTest, which: RegExp): void {
  const present = targetsToSave(engine);
  const keys = Object.keys({ ...targets, ...present }).filter((key) => which.test(key));
  for (const key of keys as TargetKey[])
    if (key in present) Object.assign(targets, { [key]: present[key] });
    // The band of what is no longer judged.
    else delete targets[key];
}

/** Whether somebody has said since that the system is a mini-split, or that it is none. */
const isValveElsewhere = (engine: EngineState, { targets = {} }: SavedSystemTest): boolean =>
  hasReading(targets.temperature_liquid_line) &&
  isJudged(engine, 'temperature_liquid_line') !== hasReading(targets.temperature_liquid_line_ideal_low);

/**
 * Takes a corrected tonnage into a saved test: the airflow and the capacity to expect, and what follows from them.
 * False when nothing was corrected.
 */
function followTonnage(engine: EngineState, test: SavedSystemTest, isOlder: () => boolean): boolean {
  const { tonnage_nominal } = engine;
  const { title24 } = test;
  // Without a named tonnage, the test was worked out with an assumed one.
  const { tonnage_nominal: before } = test;
  const wasAssumed = before === ASSUMED_TONNAGE;
  const isSame = before === tonnage_nominal || (!wasAssumed && String(before) === String(tonnage_nominal));
  const isChosen = !test.tonnage_assumed && !isUsualTonnage(before);
  if ((isChosen && !isOfProgram(test)) || isTonnageAssumed(engine) || isSame) return false;
  if (!wasAssumed && isOlder()) return false;
  if (!isChosen) test.tonnage_assumed = true;
  engine.runCalculations();
  Object.assign(test, { tonnage_nominal, capacity_nominal: engine.capacity_nominal });
  if (test.equipment) Object.assign(test.equipment, { tonnage_nominal });
  withTest(engine, test, () => {
    takeTargets(engine, test, OF_TONNAGE);
    const isElsewhere = isValveElsewhere(engine, test);
    if (isElsewhere) takeTargets(engine, test, OF_VALVE_OUTDOORS);
    // With another target for the split, that also tells another airflow.
    const sizes = isElsewhere
      ? [engine.data.airflow_estimated, test.data?.airflow_estimated]
      : [tonnage_nominal, before];
    const growth = fromNonZero(sizes, (now, taken) => now / taken);
    // At each correction, or the results would belong to another tonnage than the one that the test names.
    if (growth) followSize(engine, test, growth);
    if (!title24) return;
    const results = (title24.test_results ??= {});
    results.airflow_pass_non_compliant = airflowResult(engine);
    results.fan_watt_pass_non_compliant = fanWattResult(engine);
  });
  return true;
}

/** To be called while the engine holds the test's readings, and its new targets. */
const judgeCharge = (engine: EngineState, { title24 }: SavedSystemTest): void => {
  if (!title24) return;
  Object.assign((title24.test_results ??= {}), {
    subcool_pass_non_compliant: subcoolResult(engine),
    superheat_pass_non_compliant: superheatCheck(
      engine.metering_device,
      knownReading(engine, 'superheat'),
      engine.targets,
    ),
  });
};

/**
 * Takes a corrected metering device into a saved test: the targets and verdicts of its charge. False when nothing was
 * corrected.
 */
function followDevice(engine: EngineState, test: SavedSystemTest, isOlder: () => boolean): boolean {
  const device = engine.globalVars.equipmentOf()?.metering_device;
  if (!isOfProgram(test) || !device || !test.metering_device || test.metering_device === device) return false;
  if (isOlder()) return false;
  test.metering_device = device;
  withTest(engine, test, () => {
    takeTargets(engine, test, OF_DEVICE);
    judgeAnew(engine, test);
    judgeCharge(engine, test);
  });
  return true;
}

/**
 * Takes a rating and targets that were entered after the test into it, with the verdicts and faults that follow: its
 * program's form prints them. False when nothing was corrected.
 */
function followTargets(
  engine: EngineState,
  test: SavedSystemTest,
  entered: readonly EnteredTarget[],
  isOlder: () => boolean,
): boolean {
  if (!entered.length || !isOfProgram(test) || isOlder()) return false;
  const { efficiency_seasonal, targets } = engine;
  const { temperature_difference_condenser } = targets;
  for (const key of entered)
    if (key !== 'efficiency_seasonal') Object.assign(test.targets ?? {}, { [key]: targets[key] });
    else {
      test.efficiency_seasonal = efficiency_seasonal;
      Object.assign(test.targets ?? {}, { temperature_difference_condenser });
    }
  withTest(engine, test, () => {
    takeTargets(engine, test, OF_RATING);
    judgeAnew(engine, test);
    judgeCharge(engine, test);
  });
  return true;
}

/** Corrects a saved test. Its readings stay; what its program allows the system follows. */
function followTest(
  engine: EngineState,
  test: SavedSystemTest,
  isVisited: VisitedSince,
  entered: readonly EnteredTarget[],
): boolean {
  const isOlder = () => isVisited(test.timestamp_created);
  const { title24, targets, specialTestType } = test;
  if (title24 && followDucts(engine, title24.duct_test, isOlder))
    (title24.test_results ??= {}).duct_test_pass_non_compliant = ductTestResult({ title24 });
  if (!targets || specialTestType === 'Refrigeration') return false;
  return [
    followTonnage(engine, test, isOlder),
    followDevice(engine, test, isOlder),
    followTargets(engine, test, entered, isOlder),
  ].includes(true);
}

/**
 * The saved tests of the active project's system. Each quick test may be of another one: only the latest are taken, which
 * were saved before the technician can have driven on.
 */
function testsOfSystem({ collaborators, demo, globalVars }: EngineState, project: ProjectRecord): StoredTest[] {
  const { tests = [] } = project;
  if (globalVars.activeProject !== STAGING) return tests.filter((test) => !isOfEarlierUnit(project, test));
  const system = globalVars.equipmentOf();
  const isOfSystem = ({ testInfo, timestamp_created }: StoredTest): boolean => {
    const { equipment = {} } = testInfo as SavedSystemTest;
    const isOfPlate = NAMEPLATES.every((field) => !equipment[field] || equipment[field] === system?.[field]);
    const isLatest = collaborators.clock.now() - Number(timestamp_created) < DRIVE;
    return isLatest && isOfPlate;
  };
  return demo ? [] : testsOf(globalVars, STAGING).filter(isOfSystem);
}

/**
 * Adapts the limits of the energy code to a corrected tonnage or metering device: in the test in hand, in the project
 * and in its saved tests. These also take the targets that have just been `entered`.
 */
export function followCorrectedSystem(engine: EngineState, entered: readonly EnteredTarget[] = []): void {
  const { globalVars, title24 } = engine;
  const project = globalVars.projectOf();
  if (!project) return;
  takeCodeAirflow(engine);
  const stored: Ducts | undefined = project.title24_duct_test;
  let isCorrected = Boolean(stored) || globalVars.projectIsT24();
  const isVisited = visitedSince(globalVars, globalVars.activeProject ?? '');
  const isOlder = () => isVisited(project.tests?.at(-1)?.timestamp_created);
  if (isCorrected) for (const ducts of [title24.duct_test, stored]) followDucts(engine, ducts, isOlder);
  for (const { testInfo } of testsOfSystem(engine, project))
    if (isRecord(testInfo) && followTest(engine, testInfo, isVisited, entered)) isCorrected = true;
  if (isCorrected) void globalVars.storeProjectStructure();
}
