/*
 * Connects the iDVM510 to the shared pair of clamp meters and turns its samples into a saved test.
 * The base class gets the Bluetooth ids and time limits, `read` decodes its packets, and `begin`
 * and `end` set the meter's timer and clear the figures. A recording starts as a `test` without
 * data. Stopping fixes its total time, and saving copies in the extremes, average, samples and
 * trend that the inherited fields hold by then, before the test goes into the active project.
 */
import type { BleCentral } from '../../../../platform/ble-central';
import type { Dialogs } from '../../../dialogs/dialogs';
import { TrendChart } from '../../../engine/display/trend-chart';
import type { RAVAzedavo } from '../../../engine/ravazedavo';
import type { TestRecord } from '../../../engine/saved-tests/test-record';
import type { GlobalVars } from '../../../global-vars/global-vars';
import type { ProjectRecord } from '../../../global-vars/records';
import type { DezoradDriver } from '../../connection/driver';
import { ClampMeterPair } from './clamp-meter-pair';
import { decode } from './decode-dezorad';
import { IDVM510 } from './dezorad';
import type { MeterMode, MeterReading } from './meter-reading';
import { PowerReadings } from './power-readings';

export interface DezoradNeeds {
  ble: BleCentral;
  engine: RAVAzedavo;
  dialogs: Pick<Dialogs, 'tell'>;
  globalVars: Pick<GlobalVars, 'projects' | 'activeProject' | 'testList' | 'storeProjectStructure' | 'keepTrying'>;
}

const SERVICE = IDVM510.kind;
const READINGS = '1000eee5-0a12-8b1d-4acc-e552a12edf15';
const TIMER = '1000eee1-0a12-8b1d-4acc-e552a12edf15';

/** Both clamp meters, and the recordings of the iDVM510. */
export class DezoradConnect extends ClampMeterPair implements DezoradDriver {
  readonly target = '--';
  test: Partial<TestRecord> = {};

  constructor(private readonly needs: DezoradNeeds) {
    super(
      { number: 510, service: SERVICE, readings: READINGS, listenFor: 5_000, limit: 7_500 },
      { ble: needs.ble, power: new PowerReadings(needs.engine), device_list: [] },
    );
  }

  /**
   * Nothing waits for this write and a failure is only logged, so a meter that refuses its timer
   * can still send readings.
   */
  setTimer(): void {
    this.needs.ble
      .write(this.device_id ?? '', SERVICE, TIMER, Uint8Array.of(1))
      .catch((error: unknown) => console.info('The meter did not take its timer', error));
  }

  /**
   * Clears the figures but not the lists of samples and trend points, which is why
   * `restartRecording` empties those itself. `min` and `max` go back to '--' because the
   * statistics take that text to mean that no extreme is known yet.
   */
  reset(mode: MeterMode, flag: string | null, magnitude: number | null): void {
    Object.assign(this, { mode, flag, magnitude });
    this.base_min = this.base_max = this.base_sum = this.base_average = 0;
    this.base_value = this.base_units = '';
    this.min = this.max = '--';
    this.average = 0;
    this.value = this.units = '';
    this.min_range = this.max_range = 0;
  }

  protected read(bytes: Uint8Array): MeterReading | null {
    return decode(bytes);
  }

  protected begin(): void {
    this.setTimer();
  }

  /**
   * The nulls clear mode, flag and magnitude too, whereas a restart passes the current ones to
   * keep them.
   */
  protected end(): void {
    this.reset(null, null, null);
  }

  // The app itself calls none of the following.

  startRecording(): void {
    // One `now` stamps both the test and its `testInfo`, so the two agree. The ranges are those of
    // this moment; saving does not renew them.
    this.status = 'recording';
    const now = Date.now();
    this.test = {
      test_id: this.needs.engine.makeID(),
      test_name: 'Dezorad Test',
      type: 'Electrical',
      timestamp_created: now,
      chart: {},
      testInfo: {
        target: this.target,
        device_name: 'Dezorad',
        min_range: this.min_range,
        max_range: this.max_range,
        recorded_data: [],
        series: [],
        notes: '',
        chart: {},
        timestamp_created: now,
      },
    };
  }

  stopRecording(): void {
    this.status = 'streaming';
    this.setTotalTime();
  }

  restartRecording(): void {
    this.recorded_data_objects = [];
    this.trending_data_series = [];
    this.reset(this.mode, this.flag, this.magnitude);
  }

  /**
   * Without a started recording this does nothing. Without an active project it tells the user and
   * changes nothing, so that the same recording can be saved after a project is chosen.
   */
  async saveRecording(): Promise<void> {
    const { test, needs } = this;
    if (!test.testInfo) return;
    const { projects, activeProject = '', testList } = needs.globalVars;
    const project: ProjectRecord | undefined = projects[activeProject];
    if (!project) return needs.dialogs.tell('Recording Not Saved', 'Choose a project, then save again.', 'OK');
    // Undefined means that the recording was never stopped, so its time runs until now. Started at
    // 0 s, stopped at 60 s and saved at 90 s, it keeps 60,000 ms.
    if (test.testInfo['total_time'] === undefined) this.setTotalTime();
    // The labels' functions fall away.
    const chart = (): unknown => JSON.parse(JSON.stringify(new TrendChart().options));
    test.chart = chart();
    // The lists are copied, so samples that arrive later do not get into the saved test. `chart()`
    // runs a second time to give `testInfo` an object of its own.
    Object.assign(test.testInfo, {
      min: this.min,
      max: this.max,
      average: this.average,
      recorded_data: [...this.recorded_data_objects],
      series: [...this.trending_data_series],
      chart: chart(),
    });
    // The project and the test list hold the same object, not copies: a change through one shows
    // in the other.
    (project.tests ??= []).push(test);
    testList.push(test);
    // The success message waits for this, so it does not appear while the storing is still being
    // tried.
    await needs.globalVars.keepTrying(() => needs.globalVars.storeProjectStructure(), true);
    void needs.dialogs.tell('Recording Saved', 'Your recorded data has been successfully saved!', 'Dismiss', {
      in: 'subtitle',
    });
  }

  private setTotalTime(): void {
    const { timestamp_created: start = Date.now(), testInfo } = this.test;
    if (testInfo) testInfo['total_time'] = Date.now() - start;
  }
}
