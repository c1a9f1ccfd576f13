import { jsonCopy } from '../../global-vars/copies';
import type { StoredTest } from '../../global-vars/records';
import { contentOf, operationOf } from '../completion/required-readings';
import { isEntered, type Loose } from '../formulas/presence';
import { returnCircuits } from '../pass/circuit';
import { followsFromLegs, usualPowerFactor } from '../pass/power';
import type { EngineState } from '../state/engine-state';
import type { Values } from '../state/held-readings';
import { isOwnLabel } from '../state/live-readings';
import { TYPED } from '../system/system-inputs';
import { isAlike, known, LASTING, NOT_OF_FURNACE } from './furnace-readings';
import { grillsOf, savedReadings } from './test-half';
import type { TestRecord } from './test-record';

/** These follow from other readings of a furnace. */
const DERIVED = /^(temperature_rise|gas_input(_low_fire)?$)/;

/** Leaves out the airflow, which grows with each further grill: the grills are compared one by one. */
function coolingKeys(test: StoredTest, data: Values): string[] {
  // The rules below ask an engine, but need only fields that a saved test has, too.
  const state = test.testInfo as unknown as EngineState;
  const isUsual = (key: string): boolean =>
    key.startsWith('power_factor') && isAlike(data[key], usualPowerFactor(state, key.endsWith('_ahu') ? '_ahu' : ''));
  const { calculated = {} } = data as { calculated?: Values };
  const air = ['entering', 'leaving'].map((stream) =>
    calculated[`relative_humidity_${stream}`] ? `temperature_${stream}_wet_bulb` : `relative_humidity_${stream}`,
  );
  const typed = TYPED.filter((key) => key !== 'airflow' && !followsFromLegs(state, key) && !isUsual(key));
  return [...typed, ...air];
}

/** What somebody has measured or entered for a saved test: all else follows from that, or comes from the weather. */
function measuredFor(test: StoredTest): Values {
  const cooling = savedReadings(test);
  const data: Values = cooling ? returnCircuits(jsonCopy(cooling.data)) : (contentOf(test)?.data ?? {});
  const labels: Values = test.testInfo?.['source'] ?? {};
  const keys = cooling
    ? coolingKeys(test, data)
    : Object.keys(data).filter((key) => ![NOT_OF_FURNACE, LASTING, DERIVED].some((others) => others.test(key)));
  const grills = (cooling ? grillsOf(cooling) : []).flatMap(({ airflow }, at) =>
    isEntered(airflow as Loose) ? [[`grill ${at}`, airflow] as const] : [],
  );
  const entries = keys.filter((key) => !isOwnLabel(labels[key])).map((key) => [key, data[key]] as const);
  return known(Object.fromEntries([...entries, ...grills]));
}

/**
 * A test that is completed later keeps the time at which it was first saved, and the title that names it. If a reading
 * has another value by then, it was measured again, and the test keeps its new time.
 */
export function keepTime(test: TestRecord, earlier: StoredTest | undefined): void {
  if (!earlier?.timestamp_created || operationOf(earlier) !== operationOf(test)) return;
  const [before, now] = [earlier, test].map(measuredFor);
  const both = Object.keys(before).filter((key) => key in now);
  if (!both.length || !both.every((key) => isAlike(before[key], now[key]))) return;
  const { test_name, timestamp_created } = earlier;
  test.timestamp_completed = test.timestamp_created;
  Object.assign(test, { test_name, timestamp_created });
  Object.assign(test.testInfo, { timestamp_created });
}
