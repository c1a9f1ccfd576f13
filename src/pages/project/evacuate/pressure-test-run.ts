import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { Reading } from '../../../providers/engine/state/keys';
import { nonZero, readingOf } from '../../../providers/engine/formulas/amounts';
import { leakCheck, pressureTest } from '../../../providers/engine/formulas/pressure-test';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { Values } from '../../../providers/engine/state/held-readings';
import type { LiveState } from '../../../providers/engine/state/live-readings';
import { readDate, writeDate } from '../../../providers/global-vars/dates';
import type { PressureTestFields } from '../../../providers/global-vars/fields/partner';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { Timer } from '../../../providers/location/stopwatch';
import { heardAgain, isPutAway } from './heard-again';

export interface PressureTestNeeds {
  engine: LiveState & Pick<RAVAzedavo, 'demo' | 'typedReadings'>;
  /** The app has only one stopwatch: it shows the test whose page is open. */
  timer: Timer;
  dialogs: Pick<Dialogs, 'ask' | 'brief'>;
  vars: Pick<GlobalVars, 'storeProjectStructure'>;
}

const CAPTURES = [
  'temperature_start',
  'pressure_start',
  'time_start',
  'temperature_end',
  'pressure_end',
  'time_end',
  'pressure_test',
] as const;

const QUANTITIES = ['temperature', 'pressure'] as const;
type Quantity = (typeof QUANTITIES)[number];

/** ms; a system may stand under nitrogen for a week, and be looked at the day after. */
const LONGEST_PRESSURE_TEST = 8 * 86_400_000;

const inTenths = (value: Reading): string | 0 => readingOf(value)?.toFixed(1) ?? 0;

/**
 * One pressure test of a system, with what it records. Everything is stored at once: while the test runs, the phone may
 * end the app.
 */
export class PressureTestRun {
  /** Typed for the start or the end of the test, where no instrument supplies it; °F and psig. */
  private typed: Partial<Record<Quantity, Reading>> = {};
  /** The user is typing: the entry may hold only half of the number. */
  private isTyping = false;

  constructor(
    private readonly needs: PressureTestNeeds,
    /** Where the test is kept; looked up anew each time, since others replace records. */
    readonly record: () => PressureTestFields,
    readonly pressure: 'pressure_evaporator' | 'pressure_condenser',
    /** Called with each new result, and when it is dropped, to note that wherever it counts. */
    private readonly judged: () => void = () => undefined,
  ) {}

  /** 0 no result, 1 passed, 2 failed. */
  get leakCheck(): 0 | 1 | 2 {
    return leakCheck(this.record());
  }

  /**
   * Lets the stopwatch show this test in place of another system's. A test goes on even if the phone has ended the app
   * since.
   */
  resume(): void {
    const { timer } = this.needs;
    const { time_start, time_end } = this.record();
    const [start, end] = [time_start, time_end].map((time) => readDate(time)?.getTime());
    if (timer.setting || timer.display) timer.reset();
    if (!start) return;
    if (end) {
      timer.setting = 2;
      // The device's clock may have been set back meanwhile.
      timer.display = (Math.max(0, end - start) / 1000).toFixed(1);
    } else if (Date.now() - start < LONGEST_PRESSURE_TEST) timer.start(start);
    else {
      this.forget();
      this.store();
    }
  }

  /** Start and Stop take what the probes read now, not what they sent before the phone was locked. */
  heardAgain(): Promise<boolean> {
    const { dialogs, engine } = this.needs;
    const taken = QUANTITIES.filter(
      (quantity) => this.isLive(quantity) || readingOf(this.entered(quantity)) === undefined,
    ).map((quantity) => this.keyOf(quantity));
    return heardAgain(
      engine,
      dialogs,
      taken.filter((key) => !isPutAway(engine, key)),
    );
  }

  /** A demo goes on while the page is only looked at, and ends with the first step of a real test. */
  private leaveDemo(): void {
    const { dialogs, engine } = this.needs;
    if (!engine.demo) return;
    engine.typedReadings.returnFromDemo();
    void dialogs.brief('The demo has ended: this test is your system’s own');
  }

  startTimer(alsoStopwatch: boolean): void {
    this.leaveDemo();
    if (alsoStopwatch) this.needs.timer.start();
    const temperature = readingOf(this.atStart('temperature'))?.toFixed(1);
    // At 0 psig nothing is under pressure.
    const pressure = nonZero(this.atStart('pressure'))?.toFixed(1);
    this.forget();
    this.releaseGauges();
    Object.assign(this.record(), {
      time_start: writeDate(new Date()),
      temperature_start: temperature ?? 0,
      pressure_start: pressure ?? 0,
    });
    this.store();
  }

