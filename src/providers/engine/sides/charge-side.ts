import { listFault } from '../diagnostics/rank-faults';
import { DisplaySide } from './display-side';
import { newChargeProcedure, STEP } from '../state/charge-procedure';
import { keepCharge, writeFirstCharge } from '../state/charge-progress';
import { dropWaiting } from '../state/charge-reset';
import { emptyStabilityWindows } from '../state/cooling-defaults';
import type { SystemFault } from '../state/keys';
import { ofCircuit } from '../pass/circuit';
import { recalculate } from '../pass/recalculate';
import { renewSubmitted } from '../state/taken-off';
import { isFixedDevice } from '../state/mode-and-device';
import { chargeAmount } from '../formulas/charge-amount';
import { duringCheck, nextInstruction } from '../charge/charge-rules';
import { chargedEquipment, chargeReadings, CHECK_LENGTH, momentOf, timeLeft } from '../charge/charge-readings';
import { hasComeOff, readingsAtEnd } from '../charge/end-of-check';
import { finishCharge } from '../charge/finish-charge';
import { ASKED_FOR, asksForLoad, CAUSE_STEPS, faultNamedBy } from '../charge/first-things';
import { HuntingWatch } from '../charge/hunting-valve';
import { TASKS, type Instruction } from '../charge/instructions';
import { stepAfter, stepBefore, type ChargeAnswer, type ChargeMethod } from '../charge/set-up-steps';

/** How long the readings must ask for an instruction before it shows, and how long the analysis pauses, ms. */
const HOLD = 10_000;
const PAUSE = 10_000;

/** After a phone was locked, instruments have this long to send again before the check ends, in ticks. */
const FRESH = 30;

/** A missing reading or a system that starts to move shows at once. */
const WAITING: readonly number[] = [STEP.awaitReadings, STEP.settle];

/** The superheat follows the stem by this time, ms, and by this much at least, °F. */
const STEM_ANSWERS = 10 * 60_000;
const LEAST_ANSWER = 1;

const LEAVE_CHECK =
  'Going back will restart the Charge Creep Check timer, to adjust any settings and keep the timer running, please use the "System Info" button.';
/** The steps as a run finds them. */
const UNWRITTEN = newChargeProcedure();
const BLOWER_SPEEDS = ['High', 'Medium High', 'Medium', 'Medium Low', 'Low'] as const;

/** Asks for typed entries; gives them by name, or none when the user gave up. */
export interface EntryPrompt {
  ask(
    title: string,
    entries: readonly { name: string; placeholder: string; value: string }[],
  ): Promise<Record<string, string> | undefined>;
}

/** The guided charge: set-up questions first, then an instruction for every change of the readings. */
export abstract class ChargeSide extends DisplaySide {
  /** The screen that shows the procedure puts its own here. */
  entryPrompt: EntryPrompt = { ask: async () => undefined };
  private tellingError = false;
  private hunting = new HuntingWatch();

  private get chargeMethod(): ChargeMethod {
    return { fixedDevice: isFixedDevice(this.metering_device), byApproach: this.showChargeAirflowApproach };
  }

  private get chargeReadings() {
    return chargeReadings(this, isFixedDevice(this.metering_device) ? undefined : this.hunting.average);
  }

  // The questions

  /** An answer to the step on show, or with `back` a step back. */
  calculateChargeAirflowStep(answer: ChargeAnswer, back = false): void {
    this.visit.beforeCharging();
    this.take(answer, back);
    keepCharge(this);
  }

  private take(answer: ChargeAnswer, back: boolean): void {
    if (back) return this.stepBack();
    const step = this.charge_airflow_current_step;
    if (step === STEP.blower) return void this.setUpBlower(answer);
    if (step === STEP.valveAdjusts || step === STEP.hasRefrigerant || step === STEP.restingTest)
      this.charge_airflow_procedure[step].result = answer;
    if (CAUSE_STEPS.includes(step)) this.noteChecked();
    this.charge_airflow_current_step = stepAfter(step, answer, this.chargeMethod) ?? step;
    if (step === STEP.startSystem) {
      this.charge_airflow_precheck = true;
      recalculate(this);
    } else if (step === STEP.restingTest || step === STEP.checkFailed || CAUSE_STEPS.includes(step)) {
      // What was about to be shown is decided anew: typed readings bring no further pass.
      dropWaiting(this);
      setTimeout(() => recalculate(this));
    }
  }

  /** The fault that the instruction on show asks to look after. */
  private get faultAskedFor(): SystemFault | undefined {
    const step = this.charge_airflow_current_step;
    return ASKED_FOR[step] ?? faultNamedBy(this.charge_airflow_procedure[step].description);
  }

  /** Notes that the technician has looked after what the diagnosis names. */
  private noteChecked(): void {
    const notes = this.charge_airflow_procedure[STEP.lookAfter];
    const isLoad = this.charge_airflow_current_step === STEP.lookAfter && asksForLoad(notes.description);
    const checked = isLoad ? 'full_load' : this.faultAskedFor;
    if (!checked) return;
    notes.result = `${notes.result || ''} ${checked}`.trim();
    // The readings until now are those of the system before the repair.
    this.datalog_stability = emptyStabilityWindows();
  }

