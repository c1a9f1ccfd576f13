import { copyOf, isNamed } from '../../global-vars/names';
import { STAGING } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';

/**
 * Name and address of the quick tests' present customer; undefined if nobody has entered any. A site that was added
 * stands for a customer, also before he has a name.
 */
export function quickCustomer({ globalVars }: Pick<EngineState, 'globalVars'>): unknown {
  const site = globalVars.siteOf(STAGING);
  if (!site || (!isNamed(site) && globalVars.projects[STAGING].siteKey === STAGING)) return undefined;
  const { customer, location } = copyOf(site);
  return [customer, location];
}

/** What `quickCustomer` returns, or else the house of a customer without a name. */
export function servedNow(engine: Pick<EngineState, 'globalVars'>): unknown {
  const { latitude, location } = engine.globalVars.siteOf(STAGING) ?? {};
  return quickCustomer(engine) ?? (latitude ? [latitude, location?.address] : undefined);
}
