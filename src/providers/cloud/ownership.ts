import { unhurried } from '../../platform/breathe';
import { readDate } from '../global-vars/dates';
import { earlierSystems } from '../global-vars/earlier-systems';
import type { CloudId, Owner } from '../global-vars/fields/cloud';
import type { GlobalVars, UserProfile } from '../global-vars/global-vars';
import { earlierVisit, isOfPastVisit, isOfQuickTests } from '../global-vars/quick-tests/quick-tests';
import { STAGING, TEMP, type EquipmentRecord, type ProjectRecord, type SiteRecord } from '../global-vars/records';
import { lookAt } from '../global-vars/storing/read-later';
import { MAP_NAMES } from '../global-vars/storing/stored-records';
import { leaveQuickTests, takeUpQuickTests } from './left-quick-tests';
import { NOT_SAVED } from './not-saved';
import { SignInExpired } from './sign-in-expired';
import type { CloudTransport } from './transport';

/** Title and text. */
type Refusal = readonly [title: string, text: string];

export const OTHERS_PROJECT: Refusal = [
  'Project of Another Company',
  'This project was made for another company and stays on this device. Sign in with an account of that company to send it.',
];
/** A project can get another company's site, since every site on the phone can be chosen for it. */
export const OTHERS_SITE: Refusal = [
  'Site of Another Company',
  'The site and customer of this project belong to another company, so the project stays on this device. Choose or add a site of your own company to send it.',
];

/** The store's key of the time when the user last changed, ms. */
export const SINCE = 'signed_in_since';

/** Tells to which company the signed-in user belongs. */
type Cloud = Pick<CloudTransport, 'askWhoAmI'>;
type User = Pick<GlobalVars, 'profile' | 'username'>;
type Records = Pick<
  GlobalVars,
  'projects' | 'sites' | 'equipment' | 'newKey' | 'recordKeeper' | 'storeProjectStructure' | 'restored'
>;
type Left = Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'recordKeeper' | 'username'>;

/** A project, and what goes out with it. */
export interface Leaving {
  project?: ProjectRecord;
  equipment?: EquipmentRecord;
  site?: SiteRecord;
}

/**
 * Records stay on the phone when another user signs in, but what was made for one company must not reach another's
 * cloud. Gives the reason why these may not be sent, if there is one. A new record has no owner until a company's user
 * has made or synced it.
 */
export async function reasonNotToSendThese(
  cloud: Cloud,
  vars: User,
  { project, equipment, site }: Leaving,
): Promise<Refusal | undefined> {
  const owners = [project?.company_id, equipment?.company_id];
  const makers = [project?.made_by, equipment?.made_by, site?.made_by];
  if (![...owners, site?.company_id, ...makers].some(Boolean)) return undefined;
  const own = await companyOfUser(cloud, vars);
  const isOther = (owner?: CloudId | null): boolean => !!owner && String(owner) !== String(own);
  const isOthers = (maker?: string): boolean => !!maker && maker !== makerOf(vars.username);
  if (owners.some(isOther) || makers.slice(0, 2).some(isOthers)) return OTHERS_PROJECT;
  return isOther(site?.company_id) || isOthers(site?.made_by) ? OTHERS_SITE : undefined;
}

/** Lower case, since the user may type his e-mail address in capitals the next time. */
export const makerOf = (user: string | null | undefined): string | undefined => user?.toLowerCase();

/** `reasonNotToSendThese` for a project on this phone. */
export async function reasonNotToSend(cloud: Cloud, vars: GlobalVars, key: string): Promise<Refusal | undefined> {
  // If the company is still unknown, asking for it also gives the user his own quick tests.
  if (isOfQuickTests(key) && vars.projects[STAGING]?.quick_tests_left?.length) await companyOfUser(cloud, vars);
  const equipment = vars.equipmentOf(key);
  // An earlier customer stays with his own company when the quick tests have begun anew for another one.
  const isLeft = isOfPastVisit(key) && !!equipment?.company_id;
  const project = vars.projects[isOfQuickTests(key) && !isLeft ? STAGING : key];
  return reasonNotToSendThese(cloud, vars, { project, equipment, site: vars.siteOf(key) });
}

/**
 * All users have their quick tests under the same key. Once the user's company is known, this gives him back the tests
 * that he has left here.
 */
export async function claimQuickTests(
  vars: Records,
  company: CloudId | undefined,
  user: string | undefined,
): Promise<void> {
  const maker = makerOf(user);
  // Right after a start, the records are still being read.
  if (!vars.projects[STAGING]) await vars.storeProjectStructure();
  if (!vars.projects[STAGING]) return;
  await vars.recordKeeper.records.readLongFields(vars.projects[STAGING]);
  takeUpQuickTests(vars, ({ company_id, made_by }) =>
    company_id ? String(company_id) === String(company) : made_by === maker,
  );
}