  private stepBack(): void {
    const step = this.charge_airflow_current_step;
    if (step === STEP.creepCheck) return void this.leaveCheck();
    dropWaiting(this);
    const before = stepBefore(step, this.chargeMethod);
    this.charge_airflow_current_step = before ?? STEP.startSystem;
    if (before !== undefined) return;
    this.charge_airflow_precheck = false;
    this.stopTimer();
  }

  private async leaveCheck(): Promise<void> {
    const buttons = ['Cancel', 'Continue'] as const;
    const answer = await this.collaborators.dialogs.ask('Warning', LEAVE_CHECK, buttons, { in: 'message' });
    if (answer !== 'Continue') return;
    dropWaiting(this);
    this.stopTimer();
    this.charge_airflow_current_step = STEP.startSystem;
  }

  private async setUpBlower(motor: ChargeAnswer): Promise<void> {
    if (motor !== 'ecm' && motor !== 'psc') return;
    this.charge_airflow_procedure[STEP.blower].result = motor;
    const { dialogs } = this.collaborators;
    if (motor === 'psc') {
      const speed = await dialogs.choose('Choose Blower Speed', [...BLOWER_SPEEDS, 'Cancel']);
      if (speed && speed !== 'Cancel') this.step9Controller(speed.toLowerCase());
      return;
    }
    const typed = await this.entryPrompt.ask('ECM CFM setting', [{ name: 'cfm', placeholder: 'cfm', value: '' }]);
    if (!typed) return;
    const airflow = Number(typed['cfm'] ?? '');
    if (Number.isNaN(airflow)) await dialogs.tell('Invalid entry', 'Please try again', 'Dismiss', { in: 'message' });
    else this.step9Controller(airflow);
  }

  /** `speed` is that of a PSC blower in words, or the CFM setting of an ECM blower. */
  step9Controller(speed: string | number): void {
    this.takeSpeed(speed);
    keepCharge(this);
  }

  private takeSpeed(speed: string | number): void {
    const procedure = this.charge_airflow_procedure;
    procedure[STEP.blower].speed = speed;
    if (procedure[STEP.hasRefrigerant].result !== 'no') {
      this.charge_airflow_current_step = STEP.startSystem;
      return;
    }
    writeFirstCharge(this);
    this.charge_airflow_current_step = STEP.firstCharge;
  }

  // The instructions

  override chargeAirflowAnalysis(): void {
    if (this.mode !== 'efficiency') return;
    if (this.charge_airflow_timer_on) {
      setTimeout(() => {
        this.charge_airflow_timer_on = false;
        recalculate(this);
      }, PAUSE);
      return;
    }
    try {
      const end = this.charge_airflow_end;
      if (end && hasComeOff(this, end)) dropWaiting(this);
      else {
        this.instruct();
        this.noteEnd();
      }
      listFault(this, this.faultAskedFor);
    } catch (error) {
      void this.tellError(error);
    }
  }

  private instruct(): void {
    this.watchStem();
    // Each run begins with this step, and so does what follows a repair.
    if (this.charge_airflow_current_step === STEP.awaitReadings) this.hunting = new HuntingWatch();
    this.hunting.take(momentOf(this));
    const next = nextInstruction(this.chargeReadings);
    if (!next) return;
    const says = `${next.step} ${next.description}`;
    if (this.charge_airflow_second_thought?.says === says) return;
    clearTimeout(this.charge_airflow_second_thought?.start);
    this.charge_airflow_second_thought = undefined;
    if (!this.changesTask(next)) return this.follow(next);
    const task = this.charge_airflow_current_step;
    const start = setTimeout(() => {
      this.charge_airflow_second_thought = undefined;
      if (this.charge_airflow_current_step === task) this.follow(next);
    }, HOLD);
    this.charge_airflow_second_thought = { says, start };
  }

  /** Notes what "Finish" saves, once that alone is left to tap, and anew when the system asks for something else. */
  private noteEnd(): void {
    const { button_type, description: says } = this.charge_airflow_procedure[this.charge_airflow_current_step];
    const isOver = this.charge_airflow_timer_in_range_complete && button_type === 'green flag';
    if (!isOver || this.charge_airflow_end?.says === says) return;
    const end = { says, ...readingsAtEnd(this) };
    this.charge_airflow_end = end;
    // During a pass, the engine doesn't tell which circuit it is.
    setTimeout(() => {
      if (this.charge_airflow_end !== end) return;
      renewSubmitted(this);
      if (!this.visit.isChargeLeft) keepCharge(this);
    });
  }

