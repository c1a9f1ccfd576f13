import type { Records } from './quick-tests';
import { STAGING, type EquipmentRecord, type SiteRecord } from '../records';
import { HOLDERS } from '../storing/holders';

/*
 * The present customer's records stand under "staging", and are moved when others take their place. What is known of a
 * record's copy in the cloud is noted by its key, and has to go along.
 */

type MapName = 'sites' | 'equipment';

/** Moves a record to another key, with what is known of its copy in the cloud. */
export function move(vars: Records, map: MapName, from: string, to: string): void {
  const { records } = vars.recordKeeper;
  const inCloud = records.inCloud(vars, map, from);
  const holders = HOLDERS.filter((holder) => records.isHeld(map, from, holder));
  Object.assign(vars[map], { [to]: vars[map][from] });
  if (inCloud) records.noteInCloud(vars, map, to, inCloud);
  for (const holder of holders) records.hold(map, to, holder, records.versionOf(vars, map, to));
}

/** Puts a new record under "staging", which the cloud doesn't know yet. */
export function beginRecord(vars: Records, map: MapName, record: SiteRecord | EquipmentRecord): void {
  const { records } = vars.recordKeeper;
  const wasKnown = records.inCloud(vars, map, STAGING);
  Object.assign(vars[map], { [STAGING]: record });
  if (!wasKnown) return;
  records.hold(map, STAGING, 'cloud', -1);
  records.noteInCloud(vars, map, STAGING, undefined);
}
