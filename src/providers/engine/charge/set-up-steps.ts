/*
 * Works out which step of the guided charge follows an answer and which one precedes it, without
 * changing any state. Two tables keyed by step number hold either a fixed step or a function of
 * the method and the answer, and resolve turns what is found into a number. A step without an
 * entry gives undefined, which callers must tell apart from 0, the number of a real step.
 */
import { STEP } from '../state/charge-procedure';

/** What the message centre's buttons and the prompts of a step answer. */
export type ChargeAnswer = 'confirm' | 'skip' | 'yes' | 'no' | 'ecm' | 'psc' | 'edit' | 'cancel';

export interface ChargeMethod {
  /** A piston or a capillary tube. */
  fixedDevice: boolean;
  byApproach: boolean;
}

type Target = number | ((method: ChargeMethod, answer: ChargeAnswer) => number);

const FORWARD: Partial<Record<number, Target>> = {
  [STEP.begin]: STEP.refrigerant,
  [STEP.refrigerant]: (_method, answer) => (answer === 'edit' ? STEP.refrigerant : STEP.method),
  [STEP.method]: ({ fixedDevice }, answer) =>
    answer === 'edit' ? STEP.method : fixedDevice ? STEP.nominalAirflow : STEP.valveAdjusts,
  // The answer isn't read, so 'yes' and 'no' lead to the same place and only the method decides.
  [STEP.valveAdjusts]: ({ fixedDevice, byApproach }) =>
    fixedDevice ? STEP.nominalAirflow : byApproach ? STEP.approachTarget : STEP.subcoolingTarget,
  [STEP.subcoolingTarget]: STEP.nominalAirflow,
  [STEP.approachTarget]: STEP.nominalAirflow,
  [STEP.nominalAirflow]: STEP.hasRefrigerant,
  [STEP.hasRefrigerant]: STEP.nameplateCharge,
  // Only 'skip' leads to the tonnage; after 'confirm' the tonnage is passed by.
  [STEP.nameplateCharge]: (_method, answer) => (answer === 'skip' ? STEP.tonnage : STEP.cleanFilters),
  [STEP.tonnage]: STEP.cleanFilters,
  [STEP.cleanFilters]: STEP.cleanBlower,
  [STEP.cleanBlower]: STEP.cleanCondenser,
  [STEP.cleanCondenser]: STEP.blower,
  [STEP.firstCharge]: STEP.startSystem,
  [STEP.startSystem]: STEP.awaitReadings,
  [STEP.moreAir]: STEP.awaitReadings,
  [STEP.blockedAir]: STEP.awaitReadings,
  [STEP.lessAir]: STEP.awaitReadings,
  [STEP.floodingValve]: STEP.awaitReadings,
  [STEP.lookAfter]: STEP.awaitReadings,
  [STEP.restingTest]: STEP.awaitReadings,
  [STEP.checkFailed]: STEP.awaitReadings,
};

const BACK: Partial<Record<number, Target>> = {
  [STEP.begin]: STEP.begin,
  [STEP.refrigerant]: STEP.begin,
  [STEP.method]: STEP.refrigerant,
  [STEP.valveAdjusts]: STEP.method,
  [STEP.subcoolingTarget]: STEP.valveAdjusts,
  [STEP.approachTarget]: STEP.valveAdjusts,
  // A fixed device came here straight from the method, so its way back leaves out the valve
  // questions too: 4 leads to 2.
  [STEP.nominalAirflow]: ({ fixedDevice }) => (fixedDevice ? STEP.method : STEP.subcoolingTarget),
  [STEP.hasRefrigerant]: STEP.nominalAirflow,
  [STEP.nameplateCharge]: STEP.hasRefrigerant,
  [STEP.tonnage]: STEP.nameplateCharge,
  [STEP.cleanFilters]: STEP.nameplateCharge,
  [STEP.cleanBlower]: STEP.cleanFilters,
  [STEP.cleanCondenser]: STEP.cleanBlower,
  [STEP.blower]: STEP.cleanCondenser,
  [STEP.firstCharge]: STEP.blower,
  [STEP.startSystem]: STEP.blower,
  [STEP.checkFailed]: STEP.startSystem,
};

/**
 * The functions in BACK don't read the answer, so the 'cancel' that stepBefore passes has no
 * effect on the result.
 */
const resolve = (target: Target | undefined, method: ChargeMethod, answer: ChargeAnswer): number | undefined =>
  typeof target === 'function' ? target(method, answer) : target;

/** Where an answer leads; none where only the readings lead on. */
export const stepAfter = (step: number, answer: ChargeAnswer, method: ChargeMethod): number | undefined =>
  resolve(FORWARD[step], method, answer);

/** The step before; none for the instructions that follow the readings. */
export const stepBefore = (step: number, method: ChargeMethod): number | undefined =>
  resolve(BACK[step], method, 'cancel');