  /** Behind a restriction no turn of the stem helps: then the technician has turned it enough. */
  private watchStem(): void {
    const step = this.charge_airflow_current_step;
    if (this.charge_airflow_stem_watch || (step !== STEP.raiseSuperheat && step !== STEP.lowerSuperheat)) return;
    const before = Number(this.data.superheat);
    this.charge_airflow_stem_watch = setTimeout(() => {
      this.charge_airflow_stem_watch = undefined;
      const now = this.charge_airflow_current_step;
      if (now !== STEP.raiseSuperheat && now !== STEP.lowerSuperheat) return;
      const change = Number(this.data.superheat) - before;
      if (now === step && (step === STEP.raiseSuperheat ? change : -change) >= LEAST_ANSWER) return;
      this.charge_airflow_procedure[STEP.valveAdjusts].result = 'turned';
      // The phone may have been unlocked at another house.
      if (!this.visit.isChargeLeft) keepCharge(this);
      recalculate(this);
    }, STEM_ANSWERS);
  }

  private changesTask({ step, shown, description }: Instruction): boolean {
    const current = this.charge_airflow_current_step;
    // Near a limit the task would change with every reading, faster than anybody reads.
    if (!(current === STEP.done || TASKS.includes(current)) || WAITING.includes(step)) return false;
    const words = this.charge_airflow_procedure[current].description;
    return step === current ? description !== undefined && description !== words : shown === 'now';
  }

  private follow(next: Instruction): void {
    const step = this.charge_airflow_procedure[next.step];
    if (next.description !== undefined) step.description = next.description;
    step.beside = next.beside;
    step.button_type = next.buttons ?? UNWRITTEN[next.step].button_type;
    if (next.startsCheck && !this.charge_airflow_timer_in_range_on) {
      this.charge_airflow_timer_in_range_on = true;
      this.startTimer();
    }
    const isWaiting = this.charge_airflow_is_held_start !== undefined && this.charge_airflow_is_held !== null;
    // The system has settled, whatever its readings ask for.
    if (this.charge_airflow_current_step === STEP.settle && isWaiting && next.shown === 'held')
      this.charge_airflow_is_held = next.step;
    else if (next.shown !== 'as it is') this.chargeAirflowHold(next.step, next.shown === 'now');
  }

  /** A lasting error comes back with every pass: one notice at a time is enough. */
  private async tellError(error: unknown): Promise<void> {
    if (this.tellingError) return;
    this.tellingError = true;
    const text = error instanceof Error ? error.message : String(error);
    try {
      await this.collaborators.dialogs.tell('Charge/Airflow Error', text, 'Dismiss', { in: 'message' });
    } finally {
      this.tellingError = false;
    }
  }

  /**
   * Shows a step: `forced` ones at once, others when nothing else has been asked for meanwhile. The handle of a wait
   * that is over stays, so the first request after it only takes it away.
   */
  chargeAirflowHold(step: number, forced = false): void {
    const current = this.charge_airflow_current_step;
    if (forced || current === STEP.awaitReadings) {
      this.dropHold();
      this.charge_airflow_current_step = step;
    } else if (step === current || this.charge_airflow_is_held_start !== undefined) {
      if (step !== this.charge_airflow_is_held) this.dropHold();
    } else {
      this.charge_airflow_is_held = step;
      this.charge_airflow_is_held_start = setTimeout(() => this.showHeld(), HOLD);
    }
  }

  private dropHold(): void {
    clearTimeout(this.charge_airflow_is_held_start);
    this.charge_airflow_is_held_start = undefined;
  }

  private showHeld(): void {
    this.charge_airflow_current_step = this.charge_airflow_is_held ?? this.charge_airflow_current_step;
    this.charge_airflow_is_held = null;
    const wasOver = !!this.charge_airflow_end;
    this.stopTimer();
    if (wasOver && !this.visit.isChargeLeft) keepCharge(this);
  }

  /** The text for a part of the nameplate charge, %. */
  chargeAirflowUpdateCharge(percent: number): string {
    return chargeAmount(chargedEquipment(this), percent, this.globalVars.units.weight_units);
  }

  // The check whether the charge stays in range

  startTimer(): void {
    clearInterval(this.charge_airflow_ticks);
    this.time = 0;
    const { clock } = this.collaborators;
    const start = clock.now();
    this.charge_airflow_ticks = setInterval(() => {
      // While the phone is locked no timer runs, but the system does.
      const passed = Math.floor((clock.now() - start) / this.delay);
      this.time = Math.max(this.time + 1, Math.min(passed, CHECK_LENGTH - FRESH));
      this.charge_airflow_procedure[STEP.creepCheck].beside = duringCheck(timeLeft(this));
      if (this.time === CHECK_LENGTH) ofCircuit(this, () => this.endCheck());
    }, this.delay);
  }

  private endCheck(): void {
    clearInterval(this.charge_airflow_ticks);
    const judged = isFixedDevice(this.metering_device) ? 'superheat' : 'subcooling';
    if (this.chargeReadings.verdict(judged) === 0) {
      this.charge_airflow_timer_in_range_complete = true;
      // Typed readings bring no further pass.
      if (this.charge_airflow_precheck) this.chargeAirflowAnalysis();
    } else {
      this.stopTimer();
      this.chargeAirflowHold(STEP.checkFailed, true);
    }
  }

  finishChargeAirflow(): boolean {
    return finishCharge(this);
  }
}
