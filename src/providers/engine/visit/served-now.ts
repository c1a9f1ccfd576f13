import { copyOf, isNamed } from '../../global-vars/names';
import { STAGING } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';

/** What has been entered of whom the quick tests serve now. An added site is somebody's, also before he is named. */
export function quickCustomer({ globalVars }: Pick<EngineState, 'globalVars'>): unknown {
  const site = globalVars.siteOf(STAGING);
  if (!site || (!isNamed(site) && globalVars.projects[STAGING].siteKey === STAGING)) return undefined;
  const { customer, location } = copyOf(site);
  return [customer, location];
}

/** Who is served now. Without a name, his house tells him from the next one. */
export function servedNow(engine: Pick<EngineState, 'globalVars'>): unknown {
  const { latitude, location } = engine.globalVars.siteOf(STAGING) ?? {};
  return quickCustomer(engine) ?? (latitude ? [latitude, location?.address] : undefined);
}
