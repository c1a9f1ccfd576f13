import type { ConnectingNeeds } from './probes/connected-probe-driver';
import { FPConnect } from './probes/fieldpiece/fp-connect';
import { SporlanLegacyConnect } from './probes/sporlan-legacy/sporlan-legacy-connect';
import { SporlanProConnect } from './probes/sporlan-pro/sporlan-pro-connect';
import { TestoConnect } from './probes/testo/testo-connect';
import { UEIConnect } from './probes/uei/uei-connect';

/** The driver of every instrument family, under the names by which the connection manager knows them. */
export const createDrivers = (needs: ConnectingNeeds) => ({
  fp: new FPConnect(needs),
  uei: new UEIConnect(needs),
  sporlan_pro: new SporlanProConnect(needs),
  testo: new TestoConnect(needs),
  sporlan_legacy: new SporlanLegacyConnect(needs),
});

export type InstrumentDrivers = ReturnType<typeof createDrivers>;
