import type { CloudId } from '../../global-vars/fields/cloud';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { CloudTransport } from '../transport';

/** Title and text. */
export const OTHERS_PROJECT = [
  'Project of Another Company',
  'This project was made for another company and stays on this device. Sign in with an account of that company to send it.',
] as const;

/** Whose project it is; a new one has no owner until a company's user has made or synced it. */
const ownersOf = (vars: GlobalVars, project: string): CloudId[] =>
  [vars.projects[project], vars.equipmentOf(project)].flatMap((record) => record?.company_id || []);

/**
 * Records stay on the phone when somebody else signs in. What was made for one company must not reach another's cloud.
 */
export async function belongsToOthers(cloud: CloudTransport, vars: GlobalVars, project: string): Promise<boolean> {
  const owners = ownersOf(vars, project);
  if (!owners.length) return false;
  const own = await companyOfUser(cloud, vars);
  return owners.some((owner) => String(owner) !== String(own));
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
