/** What the message centre's buttons and the prompts of a step answer. */
export type ChargeAnswer = 'confirm' | 'skip' | 'yes' | 'no' | 'ecm' | 'psc' | 'edit' | 'cancel';

export interface ChargeMethod {
  /** A piston or a capillary tube. */
  fixedDevice: boolean;
  byApproach: boolean;
}

type Target = number | ((method: ChargeMethod, answer: ChargeAnswer) => number);

const FORWARD: Partial<Record<number, Target>> = {
  0: 1,
  1: (_method, answer) => (answer === 'edit' ? 1 : 2),
  2: ({ fixedDevice }, answer) => (answer === 'edit' ? 2 : fixedDevice ? 4 : 3),
  3: ({ fixedDevice, byApproach }) => (fixedDevice ? 4 : byApproach ? 43 : 36),
  36: 4,
  43: 4,
  4: 5,
  5: 37,
  37: (_method, answer) => (answer === 'skip' ? 41 : 6),
  41: 6,
  6: 7,
  7: 8,
  8: 9,
  10: 11,
  11: 12,
  13: 12,
  14: 12,
  20: 12,
  35: 12,
  38: 12,
  39: 12,
  42: 12,
};

const BACK: Partial<Record<number, Target>> = {
  0: 0,
  1: 0,
  2: 1,
  3: 2,
  36: 3,
  43: 3,
  4: ({ fixedDevice }) => (fixedDevice ? 2 : 36),
  5: 4,
  37: 5,
  41: 37,
  6: 37,
  7: 6,
  8: 7,
  9: 8,
  10: 9,
  11: 9,
  42: 11,
};

const resolve = (target: Target | undefined, method: ChargeMethod, answer: ChargeAnswer): number | undefined =>
  typeof target === 'function' ? target(method, answer) : target;

/** Where an answer leads; none where only the readings lead on. */
export const stepAfter = (step: number, answer: ChargeAnswer, method: ChargeMethod): number | undefined =>
  resolve(FORWARD[step], method, answer);

/** The step before; none for the instructions that follow the readings. */
export const stepBefore = (step: number, method: ChargeMethod): number | undefined =>
  resolve(BACK[step], method, 'cancel');
