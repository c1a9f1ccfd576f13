import { decide, type ChargeReadings, type Instruction, type Rule } from './instructions';

/** Charge and airflow are right, or only the airflow is left to do. */
const COMPLETION: readonly Rule[] = [
  {
    when: (r) => r.verdict('superheat') === 0 && r.verdict('temperature_leaving_dry_bulb') === 1,
    step: 22,
    shown: 'now',
  },
  {
    when: (r) => r.verdict('superheat') === 0 && r.verdict('temperature_leaving_dry_bulb') === -1,
    step: 23,
    shown: 'now',
  },
  { when: (r) => r.verdict('superheat') === 0 && r.airflow(0), step: 24, shown: 'now' },
];

/** °F of superheat above the band of the target. */
const superheatExcess = (r: ChargeReadings): number => r.superheat - (r.superheatTarget + 2);
/** °F of subcooling below and above the band of the target. */
const shortfall = (r: ChargeReadings): number => r.subcoolingTarget - 2 - r.subcooling;
const excess = (r: ChargeReadings): number => r.subcooling - (r.subcoolingTarget + 2);

const lowBlowerIsTooStrong = (r: ChargeReadings): boolean => r.blowerSpeed === 'low' && r.airflow(1);
const superheatIsLow = (r: ChargeReadings): boolean =>
  (r.superheat >= 0 && r.superheat < 3) || r.verdict('superheat') === -1;

const ADD = 'Add additional refrigerant';
const REMOVE = 'Remove additional refrigerant';
/** The step of a failed check waits for the technician and meanwhile names the way to go. */
const failedCheck = (quantity: 'superheat' | 'subcooling', low: string, high: string): Rule => ({
  when: (r) => r.step === 42,
  step: 42,
  shown: 'as it is',
  says: (r) => {
    const verdict = r.verdict(quantity);
    return verdict === -1 ? low : verdict === 1 ? high : undefined;
  },
});

const fromLiquidLine = (percent: number) => (r: ChargeReadings) =>
  `Remove ${r.amount(percent)} refrigerant from liquid line`;

/** Without the reading that tells the charge, or its target, nothing is in range. */
const startOfCheck = (fromTarget: (r: ChargeReadings) => number): readonly Rule[] => [
  { when: (r) => !r.checkOn && !r.checkPassed && Number.isNaN(fromTarget(r)), step: 12, shown: 'now' },
  { when: (r) => !r.checkOn && !r.checkPassed, step: 40, shown: 'now', startsCheck: true },
];

/** A piston or capillary tube is charged by superheat. */
const FIXED_DEVICE: readonly Rule[] = [
  failedCheck('superheat', REMOVE, ADD),
  { when: (r) => r.canRunStability && r.unsteadiness > 0, step: 21, shown: 'now' },
  { when: (r) => r.split - 3 > r.splitTarget && r.blowerSpeed !== 'high', step: 13 },
  { when: (r) => r.split - 3 > r.splitTarget, step: 14 },
  {
    when: (r) => superheatExcess(r) > 20,
    step: 15,
    says: (r) => `Add ${r.amount(10)} refrigerant to suction line`,
  },
  {
    when: (r) => superheatExcess(r) > 5,
    step: 16,
    says: (r) => `Slowly add ${r.amount(5)} refrigerant to suction line`,
  },
  {
    when: (r) => !r.checkOn && superheatExcess(r) > 0,
    step: 17,
    says: (r) => `Slowly add ${r.amount(1)} refrigerant to suction line`,
  },
  { when: (r) => r.verdict('superheat') === -1 && r.subcooling > 30, step: 18, says: fromLiquidLine(10) },
  { when: (r) => r.verdict('superheat') === -1 && r.subcooling > 20, step: 19, says: fromLiquidLine(5) },
  {
    when: (r) =>
      r.verdict('superheat') === -1 &&
      r.superheatTarget - r.superheatIdealLow - r.superheat < 7 &&
      lowBlowerIsTooStrong(r),
    step: 20,
  },
  {
    when: (r) =>
      r.verdict('superheat') === 1 &&
      r.superheat - (r.superheatTarget + r.superheatIdealHigh) < 7 &&
      lowBlowerIsTooStrong(r),
    step: 20,
  },
  ...startOfCheck(superheatExcess),
  { when: (r) => !r.checkPassed },
  ...COMPLETION,
];

const approachingTarget = (r: ChargeReadings) =>
  `Slowly add ${r.amount(1)} refrigerant to suction line, approaching target`;

/** An expansion valve holds the superheat, so subcooling tells the charge. */
const EXPANSION_VALVE: readonly Rule[] = [
  failedCheck('subcooling', ADD, REMOVE),
  { when: (r) => !r.checkOn && r.canRunStability && !r.keyReadingsStable, step: 21, shown: 'now' },
  {
    when: (r) => r.subcooling < 1 && r.verdict('subcooling') === -1,
    step: 25,
    says: (r) => `Add ${r.amount(10)} refrigerant to suction line`,
  },
  {
    when: (r) => r.subcooling >= 1 && shortfall(r) >= 3,
    step: 26,
    says: (r) => `Slowly add ${r.amount(5)} refrigerant to suction line`,
  },
  { when: (r) => !r.checkOn && shortfall(r) >= 0 && shortfall(r) <= 1, step: 27, says: approachingTarget },
  { when: (r) => shortfall(r) > 1 && shortfall(r) < 3, step: 27, says: approachingTarget },
  { when: (r) => !r.checkOn && excess(r) >= 0 && excess(r) <= 1, step: 28, says: fromLiquidLine(1) },
  { when: (r) => excess(r) > 1 && excess(r) < 8, step: 28, says: fromLiquidLine(1) },
  { when: (r) => excess(r) >= 8 && excess(r) < 18, step: 29, says: fromLiquidLine(5) },
  { when: (r) => excess(r) >= 18, step: 30, says: fromLiquidLine(10) },
  { when: (r) => r.adjustable === 'yes' && superheatIsLow(r), step: 33 },
  { when: (r) => r.adjustable === 'yes' && r.verdict('superheat') === 1, step: 34 },
  { when: (r) => r.adjustable === 'no' && superheatIsLow(r), step: 35 },
  ...startOfCheck(excess),
  { when: (r) => !r.checkPassed, step: 40, shown: 'now' },
  ...COMPLETION,
];

/** What the technician should do now; none when the instruction on show stands. */
export function nextInstruction(readings: ChargeReadings): Instruction | undefined {
  if (!readings.complete) return { step: 12, shown: 'now' };
  return decide(readings.fixedDevice ? FIXED_DEVICE : EXPANSION_VALVE, readings);
}
