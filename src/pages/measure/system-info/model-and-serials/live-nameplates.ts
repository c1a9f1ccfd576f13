/*
 * Lets a form read and write nameplates by path, without knowing where each is kept. Equipment age
 * goes to the active project's record, four further fields to the system's own records, and the
 * rest to the engine.
 */
import type { Answers } from '../../../../components/form/form';
import { EngineAnswers, type EnginePath } from '../../../../providers/engine/engine-answers';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { ownRecords, recorded } from './nameplates';

/**
 * A field belongs here if it is kept in the records and not in the engine; the path type and the
 * routing both follow from this list.
 */
const RECORDED = ['system_barcode', 'ahri_certificate', 'latitude', 'longitude'] as const;
type Recorded = 'equipment_age' | (typeof RECORDED)[number];
export type NameplatePath = EnginePath | Recorded;

/** The nameplates that the engine holds, and what the records of the same system say of it. */
export class LiveNameplates implements Answers<NameplatePath> {
  private readonly live: EngineAnswers;

  constructor(
    readonly engine: RAVAzedavo,
    readonly vars: GlobalVars,
  ) {
    this.live = new EngineAnswers(engine);
  }

  /**
   * Age comes from the active project's record alone, while the other recorded fields take the
   * first set value among the own records.
   */
  read(path: NameplatePath): unknown {
    if (path === 'equipment_age') return this.vars.equipmentOf()?.equipment_age;
    return isRecorded(path) ? recorded(this.vars, path) : this.live.read(path);
  }

  /**
   * A recorded field is written to each own record, so that a later read finds the same value in
   * whichever comes first.
   */
  write(path: NameplatePath, value: unknown): void {
    const record = this.vars.equipmentOf();
    if (path === 'equipment_age') Object.assign(record ?? {}, { [path]: value });
    else if (isRecorded(path)) for (const own of ownRecords(this.vars)) Object.assign(own, { [path]: value });
    else this.live.write(path, value);
  }
}

const isRecorded = (path: NameplatePath): path is (typeof RECORDED)[number] =>
  (RECORDED as readonly string[]).includes(path);
