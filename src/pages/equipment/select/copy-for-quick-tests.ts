import { type Records } from '../../../providers/global-vars/quick-tests/quick-tests';
import { renewSystem } from '../../../providers/global-vars/quick-tests/renewed-system';
import { STAGING } from '../../../providers/global-vars/records';

/** What the cloud knows a system by, and its photos: a new photo would delete the file of the earlier one. */
const OWN = /^(cloud_id|record_key|siteKey|photos|photos_misfiled|photo_.*)$/;

/** The quick tests' system is reset now and then, so they never share one: they take over a copy. */
export function copyForQuickTests(vars: Records, key: string): string {
  const fields = Object.entries(structuredClone(vars.equipment[key] ?? {}));
  renewSystem(vars, Object.fromEntries(fields.filter(([field]) => !OWN.test(field))));
  return STAGING;
}
