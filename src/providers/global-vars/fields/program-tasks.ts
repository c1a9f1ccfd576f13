/** What the technician did to the system between the two tests. Pounds and ounces stand as they were typed. */
interface CorrectiveActions {
  ductSealed?: boolean;
  replacedFilter?: boolean;
  repairedLine?: boolean;
  adjustedCharge?: boolean;
  addRemoveCharge?: string;
  lbsAdjusted?: string | number;
  ouncesAdjusted?: string | number;
  cleanedEvapCoils?: boolean;
  cleanedCondCoils?: boolean;
  combedCondCoils?: boolean;
  cleanedBlower?: boolean;
  adjustedFanSpeed?: boolean;
  startFanSpeed?: string;
  endFanSpeed?: string;
}

/** A program project is tested before and after the work. */
export type TestHalf = 'test_in' | 'test_out';

export interface ProgramTasks extends CorrectiveActions {
  /** How many tests the project is to hold; with 3 the first is a duct test. */
  maxTestLength?: number;
  /** The test whose readings are being taken. */
  snapshot_being_taken?: TestHalf;
  /** From the first test to the newest attempt at the second, min. */
  time_elapsed?: number;
  /** What the work has gained, %. */
  efficiency?: string;
}

/** What a program counts as gained: in its own unit, and in percent. */
export interface GainFields {
  efficiency_loss?: number;
  percent?: number;
}