/** Called when another user signs in: the quick tests stay with the previous user, also if he has no company. */
export async function leaveToUser(
  vars: Records,
  company_id: CloudId | undefined,
  user: string | undefined,
): Promise<void> {
  // Waits until all records are read, right after a start.
  await vars.storeProjectStructure();
  await claimQuickTests(vars, company_id, user);
  const maker = makerOf(user);
  const owner = company_id ? { company_id } : { made_by: maker };
  give(vars.sites[STAGING], maker, owner);
  leaveQuickTests(vars, owner);
}

/**
 * Called when another user signs in: records without an owner go to the previous user's company, unless they are older
 * than his sign-in, `since` (ms). If his company is unknown, they are his until he sends them.
 */
export async function claimRest(
  vars: Records,
  company_id: CloudId | undefined,
  since = 0,
  user?: string,
): Promise<void> {
  const maker = makerOf(user);
  await leaveToUser(vars, company_id, user);
  const used = new Set<string>();
  await unhurried(Object.keys(vars.projects), (key) => {
    const project = lookAt(vars.projects, key);
    const { siteKey = '', equipmentKey = '' } = project ?? {};
    used.add(siteKey);
    const created = readDate(project?.created_timestamp)?.getTime() ?? since;
    // Dates are written in whole seconds.
    const isNewer = key === STAGING || created > since - 1000;
    const isHis = project?.made_by ? project.made_by === maker : isNewer;
    const owner = project?.company_id ?? (isHis ? company_id : undefined);
    const systems = [equipmentKey, ...earlierSystems(vars, project)].map((system) => lookAt(vars.equipment, system));
    const records = [project, lookAt(vars.sites, siteKey), ...systems];
    if (!records.some((record) => record && !record.company_id)) return;
    // The project may be another company's, but at this user's site: that stays his.
    const isOthers = !!owner && String(owner) !== String(company_id);
    if (owner || isHis)
      own(vars, key, isOthers ? undefined : maker, owner ? { company_id: owner } : { made_by: maker });
  });
  // Sites without a project, too: the next user can choose any of them, and his quick tests begin at the previous
  // user's last one.
  await unhurried(Object.keys(vars.sites), (key) => {
    const site = lookAt(vars.sites, key);
    // A site that the cloud has, but no company owns, was sent by a user without a company, who may come back.
    const isOthers = used.has(key) || !!site?.cloud_id;
    if (!site || site.company_id || (!isOfQuickTests(key) && isOthers)) return;
    give(vars.sites[key], maker, company_id ? { company_id } : { made_by: maker });
  });
  void vars.storeProjectStructure();
}

/** What the user has left here belongs to his company as soon as that is known. */
export function giveToCompany(vars: Left, { zv_company }: UserProfile): void {
  const maker = makerOf(vars.username);
  if (!maker || !zv_company) return;
  for (const map of MAP_NAMES)
    for (const key of vars.recordKeeper.records.find(vars, map, 'made_by', maker))
      give(vars[map][key], maker, { company_id: zv_company.id });
}

/** A project, site or system without an owner belongs to the company whose user sends it. */
export async function claim(
  cloud: CloudTransport,
  vars: GlobalVars,
  { project: key, signIn }: { project: string; signIn?: string | null },
): Promise<void> {
  const company = await companyOfUser(cloud, vars).catch((error: unknown) => {
    if (error instanceof SignInExpired) throw NOT_SAVED;
    return undefined;
  });
  await cloud.requireSameSignIn(signIn);
  own(vars, key, makerOf(vars.username), { company_id: company });
}

function own({ projects, sites, equipment }: Records, key: string, maker: string | undefined, owner: Owner): void {
  const project = projects[key] ?? earlierVisit({ projects, equipment }, key);
  const { siteKey = '', equipmentKey = '' } = project ?? {};
  const systems = [equipmentKey, ...earlierSystems({ equipment }, project)];
  for (const [map, name] of [
    [projects, key],
    [sites, siteKey],
    ...systems.map((system) => [equipment, system] as const),
  ] as const)
    // All users share the quick tests' records.
    if (!isOfQuickTests(name) && name !== TEMP) give(map[name], maker, owner);
}

/** Gives a record to its owner, if it has none yet. `maker`: the user who sends it, or leaves it here. */
function give(record: Owner | undefined, maker: string | undefined, { company_id, made_by }: Owner): void {
  if (record && !record.company_id && (!record.made_by || record.made_by === maker))
    Object.assign(record, { company_id, made_by });
}

async function companyOfUser(cloud: Cloud, vars: User): Promise<number | undefined> {
  const { profile, username } = vars;
  // The profile is missing if the app was started without a network.
  if (!profile.id && !profile.zv_company) {
    const loaded = await cloud.askWhoAmI();
    if (username === vars.username) vars.profile = loaded;
  }
  return vars.profile.zv_company?.id;
}
