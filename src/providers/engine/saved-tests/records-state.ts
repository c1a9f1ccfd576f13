import type { DeviceKind } from '../../../platform/device-kind';
import { LatestListener } from '../../global-vars/channels';
import { EngineState } from '../state/engine-state';
import type { PhotoSource } from './photos';
import type { Data, Grill, HeatingData, HeatingSource, HeatingTargets, Source } from '../state/families';
import type { DataKey } from '../state/keys';
import type { SubmittedReadings } from '../state/submitted-readings';
import type { SubmittedCooling } from '../state/held-readings';
import type { TestRecord } from './test-record';
import { WorkQueue } from './work-queue';

/** What has been made ready for the half of a program's test that the technician works on. */
export interface EnteredHalf {
  projectKey: string;
  index: 0 | 1;
  /** The saved test with which the technician goes on. */
  test: unknown;
  /** The readings that were made ready. Once `engine.data` is another object, all this no longer holds. */
  data: Data;
  /** What has been emptied or loaded, so that it is not done twice. */
  done: Set<string>;
}

/** Readings as they were at some moment, by which later changes are told. */
interface NotedReadings {
  /** The saved test that they go on from, by its id. */
  test?: string;
  data: Data;
  /** Which of them had been typed, captured or tested. */
  held: Set<DataKey>;
  /** Which of them instruments have sent since. */
  sent: Set<DataKey>;
}

/** What has been read for a test and is not saved yet. */
export interface Unsaved {
  data: Data;
  source: Source;
  data_heating: HeatingData;
  source_heating: HeatingSource;
  grills: Grill[];
  enteredHalf?: EnteredHalf;
  openedTest?: OpenedTest;
  submitted?: SubmittedReadings;
  submittedCooling?: SubmittedCooling;
  /** Among them are the manifold pressures that the clocked gas meter asks for. */
  targets_heating: HeatingTargets;
  gas_clock_time: number;
  gas_clock_started?: number;
}

/** The saved test of a furnace with which the technician goes on, by its id, and the readings that have taken it in. */
interface OpenedTest {
  test?: string;
  data: HeatingData;
}

/** Which of a project's tests the readings belong to, and what has been read for the others. */
export interface TestInHand {
  projectKey?: string;
  test: string;
  aside: Map<string, Unsaved>;
}

/** What the engine keeps for its records, beside the system under test. */
export abstract class RecordsState extends EngineState {
  /** Tells the newest listener that a test has been saved; which one stands in `savedTest`. */
  readonly save = new LatestListener<boolean>();
  savedTest?: TestRecord;
  /** Gives what the next test is copied from, where that is no longer on the gauges. */
  stateToSave?: () => RecordsState;
  enteredHalf?: EnteredHalf;
  /** Each set of readings as it was saved or loaded last, or has come along into the project. */
  readonly noted = new WeakMap<Data, NotedReadings>();
  inHand?: TestInHand;
  openedTest?: OpenedTest;
  /** The project whose state the engine holds: its system, targets, duct test and charge. */
  loadedProject?: string;
  /** The map that goes with a record; the service that draws the maps takes its place. */
  mapGlobalVars: { readonly chartSrc: string } = { chartSrc: '' };
  /** Whatever changes the values of the current recording run waits for its turn. */
  readonly olderRecords = new WorkQueue();
  /** The device's system, as submissions name it. */
  deviceSystem: DeviceKind['system'] = 'browser';
  /** The service that keeps the photos takes its place. */
  photo: PhotoSource = { reduceSizeAndGetBase64: async () => null };

  /** Called before a test is copied from the gauges. */
  beforeTest(): void {}
}
