import type { Dialogs } from '../../../providers/dialogs/dialogs';
import { readingOf } from '../../../providers/engine/targets/amounts';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { readDate, writeDate } from '../../../providers/global-vars/dates';
import type { PressureTestFields } from '../../../providers/global-vars/fields/partner';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { Timer } from '../../../providers/location/stopwatch';
import { pressureTest } from './pressure-test';

export interface PressureTestNeeds {
  engine: Pick<RAVAzedavo, 'data'>;
  /** The app's only one: another page may have started it. */
  timer: Timer;
  dialogs: Pick<Dialogs, 'ask'>;
  vars: Pick<GlobalVars, 'storeProjectStructure'>;
}

/** ms; the longest that a system stands under pressure. */
const DAY = 86_400_000;

const CAPTURES = [
  'temperature_start',
  'pressure_start',
  'time_start',
  'temperature_end',
  'pressure_end',
  'time_end',
  'pressure_test',
] as const;

/**
 * One pressure test of a system, with what it records. Everything is stored at once: while the test runs, the phone may
 * end the app.
 */
export class PressureTestRun {
  /** 0 none, 1 passed, 2 failed; lasts as long as the page. */
  leakCheck: 0 | 1 | 2 = 0;

  constructor(
    private readonly needs: PressureTestNeeds,
    /** Where the test is kept; looked up anew each time, since others replace records. */
    readonly record: () => PressureTestFields,
    readonly pressure: 'pressure_evaporator' | 'pressure_condenser',
  ) {}

  /**
   * When the phone has ended the app during a test, the stopwatch goes on from the recorded start, or from now when the
   * device's clock has been set back behind that.
   */
  resume(): void {
    const { time_start, time_end } = this.record();
    const start = time_end ? undefined : readDate(time_start)?.getTime();
    if (start && Date.now() - start < DAY && this.needs.timer.setting === 0) this.needs.timer.start(start);
  }

  startTimer(alsoStopwatch: boolean): void {
    if (alsoStopwatch) this.needs.timer.start();
    // A start without pressure or temperature counts as none.
    const [temperature, pressure] = this.readings().map((reading) => reading && reading.toFixed(1));
    this.forget();
    Object.assign(this.record(), {
      time_start: writeDate(new Date()),
      temperature_start: temperature ?? 0,
      pressure_start: pressure ?? 0,
    });
    this.store();
  }

  stopTimer(alsoStopwatch: boolean): void {
    if (alsoStopwatch) this.needs.timer.stop();
    const record = this.record();
    const [temperature, pressure] = this.readings().map((reading) => reading?.toFixed(1) ?? 0);
    const atmosphere = readingOf(this.needs.engine.data.pressure_atmospheric);
    const { text, passed } = pressureTest(
      record.temperature_start,
      record.pressure_start,
      temperature,
      pressure,
      atmosphere,
    );
    Object.assign(record, {
      time_end: writeDate(new Date()),
      temperature_end: temperature,
      pressure_end: pressure,
      pressure_test: text,
    });
    this.leakCheck = passed ? 1 : 2;
    this.store();
  }

  async resetTimer(): Promise<void> {
    const question = 'Are you sure?<br>You will lose the measurements you have captured.';
    if ((await this.needs.dialogs.ask('Reset Test', question, ['Cancel', 'Reset'])) !== 'Reset') return;
    this.needs.timer.reset();
    this.forget();
    this.store();
  }

  /** What an earlier test ended with says nothing about the next one. */
  private forget(): void {
    const record = this.record();
    for (const capture of CAPTURES) delete record[capture];
    this.leakCheck = 0;
  }

  /** °F and psig; typed values count too. */
  private readings(): (number | undefined)[] {
    const { data } = this.needs.engine;
    return [data.temperature_suction_line_condenser, data[this.pressure]].map(readingOf);
  }

  private store(): void {
    void this.needs.vars.storeProjectStructure();
  }
}
