import { readAt, writeAt } from '../global-vars/answer-paths';
import type { Loose } from './formulas/presence';
import type { RAVAzedavo } from './ravazedavo';
import { isTonnageAssumed } from './state/assumed-tonnage';
import type { Reading } from './state/keys';
import type { SystemUnderTest } from './state/system-fields';
import { makeTonnageActive } from './system/system-choices';

type Entered<T> = { [K in keyof T]-?: [T[K]] extends [Loose] ? K : never }[keyof T] & string;

/** Where the engine keeps what is entered about the system under test, such as "tonnage_nominal". */
export type EnginePath =
  | Entered<SystemUnderTest>
  | `targets.${keyof RAVAzedavo['targets'] & string}`
  | `title24.system_information.${keyof RAVAzedavo['title24']['system_information'] & string}`;

/** The engine as the place where a form keeps its answers, in the engine's own units. */
export class EngineAnswers {
  constructor(readonly engine: RAVAzedavo) {}

  /** An assumed tonnage is no answer, as in the records' forms. */
  read(path: EnginePath): unknown {
    return path === 'tonnage_nominal' && isTonnageAssumed(this.engine) ? undefined : readAt(this.engine, path);
  }

  write(path: EnginePath, value: unknown): void {
    if (path === 'tonnage_nominal') makeTonnageActive(this.engine, value as Reading, true);
    else writeAt(this.engine, path, value);
  }
}
