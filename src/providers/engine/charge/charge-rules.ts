import { STEP } from '../state/charge-procedure';
import { FLOODED } from '../diagnostics/limits';
import { CHECK_LOAD, ENOUGH_SUBCOOLING, FIRST_THINGS, RUN_AT_FULL_LOAD } from './first-things';
import { decide, type ChargeReadings, type Instruction, type Rule } from './instructions';

/** °F of superheat above the band of the target. */
const superheatExcess = (r: ChargeReadings): number => r.superheat - (r.superheatTarget + 2);

const SUPERHEAT_IS_OFF: Rule = {
  when: (r) => r.verdict('superheat') === 1 || r.verdict('superheat') === -1,
  step: STEP.lookAfter,
  says: () => 'Charge set, but superheat is off. Check the metering device',
};
const WEAK_COMPRESSOR: Rule = {
  when: (r) => r.compressorIsWeak,
  step: STEP.lookAfter,
  says: () => 'Charge set. Suction high, head low: check the compressor',
};
/** Nothing is left to do for the charge. Whatever else there is, the technician can finish. */
const LEFT_TO_DO: readonly Rule[] = [
  WEAK_COMPRESSOR,
  { ...SUPERHEAT_IS_OFF, when: (r) => r.verdict('superheat') !== 0 },
  {
    when: (r) =>
      superheatExcess(r) > 0 &&
      r.verdict('temperature_leaving_dry_bulb') === 1 &&
      r.verdict('pressure_evaporator') === -1,
    step: STEP.lookAfter,
    says: () => 'Charge set, but the coil gets too little. Check drier and metering device',
  },
  // A measured airflow outweighs what the supply air says of it, and is right by now.
  { when: (r) => !r.airflowIsJudged && r.splitSide === -1, step: STEP.doneLessAir },
  { when: (r) => !r.airflowIsJudged && r.splitSide === 1, step: STEP.doneMoreAir },
  {
    when: ({ finding }) => finding !== undefined,
    step: STEP.done,
    says: (r) => `Charge set. Still found: ${r.finding}`,
  },
  {
    when: (r) => Number.isNaN(r.outdoorAir),
    step: STEP.done,
    says: () => 'Charge & Airflow Complete. Outdoor air missing',
  },
  {
    when: (r) => r.fixedDevice && r.superheat < r.superheatTarget && r.superheatTarget - r.superheatIdealLow < FLOODED,
    step: STEP.done,
    says: () => 'Charge & Airflow Complete',
    beside: () => 'Too hot and dry to rule out an overcharge',
  },
  { when: () => true, step: STEP.done, says: () => 'Charge & Airflow Complete' },
];
const COMPLETION = LEFT_TO_DO.map((rule): Rule => ({ ...rule, shown: 'now', buttons: 'green flag' }));

/** °F of subcooling below and above the band of the target. */
const shortfall = (r: ChargeReadings): number => r.subcoolingTarget - 2 - r.subcooling;
const excess = (r: ChargeReadings): number => r.subcooling - (r.subcoolingTarget + 2);

const lowBlowerIsTooStrong = (r: ChargeReadings): boolean =>
  r.blowerSpeed === 'low' && r.airflow(1) && !r.isChecked('high_airflow');
/** Too little air is cooled too much. */
const splitIsLarge = (r: ChargeReadings): boolean =>
  !r.isChecked('low_airflow') && r.splitSide === 1 && r.verdict('superheat') !== 1;
/** °F. With more of it a fixed device gets no more refrigerant, however near its target it is. */
const USUAL_SUBCOOLING = 10;
/** Until somebody has looked after the device, high superheat beside much subcooling may come from that. */
const isShort = (r: ChargeReadings): boolean =>
  r.subcooling < (r.isChecked('liquid_line_restriction') ? USUAL_SUBCOOLING : ENOUGH_SUBCOOLING);
/** Whether so much refrigerant is missing that more than a little is to be added. */
const isFarShort = (r: ChargeReadings): boolean => r.subcooling < ENOUGH_SUBCOOLING && !r.turnedBack;
const superheatIsLow = (r: ChargeReadings): boolean =>
  (r.superheat >= 0 && r.superheat < 3) || r.verdict('superheat') === -1;

/**
 * Whether a fixed device floods its coil with too much refrigerant. In great heat the chart allows any superheat: there
 * the diagnosis tells it by the subcooling.
 */
const hasTooMuch = (r: ChargeReadings): boolean =>
  r.verdict('superheat') === -1 || (r.cause === 'refrigerant_overcharge' && r.superheat < FLOODED);
const hasFarTooMuch = (r: ChargeReadings): boolean =>
  r.superheatTarget - r.superheat > 6 || r.verdict('superheat') !== -1;

