import { unhurried } from '../../platform/breathe';
import { readDate } from '../global-vars/dates';
import { earlierSystems } from '../global-vars/earlier-systems';
import type { CloudId, Owner } from '../global-vars/fields/cloud';
import type { GlobalVars, UserProfile } from '../global-vars/global-vars';
import { earlierVisit, isEarlier, isOfQuickTests } from '../global-vars/quick-tests';
import { leaveCompany } from '../global-vars/next-customer';
import { STAGING, TEMP, type EquipmentRecord, type ProjectRecord, type SiteRecord } from '../global-vars/records';
import { lookAt } from '../global-vars/storing/read-later';
import { MAP_NAMES } from '../global-vars/storing/stored-records';
import { leaveQuickTests, takeUpQuickTests } from './left-quick-tests';
import { SignInExpired } from './sign-in-expired';
import type { CloudTransport } from './transport';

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

/** Under this key lies since when the user has been another one than before, ms. */
export const SINCE = 'signed_in_since';

/** Who tells whose user has signed in. */
type Cloud = Pick<CloudTransport, 'askWhoAmI'>;
type User = Pick<GlobalVars, 'profile' | 'username'>;
type Records = Pick<
  GlobalVars,
  'projects' | 'sites' | 'equipment' | 'newKey' | 'recordKeeper' | 'storeProjectStructure'
>;
type Left = Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'recordKeeper' | 'username'>;

/** A project, and what goes out with it. */
export interface Leaving {
  project?: ProjectRecord;
  equipment?: EquipmentRecord;
  site?: SiteRecord;
}

/**
 * Records stay on the phone when somebody else signs in. What was made for one company must not reach another's cloud:
 * gives the reason why it may not go there. A new record has no owner until a company's user has made or synced it.
 */
export async function reasonToKeepThese(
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

/** The same address may be typed in capitals the next time. */
const makerOf = (user: string | undefined): string | undefined => user?.toLowerCase();

/** The same for a project on this phone. */
export async function reasonToKeep(cloud: Cloud, vars: GlobalVars, key: string): Promise<Refusal | undefined> {
  // The quick tests begin anew, or go on in their own project, once it is heard who has signed in.
  if (isOfQuickTests(key) && vars.projects[STAGING]?.quick_tests_left?.length) await companyOfUser(cloud, vars);
  const equipment = vars.equipmentOf(key);
  // An earlier customer stays with his own company when the quick tests have begun anew for another one.
  const isLeft = isEarlier(key) && !!equipment?.company_id;
  const project = vars.projects[isOfQuickTests(key) && !isLeft ? STAGING : key];
  return reasonToKeepThese(cloud, vars, { project, equipment, site: vars.siteOf(key) });
}

const hasOwner = ({ company_id, made_by }: Owner = {}): boolean => !!(company_id || made_by);

/**
 * Every user has his quick tests under the same key. It is known now who has signed in: what he has left of his is his
 * again. True when another company's customer has made room for his own.
 */
export async function claimQuickTests(
  vars: Records,
  company: CloudId | undefined,
  user: string | undefined,
): Promise<boolean> {
  if (!vars.projects[STAGING]) return false;
  const maker = makerOf(user);
  const isOwn = ({ company_id, made_by }: Owner): boolean =>
    company_id ? String(company_id) === String(company) : made_by === maker;
  const isOthers = (): boolean => hasOwner(vars.sites[STAGING]) && !isOwn(vars.sites[STAGING]);
  const { records } = vars.recordKeeper;
  // Right after a start nobody knows yet what was tested and photographed.
  await (isOthers() ? records.complete : records.readLongFields(vars.projects[STAGING]));
  const since = takeUpQuickTests(vars, isOwn);
  if (!isOthers()) return false;
  leaveCompany(vars, since);
  return true;
}

/** Somebody else signs in: the quick tests stay with their user, also if he has no company. */
export async function leaveToUser(
  vars: Records,
  company_id: CloudId | undefined,
  user: string | undefined,
): Promise<void> {
  // Right after a start the records are still being read: a store waits for them.
  await vars.storeProjectStructure();
  await claimQuickTests(vars, company_id, user);
  const maker = makerOf(user);
  const owner = company_id ? { company_id } : { made_by: maker };
  give(vars.sites[STAGING], maker, owner);
  leaveQuickTests(vars, owner);
}

/**
 * Somebody else signs in: what has no owner yet was made for the company before, unless it is older than the sign-in of
 * that company's user, `since` (ms). Where nobody knows the company, it stays his until he sends it.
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
    // Another company may have begun a project at his site.
    const isOthers = !!owner && String(owner) !== String(company_id);
    if (owner || isHis)
      own(vars, key, isOthers ? undefined : maker, owner ? { company_id: owner } : { made_by: maker });
  });
  // Any site can be chosen for the next project, and the next user's quick tests begin where these have ended.
  await unhurried(Object.keys(vars.sites), (key) => {
    const site = lookAt(vars.sites, key);
    // Whoever has no company owns none of his, and may come back: what he has sent is not this user's.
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
    if (error instanceof SignInExpired) throw false;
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
    // Those of the quick tests are everybody's.
    if (!isOfQuickTests(name) && name !== TEMP) give(map[name], maker, owner);
}

/** Gives a record to its owner, if it has none yet. `maker`: the user who sends it, or leaves it here. */
function give(record: Owner | undefined, maker: string | undefined, { company_id, made_by }: Owner): void {
  if (record && !record.company_id && (!record.made_by || record.made_by === maker))
    Object.assign(record, { company_id, made_by });
}

async function companyOfUser(cloud: Cloud, vars: User): Promise<number | undefined> {
  const { profile, username } = vars;
  // The app has started without a network.
  if (!profile.id && !profile.zv_company) {
    const loaded = await cloud.askWhoAmI();
    if (username === vars.username) vars.profile = loaded;
  }
  return vars.profile.zv_company?.id;
}
