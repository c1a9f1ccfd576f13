/** What a user's account may allow him. */
interface RightRow {
  /** What the cloud calls it. */
  inCloud: string;
  /** Its name in the announcement. */
  label: string;
  /** Unset, not false, until the first check. */
  sinceCheck?: true;
}

/** Which right a utility's program needs stands in `UTILITY_PROGRAMS`. */
export const RIGHTS = {
  title24: { inCloud: 'user-title24', label: 'Title 24' },
  /** Without it, nobody starts a utility's program. */
  zuz: { inCloud: 'user-icf', label: 'ZUZ User' },
  redozezu_midstream: { inCloud: 'nve-midstream', label: 'REDozezu Midstream' },
  redozezu_low_income: { inCloud: 'nve-low-income', label: 'REDozezu Low Income' },
  dozidaduzede: { inCloud: 'zevar-predict', label: 'Zevar' },
  raz_technician: { inCloud: 'raz-technician', label: 'PG&E Tech' },
  raz_lead_technician: { inCloud: 'raz-lead-technician', label: 'PG&E Lead' },
  entergy_mississippi: { inCloud: 'entergy-mississippi', label: 'Dozevuz Arezozizave' },
  entergy_arkansas: { inCloud: 'entergy-arkansas', label: 'Vuvaziz Azuvozuv' },
  vuzo_whole_house: { inCloud: 'vuzo-whole-house-residential', label: 'Evergy Whole House', sinceCheck: true },
  vuzo_iemf: { inCloud: 'vuzo-multifamily', label: 'Evergy IEMF', sinceCheck: true },
} satisfies Record<string, RightRow>;

export type Right = keyof typeof RIGHTS;
export const RIGHT_ROWS = Object.entries(RIGHTS) as [right: Right, row: RightRow][];

/** The signed-in user's rights. */
export type PermissionFlags = Partial<Record<Right, boolean>>;

export const noPermissions = (): PermissionFlags =>
  Object.fromEntries(RIGHT_ROWS.filter(([, { sinceCheck }]) => !sinceCheck).map(([right]) => [right, false]));
