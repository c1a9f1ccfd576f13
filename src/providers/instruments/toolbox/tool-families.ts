import { FIELDPIECE_PROBES } from '../probes/fieldpiece/fieldpiece';
import { SPORLAN_LEGACY_PROBES } from '../probes/sporlan-legacy/sporlan-legacy';
import { SPORLAN_PRO_PROBES } from '../probes/sporlan-pro/sporlan-pro';
import { TESTO_PROBES } from '../probes/testo/testo';
import { UEI_PROBES } from '../probes/uei/uei';
import type { ConnectingNeeds } from '../probes/connected-probe-driver';
import type { AdvertisingMaker, ConnectingMaker } from '../probes/probe-maker';
import type { AdvertisingFamily, ConnectingFamily } from '../connection/driver';
import type { SavedDevice } from '../connection/saved-device';

/**
 * Every maker of probes, under the name of its driver: its `prefix`, by which its places are stored. A new one is added
 * here.
 */
const MAKERS = {
  fp: FIELDPIECE_PROBES,
  sporlan_pro: SPORLAN_PRO_PROBES,
  uei: UEI_PROBES,
  sporlan_legacy: SPORLAN_LEGACY_PROBES,
  testo: TESTO_PROBES,
};
export type FamilyDriver = keyof typeof MAKERS;

/** A probe family is one row of the toolbox, which is switched on and off as a whole. */
export type ToolFamily = { driver: FamilyDriver } & (
  AdvertisingMaker<AdvertisingFamily> | ConnectingMaker<ConnectingFamily>
);

export type ProbeDrivers = { [D in FamilyDriver]: ReturnType<(typeof MAKERS)[D]['create']> };
export const createProbeDrivers = (needs: ConnectingNeeds): ProbeDrivers =>
  Object.fromEntries(TOOL_FAMILIES.map(({ driver, create }) => [driver, create(needs)])) as unknown as ProbeDrivers;

/** What the connection manager needs of them. */
export type ProbeFamilies = { [D in FamilyDriver]: FamilyOf<(typeof MAKERS)[D]> };
type FamilyOf<M> = M extends { hear(family: infer F, ...others: never[]): boolean } ? F : ConnectingFamily;

export const familyOf = (driver: FamilyDriver): ToolFamily => ({ driver, ...MAKERS[driver] });
export const TOOL_FAMILIES = (Object.keys(MAKERS) as FamilyDriver[]).map(familyOf);

export const toolFamily = ({ type = '' }: SavedDevice): ToolFamily | undefined =>
  TOOL_FAMILIES.find((family) => type.startsWith(family.row));
