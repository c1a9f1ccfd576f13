import { isPerson, splitName } from '../../../providers/global-vars/contact';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { allFields } from '../../../providers/global-vars/records';
import { customerName } from '../../../providers/reports/report-records';

const BLANK = {
  customer: { name: '', email: '', phone: '' },
  location: { manual: false, address: '', address2: '', city: '', state: '', zip: '' },
};
const PARTS = ['customer', 'location'] as const;

/** The customer and the address that the forms edit, between the page and the active site. */
export class WorkingCustomer {
  /** The site whose values the entries show, and what they were when they came from there. */
  private siteKey?: string;
  private filled = BLANK;
  /** Whether the customer's name stands there as first and last name. */
  private isPerson = false;

  constructor(private readonly vars: GlobalVars) {}

  /** Takes the active site's values; what was typed goes first to the site that was shown until now. */
  fill(): void {
    this.copyToSite();
    const { vars } = this;
    this.siteKey = vars.activeSite;
    this.filled = structuredClone(BLANK);
    const { customer = {}, location = {} } = vars.sites[this.siteKey ?? ''] ?? {};
    const { siteKey, specialProjectType } = vars.projectOf() ?? {};
    this.isPerson = isPerson(customer, siteKey === this.siteKey ? specialProjectType : undefined);
    const stored = { customer: { ...customer, name: customerName(customer) }, location };
    for (const part of PARTS) {
      const texts = allFields(stored[part]);
      for (const field of Object.keys(BLANK[part]))
        if (texts[field]) allFields(this.filled[part])[field] = texts[field];
      Object.assign(vars[part], this.filled[part]);
    }
  }

  /** Only what was changed here, so that what other pages wrote in the meantime stays. */
  copyToSite(): void {
    const site = this.vars.sites[this.siteKey ?? ''];
    if (!site) return;
    for (const part of PARTS) {
      const [working, filled] = [allFields(this.vars[part]), allFields(this.filled[part])];
      for (const field of Object.keys(BLANK[part])) {
        if (working[field] === filled[field]) continue;
        // Into the same record: the cloud's answer to its creation may be on its way.
        const isName = part === 'customer' && field === 'name' && this.isPerson;
        Object.assign(
          (site[part] ??= {}),
          isName ? splitName(String(working[field] ?? '')) : { [field]: working[field] },
        );
        filled[field] = working[field];
      }
    }
  }
}
