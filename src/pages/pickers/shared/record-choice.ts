import { inject } from '@angular/core';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { Navigation } from '../../../providers/navigation/navigation';

/** For a field of a page: ends the choice of a recorded system's property, once, however often it is tapped. */
export function recordChoice(): (record: EquipmentRecord | undefined, changes: EquipmentRecord) => Promise<void> {
  const [vars, navigation] = [inject(GlobalVars), inject(Navigation)];
  let finished = false;
  return async (record, changes) => {
    if (!record || finished) return;
    finished = true;
    Object.assign(record, changes);
    void vars.storeProjectStructure();
    await navigation.pop();
  };
}
