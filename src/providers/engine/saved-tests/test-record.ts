import { newKey } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';

/** A test as the engine makes it. Read back from its project it is a `StoredTest`, which may lack any of this. */
export interface TestRecord {
  test_id: string;
  type: string;
  /** ms. */
  timestamp_created: number;
  timestamp_completed?: number;
  test_name?: string;
  specialTestType?: string;
  /** The engine's state at that moment. */
  testInfo: Record<string, unknown>;
  /** How the trend of a meter's recording is drawn. */
  chart?: unknown;
}

/** Which role a test plays in its project. */
export type TestKind = 'Test In' | 'Test Out' | 'measurement' | 'Open' | 'Duct Test' | 'Gas Furnace Test';

/** Tests are also stored under their identifier: the prefix keeps it apart from every settings key. */
export const makeID = (): string => `record-${newKey()}`;

/** A record made now; the first one starts the recording run. */
export function newTestRecord(engine: EngineState, type: string): TestRecord {
  const now = engine.collaborators.clock.now();
  engine.timestampStart ??= now;
  return { test_id: makeID(), type, timestamp_created: now, specialTestType: '', testInfo: {} };
}
