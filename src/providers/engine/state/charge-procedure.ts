/** Which controls the message centre offers for a step. */
export type ProcedureButtons =
  | 'confirm'
  | 'edit'
  | 'edit_confirm'
  | 'yes_no'
  | 'blower_motor_type'
  | 'diagnostic'
  | 'blower_speed'
  | 'refrigerant_adjustment'
  | 'unstable'
  | 'green flag'
  | 'clockwise'
  | 'counter-clockwise'
  | 'info'
  | 'enter_skip'
  | 'none'
  | 'charge_timer'
  | 'restart_timer';

/** One instruction of the guided charge. A run writes its amounts and answers into the steps. */
export interface ProcedureStep {
  /**
   * The text to show, not a way to recognise a step: 15 and 25 both read "Add 8oz refrigerant to
   * suction line", yet they are `STEP.addMuch` and `STEP.addMuchBySubcooling`. A step is known by
   * its place in the array, so a new one belongs at the end; inserted at 20, it would push
   * `settle` from 21 to 22 and make a stored charge resume at the wrong instruction. Since a run
   * may write into this field, it needs its own list, and `newChargeProcedure` builds new objects
   * at each call, so that one charge never shows the amounts of another.
   */
  description: string;
  /**
   * Picks the controls, but doesn't tell what the step is about. `refrigerant_adjustment` serves
   * both adding (15) and removing (18), so the direction has to come from the step's number. The
   * turning direction does carry meaning: `clockwise` stands at 33, which raises superheat, and
   * `counter-clockwise` at 34, which lowers it. Some kinds start with an answer already filled in:
   * the `yes_no` steps 3 and 5 begin with "no" and the blower step 9 with "psc". A `result` other
   * than false is therefore no proof that somebody has answered.
   */
  button_type: ProcedureButtons;
  /** The answer; false where the step records none. */
  result: false | string;
  /**
   * A longer explanation for steps where the instruction alone could mislead: 13 and 14 on
   * airflow, 33 and 34 on turning the valve stem, and 35 on low superheat. It is independent of
   * the button type named `info`: step 35 has both, while 13 has this text together with
   * `blower_speed`. Code that shows it should therefore look whether the field is filled, not at
   * `button_type`. The limit of one full turn between adjustments stands here and not in the
   * descriptions of 33 and 34, so leaving the text out would hide it from the technician.
   */
  info?: string;
  /** What the readings add to the instruction. */
  beside?: string;
  /** The blower's speed, or the CFM setting of an ECM blower. */
  speed?: string | number;
  /**
   * Advice for making the choice, as opposed to `info`, which explains an instruction. In the list
   * below just the blower step, 9, begins with one: it recommends a starting speed by climate,
   * beside a `speed` that is still empty and a `result` preset to "psc". The other steps lack the
   * field altogether, so a reader has to expect undefined. The advice changes nothing by itself;
   * the speed counts as chosen when it is written into `speed`.
   */
  note?: string;
}