  stopTimer(alsoStopwatch: boolean): void {
    this.record().time_end = writeDate(new Date());
    const { timer } = this.needs;
    // The test was stopped before, while a probe was off: the stopwatch shows the new end.
    if (timer.setting === 2) this.resume();
    else if (alsoStopwatch) timer.stop();
    this.judge();
  }

  async resetTimer(): Promise<void> {
    const question = 'Are you sure?<br>You will lose the measurements you have captured.';
    if ((await this.needs.dialogs.ask('Reset Test', question, ['Cancel', 'Reset'])) !== 'Reset') return;
    this.needs.timer.reset();
    this.forget();
    this.judged();
    this.store();
  }

  // Readings that no instrument supplies are typed once for the start and once for the end

  isLive(quantity: Quantity): boolean {
    const { demo, source } = this.needs.engine;
    return !demo && Boolean(source[this.keyOf(quantity)]);
  }

  /** The system's own reading, also during a demo: the test must not record what that shows. */
  private reading(quantity: Quantity): Reading {
    const { engine } = this.needs;
    const own: Values | undefined = engine.demo ? engine.typedReadings.heldBesideDemo()?.data : engine.data;
    return own?.[this.keyOf(quantity)] as Reading;
  }

  /** What the entries are for now; none once the test has a result. */
  get moment(): 'start' | 'end' | undefined {
    if (!this.record().time_start) return 'start';
    return this.leakCheck ? undefined : 'end';
  }

  /** Whether the test can be stopped again: a probe supplies a reading by now that was missing at the end. */
  get canEndAgain(): boolean {
    const record = this.record();
    return QUANTITIES.some((quantity) => record[`${quantity}_end`] === 0 && this.isLive(quantity));
  }

  entered(quantity: Quantity): Reading {
    return this.moment === 'start' ? this.atStart(quantity) : this.typedSince(quantity);
  }

  private atStart(quantity: Quantity): Reading {
    const reading = this.reading(quantity);
    return this.isLive(quantity) || !(quantity in this.typed) ? reading : this.typed[quantity];
  }

  /** Takes typed readings off the gauges: they are those of nitrogen, and would count as refrigerant there. */
  private releaseGauges(): void {
    for (const quantity of QUANTITIES)
      if (!this.isLive(quantity)) this.needs.engine.data[this.keyOf(quantity)] = undefined;
  }

  /** What was typed for the end, here or on another page. A reading that is still that of the start doesn't count. */
  private typedSince(quantity: Quantity): Reading {
    const reading = this.reading(quantity);
    return this.typed[quantity] ?? (inTenths(reading) === this.record()[`${quantity}_start`] ? undefined : reading);
  }

  enter(quantity: Quantity, value: number | null): void {
    this.typed[quantity] = value;
    this.isTyping = true;
  }

  /**
   * What is typed after the end is judged only when the entry is left, since half a number would give a wrong result.
   */
  leaveEntry(): void {
    if (this.isTyping && this.record().time_end) this.judge();
    this.isTyping = false;
  }

  private keyOf(quantity: Quantity) {
    return quantity === 'temperature' ? 'temperature_suction_line_condenser' : this.pressure;
  }

  private atEnd(quantity: Quantity): string | 0 {
    return inTenths(this.isLive(quantity) ? this.reading(quantity) : this.typedSince(quantity));
  }

  private judge(): void {
    this.leaveDemo();
    const record = this.record();
    this.typed = { temperature: this.typedSince('temperature'), pressure: this.typedSince('pressure') };
    const [temperature, pressure] = [this.atEnd('temperature'), this.atEnd('pressure')];
    this.releaseGauges();
    const atmosphere = readingOf(this.needs.engine.data.pressure_atmospheric);
    const { text } = pressureTest(record.temperature_start, record.pressure_start, temperature, pressure, atmosphere);
    // Without the pressure at the end there is nothing to compare.
    const expected = pressure === 0 ? '' : text;
    Object.assign(record, { temperature_end: temperature, pressure_end: pressure, pressure_test: expected });
    this.judged();
    this.store();
  }

  /** Drops all captures of the test, which say nothing about the next one. */
  private forget(): void {
    const record = this.record();
    for (const capture of CAPTURES) delete record[capture];
    this.typed = {};
  }

  private store(): void {
    void this.needs.vars.storeProjectStructure();
  }
}
