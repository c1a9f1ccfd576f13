import type { CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars, UserProfile } from '../../global-vars/global-vars';
import { isOfQuickTests } from '../../global-vars/quick-tests';
import { STAGING, TEMP } from '../../global-vars/records';
import { SignInExpired } from '../sign-in-expired';
import type { CloudTransport } from '../transport';

/** Title and text. */
type Refusal = readonly [title: string, text: string];

export const OTHERS_PROJECT: Refusal = [
  'Project of Another Company',
  'This project was made for another company and stays on this device. Sign in with an account of that company to send it.',
];
/** Every site on the phone can be chosen for a project. */
export const OTHERS_SITE: Refusal = [
  'Site of Another Company',
  'The site and customer of this project belong to another company, so the project stays on this device. Choose or add a site of your own company to send it.',
];

/**
 * Records stay on the phone when somebody else signs in. What was made for one company must not reach another's cloud:
 * gives the reason why a project may not go there. A new record has no owner until a company's user has made or synced it.
 */
export async function reasonToKeep(
  cloud: CloudTransport,
  vars: GlobalVars,
  project: string,
): Promise<Refusal | undefined> {
  const records = [vars.projects[project], vars.equipmentOf(project)];
  const site = vars.siteOf(project);
  if (![...records, site].some((record) => record?.company_id)) return undefined;
  const own = await companyOfUser(cloud, vars);
  const isOthers = (record?: { company_id?: CloudId | null }): boolean =>
    !!record?.company_id && String(record.company_id) !== String(own);
  if (records.some(isOthers)) return OTHERS_PROJECT;
  return isOthers(site) ? OTHERS_SITE : undefined;
}

/** Every user has his quick tests under the same key. As long as there are some, they stay with the company that made them. */
export async function claimQuickTests(vars: GlobalVars, { zv_company }: UserProfile): Promise<void> {
  if (!zv_company?.id || !vars.projects[STAGING]) return;
  // Right after a start nobody knows yet whether there are some.
  await vars.recordKeeper.records.readLongFields(vars.projects[STAGING]);
  const project = vars.projects[STAGING];
  if (!project.quick_tests_of || !project.tests?.length) project.quick_tests_of = zv_company.id;
}

/** Whether the quick tests on this phone were made for another company than the user's. */
export async function areOthersQuickTests(cloud: CloudTransport, vars: GlobalVars, project: string): Promise<boolean> {
  const owner = isOfQuickTests(project) && vars.projects[STAGING]?.quick_tests_of;
  return !!owner && String(owner) !== String(await companyOfUser(cloud, vars));
}

/** A project, site or system without an owner belongs to the company whose user sends it. */
export async function claim(
  cloud: CloudTransport,
  vars: GlobalVars,
  { project: key, signIn }: { project: string; signIn?: string | null },
): Promise<void> {
  const company = await companyOfUser(cloud, vars).catch((error: unknown) => {
    if (error instanceof SignInExpired) throw false;
    return undefined;
  });
  await cloud.mustLast(signIn);
  const { projects, sites, equipment } = vars;
  const { siteKey = '', equipmentKey = '' } = projects[key] ?? {};
  for (const [map, record] of [
    [projects, key],
    [sites, siteKey],
    [equipment, equipmentKey],
  ] as const)
    // Those of the quick tests are everybody's.
    if (map[record] && !isOfQuickTests(record) && record !== TEMP) map[record].company_id ??= company;
}

async function companyOfUser(cloud: CloudTransport, vars: GlobalVars): Promise<number | undefined> {
  const { profile, username } = vars;
  // The app has started without a network.
  if (!profile.id && !profile.zv_company) {
    const loaded = await cloud.askWhoAmI();
    if (username === vars.username) vars.profile = loaded;
  }
  return vars.profile.zv_company?.id;
}
