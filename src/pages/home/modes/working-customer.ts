import type { GlobalVars } from '../../../providers/global-vars/global-vars';

const CUSTOMER = ['name', 'email', 'phone'] as const;
const LOCATION = ['manual', 'address', 'address2', 'city', 'state', 'zip'] as const;

const activeSite = ({ sites, activeSite }: GlobalVars) => sites[activeSite ?? ''];

/** The customer and the address that the forms edit, between the page and the active site. */
export class WorkingCustomer {
  private filledFor?: string;

  constructor(private readonly vars: GlobalVars) {}

  /**
   * Takes the site's own values for whatever is empty, so that no empty text is written over them; all of them when
   * another site has become active.
   */
  fill(): void {
    const { vars, filledFor } = this;
    const { customer = {}, location = {} } = activeSite(vars) ?? {};
    const isOther = filledFor !== undefined && filledFor !== vars.activeSite;
    for (const field of CUSTOMER)
      if (isOther || !vars.customer[field]) vars.customer[field] = String(customer[field] ?? '');
    for (const field of LOCATION)
      if (isOther || !vars.location[field])
        Object.assign(vars.location, { [field]: location[field as 'address'] ?? (field === 'manual' ? false : '') });
    this.filledFor = vars.activeSite;
  }

  /** The site's other fields stay. */
  copyToSite(): void {
    const site = activeSite(this.vars);
    if (!site) return;
    const { customer, location } = this.vars;
    site.customer = { ...site.customer, ...Object.fromEntries(CUSTOMER.map((field) => [field, customer[field]])) };
    site.location = { ...site.location, ...Object.fromEntries(LOCATION.map((field) => [field, location[field]])) };
  }
}
