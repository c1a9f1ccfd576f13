import { contactOf, writeContact } from '../../../providers/global-vars/contact';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { allFields } from '../../../providers/global-vars/records';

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
  /** The type of the project at that site. */
  private type?: string;

  constructor(private readonly vars: GlobalVars) {}

  /** Takes the active site's values; what was typed goes first to the site that was shown until now. */
  fill(): void {
    this.copyToSite();
    const { vars } = this;
    this.siteKey = vars.activeSite;
    this.filled = structuredClone(BLANK);
    const site = vars.sites[this.siteKey ?? ''];
    const { siteKey, specialProjectType } = vars.projectOf() ?? {};
    this.type = siteKey === this.siteKey ? specialProjectType : undefined;
    for (const part of PARTS) {
      const stored = allFields((part === 'customer' ? contactOf(site ?? {}, this.type) : site?.[part]) ?? {});
      for (const field of Object.keys(BLANK[part]))
        if (stored[field]) allFields(this.filled[part])[field] = stored[field];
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
        if (part === 'customer') writeContact(site, field as 'name', String(working[field] ?? ''), this.type);
        else allFields((site[part] ??= {}))[field] = working[field];
        filled[field] = working[field];
      }
    }
  }
}