const ADD = 'Add additional refrigerant';
const REMOVE = 'Remove additional refrigerant';
/** The step of a failed check waits for the technician and meanwhile names the way to go. */
const failedCheck = (quantity: 'superheat' | 'subcooling', low: string, high: string): Rule => ({
  when: (r) => r.step === STEP.checkFailed,
  step: STEP.checkFailed,
  shown: 'as it is',
  says: (r) => {
    const verdict = r.verdict(quantity);
    const hasEnough = r.fixedDevice && verdict === 1 && r.subcooling >= ENOUGH_SUBCOOLING;
    if (hasEnough || FIRST_THINGS.some(({ when }) => when(r))) return 'Charge Creep Check Failed';
    return verdict === -1 ? low : verdict === 1 ? high : undefined;
  },
});

const fromLiquidLine = (percent: number) => (r: ChargeReadings) =>
  `Remove ${r.amount(percent)} refrigerant from liquid line`;

/** As many names as fit. */
const missing = (names: readonly string[]): string =>
  `Missing: ${names.slice(0, 3).join(', ')}${names.length > 3 ? '...' : ''}`;

/** Whether the check that the charge stays in range is under way. */
const checkRuns = (r: ChargeReadings): boolean => r.checkOn && !r.checkPassed;

export const duringCheck = (left: string): string => `Keep the system running, ${left} left`;

/** Without the target of the charge nothing is in range. */
const check = (fromTarget: (r: ChargeReadings) => number): readonly Rule[] => [
  {
    when: (r) => !r.checkOn && !r.checkPassed && Number.isNaN(fromTarget(r)),
    step: STEP.done,
    says: () => 'No target for the charge. Weigh it in',
  },
  {
    when: (r) => !r.checkPassed,
    step: STEP.creepCheck,
    shown: 'now',
    startsCheck: true,
    beside: ({ checkLeft }) => duringCheck(checkLeft),
  },
];

/** A piston or capillary tube is charged by superheat. */
const FIXED_DEVICE: readonly Rule[] = [
  failedCheck('superheat', REMOVE, ADD),
  { when: (r) => !r.checkOn && r.canRunStability && r.unsteadiness > 0, step: STEP.settle, shown: 'now' },
  ...FIRST_THINGS,
  { when: (r) => splitIsLarge(r) && r.blowerSpeed !== 'high', step: STEP.moreAir, buttons: 'restart_timer' },
  { when: splitIsLarge, step: STEP.blockedAir, buttons: 'restart_timer' },
  {
    when: (r) => isFarShort(r) && superheatExcess(r) > 20,
    step: STEP.addMuch,
    says: (r) => `Add ${r.amount(10)} refrigerant to suction line`,
  },
  {
    when: (r) => isFarShort(r) && superheatExcess(r) > 5,
    step: STEP.addSome,
    says: (r) => `Slowly add ${r.amount(5)} refrigerant to suction line`,
  },
  {
    when: (r) =>
      (superheatExcess(r) > 5 ? isShort(r) : superheatExcess(r) > 0 && r.subcooling < USUAL_SUBCOOLING) &&
      !checkRuns(r) &&
      ((!r.checkOn && !r.turnedBack) || r.verdict('superheat') === 1),
    step: STEP.addLittle,
    says: (r) => `Slowly add ${r.amount(1)} refrigerant to suction line`,
  },
  // A weak compressor floods its coil like a high charge.
  { ...WEAK_COMPRESSOR, when: (r) => r.compressorIsWeak && r.verdict('superheat') === -1, buttons: 'green flag' },
  { when: (r) => hasTooMuch(r) && r.subcooling > 30, step: STEP.removeMuch, says: fromLiquidLine(10) },
  { when: (r) => hasTooMuch(r) && r.subcooling > 20, step: STEP.removeSome, says: fromLiquidLine(5) },
  {
    when: (r) =>
      r.verdict('superheat') === -1 &&
      r.superheatTarget - r.superheatIdealLow - r.superheat < 7 &&
      lowBlowerIsTooStrong(r),
    step: STEP.lessAir,
    buttons: 'restart_timer',
  },
  {
    when: (r) =>
      r.verdict('superheat') === 1 &&
      r.superheat - (r.superheatTarget + r.superheatIdealHigh) < 7 &&
      lowBlowerIsTooStrong(r),
    step: STEP.lessAir,
    buttons: 'restart_timer',
  },
  {
    when: (r) => r.subcooling >= ENOUGH_SUBCOOLING && hasTooMuch(r),
    step: STEP.removeSome,
    says: (r) => fromLiquidLine(hasFarTooMuch(r) && !r.turnedBack ? 5 : 1)(r),
  },
  // More or less refrigerant would not help.
  { ...SUPERHEAT_IS_OFF, when: (r) => !checkRuns(r) && SUPERHEAT_IS_OFF.when(r), buttons: 'green flag' },
  ...check(superheatExcess),
  ...COMPLETION,
];