/** The steps under their numbers; some stand here only so that the later ones keep theirs. */
export const newChargeProcedure = (): ProcedureStep[] => [
  // 0
  { description: 'Start Quick Charge', button_type: 'confirm', result: false },
  { description: 'Confirm selected refrigerant', button_type: 'edit', result: false },
  { description: 'Choose charge method', button_type: 'edit_confirm', result: false },
  { description: 'Metering device adjustable?', button_type: 'yes_no', result: 'no' },
  { description: 'Confirm nominal airflow', button_type: 'edit', result: false },
  // 5
  { description: 'Refrigerant already in system?', button_type: 'yes_no', result: 'no' },
  { description: 'Verify filters are clean', button_type: 'confirm', result: false },
  { description: 'Verify blower is clean', button_type: 'confirm', result: false },
  { description: 'Verify condenser is clean', button_type: 'confirm', result: false },
  {
    description: 'Blower motor type',
    button_type: 'blower_motor_type',
    result: 'psc',
    speed: '',
    note: 'Recommendation: If the climate is primary a cooling climate start with the blower on the highest speed. If the climate is primarily heating, start on Medium low of medium high)',
  },
  // 10
  { description: 'Add 80% nameplate charge to liquid line', button_type: 'confirm', result: false },
  { description: 'Start the system', button_type: 'confirm', result: false },
  { description: 'Waiting for data to analyze...', button_type: 'diagnostic', result: false },
  {
    description: 'STOP: Increase airflow before adjusting charge',
    button_type: 'blower_speed',
    result: false,
    info: 'Stop charging process and increase blower speed to increase airflow.',
  },
  {
    description: 'STOP: Correct airflow restrictions',
    button_type: 'diagnostic',
    result: false,
    info: 'Look for and correct airflow restrictions such as closed registers or dampers. Check supply and return static to isolate duct sizing issues.',
  },
  // 15
  { description: 'Add 8oz refrigerant to suction line', button_type: 'refrigerant_adjustment', result: false },
  {
    description: 'Slowly add 2oz refrigerant, approaching target',
    button_type: 'refrigerant_adjustment',
    result: false,
  },
  {
    description: 'Slowly add 1oz of refrigerant to suction line',
    button_type: 'refrigerant_adjustment',
    result: false,
  },
  {
    description: 'Remove 8oz of refrigerant from the liquid line',
    button_type: 'refrigerant_adjustment',
    result: false,
  },
  { description: 'Remove 2-4oz of refrigerant from the liquid line', button_type: 'diagnostic', result: false },
  // 20
  { description: 'STOP: Decrease blower speed to reduce airflow', button_type: 'blower_speed', result: false },
  { description: 'Wait for system to stabilize...', button_type: 'unstable', result: false },
  { description: 'Charge Complete, Decrease Airflow', button_type: 'diagnostic', result: false },
  { description: 'Charge Complete, Increase Airflow', button_type: 'diagnostic', result: false },
  { description: 'Charge & Airflow Complete', button_type: 'green flag', result: false },
  // 25
  { description: 'Add 8oz refrigerant to suction line', button_type: 'refrigerant_adjustment', result: false },
  { description: 'Slowly add 4oz refrigerant to suction line', button_type: 'refrigerant_adjustment', result: false },
  {
    description: 'Slowly add 1oz refrigerant to suction line, approaching target',
    button_type: 'refrigerant_adjustment',
    result: false,
  },
  { description: 'Remove 2oz refrigerant from liquid line', button_type: 'refrigerant_adjustment', result: false },
  { description: 'Remove 4oz refrigerant from liquid line', button_type: 'refrigerant_adjustment', result: false },
  // 30
  { description: 'Remove 8oz refrigerant from liquid line', button_type: 'refrigerant_adjustment', result: false },
  {
    description: 'Add small amount of refrigerant to liquid line',
    button_type: 'refrigerant_adjustment',
    result: false,
  },
  {
    description: 'Add small amount of refrigerant to suction line',
    button_type: 'refrigerant_adjustment',
    result: false,
  },
  {
    description: 'Stop Charging: Adjust TXV to increase superheat',
    button_type: 'clockwise',
    result: false,
    info: 'Turning the adjustment stem clockwise will increase spring pressure causing a higher superheat. Do not turn the stem more than 1 full turn between adjustments to avoid overshooting the setting.',
  },
  {
    description: 'Stop Charging: Adjust TXV to decrease superheat',
    button_type: 'counter-clockwise',
    result: false,
    info: 'Turning the adjustment stem counterclockwise will decrease spring pressure reducing superheat. Do not turn the stem more than 1 full turn between adjustments to avoid overshooting the setting.',
  },
  // 35
  {
    description: 'WARNING: Superheat has fallen below the acceptable range for safe compressor operation',
    button_type: 'info',
    result: false,
    info: 'The TXV may need to be converted to an adjustable type of replaced with an adjustable TXV to achieve the desired operation. Low superheat can result in compressor flooding or loss of lubrication.',
  },
  { description: 'Confirm subcooling target', button_type: 'edit_confirm', result: false },
  { description: 'Enter nameplate charge', button_type: 'enter_skip', result: false },
  { description: 'Adding Refrigerant', button_type: 'none', result: false },
  { description: 'Removing Refrigerant', button_type: 'none', result: false },
  // 40
  { description: 'Charge Creep Check', button_type: 'charge_timer', result: false },
  { description: 'Confirm nominal tonnage', button_type: 'edit_confirm', result: false },
  { description: 'Charge Creep Check Failed', button_type: 'restart_timer', result: false },
  { description: 'Enter Approach Target', button_type: 'enter_skip', result: false },
];

/**
 * The steps by name. Their numbers must stay, since a running charge is stored with them. `lookAfter` and `restingTest`
 * never show their description from above: the charge writes its own text there.
 */
export const STEP = {
  begin: 0,
  refrigerant: 1,
  method: 2,
  valveAdjusts: 3,
  nominalAirflow: 4,
  hasRefrigerant: 5,
  cleanFilters: 6,
  cleanBlower: 7,
  cleanCondenser: 8,
  blower: 9,
  firstCharge: 10,
  startSystem: 11,
  awaitReadings: 12,
  moreAir: 13,
  blockedAir: 14,
  addMuch: 15,
  addSome: 16,
  addLittle: 17,
  removeMuch: 18,
  removeSome: 19,
  lessAir: 20,
  settle: 21,
  doneLessAir: 22,
  doneMoreAir: 23,
  done: 24,
  addMuchBySubcooling: 25,
  addSomeBySubcooling: 26,
  addLittleBySubcooling: 27,
  removeLittleBySubcooling: 28,
  removeSomeBySubcooling: 29,
  removeMuchBySubcooling: 30,
  raiseSuperheat: 33,
  lowerSuperheat: 34,
  floodingValve: 35,
  subcoolingTarget: 36,
  nameplateCharge: 37,
  lookAfter: 38,
  restingTest: 39,
  creepCheck: 40,
  tonnage: 41,
  checkFailed: 42,
  approachTarget: 43,
} as const;
