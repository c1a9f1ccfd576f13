/** What of the chosen cloud records a new project works on. */
export interface ProjectOptions {
  serviceSelectedEquipment: boolean;
  newEquipment: boolean;
  newJobSite: boolean;
  newCustomer: boolean;
}

export const FIRST_OPTIONS: ProjectOptions = {
  serviceSelectedEquipment: true,
  newEquipment: false,
  newJobSite: false,
  newCustomer: false,
};

const NOTHING_NEW = FIRST_OPTIONS;
const ALL_NEW: ProjectOptions = {
  serviceSelectedEquipment: false,
  newEquipment: true,
  newJobSite: true,
  newCustomer: true,
};

/**
 * The options after the user has switched one of them. The selected system is serviced exactly while nothing is new, a
 * new site or customer needs a new system, and a new customer a new site.
 */
export function switchOption(options: ProjectOptions, option: keyof ProjectOptions): ProjectOptions {
  const on = !options[option];
  if (option === 'serviceSelectedEquipment') return on ? NOTHING_NEW : ALL_NEW;
  if (option === 'newEquipment' && !on) return NOTHING_NEW;
  const next = { ...options, [option]: on };
  if (option === 'newJobSite' && !on) next.newCustomer = false;
  if (option === 'newCustomer' && on) next.newJobSite = true;
  return { ...next, serviceSelectedEquipment: !(next.newEquipment || next.newJobSite || next.newCustomer) };
}