/** A valve that can't be adjusted, and that nobody has looked after. */
const FLOODS: Rule = {
  when: (r) => r.adjustable === 'no' && !r.isChecked('txv_bulb_loose') && superheatIsLow(r),
  step: STEP.floodingValve,
  buttons: 'restart_timer',
};

/** An inverter at part load has little subcooling, too. So has a low charge where both coils are large. */
const AT_PART_LOAD: Rule = {
  when: (r) => !r.isChecked('full_load') && shortfall(r) > 0 && r.superheat >= FLOODED && r.verdict('superheat') !== 1,
  step: STEP.lookAfter,
  buttons: 'restart_timer',
  says: () => RUN_AT_FULL_LOAD,
};

/** Whether the compressor may run at part load: one of the two pressures shows it. A low charge lowers both. */
const runsLow = (r: ChargeReadings): boolean =>
  r.verdict('pressure_evaporator') === 1 ||
  (r.verdict('pressure_evaporator') === 0 && r.verdict('pressure_condenser') === -1);

const approachingTarget = (r: ChargeReadings) =>
  `Slowly add ${r.amount(1)} refrigerant to suction line, approaching target`;

/** An expansion valve holds the superheat, so subcooling tells the charge. */
const EXPANSION_VALVE: readonly Rule[] = [
  failedCheck('subcooling', ADD, REMOVE),
  { when: (r) => !r.checkOn && r.canRunStability && !r.keyReadingsStable, step: STEP.settle, shown: 'now' },
  ...FIRST_THINGS,
  { ...AT_PART_LOAD, when: (r) => r.compressorIsWeak && AT_PART_LOAD.when(r), says: () => CHECK_LOAD },
  { ...AT_PART_LOAD, when: (r) => r.electronicValve && runsLow(r) && AT_PART_LOAD.when(r) },
  // A valve that floods the coil empties the condenser: that is no low charge.
  { ...FLOODS, when: (r) => shortfall(r) > 0 && FLOODS.when(r) },
  {
    when: (r) => r.subcooling < 1 && r.verdict('subcooling') === -1,
    step: STEP.addMuchBySubcooling,
    says: (r) => `Add ${r.amount(10)} refrigerant to suction line`,
  },
  {
    when: (r) => r.subcooling >= 1 && shortfall(r) >= 3,
    step: STEP.addSomeBySubcooling,
    says: (r) => `Slowly add ${r.amount(5)} refrigerant to suction line`,
  },
  {
    when: (r) => !r.checkOn && shortfall(r) >= 0 && shortfall(r) <= 1,
    step: STEP.addLittleBySubcooling,
    says: approachingTarget,
  },
  { when: (r) => shortfall(r) > 1 && shortfall(r) < 3, step: STEP.addLittleBySubcooling, says: approachingTarget },
  {
    when: (r) => !r.checkOn && excess(r) >= 0 && excess(r) <= 1,
    step: STEP.removeLittleBySubcooling,
    says: fromLiquidLine(1),
  },
  { when: (r) => excess(r) > 1 && excess(r) < 8, step: STEP.removeLittleBySubcooling, says: fromLiquidLine(1) },
  { when: (r) => excess(r) >= 8 && excess(r) < 18, step: STEP.removeSomeBySubcooling, says: fromLiquidLine(5) },
  { when: (r) => excess(r) >= 18, step: STEP.removeMuchBySubcooling, says: fromLiquidLine(10) },
  { when: (r) => r.adjustable === 'yes' && superheatIsLow(r), step: STEP.raiseSuperheat },
  { when: (r) => r.adjustable === 'yes' && r.verdict('superheat') === 1, step: STEP.lowerSuperheat },
  FLOODS,
  ...check(excess),
  ...COMPLETION,
];

/** What the technician should do now; none when the instruction on show stands. */
export function nextInstruction(readings: ChargeReadings): Instruction | undefined {
  if (readings.missing.length) return { step: STEP.awaitReadings, shown: 'now', beside: missing(readings.missing) };
  // After a restart or a demo the refrigerant's curves come later than the readings.
  if (Number.isNaN(readings.fixedDevice ? readings.superheat : readings.subcooling)) return undefined;
  return decide(readings.fixedDevice ? FIXED_DEVICE : EXPANSION_VALVE, readings);
}
