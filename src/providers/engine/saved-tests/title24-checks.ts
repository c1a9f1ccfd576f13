import type { PassFail } from '../formulas/title24-superheat';
import { isEntered, isSet } from '../formulas/presence';
import { nonZero, readingOf } from '../formulas/amounts';
import { isFixedDevice, workingPressure } from '../state/mode-and-device';
import type { EngineState } from '../state/engine-state';
import { knownReading } from '../state/known-reading';
import { isTonnageAssumed } from '../state/assumed-tonnage';
import type { Title24 } from '../state/title24';

/** The least that a system must move, CFM per nominal ton, where its project asks for nothing else. */
const LEAST_AIRFLOW = 350;
/** How far a reading may lie from its target, °F. */
const TOLERANCE = 4;
/** The most that the blower may draw, W per CFM. */
const MOST_FAN_POWER = 0.58;

const verdict = (passes: boolean): PassFail => (passes ? 'Pass' : 'Fail');

/** Ducts that leak too much still pass when smoke shows no accessible leak. */
export function ductTestResult({ title24 }: { title24: Pick<Title24, 'duct_test'> }): PassFail {
  const { duct_test } = title24;
  const tested = nonZero(duct_test.tested_cfm);
  const allowed = nonZero(duct_test.target_airflow);
  if (tested === undefined || allowed === undefined) return '--';
  return verdict(tested < allowed || isSet(duct_test.pass_by_smoke));
}

export function airflowResult(engine: EngineState, { airflow: measured } = engine.data): PassFail {
  const airflow = nonZero(measured);
  const tonnage = isTonnageAssumed(engine) ? undefined : nonZero(engine.tonnage_nominal);
  const perTon = nonZero(engine.user_supplied_targets.airflow) ?? LEAST_AIRFLOW;
  return airflow === undefined || tonnage === undefined ? '--' : verdict(airflow >= perTon * tonnage);
}

function nearTarget(engine: EngineState, quantity: 'temperature_split' | 'subcooling'): PassFail {
  const measured = readingOf(knownReading(engine, quantity));
  const target = readingOf(engine.targets[quantity]);
  if (measured === undefined || target === undefined) return '--';
  return verdict(Math.abs(measured - target) <= TOLERANCE);
}

export const splitResult = (engine: EngineState): PassFail => nearTarget(engine, 'temperature_split');

/**
 * The charge behind a fixed metering device shows in its superheat, not here. A gauge that nobody has connected reads 0
 * psig.
 */
export const subcoolResult = (engine: EngineState): PassFail =>
  isFixedDevice(engine.metering_device) || !isEntered(workingPressure(engine, 'condenser'))
    ? '--'
    : nearTarget(engine, 'subcooling');

/** An estimated airflow doesn't tell how well the blower moves the air. */
export function fanWattResult({ data }: EngineState): PassFail {
  const draw = nonZero(data.power_fan_draw_ahu);
  return draw === undefined || !isEntered(data.airflow) ? '--' : verdict(draw <= MOST_FAN_POWER);
}
