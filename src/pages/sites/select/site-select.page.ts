import { Component, ElementRef, inject } from '@angular/core';
import { RecordSelect, recordSelection } from '../../../components/map/record-select';
import type { SelectTable } from '../../../components/map/record-selection';
import { skipOnWayBack } from '../../../components/map/skip-on-way-back';
import { POSITION } from '../../../platform/tokens';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { guessPlace, hasLeft } from '../../../providers/global-vars/quick-tests/on-site';
import type { SiteRecord } from '../../../providers/global-vars/records';
import { addressText } from '../../../providers/map-state/address-text';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { addedSite } from '../added-site';
import { customerAndStreet } from '../customer-and-street';
import { turnToSite } from '../turn-to-site';

const SITES: SelectTable<SiteRecord> = {
  title: 'Site Select',
  records: ({ sites }) => sites,
  name: ({ site_name }) => site_name,
  line: ({ location }) => location?.address ?? '',
  pinText: ({ location }) => addressText(location),
  linked: ({ siteKey }) => siteKey,
  inUse: { text: 'This site is linked to a project and cannot be deleted', button: 'ok' },
  tabsBelow: true,
  ordered: (sites) => sites.forEach((site) => (site.site_name ||= 'Site')),
};

/** Which of the saved sites a project belongs to. */
@Component({
  selector: 'page-site-select',
  imports: [RecordSelect],
  template: `<zv-record-select
    [selection]="sites"
    [chosen]="vars.projectOf(project)?.siteKey"
    (choose)="newSiteSelect($event)"
    (add)="addNewSite()"
  />`,
})
export class SiteSelectPage implements PageHooks {
  readonly vars = inject(GlobalVars);
  readonly engine = inject(RAVAzedavo);
  private readonly position = inject(POSITION);
  private readonly navigation = inject(Navigation);
  readonly template = inject(PROJECT_TEMPLATE);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);

  protected readonly sites = recordSelection({ ...SITES, line: (site) => this.lineOf(site) });

  /** Navigation parameters: the project's key, and what the page was opened from. */
  project = '';
  lastPage: 'project' | 'customer' = 'customer';
  /** What to do with the chosen site, and in place of adding one, if the site isn't for a project. */
  choose?: (siteKey: string) => Promise<void>;
  add?: () => Promise<void>;
  private isLeaving = false;

  /** Whoever gives a test to a customer must see his name: most sites are only called "Site 5". */
  private lineOf(site: SiteRecord): string {
    return this.choose ? customerAndStreet(site) : SITES.line(site);
  }

  pageShown(): void {
    void this.sites.begin((key) => void this.newSiteSelect(key), this.project);
  }

  pageHidden(): void {
    this.sites.end();
  }

  /** Takes an existing site, despite the name: `addNewSite` adds one. */
  async newSiteSelect(key: string): Promise<void> {
    if (this.choose) await this.choose(key);
    else await turnToSite(this, this.project, key);
    await this.navigation.pop();
  }

  async addNewSite(): Promise<void> {
    // A second tap would leave the first new site behind.
    if (this.isLeaving) return;
    this.isLeaving = true;
    if (this.add) {
      await this.add();
      return skipOnWayBack(this.element.nativeElement);
    }
    const { project, vars } = this;
    const key = vars.newKey();
    const site = (vars.sites[key] = addedSite(vars));
    await turnToSite(this, project, key, true);
    void this.placeSite(site);
    if (this.lastPage !== 'project') return void (await this.navigation.pop());
    await this.navigation.push('CustomerPage', { project });
    await skipOnWayBack(this.element.nativeElement);
  }

  /** Places a new site where the phone is, unless it was placed by hand before the phone's position came. */
  private async placeSite(site: SiteRecord): Promise<void> {
    const here = await this.position.once().catch(() => null);
    if (!here || site.latitude || site.longitude || hasLeft(this.vars, this.project)) return;
    guessPlace(site, here);
    void this.vars.storeProjectStructure();
  }
}
